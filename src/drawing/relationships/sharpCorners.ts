import { pointOnCubicAt } from '../../basics/geometry/curves'
import { distanceBetween, type Point } from '../../basics/geometry/point'
import { addVector, angleBetweenVectors, radiansFromDegrees, vectorFor } from '../../basics/geometry/vector'
import { isNearlyEqual } from '../../basics/numbers'
import { type BezierSegment, cubicSplineBeziersThroughPoints, withoutRepeats } from './smoothCurve'

/** A point that widens the curve beside a sharp corner. */
export interface AuxiliaryPoint extends Point {
  readonly for: Point
}

export interface SmoothedCurve {
  readonly auxiliaryPoints: readonly AuxiliaryPoint[]
  readonly optimizedBeziers: readonly BezierSegment[]
}

const SHARP_ANGLE = radiansFromDegrees(120)
const CORNER_RADIUS = 15

/**
 * The smooth curve through the points, made rounder where it would turn sharply. The two points at either end lead the
 * curve out of what it connects, and stay as they are.
 */
export function smoothSharpSplineCorners(points: readonly Point[]): SmoothedCurve {
  const distinct = withoutRepeats(points)
  const segments = cubicSplineBeziersThroughPoints(distinct)
  const auxiliaryPoints: AuxiliaryPoint[] = []
  const rounded = distinct.flatMap((vertex, index) => {
    const before = segments[index - 1]
    const after = segments[index]
    if (!before || !after || index < 2 || index > distinct.length - 3) return [vertex]
    const beside = pointsBesideSharpCorner(vertex, before, after)
    if (!beside) return [vertex]
    const entry = { ...nearerOf(beside, before.cp2), for: vertex }
    const exit = { ...nearerOf(beside, after.cp1), for: vertex }
    auxiliaryPoints.push(entry, exit)
    return [entry, vertex, exit]
  })
  return { auxiliaryPoints, optimizedBeziers: cubicSplineBeziersThroughPoints(rounded) }
}

type PointPair = readonly [Point, Point]

/** One on either side of the line that halves the corner; null for a corner that is wide enough. */
function pointsBesideSharpCorner(vertex: Point, before: BezierSegment, after: BezierSegment): PointPair | null {
  const entry = firstPointOnCircle(before, vertex)
  const exit = firstPointOnCircle(after, vertex)
  const angle = Math.abs(angleBetweenVectors(vectorFor(entry, vertex), vectorFor(exit, vertex)))
  if (isNearlyEqual(angle, 0) || angle >= SHARP_ANGLE) return null
  const inwards = Math.atan2((entry.y + exit.y) / 2 - vertex.y, (entry.x + exit.x) / 2 - vertex.x)
  const pointTowards = (direction: number): Point =>
    addVector(vertex, { x: CORNER_RADIUS * Math.cos(direction), y: CORNER_RADIUS * Math.sin(direction) })
  // In radians: about 81 degrees the other way round. Stored lines are drawn with it.
  return [pointTowards(inwards + 30), pointTowards(inwards - 30)]
}

function nearerOf([first, second]: PointPair, point: Point): Point {
  return distanceBetween(second, point) < distanceBetween(first, point) ? second : first
}

/** Where the segment first meets the circle around the corner; its middle when it is too short for that. */
function firstPointOnCircle({ from, to, cp1, cp2 }: BezierSegment, center: Point): Point {
  const pointAt = (step: number) => pointOnCubicAt(from, to, cp1, cp2, step / 100)
  const isInsideAt = (step: number) => distanceBetween(pointAt(step), center) < CORNER_RADIUS
  const startsInside = isInsideAt(0)
  for (let step = 1; step <= 100; step++) {
    if (isInsideAt(step) === startsInside) continue
    // The nearer hundredth.
    return pointAt(isInsideAt(step - 0.5) === startsInside ? step : step - 1)
  }
  return pointAt(50)
}
