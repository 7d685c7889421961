/*
 * Describes a zone from its stored values to its place on the sheet. Stored texts, which can be
 * null, and the style cascade share one set of keys; the computed style has a text for each of
 * them, and the view attributes hold typed colors, widths and flags for drawing. The node content
 * keeps the drawn parts, and the figure joins all these with the zone's bounds.
 */
import type { Path } from '../../basics/geometry/path'
import type { Point } from '../../basics/geometry/point'
import type { Rect } from '../../basics/geometry/rect'
import type { Size } from '../../basics/geometry/size'
import type { Rgba } from '../../toolkit/color/rgba'
import type { LineDrawing, TextView, ViewRecord } from '../../toolkit/view/viewRecord'
import type { StyleCascade } from '../style/styleCascade'
import type { TitleStyleKey } from './boundaryFigure'
import type { TitleViewAttributes } from './titleText'
import type { StoredTitleSpan } from './topicFigure'
import type { PlacedGroupView } from './topicNode'

/**
 * Both the stored and the computed record are built from this union, so a new key becomes required
 * in each of them.
 */
export type ZoneStyleKey =
  'borderLineColor' | 'borderLineWidth' | 'borderLinePattern' | 'fillColor' | 'fillPattern' | TitleStyleKey

export type ZoneModelAttributes = Readonly<Record<ZoneStyleKey, string | null>> & {
  readonly title: string | null
  readonly attributedTitle: readonly StoredTitleSpan[]
  readonly primaryClass: 'zone'
  readonly classes: readonly string[]
  /** The floating topics that the zone holds. */
  readonly associatedTopics: readonly string[]
  readonly position: Point | null
  readonly size: Size | null
  /**
   * Null when the document stores no choice, which differs from a stored false; `lockRatio` has no
   * such third state.
   */
  readonly folded: boolean | null
  readonly lockRatio: boolean
  readonly autoFitContent: boolean | null
}

export type ZoneStyleCascade = StyleCascade<ZoneStyleKey>

/**
 * `blendedLineColor` is not a style key, so the cascade has no entry for it and it must be
 * derived.
 */
export type ZoneComputedStyle = Readonly<Record<ZoneStyleKey | 'blendedLineColor', string>>

export interface ZoneViewAttributes extends TitleViewAttributes {
  readonly isOutOfScope: boolean
  readonly nodeBackgroundFillColor: Rgba
  readonly nodeBorderLineColor: Rgba
  readonly nodeBorderLineWidth: number
  readonly nodeFillPattern: string
  readonly availableNodeFillPatterns: readonly string[]
  readonly nodeBorderLinePattern: string
  readonly availableNodeBorderLinePatterns: readonly string[]
  readonly isZoneRatioLocked: boolean
  readonly isZoneAutoFitContent: boolean
  readonly prefersHiddenTitleBackground: boolean
  readonly titleBackgroundFillPattern: string
}

export interface ZoneBodyShape {
  readonly path: Path
}

export interface ZoneNodeContent {
  readonly nodeView: PlacedGroupView
  readonly bodyShape: ZoneBodyShape
  /**
   * Null when there is no background to draw, so check it before use; the border can be null
   * independently.
   */
  readonly bodyBackground: LineDrawing | null
  readonly bodyBorder: LineDrawing | null
  readonly bodyBackgroundView: ViewRecord | null
  readonly bodyBorderView: ViewRecord | null
  readonly bodyView: PlacedGroupView
  /** The rect of the body, border included, and that of its content, both in sheet coordinates. */
  readonly bodyMetrics: Rect
  readonly contentMetrics: Rect
  readonly measuredTitleTextView: TextView & Size
  readonly titleView: PlacedGroupView
  readonly foldButtonView: PlacedGroupView
}

/** A zone on the sheet. All rects are relative to `anchorPoint`, the top-left corner of its content. */
export interface ZoneFigure {
  readonly zoneId: string
  readonly modelAttributes: ZoneModelAttributes
  readonly styleCascade: ZoneStyleCascade
  readonly computedStyle: ZoneComputedStyle
  readonly viewAttributes: ZoneViewAttributes
  readonly nodeContent: ZoneNodeContent
  /**
   * Use this for the extent of a folded zone, since the two rects that follow are then empty.
   */
  readonly bounds: Rect
  /** Both are empty while the zone is folded. */
  readonly contentBounds: Rect
  readonly bodyBounds: Rect
  /**
   * Add it to go from the figure's rects to the sheet: with an anchor at (300, 200), bounds that
   * start at (-10, -30) start at (290, 170) on the sheet. The metrics in `nodeContent` are already
   * in sheet coordinates and must not be shifted again.
   */
  readonly anchorPoint: Point
}
