import { applyTransformToPoint, rotationOf } from '../../basics/geometry/affineTransform'
import type { Point } from '../../basics/geometry/point'
import { radiansFromDegrees } from '../../basics/geometry/vector'

export interface Hatching {
  /** In degrees: lines at 0 are upright, lines at 45 fall from left to right. */
  readonly angle: number
  /** Between the middles of neighboring lines; they may stand a little closer. */
  readonly gap: number
  readonly strokeWidth: number
}

export interface HatchLine {
  readonly start: Point
  readonly end: Point
}

/** An area that needs more, larger than any screen shows or filled with lines of no width, is hatched less densely. */
const MOST_LINES = 20_000
/** Every line is held against every side. */
const MOST_CROSSINGS = 10_000_000

/**
 * Parallel lines that fill a polygon. Wide lines end early enough not to stick out of it: a fill is drawn on top of the
 * branch lines, whose ends it would hide.
 */
export function hatchLinesOf(polygon: readonly Point[], { angle, gap, strokeWidth }: Hatching): readonly HatchLine[] {
  // Turned so that the lines are level.
  const turn = rotationOf(radiansFromDegrees(angle + 90))
  const turnBack = rotationOf(-radiansFromDegrees(angle + 90))
  const corners = polygon.map(corner => applyTransformToPoint(corner, turn))
  // The outline of a large curved shape has more corners than a call can have arguments.
  const highest = corners.reduce((least, { y }) => Math.min(least, y), Number.POSITIVE_INFINITY)
  const lowest = corners.reduce((greatest, { y }) => Math.max(greatest, y), Number.NEGATIVE_INFINITY)
  // With half the width, the ends of the lines would leave white notches along the edge.
  const reach = strokeWidth / 4
  const top = highest + reach
  const bottom = lowest - reach
  const count = Math.min(Math.ceil((bottom - top) / gap), MOST_LINES, Math.ceil(MOST_CROSSINGS / corners.length))
  const lines: HatchLine[] = []
  for (let index = 0; index < count; index++) {
    const y = top + ((bottom - top) * (index + 0.5)) / count
    for (const { left, right } of commonSpans(spansAt(corners, y - reach), spansAt(corners, y + reach))) {
      lines.push({
        start: applyTransformToPoint({ x: left, y }, turnBack),
        end: applyTransformToPoint({ x: right, y }, turnBack),
      })
    }
  }
  return lines
}

interface Span {
  readonly left: number
  readonly right: number
}

/** Where a level line runs inside the polygon. */
function spansAt(corners: readonly Point[], y: number): readonly Span[] {
  const crossings: number[] = []
  let a = corners.at(-1)!
  for (const b of corners) {
    if (a.y <= y !== b.y <= y) crossings.push(a.x + ((b.x - a.x) * (y - a.y)) / (b.y - a.y))
    a = b
  }
  crossings.sort((a, b) => a - b)
  const spans: Span[] = []
  for (let i = 1; i < crossings.length; i += 2) spans.push({ left: crossings[i - 1]!, right: crossings[i]! })
  return spans
}

function commonSpans(some: readonly Span[], others: readonly Span[]): readonly Span[] {
  const common: Span[] = []
  for (const a of some) {
    for (const b of others) {
      const left = Math.max(a.left, b.left)
      const right = Math.min(a.right, b.right)
      if (left < right) common.push({ left, right })
    }
  }
  return common
}
