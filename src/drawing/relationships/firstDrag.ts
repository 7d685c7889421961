import { addVector, type Vector, vectorFor } from '../../basics/geometry/vector'
import type { RelationshipReroutingContext } from '../../layout/figures/elementContexts'
import type { RelationshipEndFigure } from '../../layout/figures/relationshipFigure'
import type { RelationshipRerouting } from '../../layout/figures/relationshipRoute'
import { sideOfPointOnFigure } from '../../layout/relationship/endSides'
import { controlPointFromEndRefPoint, fallbackPointsOf, type RelationshipRouteInput } from './relationshipEnds'

/**
 * Between near ends a line without stored points takes a way around, which it would lose with the first point that is
 * stored. So the other points are stored with that one, as they are drawn.
 */
export function withDrawnPoints(
  rerouting: RelationshipRerouting,
  { parameters, relationshipFigure }: RelationshipReroutingContext,
  input: RelationshipRouteInput,
): RelationshipRerouting {
  const { updatingPointType: dragged } = parameters
  const { sourceEndFigure: source, targetEndFigure: target } = input
  const { sourceId, targetId } = relationshipFigure.modelAttributes
  const isReattached = source.endId !== sourceId || target.endId !== targetId
  const isBetweenEnds = dragged === 'flexible-control-point' || dragged === 'virtual-control-point'
  const { controlPoint1: bend, flexibleControlPoints: bends } = relationshipFigure.route
  const isStraight = !bend && !bends
  const drawn = isReattached || isBetweenEnds || isStraight ? null : fallbackPointsOf(input)
  if (!drawn) return rerouting
  const { sourceRefPoint, targetRefPoint, controlPoint1, controlPoint2 } = rerouting
  return {
    ...rerouting,
    // The line leaves its end towards a control point that is stored.
    sourceRefPoint: sourceRefPoint ?? (controlPoint1 ? null : drawn.sourceRefPoint),
    targetRefPoint: targetRefPoint ?? (controlPoint2 ? null : drawn.targetRefPoint),
    controlPoint1: controlPoint1 ?? bendFrom(source, sourceRefPoint, drawn.sourceRefPoint, drawn.controlPoint1),
    controlPoint2: controlPoint2 ?? bendFrom(target, targetRefPoint, drawn.targetRefPoint, drawn.controlPoint2),
  }
}

/** The control point comes along with its end, but not to another side, where it would lead along the outline. */
function bendFrom(
  end: RelationshipEndFigure,
  draggedRefPoint: Vector | null,
  refPoint: Vector,
  controlPoint: Vector,
): Vector | null {
  if (!draggedRefPoint) return controlPoint
  const sideOf = (offset: Vector) => sideOfPointOnFigure(end, addVector(end.anchorPoint, offset))
  return sideOf(draggedRefPoint) === sideOf(refPoint)
    ? controlPointFromEndRefPoint(end, draggedRefPoint, vectorFor(controlPoint, refPoint))
    : null
}
