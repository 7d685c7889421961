import { resolveEndsWithClearControlPoints } from './clearControlPoints'
import { type RelationshipEnds, type RelationshipRouteInput, storedOrFallbackPoints } from './relationshipEnds'
import { leastLegFor, pointsOnSides } from './zigzagSides'

/**
 * A line of three legs at right angles, with its two corners as control points. The middle leg crosses the way along
 * which the stored control points lie, half-way between them.
 */
export function zigzagBetweenEnds(input: RelationshipRouteInput): RelationshipEnds {
  const stored = storedOrFallbackPoints(input) ?? input
  const points = stored.controlPoint1 || stored.controlPoint2 ? stored : pointsOnSides(input)
  const ends = resolveEndsWithClearControlPoints(input, points)
  const { sourcePoint, targetPoint, controlPoint1: cp1, controlPoint2: cp2 } = ends
  const horizontalWay = Math.abs(sourcePoint.x - cp1.x) + Math.abs(cp2.x - targetPoint.x)
  const verticalWay = Math.abs(sourcePoint.y - cp1.y) + Math.abs(cp2.y - targetPoint.y)
  const axis = horizontalWay > verticalWay ? 'x' : 'y'
  const half = (cp1[axis] + cp2[axis]) / 2
  const besideSource = pushOut(half, sourcePoint[axis], cp1[axis], input.sourceArrowSpacing)
  const middle = pushOut(besideSource, targetPoint[axis], cp2[axis], input.targetArrowSpacing)
  return {
    sourcePoint,
    targetPoint,
    controlPoint1: { ...sourcePoint, [axis]: middle },
    controlPoint2: { ...targetPoint, [axis]: middle },
  }
}

/** Keeps the middle leg on the side of the connection point on which the control point lies, and off the end itself. */
function pushOut(middle: number, connectionPoint: number, controlPoint: number, arrowSpacing: number): number {
  return controlPoint < connectionPoint
    ? Math.min(middle, connectionPoint - leastLegFor(arrowSpacing))
    : Math.max(middle, connectionPoint + leastLegFor(arrowSpacing))
}
