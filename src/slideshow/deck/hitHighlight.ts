/*
 * Turns a pointer event on a box into the partial slide state that lights the box up or puts it
 * back to rest. The box is found by id and its content type picks the answer: a group is scaled
 * and its texts and placeholder icons recoloured, an image that can be requested gets an outline,
 * a template drawing a border. Only 'enter' lights; 'leave' and 'captured' give the same resting
 * look and differ just in the timing of groups.
 */
import type { BoxId, GroupBox } from '../../slides/records/box'
import { filterBoxes, findBoxById } from '../../slides/records/boxTree'
import type { Slide } from '../../slides/records/slide'
import type { BoxState, SlideState } from '../../slides/records/slideState'

export type HighlightKind = 'enter' | 'leave' | 'captured'

const SWING_IN = 'cubic-bezier(1, -0.41, 0, 1.41)'
const SWING_OUT = 'cubic-bezier(0.7, -0.4, 0.4, 1.4)'
const TIMINGS = {
  enter: { scale: `0.5s ${SWING_IN}`, color: `0.5s ${SWING_IN}` },
  leave: { scale: `0.3s ${SWING_OUT}`, color: `0.3s ${SWING_OUT}` },
  captured: { scale: `0.3s ${SWING_IN}`, color: `0.3s ${SWING_OUT}` },
}

/** How a box answers the pointer that comes, goes or presses; null for a box that doesn't. */
export function computeHitBoxStates(slide: Slide, id: BoxId, kind: HighlightKind): SlideState | null {
  const box = findBoxById(slide.boxes, id)
  const isLit = kind === 'enter'
  const highlight = slide.hitRegionHighlightTextColor
  if (box?.contentType === 'group') return { boxes: groupHighlight(slide, box, kind) }
  if (box?.contentType === 'image' && box.requestForHit) {
    // An offset of -2 with a width of 2 keeps the outline inside the image's edge.
    const outline = isLit
      ? { outlineColor: highlight, outlineWidth: 2, outlineOffset: -2 }
      : { outlineColor: '', outlineWidth: 0, outlineOffset: 0 }
    return { boxes: [{ id, ...outline }] }
  }
  if (box?.contentType !== 'svg-template') return null
  // The enter timing serves for every kind here, so the border goes at the pace at which it came.
  const transition = `border-color ${TIMINGS.enter.color}`
  return { boxes: [{ id, borderColor: isLit ? highlight : 'transparent', transition }] }
}

const ORIGINS_BY_ALIGNMENT = { leading: '0', center: '50%', trailing: '100%' }

function groupHighlight(slide: Slide, group: GroupBox, kind: HighlightKind): BoxState[] {
  const texts = filterBoxes(group.children, box => box.contentType === 'text')
  const icons = filterBoxes(group.children, box => box.contentType === 'svg-template')
  // A group higher than half the slide grows by 1% instead of 2%: on a slide 720 high, a content
  // height of 400 gives 1.01, one of exactly 360 still 1.02.
  const isTall = group.contentHeight > slide.height / 2
  const litScale = isTall ? 1.01 : 1.02
  const scale = kind === 'enter' ? litScale : 1
  // The first text that has an alignment decides from which side the group grows, unless the group
  // brings its own origin.
  const alignment = texts.find(text => text.textAlignment)?.textAlignment ?? 'leading'
  const colorOf = (own: string | undefined) => (kind === 'enter' ? slide.hitRegionHighlightTextColor : own)
  const timing = TIMINGS[kind]
  return [
    {
      id: group.id,
      transform: [{ scale: { x: scale, y: scale } }],
      transformOrigin: group.transformOrigin ?? `${ORIGINS_BY_ALIGNMENT[alignment]} ${isTall ? '25%' : '50%'}`,
      transition: `transform ${timing.scale}`,
    },
    ...texts.map(({ id, textColor }) => ({ id, textColor: colorOf(textColor), transition: `color ${timing.color}` })),
    ...icons
      .filter(({ roles }) => roles.includes('imagePlaceholder'))
      .map(({ id, fillColor }) => ({ id, fillColor: colorOf(fillColor), transition: `fill ${timing.color}` })),
  ]
}
