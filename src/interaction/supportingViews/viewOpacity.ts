/*
 * Turns opacity settings into patches for views that are already laid out, without touching the
 * views or the figures. The composer gathers the views of the whole map for the global opacity and
 * a smaller set for each topic with an opacity of its own, and multiplies what each view already
 * has. The collecting functions below decide what fades together.
 */
import { compactMap, filterNonNullable } from '../../basics/existence'
import { topicSupplementaryViewsInRenderOrder } from '../../layout/composition/topicViews'
import type { SheetFigure } from '../../layout/figures/sheetFigure'
import type { TopicFigure } from '../../layout/figures/topicFigure'
import { relationshipViewsOf, topicViewsInRenderOrder } from '../../layout/queries/drawingOrder'
import { topicFiguresIn } from '../../layout/queries/topicFigures'
import type { ViewRecord } from '../../toolkit/view/viewRecord'
import type { ComposerInput, SupportingViewComposer } from '../handling/supportingViews'
import { opacityPatchOf } from './previews'

/** Fades the whole map, and then single topics. */
export function makeSupportingViewComposerForViewOpacity(): SupportingViewComposer {
  return ({ sheetFigure, globalOpacity, viewOpacityForTopicById = [] }) => {
    if (!sheetFigure) return {}
    // Multiplying keeps differences within the map: a view at 0.5 that is faded by 0.4 ends at
    // 0.2, and one without an opacity counts as 1.
    const fade = (views: readonly ViewRecord[], factor: number) =>
      views.map(view => opacityPatchOf(view, (view.opacity ?? 1) * factor))
    // Only undefined means no fading; a global opacity of 0 still yields patches.
    const ofMap = globalOpacity === undefined ? [] : fade(viewsOfWholeMap(sheetFigure), globalOpacity)
    const ofTopics = [...viewOpacityForTopicById].flatMap(([topicId, opacity]) => {
      const figure = sheetFigure.topicFigureByTopicId.get(topicId)
      // A topic without a figure on this sheet is passed over.
      return figure ? fade(ownViewsOf(figure), opacity) : []
    })
    // Both lists start from the opacity in the figure, not from each other's result: with 0.5 for
    // the map and 0.8 for a topic, an opaque view of that topic gets one patch of each value, and
    // none of 0.4.
    return { patches: [...ofMap, ...ofTopics] }
  }
}

/** The opacity of the buttons beside a topic. */
export function opacityBesideTopic(topicId: string, { viewOpacityForTopicById, globalOpacity }: ComposerInput): number {
  return viewOpacityForTopicById?.get(topicId) || (globalOpacity ?? 1)
}

/** All that is drawn for the topics and their branches; for every topic of the sheet when none are given. */
export function viewsOfBranches(sheetFigure: SheetFigure, scopeTopics?: readonly string[]): readonly ViewRecord[] {
  return [...topicFiguresIn(sheetFigure, { scopeTopics, includesPlaceholderTopics: true })].flatMap(figure => [
    ...topicViewsInRenderOrder(figure, topicSupplementaryViewsInRenderOrder(figure, sheetFigure)),
  ])
}

function viewsOfWholeMap(sheetFigure: SheetFigure): readonly ViewRecord[] {
  const { visibleRelationships, relationshipFigureByRelationshipId } = sheetFigure
  // An id in the visible list may have no figure; it is left out.
  const relationships = compactMap(visibleRelationships, id => relationshipFigureByRelationshipId.get(id))
  return [...viewsOfBranches(sheetFigure), ...relationships.flatMap(figure => [...relationshipViewsOf(figure)])]
}

/**
 * What fades with a single topic. The unfold button and the callout connection may be absent,
 * hence the filter.
 */
function ownViewsOf({ node, supplementaries, calloutConnectionGroup }: TopicFigure): readonly ViewRecord[] {
  return filterNonNullable([
    ...node.nodeOuterViews,
    supplementaries.unfoldButtonGroup?.unfoldButtonView,
    calloutConnectionGroup?.calloutConnectionView,
    node.nodeView,
  ])
}
