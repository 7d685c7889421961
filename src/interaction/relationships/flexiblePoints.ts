import { pointOf } from '../../basics/geometry/point'
import { addVector, scaleVector, type Vector, vectorFor } from '../../basics/geometry/vector'
import { offsetsAmong } from '../../editing/dragging/relationshipDrops'
import type { RelationshipFigure } from '../../layout/figures/relationshipFigure'
import type { RelationshipRoute } from '../../layout/figures/relationshipRoute'
import type { SheetFigure } from '../../layout/figures/sheetFigure'
import { sideOfPointOnFigure } from '../../layout/relationship/endSides'
import { RelationshipShapeClass } from '../../toolkit/vocabulary/shapeIds'
import { type ControlPointDrag, draggedEndOf } from './rerouting'

// Flexible points are the bends of a line. Virtual points lie halfway between them: dragging one adds a bend, or shifts
// the segment that it sits on.
//
//     source ──○──●──○──●──○── target
//              v0 f0 v1 f1 v2

/** The bends after a virtual point has been dragged; null for any other drag. */
export function flexibleControlPointsAfterVirtualDrag(
  { viewAttributes, route }: RelationshipFigure,
  { sourcePointType, sourceControlPointIdx: index, possibleDrop }: ControlPointDrag,
): readonly Vector[] | null {
  const { flexibleControlPoints, virtualControlPoints: virtual } = possibleDrop ?? {}
  const flexible = flexibleControlPoints && offsetsAmong(flexibleControlPoints)
  if (sourcePointType !== 'virtual-control-point' || index === null || !flexible || !virtual) return null
  if (viewAttributes.controlPointBehavior === 'line') {
    return shiftFlexiblePointsForVirtualPoint(flexible, virtual, route, index)
  }
  const added = virtual[index]
  return added ? [...flexible.slice(0, index), pointOf(added), ...flexible.slice(index)] : null
}

/** Shifts the segment under a virtual point. One that touches an end can't leave it, and gets another bend instead. */
export function shiftFlexiblePointsForVirtualPoint(
  flexible: readonly Vector[],
  virtual: readonly Vector[],
  route: Pick<RelationshipRoute, 'flexibleControlPoints' | 'virtualControlPoints'>,
  index: number,
): readonly Vector[] | null {
  const [dragged, first] = [virtual[index], flexible[0]]
  const [shown, firstShown] = [route.virtualControlPoints?.[index], route.flexibleControlPoints?.[0]]
  if (!dragged || !first || !shown || !firstShown) return null
  // The route is in sheet coordinates and the lists aren't: their first bends tell how they lie to each other.
  const formerPlace = addVector(first, vectorFor(shown, firstShown))
  const direction = shown.constrainedMovingDirection
  const move = {
    x: direction === 'vertical' ? 0 : dragged.x - formerPlace.x,
    y: direction === 'horizontal' ? 0 : dragged.y - formerPlace.y,
  }
  const shifted = flexible.map((point, at) => (at === index - 1 || at === index ? addVector(point, move) : point))
  const reflected = (point: Vector) => vectorFor(scaleVector(addVector(formerPlace, move), 2), point)
  if (index === 0) return [reflected(addVector(first, move)), ...shifted]
  const last = index === virtual.length - 1 ? shifted[index - 1] : undefined
  return last ? [...shifted.slice(0, index), reflected(last)] : shifted
}

/** The bends of a zigzag line make no sense any more once it leaves by another side, or from another object. */
export function shouldResetFlexibleControlPoints(
  { viewAttributes, modelAttributes: model, route }: RelationshipFigure,
  drag: ControlPointDrag,
  sheetFigure: SheetFigure,
): boolean {
  const { possibleDrop } = drag
  const end = draggedEndOf(drag)
  const hasBends =
    viewAttributes.connectionShapeClass === RelationshipShapeClass.FlexibleZigzag && model.flexibleControlPoints?.length
  if (!hasBends || !possibleDrop || !end) return false
  if (possibleDrop[end.id] !== model[end.id]) return true
  const endFigure = sheetFigure.relationshipEndFigureByRelationshipEndId.get(model[end.id])
  const refPoint = possibleDrop[end.refPoint]
  if (!endFigure || !refPoint) return false
  const formerSide = sideOfPointOnFigure(endFigure, route[end.point])
  const side = sideOfPointOnFigure(endFigure, addVector(endFigure.anchorPoint, refPoint))
  return formerSide !== null && side !== null && side !== formerSide
}
