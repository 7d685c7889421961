/*
 * Works out which route parameters a control-point drag would store if it were dropped now. The
 * drag is first reduced to a small change, either a new end or a moved control point. That change
 * is laid over the parameters taken from the figure, and the whole goes to the route computation
 * together with the previous possible drop. Null from any step means that there is nothing to
 * drop; the result is only returned, and nothing is stored here.
 */
import type { Point } from '../../basics/geometry/point'
import { addVector, vectorFor } from '../../basics/geometry/vector'
import type { RelationshipContext } from '../../layout/figures/elementContexts'
import type { RelationshipEndFigure, RelationshipFigure } from '../../layout/figures/relationshipFigure'
import {
  isPolarControlPoint,
  type RelationshipReroutingParameters,
  type RelationshipRoute,
} from '../../layout/figures/relationshipRoute'
import type { RunContext } from '../../layout/figures/runContext'
import type { SheetFigure } from '../../layout/figures/sheetFigure'
import { computeRelationshipRerouting } from '../../layout/relationship/relationshipRoute'
import type { DragSessionOf } from '../handling/dragGesture'
import { nearestRelationshipEndAround } from './relationshipEnds'

export type ControlPointDrag = DragSessionOf<'relationship-control-point'>

/** The points to store, and the ends that they belong to. */
export type RouteParameters = NonNullable<ControlPointDrag['possibleDrop']>

/** What is called what at the two ends of a relationship. */
export const RELATIONSHIP_ENDS = {
  'source-point': {
    id: 'sourceId',
    point: 'sourcePoint',
    refPoint: 'sourceRefPoint',
    controlPoint: 'controlPoint1',
    otherId: 'targetId',
  },
  'target-point': {
    id: 'targetId',
    point: 'targetPoint',
    refPoint: 'targetRefPoint',
    controlPoint: 'controlPoint2',
    otherId: 'sourceId',
  },
} as const

export type RelationshipEndNames = (typeof RELATIONSHIP_ENDS)[keyof typeof RELATIONSHIP_ENDS]

/** Null while a point between the ends is dragged. */
export function draggedEndOf({ sourcePointType: kind }: ControlPointDrag): RelationshipEndNames | null {
  // The null also tells the caller to treat the drag as one of a control point, so both kinds of
  // end must be caught here.
  return kind === 'source-point' || kind === 'target-point' ? RELATIONSHIP_ENDS[kind] : null
}

/** What a drop at the drag's current point would store; null for an end that has found nothing to hold on to. */
export function rerouteRelationshipForDraggedPoint(
  layout: RunContext,
  sheetFigure: SheetFigure,
  figure: RelationshipFigure,
  drag: ControlPointDrag,
  magnetDistance: number,
): RouteParameters | null {
  const end = draggedEndOf(drag)
  const change = end
    ? movedEnd(end, drag.currentPoint, figure, sheetFigure, magnetDistance)
    : movedControlPoint(drag, figure.route)
  if (!change) return null
  const { route, modelAttributes: model } = figure
  // The defaults fill in whichever end the change doesn't name: dragging the source brings a new
  // `sourceId`, while `targetId` still comes from the model. What remains in `movedPoints` are
  // points only.
  const { sourceId = model.sourceId, targetId = model.targetId, ...movedPoints } = change
  const source = sheetFigure.relationshipEndFigureByRelationshipEndId.get(sourceId)
  const target = sheetFigure.relationshipEndFigureByRelationshipEndId.get(targetId)
  // Both ends need a figure, the one that stays as much as the one that was found.
  if (!source || !target) return null
  // The model decides whether a point is fixed, and the present route decides where it lies: a
  // point missing from the model is passed on as missing, even if the route has computed one.
  // `movedPoints` must be spread last, since it replaces the fixed points and the two nulls with
  // what is being dragged.
  const rerouting = computeRelationshipRerouting({
    ...relationshipContextOf(layout, figure, source, target),
    previousResult: drag.possibleDrop,
    parameters: {
      // Only what the person has once placed is kept in its place.
      sourceRefPoint: model.sourceRefPoint && route.sourcePoint,
      targetRefPoint: model.targetRefPoint && route.targetPoint,
      controlPoint1: model.controlPoint1 && (route.controlPoint1 ?? null),
      controlPoint2: model.controlPoint2 && (route.controlPoint2 ?? null),
      flexibleControlPoints: null,
      virtualControlPoints: null,
      updatingPointType: drag.sourcePointType,
      ...movedPoints,
    },
  })
  // The ids go along with the points, because the points are computed for just these two ends.
  return { ...rerouting, sourceId, targetId }
}

