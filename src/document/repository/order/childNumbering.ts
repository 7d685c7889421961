import { isSupportedNumberingPattern } from '../../vocabulary/numberingPatterns'
import { topicElementOf } from '../access'
import type { RepositoryDraft } from '../draft'
import { setIndex, topicTypeOf } from '../indexes'

/** Has the children of a topic counted anew at the end of the transaction: thousands of edits may ask for it. */
export function renumberChildren(draft: RepositoryDraft, topicId: string): void {
  draft.parentsToRenumber.add(topicId)
}

export function renumberAllAskedFor(draft: RepositoryDraft): void {
  for (const topicId of draft.parentsToRenumber) countChildren(draft, topicId)
}

/** Each numbering pattern by itself. Children without one keep their index. */
function countChildren(draft: RepositoryDraft, topicId: string): void {
  const counters = new Map<string, number>()
  for (const childId of topicElementOf(draft, topicId)?.children ?? []) {
    const child = topicElementOf(draft, childId)
    const pattern = child?.numberingPattern
    if (!isSupportedNumberingPattern(pattern) || topicTypeOf(draft, childId) !== 'attached') continue
    const last = counters.get(pattern)
    const fixed = child?.numberingFixedIndex
    const index = last === undefined || fixed !== undefined ? (fixed ?? 0) : last + 1
    counters.set(pattern, index)
    setIndex(draft, childId, 'numberingIndex', index)
  }
}
