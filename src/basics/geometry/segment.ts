import { DEFAULT_TOLERANCE, isBetweenWithin, isNearlyEqual } from '../numbers'
import { isPointNear, type Point } from './point'

/** Where the infinite lines through p1, p2 and through p3, p4 cross; null when they are parallel. */
export function intersectionOfLines(p1: Point, p2: Point, p3: Point, p4: Point): Point | null {
  // Each line as a·x + b·y = c.
  const a1 = p2.y - p1.y
  const b1 = p1.x - p2.x
  const a2 = p4.y - p3.y
  const b2 = p3.x - p4.x
  const determinant = a1 * b2 - a2 * b1
  if (isNearlyEqual(determinant, 0)) return null
  const c1 = a1 * p2.x + b1 * p2.y
  const c2 = a2 * p4.x + b2 * p4.y
  return { x: (b2 * c1 - b1 * c2) / determinant, y: (a1 * c2 - a2 * c1) / determinant }
}

/** Where the segment from s1 to s2 meets the infinite line through l1 and l2. */
export function intersectionOfSegmentAndLine(
  s1: Point,
  s2: Point,
  l1: Point,
  l2: Point,
  tolerance = DEFAULT_TOLERANCE,
): Point | null {
  const crossing = intersectionOfLines(s1, s2, l1, l2)
  return crossing !== null && isPointBetween(crossing, s1, s2, tolerance) ? crossing : null
}

/** Whether p lies on the segment from a to b, both ends included. */
export function isPointBetween(p: Point, a: Point, b: Point, tolerance = DEFAULT_TOLERANCE): boolean {
  const cross = (b.x - a.x) * (p.y - a.y) - (b.y - a.y) * (p.x - a.x)
  return (
    Math.abs(cross) < tolerance &&
    isBetweenWithin(p.x, a.x, b.x, tolerance) &&
    isBetweenWithin(p.y, a.y, b.y, tolerance)
  )
}

/** Whether p lies beside the segment, at most the tolerance away from its foot on it; an empty segment holds no point. */
export function isPointOnSegment(p: Point, a: Point, b: Point, tolerance: number): boolean {
  const u = projectionOnSegment(p, a, b)
  return u >= 0 && u <= 1 && isPointNear({ x: a.x + (b.x - a.x) * u, y: a.y + (b.y - a.y) * u }, p, tolerance)
}

export function closestPointOnSegment(p: Point, a: Point, b: Point): Point {
  const dx = b.x - a.x
  const dy = b.y - a.y
  if (isNearlyEqual(dx * dx + dy * dy, 0)) return a
  const u = Math.min(1, Math.max(0, projectionOnSegment(p, a, b)))
  return { x: a.x + dx * u, y: a.y + dy * u }
}

/** How far along the segment the foot of p lies: 0 at a, 1 at b; NaN for an empty segment. */
function projectionOnSegment(p: Point, a: Point, b: Point): number {
  const dx = b.x - a.x
  const dy = b.y - a.y
  return ((p.x - a.x) * dx + (p.y - a.y) * dy) / (dx * dx + dy * dy)
}
