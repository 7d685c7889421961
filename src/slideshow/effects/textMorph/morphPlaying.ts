/*
 * Turns text morphs into positioned spans with tweens. All spans are first built and measured in a
 * temporary container, then each is moved to its final parent and animated there. A unit with two
 * sides travels, either as one span or as two that change over; a unit with one side fades inside
 * a clipped layer. The caller plays the timeline.
 */
import type { Size } from '../../../basics/geometry/size'
import { isNearlyEqual } from '../../../basics/numbers'
import { cssPx } from '../../../toolkit/svg/cssText'
import type { Timeline } from '../../views/animation/tweenEngine'
import { makeElement, makeMeasuringContainer, placeAt } from '../../views/elements'
import { textIn } from './indexRange'
import type { TextLayoutInfo } from './textLayoutInfo'
import type { TextMorph } from './textMorph'
import type { MorphUnitState } from './unitStates'

export interface MorphPlay {
  readonly morph: TextMorph
  /** To hold the pieces that fade, such as elements with the mask of a scrolling group. */
  readonly layers?: { readonly from?: HTMLElement; readonly to?: HTMLElement }
}

/** One side of a unit as an element. */
interface Span {
  readonly el: HTMLElement
  readonly state: MorphUnitState
  readonly info: TextLayoutInfo
}

/**
 * Puts the pieces of the texts into the container, and their tweens on the timeline. All morphs of a transition come
 * in one call, so that the page is laid out once for measuring their pieces.
 */
export function playTextMorphs(
  plays: readonly MorphPlay[],
  duration: number,
  container: HTMLElement,
  timeline: Timeline,
): void {
  const measuring = makeMeasuringContainer()
  const spanOf = (state: MorphUnitState | undefined, info: TextLayoutInfo): Span | undefined =>
    state && { el: measuring.appendChild(makeSpanElement(state, info)), state, info }
  const unitsOfPlays = plays.map(({ morph: { units, fromInfo, toInfo } }) =>
    units.map(({ from, to }) => ({ from: spanOf(from, fromInfo), to: spanOf(to, toInfo) })),
  )
  // Sizes can be read only while the container is in the document, as detached elements measure
  // zero. The spans stay its children until they are moved on below.
  document.body.append(measuring)
  const sizes = new Map<Element, Size>([...measuring.children].map(el => [el, el.getBoundingClientRect()]))
  measuring.remove()

  plays.forEach(({ layers = {} }, i) => {
    // All fading pieces of one side of a play share a layer, made here if the caller brings none.
    const clipLayers = { from: layers.from ?? makeElement('div'), to: layers.to ?? makeElement('div') }
    for (const { from, to } of unitsOfPlays[i]!) {
      if (from && to) {
        container.append(...travel(from, to, [sizes.get(from.el)!, sizes.get(to.el)!], duration, timeline))
      } else if (from) {
        putIntoClipLayer(from, clipLayers.from)
        timeline.add(from.el, { opacity: [from.info.opacity, 0] }, { duration: duration / 2 })
      } else if (to) {
        putIntoClipLayer(to, clipLayers.to)
        timeline.add(to.el, { opacity: [0, to.info.opacity] }, { duration: duration / 2, delay: duration / 2 })
      }
    }
    // Fading text goes beneath the travelling pieces, and a layer without pieces is not inserted.
    container.prepend(...Object.values(clipLayers).filter(layer => layer.hasChildNodes()))
  })
}

function makeSpanElement({ range, style, x, y, lineHeight, kerning }: MorphUnitState, info: TextLayoutInfo) {
  // The style's own opacity is not applied here; travel multiplies it in when a single span goes
  // the whole way.
  const { direction, font, background, color, letterSpacing, textShadow } = style
  return makeElement(
    'span',
    {
      position: 'absolute',
      left: cssPx(x),
      top: cssPx(y),
      direction,
      font,
      background,
      color,
      letterSpacing,
      textShadow,
      whiteSpace: 'nowrap',
      lineHeight: cssPx(lineHeight),
      textIndent: cssPx(kerning),
      transformOrigin: '0 0',
      transform: 'translateZ(0)',
      willChange: 'transform, opacity',
    },
    textIn(info.content, range),
  )
}

