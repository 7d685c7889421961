import { resolveSelectors } from '../../repository/access'
import type { Repository, Selector } from '../../repository/elements'
import type { TopicPatch } from '../../repository/patches'
import type { ClonedFragment } from './clonedFragment'
import { cloneTopic } from './cloneElements'
import { FragmentDraft } from './fragmentDraft'
import { childrenOverrideFor, comesWithParent, sortedTopicIds } from './selectedTopics'

/**
 * Copies the selected topics and everything below them as one flat list, each topic before its children. Of what sums
 * them up, only the selected topics are in it.
 */
export function flattenCloneSelection(repo: Repository, selectors: readonly Selector[]): ClonedFragment {
  const sortedIds = sortedTopicIds(repo, resolveSelectors(repo, selectors))
  const selected = new Set(sortedIds)
  const childrenOverride = childrenOverrideFor(repo, selected)
  const fragment = new FragmentDraft()
  const copies = sortedIds.flatMap(id => {
    if (fragment.idMap.has(id) || comesWithParent(repo, id, selected, childrenOverride)) return []
    return cloneTopic(repo, id, fragment, { childrenOverride, withDetachedChildren: false }) ?? []
  })
  const selectedCopies = new Set(sortedIds.map(id => fragment.idMap.get(id)))
  for (const copy of copies) flattenInto(fragment.topics, copy, selectedCopies)
  return fragment.finish()
}

/** Floating children and the callout stay with their topic. */
function flattenInto(list: TopicPatch[], root: TopicPatch, selectedCopies: ReadonlySet<string | undefined>): void {
  const pending = [root]
  for (let topic = pending.pop(); topic !== undefined; topic = pending.pop()) {
    const { children, summaries } = topic
    delete topic.children
    delete topic.boundaries
    delete topic.summaries
    list.push(topic)
    const summaryTopics = summaries?.flatMap(each =>
      each.topic && selectedCopies.has(each.topic.id) ? each.topic : [],
    )
    for (const below of [...(children ?? []), ...(summaryTopics ?? [])].reverse()) pending.push(below)
  }
}
