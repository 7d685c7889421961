import type { Insets } from '../../basics/geometry/insets'
import type { Path } from '../../basics/geometry/path'
import type { Point } from '../../basics/geometry/point'
import type { Rect } from '../../basics/geometry/rect'
import type { Size } from '../../basics/geometry/size'
import type { Rgba } from '../../toolkit/color/rgba'
import type { LineDrawing, TextView, ViewRecord } from '../../toolkit/view/viewRecord'
import type { LinearGrowthDirection } from '../../toolkit/vocabulary/growthDirection'
import type { StyleCascade } from '../style/styleCascade'
import type { RangeAllocation } from './branch'
import type { TitleViewAttributes } from './titleText'
import type { StoredTitleSpan } from './topicFigure'
import type { PlacedGroupView } from './topicNode'

export type TitleStyleKey =
  | 'fontFamily'
  | 'fontSize'
  | 'fontWeight'
  | 'fontStyle'
  | 'textTransform'
  | 'textDecoration'
  | 'textAlign'
  | 'textColor'
  | 'textBackgroundColor'

export type BoundaryStyleKey =
  'shapeClass' | 'fillColor' | 'fillOpacity' | 'lineWidth' | 'linePattern' | 'fillPattern' | 'lineColor' | TitleStyleKey

export type BoundaryModelAttributes = Readonly<Record<BoundaryStyleKey, string | null>> & {
  readonly parentTopicId: string
  /** "children" covers a run of the parent's children, "parent" the whole branch. */
  readonly rangeType: 'children' | 'parent'
  readonly rangeStart: number
  readonly rangeEnd: number
  readonly title: string
  readonly attributedTitle: readonly StoredTitleSpan[]
  readonly primaryClass: 'boundary'
  readonly classes: readonly string[]
}

export type BoundaryStyleCascade = StyleCascade<BoundaryStyleKey>

export type BoundaryComputedStyle = Readonly<Record<BoundaryStyleKey | 'blendedLineColor', string>>

export interface BoundaryViewAttributes extends TitleViewAttributes {
  readonly isOutOfScope: boolean
  readonly bodyShapeClass: string
  readonly availableBodyShapeClasses: readonly string[]
  readonly preferredBodyBackgroundFillColor: Rgba
  readonly maximumBodyBackgroundOpacity: number
  readonly bodyBackgroundFillColor: Rgba
  readonly bodyBackgroundFillPattern: string
  readonly availableBodyBackgroundFillPatterns: readonly string[]
  readonly bodyBorderLineWidth: number
  readonly bodyBorderLineColor: Rgba
  readonly bodyBorderLinePattern: string
  readonly bodyBorderHandDrawnConfig: Readonly<Record<string, unknown>>
  readonly availableBodyBorderLinePatterns: readonly string[]
  readonly titleTextBackgroundFillPattern: string
  readonly titleTextEditable: boolean
  readonly prefersHiddenTitle: boolean
  readonly coveredChildrenTopics: readonly string[]
  readonly visibleChildrenTopics: readonly string[]
  /** The boundaries inside this one, which its frame encloses. */
  readonly innerBoundaryAllocations: readonly RangeAllocation[]
  readonly disablesResizing: boolean
}

export interface BoundaryContent {
  /** False before the covered topics are laid out for the first time. */
  readonly isContentValid: boolean
  readonly contentGrowthDirection: LinearGrowthDirection
  readonly rangeGrowthDirection: LinearGrowthDirection
  readonly offsetForCoveredChildTopicById: ReadonlyMap<string, Point>
  readonly boundsForCoveredChildTopicById: ReadonlyMap<string, Rect>
  readonly boundsOfCoveredChildrenTopics: Rect
  /** What the body must enclose: the covered branches with the boundaries inside this one. */
  readonly contentBounds: Rect
}

/** What a boundary shape draws; the paths are in the body's own coordinates, from its top-left corner. */
export interface BoundaryBodyShape {
  /** Room between the content bounds and the frame of the body. */
  readonly paddings: Insets
  readonly path: Path
  /** What is stroked, when it differs from the outline. */
  readonly borderPath?: Path
}

export interface BoundaryBody {
  readonly bodyShape: BoundaryBodyShape
  readonly bodyBackground: LineDrawing | null
  readonly bodyBackgroundView: ViewRecord | null
  readonly bodyBorder: LineDrawing | null
  readonly bodyBorderView: ViewRecord | null
  readonly bodyView: PlacedGroupView
}

export interface BoundaryTitle {
  readonly titleMaxWidth: number
  readonly titleTextView: TextView
  readonly titleBottomLeft: Point
  readonly measuredTitleTextView: TextView & Size
  readonly titlePaddings: Insets
  readonly titleBackground: LineDrawing | null
  readonly titleBackgroundView: ViewRecord | null
  readonly titleView: PlacedGroupView
}

export interface BoundaryLayout {
  readonly content: BoundaryContent
  readonly body: BoundaryBody
  readonly title: BoundaryTitle
  readonly bounds: Rect
  /** The room that the boundary takes around all that it covers. */
  readonly outerPaddingsForChildrenTopics: Insets
  /** The room that the boundary asks around each child: its own sides, and the ends of its range. */
  readonly outerPaddingsForChildTopicById: ReadonlyMap<string, Insets>
}

/** A boundary on the sheet. All rects are relative to `anchorPoint`, the anchor point of the parent topic. */
export interface BoundaryFigure extends BoundaryLayout {
  readonly boundaryId: string
  readonly modelAttributes: BoundaryModelAttributes
  readonly styleCascade: BoundaryStyleCascade
  readonly computedStyle: BoundaryComputedStyle
  readonly viewAttributes: BoundaryViewAttributes
  readonly anchorPoint: Point
}

export type BoundaryLayoutKind =
  'initializedBoundaryLayout' | 'estimatedBoundaryLayout' | 'coordinatedBoundaryLayout' | 'validatedBoundaryLayout'

/** A boundary during a run: its members answer the newest record that the run has made. */
export interface LazyBoundaryFigure extends BoundaryFigure {
  /** Whether the boundary has its styles; hidden ones never get there. */
  readonly isValidForLayout: boolean
  /** The layout in force. Whoever makes the next one moves it on. */
  keyOfLayout: BoundaryLayoutKind
}
