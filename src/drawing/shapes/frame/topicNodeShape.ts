import { concatInsets, type Insets, insetsOf } from '../../../basics/geometry/insets'
import type { Rect } from '../../../basics/geometry/rect'
import { expandSize, type Size } from '../../../basics/geometry/size'
import type { NodeShapeDescription, NodeShapeStyle } from '../../../layout/figures/topicNode'
import { nodePaddingsForMinimumSize } from '../../../layout/topic/node/nodePaddings'
import { LinePattern } from '../../../toolkit/vocabulary/patterns'
import type { TopicShapeClass } from '../../../toolkit/vocabulary/shapeIds'
import type { TopicClass } from '../../../toolkit/vocabulary/topicClass'
import type { ContentWidthRule } from './contentWidth'
import type { RecommendedStyles } from './recommendedStyles'

/** The shapes of topic nodes by the id that documents store. */
export type TopicNodeShapeTable = { readonly [ShapeClass in TopicShapeClass]?: TopicNodeShape }

/** How one shape surrounds the content of a node. `paddings` and `outline` are all that a plain one needs. */
export interface TopicNodeShape {
  /** The room between the frame of the node and its content. */
  readonly paddings: (setting: ShapeSetting) => Insets
  /** The lines, drawn in the frame that the paddings make. May answer larger paddings, for what reaches out of it. */
  readonly outline: (frame: ShapeFrame) => ShapeOutline
  /** By default, what the paddings leave of the node's width. */
  readonly contentWidth?: ContentWidthRule

  /** Grows around its content where a structure asks for a larger node. */
  readonly reachesMinimumSize?: true
  /** Whether callouts can have the shape too. */
  readonly suitsCallouts?: true
  /** Keeps its proportions: editing the title doesn't widen the node. */
  readonly isNodeShapeProportional?: true
  /** The content stands beside the outline, in front of the sheet. */
  readonly isNodeContentOutside?: true
  readonly hidesTopicImageView?: true
  /** As long as the user has chosen no color for the border. */
  readonly hasBorderInFillColor?: true
  /** Takes the place of the border patterns that the user can choose from. */
  readonly allowedLinePatterns?: readonly string[]
  /** What else changes when the user picks the shape. */
  readonly recommendedStyles?: RecommendedStyles
  /** Where structures attach the branch line when they can choose: the outline itself by default. */
  readonly preferredBranchConnectionTarget?: 'border-path'
  /** Branch lines start at the edge of the frame. */
  readonly extrudesConnectionLineStart?: true
  readonly handDrawn?: HandDrawnTraits
}

/** How the border differs from others when it is drawn by hand. */
export interface HandDrawnTraits {
  /**
   * The strokes that keep their loose start, as if the pen had been lifted there. They count the segments of the border
   * path that `outline` draws.
   */
  readonly openJoints?: readonly number[]
  /** The strokes flow into each other. */
  readonly hasSmoothJoints?: true
  /** The strokes are thin or close, and would blur when drawn twice. */
  readonly isDrawnOnce?: true
}

/** What a shape is drawn around, and with what border. */
export interface ShapeSetting extends NodeShapeStyle {
  readonly contentSize: Size
  /** The room around the content that the topic's class asks for. */
  readonly basePaddings: Insets
  /** Of the border; 0 without one. */
  readonly lineWidth: number
  readonly isBorderHandDrawn: boolean
  readonly primaryClass: TopicClass
  readonly hasCustomWidth: boolean
}

/**
 * The frame of a node, its top-left corner at the origin. A border is as wide as `lineWidth`, so that its middle runs
 * half that width inside the frame: along `left`, `top`, `right` and `bottom`.
 */
export interface ShapeFrame extends ShapeSetting, Size {
  readonly paddings: Insets
  readonly left: number
  readonly top: number
  readonly right: number
  readonly bottom: number
}

export type ShapeOutline = Omit<NodeShapeDescription, 'paddings'> & Partial<Pick<NodeShapeDescription, 'paddings'>>

export function describeTopicNodeShape(shape: TopicNodeShape, setting: ShapeSetting): NodeShapeDescription {
  const ownPaddings = shape.paddings(setting)
  const paddings = shape.reachesMinimumSize
    ? nodePaddingsForMinimumSize(ownPaddings, setting.contentSize, setting)
    : ownPaddings
  const { width, height } = expandSize(setting.contentSize, paddings)
  const half = setting.lineWidth / 2
  const frame = {
    ...setting,
    paddings,
    width,
    height,
    left: half,
    top: half,
    right: width - half,
    bottom: height - half,
  }
  const outline = shape.outline(frame)
  return { ...outline, paddings: outline.paddings ?? paddings }
}

/** The usual room: the border around the base paddings. */
export function borderAndBasePaddings({ basePaddings, lineWidth }: ShapeSetting): Insets {
  return concatInsets(basePaddings, insetsOf(lineWidth))
}

export function isBorderVisible({ nodeBorderLinePattern, borderOpacity, lineWidth }: ShapeSetting): boolean {
  return nodeBorderLinePattern !== LinePattern.None && lineWidth > 0 && borderOpacity > 0
}

/** The rect along whose sides the middle of the border runs. */
export function borderRectOf({ left, top, right, bottom }: ShapeFrame): Rect {
  return { x: left, y: top, width: right - left, height: bottom - top }
}
