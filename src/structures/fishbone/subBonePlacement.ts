/*
 * Places the children of a bone along its slanted line and builds the bone's branch from the
 * result. The offsets of the children come first, because the place of the callout and the
 * extended bounds are derived from them. Depths are measured downwards in the frame of the bone,
 * where the backbone lies below, and fishboneSlantPoint turns a depth into the matching shift
 * along the line. The start of that line is also offered to the code that draws it, so that
 * drawing and placement agree.
 */
import { requireValue } from '../../basics/existence'
import { inset, invertInsets, zeroInsets } from '../../basics/geometry/insets'
import { type Point, translate } from '../../basics/geometry/point'
import {
  bottomMiddleOf,
  bottomOf,
  boundsOfPoints,
  leftOf,
  type Rect,
  rectOf,
  topOf,
  unionOfRects,
} from '../../basics/geometry/rect'
import type { Transposer } from '../../basics/geometry/transposer'
import type { Branch, Spacings } from '../../layout/figures/branch'
import type { BranchContext, TopicContext } from '../../layout/figures/topicContext'
import type { TopicNode } from '../../layout/figures/topicNode'
import { assertLinearGrowthDirection } from '../../layout/queries/growthDirections'
import { allocationGroupIndexes } from '../../layout/ranges/childRanges'
import { connectionPointOnNode } from '../../layout/topic/connections/connectionPoints'
import { computeFoldButtonMetrics, type FoldingPointFunction } from '../connections/foldButtons'
import { spacingsForTopic } from '../placement/branchSpacing'
import { calloutOffsetForTopic } from '../placement/calloutPlacement'
import type { JoinedChildren } from './bonePlacement'
import { type BonePosition, bonePositionOf } from './fishboneDirections'
import { fishboneSlantPoint } from './fishboneFrames'

/**
 * The plain bounds are those of the node alone; the slanted line is added in the extended bounds
 * only.
 */
export function computeFishboneBranch(context: BranchContext): Branch {
  const { topicFigure, node } = context
  const { primaryGrowthDirection: towardsBackbone } = topicFigure.layoutFactors
  const spacings = spacingsForTopic(context)
  const position = bonePositionOf(context)
  const children = placeFishboneChildren(context, spacings, position)
  return {
    ...spacings,
    ...children,
    calloutOffset: calloutOffsetForTopic(context, children.offsetForChildTopicById, {
      secondaryGrowthDirection: towardsBackbone,
    }),
    foldButtonMetrics: computeFoldButtonMetrics(context, {
      computeCustomTopicFoldingPoint: foldingPointOnSlantedLine(context, position.frame),
    }),
    bounds: node.nodeOuterBounds,
    extendedBounds: boundsWithSlantedLine(context, children, position),
  }
}

/**
 * Hangs the children on the slanted line, one after another from the bone's node towards the backbone. Those within one
 * boundary stand in a column, so that the line doesn't cut its corner.
 */
export function placeFishboneChildren(
  context: BranchContext,
  { majorSpacing, minorSpacing, arrowSpacing }: Spacings,
  { frame, spacingsOfHead }: BonePosition,
): JoinedChildren {
  const { topicFigure, sheetFigure, node } = context
  const { visibleChildrenTopics: children, boundaryAllocationStackForChildTopicById } = topicFigure.viewAttributes
  // Neighbors with the same number stand in one column.
  const columns = allocationGroupIndexes(children, boundaryAllocationStackForChildTopicById)
  const nodeBottom = bottomOf(frame.tRect(rectOf(node.nodeOuterBounds)))
  const offsets = new Map<string, Point>()
  const joints = new Map<string, Point>()
  // The depth counts from the lower edge of the node. The line begins only after the head's arrow
  // spacing, so the first child moves down by as much.
  let depth = majorSpacing - arrowSpacing + spacingsOfHead.arrowSpacing
  // The left edge of the current column, set by its first child and kept for those below.
  let nearEdge = 0
  for (const [index, id] of children.entries()) {
    const { branch } = requireValue(sheetFigure.topicFigureByTopicId.get(id))
    const paddings = topicFigure.outerPaddingsForChildTopicById.get(id) ?? zeroInsets
    const margins = frame.tInsets(topicFigure.marginsForChildTopicById.get(id) ?? zeroInsets)
    // The child's bounds, widened by its outer paddings and relative to the child's own origin, so
    // top and left are usually not 0.
    const rect = frame.tRect(inset(rectOf(branch.bounds), invertInsets(paddings)))
    const top = depth + margins.top
    // Below its upper edge, the line leads away from the column.
    if (index === 0 || columns[index] !== columns[index - 1]) nearEdge = fishboneSlantPoint(top).x + majorSpacing
    // The joint lies level with the child's origin, not with its upper edge. For a node bottom at
    // 20, a top of 30 and a rect that starts at -15, the depth is 45, which puts the joint at
    // about (-26, 65) and the upper edge of the child at 50.
    const joint = translate({ x: 0, y: nodeBottom }, fishboneSlantPoint(top - topOf(rect)))
    joints.set(id, frame.rPoint(joint))
    // Subtracting the left edge of the rect brings that edge, rather than the origin, to the edge
    // of the column.
    offsets.set(id, frame.rPoint({ x: nearEdge - leftOf(rect), y: joint.y }))
    // The next child starts below this one: a height of 30, a minor spacing of 10 and no margins
    // move the depth from 30 to 70.
    depth += rect.height + minorSpacing + margins.top + margins.bottom
  }
  return { offsetForChildTopicById: offsets, jointOffsetForChildTopicById: joints }
}

