/*
 * Checks how many main topics go to the right, both when branch heights decide and when a stored
 * count does.
 */
import { expect, it } from 'vitest'
import { countOfLeadingRunWithout, countOfRightSideBranches } from './mapHalves'

/**
 * Gives each topic its own group, so a cut may fall anywhere.
 */
const apart = (heights: readonly number[]) => heights.map((_, index) => index)

// For two topics the limit is 180 * (ln 2 + 1), about 305: 300 and 300 both stay right, but 310
// leaves the second on the left.
it.each<[string, number, readonly number[], (readonly number[])?]>([
  ['no main topic', 0, []],
  ['a single one', 1, [900]],
  ['two low ones', 2, [300, 300]],
  ['two of which one is high', 1, [310, 300]],
  ['a high one at the end', 3, [100, 100, 100, 300]],
  ['a high one at the start', 1, [500, 20, 20]],
  ['equal ones', 3, [20, 20, 20, 20, 20]],
  ['two in one boundary', 2, [900, 900], [0, 0]],
  ['low ones of which the second belongs with the third', 1, [60, 40, 40], [0, 1, 1]],
  ['a group at the end', 2, [50, 50, 50, 50, 50], [0, 1, 2, 2, 2]],
])('of %s, %d stand on the right', (_name, count, heights, groups = apart(heights)) => {
  expect(countOfRightSideBranches(heights, groups, 35)).toBe(count)
})

// A cut at 2 in [0, 0, 0, 1, 2] would split group 0, so it moves to 3. Counts are clamped first: 7
// becomes 2, -3 becomes 0.
it.each<[string, number, number, readonly number[]]>([
  ['alone', 2, 2, [0, 1, 2, 3, 4]],
  ['where it would cut through a group', 3, 2, [0, 0, 0, 1, 2]],
  ['where no later place is free', 5, 2, [0, 1, 1, 1, 1]],
  ['of 0', 0, 0, [0, 1]],
  ['above the number of topics', 2, 7, [0, 1]],
  ['below 0', 0, -3, [0, 1]],
])('a stored count %s puts %d topics on the right', (_name, count, storedCount, groups) => {
  expect(countOfLeadingRunWithout(groups, storedCount)).toBe(count)
})
