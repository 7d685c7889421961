/*
 * Draws relationships as cubic curves, either as one bend between the two ends or as a smooth line
 * through stored points. Both shapes first find ends whose control points keep clear of the
 * connected objects, then turn them into Bézier segments that stop short of the outlines to leave
 * room for arrows. The flexible shape also reports its points and the handles between them, both
 * read off the curve. Nothing is kept between calls: each route follows from its input alone.
 */
import { pointOnCubicAt } from '../../basics/geometry/curves'
import { midpointOfPath } from '../../basics/geometry/pathWalk'
import { isPointNear, type Point } from '../../basics/geometry/point'
import { addVector, vectorFor, vectorWithLength } from '../../basics/geometry/vector'
import type { LayoutExtensions } from '../../layout/extensions/layoutExtensions'
import type { RelationshipEndFigure } from '../../layout/figures/relationshipFigure'
import type { RelationshipRoute } from '../../layout/figures/relationshipRoute'
import { snapVectorToAxis } from '../../layout/relationship/endSides'
import { pointTowards } from '../../layout/relationship/relationshipRoute'
import { RelationshipShapeClass } from '../../toolkit/vocabulary/shapeIds'
import { resolveEndsWithClearControlPoints } from './clearControlPoints'
import {
  outlineNormalAt,
  type RelationshipEnds,
  type RelationshipRouteInput,
  resolveFlexibleControlPoints,
} from './relationshipEnds'
import { defineRelationshipConnectionShape, withRoomForArrows } from './relationshipShape'
import { type SmoothedCurve, smoothSharpSplineCorners } from './sharpCorners'
import { type BezierSegment, pathOfBezierSegments } from './smoothCurve'

export function makeRelationshipConnectionShapeForCurved(): LayoutExtensions {
  return defineRelationshipConnectionShape(RelationshipShapeClass.Curved, input => {
    const ends = endsOfCurve(input)
    return { ...ends, path: pathOfBezierSegments([curveBetween(ends, input)]) }
  })
}

/**
 * The candidate bends are tried on the same trimmed curve that is drawn later, so a bend found
 * clear here is also clear on the sheet.
 */
function endsOfCurve(input: RelationshipRouteInput): RelationshipEnds {
  return resolveEndsWithClearControlPoints(input, ends => pathOfBezierSegments([curveBetween(ends, input)]))
}

function curveBetween(
  { sourcePoint, targetPoint, controlPoint1, controlPoint2 }: RelationshipEnds,
  { sourceArrowSpacing, targetArrowSpacing }: RelationshipRouteInput,
): BezierSegment {
  // Only the drawn curve is shortened by the arrow spacing. The ends keep their points on the
  // outlines, and the route hands those on.
  return {
    from: pointTowards(sourcePoint, controlPoint1, sourceArrowSpacing),
    to: pointTowards(targetPoint, controlPoint2, targetArrowSpacing),
    cp1: controlPoint1,
    cp2: controlPoint2,
  }
}

const pointOnSegmentAt = ({ from, to, cp1, cp2 }: BezierSegment, u: number) => pointOnCubicAt(from, to, cp1, cp2, u)

/** A smooth line through any number of points. */
export function makeRelationshipConnectionShapeForFlexibleCurved(): LayoutExtensions {
  return defineRelationshipConnectionShape(
    RelationshipShapeClass.FlexibleCurved,
    input => {
      const ends = endsOfCurve(input)
      const { sourcePoint, targetPoint } = ends
      // Needs the resolved ends, because a polar point is measured along the way from the source
      // point to the target point. Without stored points the list is empty, and the plain curve is
      // drawn.
      const points = resolveFlexibleControlPoints(input, ends)
      const course = points.length > 0 ? courseThrough(points, ends, input) : courseWithoutPoints(ends, input)
      return { sourcePoint, targetPoint, ...course, preferredAnchorPoint: midpointOfPath(course.path) }
    },
    { usesFlexibleControlPoints: true },
  )
}

