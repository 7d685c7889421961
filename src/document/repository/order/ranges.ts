import { asBoundaryElement, asSummaryElement, lookupElement, setElementField, topicElementOf } from '../access'
import type { RepositoryDraft } from '../draft'
import type { BoundaryElement, InsertPosition, Repository, SummaryElement } from '../elements'
import { ownerSummaryIdOf, topicTypeOf } from '../indexes'

/** A boundary around children, or a summary: it covers the children `rangeStart` to `rangeEnd` of its parent topic. */
export type RangedElement = BoundaryElement | SummaryElement

/** The lists of a topic that hold such elements; summaries are listed by their summary topics. */
export type RangedList = 'boundaries' | 'summaries'

export interface ChildRange {
  readonly start: number
  readonly end: number
}

/** The range of an element whose ends are both numbers, or null. */
export function rangeOf(element: RangedElement | null): ChildRange | null {
  if (typeof element?.rangeStart !== 'number' || typeof element.rangeEnd !== 'number') return null
  return { start: element.rangeStart, end: element.rangeEnd }
}

/** Whether both ends name one of the children, in order. */
export function validRange(range: ChildRange | null, childCount: number): range is ChildRange {
  if (range === null || !Number.isInteger(range.start) || !Number.isInteger(range.end)) return false
  return range.start >= 0 && range.start <= range.end && range.end < childCount
}

/** The summary that a summary topic stands for, or null for any other id. */
export function summaryElementOfTopic(repo: Repository, topicId: string): SummaryElement | null {
  if (topicTypeOf(repo, topicId) !== 'summary') return null
  const summaryId = ownerSummaryIdOf(repo, topicId)
  return summaryId === null ? null : asSummaryElement(lookupElement(repo, summaryId))
}

export function rangedElementOf(repo: Repository, list: RangedList, id: string): RangedElement | null {
  return list === 'summaries' ? summaryElementOfTopic(repo, id) : asBoundaryElement(lookupElement(repo, id))
}

export function setRange(draft: RepositoryDraft, element: RangedElement, range: ChildRange): void {
  setElementField(draft, element, 'rangeStart', range.start)
  setElementField(draft, element, 'rangeEnd', range.end)
}

export function isAroundParent(element: RangedElement): boolean {
  return element.type === 'boundary' && element.rangeType === 'parent'
}

export type InsertionMode = 'at' | 'before' | 'after'

export function insertionModeOf(position: InsertPosition): InsertionMode {
  if (position.before !== undefined) return 'before'
  return position.after !== undefined ? 'after' : 'at'
}

/**
 * Makes the ranges of a topic's boundaries or summaries follow an insertion of children. A range grows over children
 * that join inside it, and over those put before its first or after its last child by name.
 */
export function shiftRangesForInsertion(
  draft: RepositoryDraft,
  topicId: string,
  list: RangedList,
  mode: InsertionMode,
  index: number,
  count: number,
): void {
  for (const id of topicElementOf(draft, topicId)?.[list] ?? []) {
    const element = rangedElementOf(draft, list, id)
    const range = rangeOf(element)
    if (element === null || range === null || isAroundParent(element)) continue
    const { start, end } = range
    if (start < 0 || end < start) continue
    if (index < start || (index === start && mode !== 'before')) {
      setRange(draft, element, { start: start + count, end: end + count })
    } else if (index <= (mode === 'after' ? end + 1 : end)) {
      setRange(draft, element, { start, end: end + count })
    }
  }
}
