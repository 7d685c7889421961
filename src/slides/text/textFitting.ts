import { bestCandidate, type FontSizeRange } from './probing'
import type { TextMeasurement } from './textMeasurer'

const characters = new Intl.Segmenter()

/** The characters within the first `length` UTF-16 units, but at least one, and "..."; or the whole text. */
export function truncateWithEllipsis(text: string, length: number): string {
  const segments = characters.segment(text)
  const end = segments.containing(length)?.index ?? text.length
  const shown = text.slice(0, end) || (segments.containing(0)?.segment ?? '')
  return shown.length === text.length ? text : `${shown}...`
}

/** For a text that is too long: the longest cut of it that passes, and at worst its first character. */
export function longestPassingCut<Candidate>(
  text: string,
  make: (text: string) => Candidate,
  test: (candidate: Candidate) => boolean,
): Candidate {
  const cutTo = (length: number) => make(truncateWithEllipsis(text, length))
  return bestCandidate([Math.max(text.length - 1, 1), 1], cutTo, test) ?? cutTo(1)
}

/** Large type wants less air between its lines. */
export function lineHeightFactorFor(fontSize: number): number {
  if (fontSize < 50) return 1.5
  return fontSize < 90 ? 1.4 : 1.3
}

export function lineHeightForFontSize(fontSize: number): string {
  return `${lineHeightFactorFor(fontSize)}em`
}

export interface TitleFontSizeRanges {
  readonly singleLine: FontSizeRange
  readonly doubleLine: FontSizeRange
  readonly multiline: FontSizeRange
  /** For content that fits at no size, and scrolls. */
  readonly scrollable: number
  readonly maxHeight: number
  /** What content should keep to; only the smallest size may go on to `maxHeight`. */
  readonly compactMaxHeight?: number
}

/** The size of a topic slide's title: as large as one line allows, else two lines, else the height. */
export function fitTitleFontSize<Candidate>(
  makeCandidate: (fontSize: number) => Candidate,
  lineCountOf: (candidate: Candidate) => number,
  contentHeightOf: (candidate: Candidate) => number,
  { singleLine, doubleLine, multiline, scrollable, maxHeight, compactMaxHeight }: TitleFontSizeRanges,
): Candidate {
  const inLines = (range: FontSizeRange, lineCount: number) =>
    bestCandidate(range, makeCandidate, candidate => lineCountOf(candidate) <= lineCount)
  const inHeight = (range: FontSizeRange, height: number) =>
    bestCandidate(range, makeCandidate, candidate => contentHeightOf(candidate) <= height)
  const [, smallest] = multiline
  return (
    inLines(singleLine, 1) ??
    inLines(doubleLine, 2) ??
    inHeight(multiline, compactMaxHeight ?? maxHeight) ??
    (compactMaxHeight === undefined ? null : inHeight([smallest, smallest], maxHeight)) ??
    makeCandidate(scrollable)
  )
}

export const SHORT_TRAILING_LINE_RETRY_FACTOR = 0.8

/** A text that ends in a short line is tried once more in smaller type, which stays if it saves a line. */
export function withoutShortTrailingLine<Candidate>(
  chosen: Candidate,
  makeCandidate: (fontSize: number) => Candidate,
  measurementOf: (candidate: Candidate) => TextMeasurement | undefined,
): Candidate {
  const measurement = measurementOf(chosen)
  if (!measurement?.hasShortTrailingLine) return chosen
  const retry = makeCandidate(measurement.fontSize * SHORT_TRAILING_LINE_RETRY_FACTOR)
  return (measurementOf(retry)?.lineCount ?? 0) < measurement.lineCount ? retry : chosen
}
