import { resolveSelectors } from '../../repository/access'
import type { Repository, Selector } from '../../repository/elements'
import { parentTopicIdOf } from '../../repository/indexes'
import type { TopicPatch } from '../../repository/patches'
import type { ClonedFragment } from './clonedFragment'
import { cloneTopic } from './cloneElements'
import { FragmentDraft } from './fragmentDraft'
import { childrenOverrideFor, sortedTopicIds } from './selectedTopics'

/** Copies the selected topics and everything below them as one flat list, each topic before its children. */
export function flattenCloneSelection(repo: Repository, selectors: readonly Selector[]): ClonedFragment {
  const sortedIds = sortedTopicIds(repo, resolveSelectors(repo, selectors))
  const selected = new Set(sortedIds)
  const cloning = { childrenOverride: childrenOverrideFor(repo, selected), withDetachedChildren: false }
  const fragment = new FragmentDraft()
  for (const id of sortedIds) {
    if (fragment.idMap.has(id) || selected.has(parentTopicIdOf(repo, id) ?? '')) continue
    const copy = cloneTopic(repo, id, fragment, cloning)
    if (copy !== null) flattenInto(fragment.topics, copy)
  }
  return fragment.finish()
}

/** Floating children and the callout stay with their topic. */
function flattenInto(list: TopicPatch[], root: TopicPatch): void {
  const pending = [root]
  for (let topic = pending.pop(); topic !== undefined; topic = pending.pop()) {
    const { children } = topic
    delete topic.children
    delete topic.boundaries
    delete topic.summaries
    list.push(topic)
    for (const child of [...(children ?? [])].reverse()) pending.push(child)
  }
}
