/*
 * Takes one topic branch at a time through the steps around layout: model attributes, then styles,
 * then places on the sheet, then supplementaries and the finished figure, with a separate walk
 * that lists relationship ends. The stages hand results on through the store and the maps of the
 * sheet figure, so each relies on the earlier ones having run. Styling goes down the visible ids,
 * which are derived from the model attributes, and placing needs the offsets that layout left in
 * the branches. Within a stage a topic is handled by its id, and the function calls itself for the
 * topics below.
 */
import { requireValue } from '../../basics/existence'
import { type Point, translate } from '../../basics/geometry/point'
import type { Vector } from '../../basics/geometry/vector'
import { TopicType } from '../../document/vocabulary/topicType'
import { topicFigureContext } from '../figures/topicContext'
import type { TopicFigure } from '../figures/topicFigure'
import type { ReusabilityHelper } from '../store/reusability'
import type { AttachedElements } from './attachedElements'
import { computeCalloutConnectionGroup } from './connections/calloutConnection'
import { topicModelAttributesFromPlaceholder, topicModelAttributesFromTopic } from './model/modelAttributes'
import { computeTopicStats } from './model/topicStats'
import { snapshotTopicFigure, type TopicStageContext } from './storedTopicFigure'
import { computeTopicComputedStyle, computeTopicStyleCascade } from './styles/computedStyle'
import { computeTopicExtendedAttributes } from './styles/extendedAttributes'
import { computeTopicAvailableExtendedStyle, computeTopicExtendedStyle } from './styles/extendedStyle'
import { computeTopicSupplementaries } from './surroundings/supplementaries'
import { computeTopicViewAttributes } from './viewAttributes/viewAttributes'

// The stages of a run before and after the layout passes. Each goes through one branch, and computes anew only what
// depends on a change.

/** Reads what the document stores about a topic and everything below it, folded branches included. */
export function registerTopicModelAttributes(
  context: TopicStageContext,
  topicId: string,
  store: ReusabilityHelper,
  elements: AttachedElements = {},
): void {
  store.visit('topicModels', topicId, () => {
    // Has to come first, because the loops below take the ids to go down into from these
    // attributes.
    const attributes = store.set('topicModelAttributes', topicId, () =>
      topicModelAttributesFromTopic({ ...context, topicId }),
    )
    for (const id of attributes.allSubtopics) registerTopicModelAttributes(context, id, store, elements)
    for (const id of attributes.allPlaceholderSubtopics) registerPlaceholderTopicModelAttributes(context, id, store)
    // Without a handler in `elements` the boundaries and summaries are passed over, and the topic
    // itself is still registered in full.
    for (const id of attributes.boundaries) elements.boundaries?.registerModelAttributes(context, id, store)
    for (const id of attributes.summaryTopics) elements.summaries?.registerModelAttributes(context, id, store)
    // Set after the loops, when the subtopics already have their own model attributes and stats.
    store.set('topicStats', topicId, () => computeTopicStats(topicFigureContext(context, topicId)))
  })
}

/** The same for a topic that only the layout input knows. */
export function registerPlaceholderTopicModelAttributes(
  context: TopicStageContext,
  topicId: string,
  store: ReusabilityHelper,
): void {
  // Uses the same store keys as a topic of the document, so later stages read both kinds in the
  // same way.
  store.visit('topicModels', topicId, () => {
    const attributes = store.set('topicModelAttributes', topicId, () =>
      topicModelAttributesFromPlaceholder({ ...context, topicId }),
    )
    // Only placeholders are followed below a placeholder; its boundaries and summaries aren't
    // looked at.
    for (const id of attributes.allPlaceholderSubtopics) registerPlaceholderTopicModelAttributes(context, id, store)
    store.set('topicStats', topicId, () => computeTopicStats(topicFigureContext(context, topicId)))
  })
}

/** Styles a topic and what is visible below it. */
export function registerTopicStyleComputations(
  context: TopicStageContext,
  topicId: string,
  store: ReusabilityHelper,
  elements: AttachedElements = {},
): void {
  store.visit('topicStyles', topicId, () => {
    const topicContext = topicFigureContext(context, topicId)
    store.set('topicExtendedAttributes', topicId, () => computeTopicExtendedAttributes(topicContext))
    store.set('topicStyleCascade', topicId, () => computeTopicStyleCascade(topicContext))
    store.set('topicComputedStyle', topicId, () => computeTopicComputedStyle(topicContext))
    store.set('topicAvailableExtendedStyle', topicId, () => computeTopicAvailableExtendedStyle(topicContext))
    store.set('topicExtendedStyle', topicId, () => computeTopicExtendedStyle(topicContext))
    // The id is noted inside the computation, so `restyledTopics` gains it only when the view
    // attributes are really computed anew, not when the stored ones are kept.
    store.set('topicViewAttributes', topicId, () => {
      context.sheetFigure.restyledTopics.add(topicId)
      return computeTopicViewAttributes(topicContext)
    })

    // The visible ids are view attributes themselves, so they can be read only after the topic's
    // own have been set above. A folded topic lists no children here, but its callout still comes
    // along.
    const { allVisibleSubtopics, visibleBoundaries, visibleSummaryTopics } = topicContext.topicFigure.viewAttributes
    for (const id of allVisibleSubtopics) registerTopicStyleComputations(context, id, store, elements)
    for (const id of visibleBoundaries) elements.boundaries?.registerStyleComputations(context, id, store)
    // A summary topic is met twice: above as a topic with a branch of its own, and here for what
    // belongs to it as a summary.
    for (const id of visibleSummaryTopics) elements.summaries?.registerStyleComputations(context, id, store)
  })
}

