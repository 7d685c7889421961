import type { SummaryRange, TopicAttributes, TopicContentProvider } from './topicContentProvider'

export type TopicLevel = 'centralTopic' | 'mainTopic' | 'subtopic' | 'summaryTopic' | 'floatingTopic'

export function computeTopicLevel(topicId: string, provider: TopicContentProvider): TopicLevel {
  if (provider.getFloatingTopics?.().includes(topicId)) return 'floatingTopic'
  const parentId = provider.getParentTopicId(topicId)
  if (parentId === null) return 'centralTopic'
  if (summaryRangeOf(topicId, provider)) return 'summaryTopic'
  return provider.getParentTopicId(parentId) === null ? 'mainTopic' : 'subtopic'
}

/**
 * Which main branch or floating topic a topic belongs to, counted from 0; themes give each a look of its own.
 * Main topics have none when the deck starts below the root.
 */
export function computeMainBranchIndex(topicId: string, provider: TopicContentProvider): number | undefined {
  let id: string | null = topicId
  while (id !== null) {
    switch (computeTopicLevel(id, provider)) {
      case 'centralTopic':
        return undefined
      case 'floatingTopic':
        return positionIn(provider.getFloatingTopics?.() ?? [], id)
      case 'mainTopic': {
        const startId = provider.getStartingTopicId()
        return startId === null ? undefined : positionIn(provider.getSubtopics(startId), id)
      }
      case 'summaryTopic':
        id = summaryAnchorTopicId(id, provider)
        break
      case 'subtopic':
        id = provider.getParentTopicId(id)
    }
  }
  return undefined
}

function positionIn(ids: readonly string[], id: string): number | undefined {
  const index = ids.indexOf(id)
  return index < 0 ? undefined : index
}

/** A subtopic that the provider doesn't know stands with an empty title. */
export function subtopicAttributesOf(topicId: string, provider: TopicContentProvider): TopicAttributes[] {
  return provider.getSubtopics(topicId).map(id => provider.getTopicAttributes(id) ?? { id, title: '' })
}

/** The starting topic, then the floating topics. */
export function rootTopicIds(provider: TopicContentProvider): string[] {
  const startId = provider.getStartingTopicId()
  return [...(startId === null ? [] : [startId]), ...(provider.getFloatingTopics?.() ?? [])]
}

export interface SiblingNeighbours {
  readonly previousSiblingTopicId: string | null
  readonly nextSiblingTopicId: string | null
}

/** An id that is not in the list has no neighbours. */
export function siblingNeighbours(topicId: string, ids: readonly string[]): SiblingNeighbours {
  const index = ids.indexOf(topicId)
  return {
    previousSiblingTopicId: ids[index - 1] ?? null,
    nextSiblingTopicId: index < 0 ? null : (ids[index + 1] ?? null),
  }
}

/** What a summary topic covers of its parent's subtopics; null for any other topic. */
export function summaryRangeOf(topicId: string, provider: TopicContentProvider): SummaryRange | null {
  const parentId = provider.getParentTopicId(topicId)
  const parent = parentId === null ? null : provider.getTopicAttributes(parentId)
  return parent?.summaries?.find(summary => summary.topicId === topicId) ?? null
}

/** The last subtopic that a summary covers; null also when the range ends beyond the subtopics. */
export function summaryAnchorTopicId(summaryTopicId: string, provider: TopicContentProvider): string | null {
  const parentId = provider.getParentTopicId(summaryTopicId)
  const range = summaryRangeOf(summaryTopicId, provider)
  return parentId === null || range === null ? null : (provider.getSubtopics(parentId)[range.endIndex] ?? null)
}

/** The topic, or its ancestor, that hangs directly on a root; null for a root. */
export function mainBranchAncestorOf(topicId: string, provider: TopicContentProvider): string | null {
  let below: string | null = null
  let id = topicId
  for (let parentId = provider.getParentTopicId(id); parentId !== null; parentId = provider.getParentTopicId(id)) {
    below = id
    id = parentId
  }
  return below
}

/** The main topic that the header of a deeper topic's slides names. */
export function headerTopicOf(topicId: string, provider: TopicContentProvider): TopicAttributes | null {
  const ancestorId = mainBranchAncestorOf(topicId, provider)
  return ancestorId === null || ancestorId === topicId ? null : provider.getTopicAttributes(ancestorId)
}
