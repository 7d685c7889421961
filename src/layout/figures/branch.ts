import type { Insets } from '../../basics/geometry/insets'
import type { Path } from '../../basics/geometry/path'
import type { Point } from '../../basics/geometry/point'
import type { Rect } from '../../basics/geometry/rect'
import type { Transposer } from '../../basics/geometry/transposer'
import type { GroupView, ShapeView, ViewRecord } from '../../toolkit/view/viewRecord'
import type { GrowthDirection, LinearGrowthDirection } from '../../toolkit/vocabulary/growthDirection'
import type { TopicNode } from './topicNode'

/** Distances inside one branch, set by the topic that owns it, whatever its children are. */
export interface Spacings {
  /** From the far edge of the topic's node to the near edge of its children. */
  readonly majorSpacing: number
  /** Gap between consecutive child branches. */
  readonly minorSpacing: number
  /** Room for the arrow at the child's end of a branch line. */
  readonly arrowSpacing: number
}

/** Where the fold button sits; all coordinates are relative to the topic's anchor point. */
export interface FoldButtonMetrics {
  readonly orientation: LinearGrowthDirection
  /** The centre of the button. */
  readonly offset: Point
  /** Where the branch line leaves the node towards the button. */
  readonly connectionStartPoint: Point
  readonly bounds: Rect
}

/**
 * How a topic's children are placed around it. All coordinates are relative to the topic's anchor point.
 *
 * A structure that keeps further results in its branches declares them here as optional keys, by declaration
 * merging beside its own code:
 *
 *     declare module '../../layout/figures/branch' {
 *       interface Branch { readonly tableBounds?: Rect }
 *     }
 */
export interface Branch extends Spacings {
  /** For each laid-out child, in child order, the child's anchor point. */
  readonly offsetForChildTopicById: ReadonlyMap<string, Point>
  /** The anchor point of the callout topic; null without a visible callout. */
  readonly calloutOffset: Point | null
  readonly foldButtonMetrics: FoldButtonMetrics | null
  /** Room that the structure itself takes, beyond the node and the children. */
  readonly extendedBounds?: Rect
  /**
   * As a structure answers it, the outer bounds of the node alone; in the figure of the topic, the union of the node
   * with everything that is attached to the branch.
   */
  readonly bounds: Rect
  /** Of a map: how many of the visible children stand on the right side. */
  readonly countOfFirstHalf?: number
}

/** The directions in which a topic may let its children grow. */
export interface GrowthConstraints {
  readonly allowedGrowthDirections: readonly GrowthDirection[]
  readonly preferredGrowthDirections?: readonly GrowthDirection[]
}

/**
 * The directions in which a topic's branch grows, decided before the branches of its children are laid out.
 *
 * A structure that hands further facts down to its children declares them as optional keys, as for `Branch`.
 */
export interface LayoutFactors extends GrowthConstraints {
  /** Where the children lie from their parent; "radial" means on all sides. */
  readonly primaryGrowthDirection: GrowthDirection
  /** The direction in which each child grows away from its parent. */
  readonly passiveGrowthDirectionForChildTopicById: ReadonlyMap<string, LinearGrowthDirection>
  /** The direction along which boundaries and summaries over the child extend. */
  readonly rangeGrowthDirectionForChildTopicById: ReadonlyMap<string, LinearGrowthDirection>
  readonly constraintsForChildTopicById: ReadonlyMap<string, GrowthConstraints>
  /** The direction in which every child grows, for structures that don't tell them apart. */
  readonly passiveGrowthDirectionForEachChildTopic?: LinearGrowthDirection
  /** The direction in which the children follow one another, when the structure chooses it for each topic. */
  readonly secondaryGrowthDirection?: LinearGrowthDirection
  /** Of a map: how many of the visible children are expected on the right side. */
  readonly countOfFirstHalf?: number
  /** The structure class that is shown for the topic, when the structure resolves it together with the directions. */
  readonly effectiveStructureClass?: string
  /** The least size of the topic's node, shape included. */
  readonly nodeMinWidth?: number
  readonly nodeMinHeight?: number
}

