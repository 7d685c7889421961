/*
 * Pins the page counts and scales for one chart of 1588 by 500 pixels, and the refusal of sizes
 * that are no paper.
 */
import { expect, test } from 'vitest'
import { calculateSplit } from './pageSplit'
import { resolvePaperSize } from './paper'

test.each([
  ['fit', undefined, undefined, 1, 1, 0.5],
  ['actual', undefined, undefined, 2, 1, 1],
  ['custom', 3, 2, 3, 1, 1.5],
  ['custom', 4.2, undefined, 5, 2, 2.5],
  ['custom', Number.NaN, 1, 5, 1, 1123 / 500],
  ['custom', 0, -1, 2, 1, 1],
] as const)('"%s" with %s columns and %s rows, on A4', (mode, across, down, columns, rows, scale) => {
  // A4 is 794 by 1123 pixels, so the chart is exactly two sheets wide.
  const split = calculateSplit({ width: 1588, height: 500 }, resolvePaperSize('A4'), mode, across, down)
  expect(split).toEqual({ columns, rows, scale })
})

test.each(['A9', 'constructor', { width: 0, height: 100 }])('%j is no paper', pageSize => {
  expect(() => resolvePaperSize(pageSize as 'A4')).toThrow(/page size/)
})
