/*
 * Lets a selected relationship be picked up by one of its handles and turns the drag into a new
 * route. The hit tester yields a target with the handle's kind and index, which the request
 * handler copies into a drag state when lifting. Lifting and later steps both pass through the
 * same rerouting, which refreshes `possibleDrop` in that state. Dropping then writes the last
 * `possibleDrop` into the sheet, so nothing is stored before the pointer is released.
 */
import type { Point } from '../../basics/geometry/point'
import type { Rect } from '../../basics/geometry/rect'
import type { Size } from '../../basics/geometry/size'
import { isRelationshipLocked } from '../../editing/context/lockedObjects'
import { selectedRelationshipsOf } from '../../editing/context/selections'
import { routeParametersForDrop, type StoredRoutePoints, storeRoute } from '../../editing/dragging/relationshipDrops'
import type { RelationshipFigure } from '../../layout/figures/relationshipFigure'
import type { RelationshipControlPointKind } from '../../layout/figures/relationshipRoute'
import type { SheetFigure } from '../../layout/figures/sheetFigure'
import { RelationshipShapeClass } from '../../toolkit/vocabulary/shapeIds'
import { type DragStep, dragStartedAt, makeDragRequestHandler } from '../handling/dragGesture'
import type { HitTester } from '../handling/hitTesting'
import type { RequestHandler } from '../handling/requestHandler'
import { handleHitBounds, isPointOnHandle } from '../supportingViews/handles'
import { layoutContextOf } from '../supportingViews/layoutContext'
import { flexibleControlPointsAfterVirtualDrag, shouldResetFlexibleControlPoints } from './flexiblePoints'
import { type ControlPointDrag, type RouteParameters, rerouteRelationshipForDraggedPoint } from './rerouting'

/** One of the handles of a relationship. */
interface ControlPoint {
  readonly pointType: RelationshipControlPointKind
  /**
   * Position in the route's list of flexible or virtual points. Null for the kinds that a route
   * holds singly, namely the two ends and their two control points.
   */
  readonly controlPointIdx: number | null
}

export function makeHitTesterForRelationshipControlPoint(handleSize?: Size): HitTester {
  return {
    testOthers({ input, point, sheetFigure, zoomScale, options }) {
      // Relationships are tried in the order of the selection, and the first handle hit wins.
      // Locked ones, and those without a figure on the sheet, are passed over.
      for (const relationshipId of selectedRelationshipsOf(input.selection)) {
        const figure = sheetFigure.relationshipFigureByRelationshipId.get(relationshipId)
        if (!figure || isRelationshipLocked(relationshipId, options.lockedObjects)) continue
        const handle = controlPointAtPoint(point, figure, handleHitBounds(zoomScale, handleSize))
        if (handle) return { kind: 'relationship-control-point', relationshipId, ...handle, quickLiftingEnabled: true }
      }
      return null
    },
  }
}

/** Where whole segments are dragged, the bends have no handles. */
function controlPointAtPoint(
  point: Point,
  { route, viewAttributes }: RelationshipFigure,
  hitBounds: Rect,
): ControlPoint | null {
  // Routes may lack some points, so an absent position counts as not hit.
  const isAt = (position: Point | null | undefined) => !!position && isPointOnHandle(point, position, hitBounds)
  const among = (pointType: RelationshipControlPointKind, positions: readonly Point[] = []) => {
    const controlPointIdx = positions.findIndex(isAt)
    // Compares with -1 because index 0 is a valid hit: the first of three bends gives
    // `controlPointIdx: 0`.
    return controlPointIdx === -1 ? null : { pointType, controlPointIdx }
  }
  const single = (pointType: RelationshipControlPointKind, position: Point | null | undefined) =>
    isAt(position) ? { pointType, controlPointIdx: null } : null
  // The order decides which handle wins where several overlap: bends first, then the points
  // between them, then control points, and the ends last. With a short segment, a bend lying on
  // top of the source point is therefore still reachable.
  return (
    among(
      'flexible-control-point',
      viewAttributes.controlPointBehavior === 'line' ? [] : route.flexibleControlPoints,
    ) ??
    among('virtual-control-point', route.virtualControlPoints) ??
    single('control-point-2', route.controlPoint2) ??
    single('control-point-1', route.controlPoint1) ??
    single('source-point', route.sourcePoint) ??
    single('target-point', route.targetPoint)
  )
}

/** Bends a relationship, or moves one of its ends. An end holds on to what is within `magnetDistance` content units. */
export function makeRequestHandlerForMovingSelectedRelationshipByDraggingControlPoints({
  magnetDistance = 20,
} = {}): RequestHandler {
  /** Null for a drag that can't go on. */
  function reroute(drag: ControlPointDrag, step: DragStep): ControlPointDrag | null {
    const layout = layoutContextOf(step)
    const figure = step.sheetFigure.relationshipFigureByRelationshipId.get(drag.sourceRelationshipId)
    if (!layout || !figure) return null
    const possibleDrop = rerouteRelationshipForDraggedPoint(layout, step.sheetFigure, figure, drag, magnetDistance)
    const shapeClass = figure.modelAttributes.shapeClass ?? figure.viewAttributes.connectionShapeClass
    // True from the first step when a virtual point is dragged, even before there is a possible
    // drop. Otherwise the bends of the drop are counted: one is fine, two are too many, and no
    // drop counts as zero.
    const makesSecondBend =
      drag.sourcePointType === 'virtual-control-point' || (possibleDrop?.flexibleControlPoints?.length ?? 0) > 1
    // A three-point curve has room for a single bend, so a drag that would give it a second one is
    // refused here.
    return shapeClass === RelationshipShapeClass.ThreePointCurved && makesSecondBend ? null : { ...drag, possibleDrop }
  }

  return makeDragRequestHandler({
    source: 'relationship-control-point',
    lift(target, step) {
      if (target.kind !== 'relationship-control-point') return null
      const drag: ControlPointDrag = {
        ...dragStartedAt(step.point),
        source: 'relationship-control-point',
        sourceRelationshipId: target.relationshipId,
        sourcePointType: target.pointType,
        sourceControlPointIdx: target.controlPointIdx,
        possibleDrop: null,
      }
      // Rerouting at once means that the first state already has its `possibleDrop`, and that a
      // drag which can't go on is never lifted.
      return reroute(drag, step)
    },
    drag: reroute,
    drop(drag, { context, sheetFigure }) {
      const { sourceRelationshipId: id, possibleDrop } = drag
      const figure = sheetFigure.relationshipFigureByRelationshipId.get(id)
      // Without a possible drop, as when an end hangs loose, the sheet stays as it is.
      if (!possibleDrop || !figure) return null
      const sheet = storeRoute(context.sheet, id, possibleDrop, pointsToStore(possibleDrop, drag, figure, sheetFigure))
      return { sheet, selection: { kind: 'relationships', relationships: [id] } }
    },
  })
}

/**
 * Picks what to store besides the ends. A dragged virtual point yields a whole new list of bends,
 * which is stored alone. For other drags the route parameters of the drop are taken, with an empty
 * list of bends added when the old ones no longer suit the line.
 */
function pointsToStore(
  drop: RouteParameters,
  drag: ControlPointDrag,
  figure: RelationshipFigure,
  sheetFigure: SheetFigure,
): StoredRoutePoints {
  const flexibleControlPoints = flexibleControlPointsAfterVirtualDrag(figure, drag)
  if (flexibleControlPoints) return { flexibleControlPoints }
  const points = routeParametersForDrop(drop)
  return shouldResetFlexibleControlPoints(figure, drag, sheetFigure) ? { ...points, flexibleControlPoints: [] } : points
}
