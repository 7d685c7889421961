/*
 * Draws relationship lines made of straight legs: with no bend, with two, or with as many as there
 * are stored points. Each exported function registers a callback for its shape class. The callback
 * first finds the ends, then takes room for the arrows off the path alone and returns the ends as
 * they were found. Both bending shapes get their ends from one helper, so a flexible line without
 * stored points bends where the angled one does.
 */
import { midpointOfPath } from '../../basics/geometry/pathWalk'
import { distanceBetween } from '../../basics/geometry/point'
import type { LayoutExtensions } from '../../layout/extensions/layoutExtensions'
import { RelationshipShapeClass } from '../../toolkit/vocabulary/shapeIds'
import { resolveEndsWithClearControlPoints } from './clearControlPoints'
import { handlesOfLegs } from './lineHandles'
import {
  connectionPointsOf,
  type RelationshipEnds,
  type RelationshipRouteInput,
  resolveFlexibleControlPoints,
} from './relationshipEnds'
import { defineRelationshipConnectionShape, polylineThrough, withRoomForArrows } from './relationshipShape'

export function makeRelationshipConnectionShapeForStraight(): LayoutExtensions {
  return defineRelationshipConnectionShape(RelationshipShapeClass.Straight, input => {
    const { sourcePoint, targetPoint } = connectionPointsOf(input)
    // Between ends that are closer than the arrows are long, a bit of line remains to give them their direction.
    const arrowSpacing = input.sourceArrowSpacing + input.targetArrowSpacing
    // The factor 0.99 keeps both arrows together just shorter than the line. With ends 10 apart
    // and a spacing of 10 each, the share is 9.9 / 20 = 0.495, so each arrow gets 4.95 and 0.1 of
    // the line is left. At 100 apart, the quotient is 4.95 and the share is capped at 1.
    const share = Math.min(1, (0.99 * distanceBetween(sourcePoint, targetPoint)) / arrowSpacing)
    const points = withRoomForArrows(sourcePoint, [], targetPoint, {
      sourceArrowSpacing: input.sourceArrowSpacing * share,
      targetArrowSpacing: input.targetArrowSpacing * share,
    })
    return { sourcePoint, targetPoint, path: polylineThrough(points) }
  })
}

/** Bends at its two control points. */
export function makeRelationshipConnectionShapeForAngled(): LayoutExtensions {
  return defineRelationshipConnectionShape(RelationshipShapeClass.Angled, input => {
    const ends = endsOfAngledLine(input)
    const { sourcePoint, targetPoint, controlPoint1, controlPoint2 } = ends
    const points = withRoomForArrows(sourcePoint, [controlPoint1, controlPoint2], targetPoint, input)
    return { ...ends, path: polylineThrough(points) }
  })
}

function endsOfAngledLine(input: RelationshipRouteInput): RelationshipEnds {
  // The callback joins the points in the same order as the shapes do, but from connection point to
  // connection point, without room for arrows.
  return resolveEndsWithClearControlPoints(input, ({ sourcePoint, targetPoint, controlPoint1, controlPoint2 }) =>
    polylineThrough([sourcePoint, controlPoint1, controlPoint2, targetPoint]),
  )
}

/** Bends at any number of points. */
export function makeRelationshipConnectionShapeForFlexibleAngled(): LayoutExtensions {
  return defineRelationshipConnectionShape(
    RelationshipShapeClass.FlexibleAngled,
    input => {
      const ends = endsOfAngledLine(input)
      const { sourcePoint, targetPoint, controlPoint1, controlPoint2 } = ends
      const storedPoints = resolveFlexibleControlPoints(input, ends)
      // A single stored point replaces both control points, which leaves the line with one bend.
      const flexibleControlPoints = storedPoints.length > 0 ? storedPoints : [controlPoint1, controlPoint2]
      const path = polylineThrough(withRoomForArrows(sourcePoint, flexibleControlPoints, targetPoint, input))
      return {
        sourcePoint,
        targetPoint,
        flexibleControlPoints,
        virtualControlPoints: handlesOfLegs([sourcePoint, ...flexibleControlPoints, targetPoint]),
        path,
        preferredAnchorPoint: midpointOfPath(path),
      }
    },
    { usesFlexibleControlPoints: true },
  )
}
