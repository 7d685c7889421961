/*
 * Checks that normalizing leaves the fewest spans that look the same, whether it works on plain
 * lists or through the steps of an editor. Attributes move to the defaults only where those are
 * returned with the spans.
 */
import { expect, test } from 'vitest'
import { applySpanAttributes, hoistDefaultTextAttributes, normalizeTextSpans } from './spanNormalizing'
import type { TextSpan } from './textSpan'

const bold = { fontWeight: 700 }

test('equal neighbors join, empty spans go, shared attributes become defaults', () => {
  const spans: TextSpan[] = [
    { text: 'a', ...bold },
    { text: 'b', ...bold },
    { text: '', fontItalic: true },
    { text: 'c' },
  ]
  // The bold stays on "ab" because "c" doesn't share it.
  expect(normalizeTextSpans(spans, {})).toEqual({
    textSpans: [{ text: 'ab', ...bold }, { text: 'c' }],
    defaultAttributes: {},
  })
  // Over bold defaults "c" counts as bold too, so all three join.
  expect(normalizeTextSpans(spans, bold)).toEqual({ textSpans: [{ text: 'abc' }], defaultAttributes: bold })
  const sized = [
    { text: 'a', fontSize: 14 },
    { text: 'b', fontSize: 14, ...bold },
  ]
  // The shared 14 replaces the default of 10.
  expect(hoistDefaultTextAttributes(sized, { fontSize: 10 })).toEqual({
    textSpans: [{ text: 'a' }, { text: 'b', ...bold }],
    defaultAttributes: { fontSize: 14 },
  })
})

// Each step has to return the new list, as the loop goes on with it. After the removal the index
// stays at 1, where "c" now follows "b".
test('normalizing through an editor changes the list by its steps', () => {
  let spans: readonly TextSpan[] = [{ text: '' }, { text: 'b', ...bold }, { text: 'c', ...bold }]
  const steps: string[] = []
  const editing = {
    mergeTextSpan: (index: number) => {
      steps.push(`merge ${index}`)
      spans = [{ text: 'bc', ...bold }]
      return spans
    },
    removeTextSpan: (index: number) => {
      steps.push(`remove ${index}`)
      spans = spans.filter((_, at) => at !== index)
      return spans
    },
  }
  expect(normalizeTextSpans(spans, {}, editing).textSpans).toEqual([{ text: 'bc' }])
  expect(steps).toEqual(['remove 0', 'merge 1'])
})

test('an attribute for the whole text replaces those of the spans and leaves their other attributes', () => {
  const spans: TextSpan[] = [
    { text: 'a', fontSize: 8, ...bold },
    { text: 'b', fontSize: 9, ...bold },
  ]
  // Once the sizes are equal the spans join. The size is left to the caller's attributes, but the
  // bold stays, as it isn't among them.
  expect(applySpanAttributes(spans, { fontSize: 12 }, () => ({ fontSize: 12 }))).toEqual([{ text: 'ab', ...bold }])
  // Without the weight, the sizes 8 and 9 still keep the spans apart.
  expect(applySpanAttributes(spans, {}, () => ({ fontWeight: undefined }))).toEqual([
    { text: 'a', fontSize: 8 },
    { text: 'b', fontSize: 9 },
  ])
})
