import type { TopicAttributes } from '../../content/topicContentProvider'
import type { OverflowWrap } from '../../records/box'
import { bestCandidate, type FontSizeRange, findLargestPassing, makeBinaryProber } from '../../text/probing'
import { longestPassingCut, withoutShortTrailingLine } from '../../text/textFitting'
import type { LaidOutTitle, TopicTitle } from './topicTitle'

export interface LineLimits {
  /** A title of up to so many lines stays whole. */
  readonly whole: number
  /** A longer one is cut to so many; by default the same. */
  readonly cut?: number
}

/** The title in one size, cut if it has too many lines or a word that is too wide. */
export function cutTitle(
  title: TopicTitle,
  fontSize: number,
  { whole, cut = whole }: LineLimits,
  overflowWrap?: OverflowWrap,
): LaidOutTitle {
  const showing = (text: string) => title.at(fontSize, overflowWrap ? { text, overflowWrap } : { text })
  const uncut = showing(title.text)
  if (fits(uncut, title, whole)) return uncut
  return longestPassingCut(title.text, showing, trial => fits(trial, title, cut))
}

function fits(trial: LaidOutTitle, title: TopicTitle, lineCount: number): boolean {
  return fitsWidth(trial, title) && lineCountOf(trial) <= lineCount
}

// Measured widths are rounded up.
export function fitsWidth({ textMeasurement }: LaidOutTitle, { maxWidth }: TopicTitle): boolean {
  return textMeasurement.width <= Math.ceil(maxWidth)
}

export function lineCountOf({ textMeasurement }: LaidOutTitle): number {
  return textMeasurement.lineCount
}

/** The title as high as so many lines, with its whole text. */
function inLines(title: LaidOutTitle, lineCount: number): LaidOutTitle {
  const { groupBox, textMeasurement } = title
  const height = lineCount * textMeasurement.lineHeight
  return {
    ...title,
    groupBox: { ...groupBox, bounds: { ...groupBox.bounds, height } },
    textMeasurement: { ...textMeasurement, lineCount, height },
  }
}

/** The largest size at which the title takes one line; when there is none, it is cut at the largest size. */
export function fitSingleLineHeading(title: TopicTitle, sizes: FontSizeRange): LaidOutTitle {
  const [max, min] = sizes
  const fitted = max > min ? bestCandidate(sizes, title.at, trial => lineCountOf(trial) <= 1) : null
  return fitted ?? cutTitle(title, max, { whole: 1 })
}

export interface ParentTitleLimits {
  readonly sizes: FontSizeRange
  readonly preferredLineCount: number
  readonly maxLineCount: number
  /** What the slide is called in an error. */
  readonly slideName: string
}

/**
 * Fits a title into a narrow zone. It gives up, in this order: size, the preferred number of lines, whole words, and
 * the end of its text. A title that disallows a short last line is then tried smaller.
 */
export function fitParentTitle(title: TopicTitle, limits: ParentTitleLimits): LaidOutTitle {
  const { sizes, preferredLineCount, maxLineCount, slideName } = limits
  const [max, min] = sizes
  const isPreferred = (trial: LaidOutTitle) => fits(trial, title, preferredLineCount)
  const largest = title.at(max, { overflowWrap: 'normal' })
  if (isPreferred(largest) && !largest.textMeasurement.hasShortTrailingLine) return largest

  const smallest = title.at(min, { overflowWrap: 'normal' })
  const overflowWrap = fitsWidth(smallest, title) ? 'normal' : 'break-word'
  const at = (fontSize: number) => title.at(fontSize, { overflowWrap })
  const search = () => findLargestPassing(makeBinaryProber(max, min), fontSize => isPreferred(at(fontSize)))
  const fontSize = overflowWrap === 'break-word' ? (search() ?? min) : isPreferred(smallest) ? search() : min
  if (fontSize === null) throw new Error(`Unable to find the best font size for parent topic of ${slideName} slide`)

  const fitted = cutTitle(title, fontSize, { whole: maxLineCount }, overflowWrap)
  const isCut = fitted.textBox.text !== title.text
  return isCut ? fitted : withoutShortTrailingLine(fitted, at, trial => trial.textMeasurement)
}

export interface ListLimits {
  readonly sizes: FontSizeRange
  readonly lines: LineLimits
  readonly preferredLineCount: number
  readonly maxHeight: number
  /** With the list's paddings and spacings. It is also asked about the first few titles, and must grow with them. */
  readonly contentHeightOf: (titles: readonly LaidOutTitle[]) => number
}

/**
 * The titles of a list in one size: the largest at which all have their preferred number of lines, or a smaller one
 * if that makes the list fit. A list that no smaller size saves from scrolling scrolls in the largest.
 */
export function fitListTitles(
  topics: readonly TopicAttributes[],
  titleOf: (topic: TopicAttributes, fontSize: number, index: number) => TopicTitle,
  { sizes, lines, preferredLineCount, maxHeight, contentHeightOf }: ListLimits,
): LaidOutTitle[] {
  const [max, min] = sizes
  const cutAt = (fontSize: number) => (topic: TopicAttributes, index: number) =>
    cutTitle(titleOf(topic, fontSize, index), fontSize, lines)

  // As high as it will be once it is cut: only in the size that is chosen it is worth looking where.
  const outlineAt = (fontSize: number) => (topic: TopicAttributes, index: number) => {
    const title = titleOf(topic, fontSize, index)
    const uncut = title.at(fontSize)
    if (fits(uncut, title, lines.whole)) return uncut
    return fitsWidth(uncut, title) ? inLines(uncut, lines.cut ?? lines.whole) : cutTitle(title, fontSize, lines)
  }

  // Both tests end at the first title that fails them.
  const isPreferred = (fontSize: number) =>
    topics.every((topic, index) => lineCountOf(outlineAt(fontSize)(topic, index)) <= preferredLineCount)
  const fitsHeight = (fontSize: number) => {
    const titles: LaidOutTitle[] = []
    return topics.every((topic, index) => {
      titles.push(outlineAt(fontSize)(topic, index))
      return contentHeightOf(titles) <= maxHeight
    })
  }

  const preferred = findLargestPassing(makeBinaryProber(max, min), isPreferred) ?? min
  const fontSize =
    preferred > min ? (findLargestPassing(makeBinaryProber(preferred, min), fitsHeight) ?? max) : preferred
  return topics.map(cutAt(fontSize))
}
