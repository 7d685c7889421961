import type { RangeAllocation } from '../figures/branch'

/** A run of a topic's children, by their indexes, both ends included. */
export interface ChildRange {
  readonly id: string
  readonly rangeStart: number
  readonly rangeEnd: number
}

/** Per child, the boundaries or summaries that cover it. */
export type AllocationLists = ReadonlyMap<string, readonly RangeAllocation[]>

/** Sorts inner ranges before the ones that contain them, and ranges that start later before the others. */
export function compareRangesForStacking(a: ChildRange, b: ChildRange): number {
  if (isRangeWithin(a, b)) return -100
  if (isRangeWithin(b, a)) return 100
  return b.rangeStart - a.rangeStart
}

export function isRangeWithin(inner: Omit<ChildRange, 'id'>, outer: Omit<ChildRange, 'id'>): boolean {
  return inner.rangeStart >= outer.rangeStart && inner.rangeEnd <= outer.rangeEnd
}

/** For each child, the ranges that cover it, in their order. */
export function rangeMembershipByChild(ranges: readonly ChildRange[], childIds: readonly string[]): AllocationLists {
  const listsInOrder = childIds.map((): RangeAllocation[] => [])
  for (const { id, rangeStart, rangeEnd } of ranges) {
    const last = Math.min(rangeEnd, childIds.length - 1)
    for (let index = Math.max(0, rangeStart); index <= last; index++) {
      listsInOrder[index]?.push({ id, starts: index === rangeStart, ends: index === rangeEnd })
    }
  }
  return new Map(childIds.map((childId, index) => [childId, listsInOrder[index] ?? []]))
}

export function mergeAllocationLists(first: AllocationLists, second: AllocationLists): AllocationLists {
  if (first.size === 0) return second
  if (second.size === 0) return first
  const merged = new Map(first)
  for (const [childId, allocations] of second) merged.set(childId, [...(first.get(childId) ?? []), ...allocations])
  return merged
}

export function startsAllRanges(allocations: readonly RangeAllocation[]): boolean {
  return allocations.every(({ starts }) => starts)
}

/**
 * For each child the number of its group. Groups stay together on one side: a child within a range that began before it
 * belongs to the group of the child before it.
 */
export function allocationGroupIndexes(childIds: readonly string[], allocations: AllocationLists): readonly number[] {
  let group = 0
  return childIds.map((childId, index) => {
    if (index > 0 && startsAllRanges(allocations.get(childId) ?? [])) group += 1
    return group
  })
}
