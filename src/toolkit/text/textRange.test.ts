/*
 * Checks that a range is put in order, clamped to the text and moved off the edges of spans before
 * anything is cut or changed by it.
 */
import { expect, test } from 'vitest'
import { orderedTextRange, textSpansByApplyingAttributes, textSpansInRange } from './textRange'

const bold = { fontWeight: 700 }
const rangeOf = (anchorIndex: number, anchorOffset: number, focusIndex: number, focusOffset: number) => ({
  anchor: { index: anchorIndex, offset: anchorOffset },
  focus: { index: focusIndex, offset: focusOffset },
})

test('ranges come in order, within the text and off the edges of spans', () => {
  const spans = [{ text: 'abc' }, { text: 'def' }]
  // Drawn backward, it starts behind "abc", where it covers nothing, and so moves on to "def".
  expect(orderedTextRange(spans, rangeOf(1, 2, 0, 3))).toEqual([
    { index: 1, offset: 0 },
    { index: 1, offset: 2 },
  ])
  // An index outside the list gives the start or end of the text, whatever its offset.
  expect(orderedTextRange(spans, rangeOf(-1, 5, 9, 0))).toEqual([
    { index: 0, offset: 0 },
    { index: 1, offset: 3 },
  ])
  // Moving both ends would make them cross, so the range collapses at its start.
  expect(orderedTextRange(spans, rangeOf(0, 3, 1, 0))).toEqual([
    { index: 0, offset: 3 },
    { index: 0, offset: 3 },
  ])
  expect(textSpansInRange(spans, rangeOf(0, 3, 1, 2))).toEqual([{ text: 'de' }])
  expect(textSpansInRange(spans, rangeOf(0, 1, 1, 1))).toEqual([{ text: 'bc' }, { text: 'd' }])
  expect(textSpansInRange(spans, rangeOf(0, 3, 1, 0))).toBeNull()
  expect(textSpansInRange(spans, rangeOf(0, 1, 0, 1))).toBeNull()
})

test('attributes apply inside the range only', () => {
  const spans = [{ text: 'abc' }, { text: 'def', ...bold }]
  // "bc" turns bold and joins "d" and "ef", which were bold before.
  expect(textSpansByApplyingAttributes(spans, rangeOf(0, 1, 1, 1), () => bold)).toEqual([
    { text: 'a' },
    { text: 'bcdef', ...bold },
  ])
  // A collapsed range returns the very same list.
  expect(textSpansByApplyingAttributes(spans, rangeOf(0, 1, 0, 1), () => bold)).toBe(spans)
})