/** How `stackChildBranches` places the children of one topic one after another. */
export interface StackingOptions {
  readonly primaryGrowthDirection: LinearGrowthDirection
  readonly secondaryGrowthDirection: LinearGrowthDirection
  readonly passiveGrowthDirectionForEachChildTopic: LinearGrowthDirection
  readonly majorSpacing: number
  readonly minorSpacing: number
  /** Extra distance that is added to the common indent; 0 by default. */
  readonly baseIndent?: number
  /** What lines up along the stack: the children's nodes (the default) or their whole branches. */
  readonly contentAlign?: 'nodeEdge' | 'branchEdge'
  /** Least distance between the anchors of the first and the last child; 0 by default. */
  readonly minimumBaselineLength?: number
  /** Whether a crowded branch may stand further away from its parent. */
  readonly enableOutwardOffset?: boolean
  readonly ignoresBaselineSnapping?: boolean
  readonly thresholdDistanceForBaselineSnapping?: number
  readonly thresholdDifferenceForEscapingBaselineSnapping?: number
  /** The point of a node, relative to its anchor point, by which it is placed; null means the anchor point itself. */
  readonly computeCustomAnchorPoint?: (node: TopicNode) => Point | null
  /** A child's own indent in the frame of the stack; null means the usual one. */
  readonly computeCustomIndent?: (
    childId: string,
    childNode: TopicNode,
    childBranch: Branch,
    stackFrame: Transposer,
  ) => number | null
}

/** The line from a topic to one of its children, in the topic's own coordinates. */
export interface BranchConnectionShape {
  readonly path: Path
  /** The outline to fill when the line tapers off towards the child. */
  readonly fillPath?: Path | null
}

/** The drawn lines from a topic to its children. */
export interface ConnectionGroup {
  readonly connectionShapeForChildTopicById: ReadonlyMap<string, BranchConnectionShape>
  /** Placed at the bounds of the branch; holds `connectionContentView`. */
  readonly connectionGroupView: GroupView
  /** Moved back, so that its subviews are in the topic's own coordinates. */
  readonly connectionContentView: GroupView
  readonly connectionViewsForChildTopicById: ReadonlyMap<string, readonly ViewRecord[]>
}

export interface FoldButtonGroup {
  readonly foldButtonView: GroupView
  readonly foldButtonHoverView: ShapeView
  readonly foldButtonHitArea: Rect
  readonly foldButtonConnectionStartPoint: Point
  readonly foldButtonConnectionEndPoint: Point
}

/** The button of a folded branch, which shows how many topics are hidden. */
export interface UnfoldButtonGroup {
  readonly unfoldButtonView: GroupView
  readonly unfoldButtonHoverView: ShapeView
  readonly unfoldButtonHitArea: Rect
  readonly unfoldButtonConnectionStartPoint: Point
  readonly unfoldButtonConnectionEndPoint: Point
}

/** The wedge from a callout topic to the topic that it belongs to, in the callout topic's coordinates. */
export interface CalloutConnectionGroup {
  readonly calloutConnectionShape: CalloutConnectionShape
  readonly calloutConnectionView: ShapeView & Rect
}

export interface CalloutConnectionShape {
  readonly path: Path
  readonly anchorPoint: Point
}

/** What a drop does: where the dragged topics are inserted, and what else changes with them. */
export interface TopicDrop {
  /** Unique among the targets of one topic. */
  readonly id: string
  readonly parentTopicId: string
  /** The index among the parent's visible children before which the topics are inserted. */
  readonly insertionIndex: number
  readonly attributeChanges?: Readonly<Record<string, unknown>>
}

export interface DropTarget {
  readonly drop: TopicDrop
  /** Where a drop selects this target, relative to the parent topic's anchor point. */
  readonly region: Rect
  readonly indicatorView?: ViewRecord | null
}

export type NavigationMove = 'nextSibling' | 'prevSibling' | 'parent' | 'firstChild' | 'secondChild' | 'lastChild'

/** Per direction key the moves to try, in order; the first that finds a topic is taken. */
export type NavigationRules = Readonly<Partial<Record<LinearGrowthDirection, readonly NavigationMove[]>>>

/** A run of visible children, both ends included, that a boundary or summary may not leave. */
export interface TopicRangeConstraint {
  readonly minIndex: number
  readonly maxIndex: number
}

/** A point, in sheet coordinates, with which dragged topics line up. */
export interface TopicSnapPoint extends Point {
  readonly targetTopicId: string
  readonly targetBounds: Rect
}

/** One boundary or summary that covers a child; `starts` and `ends` tell whether its range does so at that child. */
export interface RangeAllocation {
  readonly id: string
  readonly starts: boolean
  readonly ends: boolean
}

export type InsetsByTopicId = ReadonlyMap<string, Insets>
