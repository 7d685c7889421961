import { filterNonNullable } from '../../basics/existence'
import { pointOnCubicAt } from '../../basics/geometry/curves'
import {
  centerOf,
  doRectsIntersect,
  isPointInside,
  isRectInside,
  leftOf,
  type Rect,
  rightOf,
} from '../../basics/geometry/rect'
import type { Size } from '../../basics/geometry/size'
import { addVector, type Vector, vectorFor } from '../../basics/geometry/vector'
import { isNearlyEqual } from '../../basics/numbers'
import type { EndSide } from './endSides'

/** Each from the center of its own end: the first control point and the source point from that of the source. */
export interface FallbackControlPoints {
  readonly controlPoint1: Vector
  readonly controlPoint2: Vector
  readonly sourceRefPoint: Vector
  readonly targetRefPoint: Vector
}

/** Ends whose edges differ by less stand in one column. */
const COLUMN_TOLERANCE = 80
const LARGEST_SHIFT = 300
const LARGEST_RISE = 200
const LEAST_BULGE = 66
const FARTHEST_END = 600
const LARGEST_SEPARATION = 30

/**
 * How a curve without points of its own runs between ends that are near each other, given in sheet coordinates: around
 * the side of ends in one column, and over the top of ends beside each other. Null where a plain curve will do. Only a
 * curve that would cross one of its ends or the central topic takes another way.
 */
export function fallbackRelationshipControlPoints(
  source: Rect,
  target: Rect,
  centralTopic: () => Rect | null = () => null,
): FallbackControlPoints | null {
  const way = vectorFor(centerOf(target), centerOf(source))
  const shift = Math.abs(way.x > 0 ? leftOf(source) - leftOf(target) : rightOf(source) - rightOf(target))
  if (shift >= LARGEST_SHIFT || Math.abs(way.y) >= LARGEST_RISE) return null
  // A line between a boundary and a topic in it stays within the boundary.
  if (isRectInside(source, target) || isRectInside(target, source)) return null

  const side = way.x > 0 || (isNearlyEqual(way.x, 0) && centerOf(source).x > 0) ? 1 : -1
  const sides = shift < COLUMN_TOLERANCE ? [side, -side] : []
  const courses = [...sides.map(each => aroundTheSide(source, target, way, each)), overTheTop(source, target, way)].map(
    course => separateCoincidentEnds(source, target, course),
  )
  // Between ends that overlap no way is clear.
  const obstacles = doRectsIntersect(source, target) ? [] : filterNonNullable([source, target, centralTopic()])
  return courses.find(course => !doesCurveCross(obstacles, source, target, course)) ?? null
}

const CURVE_STEPS = 16

function doesCurveCross(
  obstacles: readonly Rect[],
  source: Rect,
  target: Rect,
  points: FallbackControlPoints,
): boolean {
  const fromSource = (offset: Vector) => addVector(centerOf(source), offset)
  const fromTarget = (offset: Vector) => addVector(centerOf(target), offset)
  for (let step = 1; step < CURVE_STEPS; step++) {
    const point = pointOnCubicAt(
      fromSource(points.sourceRefPoint),
      fromTarget(points.targetRefPoint),
      fromSource(points.controlPoint1),
      fromTarget(points.controlPoint2),
      step / CURVE_STEPS,
    )
    if (obstacles.some(obstacle => isPointInside(point, obstacle))) return true
  }
  return false
}

/** `side` is 1 for the right and -1 for the left. */
function aroundTheSide(source: Rect, target: Rect, way: Vector, side: number): FallbackControlPoints {
  const refPointOf = ({ width }: Size): Vector => ({ x: (side * width) / 2, y: 0 })
  const controlPointOf = ({ width }: Size): Vector => {
    const bulge = Math.max(LEAST_BULGE + width / 2, 0.75 * Math.min(way.y, FARTHEST_END))
    return { x: side * (bulge + width / 2), y: 0 }
  }
  return {
    controlPoint1: controlPointOf(source),
    controlPoint2: controlPointOf(target),
    sourceRefPoint: refPointOf(source),
    targetRefPoint: refPointOf(target),
  }
}

function overTheTop(source: Size, target: Size, way: Vector): FallbackControlPoints {
  const rise = 0.618 * Math.min(Math.abs(way.x), FARTHEST_END)
  return {
    controlPoint1: { x: 0, y: -rise - source.height / 2 },
    controlPoint2: { x: 0, y: -rise - target.height / 2 },
    sourceRefPoint: { x: 0, y: -source.height / 2 },
    targetRefPoint: { x: 0, y: -target.height / 2 },
  }
}

/** Moves two ends apart that would lie on each other, or on one line along the same side. */
function separateCoincidentEnds(source: Rect, target: Rect, points: FallbackControlPoints): FallbackControlPoints {
  const side = sideOfRefPoint(source, points.sourceRefPoint)
  if (side === null || side !== sideOfRefPoint(target, points.targetRefPoint)) return points
  const sourcePoint = addVector(centerOf(source), points.sourceRefPoint)
  const targetPoint = addVector(centerOf(target), points.targetRefPoint)
  const isBeside = side === 'left' || side === 'right'
  const areInLine = isBeside ? isNearlyEqual(sourcePoint.y, targetPoint.y) : isNearlyEqual(sourcePoint.x, targetPoint.x)
  if (!areInLine) return points
  const separation: Vector = isBeside
    ? { x: 0, y: Math.min(LARGEST_SEPARATION, source.height / 4, target.height / 4) }
    : { x: Math.min(LARGEST_SEPARATION, source.width / 4, target.width / 4), y: 0 }
  return {
    controlPoint1: vectorFor(points.controlPoint1, separation),
    controlPoint2: addVector(points.controlPoint2, separation),
    sourceRefPoint: vectorFor(points.sourceRefPoint, separation),
    targetRefPoint: addVector(points.targetRefPoint, separation),
  }
}

function sideOfRefPoint({ width, height }: Size, { x, y }: Vector): EndSide | null {
  if (isNearlyEqual(x, width / 2)) return 'right'
  if (isNearlyEqual(x, -width / 2)) return 'left'
  if (isNearlyEqual(y, -height / 2)) return 'top'
  return isNearlyEqual(y, height / 2) ? 'bottom' : null
}
