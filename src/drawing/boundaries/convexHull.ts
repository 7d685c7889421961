import type { Point } from '../../basics/geometry/point'
import { crossProduct, dotProduct, vectorFor } from '../../basics/geometry/vector'

/** The corners of the smallest convex polygon around the points, from the leftmost one and down its left side first. */
export function convexHullOf(points: readonly Point[]): readonly Point[] {
  const sorted = [...points].sort((a, b) => a.x - b.x || a.y - b.y)
  const hull: Point[] = []
  // Rightwards below the points, then back above them.
  for (const point of [...sorted, ...[...sorted].reverse()]) {
    while (hull.length >= 2 && !isCorner(hull.at(-2)!, hull.at(-1)!, point)) hull.pop()
    hull.push(point)
  }
  // The way back ends where the hull began.
  hull.pop()
  return hull
}

/** Whether the hull turns the right way from a by way of b to c, or turns back on a single line. */
function isCorner(a: Point, b: Point, c: Point): boolean {
  const back = vectorFor(a, b)
  const ahead = vectorFor(c, b)
  const turn = crossProduct(back, ahead)
  return turn > 0 || (turn === 0 && dotProduct(back, ahead) > 0)
}
