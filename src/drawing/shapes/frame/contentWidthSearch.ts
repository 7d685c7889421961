import type { Size } from '../../../basics/geometry/size'
import { clamp } from '../../../basics/numbers'

export interface ContentWidthSearch {
  readonly targetNodeWidth: number
  /** The size of the content when it may grow to a width; null when that is still to be measured. */
  readonly measureContent: (contentWidth: number) => Size | null
  readonly nodeWidthAround: (contentSize: Size) => number
}

interface Trial {
  readonly contentWidth: number
  /** How much the node is too wide. */
  readonly excess: number
}

/** A node is wide enough when it misses its width by no more than this. */
const TOLERANCE = 2
const SAMPLE_STEPS = 16
const MAXIMUM_REFINEMENTS = 5
const FINEST_STRETCH = 0.25

/**
 * The widest content whose node is as wide as asked; if there is none, the content whose node comes closest.
 *
 * It tries widths at even distances, then closer ones where the node may fit. These must stay the same: texts are to
 * break where they broke when the user gave the topic its width.
 */
export function searchContentWidth(search: ContentWidthSearch): number {
  const widest = Math.max(1, search.targetNodeWidth)
  const tryWidths = makeTrials(search, widest)
  const sampleStep = (widest - 1) / SAMPLE_STEPS
  // Narrow columns break into many lines, which take many measurements, and seldom fit.
  for (const firstStep of [SAMPLE_STEPS / 2, 0]) {
    const narrowest = 1 + firstStep * sampleStep
    // Text that is as high at both ends needs no more measuring.
    const ends = tryWidths(narrowest, widest - narrowest, 2)
    const samples = ends && tryWidths(narrowest, sampleStep, SAMPLE_STEPS - firstStep + 1)
    if (!samples) break
    const refined = samples.flatMap((sample, index) =>
      mayFitAround(samples, index) ? [refine(tryWidths, widest, sample, samples[index - 1], samples[index + 1])] : [],
    )
    const best = [samples.reduce(betterOf), ...refined].reduce(betterOf)
    if (firstStep === 0 || (fits(best) && best.contentWidth > samples[1]!.contentWidth)) return best.contentWidth
  }
  return widest
}

/**
 * Tries a number of widths. Null when some are still to be measured: after that, the topic is laid out anew, and the
 * search gets further.
 */
type TryWidths = (start: number, step: number, count: number) => readonly Trial[] | null

function makeTrials(search: ContentWidthSearch, widest: number): TryWidths {
  const sizeAt = measureSparingly(search.measureContent)
  return (start, step, count) => {
    const trials = Array.from({ length: count }, (_, index) => {
      const contentWidth = Math.round(clamp(start + index * step, 1, widest) * 100) / 100
      const size = sizeAt(contentWidth)
      return size && { contentWidth, excess: search.nodeWidthAround(size) - search.targetNodeWidth }
    })
    return trials.every(trial => trial !== null) ? trials : null
  }
}

/** Text that is as high at two widths is so at all widths in between. */
function measureSparingly(measure: ContentWidthSearch['measureContent']): ContentWidthSearch['measureContent'] {
  const known: { readonly contentWidth: number; readonly size: Size }[] = []
  return contentWidth => {
    const next = known.findIndex(other => other.contentWidth >= contentWidth)
    const wider = known[next]
    const narrower = wider?.contentWidth === contentWidth ? wider : known[next - 1]
    if (wider && narrower && wider.size.height === narrower.size.height) {
      return { width: Math.max(contentWidth, narrower.size.width), height: wider.size.height }
    }
    const size = measure(contentWidth)
    if (size) known.splice(next < 0 ? known.length : next, 0, { contentWidth, size })
    return size
  }
}

/** The best width between the neighbors of a sample, or little beyond them. */
function refine(tryWidths: TryWidths, widest: number, sample: Trial, narrower = sample, wider = sample): Trial {
  let best = sample
  let start = narrower.contentWidth
  let end = wider.contentWidth
  for (let count = 0; count < MAXIMUM_REFINEMENTS && end - start > FINEST_STRETCH; count++) {
    const step = (end - start) / 4
    const trials = tryWidths(start + step, step, 3)
    if (!trials) break
    best = [...trials, best].reduce(betterOf)
    start = Math.max(1, best.contentWidth - step)
    end = Math.min(widest, best.contentWidth + step)
  }
  return best
}

function mayFitAround(samples: readonly Trial[], index: number): boolean {
  const sample = samples[index]!
  const neighbors = [samples[index - 1], samples[index + 1]].filter(neighbor => neighbor !== undefined)
  return (
    fits(sample) ||
    neighbors.every(neighbor => missOf(sample) <= missOf(neighbor)) ||
    neighbors.some(neighbor => sample.excess * neighbor.excess <= 0)
  )
}

/** The first one, unless the second is better. */
function betterOf(first: Trial, second: Trial): Trial {
  const isSecondBetter =
    fits(first) && fits(second) ? second.contentWidth > first.contentWidth : missOf(second) < missOf(first)
  return isSecondBetter ? second : first
}

function fits(trial: Trial): boolean {
  return missOf(trial) <= TOLERANCE
}

function missOf({ excess }: Trial): number {
  return Math.abs(excess)
}
