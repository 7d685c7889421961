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
