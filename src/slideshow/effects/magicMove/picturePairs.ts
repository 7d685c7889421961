import type { Point } from '../../../basics/geometry/point'
import type { Rect } from '../../../basics/geometry/rect'
import type { Timing, TweenValues } from '../../views/animation/tweenEngine'
import type { BoxView } from '../../views/boxes/boxView'
import { ImageBoxView, SvgTemplateBoxView } from '../../views/boxes/pictureBoxViews'
import { effectiveOpacity, visibleOffsetRectWithin } from './boxPlaces'

export type PictureBoxView = ImageBoxView | SvgTemplateBoxView

export function isPictureView(view: BoxView | undefined): view is PictureBoxView {
  return view instanceof ImageBoxView || view instanceof SvgTemplateBoxView
}

/** Where the stand-in of a picture is put, and what it does there. */
export interface PictureFlight {
  readonly position: Point
  readonly steps: readonly (readonly [TweenValues, Timing?])[]
}

/** A side without a flight is not seen during the move. */
export interface PicturePair {
  readonly source?: PictureFlight
  readonly target?: PictureFlight
}

/** A picture's view in a slide that is laid out in the page, unscaled. */
export interface PictureEndpoint {
  readonly view: PictureBoxView
  readonly rootEl: Element
}

/** The same picture flies; one that becomes another fades on its way; one that is scrolled away only fades. */
export function computePicturePair(source: PictureEndpoint, target: PictureEndpoint, duration: number): PicturePair {
  const [from, to] = [measure(source), measure(target)]
  const opacity = [from.opacity, to.opacity] as const
  if (!from.isVisible || !to.isVisible) {
    return {
      ...(from.isVisible && { source: { position: from.rect, steps: [[{ opacity }]] } }),
      ...(to.isVisible && { target: { position: to.rect, steps: [[{ opacity: [0, to.opacity] }]] } }),
    }
  }
  const [dx, dy] = [to.rect.x - from.rect.x, to.rect.y - from.rect.y]
  const away = { translateX: [0, dx], translateY: [0, dy] } as const
  if (from.picture === to.picture) {
    const { x } = scaleBetween(from, to)
    return { source: { position: from.rect, steps: [[{ ...away, scaleX: [1, x], scaleY: [1, x], opacity }]] } }
  }
  const [end, start] = [scaleBetween(from, to), scaleBetween(to, from)]
  const half = duration / 2
  return {
    source: {
      position: from.rect,
      steps: [
        [{ ...away, scaleX: [1, end.x], scaleY: [1, end.y] }],
        [{ opacity: [from.opacity, 0] }, from.isPlaceholder ? { duration: half } : {}],
      ],
    },
    target: {
      position: to.rect,
      steps: [
        [{ translateX: [-dx, 0], translateY: [-dy, 0], scaleX: [start.x, 1], scaleY: [start.y, 1] }],
        [{ opacity: [0, to.opacity] }, to.isPlaceholder ? { duration: half, delay: half } : {}],
      ],
    },
  }
}

/** How much of each side must show for a picture to fly. */
const VISIBLE_SHARE = 0.9

function measure({ view, rootEl }: PictureEndpoint) {
  const { box, el } = view
  const shown = visibleOffsetRectWithin(el, rootEl)
  const opacity = effectiveOpacity(view)
  const [{ x, y, width, height }, origin] = [el.getBoundingClientRect(), rootEl.getBoundingClientRect()]
  const rect: Rect = { x: x - origin.x, y: y - origin.y, width, height }
  return {
    rect,
    opacity,
    picture: box.contentType === 'image' ? box.imageSource : box.svg,
    isPlaceholder: box.roles.includes('imagePlaceholder'),
    isVisible:
      opacity > 0 &&
      shown.width >= VISIBLE_SHARE * box.bounds.width &&
      shown.height >= VISIBLE_SHARE * box.bounds.height,
  }
}

type Measured = ReturnType<typeof measure>

/** What makes the picture as large as the other. A placeholder icon keeps its proportions. */
function scaleBetween({ rect, picture, isPlaceholder }: Measured, other: Measured): Point {
  const x = other.rect.width / Math.max(1, rect.width)
  const y = other.rect.height / Math.max(1, rect.height)
  return isPlaceholder && picture !== other.picture ? { x: Math.max(x, y), y: Math.max(x, y) } : { x, y }
}
