import type { Path } from '../../basics/geometry/path'
import type { Point } from '../../basics/geometry/point'
import { angleBetweenVectors, lengthOfVector, radiansFromDegrees, vectorFor } from '../../basics/geometry/vector'
import type { RelationshipEndFigure } from '../../layout/figures/relationshipFigure'
import { resolveEndsWithClearControlPoints } from './clearControlPoints'
import { isClearOfEnd } from './clearCourse'
import {
  fallbackPointsOf,
  outlineNormalAt,
  type RelationshipEnds,
  type RelationshipRouteInput,
  resolveRelationshipEnds,
} from './relationshipEnds'
import { polylineThrough } from './relationshipShape'
import { leastLegFor, pointsOnSides } from './zigzagSides'

/**
 * A line of three legs at right angles, with its two corners as control points. The middle leg crosses the way along
 * which the given control points lie, half-way between them. Only a line that would cross one of its ends, or run along
 * it, leaves them by their sides.
 */
export function zigzagBetweenEnds(input: RelationshipRouteInput): RelationshipEnds {
  const points = fallbackPointsOf(input) ?? input
  const plain = zigzagElbowsBetween(resolveRelationshipEnds(input, points), pushOutOfBand)
  if (isClear(plain, input)) return plain

  const pushOut: PushOut = (middle, connectionPoint, controlPoint, end) =>
    pushToControlPoint(middle, connectionPoint, controlPoint, input[`${end}ArrowSpacing`])
  const ends = resolveEndsWithClearControlPoints(
    input,
    ends => lineOf(zigzagElbowsBetween(ends, pushOut)),
    points.controlPoint1 || points.controlPoint2 ? points : pointsOnSides(input),
  )
  return zigzagElbowsBetween(ends, pushOut)
}

const isClear = (zigzag: RelationshipEnds, input: RelationshipRouteInput) => areLegsClear(legsOf(zigzag), input)

/** Whether a line from the source to the target neither crosses one of them nor runs along it. */
export function areLegsClear(
  points: readonly Point[],
  { sourceEndFigure: source, targetEndFigure: target, sourceArrowSpacing, targetArrowSpacing }: RelationshipRouteInput,
): boolean {
  const [sourcePoint, firstCorner] = points
  const [targetPoint, lastCorner] = [points.at(-1), points.at(-2)]
  if (!sourcePoint || !firstCorner || !targetPoint || !lastCorner) return false
  const line = polylineThrough(points)
  return (
    doesLegLeaveOutline(source, sourcePoint, firstCorner, sourceArrowSpacing) &&
    doesLegLeaveOutline(target, targetPoint, lastCorner, targetArrowSpacing) &&
    isClearOfEnd(line, sourcePoint, source, target) &&
    isClearOfEnd(line, targetPoint, target, source)
  )
}

/** Otherwise its arrow would lie along the outline. */
export function doesLegLeaveOutline(
  end: RelationshipEndFigure,
  connectionPoint: Point,
  corner: Point,
  arrowSpacing: number,
): boolean {
  const leg = vectorFor(corner, connectionPoint)
  const outwards = outlineNormalAt(end, connectionPoint, leg)
  return (
    lengthOfVector(leg) > arrowSpacing &&
    (!outwards || Math.abs(angleBetweenVectors(outwards, leg)) < radiansFromDegrees(70))
  )
}

export const legsOf = ({ sourcePoint, targetPoint, controlPoint1, controlPoint2 }: RelationshipEnds) => [
  sourcePoint,
  controlPoint1,
  controlPoint2,
  targetPoint,
]

const lineOf = (zigzag: RelationshipEnds): Path => polylineThrough(legsOf(zigzag))

/** Keeps the middle leg off an end, given where the line leaves that and where its control point lies. */
type PushOut = (middle: number, connectionPoint: number, controlPoint: number, end: 'source' | 'target') => number

function zigzagElbowsBetween(ends: RelationshipEnds, pushOut: PushOut): RelationshipEnds {
  const { sourcePoint, targetPoint, controlPoint1: cp1, controlPoint2: cp2 } = ends
  const horizontalWay = Math.abs(sourcePoint.x - cp1.x) + Math.abs(cp2.x - targetPoint.x)
  const verticalWay = Math.abs(sourcePoint.y - cp1.y) + Math.abs(cp2.y - targetPoint.y)
  const axis = horizontalWay > verticalWay ? 'x' : 'y'
  const half = (cp1[axis] + cp2[axis]) / 2
  const besideSource = pushOut(half, sourcePoint[axis], cp1[axis], 'source')
  const middle = pushOut(besideSource, targetPoint[axis], cp2[axis], 'target')
  return {
    sourcePoint,
    targetPoint,
    controlPoint1: { ...sourcePoint, [axis]: middle },
    controlPoint2: { ...targetPoint, [axis]: middle },
  }
}

const LEAST_LEG = 10

/** To the nearer side. */
function pushOutOfBand(middle: number, connectionPoint: number): number {
  if (Math.abs(middle - connectionPoint) > LEAST_LEG) return middle
  return middle < connectionPoint ? connectionPoint - LEAST_LEG : connectionPoint + LEAST_LEG
}

/** To the side on which the control point lies, with room for an arrow. */
function pushToControlPoint(
  middle: number,
  connectionPoint: number,
  controlPoint: number,
  arrowSpacing: number,
): number {
  return controlPoint < connectionPoint
    ? Math.min(middle, connectionPoint - leastLegFor(arrowSpacing))
    : Math.max(middle, connectionPoint + leastLegFor(arrowSpacing))
}
