/*
 * Gathers from the provider what the slides of one topic need, in a single read-only record.
 * Level, parent and summary range are found first, because siblings and summary cover depend on
 * them. An unknown topic ends the work at once with null, while unknown relatives are dropped,
 * replaced or left null.
 */
import { compactMap } from '../../basics/existence'
import type { ListSlideDelivery } from '../../toolkit/vocabulary/topicContent/slideSettings'
import type { TopicAttributes, TopicContentProvider } from './topicContentProvider'
import {
  computeMainBranchIndex,
  computeTopicLevel,
  headerTopicOf,
  rootTopicIds,
  subtopicAttributesOf,
  summaryRangeOf,
  type TopicLevel,
} from './topicRelations'

/** All that the slides of one topic are made from. */
export interface SlideContent {
  readonly topic: TopicAttributes
  readonly topicLevel: TopicLevel
  readonly parentTopic: TopicAttributes | null
  /** The topics of the same parent, or the roots of the deck, with the topic itself; none for a summary topic. */
  readonly siblingTopics: readonly TopicAttributes[]
  readonly mainBranchIndex?: number
  /**
   * An unknown subtopic keeps its place here with an empty title, so indices match the provider's
   * list; among the siblings it is left out.
   */
  readonly subtopics: readonly TopicAttributes[]
  readonly headerTopic: TopicAttributes | null
  readonly calloutTopic: TopicAttributes | null
  /** What a summary topic covers. */
  readonly summarySubtopics: readonly TopicAttributes[]
  readonly computedListSlideDelivery: ListSlideDelivery
}

/** Null for a topic that is not in the map. */
export function buildSlideContent(
  topicId: string,
  provider: TopicContentProvider,
  defaultDelivery: ListSlideDelivery,
): SlideContent | null {
  const topic = provider.getTopicAttributes(topicId)
  if (topic === null) return null
  const topicLevel = computeTopicLevel(topicId, provider)
  const parentId = provider.getParentTopicId(topicId)
  // Its `endIndex` is included, hence the `+ 1` in the slice below: a range of 0 to 1 gives
  // `slice(0, 2)`, two topics. An end beyond the list is cut off by `slice`.
  const range = summaryRangeOf(topicId, provider)
  return {
    topic,
    topicLevel,
    parentTopic: parentId === null ? null : provider.getTopicAttributes(parentId),
    siblingTopics: compactMap(siblingIdsOf(topicLevel, parentId, provider), id => provider.getTopicAttributes(id)),
    mainBranchIndex: computeMainBranchIndex(topicId, provider),
    subtopics: subtopicAttributesOf(topicId, provider),
    headerTopic: headerTopicOf(topicId, provider),
    calloutTopic: topic.calloutTopicId ? provider.getTopicAttributes(topic.calloutTopicId) : null,
    summarySubtopics:
      range && parentId !== null
        ? subtopicAttributesOf(parentId, provider).slice(range.startIndex, range.endIndex + 1)
        : [],
    computedListSlideDelivery: topic.listSlideDelivery ?? defaultDelivery,
  }
}

/**
 * The summary case comes first, since a summary topic has a parent but is missing from that
 * parent's subtopics. Floating topics and topics without a parent share the roots of the deck as
 * siblings.
 */
function siblingIdsOf(level: TopicLevel, parentId: string | null, provider: TopicContentProvider): readonly string[] {
  if (level === 'summaryTopic') return []
  return level === 'floatingTopic' || parentId === null ? rootTopicIds(provider) : provider.getSubtopics(parentId)
}
