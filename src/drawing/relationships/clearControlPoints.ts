import type { RelationshipEndFigure } from '../../layout/figures/relationshipFigure'
import { connectionPointOnBoundingPath } from '../../layout/queries/figureBounds'
import { distanceBetween, type Point } from '../../toolkit/geometry/point'
import { addVector, differenceOfPoints, vectorWithLength } from '../../toolkit/geometry/vector'
import { type RelationshipEnds, type RelationshipRouteInput, resolveRelationshipEnds } from './relationshipEnds'

/**
 * The ends for lines that run to their control points, which therefore stand in front of their ends. An end may have
 * grown over its control point: the line would run across it, and an arrow would point out of it.
 */
export function resolveEndsWithClearControlPoints(input: RelationshipRouteInput): RelationshipEnds {
  const { sourceEndFigure: source, targetEndFigure: target, sourceArrowSpacing, targetArrowSpacing } = input
  const ends = resolveRelationshipEnds(input)
  const { sourcePoint, targetPoint, controlPoint1, controlPoint2 } = ends
  return {
    sourcePoint,
    targetPoint,
    controlPoint1: clearControlPoint(controlPoint1, sourcePoint, source, target, sourceArrowSpacing),
    controlPoint2: clearControlPoint(controlPoint2, targetPoint, target, source, targetArrowSpacing),
  }
}

function clearControlPoint(
  controlPoint: Point,
  connectionPoint: Point,
  end: RelationshipEndFigure,
  otherEnd: RelationshipEndFigure,
  arrowSpacing: number,
): Point {
  const isWithinEnd = (point: Point) => connectionPointOnBoundingPath(end, point) === null
  // A line between a boundary and a topic in it stays within the boundary.
  const isInnerLine = () => isWithinEnd(otherEnd.anchorPoint)
  const hasRoomForArrow = distanceBetween(connectionPoint, controlPoint) >= arrowSpacing
  if (hasRoomForArrow && (!isWithinEnd(controlPoint) || isInnerLine())) return controlPoint
  const distance = arrowSpacing + 10
  const outwards = differenceOfPoints(connectionPoint, end.anchorPoint)
  return addVector(connectionPoint, vectorWithLength(outwards, isInnerLine() ? -distance : distance))
}
