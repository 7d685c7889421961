import type { Path } from '../../basics/geometry/path'
import type { Point } from '../../basics/geometry/point'
import {
  addVector,
  angleBetweenVectors,
  rotateVector,
  scaleVector,
  vectorFor,
  vectorWithLength,
} from '../../basics/geometry/vector'
import type { RelationshipEndFigure } from '../../layout/figures/relationshipFigure'
import { isClearOfEnd } from './clearCourse'
import {
  DEFAULT_CONTROL_POINT,
  fallbackPointsOf,
  isPointWithinEnd,
  outlineNormalAt,
  type RelationshipEnds,
  type RelationshipPoints,
  type RelationshipRouteInput,
  resolveRelationshipEnds,
} from './relationshipEnds'

/**
 * The ends for lines that run to their control points, which therefore stand in front of their ends. An end may have
 * grown over its control point: the line would run across it, and an arrow would point out of it. Where a line has no
 * control point of its own, it bends the usual way unless it would cross one of its ends.
 */
export function resolveEndsWithClearControlPoints(
  input: RelationshipRouteInput,
  lineThrough: (ends: RelationshipEnds) => Path,
  points: RelationshipPoints = fallbackPointsOf(input) ?? input,
): RelationshipEnds {
  const { sourceEndFigure: source, targetEndFigure: target, sourceArrowSpacing, targetArrowSpacing } = input
  const ends = resolveRelationshipEnds(input, points)
  const { sourcePoint, targetPoint } = ends
  const bends1 = points.controlPoint1
    ? [clearControlPoint(ends.controlPoint1, sourcePoint, source, target, sourceArrowSpacing)]
    : bendsOutOf(source, sourcePoint, targetPoint)
  const bends2 = points.controlPoint2
    ? [clearControlPoint(ends.controlPoint2, targetPoint, target, source, targetArrowSpacing)]
    : bendsOutOf(target, targetPoint, sourcePoint)
  const courses = bends1.flatMap(bend1 =>
    bends2.map(bend2 => ({ ...ends, controlPoint1: bend1, controlPoint2: bend2 })),
  )
  const isClear = (course: RelationshipEnds) => {
    const line = lineThrough(course)
    return (
      (points.controlPoint1 !== null || isClearOfEnd(line, sourcePoint, source, target)) &&
      (points.controlPoint2 !== null || isClearOfEnd(line, targetPoint, target, source))
    )
  }
  return courses.find(isClear) ?? courses[0] ?? ends
}

function clearControlPoint(
  controlPoint: Point,
  connectionPoint: Point,
  end: RelationshipEndFigure,
  otherEnd: RelationshipEndFigure,
  arrowSpacing: number,
): Point {
  // A line between a boundary and a topic in it stays within the boundary.
  if (!isPointWithinEnd(controlPoint, end) || isPointWithinEnd(otherEnd.anchorPoint, end)) return controlPoint
  const outwards = vectorFor(connectionPoint, end.anchorPoint)
  return addVector(connectionPoint, vectorWithLength(outwards, arrowSpacing + 10))
}

/** The control points that bend a line the usual way, the other way, and straight out of the outline. */
function bendsOutOf(end: RelationshipEndFigure, ownPoint: Point, otherPoint: Point): readonly Point[] {
  const { angle, amount } = DEFAULT_CONTROL_POINT
  const way = vectorFor(otherPoint, ownPoint)
  const side = isPointWithinEnd(otherPoint, end) ? way : vectorFor(ownPoint, end.anchorPoint)
  const outwards = outlineNormalAt(end, ownPoint, side) ?? way
  return [angle, -angle, angleBetweenVectors(way, outwards)].map(bend =>
    addVector(ownPoint, rotateVector(scaleVector(way, amount), bend)),
  )
}
