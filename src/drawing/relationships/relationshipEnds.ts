import type { Path } from '../../basics/geometry/path'
import { intersectionsWithNormalsOfPathAndLine } from '../../basics/geometry/pathIntersections'
import { controlBoundsOfPath } from '../../basics/geometry/pathWalk'
import { nearestPointTo, type Point, translate, zeroPoint } from '../../basics/geometry/point'
import { bottomOf, leftOf, type Rect, rightOf, topOf } from '../../basics/geometry/rect'
import {
  addVector,
  dotProduct,
  invertVector,
  lengthOfVector,
  rotateVector,
  type Vector,
  vectorFor,
  vectorWithLength,
} from '../../basics/geometry/vector'
import { isNearlyEqual } from '../../basics/numbers'
import type { RelationshipEndFigure } from '../../layout/figures/relationshipFigure'
import { type ControlPointSpec, isPolarControlPoint } from '../../layout/figures/relationshipRoute'
import { connectionPointOnBoundingPath } from '../../layout/queries/figureBounds'
import {
  type FallbackControlPoints,
  fallbackRelationshipControlPoints,
} from '../../layout/relationship/fallbackControlPoints'

/** What a relationship's line depends on. Stored vectors are relative to the anchor points of the ends. */
export interface RelationshipRouteInput {
  readonly sourceEndFigure: RelationshipEndFigure
  readonly targetEndFigure: RelationshipEndFigure
  /** What a line without points of its own keeps clear of. */
  readonly centralTopicEndFigure?: () => RelationshipEndFigure | undefined
  readonly sourceRefPoint: Vector | null
  readonly targetRefPoint: Vector | null
  readonly controlPoint1: ControlPointSpec | null
  readonly controlPoint2: ControlPointSpec | null
  /** Every one of them from the source end's anchor point. */
  readonly flexibleControlPoints: readonly ControlPointSpec[] | null
  readonly sourceArrowSpacing: number
  readonly targetArrowSpacing: number
}

/** Where the line meets the outlines of its ends, and the control points between them, in sheet coordinates. */
export interface RelationshipEnds {
  readonly sourcePoint: Point
  readonly targetPoint: Point
  readonly controlPoint1: Point
  readonly controlPoint2: Point
}

/** The points that decide the course of a line, each null where the line itself has to find it. */
export type RelationshipPoints = Pick<
  RelationshipRouteInput,
  'sourceRefPoint' | 'targetRefPoint' | 'controlPoint1' | 'controlPoint2'
>

export function resolveRelationshipEnds(
  input: RelationshipRouteInput,
  { controlPoint1, controlPoint2, ...refPoints }: RelationshipPoints = fallbackPointsOf(input) ?? input,
): RelationshipEnds {
  const { sourceEndFigure, targetEndFigure, sourceArrowSpacing, targetArrowSpacing } = input
  const sourceRefPoint = refPoints.sourceRefPoint ?? refPointTowards(sourceEndFigure, controlPoint1)
  const targetRefPoint = refPoints.targetRefPoint ?? refPointTowards(targetEndFigure, controlPoint2)
  const { sourcePoint, targetPoint } = connectionPointsOf({ ...input, sourceRefPoint, targetRefPoint })
  return {
    sourcePoint,
    targetPoint,
    controlPoint1: resolveControlPointSpec(
      controlPoint1 ?? DEFAULT_CONTROL_POINT,
      sourceEndFigure.anchorPoint,
      sourcePoint,
      targetPoint,
      sourceArrowSpacing + 10,
    ),
    controlPoint2: resolveControlPointSpec(
      controlPoint2 ?? DEFAULT_CONTROL_POINT,
      targetEndFigure.anchorPoint,
      targetPoint,
      sourcePoint,
      targetArrowSpacing + 10,
    ),
  }
}

/** The way around for a line between near ends; null where a plain line will do, and for one with stored points. */
export function fallbackPointsOf(input: RelationshipRouteInput): FallbackControlPoints | null {
  const { sourceEndFigure, targetEndFigure } = input
  if (input.sourceRefPoint || input.targetRefPoint || input.controlPoint1 || input.controlPoint2) return null
  const sourceBounds = absoluteOutlineBounds(sourceEndFigure)
  const targetBounds = absoluteOutlineBounds(targetEndFigure)
  const centralBounds = () => {
    const central = input.centralTopicEndFigure?.()
    return central ? absoluteOutlineBounds(central) : null
  }
  const points =
    sourceBounds && targetBounds && fallbackRelationshipControlPoints(sourceBounds, targetBounds, centralBounds)
  if (!points) return null
  const { sourceRefPoint, targetRefPoint, controlPoint1, controlPoint2 } = points
  const sourceOffset = vectorFor(controlPoint1, sourceRefPoint)
  const targetOffset = vectorFor(controlPoint2, targetRefPoint)
  return {
    sourceRefPoint,
    targetRefPoint,
    controlPoint1: controlPointFromEndRefPoint(sourceEndFigure, sourceRefPoint, sourceOffset),
    controlPoint2: controlPointFromEndRefPoint(targetEndFigure, targetRefPoint, targetOffset),
  }
}

/** Bends a line to an S when it begins at both ends. */
export const DEFAULT_CONTROL_POINT = { angle: Math.PI / 6, amount: 0.33 }

/** At a right angle to the outline where a line meets it, on the side that a vector points to; null without outline. */
export function outlineNormalAt(
  { anchorPoint, boundingPath }: RelationshipEndFigure,
  connectionPoint: Point,
  side: Vector,
): Vector | null {
  const offset = vectorFor(connectionPoint, anchorPoint)
  const crossings = intersectionsWithNormalsOfPathAndLine(boundingPath, zeroPoint, offset)
  const nearest = nearestPointTo(
    offset,
    crossings.map(({ point, vector }) => ({ ...point, vector })),
  )
  if (!nearest) return null
  // Outlines may run either way round.
  return dotProduct(nearest.vector, side) < 0 ? invertVector(nearest.vector) : nearest.vector
}

