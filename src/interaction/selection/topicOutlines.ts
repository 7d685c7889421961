/*
 * Outlines the selected topics and the one under the pointer, and names the rectangle that should
 * be brought into view. The composer keeps an outliner from one call to the next, and the outliner
 * keeps the views it has made for each figure. Topics that are being resized go round that store.
 * While text is edited, only the topic under the pointer is considered and nothing is revealed.
 */
import { compactMap } from '../../basics/existence'
import type { Rect } from '../../basics/geometry/rect'
import { rememberingLast } from '../../basics/remembering'
import type { PointerTarget, Selection } from '../../editing/context/editContext'
import { isTopicUnselectable } from '../../editing/context/lockedObjects'
import { imageTopicIdOfPointerTarget, topicIdOfPointerTarget } from '../../editing/context/pointerTargets'
import type { TopicFigure } from '../../layout/figures/topicFigure'
import { absoluteOutlineBoundsOfTopicNode } from '../../layout/queries/topicsInRect'
import type { ShapeView } from '../../toolkit/view/viewRecord'
import { scaleFactorForReversedZooming } from '../../toolkit/viewport/viewportMetrics'
import type { ComposerInput, SupportingViewComposer, SupportingViews } from '../handling/supportingViews'
import {
  makeOutlineViewFactory,
  makePreselectionEffectApplier,
  type OutlinedObject,
  objectsToOutline,
  topicOutlineViewConfigurations,
  topicPreselectionEffect,
} from '../supportingViews/outlines'
import { absoluteBoundsOfTopicNodeIfBeingResized } from '../topics/topicResizing'

export function topicOutlineViewId(topicId: string): string {
  return `topic-outline:${topicId}`
}

/** The selected topics, then the one under the pointer. Pictures and grid cells have outlines of their own. */
export function topicsToOutline(selection: Selection | null, target: PointerTarget | null): readonly OutlinedObject[] {
  const pointedId = target?.kind === 'grid-cell' ? null : topicIdOutsideOfImage(target)
  // A selection of another kind counts as empty here, but the topic under the pointer can still
  // get its outline.
  return objectsToOutline(selection?.kind === 'topics' ? selection.topics : [], pointedId)
}

function topicIdOutsideOfImage(target: PointerTarget | null): string | null {
  return imageTopicIdOfPointerTarget(target) === null ? topicIdOfPointerTarget(target) : null
}

export function makeSupportingViewComposerForSelectedTopics(): SupportingViewComposer {
  // The stored views are found by figure alone, although zoom and focus shape them too. A change
  // of either must therefore bring a new outliner with an empty store.
  const outlinerFor = rememberingLast(makeTopicOutliner)
  const applyPreselection = makePreselectionEffectApplier(topicPreselectionEffect())

  return input => {
    const { sheetFigure, selection, pointerTarget, editSession, zoomScale = 1, isFocused, lockedObjects } = input
    if (!sheetFigure) return {}
    const outline = outlinerFor(zoomScale, isFocused)

    if (editSession?.kind === 'text-edit') {
      const figure = sheetFigure.topicFigureByTopicId.get(topicIdOutsideOfImage(pointerTarget) ?? '')
      // The topic whose title is being edited gets no outline, even with the pointer over it.
      const isEdited = editSession.source === 'topic-title' && editSession.topicId === figure?.topicId
      return figure && !isEdited ? { views: [applyPreselection(outline(figure))] } : {}
    }

    const views = compactMap(topicsToOutline(selection, pointerTarget), ({ id, isPreselected }) => {
      const figure = sheetFigure.topicFigureByTopicId.get(id)
      // A lock hides the outline only under the pointer; a selected topic keeps it.
      if (!figure || (isPreselected && isTopicUnselectable(id, lockedObjects))) return null
      const resizedBounds = absoluteBoundsOfTopicNodeIfBeingResized(figure, editSession)
      return applyPreselection(outline(figure, resizedBounds), isPreselected)
    })
    return { views, rectToReveal: rectOfSelectedTopic(input) }
  }
}

/** A topic that has stayed as it was gets the very same view, which the layer needn't look at: there may be thousands. */
function makeTopicOutliner(zoomScale: number, isFocused: boolean | undefined) {
  const makeOutline = makeOutlineViewFactory(topicOutlineViewConfigurations(), scaleFactorForReversedZooming(zoomScale))
  // This relies on a changed topic getting a new figure object: one altered in place would keep
  // its former outline. The weak keys let figures that have been replaced be collected along with
  // their views.
  const known = new WeakMap<TopicFigure, ShapeView>()
  return (figure: TopicFigure, otherBounds?: Rect | null): ShapeView => {
    const around = (bounds: Rect) => makeOutline(topicOutlineViewId(figure.topicId), bounds, isFocused)
    // Bounds from a resize are neither looked up nor stored. The figure is still the old one, and
    // a stored view would outlast the resize.
    if (otherBounds) return around(otherBounds)
    const view = known.get(figure) ?? around(absoluteOutlineBoundsOfTopicNode(figure))
    known.set(figure, view)
    return view
  }
}

/** For viewers that show no outlines. */
export function makeSupportingViewComposerForRevealingSelectedTopic(): SupportingViewComposer {
  return input => ({ rectToReveal: rectOfSelectedTopic(input) })
}

function rectOfSelectedTopic({ sheetFigure, selection }: ComposerInput): SupportingViews['rectToReveal'] {
  if (selection?.kind !== 'topics' || selection.noReveal) return null
  // The last topic of the list is the one to reveal, while centring goes by the first.
  const figure = sheetFigure?.topicFigureByTopicId.get(selection.topics.at(-1) ?? '')
  if (!figure) return null
  // Both the topic and the request are part of the id, as in `topic-t1-selected-by-r5`, so asking
  // again for the same topic gives a new id.
  const id = `topic-${figure.topicId}-selected-by-${selection.revealRequestId ?? 'anyone'}`
  return { ...absoluteOutlineBoundsOfTopicNode(figure), id }
}
