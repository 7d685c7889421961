import { topicElementOf } from '../../repository/access'
import type { Repository } from '../../repository/elements'
import { parentTopicIdOf, topicTypeOf } from '../../repository/indexes'
import { summaryElementOfTopic } from '../../repository/order/ranges'
import { topicOrderComparator } from '../../repository/order/topicOrder'
import { TopicType } from '../../vocabulary/topicType'
import { type ChildrenOverride, coveredChildrenOf } from './cloneElements'

/** The ids that are topics, without repeats, in the order in which copies of them are listed. */
export function sortedTopicIds(repo: Repository, ids: readonly string[]): string[] {
  return [...new Set(ids)].filter(id => topicElementOf(repo, id) !== null).sort(topicOrderComparator(repo))
}

/**
 * A selected topic with selected topics below it is copied with exactly its selected children; one without is not in
 * the result and is copied with all its children.
 */
export function childrenOverrideFor(repo: Repository, selectedIds: ReadonlySet<string>): ChildrenOverride {
  const override = new Map<string, string[]>()
  for (const id of selectedIds) {
    if (topicTypeOf(repo, id) !== TopicType.Attached) continue
    const parentId = parentTopicIdOf(repo, id)
    for (const ancestorId of ancestorIdsOf(repo, id)) {
      if (!selectedIds.has(ancestorId)) continue
      const known = override.get(ancestorId)
      const children = known ?? []
      if (ancestorId === parentId) children.push(id)
      // Whoever entered this ancestor has entered those above it too.
      if (known) break
      override.set(ancestorId, children)
    }
  }
  return override
}

/** Whether the copy of a selected parent holds the topic: not if it floats, nor if it sums up topics that are left out. */
export function comesWithParent(
  repo: Repository,
  topicId: string,
  selectedIds: ReadonlySet<string>,
  childrenOverride: ChildrenOverride,
): boolean {
  const parentId = parentTopicIdOf(repo, topicId)
  const type = topicTypeOf(repo, topicId)
  if (parentId === null || !selectedIds.has(parentId) || type === TopicType.Detached) return false
  if (type !== TopicType.Summary) return true
  const summarised = summarisedTopicIdsOf(repo, topicId)
  return summarised.length > 0 && (!childrenOverride.has(parentId) || summarised.every(id => selectedIds.has(id)))
}

/** The topics that a summary topic sums up. */
export function summarisedTopicIdsOf(repo: Repository, summaryTopicId: string): readonly string[] {
  const summary = summaryElementOfTopic(repo, summaryTopicId)
  const parent = topicElementOf(repo, parentTopicIdOf(repo, summaryTopicId) ?? '')
  return summary ? coveredChildrenOf(summary, parent?.children ?? []) : []
}

/** From the parent up to the root. */
export function* ancestorIdsOf(repo: Repository, topicId: string): Generator<string> {
  for (let id = parentTopicIdOf(repo, topicId); id !== null; id = parentTopicIdOf(repo, id)) yield id
}
