import { type Insets, insetsOf } from '../../../toolkit/geometry/insets'
import { type Size, zeroSize } from '../../../toolkit/geometry/size'
import type { ShapeSetting, TopicNodeShape } from './topicNodeShape'

/** A node of a given width, whose content is still to be laid out. */
export interface ContentWidthRequest extends Omit<ShapeSetting, 'contentSize'> {
  readonly targetNodeWidth: number
  readonly preferredWidthSource: 'layout' | 'custom'
  /** Null as long as the texts in it are still being measured. */
  readonly measureNodeContent: (contentPreferredWidth: number) => Size | null
}

/** How wide the content may grow; null leaves it free. */
export type ContentWidthRule = (request: ContentWidthRequest, shape: TopicNodeShape) => number | null

/** For shapes whose paddings at the sides don't depend on their content. */
export const contentWidthBetweenPaddings: ContentWidthRule = (request, shape) => {
  const { left, right } = shape.paddings({ ...request, contentSize: zeroSize })
  return request.targetNodeWidth - left - right
}

export interface ContentScale {
  /** The width of the outline over that of the padded content. */
  readonly contentScaleFactor: number
  /** Room that a border of a given width takes inside the outline, and around it; half its width by default. */
  readonly paddingByLineWidth?: (lineWidth: number) => Insets
  readonly marginByLineWidth?: (lineWidth: number) => Insets
}

export const halfLineWidth = (lineWidth: number): Insets => insetsOf(lineWidth / 2)

/** For shapes that are wider than their content by a factor. */
export function contentWidthByScale({
  contentScaleFactor,
  paddingByLineWidth = halfLineWidth,
  marginByLineWidth = halfLineWidth,
}: ContentScale): ContentWidthRule {
  return ({ targetNodeWidth, basePaddings, lineWidth }) => {
    const padding = paddingByLineWidth(lineWidth)
    const margin = marginByLineWidth(lineWidth)
    const outlineWidth = targetNodeWidth - padding.left - padding.right - margin.left - margin.right
    return outlineWidth / contentScaleFactor - basePaddings.left - basePaddings.right
  }
}

/**
 * For shapes whose width depends on how the content wraps. Takes several measurements: only for a width that the user
 * has set, never for one that the layout suggests.
 */
export const contentWidthBySearch: ContentWidthRule = (request, shape) =>
  request.preferredWidthSource === 'custom'
    ? searchContentWidth({
        targetNodeWidth: request.targetNodeWidth,
        measureContent: request.measureNodeContent,
        nodeWidthAround: contentSize => {
          const { left, right } = shape.paddings({ ...request, contentSize })
          return left + contentSize.width + right
        },
      })
    : null

/** Keeps to a width that the layout suggests by another rule, as well as that can without measuring. */
export const contentWidthBySearchOr =
  (ruleForLayout: ContentWidthRule): ContentWidthRule =>
  (request, shape) =>
    contentWidthBySearch(request, shape) ?? ruleForLayout(request, shape)

/** A node is wide enough when it misses its width by no more than this. */
const TOLERANCE = 2
const MAXIMUM_TRIALS = 8
const SAMPLE_COUNT = 64

interface Candidate {
  readonly contentWidth: number
  /** How much the node is too wide. */
  readonly excess: number
}

interface Trial extends Candidate {
  /** May be wider than asked, for a picture or a long word. */
  readonly size: Size
}

export interface ContentWidthSearch {
  readonly targetNodeWidth: number
  readonly measureContent: (contentWidth: number) => Size | null
  readonly nodeWidthAround: (contentSize: Size) => number
}

/**
 * The content width that brings the node closest to its target. Texts are slow to measure, while the node around some
 * content is quickly computed: every trial tells how high the content may be at all other widths, and of these the most
 * promising one is tried next.
 */