export function relationshipContextOf(
  layout: RunContext,
  relationshipFigure: RelationshipFigure,
  source: RelationshipEndFigure,
  target: RelationshipEndFigure,
): RelationshipContext {
  const { relationshipId } = relationshipFigure
  // The ends are handed over as functions that return the given figures, so a drag can supply an
  // end that the relationship doesn't have yet.
  return { ...layout, relationshipId, relationshipFigure, sourceEndFigure: () => source, targetEndFigure: () => target }
}

/**
 * A missing key means that this part stays as it was.
 */
type RouteChange = Partial<RelationshipReroutingParameters & Pick<RouteParameters, 'sourceId' | 'targetId'>>

function movedControlPoint(
  { sourcePointType, sourceControlPointIdx, currentPoint }: ControlPointDrag,
  { flexibleControlPoints, virtualControlPoints }: RelationshipRoute,
): RouteChange | null {
  if (sourcePointType === 'control-point-1') return { controlPoint1: currentPoint }
  if (sourcePointType === 'control-point-2') return { controlPoint2: currentPoint }
  // Both remaining kinds need the flexible points and an index; without either there is no change.
  if (!flexibleControlPoints || sourceControlPointIdx === null) return null
  // Builds a new list and leaves the route's own untouched: index 1 of [a, b, c] gives [a,
  // currentPoint, c].
  const moved = (points: readonly Point[]) =>
    points.map((point, index) => (index === sourceControlPointIdx ? currentPoint : point))
  if (sourcePointType === 'flexible-control-point') return { flexibleControlPoints: moved(flexibleControlPoints) }
  // A dragged virtual point is sent together with the unchanged flexible points, which the
  // defaults in the caller would otherwise set to null.
  return virtualControlPoints ? { flexibleControlPoints, virtualControlPoints: moved(virtualControlPoints) } : null
}

/** A control point that was placed by hand comes along with its end. */
function movedEnd(
  end: RelationshipEndNames,
  point: Point,
  { modelAttributes: model, route }: RelationshipFigure,
  sheetFigure: SheetFigure,
  magnetDistance: number,
): RouteChange | null {
  const nearest = nearestRelationshipEndAround(point, sheetFigure, magnetDistance)
  // The end that stays put is refused, so a drag can't tie both ends of a relationship to the same
  // object.
  if (!nearest || nearest.endId === model[end.otherId]) return null
  // The keys depend on the end: for the source they are `sourceId` and `sourceRefPoint`. The
  // reference point is where the pointer is, not the intersection that was found.
  const change = { [end.id]: nearest.endId, [end.refPoint]: point }
  const controlPoint = model[end.controlPoint]
  const formerEnd = sheetFigure.relationshipEndFigureByRelationshipEndId.get(model[end.id])
  // Without a control point in the model there is nothing to bring along, and a polar one is left
  // as it is stored.
  if (!controlPoint || isPolarControlPoint(controlPoint) || !formerEnd) return change
  // If the model has no reference point, the route's end point, taken relative to the former end's
  // anchor, stands in for it.
  const refPoint = model[end.refPoint] ?? vectorFor(route[end.point], formerEnd.anchorPoint)
  // The control point keeps its offset from the end: with a reference point of (10, 0) and a
  // control point of (40, 20) the offset is (30, 20), so an intersection at (200, 100) puts it at
  // (230, 120).
  return { ...change, [end.controlPoint]: addVector(nearest.intersectionPoint, vectorFor(controlPoint, refPoint)) }
}
