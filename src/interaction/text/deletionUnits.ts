import type { TextLocation } from '../../toolkit/text/textRange'
import { plainTextOf, type TextSpan } from '../../toolkit/text/textSpan'
import { endOfSpans, startOfText } from './textOperations'

export type DeletionUnit = 'character' | 'word' | 'line'

/** The other end of what one key deletes at a caret: behind it, or with `reverse` in front of it. */
export function pointAfterDeletionUnit(
  spans: readonly TextSpan[],
  location: TextLocation,
  unit: DeletionUnit,
  reverse: boolean,
): TextLocation {
  const text = plainTextOf(spans)
  const position = positionOfLocation(spans, location)
  const rest = reverse ? text.slice(0, position) : text.slice(position)
  if (rest === '') return reverse ? startOfText : endOfSpans(spans)
  const length = unitLengths[unit](rest, reverse)
  return locationOfPosition(spans, reverse ? position - length : position + length)
}

/** How many code units of the whole text lie before a location. */
export function positionOfLocation(spans: readonly TextSpan[], { index, offset }: TextLocation): number {
  return plainTextOf(spans.slice(0, index)).length + offset
}

function locationOfPosition(spans: readonly TextSpan[], position: number): TextLocation {
  let offset = position
  for (const [index, { text }] of spans.entries()) {
    if (offset <= text.length) return { index, offset }
    offset -= text.length
  }
  return endOfSpans(spans)
}

/** The length of the first unit of a text that isn't empty, or with `reverse` of its last. */
const unitLengths: Record<DeletionUnit, (text: string, reverse: boolean) => number> = {
  character(text, reverse) {
    const graphemes = new Intl.Segmenter(undefined, { granularity: 'grapheme' }).segment(text)
    return graphemes.containing(reverse ? text.length - 1 : 0)?.segment.length ?? 1
  },
  word(text, reverse) {
    const segments = [...new Intl.Segmenter(undefined, { granularity: 'word' }).segment(text)]
    let length = 0
    for (const { segment } of reverse ? segments.reverse() : segments) {
      length += segment.length
      if (!BETWEEN_WORDS.test(segment)) break
    }
    return length
  },
  line(text, reverse) {
    const lines = text.split('\n')
    return Math.max(1, lines.at(reverse ? -1 : 0)?.length ?? 0)
  },
}

const BETWEEN_WORDS = /^[\s\p{P}]+$/u
