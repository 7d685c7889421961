/*
 * Moves a boundary to another parent topic, to other children of its parent, or around a detached
 * topic itself. Planning only reads and checks; its plan holds the complete new range, so that
 * applying it has nothing left to decide. Apply a plan to a draft in the state it was made for,
 * because its indexes count the children found then.
 */
import { requireValue } from '../../../basics/existence'
import {
  asBoundaryElement,
  inSameSheet,
  lookupElement,
  resolveSelector,
  setElementField,
  topicElementOf,
} from '../access'
import type { RepositoryDraft } from '../draft'
import type { BoundaryRangeType, Repository, Selector } from '../elements'
import { parentTopicIdOf, setIndex, topicTypeOf } from '../indexes'
import { without } from '../order/insertPosition'
import { type ChildRange, setRange } from '../order/ranges'

export interface BoundaryMoveOptions {
  readonly parentTopic?: Selector | null
  readonly rangeType?: BoundaryRangeType | null
  readonly rangeStart?: number | null
  readonly rangeEnd?: number | null
}

export interface BoundaryMovePlan {
  /** Null when the boundary stays with its parent topic. */
  readonly newParentId: string | null
  readonly rangeType: BoundaryRangeType
  readonly range: ChildRange
}

/** Null when the boundary cannot surround that. */
export function planBoundaryMove(
  repo: Repository,
  boundaryId: string,
  options: BoundaryMoveOptions,
): BoundaryMovePlan | null {
  const boundary = asBoundaryElement(lookupElement(repo, boundaryId))
  const newParentId = options.parentTopic ? resolveSelector(repo, options.parentTopic) : null
  // A parent that was asked for but not found ends the move, while no parent asked for means that
  // the boundary stays where it is.
  if (boundary === null || (options.parentTopic && newParentId === null)) return null
  if (newParentId !== null && !inSameSheet(repo, boundaryId, newParentId)) return null
  if (options.rangeType === 'parent') {
    // Surrounding a topic itself needs that topic named in the options; the present parent is not
    // filled in here.
    if (newParentId === null || topicTypeOf(repo, newParentId) !== 'detached') return null
    return { newParentId, rangeType: 'parent', range: { start: 0, end: 0 } }
  }
  // Indexes count in the parent that the boundary will have, so a present range is kept only as
  // far as the new parent has such children.
  const parentId = newParentId ?? parentTopicIdOf(repo, boundaryId)
  const childCount = (parentId === null ? null : topicElementOf(repo, parentId))?.children?.length ?? 0
  const start = childIndexOr(options.rangeStart, boundary.rangeStart, childCount)
  const end = childIndexOr(options.rangeEnd, boundary.rangeEnd, childCount)
  if (start === null || end === null || start > end) return null
  return { newParentId, rangeType: 'children', range: { start, end } }
}

export function applyBoundaryMove(draft: RepositoryDraft, boundaryId: string, plan: BoundaryMovePlan): void {
  const { newParentId } = plan
  const oldParentId = parentTopicIdOf(draft, boundaryId)
  // Naming the present parent again leaves its list alone, so the boundary keeps its place there.
  if (newParentId !== null && newParentId !== oldParentId) {
    const oldParent = oldParentId === null ? null : topicElementOf(draft, oldParentId)
    if (oldParent) setElementField(draft, oldParent, 'boundaries', without(oldParent.boundaries, boundaryId))
    const newParent = requireValue(topicElementOf(draft, newParentId))
    setElementField(draft, newParent, 'boundaries', [...(newParent.boundaries ?? []), boundaryId])
    setIndex(draft, boundaryId, 'parentTopicId', newParentId)
  }
  const boundary = requireValue(asBoundaryElement(lookupElement(draft, boundaryId)))
  setElementField(draft, boundary, 'rangeType', plan.rangeType)
  setRange(draft, boundary, plan.range)
}

/** The wanted index if there is such a child, else the present one if there is. */
function childIndexOr(
  wanted: number | null | undefined,
  present: number | undefined,
  childCount: number,
): number | null {
  // With 3 children, a wanted 5 and a present 1 give 1; a wanted 5 and a present 4 give null.
  // Without children there is no valid index at all.
  const isChild = (index: unknown): index is number =>
    Number.isInteger(index) && Number(index) >= 0 && Number(index) < childCount
  if (isChild(wanted)) return wanted
  return isChild(present) ? present : null
}
