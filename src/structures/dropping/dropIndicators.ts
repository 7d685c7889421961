/*
 * Works out where a small placeholder node goes while topics are dragged, and draws it with a
 * branch line from the parent. For stacked children it first finds a point, either in front of a
 * childless topic or in the gap which the drop target names. It then turns that point into a
 * rounded rectangle and has the connection code compute a line to it, as if the placeholder were a
 * real child. Points are found in a turned frame, where the stack runs along y, and are turned
 * back before drawing. The drop target must come from the same children and options as the
 * indicator, because its index and region are read here.
 */
import { inset, insetsOf, zeroInsets } from '../../basics/geometry/insets'
import { type Path, pathForRoundedRect } from '../../basics/geometry/path'
import { type Point, translate, zeroPoint } from '../../basics/geometry/point'
import { bottomOf, type Rect, rectCenteredAt, rectOf, topOf, unionOfRects } from '../../basics/geometry/rect'
import { runExtensionChain } from '../../layout/extensions/extensionChain'
import type { DropIndicatorContext } from '../../layout/figures/topicContext'
import type { TopicNode } from '../../layout/figures/topicNode'
import { topicOverallDroppableRegion } from '../../layout/queries/droppableRegion'
import { arePerpendicularDirections, isHorizontalGrowthDirection } from '../../layout/queries/growthDirections'
import { offsetPointInDirection } from '../../layout/topic/connections/connectionPoints'
import { type Rgba, rgba } from '../../toolkit/color/rgba'
import type { GroupView, ShapeView, ViewRecord } from '../../toolkit/view/viewRecord'
import type { LinearGrowthDirection } from '../../toolkit/vocabulary/growthDirection'
import {
  clipPathAroundNode,
  computeConnectionShape,
  connectionContextOf,
  connectionViews,
} from '../connections/connectionLines'
import type { CustomAnchorPoint } from '../placement/childInFrame'
import { stackFrameFor } from '../placement/growthFrames'
import { childrenInStack, missingBaselineLength, type StackedChild } from './childrenInStack'
import { childlessFrameFor } from './dropTargets'

export const DROP_INDICATOR_WIDTH = 50
export const DROP_INDICATOR_HEIGHT = 18
export const DROP_INDICATOR_CORNER_RADIUS = 4
export const DROP_INDICATOR_COLOR: Rgba = rgba(46, 189, 255)

/** What shows where the dragged topics would land; null when the topic's structure shows nothing. */
export function computeDropIndicatorView(context: DropIndicatorContext): ViewRecord | null {
  // The fallback at the end of the chain gives null, so a topic without any extension for this
  // shows no indicator.
  return runExtensionChain(context, () => null, context.extensions.topicExtensions?.dropIndicatorView)
}

/**
 * These have to agree with the options from which the drop targets were computed, otherwise the
 * indicator leaves the region it belongs to.
 */
export interface DropIndicatorOptions {
  /** The place of the first of the children among all visible children. */
  readonly firstChildIndex?: number
  /**
   * Counts just for a childless topic whose children follow one another along its own axis; with
   * existing children their near sides decide.
   */
  readonly baseIndent?: number
  readonly minimumBaselineLength?: number
  readonly computeCustomAnchorPoint?: CustomAnchorPoint
}

/** The indicator for one of the drop targets of stacked children, in the gap into which the topics would go. */
export function dropIndicatorForBranch(
  context: DropIndicatorContext,
  children: readonly string[],
  primary: LinearGrowthDirection,
  secondary: LinearGrowthDirection,
  passive: LinearGrowthDirection,
  options: DropIndicatorOptions = {},
): GroupView {
  // Both branches yield the middle of the indicator's near edge, in the coordinates of the parent.
  // The empty case has to be split off here, since the stack computation relies on there being at
  // least one child.
  const point =
    children.length === 0
      ? pointForFirstChild(context, primary, secondary, passive, options)
      : pointInStack(context, children, secondary, passive, options)
  return makeDropIndicatorView(context, point, passive)
}

/**
 * The place where a first child would begin: one major spacing beyond the node's edge. A node 100
 * wide around the origin, growing left with a spacing of 26, gives 50 + 26 = 76, which is x = -76
 * once turned back.
 */
function pointForFirstChild(
  { topicFigure: { node, branch } }: DropIndicatorContext,
  primary: LinearGrowthDirection,
  secondary: LinearGrowthDirection,
  passive: LinearGrowthDirection,
  { baseIndent = 0, computeCustomAnchorPoint }: DropIndicatorOptions,
): Point {
  const frame = childlessFrameFor(primary, secondary, passive)
  // When the stack runs across the growth direction, a single child stands straight ahead of the
  // node, so there is no indent.
  const x = arePerpendicularDirections(primary, secondary) ? 0 : baseIndent
  const y = bottomOf(frame.tRect(rectOf(node.nodeView))) + branch.majorSpacing
  // The custom anchor is added after turning back, so it is taken in the parent's own coordinates
  // and not in those of the frame.
  return translate(frame.rPoint({ x, y }), computeCustomAnchorPoint?.(node) ?? zeroPoint)
}

