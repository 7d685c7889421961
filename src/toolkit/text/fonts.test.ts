/*
 * Checks which weight is chosen when the requested one is missing.
 */
import { expect, test } from 'vitest'
import { matchingFontFor } from './fonts'

test.each([
  [450, [300, 400, 700], 400],
  [450, [300, 500, 700], 500],
  [450, [700, 600], 600],
  [600, [300, 400], 400],
  [600, [900, 700, 400], 700],
  [300, [400, 700], 400],
  [300, [100, 200, 700], 200],
])('weight %d among %j', (weight, weights, chosen) => {
  const faces = weights.flatMap(each => [false, true].map(italic => ({ family: 'A', weight: each, italic })))
  // It matches weight and slant exactly and comes first, so it would win if the family were not
  // compared.
  const decoy = { family: 'B', weight, italic: true }
  expect(matchingFontFor({ family: 'A', weight, italic: true }, [decoy, ...faces])).toEqual({
    family: 'A',
    weight: chosen,
    italic: true,
  })
})
