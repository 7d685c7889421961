import type { Rgba } from '../color/rgba'
import type { TextDecoration } from './textEnums'

/** How a run of text looks. An absent attribute leaves the choice to the defaults around the run. */
export interface TextAttributes {
  /** Family names, the preferred one first. */
  readonly fontFamily?: readonly string[]
  readonly fontSize?: number
  /** 100 to 900, see `FontWeight`. */
  readonly fontWeight?: number
  readonly fontItalic?: boolean
  readonly textColor?: Rgba
  readonly textBackgroundColor?: Rgba
  readonly textDecoration?: TextDecoration
}

/** A run of text with attributes of its own. Titles, labels and notes are lists of these over default attributes. */
export interface TextSpan extends TextAttributes {
  readonly text: string
  /** The span's width is taken from a canvas, not from a laid-out element. */
  readonly requiresCanvasMeasurement?: boolean
}

/** The attributes, in the order in which shared ones are moved to the defaults. */
export const TEXT_ATTRIBUTE_KEYS = [
  'fontFamily',
  'fontSize',
  'fontWeight',
  'fontItalic',
  'textColor',
  'textBackgroundColor',
  'textDecoration',
] as const satisfies readonly (keyof TextAttributes)[]

/** The attributes alone; absent ones stay absent. */
export function textAttributesOf(span: TextAttributes): TextAttributes {
  const attributes: { -readonly [Key in keyof TextAttributes]: TextAttributes[Key] } = {}
  if (span.fontFamily !== undefined) attributes.fontFamily = span.fontFamily
  if (span.fontSize !== undefined) attributes.fontSize = span.fontSize
  if (span.fontWeight !== undefined) attributes.fontWeight = span.fontWeight
  if (span.fontItalic !== undefined) attributes.fontItalic = span.fontItalic
  if (span.textColor !== undefined) attributes.textColor = span.textColor
  if (span.textBackgroundColor !== undefined) attributes.textBackgroundColor = span.textBackgroundColor
  if (span.textDecoration !== undefined) attributes.textDecoration = span.textDecoration
  return attributes
}

export function hasNoTextAttributes(span: TextAttributes): boolean {
  return TEXT_ATTRIBUTE_KEYS.every(key => span[key] === undefined)
}

export function plainTextOf(textOrSpans: string | readonly { readonly text: string }[]): string {
  if (typeof textOrSpans === 'string') return textOrSpans
  let text = ''
  for (const span of textOrSpans) text += span.text
  return text
}

/** The text of spans that are a single one without any attribute; null for all others. */
export function plainSpanTextOf(spans: readonly TextSpan[]): string | null {
  const span = spans.length === 1 ? spans[0] : undefined
  if (!span) return null
  for (const name in span) if (name !== 'text' && Reflect.get(span, name) !== undefined) return null
  return span.text
}

/** What a text view shows, or a single empty span for a view without content. */
export function contentOrEmptySpan(textView: { readonly content: readonly TextSpan[] }): readonly TextSpan[] {
  return textView.content.length > 0 ? textView.content : [{ text: '' }]
}

/** Gives a text view without text a blank, so that it is as high as a line. */
export function ensureVisibleTextContent<T extends { readonly content: readonly TextSpan[] }>(
  textView: T,
): T | (T & { readonly content: readonly TextSpan[]; readonly lineWrap: 'wrap' }) {
  return plainTextOf(textView.content) === '' ? { ...textView, content: [{ text: ' ' }], lineWrap: 'wrap' } : textView
}

/** The spans with a blank where an empty last line would otherwise be measured without height. */
export function spansForMeasuring(spans: readonly TextSpan[]): readonly TextSpan[] {
  const last = spans[spans.length - 1]
  if (last === undefined) return [{ text: ' ' }]
  return last.text.endsWith('\n') ? [...spans.slice(0, -1), { ...last, text: `${last.text} ` }] : spans
}

/** Far more than anybody reads in a map. A browser takes minutes for the lines of much longer texts. */
const MOST_DRAWN_CHARACTERS = 10_000

/** What is measured and drawn of a text: all, unless it is so long that it would hold up the page. */
export function drawnTextOf(text: string, room = MOST_DRAWN_CHARACTERS): string {
  // Half a character can't be written into a file.
  return text.length > room ? `${text.slice(0, room).replace(/[\ud800-\udbff]$/, '')}…` : text
}

/** The same for spans. */
export function drawnSpansOf(spans: readonly TextSpan[]): readonly TextSpan[] {
  let room = MOST_DRAWN_CHARACTERS
  for (const [index, span] of spans.entries()) {
    if (span.text.length > room) return [...spans.slice(0, index), { ...span, text: drawnTextOf(span.text, room) }]
    room -= span.text.length
  }
  return spans
}

/**
 * Up to a letter or digit. Some browsers draw each node by itself, so no sign of several letters is torn if that can be
 * helped: neither by a letter that goes with the one before it, as in "لا", "ทำ" and Korean typed in parts, nor behind a
 * mark that joins two, as in "क्ष".
 */
const pieceOfWord =
  /\S{99,119}?[\p{Alphabetic}\p{N}](?=[\p{L}\p{N}])(?![\u0622-\u0627\u0e33\u0eb3\u1160-\u11ff])|\S{120}(?=\p{L})/gu

/**
 * What to write into text nodes of their own, side by side: long texts with endless words in pieces, which look like one.
 * Where letters are joined, or moved closer to each other, browsers shape the rest of a word in its node anew for each
 * line, which takes them seconds.
 */
export function textPiecesOf(text: string): readonly string[] {
  // Thousands of short texts are written at once.
  if (text.length < 1000) return [text]
  // Web addresses stay whole: where a font draws two letters as one sign, as many do "fi" and some "ex", the second would
  // be missing if a line and a piece begin with it.
  const endlessWord = text.length < 2000 ? /[^\s\p{ASCII}]{300}/u : /\S{300}/
  if (!endlessWord.test(text)) return [text]
  const pieces: string[] = []
  let start = 0
  for (const { 0: piece, index } of text.matchAll(pieceOfWord)) {
    const end = index + piece.length
    pieces.push(text.slice(start, end))
    start = end
  }
  return [...pieces, text.slice(start)]
}

/** Word processors and slide programs write a line break inside a paragraph as a vertical tab. */
export function normalizeLineBreaks(text: string): string {
  return text.replace(/\r\n?|\v/g, '\n')
}

export function normalizeSpanLineBreaks<T extends { readonly text: string }>(spans: readonly T[]): T[] {
  return spans.map(span => ({ ...span, text: normalizeLineBreaks(span.text) }))
}

/** Cuts the spans at every separator; both sides keep the attributes. */
export function splitSpansIntoLines<T extends { readonly text: string }>(
  spans: readonly T[],
  separator: string,
): T[][] {
  let line: T[] = []
  const lines = [line]
  for (const span of spans) {
    let rest = span.text
    while (rest !== '') {
      const position = rest.indexOf(separator)
      if (position < 0) {
        line.push({ ...span, text: rest })
        break
      }
      line.push({ ...span, text: rest.slice(0, position) })
      line = []
      lines.push(line)
      rest = rest.slice(position + separator.length)
    }
  }
  return lines
}

export function spanAt<T extends TextSpan>(spans: readonly T[], index: number): T | null {
  return spans[index] ?? null
}
