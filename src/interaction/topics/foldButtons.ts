/*
 * Finds, handles and draws the buttons that fold and unfold branches. The hit tester turns a point
 * into a `fold-button` target; a tap on that target toggles the branch, and the same target makes
 * the composer add the hover view and the pointer cursor. Hit areas and views are both stored
 * relative to the topic's anchor point and have to be moved by it before use.
 */
import { filterNonNullable } from '../../basics/existence'
import { translate } from '../../basics/geometry/point'
import { isPointInside, type Rect } from '../../basics/geometry/rect'
import type { Selection } from '../../editing/context/editContext'
import { revealingSelectionOf, selectedTopicsFrom } from '../../editing/context/selections'
import { makeExecutorForTogglingTopicBranchState } from '../../editing/topics/folding'
import type { TopicFigure } from '../../layout/figures/topicFigure'
import { absoluteBranchBoundsOf } from '../../layout/queries/figureBounds'
import { placeView } from '../../layout/queries/placedView'
import { topicFiguresIn } from '../../layout/queries/topicFigures'
import type { ViewRecord } from '../../toolkit/view/viewRecord'
import type { HitTester } from '../handling/hitTesting'
import type { RequestHandler } from '../handling/requestHandler'
import type { SupportingViewComposer } from '../handling/supportingViews'
import { topicsToOutline } from '../selection/topicOutlines'
import { MINIMUM_ZOOM_SCALE_FOR_BUTTONS } from '../supportingViews/controlButtons'
import { opacityBesideTopic } from '../supportingViews/viewOpacity'

export function makeHitTesterForTopicBranchFoldButton(minZoomScale = MINIMUM_ZOOM_SCALE_FOR_BUTTONS): HitTester {
  return {
    testOthers({ point, sheetFigure, zoomScale }) {
      // The limit itself is excluded, just as in the composer below. With the same limit for both,
      // a button that is too small to be shown can't be hit either.
      if (zoomScale <= minZoomScale) return null
      // Whole branches are passed over when the point is outside their bounds, so a button is
      // found only if its hit area lies within the bounds of its branch.
      const prune = (figure: TopicFigure) => !isPointInside(point, absoluteBranchBoundsOf(figure))
      for (const figure of topicFiguresIn(sheetFigure, { prune })) {
        // Being out of scope rules out the topic's own button but doesn't end the walk, as topics
        // below it may still be in scope.
        const hitArea = figure.viewAttributes.isOutOfScope ? null : absoluteFoldButtonHitAreaOf(figure)
        if (hitArea && isPointInside(point, hitArea)) return { kind: 'fold-button', topicId: figure.topicId }
      }
      return null
    },
  }
}

/** Of the button that folds or of the one that unfolds, whichever the topic has. */
export function absoluteFoldButtonHitAreaOf({ supplementaries, anchorPoint }: TopicFigure): Rect | null {
  const { foldButtonGroup, unfoldButtonGroup } = supplementaries
  // If a topic should have both groups, the hit area for folding wins.
  const hitArea = foldButtonGroup?.foldButtonHitArea ?? unfoldButtonGroup?.unfoldButtonHitArea
  return hitArea ? translate(hitArea, anchorPoint) : null
}

/** The topic becomes the selection, and is brought into view once the map has settled. */
export function makeRequestHandlerForTogglingTopicBranchStateBySingleTappingBranchFoldButton(): RequestHandler {
  return (request, context, options) => {
    const { editSession, pointerTarget } = context
    // While an edit session runs, taps on the button do nothing here.
    if (request.kind !== 'tap' || editSession || pointerTarget?.kind !== 'fold-button') return context
    const selection: Selection = { kind: 'topics', topics: [pointerTarget.topicId] }
    // The toggling works on a selection, so it gets a context in which only this topic is
    // selected. If it returns nothing, the context from before is handed back, and the user's
    // selection survives.
    const toggled = makeExecutorForTogglingTopicBranchState({ ...context, selection, pointerTarget: null }, options)?.()
    return toggled ? { ...toggled, selection: revealingSelectionOf(selectedTopicsFrom(toggled.selection)) } : context
  }
}

/** Shows the fold buttons of the selected topics and of the one under the pointer. */
export function makeSupportingViewComposerForTopicFoldButtons(
  minZoomScale = MINIMUM_ZOOM_SCALE_FOR_BUTTONS,
): SupportingViewComposer {
  return input => {
    const { sheetFigure, selection, pointerTarget, zoomScale = 1 } = input
    if (!sheetFigure || zoomScale <= minZoomScale) return {}
    const hoveredId = pointerTarget?.kind === 'fold-button' ? pointerTarget.topicId : null
    const views = topicsToOutline(selection, pointerTarget).flatMap(({ id }) => {
      const figure = sheetFigure.topicFigureByTopicId.get(id)
      // An outlined id may have no figure, and then has no buttons.
      return figure ? topicFoldButtonViews(figure, id === hoveredId, opacityBesideTopic(id, input)) : []
    })
    return { views, cursor: hoveredId === null ? null : 'pointer' }
  }
}

/** The button of a folded branch is part of the map itself. */
function topicFoldButtonViews(figure: TopicFigure, isHovered: boolean, opacity: number): readonly ViewRecord[] {
  const { foldButtonGroup, unfoldButtonGroup } = figure.supplementaries
  const hoverView = foldButtonGroup?.foldButtonHoverView ?? unfoldButtonGroup?.unfoldButtonHoverView
  // The hover view comes second in the list, after the button itself. For a folded branch it is
  // the only view that can come from here.
  return filterNonNullable([foldButtonGroup?.foldButtonView, isHovered ? hoverView : null]).map(view => {
    const placed = placeView(view, figure.anchorPoint)
    // The opacity replaces that of the view and isn't multiplied with it: 0.8 in the view and 0.5
    // asked for give 0.5. A view without one counts as 1, and a view that matches already is
    // passed on without another copy.
    return (placed.opacity ?? 1) === opacity ? placed : { ...placed, opacity }
  })
}
