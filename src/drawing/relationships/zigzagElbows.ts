import { type RelationshipEnds, type RelationshipRouteInput, resolveRelationshipEnds } from './relationshipEnds'

/** How far the middle leg stays away from the connection points; more where an arrow needs the room. */
const LEAST_STUB = 10

/**
 * A line of three legs at right angles, with its two corners as control points. The middle leg crosses the way along
 * which the stored control points lie, half-way between them.
 */
export function zigzagBetweenEnds(input: RelationshipRouteInput): RelationshipEnds {
  const { sourcePoint, targetPoint, controlPoint1: cp1, controlPoint2: cp2 } = resolveRelationshipEnds(input)
  const horizontalWay = Math.abs(sourcePoint.x - cp1.x) + Math.abs(cp2.x - targetPoint.x)
  const verticalWay = Math.abs(sourcePoint.y - cp1.y) + Math.abs(cp2.y - targetPoint.y)
  const axis = horizontalWay > verticalWay ? 'x' : 'y'
  const besideSource = pushAwayFrom(sourcePoint[axis], (cp1[axis] + cp2[axis]) / 2, input.sourceArrowSpacing)
  const middle = pushAwayFrom(targetPoint[axis], besideSource, input.targetArrowSpacing)
  return {
    sourcePoint,
    targetPoint,
    controlPoint1: { ...sourcePoint, [axis]: middle },
    controlPoint2: { ...targetPoint, [axis]: middle },
  }
}

function pushAwayFrom(end: number, middle: number, arrowSpacing: number): number {
  const stub = Math.max(LEAST_STUB, arrowSpacing + 4)
  const low = end - stub
  const high = end + stub
  if (middle < low || middle > high) return middle
  return middle - low < high - middle ? low : high
}
