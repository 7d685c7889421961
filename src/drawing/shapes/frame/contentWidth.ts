import { type Insets, insetsOf } from '../../../toolkit/geometry/insets'
import { type Size, zeroSize } from '../../../toolkit/geometry/size'
import { describeTopicNodeShape, type ShapeSetting, type TopicNodeShape } from './topicNodeShape'

/** A node of a given width, whose content is still to be laid out. */
export interface ContentWidthRequest extends Omit<ShapeSetting, 'contentSize'> {
  readonly targetNodeWidth: number
  readonly preferredWidthSource: 'layout' | 'custom'
  readonly measureNodeContent: (contentPreferredWidth: number) => Size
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
 * For shapes whose width depends on how the content wraps. Takes many measurements: only for a width that the user has
 * set, never for one that the layout suggests.
 */
export const contentWidthBySearch: ContentWidthRule = (request, shape) =>
  request.preferredWidthSource === 'custom'
    ? searchContentWidth({
        targetNodeWidth: request.targetNodeWidth,
        nodeWidthAt: contentWidth => {
          const contentSize = request.measureNodeContent(contentWidth)
          const { left, right } = describeTopicNodeShape(shape, { ...request, contentSize }).paddings
          return left + contentSize.width + right
        },
      })
    : null

/** For shapes that also keep to a width that the layout suggests, as well as they can without measuring. */
export const contentWidthBySearchOrPaddings: ContentWidthRule = (request, shape) =>
  contentWidthBySearch(request, shape) ?? contentWidthBetweenPaddings(request, shape)

/** A node is wide enough when it misses its width by no more than this. */
const TOLERANCE = 2
const SAMPLE_COUNT = 17
const MAXIMUM_REFINEMENTS = 5
/** A finer search would not show. */
const NARROWEST_WINDOW = 0.25

interface Trial {
  readonly contentWidth: number
  /** How much the node is too wide. */
  readonly excess: number
}

/**
 * The content width that brings the node closest to its target; the widest, when several come close enough. As text
 * wraps, the node's width jumps: the search samples the whole range first and then looks around the good samples.
 */
export function searchContentWidth({
  targetNodeWidth,
  nodeWidthAt,
}: {
  readonly targetNodeWidth: number
  readonly nodeWidthAt: (contentWidth: number) => number
}): number {
  let low = 1
  const high = Math.max(low, targetNodeWidth)
  const trials = new Map<number, Trial>()
  const tryWidth = (width: number): Trial => {
    const contentWidth = Math.round(Math.min(high, Math.max(low, width)) * 100) / 100
    let trial = trials.get(contentWidth)
    if (!trial) {
      trial = { contentWidth, excess: nodeWidthAt(contentWidth) - targetNodeWidth }
      trials.set(contentWidth, trial)
    }
    return trial
  }

  const allSamples = Array.from({ length: SAMPLE_COUNT }, (_, index) =>
    tryWidth(low + ((high - low) * index) / (SAMPLE_COUNT - 1)),
  )
  // Below the width of the narrowest node, words break into so many lines that the node grows in both directions.
  low = allSamples.reduce((narrowest, trial) => (trial.excess < narrowest.excess ? trial : narrowest)).contentWidth
  const samples = allSamples.filter(({ contentWidth }) => contentWidth >= low)
  let best = samples.reduce(betterTrial)
  for (const index of promisingSamples(samples)) {
    let refined = samples[index]!
    let start = samples[Math.max(0, index - 1)]!.contentWidth
    let end = samples[Math.min(samples.length - 1, index + 1)]!.contentWidth
    for (let round = 0; round < MAXIMUM_REFINEMENTS && end - start > NARROWEST_WINDOW; round++) {
      const step = (end - start) / 4
      refined = [tryWidth(start + step), tryWidth(start + 2 * step), tryWidth(start + 3 * step), refined].reduce(
        betterTrial,
      )
      start = Math.max(low, refined.contentWidth - step)
      end = Math.min(high, refined.contentWidth + step)
    }
    best = betterTrial(best, refined)
  }
  return best.contentWidth
}

/** The first one, unless the second is better. */
function betterTrial(first: Trial, second: Trial): Trial {
  const missOfFirst = Math.abs(first.excess)
  const missOfSecond = Math.abs(second.excess)
  const areBothCloseEnough = missOfFirst <= TOLERANCE && missOfSecond <= TOLERANCE
  const isSecondBetter = areBothCloseEnough ? second.contentWidth > first.contentWidth : missOfSecond < missOfFirst
  return isSecondBetter ? second : first
}

/** The indexes of samples that may have a better width beside them. */
function promisingSamples(samples: readonly Trial[]): ReadonlySet<number> {
  const indexes = new Set<number>()
  samples.forEach(({ excess }, index) => {
    const miss = Math.abs(excess)
    const previous = samples[index - 1]
    const next = samples[index + 1]
    const isLeast = !(previous && Math.abs(previous.excess) < miss) && !(next && Math.abs(next.excess) < miss)
    if (isLeast || miss <= TOLERANCE) indexes.add(index)
    if (next && excess * next.excess <= 0) indexes.add(index).add(index + 1)
  })
  return indexes
}