type FlexibleCourse = Pick<RelationshipRoute, 'path' | 'flexibleControlPoints' | 'virtualControlPoints'>

function courseWithoutPoints(ends: RelationshipEnds, input: RelationshipRouteInput): FlexibleCourse {
  const { sourcePoint, targetPoint, controlPoint1, controlPoint2 } = ends
  const curve = curveBetween(ends, input)
  // The flexible point is taken half-way between the outlines, on the untrimmed curve, whereas the
  // two virtual ones lie at a quarter and three quarters of the curve as drawn.
  return {
    path: pathOfBezierSegments([curve]),
    flexibleControlPoints: [pointOnCubicAt(sourcePoint, targetPoint, controlPoint1, controlPoint2, 0.5)],
    virtualControlPoints: [pointOnSegmentAt(curve, 0.25), pointOnSegmentAt(curve, 0.75)],
  }
}

function courseThrough(
  flexibleControlPoints: readonly Point[],
  { sourcePoint, targetPoint }: RelationshipEnds,
  input: RelationshipRouteInput,
): FlexibleCourse {
  // The stored points are framed by one extra point at each end, so that the spline leaves and
  // arrives across the outline instead of slanting along it.
  const innerPoints = [
    pointBeyondOutline(input.sourceEndFigure, sourcePoint, input.sourceArrowSpacing),
    ...flexibleControlPoints,
    pointBeyondOutline(input.targetEndFigure, targetPoint, input.targetArrowSpacing),
  ]
  const points = withRoomForArrows(sourcePoint, innerPoints, targetPoint, input)
  const curve = smoothSharpSplineCorners(points)
  return {
    path: pathOfBezierSegments(curve.optimizedBeziers),
    flexibleControlPoints,
    // The first and the last stretch only lead the line out of its ends.
    virtualControlPoints: middlesBetweenPoints(points, curve).slice(1, -1),
  }
}

/** Through which the line leaves the end at a right angle. An arrow fits in between. */
function pointBeyondOutline(end: RelationshipEndFigure, connectionPoint: Point, arrowSpacing: number): Point {
  // Without an outline to take a right angle from, the way from the anchor point serves instead,
  // and is not snapped to an axis. The distance is 15 up to an arrow spacing of 11, and grows
  // beyond that: a spacing of 20 gives 24.
  const offset = vectorFor(connectionPoint, end.anchorPoint)
  const outwards = outlineNormalAt(end, connectionPoint, offset)
  const distance = Math.max(15, arrowSpacing + 4)
  return addVector(connectionPoint, vectorWithLength(outwards ? snapVectorToAxis(outwards) : offset, distance))
}

/** The middle of the curve between each two of the points it was led through. */
function middlesBetweenPoints(points: readonly Point[], curve: SmoothedCurve): readonly Point[] {
  // A copy, since the segments are used up below while the path still needs the curve's own list.
  const segments = [...curve.optimizedBeziers]
  let last = points[0]
  return points.slice(1).map(point => {
    // The curve passes over points that repeat the one before them.
    if (last && isPointNear(last, point)) return point
    last = point
    // Takes all segments up to the one that ends at this point, as a rounded corner may have split
    // the stretch. If none ends there, nothing is taken and the point itself is the answer, which
    // keeps one result for each stretch.
    const end = segments.findIndex(({ to }) => isPointNear(to, point))
    const between = segments.splice(0, end + 1)
    const main = between.find(segment => !isBesideCorner(segment, curve)) ?? between[0]
    return main ? pointOnSegmentAt(main, 0.5) : point
  })
}

/**
 * Either end of the segment may be the corner, depending on whether the line runs into it or out
 * of it.
 */
function isBesideCorner({ from, to }: BezierSegment, { auxiliaryPoints }: SmoothedCurve): boolean {
  return auxiliaryPoints.some(
    point =>
      (isPointNear(point, from) && isPointNear(point.for, to)) ||
      (isPointNear(point, to) && isPointNear(point.for, from)),
  )
}
