/*
 * Checks that label text is split, cleaned up and joined again, and that sorting under "auto" puts
 * numbers by size before words, while "manual" keeps the given order.
 */
import { expect, test } from 'vitest'
import { joinTopicLabels, sortTopicLabels, splitTopicLabels } from './labels'

test('labels survive being edited as one text, with commas of either width', () => {
  const labels = splitTopicLabels(' a, b,, a，c ')
  expect(labels).toEqual(['a', 'b', 'c'])
  expect(joinTopicLabels(labels)).toBe('a, b, c')
  expect(splitTopicLabels(null)).toEqual([])
})

test.each([
  { sortOrder: 'auto', locales: 'en-US', sorted: ['9', '10', '12 b', 'A', 'b'] },
  // Not a language tag: the platform's own order serves.
  { sortOrder: 'auto', locales: 'en_US', sorted: ['9', '10', '12 b', 'A', 'b'] },
  { sortOrder: 'manual', locales: 'en-US', sorted: ['12 b', '10', '9', 'b', 'A'] },
])('labels sort $sortOrder for $locales', ({ sorted, ...sorting }) => {
  // The last label, " 9 ", trims to the "9" that is already there, so six labels go in and five
  // come out under either order.
  expect(sortTopicLabels(['12 b', '10', '9', 'b', 'A', ' 9 '], sorting)).toEqual(sorted)
})
