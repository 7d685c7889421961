/*
 * Computes the regions in which dragged topics can be dropped on a parent, together with the
 * insertion index each one stands for. Stacked children are first brought into a frame where they
 * follow one another along y. A list of points is then collected for every slot, and their
 * bounding box, turned back into the parent's coordinates, becomes the region. A childless topic
 * gets a single region in front of its node instead. The frame for that case and the plain region
 * in front of a node are exported, as indicators and two-sided structures build on them.
 */
import { requireValue } from '../../basics/existence'
import type { Point } from '../../basics/geometry/point'
import { bottomOf, boundsOfPoints, leftOf, type Rect, rectOf, rightOf } from '../../basics/geometry/rect'
import { composeTransposers, mirroringXTransposer, type Transposer } from '../../basics/geometry/transposer'
import type { DropTarget } from '../../layout/figures/branch'
import type { TopicContext } from '../../layout/figures/topicContext'
import {
  arePerpendicularDirections,
  assertLinearGrowthDirection,
  clockwiseGrowthDirection,
  transposerForGrowthDirection,
} from '../../layout/queries/growthDirections'
import type { LinearGrowthDirection } from '../../toolkit/vocabulary/growthDirection'
import type { CustomAnchorPoint } from '../placement/childInFrame'
import { foldPointBeyond, stackFrameFor } from '../placement/growthFrames'
import { childrenInStack, missingBaselineLength, type StackedChild } from './childrenInStack'

/** How far the regions reach beyond the branch, in view units. */
export const DROP_REGION_EXPANSIONS = {
  regionExpansionForStartTopic: 30,
  regionExpansionForEndTopic: 30,
  regionExpansionForNearAxisThreshold: 20,
  regionExpansionForChildlessBranch: 20,
}

/**
 * The expansions can be overridden one by one; those left out keep the values above.
 */
export interface DropTargetOptions extends Partial<typeof DROP_REGION_EXPANSIONS> {
  /** All visible children by default; a structure with two sides asks for each side by itself. */
  readonly childrenTopics?: readonly string[]
  /** The place of the first of `childrenTopics` among all visible children. */
  readonly firstChildIndex?: number
  /**
   * Taken from the parent's layout when left out, which works for linear directions but not for a
   * radial one.
   */
  readonly primaryGrowthDirection?: LinearGrowthDirection
  /**
   * The direction in which the children follow one another, downwards by default.
   */
  readonly secondaryGrowthDirection?: LinearGrowthDirection
  /**
   * The direction in which a child itself grows. It follows the primary direction by default.
   */
  readonly passiveGrowthDirectionForEachChildTopic?: LinearGrowthDirection
  /** Tells the sides of a topic apart. */
  readonly idPrefix?: string
  /**
   * Lengthens the region behind the last child by whatever the anchors of the first and last child
   * lack to this distance.
   */
  readonly minimumBaselineLength?: number
  readonly computeCustomAnchorPoint?: CustomAnchorPoint
}

/** Where topics can be dropped among stacked children: before each of them and behind the last, from its middle on. */
export function computeDropTargetsForBranch(
  context: TopicContext,
  options: DropTargetOptions = {},
): readonly DropTarget[] {
  const { topicId, topicFigure } = context
  const { childrenTopics = topicFigure.viewAttributes.visibleChildrenTopics, firstChildIndex = 0 } = options
  const { idPrefix = '', secondaryGrowthDirection: secondary = 'down' } = options
  const primary = options.primaryGrowthDirection ?? primaryDirectionOf(context)
  const passive = options.passiveGrowthDirectionForEachChildTopic ?? primary
  const expansions = { ...DROP_REGION_EXPANSIONS, ...options }
  const isPerpendicular = arePerpendicularDirections(primary, secondary)
  // Slots count from zero within the given children, so the first index is added to place them
  // among all visible ones. With a first index of 2, a childless side reports insertion index 2.
  const target = (id: string, index: number, region: Rect): DropTarget => ({
    drop: { id: `${idPrefix}${topicId}${id}`, parentTopicId: topicId, insertionIndex: firstChildIndex + index },
    region,
  })
  if (childrenTopics.length === 0) {
    return [target('-childless', 0, regionOfChildlessBranch(context, primary, secondary, passive, expansions))]
  }

  const frame = stackFrameFor(secondary, passive)
  // The point at the node's edge towards the children, at no distance from it, brought into the
  // frame of the stack.
  const start = frame.tPoint(foldPointBeyond(topicFigure.node.nodeView, primary, 0))
  const children = childrenInStack(context, childrenTopics, frame, options.computeCustomAnchorPoint)
  const missingLength = missingBaselineLength(children, options.minimumBaselineLength)
  // Where the regions begin on the parent's side. Children stacked across the growth direction
  // have regions starting at the node's edge; along the axis, they start 20 units on the other
  // side of it by default.
  const nearAxis = isPerpendicular ? start.x : -expansions.regionExpansionForNearAxisThreshold

  // A child 40 by 20 at (96, 0) beside a node edge at x = 50 spans 76 to 116 across and starts at
  // -10. The points reach from x = 50 to 116 and from y = -10 - 30 = -40 to the middle at 0. If
  // the stack leads away from the node along its axis, the region also reaches back to the node.
  const pointsBefore = ({ nearSide, farSide, start: startOfNext, middle }: StackedChild): readonly Point[] => [
    { x: nearSide, y: startOfNext - expansions.regionExpansionForStartTopic },
    { x: nearSide, y: middle },
    { x: farSide, y: middle },
    { x: nearAxis, y: middle },
    ...(primary === secondary ? [start] : []),
  ]
  // Runs from the middle of one child to the middle of the next, so neighboring regions meet there
  // without a gap along the stack. One point near the axis is enough, as just the bounding box
  // counts.
  const pointsBetween = (previous: StackedChild, next: StackedChild): readonly Point[] => [
    { x: previous.nearSide, y: previous.middle },
    { x: previous.farSide, y: previous.middle },
    { x: next.nearSide, y: next.middle },
    { x: next.farSide, y: next.middle },
    { x: nearAxis, y: next.middle },
  ]
  // The counterpart behind the last child. A child whose extent ends at 17 gives 17 + 30 = 47, and
  // 177 if 130 of the baseline is missing. The node's edge is included when the stack runs back
  // towards the node, because then the last child is the one closest to it.
  const pointsBehind = ({ nearSide, farSide, end, middle }: StackedChild): readonly Point[] => [
    { x: nearSide, y: middle },
    { x: farSide, y: middle },
    { x: nearSide, y: end + missingLength + expansions.regionExpansionForEndTopic },
    { x: nearAxis, y: middle },
    ...(isPerpendicular || primary === secondary ? [] : [start]),
  ]
  // There is one slot more than there are children. At either end a neighbor is undefined; without
  // a next child there must be a previous one, since an empty list has returned above.
  return Array.from({ length: children.length + 1 }, (_, slot) => {
    const previous = children[slot - 1]
    const next = children[slot]
    const points =
      previous && next ? pointsBetween(previous, next) : next ? pointsBefore(next) : pointsBehind(previous!)
    return target(`:${slot}`, slot, frame.rRect(requireValue(boundsOfPoints(...points))))
  })
}

