import type { Path } from '../../basics/geometry/path'
import { distanceBetween, isPointNear, type Point } from '../../basics/geometry/point'

/** One cubic piece of a curve. */
export interface BezierSegment {
  readonly from: Point
  readonly to: Point
  readonly cp1: Point
  readonly cp2: Point
}

/**
 * The smoothest curve through the points, one segment between each two: a natural cubic spline over the distance from
 * point to point. A point that repeats the one before it is passed over.
 */
export function cubicSplineBeziersThroughPoints(points: readonly Point[]): readonly BezierSegment[] {
  const distinct = withoutRepeats(points)
  if (distinct.length < 2) return []
  const knots = [0]
  for (let k = 1; k < distinct.length; k++) knots.push(knots[k - 1]! + distanceBetween(distinct[k - 1]!, distinct[k]!))
  const slopesX = naturalSplineSlopes(
    knots,
    distinct.map(({ x }) => x),
  )
  const slopesY = naturalSplineSlopes(
    knots,
    distinct.map(({ y }) => y),
  )
  return distinct.slice(1).map((to, k) => {
    const from = distinct[k]!
    const third = (knots[k + 1]! - knots[k]!) / 3
    return {
      from,
      to,
      cp1: { x: from.x + slopesX[k]! * third, y: from.y + slopesY[k]! * third },
      cp2: { x: to.x - slopesX[k + 1]! * third, y: to.y - slopesY[k + 1]! * third },
    }
  })
}

/**
 * The slopes at the knots of the smooth curve through the values, which is straight at both ends. Each of them depends
 * on its two neighbours; this is the usual elimination for such equations. Knots must rise.
 */
function naturalSplineSlopes(knots: readonly number[], values: readonly number[]): readonly number[] {
  const last = knots.length - 1
  const ratios: number[] = []
  const slopes: number[] = []
  let before = { weight: 0, rise: 0 }
  for (let k = 0; k <= last; k++) {
    const after = k < last ? pieceBetween(k) : { weight: 0, rise: 0 }
    const pivot = 2 * (before.weight + after.weight) - before.weight * (ratios[k - 1] ?? 0)
    ratios.push(after.weight / pivot)
    slopes.push((3 * (before.rise + after.rise) - before.weight * (slopes[k - 1] ?? 0)) / pivot)
    before = after
  }
  for (let k = last - 1; k >= 0; k--) slopes[k]! -= ratios[k]! * slopes[k + 1]!
  return slopes

  function pieceBetween(k: number) {
    const weight = 1 / (knots[k + 1]! - knots[k]!)
    return { weight, rise: (values[k + 1]! - values[k]!) * weight * weight }
  }
}

/** Without the points that repeat the one before them. */
export function withoutRepeats(points: readonly Point[], tolerance?: number): readonly Point[] {
  const distinct: Point[] = []
  for (const point of points) {
    const previous = distinct.at(-1)
    if (!previous || !isPointNear(previous, point, tolerance)) distinct.push(point)
  }
  return distinct
}

export function pathOfBezierSegments(segments: readonly BezierSegment[]): Path {
  const [first] = segments
  if (!first) return []
  return [{ moveTo: first.from }, ...segments.map(({ to, cp1, cp2 }) => ({ cubicTo: to, cp1, cp2 }))]
}
