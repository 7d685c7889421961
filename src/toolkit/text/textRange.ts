import { isStructurallyEqual } from '../../basics/equality'
import { clamp } from '../../basics/numbers'
import { type TextAttributes, type TextSpan, textAttributesOf } from './textSpan'

/** A place in a list of spans: the span's index and an offset into its text, in UTF-16 code units. */
export interface TextLocation {
  readonly index: number
  readonly offset: number
}

/** From where a selection was begun to where it was drawn; the focus may lie before the anchor. */
export interface TextRange {
  readonly anchor: TextLocation
  readonly focus: TextLocation
}

export function isCollapsedTextRange({ anchor, focus }: TextRange): boolean {
  return isSameLocation(anchor, focus)
}

export function isBackwardTextRange({ anchor, focus }: TextRange): boolean {
  return isBefore(focus, anchor)
}

function isSameLocation(a: TextLocation, b: TextLocation): boolean {
  return a.index === b.index && a.offset === b.offset
}

function isBefore(a: TextLocation, b: TextLocation): boolean {
  return a.index < b.index || (a.index === b.index && a.offset < b.offset)
}

/** Start and end of the range within the text, in the order of the text. */
export function orderedTextRange(
  spans: readonly TextSpan[],
  range: TextRange,
): readonly [start: TextLocation, end: TextLocation] {
  const { anchor, focus } = range
  return snapTextRangeToSpanEdges(spans, isBackwardTextRange(range) ? [focus, anchor] : [anchor, focus])
}

/** Moves a start off the end of a span, and an end off the start of one, to the neighbor that the range covers. */
export function snapTextRangeToSpanEdges(
  spans: readonly TextSpan[],
  range: readonly [start: TextLocation, end: TextLocation],
): readonly [start: TextLocation, end: TextLocation] {
  const start = clampedLocation(spans, range[0])
  const end = clampedLocation(spans, range[1])
  if (!isBefore(start, end)) return [start, end]
  const isAtSpanEnd = start.offset === lengthOfSpan(spans, start.index) && start.index + 1 < spans.length
  const isAtSpanStart = end.offset === 0 && end.index > 0
  const snappedStart = isAtSpanEnd ? { index: start.index + 1, offset: 0 } : start
  const snappedEnd = isAtSpanStart ? { index: end.index - 1, offset: lengthOfSpan(spans, end.index - 1) } : end
  // From the end of one span to the start of the next there is no text, and the two would pass each other.
  return isBefore(snappedEnd, snappedStart) ? [start, start] : [snappedStart, snappedEnd]
}

function clampedLocation(spans: readonly TextSpan[], { index, offset }: TextLocation): TextLocation {
  if (index < 0 || spans.length === 0) return { index: 0, offset: 0 }
  if (index >= spans.length) return { index: spans.length - 1, offset: lengthOfSpan(spans, spans.length - 1) }
  return { index, offset: clamp(offset, 0, lengthOfSpan(spans, index)) }
}

function lengthOfSpan(spans: readonly TextSpan[], index: number): number {
  return spans[index]?.text.length ?? 0
}

/** The spans cut to the range; null without a range, without spans and for a collapsed range. */
export function textSpansInRange(
  spans: readonly TextSpan[],
  range: TextRange | null | undefined,
): readonly TextSpan[] | null {
  if (!range || spans.length === 0) return null
  const [start, end] = orderedTextRange(spans, range)
  if (!isBefore(start, end)) return null
  return spans.slice(start.index, end.index + 1).map((span, i) => {
    const index = start.index + i
    const from = index === start.index ? start.offset : 0
    const to = index === end.index ? end.offset : span.text.length
    return from === 0 && to === span.text.length ? span : { ...span, text: span.text.slice(from, to) }
  })
}

/** Sets what `attributesFor` makes of a span's attributes, inside the range only. */
export function textSpansByApplyingAttributes(
  spans: readonly TextSpan[],
  range: TextRange,
  attributesFor: (previous: TextAttributes) => TextAttributes,
): readonly TextSpan[] {
  if (spans.length === 0) return spans
  const [start, end] = orderedTextRange(spans, range)
  if (!isBefore(start, end)) return spans
  const pieces = spans.flatMap((span, index) => {
    if (index < start.index || index > end.index) return [span]
    const from = index === start.index ? start.offset : 0
    const to = index === end.index ? end.offset : span.text.length
    const inside = { ...span, ...attributesFor(textAttributesOf(span)), text: span.text.slice(from, to) }
    return [{ ...span, text: span.text.slice(0, from) }, inside, { ...span, text: span.text.slice(to) }].filter(
      piece => piece.text !== '',
    )
  })
  return withoutNeedlessSpans(pieces)
}

/** Without empty spans, and neighbors of equal attributes joined; at least one span remains. */
function withoutNeedlessSpans(pieces: readonly TextSpan[]): readonly TextSpan[] {
  const cleaned: TextSpan[] = []
  for (const piece of pieces) {
    if (piece.text === '') continue
    const last = cleaned[cleaned.length - 1]
    if (last && isStructurallyEqual(textAttributesOf(last), textAttributesOf(piece))) {
      cleaned[cleaned.length - 1] = { ...last, text: last.text + piece.text }
    } else cleaned.push(piece)
  }
  return cleaned.length > 0 ? cleaned : pieces.slice(0, 1)
}