/** Where the children of a finished topic lie; fails for a topic with children on all sides. */
export function primaryDirectionOf({ topicFigure }: Pick<TopicContext, 'topicFigure'>): LinearGrowthDirection {
  return assertLinearGrowthDirection(topicFigure.layoutFactors.primaryGrowthDirection)
}

/**
 * For a node 100 by 40 growing left with a major spacing of 26, the edge is at 50 and the depth
 * ends at 50 + 26 + 20 = 96. Sideways it reaches 30 beyond both ends, from -50 to 50.
 */
function regionOfChildlessBranch(
  { topicFigure: { node, branch } }: TopicContext,
  primary: LinearGrowthDirection,
  secondary: LinearGrowthDirection,
  passive: LinearGrowthDirection,
  expansions: typeof DROP_REGION_EXPANSIONS,
): Rect {
  const frame = childlessFrameFor(primary, secondary, passive)
  const rect = frame.tRect(rectOf(node.nodeView))
  const edge = bottomOf(rect)
  // If children would be indented from the axis, the side without them gets just a small strip
  // beyond the axis instead of the whole width of the node.
  const nearSide = arePerpendicularDirections(primary, secondary)
    ? leftOf(rect) - expansions.regionExpansionForStartTopic
    : -expansions.regionExpansionForNearAxisThreshold
  return frame.rRect(
    boundsOfPoints(
      { x: 0, y: edge },
      { x: 0, y: edge + branch.majorSpacing + expansions.regionExpansionForChildlessBranch },
      { x: nearSide, y: edge },
      { x: rightOf(rect) + expansions.regionExpansionForEndTopic, y: edge },
    ),
  )
}

/** The frame in which a topic grows downwards and its first child, indented from the axis, would stand on the right. */
export function childlessFrameFor(
  primary: LinearGrowthDirection,
  secondary: LinearGrowthDirection,
  passive: LinearGrowthDirection,
): Transposer {
  const frame = transposerForGrowthDirection(primary)
  // Mirroring matters just for stacks along the axis, where a child stands to one side. Across the
  // axis the first child is straight ahead.
  const isMirrored = !arePerpendicularDirections(primary, secondary) && passive === clockwiseGrowthDirection(primary)
  return isMirrored ? composeTransposers(frame, mirroringXTransposer) : frame
}

/**
 * The primary expansion is added in depth, the secondary one at both ends sideways.
 */
export interface DropRegionOptions {
  readonly primaryRegionExpansion?: number
  readonly secondaryRegionExpansion?: number
}

/** The region in front of a node in a direction, a little wider than the node. */
export function dropRegionForBranch(
  nodeRect: Rect,
  direction: LinearGrowthDirection,
  depth: number,
  { primaryRegionExpansion = 100, secondaryRegionExpansion = 20 }: DropRegionOptions = {},
): Rect {
  // With the defaults, a node 100 by 40 around the origin, direction right and depth 26 give x
  // from 50 to 50 + 26 + 100 = 176 and y from -40 to 40.
  const frame = transposerForGrowthDirection(direction)
  const rect = frame.tRect(rectOf(nodeRect))
  const edge = bottomOf(rect)
  return frame.rRect(
    boundsOfPoints(
      { x: 0, y: edge },
      { x: 0, y: edge + depth + primaryRegionExpansion },
      { x: leftOf(rect) - secondaryRegionExpansion, y: edge },
      { x: rightOf(rect) + secondaryRegionExpansion, y: edge },
    ),
  )
}
