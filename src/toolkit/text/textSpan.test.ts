/*
 * Checks how spans are cut into lines, how texts without height get a blank, and that all line
 * breaks become "\n".
 */
import { expect, test } from 'vitest'
import { ensureVisibleTextContent, normalizeLineBreaks, spansForMeasuring, splitSpansIntoLines } from './textSpan'

const bold = { fontWeight: 700 }

// A break at the end leaves a last line without spans, one at the start a span without text.
test.each([
  [['ab\ncd'], [['ab'], ['cd']]],
  [['ab\n'], [['ab'], []]],
  [['\nx'], [[''], ['x']]],
  [
    ['a', '', 'b\nc', 'd'],
    [
      ['a', 'b'],
      ['c', 'd'],
    ],
  ],
])('%j in lines', (texts, lines) => {
  const spans = texts.map(text => ({ text, ...bold }))
  expect(splitSpansIntoLines(spans, '\n')).toEqual(lines.map(line => line.map(text => ({ text, ...bold }))))
})

test('texts that would have no height get a blank', () => {
  expect(spansForMeasuring([])).toEqual([{ text: ' ' }])
  // The blank joins the last span and so takes its attributes.
  expect(spansForMeasuring([{ text: 'a' }, { text: 'b\n', ...bold }])).toEqual([
    { text: 'a' },
    { text: 'b\n ', ...bold },
  ])
  expect(ensureVisibleTextContent({ content: [{ text: '' }] })).toEqual({ content: [{ text: ' ' }], lineWrap: 'wrap' })
  expect(normalizeLineBreaks('a\r\nb\rc\n')).toBe('a\nb\nc\n')
})
