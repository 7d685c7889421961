/*
 * Computes how a relationship looks during a drag, without touching the sheet. The model
 * attributes are changed first, either as the drop would change them or with one end tied to a
 * placeholder at the pointer. From them the ordinary layout functions derive route, title and
 * connection views. The resulting figure is then reduced to patches for the views already drawn.
 * The bounds of the object to reconnect to are worked out separately, from the possible drop
 * alone.
 */
import { filterNonNullable } from '../../basics/existence'
import { pathForRect } from '../../basics/geometry/path'
import { controlBoundsOfPath } from '../../basics/geometry/pathWalk'
import { type Point, translate, zeroPoint } from '../../basics/geometry/point'
import { type Rect, rectCenteredAt } from '../../basics/geometry/rect'
import { type Vector, vectorFor } from '../../basics/geometry/vector'
import { routeParametersForDrop } from '../../editing/dragging/relationshipDrops'
import type {
  RelationshipEndFigure,
  RelationshipFigure,
  RelationshipModelAttributes,
} from '../../layout/figures/relationshipFigure'
import { type ControlPointSpec, isPolarControlPoint } from '../../layout/figures/relationshipRoute'
import type { RunContext } from '../../layout/figures/runContext'
import type { SheetFigure } from '../../layout/figures/sheetFigure'
import { connectionPointOnBoundingPath } from '../../layout/queries/figureBounds'
import { computeRelationshipRoute, relationshipAnchorPoint } from '../../layout/relationship/relationshipRoute'
import { relationshipConnectionViews, relationshipTitleLayout } from '../../layout/relationship/relationshipViews'
import type { ViewPatch } from '../../toolkit/view/viewRecord'
import { SelectionOutlineColor } from '../supportingViews/outlines'
import { flexibleControlPointsAfterVirtualDrag, shouldResetFlexibleControlPoints } from './flexiblePoints'
import { type ControlPointDrag, draggedEndOf, type RelationshipEndNames, relationshipContextOf } from './rerouting'

/** Stands in for an object while a dragged end has found none. */
const placeholderDropEnd: RelationshipEndFigure = {
  endId: '$_placeholder_$',
  anchorPoint: zeroPoint,
  boundingPath: pathForRect(rectCenteredAt(zeroPoint, { width: 3, height: 3 })),
  isOutOfScope: false,
}

/** The relationship as it would be laid out after the drop. With a loose end it has the color of selections. */
export function relationshipFigureForDrag(
  layout: RunContext,
  sheetFigure: SheetFigure,
  figure: RelationshipFigure,
  drag: ControlPointDrag,
): RelationshipFigure {
  // Only a dragged end can be loose. A dragged bend without a possible drop leaves this null, and
  // the attributes stay unchanged.
  const looseEnd = drag.possibleDrop ? null : draggedEndOf(drag)
  const modelAttributes = looseEnd
    ? attributesWithLooseEnd(figure.modelAttributes, looseEnd)
    : attributesAfterDrop(figure, drag, sheetFigure)
  // The placeholder is not on the sheet, so its id is caught before the lookup and its anchor is
  // put at the pointer.
  const endFigureOf = (id: string) =>
    id === placeholderDropEnd.endId
      ? { ...placeholderDropEnd, anchorPoint: drag.currentPoint }
      : sheetFigure.relationshipEndFigureByRelationshipEndId.get(id)
  const source = endFigureOf(modelAttributes.sourceId)
  const target = endFigureOf(modelAttributes.targetId)
  // A route needs both ends. If one has no figure, the relationship is shown as it was.
  if (!source || !target) return figure

  const viewAttributes = looseEnd
    ? { ...figure.viewAttributes, connectionLineColor: SelectionOutlineColor }
    : figure.viewAttributes
  // The steps build on each other, so their order matters: the route comes from the changed
  // attributes, the title from the routed figure, and the connection views from the titled one. A
  // context made from an earlier figure would carry the old route or title along.
  const changed = { ...figure, modelAttributes, viewAttributes }
  const route = computeRelationshipRoute(relationshipContextOf(layout, changed, source, target))
  const routed = { ...changed, route, anchorPoint: relationshipAnchorPoint(route) }
  const titled = { ...routed, title: relationshipTitleLayout(relationshipContextOf(layout, routed, source, target)) }
  return { ...titled, connection: relationshipConnectionViews(relationshipContextOf(layout, titled, source, target)) }
}