/** Places a laid-out topic and what is visible below it on the sheet. */
export function placeTopicBranch(
  context: TopicStageContext,
  topicId: string,
  anchorPoint: Point,
  store: ReusabilityHelper,
): void {
  const { topicFigureByTopicId, topicPlaces } = context.sheetFigure
  // Moving comes before the visit because it creates the place of a new topic, without which
  // `setSubtopics` would throw. It answers false if both coordinates are the same as before.
  const isMoved = topicPlaces.move(topicId, anchorPoint)
  const isBranchChanged = store.visit('topicPlaces', topicId, () => {
    const topicFigure = requireValue(topicFigureByTopicId.get(topicId))
    const subtopics = topicFigure.viewAttributes.allVisibleSubtopics.map(id => ({
      id,
      offset: offsetOfSubtopic(context, topicFigure, id),
    }))
    // The offsets are kept relative to this topic, so a later run can shift the branch without
    // looking at the figures again.
    topicPlaces.setSubtopics(topicId, subtopics)
    // A topic at (100, 50) with a subtopic at offset (80, -20) puts that subtopic at (180, 30),
    // which is then the starting point for the next level.
    for (const { id, offset } of subtopics) placeTopicBranch(context, id, translate(anchorPoint, offset), store)
  })
  // If the topic moved while its branch stayed the same, the loop above hasn't placed the
  // subtopics, so they follow by their stored offsets. If the branch did change, the loop has
  // already placed them from the new anchor point.
  if (isMoved && !isBranchChanged) topicPlaces.moveSubtopics(topicId)
}

/**
 * The type of the subtopic, not of the parent, decides where its offset is kept. The result is
 * relative to the parent's anchor point in each case.
 */
function offsetOfSubtopic({ sheetFigure }: TopicStageContext, { branch }: TopicFigure, subtopicId: string): Vector {
  switch (requireValue(sheetFigure.topicFigureByTopicId.get(subtopicId)).modelAttributes.topicType) {
    // One offset per branch is enough, since a topic has at most one callout.
    case TopicType.Callout:
      return requireValue(branch.calloutOffset)
    case TopicType.Summary:
      // The offset of a summary topic is kept in the figure of its summary and not in the parent's
      // branch.
      return requireValue(sheetFigure.summaryFigureBySummaryTopicId.get(subtopicId)).summaryTopicOffset
    default:
      return requireValue(branch.offsetForChildTopicById.get(subtopicId))
  }
}

/** Adds what surrounds a placed topic and what is visible below it. */
export function registerTopicSupplementaries(
  context: TopicStageContext,
  topicId: string,
  store: ReusabilityHelper,
  elements: AttachedElements = {},
): void {
  store.visit('topicSupplementaries', topicId, () => {
    const topicContext = topicFigureContext(context, topicId)
    const { topicFigure } = topicContext
    if (topicFigure.modelAttributes.topicType === TopicType.Callout) {
      store.set('topicCalloutConnectionGroup', topicId, () => computeCalloutConnectionGroup(topicContext))
    }

    const { allVisibleSubtopics, visibleBoundaries, visibleSummaryTopics } = topicFigure.viewAttributes
    for (const id of allVisibleSubtopics) registerTopicSupplementaries(context, id, store, elements)
    for (const id of visibleBoundaries) elements.boundaries?.registerSupplementaries(context, id, store)
    for (const id of visibleSummaryTopics) elements.summaries?.registerSupplementaries(context, id, store)
    // The number in an unfold button is measured, which has to be done before the figure is complete.
    const set = topicFigure.viewAttributes.isUnfoldButtonVisible ? store.set : store.setLate
    set('topicSupplementaries', topicId, () => computeTopicSupplementaries(topicContext))
    // Comes last, because the snapshot is taken of a figure whose branch, callout connection and
    // supplementaries have been registered by the lines above.
    store.set('topicFigure', topicId, () =>
      snapshotTopicFigure(requireValue(context.sheetFigure.topicFigureByTopicId.get(topicId))),
    )
  })
}

/** Appends what relationships can end at in a visible branch: topics, then the boundaries of each. */
export function collectBranchRelationshipEnds(
  sheetFigure: Pick<TopicStageContext['sheetFigure'], 'topicFigureByTopicId'>,
  topicId: string,
  endIds: string[],
): void {
  // The caller's array is appended to and never cleared, so several branches can be collected into
  // one list. If A has subtopics B and C, A has boundary x and B has boundary y, the result is A,
  // B, y, C, x.
  endIds.push(topicId)
  const { allVisibleSubtopics, visibleBoundaries } = requireValue(
    sheetFigure.topicFigureByTopicId.get(topicId),
  ).viewAttributes
  for (const id of allVisibleSubtopics) collectBranchRelationshipEnds(sheetFigure, id, endIds)
  endIds.push(...visibleBoundaries)
}