function pointInStack(
  context: DropIndicatorContext,
  childIds: readonly string[],
  secondary: LinearGrowthDirection,
  passive: LinearGrowthDirection,
  { firstChildIndex = 0, minimumBaselineLength, computeCustomAnchorPoint }: DropIndicatorOptions,
): Point {
  const { drop, region } = context.dropTarget
  const frame = stackFrameFor(secondary, passive)
  const children = childrenInStack(context, childIds, frame, computeCustomAnchorPoint)
  // The insertion index counts among all visible children, while the list may hold just one side
  // of them. With a first index of 2, insertion index 3 is slot 1 of this list.
  const slot = drop.insertionIndex - firstChildIndex
  const previous = children[slot - 1]
  const next = children[slot]
  const regionInFrame = frame.tRect(rectOf(region))
  // Between two children the indicator is centered in the gap between their whole branches, not
  // between their nodes. It lines up with whichever child reaches nearer to the parent.
  if (previous && next) {
    return frame.rPoint({
      x: Math.min(previous.nearSide, next.nearSide),
      y: (previous.branchEnd + next.branchStart) / 2,
    })
  }
  // Before the first child nothing bounds the gap but the region itself. With a region from -40
  // and a branch from -10, the middle is at -25.
  if (next) return frame.rPoint({ x: next.nearSide, y: (topOf(regionInFrame) + next.branchStart) / 2 })
  // An index beyond the slot behind the last child falls back to the last child. The list is not
  // empty here, so there is one.
  const last: StackedChild = previous ?? children.at(-1)!
  // The region behind the last child is lengthened by the same missing distance, so it has to be
  // added here too for the indicator to stay in the middle of what is left.
  const end = last.branchEnd + missingBaselineLength(children, minimumBaselineLength)
  return frame.rPoint({ x: last.nearSide, y: (bottomOf(regionInFrame) + end) / 2 })
}

/**
 * A small node with its near edge at a point, which grows from there in a direction, and the branch line to it; in the
 * coordinates of the parent.
 */
export function makeDropIndicatorView(
  context: DropIndicatorContext,
  point: Point,
  passive: LinearGrowthDirection,
): GroupView {
  const { topicFigure, sheetFigure, dropTarget } = context
  const { node, supplementaries, layoutFactors, viewAttributes } = topicFigure
  const { id, insertionIndex } = dropTarget.drop
  // The indicator keeps its width and height in every direction; what changes is the dimension
  // that lies along the growth direction. Half of it, 25 sideways or 9 up and down, leads from the
  // near edge to the center.
  const length = isHorizontalGrowthDirection(passive) ? DROP_INDICATOR_WIDTH : DROP_INDICATOR_HEIGHT
  const center = offsetPointInDirection(point, passive, length / 2)
  const rect = rectCenteredAt(center, { width: DROP_INDICATOR_WIDTH, height: DROP_INDICATOR_HEIGHT })
  const nodeId = `topic-drop-indicator-node:${id}`
  const nodeView: ShapeView = {
    id: nodeId,
    type: 'shape',
    path: pathForRoundedRect(rect, DROP_INDICATOR_CORNER_RADIUS),
    fillColor: DROP_INDICATOR_COLOR,
  }

  // The line is computed as for a real child at the insertion index. The child node is described
  // around the origin and put in place by the offset, whereas the visible node above already has
  // its final coordinates.
  const shape = computeConnectionShape({
    ...connectionContextOf(context, supplementaries),
    childIndex: insertionIndex,
    childOffset: center,
    childNode: indicatorNode(nodeId),
    childPassiveGrowthDirection: passive,
  })
  const ids = {
    line: `topic-drop-indicator-connection-line:${id}`,
    sourceArrow: `topic-drop-indicator-connection-source-arrow:${id}`,
    targetArrow: `topic-drop-indicator-connection-target-arrow:${id}`,
  }
  const lines = connectionViews(context, shape, ids, DROP_INDICATOR_COLOR)

  // The node comes after the lines, and the tests rely on finding it as the last subview.
  const group: GroupView = { id: `topic-drop-indicator:${id}`, type: 'group', subviews: [...lines, nodeView] }
  // With children all around, a line may start inside the parent's node, so the group is clipped
  // around it. Other structures need no clip.
  if (layoutFactors.primaryGrowthDirection !== 'radial') return group
  // A negative inset widens the rectangle by the line width. Together with the droppable region it
  // keeps the outer bounds of the clip large enough for the whole indicator.
  const rectWithLine = inset(rect, insetsOf(-viewAttributes.connectionLineWidth))
  const bounds = unionOfRects(topicOverallDroppableRegion(topicFigure, sheetFigure), rectWithLine)
  return { ...group, clipPath: clipPathAroundNode(bounds, node) }
}

/** The indicator as branch lines see it: a node like any other. */
function indicatorNode(id: string): TopicNode {
  // Centered on the origin, because the connective anchor of a bare node is the origin: the line
  // then aims at the indicator's middle.
  const rect: Rect = rectCenteredAt(zeroPoint, { width: DROP_INDICATOR_WIDTH, height: DROP_INDICATOR_HEIGHT })
  return bareNode(id, rect, pathForRoundedRect(rect, DROP_INDICATOR_CORNER_RADIUS))
}

/** A node that is nothing but its outline. */
export function bareNode(id: string, rect: Rect, outline: Path): TopicNode {
  // One rectangle serves as view frame, hit region, outline and outer bounds, and there are no
  // paddings. Callers should pass a rectangle and an outline that describe the same shape around
  // the anchor at the origin.
  return {
    nodeView: { id, type: 'group', subviews: [], ...rect },
    nodeBackgroundView: null,
    nodeShape: { path: outline, paddings: zeroInsets },
    nodeMinimumWidth: 1,
    nodeConnectiveAnchorPoint: zeroPoint,
    nodeConnectiveBoundingPath: outline,
    nodeConnectiveBoundingPathExpansion: zeroInsets,
    nodeHitTestRegion: rect,
    nodeOutlineBounds: rect,
    labelGroup: null,
    nodeOuterViews: [],
    nodeOuterBounds: rect,
  }
}
