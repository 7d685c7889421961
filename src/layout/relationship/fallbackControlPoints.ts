import { isNearlyEqual } from '../../toolkit/basics/numbers'
import { pointOnCubicAt } from '../../toolkit/geometry/curves'
import {
  bottomOf,
  centerOf,
  isPointInside,
  isRectInside,
  leftOf,
  type Rect,
  rightOf,
  topOf,
} from '../../toolkit/geometry/rect'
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
  // A line between a boundary and a topic in it stays within the boundary.
  if (isRectInside(source, target) || isRectInside(target, source)) return null
  const way = differenceOfPoints(centerOf(target), centerOf(source))
  const shift = Math.abs(way.x > 0 ? leftOf(source) - leftOf(target) : rightOf(source) - rightOf(target))
  if (shift >= LARGEST_SHIFT || Math.abs(way.y) >= LARGEST_RISE) return null
  // Small ends beside each other are as near as ends in one column, but each is in the way to the other's far side.
  if (shift < COLUMN_TOLERANCE && !isOneBesideTheOther(source, target)) {
    return separateCoincidentEnds(source, target, aroundTheSide(source, target, way))
  }
  const points = separateCoincidentEnds(source, target, overTheTop(source, target, way))
  // The top of a lower end can't be reached without crossing the other one when that is wide or near.
  return isOneAboveTheOther(source, target) || doesCurveCrossEnds(source, target, points) ? null : points
}

function isOneAboveTheOther(a: Rect, b: Rect): boolean {
  return doShareColumn(a, b) && !doShareRow(a, b)
}

function isOneBesideTheOther(a: Rect, b: Rect): boolean {
  return doShareRow(a, b) && !doShareColumn(a, b)
}

function doShareColumn(a: Rect, b: Rect): boolean {
  return leftOf(a) < rightOf(b) && leftOf(b) < rightOf(a)
}

function doShareRow(a: Rect, b: Rect): boolean {
  return topOf(a) < bottomOf(b) && topOf(b) < bottomOf(a)
}

const CURVE_STEPS = 16

function doesCurveCrossEnds(source: Rect, target: Rect, points: FallbackControlPoints): boolean {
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
    if (isPointInside(point, source) || isPointInside(point, target)) return true
  }
  return false
}

function aroundTheSide(source: Rect, target: Rect, way: Vector): FallbackControlPoints {
  // Away from the middle of the map: towards it, the line would run through the parent that both ends often share.
  const sourceX = centerOf(source).x
  const isToTheRight = sourceX * centerOf(target).x > 0 ? sourceX > 0 : way.x > 0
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
