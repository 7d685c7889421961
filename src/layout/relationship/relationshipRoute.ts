import { pointOnCubicAt } from '../../basics/geometry/curves'
import type { Path } from '../../basics/geometry/path'
import { walkPath } from '../../basics/geometry/pathWalk'
import { combinePoints, distanceBetween, type Point, zeroPoint } from '../../basics/geometry/point'
import { vectorFor } from '../../basics/geometry/vector'
import { interpolateAt, isNearlyEqual } from '../../basics/numbers'
import { runExtensionChain } from '../extensions/extensionChain'
import type { RelationshipContext, RelationshipReroutingContext } from '../figures/elementContexts'
import type { RelationshipEndFigure, RelationshipViewAttributes } from '../figures/relationshipFigure'
import type { RelationshipRerouting, RelationshipRoute } from '../figures/relationshipRoute'
import { connectionPointOnBoundingPath } from '../queries/figureBounds'

/** The line between the ends, as the relationship's shape leads it. */
export function computeRelationshipRoute(context: RelationshipContext): RelationshipRoute {
  const { relationshipFigure, sourceEndFigure, targetEndFigure, extensions } = context
  return runExtensionChain(
    context,
    () => defaultRelationshipRoute(sourceEndFigure(), targetEndFigure(), relationshipFigure.viewAttributes),
    extensions.relationshipExtensions?.route,
  )
}

/** For an unknown shape: straight from outline to outline, along the line between the anchor points. */
export function defaultRelationshipRoute(
  source: RelationshipEndFigure,
  target: RelationshipEndFigure,
  { sourceArrowSpacing, targetArrowSpacing }: Pick<RelationshipViewAttributes, `${'source' | 'target'}ArrowSpacing`>,
): RelationshipRoute {
  const sourcePoint = connectionPointOnBoundingPath(source, target.anchorPoint) ?? source.anchorPoint
  const targetPoint = connectionPointOnBoundingPath(target, source.anchorPoint) ?? target.anchorPoint
  return {
    sourcePoint,
    targetPoint,
    controlPoint1: null,
    controlPoint2: null,
    path: [
      { moveTo: pointTowards(sourcePoint, targetPoint, sourceArrowSpacing) },
      { lineTo: pointTowards(targetPoint, sourcePoint, targetArrowSpacing) },
    ],
  }
}

/** The point at that distance on the way; `to` itself where it is nearer. */
export function pointTowards(from: Point, to: Point, distance: number): Point {
  const wholeDistance = distanceBetween(from, to)
  if (isNearlyEqual(wholeDistance, 0)) return from
  return combinePoints(from, to, interpolateAt(Math.min(1, distance / wholeDistance)))
}

/** Where the title sits, in sheet coordinates. */
export function relationshipAnchorPoint({
  preferredAnchorPoint,
  path,
}: Pick<RelationshipRoute, 'preferredAnchorPoint' | 'path'>): Point {
  return preferredAnchorPoint ?? middlePointOfPath(path) ?? zeroPoint
}

/** The middle of the middle segment, the latter one of two; null for a path that draws nothing. */
export function middlePointOfPath(path: Path): Point | null {
  const middles = walkPath<Point>(path, {
    line: (start, end) => combinePoints(start, end, interpolateAt(0.5)),
    cubic: (start, end, cp1, cp2) => pointOnCubicAt(start, end, cp1, cp2, 0.5),
  })
  return middles[Math.floor(middles.length / 2)] ?? null
}

/** What to store for the points of a relationship while one of them is dragged. */
export function computeRelationshipRerouting(context: RelationshipReroutingContext): RelationshipRerouting {
  return runExtensionChain(
    context,
    () => defaultRelationshipRerouting(context),
    context.extensions.relationshipExtensions?.rerouting,
  )
}

export function defaultRelationshipRerouting({
  parameters,
  sourceEndFigure,
  targetEndFigure,
}: Pick<RelationshipReroutingContext, 'parameters' | 'sourceEndFigure' | 'targetEndFigure'>): RelationshipRerouting {
  const fromSource = (point: Point) => vectorFor(point, sourceEndFigure().anchorPoint)
  const fromTarget = (point: Point) => vectorFor(point, targetEndFigure().anchorPoint)
  const { sourceRefPoint, targetRefPoint, controlPoint1, controlPoint2 } = parameters
  return {
    sourceRefPoint: sourceRefPoint && fromSource(sourceRefPoint),
    targetRefPoint: targetRefPoint && fromTarget(targetRefPoint),
    controlPoint1: controlPoint1 && fromSource(controlPoint1),
    controlPoint2: controlPoint2 && fromTarget(controlPoint2),
    flexibleControlPoints: parameters.flexibleControlPoints?.map(fromSource) ?? null,
    virtualControlPoints: parameters.virtualControlPoints?.map(fromSource) ?? null,
  }
}
