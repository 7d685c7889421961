/*
 * Changes which children of its parent topic a summary covers; the parent stays the same. Callers
 * name the summary by its summary topic, and both steps look up the summary element from that id.
 */
import { requireValue } from '../../../basics/existence'
import { topicElementOf } from '../access'
import type { RepositoryDraft } from '../draft'
import type { Repository } from '../elements'
import { parentTopicIdOf } from '../indexes'
import { type ChildRange, setRange, summaryElementOfTopic, validRange } from '../order/ranges'

export interface SummaryMoveOptions {
  readonly rangeStart?: number | null
  readonly rangeEnd?: number | null
}

export interface SummaryMovePlan {
  readonly range: ChildRange
}

/** Null when the summary's parent has no such children. */
export function planSummaryMove(
  repo: Repository,
  summaryTopicId: string,
  options: SummaryMoveOptions,
): SummaryMovePlan | null {
  const summary = summaryElementOfTopic(repo, summaryTopicId)
  const parentId = parentTopicIdOf(repo, summaryTopicId)
  if (summary === null || parentId === null) return null
  // At least one bound must be given as a number.
  if (typeof options.rangeStart !== 'number' && typeof options.rangeEnd !== 'number') return null
  // A missing bound keeps its present value: 1..3 with a wanted end of 4 becomes 1..4. The -1
  // stands for a bound that is known from neither side.
  const range = {
    start: options.rangeStart ?? summary.rangeStart ?? -1,
    end: options.rangeEnd ?? summary.rangeEnd ?? -1,
  }
  return validRange(range, topicElementOf(repo, parentId)?.children?.length ?? 0) ? { range } : null
}

export function applySummaryMove(draft: RepositoryDraft, summaryTopicId: string, plan: SummaryMovePlan): void {
  setRange(draft, requireValue(summaryElementOfTopic(draft, summaryTopicId)), plan.range)
}
