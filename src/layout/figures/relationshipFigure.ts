import type { Insets } from '../../basics/geometry/insets'
import type { Path } from '../../basics/geometry/path'
import type { Point } from '../../basics/geometry/point'
import type { Rect } from '../../basics/geometry/rect'
import type { Size } from '../../basics/geometry/size'
import type { Vector } from '../../basics/geometry/vector'
import type { Rgba } from '../../toolkit/color/rgba'
import type { LineDrawing, ShapeView, TextView } from '../../toolkit/view/viewRecord'
import type { StyleCascade } from '../style/styleCascade'
import type { TitleStyleKey } from './boundaryFigure'
import type { ControlPointSpec, RelationshipRoute } from './relationshipRoute'
import type { TitleViewAttributes } from './titleText'
import type { StoredTitleSpan } from './topicFigure'
import type { PlacedGroupView } from './topicNode'

/** A topic, boundary or zone as the end of a relationship. */
export interface RelationshipEndFigure {
  readonly endId: string
  /** Where lines aim, in sheet coordinates. */
  readonly anchorPoint: Point
  /** The outline at which lines stop, relative to `anchorPoint`. */
  readonly boundingPath: Path
  readonly isOutOfScope: boolean
}

export type RelationshipStyleKey =
  'shapeClass' | 'lineWidth' | 'linePattern' | 'lineColor' | 'arrowBeginClass' | 'arrowEndClass' | TitleStyleKey

export type RelationshipModelAttributes = Readonly<Record<RelationshipStyleKey, string | null>> & {
  readonly sourceId: string
  readonly targetId: string
  readonly title: string | null
  readonly attributedTitle: readonly StoredTitleSpan[]
  /** Control points of the source and the target end, each from its own end's anchor point. */
  readonly controlPoint1: ControlPointSpec | null
  readonly controlPoint2: ControlPointSpec | null
  /** Every one of them from the source end's anchor point. */
  readonly flexibleControlPoints: readonly ControlPointSpec[] | null
  /** Where the line meets the ends, each from its own end's anchor point. */
  readonly sourceRefPoint: Vector | null
  readonly targetRefPoint: Vector | null
  readonly primaryClass: 'relationship'
  readonly classes: readonly string[]
}

export type RelationshipStyleCascade = StyleCascade<RelationshipStyleKey>

export type RelationshipComputedStyle = Readonly<Record<RelationshipStyleKey, string>>

export interface RelationshipViewAttributes extends TitleViewAttributes {
  readonly isOutOfScope: boolean
  readonly connectionShapeClass: string
  readonly availableConnectionShapeClasses: readonly string[]
  readonly connectionLineWidth: number
  readonly connectionLineColor: Rgba
  readonly connectionLinePattern: string
  readonly connectionLineHandDrawnConfig: Readonly<Record<string, unknown>>
  readonly availableConnectionLinePatterns: readonly string[]
  readonly sourceArrowShapeClass: string
  readonly availableSourceArrowShapeClasses: readonly string[]
  readonly targetArrowShapeClass: string
  readonly availableTargetArrowShapeClasses: readonly string[]
  /** What an untitled relationship shows while its title is edited. */
  readonly fallbackTitleText: string
  readonly prefersHiddenHandleLines: boolean
  readonly prefersHiddenTitle: boolean
  /** By how much the arrows shorten the line at its two ends. */
  readonly sourceArrowSpacing: number
  readonly targetArrowSpacing: number
  readonly usesFlexibleControlPoints: boolean
  /** What dragging a handle between two flexible points moves: a new point, or the segment that it sits on. */
  readonly controlPointBehavior: 'point' | 'line'
}

export interface RelationshipTitle {
  readonly titleTextView: TextView
  readonly measuredTitleTextView: TextView & Size
  readonly titlePaddings: Insets
  readonly titleView: PlacedGroupView
}

export interface RelationshipConnection {
  readonly connectionLine: LineDrawing | null
  readonly connectionSourceArrow: LineDrawing | null
  readonly connectionTargetArrow: LineDrawing | null
  readonly connectionLineView: ShapeView | null
  readonly connectionSourceArrowView: ShapeView | null
  readonly connectionTargetArrowView: ShapeView | null
  /** Holds the line and the arrows in sheet coordinates. */
  readonly connectionContentView: PlacedGroupView
  readonly connectionView: PlacedGroupView
}

/** A relationship on the sheet. The route is in sheet coordinates, all else relative to `anchorPoint`. */
export interface RelationshipFigure {
  readonly relationshipId: string
  readonly modelAttributes: RelationshipModelAttributes
  readonly styleCascade: RelationshipStyleCascade
  readonly computedStyle: RelationshipComputedStyle
  readonly viewAttributes: RelationshipViewAttributes
  readonly route: RelationshipRoute
  readonly anchorPoint: Point
  readonly title: RelationshipTitle
  readonly connection: RelationshipConnection
  readonly bounds: Rect
}
