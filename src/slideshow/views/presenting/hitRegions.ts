/*
 * Works out where a slide takes taps by walking its tree of boxes. Each level gets the origin that
 * its boxes count from and the clip, the part of the slide that the groups around them let
 * through. A group narrows the clip and shifts the origin by its scroll offset before its children
 * are visited.
 */
import { type Point, translate, zeroPoint } from '../../../basics/geometry/point'
import { intersectionOfRects, type Rect } from '../../../basics/geometry/rect'
import type { Box } from '../../../slides/records/box'
import type { Slide } from '../../../slides/records/slide'
import type { SlideState } from '../../../slides/records/slideState'
import { scrollExtentOf } from '../../deck/groupScrolling'
import type { HitRegion } from './presentationState'

/** A region for each box that a tap acts on and that is in sight: what shows of it, with the slide's paddings. */
export function computeHitRegions(slide: Slide, state: SlideState): HitRegion[] {
  const boxStates = new Map(state.boxes?.map(boxState => [boxState.id, boxState]))
  const hPadding = state.hitRegionHPadding ?? slide.hitRegionHPadding ?? 0
  const vPadding = state.hitRegionVPadding ?? slide.hitRegionVPadding ?? 0
  const slideRect = { x: 0, y: 0, width: slide.width, height: slide.height }

  const computeHitRegion = ({ x, y, width, height }: Rect): HitRegion[] => {
    // This is tested before the padding is added, or a box scrolled out of sight would get a
    // region from its paddings alone.
    if (width <= 0 || height <= 0) return []
    const padded = { x: x - hPadding, y: y - vPadding, width: width + 2 * hPadding, height: height + 2 * vPadding }
    return [{ ...intersectionOfRects(padded, slideRect), opacity: 1 }]
  }
  const regionsIn = (boxes: readonly Box[], origin: Point, clip: Rect): HitRegion[] =>
    boxes.flatMap(box => {
      const boxState = boxStates.get(box.id)
      // Returning here leaves out a group's children as well.
      if ((boxState?.opacity ?? box.opacity) === 0) return []
      const rect = translate(box.bounds, origin.x, origin.y)
      const shown = intersectionOfRects(rect, clip)
      const own = box.requestForHit ? computeHitRegion(shown) : []
      if (box.contentType !== 'group') return own
      const axis = scrollExtentOf(box)?.axis
      const scroll = boxState?.scrollOffset ?? box.scrollOffset ?? 0
      // Scrolling moves the children back: in a group at y = 100 scrolled by 40 they count from y
      // = 60.
      const contentOrigin = axis ? { ...rect, [axis]: rect[axis] - scroll } : rect
      // A scrolling group whose content fits does not clip, just as its view leaves the overflow
      // visible then. An unset overflow clips.
      const clips = box.overflow !== 'visible' && (box.overflow !== 'scroll' || axis)
      return [...own, ...regionsIn(box.children, contentOrigin, clips ? shown : clip)]
    })
  return regionsIn(slide.boxes, zeroPoint, slideRect)
}
