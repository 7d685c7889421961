import type { RangeAllocation } from '../figures/branch'

/** A run of a topic's children, by their indexes, both ends included. */
export interface ChildRange {
  readonly id: string
  readonly rangeStart: number
  readonly rangeEnd: number
}

type AllocationsByChild = ReadonlyMap<string, readonly RangeAllocation[]>

/** Sorts inner ranges before the ones that contain them, and ranges that start later before the others. */
export function compareRangesForStacking(a: ChildRange, b: ChildRange): number {
  if (isRangeWithin(a, b)) return -100
  if (isRangeWithin(b, a)) return 100
  return b.rangeStart - a.rangeStart
}

function isRangeWithin(inner: ChildRange, outer: ChildRange): boolean {
  return inner.rangeStart >= outer.rangeStart && inner.rangeEnd <= outer.rangeEnd
}

/** For each child, the ranges that cover it, in their order. */
export function rangeMembershipByChild(ranges: readonly ChildRange[], childIds: readonly string[]): AllocationsByChild {
  return new Map(
    childIds.map((childId, index) => [
      childId,
      ranges
        .filter(({ rangeStart, rangeEnd }) => rangeStart <= index && index <= rangeEnd)
        .map(({ id, rangeStart, rangeEnd }) => ({ id, starts: index === rangeStart, ends: index === rangeEnd })),
    ]),
  )
}

export function mergeAllocationLists(first: AllocationsByChild, second: AllocationsByChild): AllocationsByChild {
  const merged = new Map(first)
  for (const [childId, allocations] of second) merged.set(childId, [...(first.get(childId) ?? []), ...allocations])
  return merged
}

export function startsAllRanges(allocations: readonly RangeAllocation[]): boolean {
  return allocations.every(({ starts }) => starts)
}

/** Numbers the groups of children that stay together: a child within a range that began before it joins the last one. */
export function allocationGroupIndexes(
  childIds: readonly string[],
  allocations: AllocationsByChild,
): ReadonlyMap<string, number> {
  let group = 0
  return new Map(
    childIds.map((childId, index) => {
      if (index > 0 && startsAllRanges(allocations.get(childId) ?? [])) group += 1
      return [childId, group]
    }),
  )
}
