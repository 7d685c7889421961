import { combinePoints, type Point } from '../../basics/geometry/point'
import { interpolateAt, isNearlyEqual } from '../../basics/numbers'
import type { VirtualControlPoint } from '../../layout/figures/relationshipRoute'

// The handles between the points of a polyline: one in the middle of each leg.

/** For legs that break in two where they are dragged. */
export function handlesOfLegs(points: readonly Point[]): readonly Point[] {
  return points.slice(1).map((point, index) => combinePoints(points[index]!, point, interpolateAt(0.5)))
}

/** For legs at right angles, which move sideways as a whole. */
export function handlesOfSlidingLegs(points: readonly Point[]): readonly VirtualControlPoint[] {
  return handlesOfLegs(points).map((middle, index) => {
    const isUpright = isNearlyEqual(points[index]!.x, points[index + 1]!.x)
    return { ...middle, constrainedMovingDirection: isUpright ? 'horizontal' : 'vertical' }
  })
}