function attributesAfterDrop(
  figure: RelationshipFigure,
  drag: ControlPointDrag,
  sheetFigure: SheetFigure,
): RelationshipModelAttributes {
  if (!drag.possibleDrop) return figure.modelAttributes
  const { sourceId, targetId } = drag.possibleDrop
  // Keys spread later win, so the parameters of the drop replace those of the model, while
  // attributes that the drop doesn't mention are kept.
  const attributes = { ...figure.modelAttributes, sourceId, targetId, ...routeParametersForDrop(drag.possibleDrop) }
  // Checked before the virtual drag, and clears the bends with null, whereas storing uses an empty
  // list.
  if (shouldResetFlexibleControlPoints(figure, drag, sheetFigure)) return { ...attributes, flexibleControlPoints: null }
  const flexibleControlPoints = flexibleControlPointsAfterVirtualDrag(figure, drag)
  return flexibleControlPoints ? { ...attributes, flexibleControlPoints } : attributes
}

/** Points that counted from the middle of the former end now count from where the line left it. */
function attributesWithLooseEnd(
  model: RelationshipModelAttributes,
  end: RelationshipEndNames,
): RelationshipModelAttributes {
  // Polar points are kept as they are. Others have the place where the line met the former end
  // subtracted: with a reference point of (40, 0), the point (50, 10) becomes (10, 10).
  const follow = (point: ControlPointSpec) =>
    isPolarControlPoint(point) ? point : pointRelativeToEnd(placeholderDropEnd, point, model[end.refPoint])
  const controlPoint = model[end.controlPoint]
  // The computed keys overwrite the id and the control point of the loose end only. Bends are
  // recounted when the source is loose; with a loose target the spread keeps them unchanged.
  return {
    ...model,
    [end.id]: placeholderDropEnd.endId,
    [end.controlPoint]: controlPoint && follow(controlPoint),
    ...(end.id === 'sourceId' && { flexibleControlPoints: model.flexibleControlPoints?.map(follow) ?? null }),
  }
}

/**
 * Without a reference point, the place where the way to the point crosses the outline of the end
 * is used, and failing that the zero point, which leaves the point unchanged.
 */
function pointRelativeToEnd(end: RelationshipEndFigure, point: Point, anchor: Point | null): Vector {
  return vectorFor(point, anchor ?? connectionPointOnBoundingPath(end, point) ?? zeroPoint)
}

/** Makes the drawn relationship look like the given figure of it. */
export function relationshipDragPreviewPatches({
  connection,
  title,
  viewAttributes,
  anchorPoint,
}: RelationshipFigure): readonly ViewPatch[] {
  const { connectionContentView, connectionLineView, connectionSourceArrowView, connectionTargetArrowView } = connection
  // A line without arrows has no arrow views, so those are dropped before patches are made.
  const lines = filterNonNullable([connectionLineView, connectionSourceArrowView, connectionTargetArrowView])
  // The title's position counts from the anchor point of the relationship: a title at (-20, -8)
  // with the anchor at (100, 50) goes to (80, 42).
  const { id: titleId, x, y } = translate(title.titleView, anchorPoint)
  return [
    { id: connectionContentView.id, type: 'group', clipPath: connectionContentView.clipPath },
    ...lines.map(({ id, type, path, fillColor, strokeColor }) => ({ id, type, path, fillColor, strokeColor })),
    ...(viewAttributes.prefersHiddenTitle ? [] : [{ id: titleId, type: 'group', x, y } as const]),
  ]
}

/** The bounds of what a dragged end would hold on to. */
export function reconnectTargetBounds(drag: ControlPointDrag, sheetFigure: SheetFigure): Rect | null {
  // Null when a bend is dragged, when the end is loose, or when the end it would take has no
  // figure. The outline counts from the anchor point of its object, so its bounds are moved there.
  const end = draggedEndOf(drag)
  const endFigure =
    end && drag.possibleDrop && sheetFigure.relationshipEndFigureByRelationshipEndId.get(drag.possibleDrop[end.id])
  const bounds = endFigure && controlBoundsOfPath(endFigure.boundingPath)
  return bounds ? translate(bounds, endFigure.anchorPoint) : null
}
