import { DEFAULT_TOLERANCE } from '../numbers'
import { parametersOfCubicAtValue, pointOnCubicAt } from './curves'
import type { Path } from './path'
import { isAnySegment, walkPath } from './pathWalk'
import { isPointNear, type Point } from './point'
import { intersectionOfSegmentAndLine, isPointBetween, isPointOnSegment } from './segment'
import { type Vector, vectorFor } from './vector'

/** Whether the point lies within the tolerance of one of the path's lines or curves. */
export function isPointOnPath(point: Point, path: Path, tolerance: number): boolean {
  return isAnySegment(path, {
    line: (start, end) => isPointOnSegment(point, start, end, tolerance),
    cubic: (start, end, cp1, cp2) => {
      const isCurveNearAt = (u: number) => isPointNear(pointOnCubicAt(start, end, cp1, cp2, u), point, tolerance)
      return (
        parametersOfCubicAtValue(start.x, cp1.x, cp2.x, end.x, point.x).some(isCurveNearAt) ||
        parametersOfCubicAtValue(start.y, cp1.y, cp2.y, end.y, point.y).some(isCurveNearAt)
      )
    },
  })
}

/** Where the path meets the infinite line through l1 and l2, in path order. */
export function intersectionsOfPathWithLine(path: Path, l1: Point, l2: Point, tolerance: number): Point[] {
  const crossings: Point[] = []
  walkPath(path, {
    line(start, end) {
      const crossing = intersectionOfSegmentAndLine(start, end, l1, l2, tolerance)
      if (crossing !== null) crossings.push(crossing)
    },
    cubic(start, end, cp1, cp2) {
      for (const u of parametersOfCubicOnLine(start, end, cp1, cp2, l1, l2, tolerance)) {
        crossings.push(pointOnCubicAt(start, end, cp1, cp2, u))
      }
    },
  })
  return crossings
}

/**
 * Where the path meets the segment from s1 to s2. A crossing at an end of the segment counts: lines are cut off at the
 * outline that they aim at, and a computed crossing lies a rounding error beside a horizontal or vertical segment.
 */
export function intersectionsOfPathWithSegment(path: Path, s1: Point, s2: Point, tolerance: number): Point[] {
  return intersectionsOfPathWithLine(path, s1, s2, tolerance).filter(point => isPointBetween(point, s1, s2, tolerance))
}

export interface PathCrossing {
  readonly point: Point
  /** The path's normal there, to the left of the direction of travel on screen; of any length. */
  readonly vector: Vector
}

export function intersectionsWithNormalsOfPathAndLine(
  path: Path,
  l1: Point,
  l2: Point,
  tolerance = DEFAULT_TOLERANCE,
): PathCrossing[] {
  return walkPath<readonly PathCrossing[]>(path, {
    line: (start, end) => {
      const point = intersectionOfSegmentAndLine(start, end, l1, l2, tolerance)
      return point === null ? [] : [{ point, vector: normalOf(start, end) }]
    },
    cubic: (start, end, cp1, cp2) =>
      parametersOfCubicOnLine(start, end, cp1, cp2, l1, l2, tolerance).map(u => ({
        point: pointOnCubicAt(start, end, cp1, cp2, u),
        vector: normalOf(
          pointOnCubicAt(start, end, cp1, cp2, u - 0.01),
          pointOnCubicAt(start, end, cp1, cp2, u + 0.01),
        ),
      })),
  }).flat()
}

function normalOf(from: Point, to: Point): Vector {
  const { x, y } = vectorFor(to, from)
  return { x: y, y: -x }
}

/** The parameters at which a curve meets a line: where it has the line's height once the line is turned level. */
function parametersOfCubicOnLine(
  start: Point,
  end: Point,
  cp1: Point,
  cp2: Point,
  l1: Point,
  l2: Point,
  tolerance: number,
): number[] {
  const dx = l2.x - l1.x
  const dy = l2.y - l1.y
  const length = Math.sqrt(dx * dx + dy * dy) || 1
  const heightOf = (p: Point): number => (dx * p.y - dy * p.x) / length
  return parametersOfCubicAtValue(heightOf(start), heightOf(cp1), heightOf(cp2), heightOf(end), heightOf(l2), tolerance)
}
