/*
 * Composes the supporting views around a single selected topic: the add buttons with their hover
 * discs, and a small ring in place of the fold button. Both composers ask the same helper for the
 * topic, so they agree on which selections and running gestures rule the buttons out. The add
 * buttons are further subject to zoom and focus. Positions come from the placement code, and here
 * they are turned into views, a cursor and opacity patches.
 */
import { compactMap } from '../../basics/existence'
import { pathForOval } from '../../basics/geometry/path'
import { translate } from '../../basics/geometry/point'
import { centerOf } from '../../basics/geometry/rect'
import { addVector } from '../../basics/geometry/vector'
import { isFreeDragDropSession } from '../../editing/context/dragDropSession'
import { topicIdOfPointerTarget } from '../../editing/context/pointerTargets'
import { plainTopicsOf } from '../../editing/context/selections'
import type { TopicFigure } from '../../layout/figures/topicFigure'
import { rgba } from '../../toolkit/color/rgba'
import type { ShapeView } from '../../toolkit/view/viewRecord'
import { scaleFactorForReversedZooming } from '../../toolkit/viewport/viewportMetrics'
import type { SupportingRoundButtonConfiguration } from '../../toolkit/vocabulary/supportingButtons'
import {
  type ComposerInput,
  mergeSupportingViews,
  type SupportingViewComposer,
  type SupportingViews,
} from '../handling/supportingViews'
import { MINIMUM_ZOOM_SCALE_FOR_BUTTONS, roundButtonView } from '../supportingViews/controlButtons'
import { opacityPatchOf } from '../supportingViews/previews'
import { addTopicButtonsOf, hasRoomForButtons } from './addButtonPlacement'

const HOVER_COLOR = rgba(71, 158, 237, 0.15)

/** Round buttons beside the one selected topic, for a child and for a sibling. */
export function makeSupportingViewComposerForAddTopicButtons(
  button: SupportingRoundButtonConfiguration,
  minZoomScale = MINIMUM_ZOOM_SCALE_FOR_BUTTONS,
): SupportingViewComposer {
  const { src, hitTestSize } = button
  return input => {
    const { sheetFigure, pointerTarget, zoomScale = 1, isZooming, isFocused = true } = input
    const figure = topicWithButtons(input)
    // An empty result removes the buttons for as long as zooming lasts or focus is elsewhere. The
    // zoom limit is exclusive: at exactly the minimum scale there are no buttons yet.
    if (!sheetFigure || !figure || !src || isZooming || !isFocused || zoomScale <= minZoomScale) return {}
    const { topicId } = figure
    // The reversed zoom factor makes up for the zoom of the sheet, so the buttons keep their size
    // on the screen. An undefined hit test size falls back to the button's size.
    const placements = addTopicButtonsOf(
      figure,
      sheetFigure,
      button,
      scaleFactorForReversedZooming(zoomScale),
      hitTestSize,
    )
    const parts = compactMap(['child', 'sibling'] as const, (which): Partial<SupportingViews> | null => {
      const bounds = placements[which]?.bounds
      if (!bounds) return null
      // This string serves as the id prefix and is also compared with the kind of the pointer
      // target, so it must match the kinds that pointer targets use, or hovering has no effect.
      const kind = `add-topic-${which}-button`
      const view = roundButtonView(`${kind}:${topicId}`, `${kind}-icon:${topicId}`, src, bounds)
      if (pointerTarget?.kind !== kind || topicIdOfPointerTarget(pointerTarget) !== topicId) return { views: [view] }
      // The hover disc is the largest circle that fits into the bounds, and it comes after the
      // button in the list.
      const path = pathForOval(centerOf(bounds), Math.min(bounds.width, bounds.height) / 2)
      return {
        views: [view, { id: `${kind}-hover:${topicId}`, type: 'shape', path, fillColor: HOVER_COLOR }],
        cursor: 'pointer',
      }
    })
    return mergeSupportingViews(parts)
  }
}

/** Beside those buttons the fold button shrinks to a small ring. */
export function makeSupportingViewComposerForCompactFoldButton(): SupportingViewComposer {
  return input => {
    const figure = topicWithButtons(input)
    const group = figure?.supplementaries.foldButtonGroup
    const metrics = figure?.branch.foldButtonMetrics
    if (!figure || !group || !metrics) return {}
    const { topicId, anchorPoint, viewAttributes } = figure
    // The topic's own opacity comes before the global one. An opacity of 0 is kept, since only a
    // missing value falls through to the next.
    const opacity = input.viewOpacityForTopicById?.get(topicId) ?? input.globalOpacity ?? 1
    const ring: ShapeView = {
      id: `compact-fold-button:${topicId}`,
      type: 'shape',
      path: pathForOval(addVector(anchorPoint, metrics.offset), viewAttributes.foldButtonRadius / 2),
      strokeColor: viewAttributes.connectionLineColor,
      lineWidth: 1,
      opacity,
    }
    const isHovered = input.pointerTarget?.kind === 'fold-button' && input.pointerTarget.topicId === topicId
    // The regular fold button is hidden by a patch and not removed, and the ring takes its centre
    // with half its radius. On hover the group's own hover view is added, moved from topic to
    // sheet coordinates.
    return {
      views: isHovered ? [ring, { ...translate(group.foldButtonHoverView, anchorPoint), opacity }] : [ring],
      patches: [opacityPatchOf(group.foldButtonView, 0)],
    }
  }
}

/** The one selected topic, unless the person is busy with something that buttons would be in the way of. */
function topicWithButtons({ sheetFigure, selection, pointerTarget, editSession }: ComposerInput): TopicFigure | null {
  // Taking two entries is enough to tell one topic from several. A selection without plain topics
  // gives an empty list and so null.
  const [topicId, another] = plainTopicsOf(selection) ?? []
  if (topicId === undefined || another !== undefined) return null
  if (editSession?.kind === 'text-edit' || isFreeDragDropSession(editSession)) return null
  // With the pointer on a matrix head or a label, the buttons would get in its way, so they are
  // withheld although the topic is still selected.
  if (pointerTarget?.kind === 'matrix-head' || pointerTarget?.kind === 'label') return null
  const figure = sheetFigure?.topicFigureByTopicId.get(topicId)
  return figure && hasRoomForButtons(figure) ? figure : null
}
