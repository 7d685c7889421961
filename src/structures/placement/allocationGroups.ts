import type { RangeAllocation } from '../../layout/figures/branch'

/** Per child, the boundaries or summaries that cover it. */
export type AllocationLists = ReadonlyMap<string, readonly RangeAllocation[]>

export function mergeAllocationLists(a: AllocationLists, b: AllocationLists): AllocationLists {
  if (a.size === 0) return b
  if (b.size === 0) return a
  const merged = new Map(a)
  for (const [id, allocations] of b) merged.set(id, [...(a.get(id) ?? []), ...allocations])
  return merged
}

/**
 * Numbers the children by groups that must stay together on one side: a group ends only where every boundary and
 * summary over the next child begins with that child.
 */
export function allocationGroupIndexes(children: readonly string[], allocations: AllocationLists): readonly number[] {
  let group = 0
  return children.map((id, index) => {
    const startsGroup = (allocations.get(id) ?? []).every(({ starts }) => starts)
    if (index > 0 && startsGroup) group += 1
    return group
  })
}
