import type { Insets } from '../../basics/geometry/insets'
import type { Path } from '../../basics/geometry/path'
import type { Point } from '../../basics/geometry/point'
import type { Rect } from '../../basics/geometry/rect'
import type { Size } from '../../basics/geometry/size'
import type { GroupView, ImageView, LineDrawing, TextView, ViewRecord } from '../../toolkit/view/viewRecord'
import type { LinearGrowthDirection } from '../../toolkit/vocabulary/growthDirection'

/** A group that has been laid out: its place and size are known. */
export type PlacedGroupView = GroupView & Rect

/** A view of any type whose size is known. */
export type SizedView = ViewRecord & Size

/** How wide the content of a node may grow, and who decided it. */
export interface NodeWidthPlan {
  /** The width that all nodes of the topic's depth level share. */
  readonly nodeJustifiedWidth: number | null
  readonly nodePreferredWidth: number | null
  readonly nodePreferredWidthSource: 'layout' | 'custom'
  /** Whether the user gave the topic a width of its own, whichever width was taken. */
  readonly isNodePreferredWidthHardLimit: boolean
  /** The preferred width of the node's content, without the room that the shape takes. */
  readonly nodeContentPreferredWidth: number | null
}

export interface NodePrefixContent {
  readonly prefixGroupView: SizedView | null
  readonly numberingView: TextView | null
  readonly measuredNumberingView: (TextView & Size) | null
  readonly taskButtonView: SizedView | null
  readonly taskButtonViewTouchHitRegionExpansion: Insets | null
  readonly taskPriorityView: SizedView | null
  readonly markerGroupView: SizedView | null
  readonly markerViews: ReadonlyMap<string, SizedView>
}

export interface NodeCentralContent {
  readonly centralGroupView: SizedView | null
  readonly imageView: ImageView | null
  readonly measuredImageView: (ImageView & Size) | null
  readonly imageNaturalSize: Size | null
  readonly imageFallbackPlaceholderView: SizedView | null
  readonly imageBorderView: SizedView | null
  readonly imageGroupView: SizedView | null
  readonly webVideoPlayButtonView: SizedView | null
  readonly linkPreviewView: SizedView | null
  readonly mapLinkPreviewOpenButtonView: SizedView | null
  readonly embedView: SizedView | null
  readonly embedExportView: SizedView | null
  readonly titleTextView: TextView | null
  readonly measuredTitleTextView: (TextView & Size) | null
  readonly titleTextViewMaxWidth: number | null
  readonly isTitleTextFolded: boolean
  readonly isTitleTextFoldable: boolean
  readonly isTitleTextViewExcluded: boolean
  readonly shouldHideTextView: boolean
  /** The middle of the title, relative to the middle of the central group. */
  readonly sidesGroupLayoutTopInsert: number
}

export interface NodeSuffixContent {
  readonly suffixGroupView: SizedView | null
  readonly infoButtonView: SizedView | null
  readonly infoButtonViewTouchHitRegionExpansion: Insets | null
}

export interface NodeSubContent {
  readonly subGroupView: SizedView | null
  readonly notesView: SizedView | null
  readonly taskView: SizedView | null
}

/** A topic's own drawing without its outline. */
export interface TopicNodeContent
  extends NodeWidthPlan,
    NodePrefixContent,
    NodeCentralContent,
    NodeSuffixContent,
    NodeSubContent {
  readonly mainGroupView: SizedView | null
  readonly nodeContentView: SizedView
  readonly nodeContentMinimumWidth: number
}

/** The labels below a topic, or inside its node. */
export interface TopicLabelGroup {
  /** The labels that have room, in their order. */
  readonly visibleLabels: readonly string[]
  readonly labelViews: ReadonlyMap<string, SizedView>
  /** Stands for the labels that have no room. */
  readonly ellipsisView: SizedView | null
  readonly bounds: Rect
}

/** A topic's content in its shape. All coordinates are relative to the topic's anchor point unless said otherwise. */
export interface TopicNode {
  readonly nodeView: PlacedGroupView
  /** The background, when it is drawn apart, before the node; null when it is part of `nodeView`. */
  readonly nodeBackgroundView: ViewRecord | null
  readonly nodeShape: NodeShapeDescription
  readonly nodeMinimumWidth: number
  /** The point from which branch lines and relationships aim. */
  readonly nodeConnectiveAnchorPoint: Point
  /** The outline on which lines attach, relative to `nodeConnectiveAnchorPoint`. */
  readonly nodeConnectiveBoundingPath: Path
  /** How far lines stay away from the outline, per side. */
  readonly nodeConnectiveBoundingPathExpansion: Insets
  /** Where lines in a direction attach, whatever the outline, relative to `nodeConnectiveAnchorPoint`. */
  readonly nodePreferredConnectionPoints?: PreferredConnectionPoints
  readonly nodeHitTestRegion: Rect
  readonly nodeOutlineBounds: Rect
  readonly labelGroup: TopicLabelGroup | null
  /** What is drawn after the node: the visible labels, then their ellipsis. */
  readonly nodeOuterViews: readonly ViewRecord[]
  /** The node together with its labels. */
  readonly nodeOuterBounds: Rect
}

export type PreferredConnectionPoints = Readonly<Partial<Record<LinearGrowthDirection, Point>>>

/** A line or area that a shape draws above the content of its node. */
export type DecorativeShape = LineDrawing & {
  readonly colorSource: 'fillColor' | 'borderLineColor' | 'connectionLineColor'
}

/** The outline of a node. All coordinates are local to the node: the origin is its top-left corner. */
export interface NodeShapeDescription {
  /** Room between the frame of the node and its content. */
  readonly paddings: Insets
  readonly path: Path
  /** What is stroked as the border, when it differs from the outline. */
  readonly borderPath?: Path
  readonly decorativeShapes?: readonly DecorativeShape[]
  /** Where branch lines attach, when it differs from the outline. */
  readonly connectiveBoundingPath?: Path
  /** The point that lands on the topic's anchor point; the centre of the content by default. */
  readonly preferredAnchorPoint?: Point
  /** The point from which branch lines aim; the centre of the content by default. */
  readonly preferredConnectiveAnchorPoint?: Point
  readonly preferredConnectionPoints?: PreferredConnectionPoints
  /** How far lines stay away from the outline; half the border's width by default. */
  readonly boundingPathExpansion?: Insets
}

/** What the width of a node depends on besides its content; shapes read it to draw their outline. */
export interface NodeShapeStyle {
  readonly nodeMinWidth?: number
  readonly nodeMinHeight?: number
  readonly nodeFillPattern: string
  readonly nodeBorderLinePattern: string
  /** From 0 to 1. */
  readonly borderOpacity: number
}

/** The widths of a topic's node that are known from the coordinate pass on; in the estimate pass, an empty record. */
export interface TopicNodeJustification {
  /** The width that all nodes of the topic's depth level share; null when the topic keeps its own. */
  readonly justifiedNodeWidth?: number | null
  readonly estimatedNodeWidth?: number | null
}
