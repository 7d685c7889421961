import type { Path } from '../../basics/geometry/path'
import type { Point } from '../../basics/geometry/point'
import type { Vector } from '../../basics/geometry/vector'

/** A control point measured against the line between the two ends: an angle in radians, a share of its length. */
export interface PolarControlPoint {
  readonly angle: number
  readonly amount: number
}

/** A stored control point: a vector from the anchor point of its end, or the polar form. */
export type ControlPointSpec = Vector | PolarControlPoint

export function isPolarControlPoint(spec: ControlPointSpec): spec is PolarControlPoint {
  return 'angle' in spec
}

/** Which handle of a relationship is dragged. */
export type RelationshipControlPointKind =
  | 'control-point-1'
  | 'control-point-2'
  | 'flexible-control-point'
  | 'virtual-control-point'
  | 'source-point'
  | 'target-point'

/** A handle between two flexible points; dragging it adds a flexible point or moves the segment that it sits on. */
export interface VirtualControlPoint extends Point {
  readonly constrainedMovingDirection?: 'horizontal' | 'vertical'
}

/** The line of a relationship and its handles, in sheet coordinates. */
export interface RelationshipRoute {
  /** Where the line meets the outlines of the two ends. */
  readonly sourcePoint: Point
  readonly targetPoint: Point
  readonly controlPoint1?: Point | null
  readonly controlPoint2?: Point | null
  readonly flexibleControlPoints?: readonly Point[]
  readonly virtualControlPoints?: readonly VirtualControlPoint[]
  /** Starts and ends at the connection points, less the room that the arrows take. */
  readonly path: Path
  /** Where the title is centred; the middle of the path by default. */
  readonly preferredAnchorPoint?: Point
}

/** The points of a relationship while one of them is dragged, in sheet coordinates. */
export interface RelationshipReroutingParameters {
  readonly sourceRefPoint: Point | null
  readonly targetRefPoint: Point | null
  readonly controlPoint1: Point | null
  readonly controlPoint2: Point | null
  readonly flexibleControlPoints: readonly Point[] | null
  readonly virtualControlPoints: readonly Point[] | null
  readonly updatingPointType: RelationshipControlPointKind
}

/** The points to store for a relationship, each relative to the anchor point of its end. */
export interface RelationshipRerouting {
  readonly sourceRefPoint: Vector | null
  readonly targetRefPoint: Vector | null
  readonly controlPoint1: ControlPointSpec | null
  readonly controlPoint2: ControlPointSpec | null
  readonly flexibleControlPoints: readonly ControlPointSpec[] | null
  readonly virtualControlPoints: readonly Vector[] | null
}
