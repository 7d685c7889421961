/*
 * Checks the stacking order of child ranges and the groups that ranges force on children.
 */
import { expect, it } from 'vitest'
import { allocationGroupIndexes, compareRangesForStacking, rangeMembershipByChild } from './childRanges'

const rangeOf = (rangeStart: number, rangeEnd: number) => ({ id: `${rangeStart}-${rangeEnd}`, rangeStart, rangeEnd })

it('sorts inner ranges before the ones around them, and later ones before earlier ones', () => {
  const sorted = [rangeOf(0, 4), rangeOf(0, 1), rangeOf(3, 4)].sort(compareRangesForStacking)
  expect(sorted.map(({ id }) => id)).toEqual(['3-4', '0-1', '0-4'])
})

it('keeps children together that a range began before', () => {
  const childIds = ['a', 'b', 'c', 'd']
  // The second range runs past the last index, 3, so it is cut there and no child gets `ends` for
  // it.
  const membership = rangeMembershipByChild([rangeOf(1, 2), rangeOf(2, 9)], childIds)
  expect(membership.get('c')).toEqual([
    { id: '1-2', starts: false, ends: true },
    { id: '2-9', starts: true, ends: false },
  ])
  // "b" opens a group because its only range starts there; "c" and "d" each lie in a range begun
  // earlier and stay in it.
  expect(allocationGroupIndexes(childIds, membership)).toEqual([0, 1, 1, 1])
})