/**
 * The layer sits at the clip rectangle, so a piece's place is counted from there: x 120 in a clip
 * at 100 becomes left 20. Every piece of a side shares that rectangle, so placing the layer again
 * changes nothing.
 */
function putIntoClipLayer({ el, state, info: { clipRect } }: Span, layer: HTMLElement): void {
  Object.assign(layer.style, { position: 'absolute', overflow: 'hidden' })
  placeAt(layer, clipRect)
  Object.assign(el.style, { left: cssPx(state.x - clipRect.x), top: cssPx(state.y - clipRect.y) })
  layer.append(el)
}

/** When a piece of another shape takes over, and for what share of the duration both show. */
const HANDOVER = { delay: 300, share: 0.12 }

/** Answers the elements that show the piece on its way. */
function travel(from: Span, to: Span, [before, after]: [Size, Size], duration: number, timeline: Timeline) {
  const [dx, dy] = [to.state.x - from.state.x, to.state.y - from.state.y]
  // One span will do only if nothing but place, colour and opacity differs, since it is never
  // resized and its text never replaced.
  const keepsShape =
    isNearlyEqual(before.width, after.width) &&
    isNearlyEqual(before.height, after.height) &&
    isNearlyEqual(from.state.lineHeight, to.state.lineHeight) &&
    isNearlyEqual(from.state.kerning, to.state.kerning) &&
    from.state.style.font === to.state.style.font &&
    from.el.textContent === to.el.textContent
  if (keepsShape) {
    const opacityOf = ({ info, state }: Span) => info.opacity * Number(state.style.opacity)
    // Set directly, because equal opacities on both sides yield no tween that would set it. A box
    // at 0.5 and a style at 0.8 give 0.4.
    from.el.style.opacity = String(opacityOf(from))
    timeline.add(from.el, {
      translateX: changeOf(0, dx),
      translateY: changeOf(0, dy),
      opacity: changeOf(opacityOf(from), opacityOf(to)),
      color: changeOf(from.state.style.color, to.state.style.color),
      backgroundColor: changeOf(from.state.style.background, to.state.style.background),
    })
    return [from.el]
  }
  // A piece without extent, such as a joiner between two emoji, has no ratio.
  const ratioOf = (side: keyof Size) => (before[side] > 0 && after[side] > 0 ? after[side] / before[side] : 1)
  // Both spans cover the same area all the way. From width 40 to 60 the ratio is 1.5: the old one
  // grows from 1 to 1.5, the new one from 0.67 to 1, and halfway each is 50 wide.
  const [sx, sy] = [ratioOf('width'), ratioOf('height')]
  // The delay is fixed and only the length follows the duration: at 1000 the change lasts from 300
  // to 420. The old piece fades slowly at first and the new one appears quickly, so the text
  // hardly thins out in between.
  const handover = { delay: HANDOVER.delay, duration: duration * HANDOVER.share }
  timeline
    .add(from.el, { translateX: [0, dx], translateY: [0, dy], scaleX: [1, sx], scaleY: [1, sy] })
    .add(to.el, { translateX: [-dx, 0], translateY: [-dy, 0], scaleX: [1 / sx, 1], scaleY: [1 / sy, 1] })
    .add(from.el, { opacity: [from.info.opacity, 0] }, { ...handover, easing: 'easeInQuart' })
    .add(to.el, { opacity: [0, to.info.opacity] }, { ...handover, easing: 'easeOutQuart' })
  return [from.el, to.el]
}

/**
 * An unchanged value answers undefined, which stands for no change in the tween's values.
 */
function changeOf<Value>(from: Value, to: Value): readonly [Value, Value] | undefined {
  return from === to ? undefined : [from, to]
}