function absoluteOutlineBounds({ anchorPoint, boundingPath }: RelationshipEndFigure): Rect | null {
  const bounds = controlBoundsOfPath(boundingPath)
  return bounds && translate(bounds, anchorPoint)
}

/** The control point at an offset from where the line meets the end's outline, from the end's anchor point. */
export function controlPointFromEndRefPoint(end: RelationshipEndFigure, refPoint: Vector, offset: Vector): Vector {
  const point = addVector(end.anchorPoint, refPoint)
  const connectionPoint = connectionPointOnBoundingPath(end, point) ?? point
  return addVector(vectorFor(connectionPoint, end.anchorPoint), offset)
}

/** A line whose end was never set leaves its end towards the control point. */
function refPointTowards(end: RelationshipEndFigure, controlPoint: ControlPointSpec | null): Vector | null {
  if (!controlPoint || isPolarControlPoint(controlPoint)) return null
  const point = addVector(end.anchorPoint, controlPoint)
  // The end may have grown around its control point.
  const connectionPoint = connectionPointOnBoundingPath(end, point) ?? pointWhereRayLeaves(end, point)
  return connectionPoint && vectorFor(connectionPoint, end.anchorPoint)
}

/** Where the line meets its ends: towards the stored points, or else towards the other end. */
export function connectionPointsOf({
  sourceEndFigure: source,
  targetEndFigure: target,
  sourceRefPoint,
  targetRefPoint,
}: Pick<RelationshipRouteInput, 'sourceEndFigure' | 'targetEndFigure' | 'sourceRefPoint' | 'targetRefPoint'>): Pick<
  RelationshipEnds,
  'sourcePoint' | 'targetPoint'
> {
  const pointTowards = (end: RelationshipEndFigure, refPoint: Vector | null, aim: Point) =>
    relationshipConnectionPoint(refPoint ? addVector(end.anchorPoint, refPoint) : aim, end)
  const sourcePoint = pointTowards(source, sourceRefPoint, target.anchorPoint)
  // What lies in a boundary looks at where the line leaves that, rather than at its middle.
  const targetPoint = pointTowards(
    target,
    targetRefPoint,
    isPointWithinEnd(target.anchorPoint, source) ? sourcePoint : source.anchorPoint,
  )
  return {
    sourcePoint: isPointWithinEnd(source.anchorPoint, target)
      ? pointTowards(source, sourceRefPoint, targetPoint)
      : sourcePoint,
    targetPoint,
  }
}

export function isPointWithinEnd(point: Point, end: RelationshipEndFigure): boolean {
  return connectionPointOnBoundingPath(end, point) === null
}

/** Where to go from the anchor point of an end that the line's aim lies in. */
const SIDEWAYS: readonly Vector[] = [
  { x: 0, y: 100 },
  { x: 0, y: -100 },
  { x: 100, y: 0 },
  { x: -100, y: 0 },
]

/** Where a line to the point leaves the end's outline. */
function relationshipConnectionPoint(point: Point, end: RelationshipEndFigure): Point {
  const crossing = connectionPointOnBoundingPath(end, point)
  if (crossing) return crossing
  for (const vector of SIDEWAYS) {
    const crossingBeside = connectionPointOnBoundingPath(end, addVector(end.anchorPoint, vector))
    if (crossingBeside) return crossingBeside
  }
  return pointWhereRayLeaves(end, point) ?? end.anchorPoint
}

/** Where the ray from the anchor point through the point leaves the end for good, however large that is. */
function pointWhereRayLeaves(end: RelationshipEndFigure, point: Point): Point | null {
  const way = vectorWithLength(vectorFor(point, end.anchorPoint), reachOf(end.boundingPath) + 1)
  return connectionPointOnBoundingPath(end, addVector(end.anchorPoint, way))
}

/** No point of the path is farther from the origin. */
function reachOf(path: Path): number {
  const bounds = controlBoundsOfPath(path)
  if (!bounds) return 0
  return (
    Math.max(Math.abs(leftOf(bounds)), Math.abs(rightOf(bounds))) +
    Math.max(Math.abs(topOf(bounds)), Math.abs(bottomOf(bounds)))
  )
}

/**
 * A stored control point in sheet coordinates. One at a vector from the anchor point stays at least the minimum distance
 * away from it; the polar form is measured on the way from the end's own connection point to the other one.
 */
function resolveControlPointSpec(
  spec: ControlPointSpec,
  anchorPoint: Point,
  ownPoint: Point,
  otherPoint: Point,
  minimumDistance: number,
): Point {
  if (isPolarControlPoint(spec)) {
    const { x, y } = vectorFor(otherPoint, ownPoint)
    return addVector(ownPoint, rotateVector({ x: x * spec.amount, y: y * spec.amount }, spec.angle))
  }
  if (isNearlyEqual(lengthOfVector(spec), 0)) return anchorPoint
  return addVector(
    anchorPoint,
    vectorWithLength(spec, length => Math.max(length, minimumDistance)),
  )
}

/** The stored flexible points in sheet coordinates. */
export function resolveFlexibleControlPoints(
  { flexibleControlPoints, sourceEndFigure }: RelationshipRouteInput,
  { sourcePoint, targetPoint }: RelationshipEnds,
): readonly Point[] {
  return (flexibleControlPoints ?? []).map(spec =>
    resolveControlPointSpec(spec, sourceEndFigure.anchorPoint, sourcePoint, targetPoint, 10),
  )
}