/** Makes the line beside the children a part of the branch, so that the branches beside it keep off. */
function boundsWithSlantedLine(
  { topicFigure, sheetFigure, node }: BranchContext,
  { offsetForChildTopicById }: JoinedChildren,
  { frame, spacingsOfHead }: BonePosition,
): Rect {
  const lastId = topicFigure.viewAttributes.visibleChildrenTopics.at(-1)
  // Without children the node's own bounds are enough.
  if (lastId === undefined) return node.nodeOuterBounds
  const { branch } = requireValue(sheetFigure.topicFigureByTopicId.get(lastId))
  const paddings = topicFigure.outerPaddingsForChildTopicById.get(lastId) ?? zeroInsets
  const lastBranch = translate(
    inset(rectOf(branch.bounds), invertInsets(paddings)),
    requireValue(offsetForChildTopicById.get(lastId)),
  )
  const start = bottomMiddleOf(frame.tRect(rectOf(node.nodeView)))
  // The line is followed down to the lower edge of the last child, less the head's arrow spacing:
  // from 20 to an edge at 110 with a spacing of 5, the depth is 85.
  const depth = bottomOf(frame.tRect(lastBranch)) - start.y - spacingsOfHead.arrowSpacing
  const end = translate(start, fishboneSlantPoint(depth))
  return unionOfRects(frame.rRect(boundsOfPoints(start, end)), node.nodeOuterBounds)
}

/** Where the slanted line leaves the node of a bone, in the frame of the bone. */
export function startOfSlantedLine(
  { topicFigure }: Pick<TopicContext, 'topicFigure'>,
  node: TopicNode,
  frame: Transposer,
): Point {
  const { viewAttributes, layoutFactors } = topicFigure
  // For 'border-path' the line starts at the connection point of the node. Otherwise it starts
  // below the topic's origin at the lower edge of the node's view, even where the outline doesn't
  // reach down that far.
  return viewAttributes.preferredBranchConnectionTarget === 'border-path'
    ? frame.tPoint(connectionPointOnNode(node, assertLinearGrowthDirection(layoutFactors.primaryGrowthDirection)))
    : { x: 0, y: bottomOf(frame.tRect(rectOf(node.nodeView))) }
}

/**
 * Puts the fold button on the slanted line, at the given distance below the node's outer bounds.
 * For 'border-path' the shift is counted from the connection point: with that at 12, the bounds
 * ending at 20 and a distance of 10, the depth is 18 and the button sits at about (-10, 30).
 * Otherwise only the distance counts for the shift, and the button starts from the lower of the
 * two edges. The direction isn't needed, as the frame already accounts for it.
 */
function foldingPointOnSlantedLine({ topicFigure }: BranchContext, frame: Transposer): FoldingPointFunction {
  return (connectionStartPoint, node, _direction, distance) => {
    const start = frame.tPoint(connectionStartPoint)
    const nodeBottom = bottomOf(frame.tRect(rectOf(node.nodeOuterBounds)))
    return topicFigure.viewAttributes.preferredBranchConnectionTarget === 'border-path'
      ? frame.rPoint({ x: fishboneSlantPoint(nodeBottom - start.y + distance).x, y: nodeBottom + distance })
      : frame.rPoint({ x: fishboneSlantPoint(distance).x, y: Math.max(start.y, nodeBottom) + distance })
  }
}
