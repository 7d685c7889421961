import type { Insets } from '../../basics/geometry/insets'
import type { Path } from '../../basics/geometry/path'
import type { Point } from '../../basics/geometry/point'
import type { Rect } from '../../basics/geometry/rect'
import type { Rgba } from '../../toolkit/color/rgba'
import type { LineDrawing, ShapeView } from '../../toolkit/view/viewRecord'
import type { LinearGrowthDirection } from '../../toolkit/vocabulary/growthDirection'
import type { StyleCascade } from '../style/styleCascade'
import type { PlacedGroupView } from './topicNode'

export type SummaryStyleKey = 'shapeClass' | 'lineWidth' | 'linePattern' | 'lineColor'

export type SummaryModelAttributes = Readonly<Record<SummaryStyleKey, string | null>> & {
  readonly parentTopicId: string
  readonly summaryTopicId: string
  readonly rangeStart: number
  readonly rangeEnd: number
  readonly primaryClass: 'summary'
  readonly classes: readonly string[]
}

export type SummaryStyleCascade = StyleCascade<SummaryStyleKey>

export type SummaryComputedStyle = Readonly<Record<SummaryStyleKey, string>>

export interface SummaryViewAttributes {
  readonly isOutOfScope: boolean
  readonly bodyShapeClass: string
  readonly availableBodyShapeClasses: readonly string[]
  readonly bodyLineWidth: number
  readonly bodyLineColor: Rgba
  readonly bodyLinePattern: string
  readonly bodyLineHandDrawnConfig: Readonly<Record<string, unknown>>
  readonly availableBodyLinePatterns: readonly string[]
  readonly coveredChildrenTopics: readonly string[]
  readonly visibleChildrenTopics: readonly string[]
}

export interface SummaryContent {
  /** The side of the covered topics on which the summary stands. */
  readonly contentGrowthDirection: LinearGrowthDirection
  readonly rangeGrowthDirection: LinearGrowthDirection
  readonly offsetForCoveredChildTopicById: ReadonlyMap<string, Point>
  readonly outerPaddingsForCoveredChildTopicById: ReadonlyMap<string, Insets>
  readonly boundsForCoveredChildTopicById: ReadonlyMap<string, Rect>
  readonly boundsOfCoveredChildrenTopics: Rect
  /** What the brace spans: the covered branches with the boundaries around them. */
  readonly contentBounds: Rect
}

/** What a summary shape draws, relative to the anchor point of the parent topic. */
export interface SummaryBodyShape {
  readonly bounds: Rect
  /** Where the summary topic attaches. */
  readonly topicRefPoint: Point
  readonly path: Path
  readonly fillPath?: Path
}

export interface SummaryBody {
  readonly bodyShape: SummaryBodyShape
  readonly bodyLine: LineDrawing | null
  readonly bodyLineView: ShapeView | null
  readonly bodyView: PlacedGroupView
}

export interface SummaryLayout {
  readonly content: SummaryContent
  readonly body: SummaryBody
  /** The anchor point of the summary topic, relative to that of the parent topic. */
  readonly summaryTopicOffset: Point
  readonly bounds: Rect
}

/** A summary on the sheet. All rects are relative to `anchorPoint`, the anchor point of the parent topic. */
export interface SummaryFigure extends SummaryLayout {
  readonly summaryTopicId: string
  readonly modelAttributes: SummaryModelAttributes
  readonly styleCascade: SummaryStyleCascade
  readonly computedStyle: SummaryComputedStyle
  readonly viewAttributes: SummaryViewAttributes
  readonly anchorPoint: Point
}

export type SummaryLayoutKind = 'estimatedSummaryLayout' | 'coordinatedSummaryLayout' | 'validatedSummaryLayout'

/** A summary during a run: its members answer the newest record that the run has made. */
export interface LazySummaryFigure extends SummaryFigure {
  /** Whether the summary has its styles; hidden ones never get there. */
  readonly isValidForLayout: boolean
  /** The layout in force. Whoever makes the next one moves it on. */
  keyOfLayout: SummaryLayoutKind
}
