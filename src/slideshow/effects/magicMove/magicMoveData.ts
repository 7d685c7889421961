import type { Point } from '../../../basics/geometry/point'
import type { BoxId } from '../../../slides/records/box'
import type { Slide } from '../../../slides/records/slide'
import { isPortrait } from '../../../slides/records/slideGeometry'
import type { Transition } from '../../deck/transition'
import { BackgroundColorBrickBoxView, BackgroundShapeBoxView } from '../../views/boxes/backgroundBoxViews'
import { type BoxView, boxViewsById } from '../../views/boxes/boxView'
import { SvgTemplateBoxView } from '../../views/boxes/pictureBoxViews'
import { ShapeBoxView } from '../../views/boxes/shapeBoxView'
import { TextBoxView } from '../../views/boxes/textBoxView'
import { AT_ORIGIN, makeMeasuringContainer, setStyles } from '../../views/elements'
import type { SlideView } from '../../views/slideView'
import type { TextEndpoint } from '../textMorph/textLayoutInfo'
import { makeTextMorph, type TextMorph } from '../textMorph/textMorph'
import {
  backgroundShapePositionOf,
  clippingGroupOf,
  computeShapeClipAndScroll,
  effectiveOpacity,
  type ShapePlace,
} from './boxPlaces'
import { computePicturePair, isPictureView, type PicturePair } from './picturePairs'

/** What each box does when two slides turn into each other. It names boxes by id, and holds no view. */
export interface MagicMoveData {
  readonly effect: 'magicMove'
  /** By the boxes of the source slide. One that is not here stays as it is until its slide goes. */
  readonly moves: ReadonlyMap<BoxId, BoxMove>
  /** The boxes of the target slide that fade in. One that is neither here nor paired shows from the start. */
  readonly showDataSet: ReadonlySet<BoxId>
}

export type BoxMove =
  | { readonly kind: 'hide' }
  /** The target's box takes the place of the source's at once. */
  | { readonly kind: 'swap' }
  /** The masks are those of the groups in which the texts scroll. */
  | { readonly kind: 'text'; readonly morph: TextMorph; readonly sourceMask?: string; readonly targetMask?: string }
  | { readonly kind: 'shape'; readonly source: ShapePlace; readonly target: ShapePlace }
  | ({ readonly kind: 'picture' } & PicturePair)
  | { readonly kind: 'backgroundShape'; readonly targetBoxId: BoxId; readonly from: Point; readonly to: Point }
  | { readonly kind: 'brick' }

/** A copy of a slide view, laid out where nobody sees it: the live slide is never disturbed by measuring. */
interface MeasuredSlide {
  readonly clone: SlideView
  readonly views: ReadonlyMap<BoxId, BoxView>
}

export function computeMagicMove(transition: Transition, sourceView: SlideView, targetView: SlideView): MagicMoveData {
  const container = makeMeasuringContainer()
  const measured = (view: SlideView): MeasuredSlide => {
    const clone = view.clone()
    setStyles(clone.el, AT_ORIGIN)
    container.append(clone.el)
    return { clone, views: boxViewsById(clone.boxViews) }
  }
  const [source, target] = [measured(sourceView), measured(targetView)]
  document.body.prepend(container)
  try {
    for (const { clone } of [source, target]) clone.didEnterDocument()
    const animatedIds = idsOfAnimatedBoxes(transition)
    const moves = new Map<BoxId, BoxMove>()
    for (const [id, view] of source.views) {
      const move = animatedIds.has(id) ? null : computeBoxMove(view, source, target, transition)
      if (move) moves.set(id, move)
    }
    const newIds = [...target.views.keys()].filter(id => !source.views.has(id) || animatedIds.has(id))
    return { effect: 'magicMove', moves, showDataSet: new Set(newIds) }
  } finally {
    container.remove()
  }
}

