import { isNearlyEqual } from '../../toolkit/basics/numbers'
import { bottomOf, centerOf, leftOf, type Rect, rightOf, topOf } from '../../toolkit/geometry/rect'
import type { Size } from '../../toolkit/geometry/size'
import { addVector, differenceOfPoints, type Vector } from '../../toolkit/geometry/vector'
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
 * How a curve without points of its own avoids running through its ends, which are given in sheet coordinates: around
 * the side of ends in one column, and over the top of ends beside each other. Null where a plain curve will do.
 */
export function fallbackRelationshipControlPoints(source: Rect, target: Rect): FallbackControlPoints | null {
  const way = differenceOfPoints(centerOf(target), centerOf(source))
  const shift = Math.abs(way.x > 0 ? leftOf(source) - leftOf(target) : rightOf(source) - rightOf(target))
  if (shift >= LARGEST_SHIFT || Math.abs(way.y) >= LARGEST_RISE) return null
  const isColumn = shift < COLUMN_TOLERANCE
  // A line over the top of a wide end would run through it on the way to a narrow one right below.
  if (!isColumn && isOneAboveTheOther(source, target)) return null
  const points = isColumn ? aroundTheSide(source, target, way) : overTheTop(source, target, way)
  return separateCoincidentEnds(source, target, points)
}

function isOneAboveTheOther(a: Rect, b: Rect): boolean {
  const shareColumn = leftOf(a) < rightOf(b) && leftOf(b) < rightOf(a)
  return shareColumn && (bottomOf(a) <= topOf(b) || bottomOf(b) <= topOf(a))
}

function aroundTheSide(source: Rect, target: Rect, way: Vector): FallbackControlPoints {
  const isToTheRight = way.x > 0 || (isNearlyEqual(way.x, 0) && centerOf(source).x > 0)
  const side = isToTheRight ? 1 : -1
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
    controlPoint1: differenceOfPoints(points.controlPoint1, separation),
    controlPoint2: addVector(points.controlPoint2, separation),
    sourceRefPoint: differenceOfPoints(points.sourceRefPoint, separation),
    targetRefPoint: addVector(points.targetRefPoint, separation),
  }
}

function sideOfRefPoint({ width, height }: Size, { x, y }: Vector): EndSide | null {
  if (isNearlyEqual(x, width / 2)) return 'right'
  if (isNearlyEqual(x, -width / 2)) return 'left'
  if (isNearlyEqual(y, -height / 2)) return 'top'
  return isNearlyEqual(y, height / 2) ? 'bottom' : null
}