export function searchContentWidth(search: ContentWidthSearch): number {
  const { targetNodeWidth, measureContent, nodeWidthAround } = search
  const trials: Trial[] = []
  let contentWidth: number | undefined = Math.max(1, targetNodeWidth)
  while (contentWidth !== undefined && trials.length < MAXIMUM_TRIALS) {
    const size = measureContent(contentWidth)
    // When it has been measured, the topic is laid out anew, and the search gets one trial further.
    if (!size) return contentWidth
    trials.push({ contentWidth, size, excess: nodeWidthAround(size) - targetNodeWidth })
    const best = trials.reduce(closerOf)
    if (Math.abs(best.excess) <= TOLERANCE) break
    contentWidth = [promisingWidth(search, trials, best), widthTowardsLineBreak(trials, best)].find(
      width => !isTried(width, trials),
    )
  }
  return trials.reduce(closerOf).contentWidth
}

/** The first one, unless the second is closer to the target. */
function closerOf<Tried extends Candidate>(first: Tried, second: Tried): Tried {
  return Math.abs(second.excess) < Math.abs(first.excess) ? second : first
}

function isTried(width: number, trials: readonly Trial[]): boolean {
  return trials.some(({ contentWidth }) => Math.abs(contentWidth - width) < 1)
}

/** Where the node is expected to be closer to its target than the best so far; else the width of that one. */
function promisingWidth(
  { targetNodeWidth, nodeWidthAround }: ContentWidthSearch,
  trials: readonly Trial[],
  best: Trial,
): number {
  const widest = trials[0]!.contentWidth
  const samplesBetween = (start: number, end: number, count: number): readonly Candidate[] =>
    Array.from({ length: count }, (_, index) => {
      const contentWidth = start + ((end - start) * index) / count
      return { contentWidth, excess: nodeWidthAround(expectedSizeAt(contentWidth, trials)) - targetNodeWidth }
    })

  const samples = samplesBetween(widest, 0, SAMPLE_COUNT)
  // Below the width of the narrowest node, words break into so many lines that the node grows in both directions.
  const narrowest = samples.reduce((a, b) => (b.excess < a.excess ? b : a)).contentWidth
  const { contentWidth } = samples
    .filter(sample => sample.contentWidth >= narrowest && !isTried(sample.contentWidth, trials))
    .reduce<Candidate>(closerOf, best)
  if (contentWidth === best.contentWidth) return contentWidth
  const distance = widest / SAMPLE_COUNT
  const closest = samplesBetween(Math.min(widest, contentWidth + distance), contentWidth - distance, 16).reduce(
    closerOf,
  )
  return Math.max(1, Math.round(closest.contentWidth))
}

/** As text narrows, it grows in height by as much. The first trial is the widest. */
function expectedSizeAt(contentWidth: number, trials: readonly Trial[]): Size {
  let wider = trials[0]!
  let narrower: Trial | null = null
  let leastWidth = 0
  for (const trial of trials) {
    if (trial.contentWidth >= contentWidth) {
      if (trial.contentWidth < wider.contentWidth) wider = trial
    } else if (!narrower || trial.contentWidth > narrower.contentWidth) {
      narrower = trial
    }
    if (trial.size.width > trial.contentWidth) leastWidth = Math.max(leastWidth, trial.size.width)
  }
  const height = (wider.size.height * wider.contentWidth) / contentWidth
  return {
    width: Math.max(contentWidth, leastWidth),
    height: narrower ? Math.min(height, narrower.size.height) : height,
  }
}

/** Up to the next line break, the width of the node follows that of its content. Halfway to the next trial may do. */
function widthTowardsLineBreak(trials: readonly Trial[], best: Trial): number {
  const widths = trials.map(({ contentWidth }) => contentWidth)
  const neighbor =
    best.excess > 0
      ? Math.max(1, ...widths.filter(width => width < best.contentWidth))
      : Math.min(...widths.filter(width => width > best.contentWidth), widths[0]!)
  return Math.round((best.contentWidth + neighbor) / 2)
}