/** The slides' own animations take care of these. */
function idsOfAnimatedBoxes(transition: Transition): ReadonlySet<BoxId> {
  const { targetSlideEnteringState, sourceSlideAnimations = [], targetSlideAnimations = [] } = transition
  const mutations = [...sourceSlideAnimations, ...targetSlideAnimations].filter(({ effect }) => effect === 'mutate')
  const states = [targetSlideEnteringState, ...mutations.map(({ finalState }) => finalState)]
  return new Set(states.flatMap(state => state?.boxes?.map(({ id }) => id) ?? []))
}

function computeBoxMove(
  view: BoxView,
  source: MeasuredSlide,
  target: MeasuredSlide,
  transition: Transition,
): BoxMove | null {
  const partner = target.views.get(view.box.id)
  if (view instanceof TextBoxView && partner instanceof TextBoxView) {
    return {
      kind: 'text',
      morph: makeTextMorph(textEndpointOf(view, source.clone), textEndpointOf(partner, target.clone)),
      sourceMask: clippingGroupOf(view)?.computeMaskImage(),
      targetMask: clippingGroupOf(partner)?.computeMaskImage(),
    }
  }
  if (view instanceof ShapeBoxView && partner instanceof ShapeBoxView) {
    // A layout lets a shape travel by giving it an opacity.
    if (!view.box.opacity || !partner.box.opacity) return null
    return { kind: 'shape', source: computeShapeClipAndScroll(view), target: computeShapeClipAndScroll(partner) }
  }
  if (isPictureView(view) && isPictureView(partner)) {
    const isWatermark = partner instanceof SvgTemplateBoxView && view.box.roles.includes('watermark')
    const ends = [
      { view, rootEl: source.clone.el },
      { view: partner, rootEl: target.clone.el },
    ] as const
    const watermarkMove = isWatermark ? watermarkMoveFrom(transition.sourceSlide) : null
    return watermarkMove ?? { kind: 'picture', ...computePicturePair(...ends, transition.duration) }
  }
  const match = view instanceof BackgroundShapeBoxView && findMatchingBackgroundShapeView(view, source, target)
  if (match) {
    const [from, to] = [backgroundShapePositionOf(view), backgroundShapePositionOf(match)]
    return { kind: 'backgroundShape', targetBoxId: match.box.id, from, to }
  }
  const areBricks = view instanceof BackgroundColorBrickBoxView && partner instanceof BackgroundColorBrickBoxView
  return { kind: areBricks ? 'brick' : 'hide' }
}

function textEndpointOf(view: TextBoxView, slideView: SlideView): TextEndpoint {
  const group = clippingGroupOf(view)?.box
  const isClipping = group && (group.transform ?? 'none') === 'none'
  const { width = 0, height = 0 } = slideView.slide ?? {}
  const clipRect = isClipping ? group.absBounds : { x: 0, y: 0, width, height }
  return { textEl: view.textEl, clipRect, rootEl: slideView.el, opacity: effectiveOpacity(view) }
}

/** Only the opening slide has the watermark in a place of its own. Null lets it fly like any picture. */
function watermarkMoveFrom(slide: Slide | null): BoxMove | null {
  if (slide?.type !== 'topic' || slide.topicLevel !== 'centralTopic') return { kind: 'swap' }
  return isPortrait(slide) ? null : { kind: 'hide' }
}

/** The shape of the same id, or else the only one of the same drawing, unless that has a partner of its own. */
function findMatchingBackgroundShapeView(
  { box }: BackgroundShapeBoxView,
  source: MeasuredSlide,
  target: MeasuredSlide,
) {
  const sameId = target.views.get(box.id)
  if (sameId instanceof BackgroundShapeBoxView) return sameId
  const [only, ...others] = [...target.views.values()].filter(
    view => view instanceof BackgroundShapeBoxView && view.box.shapeId === box.shapeId,
  )
  return only && others.length === 0 && !source.views.has(only.box.id) ? only : null
}
