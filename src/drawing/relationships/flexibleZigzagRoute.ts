import type { Point } from '../../basics/geometry/point'
import { isPointBetween } from '../../basics/geometry/segment'
import { isNearlyEqual } from '../../basics/numbers'
import { searchOrthogonalRoute } from './orthogonalRoute'

/** A leg shorter than this between two parallel ones is left out. */
const LARGEST_JOG = 3

/**
 * A line of horizontal and vertical legs by way of the given points, without needless corners. The first two points lead
 * it out of the source, and the last two into the target. Coordinates are rounded to hundredths.
 */
export function normalizeFlexibleZigzagRoute(givenPoints: readonly Point[]): readonly Point[] {
  const points = givenPoints.map(roundToHundredths)
  const ending = points.slice(-2)
  // Points at infinity would never come to lie in line.
  while (points.every(({ x, y }) => Number.isFinite(x) && Number.isFinite(y)) && tidyCorners(points));
  // Leaving out a short leg may have shifted the extended target point.
  return straightenLastLeg(points.slice(0, -2), ending)
}

function roundToHundredths({ x, y }: Point): Point {
  return { x: Math.round(x * 100) / 100, y: Math.round(y * 100) / 100 }
}

/** Goes once along the line, changing it in place. Answers whether there was anything to change. */
function tidyCorners(points: Point[]): boolean {
  let hasChanged = false
  for (let index = 1; index + 2 < points.length; index++) {
    const before = points[index - 1]!
    const from = points[index]!
    const to = points[index + 1]!
    const after = points[index + 2]!
    if (index + 3 < points.length) {
      const isNeedless = isPointBetween(from, to, after) || isPointBetween(to, from, after)
      const joint = isNeedless ? null : jointWithoutJog(before, from, to, after)
      if (isNeedless) points.splice(index + 1, 1)
      else if (joint) points.splice(index, 3, joint)
      if (isNeedless || joint) {
        hasChanged = true
        continue
      }
    }
    if (isLevel(from, to) || isUpright(from, to)) continue
    const route = searchOrthogonalRoute([before, from, to, after]) ?? []
    const corners = route.slice(route.indexOf(from) + 1, route.indexOf(to))
    points.splice(index + 1, 0, ...corners)
    index += corners.length
    hasChanged = true
  }
  return hasChanged
}

/** The one point that takes the place of the last three when the leg between the middle ones is hardly there. */
function jointWithoutJog(before: Point, from: Point, to: Point, after: Point): Point | null {
  if (isLevel(before, from) && isLevel(to, after) && from.x === to.x && Math.abs(from.y - to.y) < LARGEST_JOG) {
    return { x: after.x, y: before.y }
  }
  if (isUpright(before, from) && isUpright(to, after) && from.y === to.y && Math.abs(from.x - to.x) < LARGEST_JOG) {
    return { x: before.x, y: after.y }
  }
  return null
}

/** Joins the line to its ending, shifting its last leg across or else adding a corner. */
function straightenLastLeg(points: readonly Point[], ending: readonly Point[]): readonly Point[] {
  const last = points.at(-1)
  const [end] = ending
  if (!last || !end || isLevel(last, end) || isUpright(last, end)) return [...points, ...ending]
  const isMostlyUpright = Math.abs(end.x - last.x) < Math.abs(end.y - last.y)
  const [isAlong, isAcross] = isMostlyUpright ? [isUpright, isLevel] : [isLevel, isUpright]
  const aligned = ({ x, y }: Point): Point => (isMostlyUpright ? { x: end.x, y } : { x, y: end.y })

  // The first two points stay.
  let start = points.length - 1
  while (start > 1 && isAlong(points[start - 1]!, points[start]!)) start--
  return start > 1 && isAcross(points[start - 1]!, points[start]!)
    ? [...points.slice(0, start), ...points.slice(start).map(aligned), ...ending]
    : [...points, aligned(last), ...ending]
}

const isLevel = (a: Point, b: Point) => isNearlyEqual(a.y, b.y)

const isUpright = (a: Point, b: Point) => isNearlyEqual(a.x, b.x)
