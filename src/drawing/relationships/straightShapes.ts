import type { LayoutExtensions } from '../../layout/extensions/layoutExtensions'
import { midpointOfPath } from '../../toolkit/geometry/pathWalk'
import { RelationshipShapeClass } from '../../toolkit/vocabulary/shapeIds'
import { handlesOfLegs } from './lineHandles'
import { connectionPointsOf, resolveEndsWithClearControlPoints, resolveFlexibleControlPoints } from './relationshipEnds'
import { defineRelationshipConnectionShape, polylineThrough, withRoomForArrows } from './relationshipShape'

export function makeRelationshipConnectionShapeForStraight(): LayoutExtensions {
  return defineRelationshipConnectionShape(RelationshipShapeClass.Straight, input => {
    const { sourcePoint, targetPoint } = connectionPointsOf(input)
    const points = withRoomForArrows(sourcePoint, [], targetPoint, input)
    return { sourcePoint, targetPoint, path: polylineThrough(points) }
  })
}

/** Bends at its two control points. */
export function makeRelationshipConnectionShapeForAngled(): LayoutExtensions {
  return defineRelationshipConnectionShape(RelationshipShapeClass.Angled, input => {
    const ends = resolveEndsWithClearControlPoints(input)
    const { sourcePoint, targetPoint, controlPoint1, controlPoint2 } = ends
    const points = withRoomForArrows(sourcePoint, [controlPoint1, controlPoint2], targetPoint, input)
    return { ...ends, path: polylineThrough(points) }
  })
}

/** Bends at any number of points. */
export function makeRelationshipConnectionShapeForFlexibleAngled(): LayoutExtensions {
  return defineRelationshipConnectionShape(
    RelationshipShapeClass.FlexibleAngled,
    input => {
      const ends = resolveEndsWithClearControlPoints(input)
      const { sourcePoint, targetPoint, controlPoint1, controlPoint2 } = ends
      const storedPoints = resolveFlexibleControlPoints(input, ends)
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
