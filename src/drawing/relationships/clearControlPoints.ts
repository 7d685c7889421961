import type { RelationshipEndFigure } from '../../layout/figures/relationshipFigure'
import { distanceBetween, type Point } from '../../toolkit/geometry/point'
import { addVector, differenceOfPoints, vectorWithLength } from '../../toolkit/geometry/vector'
import {
  isPointWithinEnd,
  type RelationshipEnds,
  type RelationshipPoints,
  type RelationshipRouteInput,
  resolveRelationshipEnds,
} from './relationshipEnds'

/**
 * The ends for lines that run to their control points, which therefore stand in front of their ends. An end may have
 * grown over its control point: the line would run across it, and an arrow would point out of it.
 */
export function resolveEndsWithClearControlPoints(
  input: RelationshipRouteInput,
  points?: RelationshipPoints,
): RelationshipEnds {
  const { sourceEndFigure: source, targetEndFigure: target, sourceArrowSpacing, targetArrowSpacing } = input
  const ends = resolveRelationshipEnds(input, points)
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
  // A line between a boundary and a topic in it stays within the boundary.
  const isInnerLine = () => isPointWithinEnd(otherEnd.anchorPoint, end)
  const hasRoomForArrow = distanceBetween(connectionPoint, controlPoint) >= arrowSpacing
  if (hasRoomForArrow && (!isPointWithinEnd(controlPoint, end) || isInnerLine())) return controlPoint
  const distance = arrowSpacing + 10
  const outwards = differenceOfPoints(connectionPoint, end.anchorPoint)
  return addVector(connectionPoint, vectorWithLength(outwards, isInnerLine() ? -distance : distance))
}
