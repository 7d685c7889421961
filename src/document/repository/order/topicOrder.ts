import { topicElementOf } from '../access'
import type { Repository } from '../elements'
import { parentTopicIdOf, topicTypeOf } from '../indexes'
import { rangeOf, summaryElementOfTopic } from './ranges'

/**
 * Compares topics by their place in the tree: shallower ones first, siblings by position. Detached topics, summary
 * topics and callouts follow all others and keep their given order.
 */
export function topicOrderComparator(repo: Repository): (topicIdA: string, topicIdB: string) => number {
  const depths = new Map<string, number>()
  const positions = new Map<string, ReadonlyMap<string, number>>()
  const ranks = new Map<string, number>()

  function depthOf(topicId: string): number {
    const unknown: string[] = []
    let id: string | null = topicId
    for (; id !== null && !depths.has(id); id = parentTopicIdOf(repo, id)) unknown.push(id)
    let depth = id === null ? 0 : (depths.get(id) ?? 0)
    for (const passed of unknown.reverse()) depths.set(passed, ++depth)
    return depth
  }

  function positionOf(topicId: string, parentId: string): number {
    let siblings = positions.get(parentId)
    if (siblings === undefined) {
      siblings = new Map(topicElementOf(repo, parentId)?.children?.map((id, index) => [id, index]))
      positions.set(parentId, siblings)
    }
    return siblings.get(topicId) ?? -1
  }

  /** First met, first in order. */
  function rankOf(topicId: string): number {
    const rank = ranks.get(topicId) ?? ranks.size
    ranks.set(topicId, rank)
    return rank
  }

  return (topicIdA, topicIdB) => {
    let [a, b] = [topicIdA, topicIdB]
    while (a !== b) {
      const [isApartA, isApartB] = [standsApart(repo, a), standsApart(repo, b)]
      if (isApartA !== isApartB) return isApartA ? 1 : -1
      // Their children must not mix: siblings would lose their order.
      if (isApartA) return a === topicIdA ? 0 : rankOf(a) - rankOf(b)
      const [parentA, parentB] = [parentTopicIdOf(repo, a), parentTopicIdOf(repo, b)]
      const depthDifference = depthOf(a) - depthOf(b)
      if (depthDifference !== 0) return depthDifference
      if (parentA === null || parentB === null) return Number(parentB === null) - Number(parentA === null)
      if (parentA === parentB) return positionOf(a, parentA) - positionOf(b, parentB)
      a = parentA
      b = parentB
    }
    return 0
  }
}

/** The topic and all that lies above it, up to the root: none of these can move below the topic. */
export function ancestorChainOf(repo: Repository, topicId: string): string[] {
  const chain = [topicId]
  for (let id: string | null = topicId; id !== null; id = parentTopicIdOf(repo, id)) {
    for (const above of topicsRightAbove(repo, id)) chain.push(above)
  }
  return chain
}

/** The parent, if there is one, and for a summary topic the topics that it summarizes. */
export function topicsRightAbove(repo: Repository, topicId: string): readonly string[] {
  const parentId = parentTopicIdOf(repo, topicId)
  if (parentId === null) return []
  const range = rangeOf(summaryElementOfTopic(repo, topicId))
  const summarized = range && topicElementOf(repo, parentId)?.children?.slice(range.start, range.end + 1)
  return [parentId, ...(summarized ?? [])]
}

function standsApart(repo: Repository, topicId: string): boolean {
  const type = topicTypeOf(repo, topicId)
  return type === 'detached' || type === 'summary' || type === 'callout'
}
