import { expect, test } from 'vitest'
import { matchingFontFor } from './fonts'
import { applySpanAttributes, hoistDefaultTextAttributes, normalizeTextSpans } from './spanNormalizing'
import { orderedTextRange, textSpansByApplyingAttributes, textSpansInRange } from './textRange'
import {
  ensureVisibleTextContent,
  normalizeLineBreaks,
  spansForMeasuring,
  splitSpansIntoLines,
  type TextSpan,
  textPiecesOf,
} from './textSpan'

const bold = { fontWeight: 700 }
const rangeOf = (anchorIndex: number, anchorOffset: number, focusIndex: number, focusOffset: number) => ({
  anchor: { index: anchorIndex, offset: anchorOffset },
  focus: { index: focusIndex, offset: focusOffset },
})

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
  expect(spansForMeasuring([{ text: 'a' }, { text: 'b\n', ...bold }])).toEqual([
    { text: 'a' },
    { text: 'b\n ', ...bold },
  ])
  expect(ensureVisibleTextContent({ content: [{ text: '' }] })).toEqual({ content: [{ text: ' ' }], lineWrap: 'wrap' })
  expect(normalizeLineBreaks('a\r\nb\rc\n')).toBe('a\nb\nc\n')
})

test('equal neighbors join, empty spans go, shared attributes become defaults', () => {
  const spans: TextSpan[] = [
    { text: 'a', ...bold },
    { text: 'b', ...bold },
    { text: '', fontItalic: true },
    { text: 'c' },
  ]
  expect(normalizeTextSpans(spans, {})).toEqual({
    textSpans: [{ text: 'ab', ...bold }, { text: 'c' }],
    defaultAttributes: {},
  })
  expect(normalizeTextSpans(spans, bold)).toEqual({ textSpans: [{ text: 'abc' }], defaultAttributes: bold })
  const sized = [
    { text: 'a', fontSize: 14 },
    { text: 'b', fontSize: 14, ...bold },
  ]
  expect(hoistDefaultTextAttributes(sized, { fontSize: 10 })).toEqual({
    textSpans: [{ text: 'a' }, { text: 'b', ...bold }],
    defaultAttributes: { fontSize: 14 },
  })
})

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
  expect(applySpanAttributes(spans, { fontSize: 12 }, () => ({ fontSize: 12 }))).toEqual([{ text: 'ab', ...bold }])
  expect(applySpanAttributes(spans, {}, () => ({ fontWeight: undefined }))).toEqual([
    { text: 'a', fontSize: 8 },
    { text: 'b', fontSize: 9 },
  ])
})

test('ranges come in order, within the text and off the edges of spans', () => {
  const spans = [{ text: 'abc' }, { text: 'def' }]
  expect(orderedTextRange(spans, rangeOf(1, 2, 0, 3))).toEqual([
    { index: 1, offset: 0 },
    { index: 1, offset: 2 },
  ])
  expect(orderedTextRange(spans, rangeOf(-1, 5, 9, 0))).toEqual([
    { index: 0, offset: 0 },
    { index: 1, offset: 3 },
  ])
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
  expect(textSpansByApplyingAttributes(spans, rangeOf(0, 1, 1, 1), () => bold)).toEqual([
    { text: 'a' },
    { text: 'bcdef', ...bold },
  ])
  expect(textSpansByApplyingAttributes(spans, rangeOf(0, 1, 0, 1), () => bold)).toBe(spans)
})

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
  const decoy = { family: 'B', weight, italic: true }
  expect(matchingFontFor({ family: 'A', weight, italic: true }, [decoy, ...faces])).toEqual({
    family: 'A',
    weight: chosen,
    italic: true,
  })
})

test.each([
  ['x', 2000],
  ['አማርኛ', 300],
  ['𞤀𞤣', 300],
])('an endless word of %s is written in pieces', (letters, times) => {
  const text = `${letters.repeat(times)} end`
  const pieces = textPiecesOf(text)
  expect(pieces.join('')).toBe(text)
  for (const piece of pieces) expect(piece).toMatch(/^.{0,220}$/u)
})

test.each(['لا', 'น้ำ', 'ក្ក', '\u1112\u1161\u11ab'])('an endless word is never cut within %s', sign => {
  for (const piece of textPiecesOf(sign.repeat(700))) expect(piece).toMatch(new RegExp(`^(${sign}){1,100}$`))
})

test('a web address of a thousand letters stays whole', () => {
  const address = `https://example.com/${'ex'.repeat(500)}`
  expect(textPiecesOf(address)).toEqual([address])
})
