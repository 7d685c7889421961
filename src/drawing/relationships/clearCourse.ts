import { pointOnCubicAt } from '../../basics/geometry/curves'
import type { Path } from '../../basics/geometry/path'
import { isPointOnPath } from '../../basics/geometry/pathIntersections'
import { controlBoundsOfPath, isAnySegment } from '../../basics/geometry/pathWalk'
import { combinePoints, distanceBetween, type Point } from '../../basics/geometry/point'
import { bottomOf, leftOf, type Rect, rightOf, topOf } from '../../basics/geometry/rect'
import { vectorFor } from '../../basics/geometry/vector'
import { interpolateAt } from '../../basics/numbers'
import type { RelationshipEndFigure } from '../../layout/figures/relationshipFigure'
import { isPointWithinEnd } from './relationshipEnds'

/** A line that stays nearer to the outline seems to be part of it. */
const LEAST_DISTANCE = 3
/** So far from where it leaves the end, a line has to be clear of it. */
const WAY_OUT = 16

/** Whether the line neither crosses an object that it connects with another nor runs along its outline. */
export function isClearOfEnd(
  line: Path,
  connectionPoint: Point,
  end: RelationshipEndFigure,
  otherEnd: RelationshipEndFigure,
): boolean {
  const bounds = controlBoundsOfPath(end.boundingPath)
  if (!bounds) return true
  // A line between a boundary and a topic in it stays within the boundary.
  const isInnerLine = isPointWithinEnd(otherEnd.anchorPoint, end)
  const isInTheWay = (point: Point) =>
    distanceBetween(point, connectionPoint) > WAY_OUT &&
    (isPointWithinEnd(point, end) !== isInnerLine ||
      isPointOnPath(vectorFor(point, end.anchorPoint), end.boundingPath, LEAST_DISTANCE))
  const roomAround = (point: Point) => {
    const distance = distanceToRect(vectorFor(point, end.anchorPoint), bounds)
    if (!isInnerLine && distance > LEAST_DISTANCE) return distance - LEAST_DISTANCE
    return isInTheWay(point) ? 0 : STEP
  }
  return !isAnySegment(line, {
    line: (from, to) =>
      lacksRoom(distanceBetween(from, to), u => combinePoints(from, to, interpolateAt(u)), roomAround),
    cubic: (from, to, cp1, cp2) => {
      const length = distanceBetween(from, cp1) + distanceBetween(cp1, cp2) + distanceBetween(cp2, to)
      return lacksRoom(length, u => pointOnCubicAt(from, to, cp1, cp2, u), roomAround)
    },
  })
}

const STEP = 3
const MOST_STEPS = 1000

/** Goes along a segment, in long steps where there is much room around it. */
function lacksRoom(length: number, pointAt: (u: number) => Point, roomAround: (point: Point) => number): boolean {
  let way = STEP
  for (let step = 0; step < MOST_STEPS && way < length; step++) {
    const room = roomAround(pointAt(way / length))
    if (room === 0) return true
    // A curve is up to three times as fast as its control points are far apart.
    way += Math.max(STEP, room / 3)
  }
  return false
}

function distanceToRect({ x, y }: Point, rect: Rect): number {
  return Math.hypot(Math.max(leftOf(rect) - x, 0, x - rightOf(rect)), Math.max(topOf(rect) - y, 0, y - bottomOf(rect)))
}
