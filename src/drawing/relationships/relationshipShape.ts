/*
 * Turns a function that computes a route into a layout extension that answers for a single shape
 * class. The hooks for flexible points, handle behavior, routing and rerouting compare the
 * figure's own shape class and hand over to `next()` when it differs, so the extensions of several
 * shapes can be merged into one chain. Routing and rerouting both get their input from
 * `routeInputOf`, which flattens the layout context into the end figures, stored points and arrow
 * spacings. The two exported helpers below work on bare points and know nothing of shape classes.
 */
import type { Path } from '../../basics/geometry/path'
import type { Point } from '../../basics/geometry/point'
import type { LayoutExtensions } from '../../layout/extensions/layoutExtensions'
import type { RelationshipContext } from '../../layout/figures/elementContexts'
import type { RelationshipFigure, RelationshipViewAttributes } from '../../layout/figures/relationshipFigure'
import type { RelationshipRoute } from '../../layout/figures/relationshipRoute'
import { pointTowards } from '../../layout/relationship/relationshipRoute'
import type { RelationshipShapeClass } from '../../toolkit/vocabulary/shapeIds'
import { type Availability, offering } from '../offeredChoices'
import { withDrawnPoints } from './firstDrag'
import type { RelationshipRouteInput } from './relationshipEnds'

export interface RelationshipShapeOptions {
  /** Whether the line runs through any number of points that the user adds, rather than two control points. */
  readonly usesFlexibleControlPoints?: boolean
  readonly controlPointBehavior?: RelationshipViewAttributes['controlPointBehavior']
  readonly isAvailableForRelationshipConnection?: Availability<RelationshipFigure>
}

/** Leads the lines of all relationships of the shape class. */
export function defineRelationshipConnectionShape(
  shapeClass: RelationshipShapeClass,
  route: (input: RelationshipRouteInput) => RelationshipRoute,
  options: RelationshipShapeOptions = {},
): LayoutExtensions {
  // A shape that leaves these out still answers with the defaults; it does not fall through to
  // `next()`.
  const { usesFlexibleControlPoints = false, controlPointBehavior = 'point' } = options
  // Asks for no more than `viewAttributes`, because the attribute hooks pass their context itself
  // while the routing hooks pass its `relationshipFigure`.
  const isShapeOf = ({ viewAttributes }: Pick<RelationshipFigure, 'viewAttributes'>) =>
    viewAttributes.connectionShapeClass === shapeClass

  return {
    registeredRelationshipConnectionShapeClasses: [shapeClass],
    relationshipExtensions: {
      viewAttributes: {
        availableConnectionShapeClasses: (
          { relationshipFigure: { modelAttributes, styleCascade }, viewAttributes },
          next,
        ) =>
          offering(
            next(),
            each => each === shapeClass,
            styleCascade.shapeClass,
            options.isAvailableForRelationshipConnection,
            { modelAttributes, styleCascade, viewAttributes },
          ),
        usesFlexibleControlPoints: (context, next) => (isShapeOf(context) ? usesFlexibleControlPoints : next()),
        controlPointBehavior: (context, next) => (isShapeOf(context) ? controlPointBehavior : next()),
      },
      route: (context, next) => (isShapeOf(context.relationshipFigure) ? route(routeInputOf(context)) : next()),
      // Unlike in `route`, `next()` runs for the own shape too: its result is what
      // `withDrawnPoints` starts from.
      rerouting: (context, next) =>
        isShapeOf(context.relationshipFigure) ? withDrawnPoints(next(), context, routeInputOf(context)) : next(),
    },
  }
}

function routeInputOf({
  relationshipFigure: { modelAttributes, viewAttributes },
  sheetFigure,
  sourceEndFigure,
  targetEndFigure,
}: RelationshipContext): RelationshipRouteInput {
  return {
    sourceEndFigure: sourceEndFigure(),
    targetEndFigure: targetEndFigure(),
    // Stays a function so that the map is searched only when a route asks for the central topic.
    centralTopicEndFigure: () =>
      sheetFigure.relationshipEndFigureByRelationshipEndId.get(sheetFigure.modelAttributes.centralTopicId ?? ''),
    sourceRefPoint: modelAttributes.sourceRefPoint,
    targetRefPoint: modelAttributes.targetRefPoint,
    controlPoint1: modelAttributes.controlPoint1,
    controlPoint2: modelAttributes.controlPoint2,
    flexibleControlPoints: modelAttributes.flexibleControlPoints,
    sourceArrowSpacing: viewAttributes.sourceArrowSpacing,
    targetArrowSpacing: viewAttributes.targetArrowSpacing,
  }
}

/**
 * The points of a line from outline to outline, the first and the last one moved along it to make room for the arrows,
 * at most as far as the next point.
 */
export function withRoomForArrows(
  sourcePoint: Point,
  innerPoints: readonly Point[],
  targetPoint: Point,
  { sourceArrowSpacing, targetArrowSpacing }: Pick<RelationshipRouteInput, `${'source' | 'target'}ArrowSpacing`>,
): readonly Point[] {
  // Both ends are measured from the unmoved points. Without inner points they look towards each
  // other. With spacings 4 and 12, a level first stretch from x 50 begins at 54, and a level last
  // one to x 450 stops at 438.
  return [
    pointTowards(sourcePoint, innerPoints[0] ?? targetPoint, sourceArrowSpacing),
    ...innerPoints,
    pointTowards(targetPoint, innerPoints.at(-1) ?? sourcePoint, targetArrowSpacing),
  ]
}

export function polylineThrough(points: readonly Point[]): Path {
  // No points give an empty path, and a single one gives a lone `moveTo`.
  return points.map((point, index) => (index === 0 ? { moveTo: point } : { lineTo: point }))
}
