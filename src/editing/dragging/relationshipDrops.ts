/*
 * Carries a rerouted relationship from the layout into the document. One step picks the points
 * that the rerouting gives, and another writes such points to the sheet, moving the ends first
 * where they differ.
 */
import type { Vector } from '../../basics/geometry/vector'
import type { SheetView } from '../../document/views/sheetView'
import {
  type ControlPointSpec,
  isPolarControlPoint,
  type RelationshipRerouting,
} from '../../layout/figures/relationshipRoute'

/** Those that are absent stay as they are. */
export interface StoredRoutePoints {
  readonly sourceRefPoint?: Vector
  readonly targetRefPoint?: Vector
  readonly controlPoint1?: ControlPointSpec
  readonly controlPoint2?: ControlPointSpec
  readonly flexibleControlPoints?: readonly Vector[]
}

/** The document holds bends as offsets only. */
export function offsetsAmong(points: readonly ControlPointSpec[]): readonly Vector[] {
  // Polar points are dropped without conversion, so the result may be shorter than the input.
  return points.filter((point): point is Vector => !isPolarControlPoint(point))
}

export function routeParametersForDrop(rerouting: RelationshipRerouting): StoredRoutePoints {
  const { sourceRefPoint, targetRefPoint, controlPoint1, controlPoint2, flexibleControlPoints } = rerouting
  // Absent points leave no key at all, not one set to undefined. An empty list of bends is truthy
  // and is kept as an empty list.
  return {
    ...(sourceRefPoint && { sourceRefPoint }),
    ...(targetRefPoint && { targetRefPoint }),
    ...(controlPoint1 && { controlPoint1 }),
    ...(controlPoint2 && { controlPoint2 }),
    ...(flexibleControlPoints && { flexibleControlPoints: offsetsAmong(flexibleControlPoints) }),
  }
}

/** Gives a relationship its ends and points. Points that were meant for an end that is gone aren't stored. */
export function storeRoute(
  sheet: SheetView,
  relationshipId: string,
  { sourceId, targetId }: { readonly sourceId: string; readonly targetId: string },
  points: StoredRoutePoints,
): SheetView {
  const relationship = sheet.query({ id: relationshipId })?.asRelationship()
  // False as well when the relationship is gone; the chain below then ends in the unchanged sheet.
  const keepsEnds = relationship?.source.id === sourceId && relationship.target.id === targetId
  const moved = keepsEnds
    ? relationship
    : relationship?.asMovable({ source: { id: sourceId }, target: { id: targetId } })?.move()
  // The points go onto the moved relationship, so that new ends and points end up in the same
  // returned sheet.
  return moved?.asMutable().attrs(points).commit().ownerSheet ?? sheet
}
