import { requireValue } from '../../document/requireValue'
import type { Branch, Spacings } from '../../layout/figures/branch'
import type { BranchContext } from '../../layout/figures/topicContext'
import {
  clockwiseGrowthDirection,
  isHorizontalGrowthDirection,
  transposerForGrowthDirection,
} from '../../layout/queries/growthDirections'
import { zeroInsets } from '../../toolkit/geometry/insets'
import type { Point } from '../../toolkit/geometry/point'
import { bottomOf, rectOf, topOf } from '../../toolkit/geometry/rect'
import { TopicClass } from '../../toolkit/vocabulary/topicClass'
import { computeFoldButtonMetrics } from '../connections/foldButtons'
import { primaryDirectionOf } from '../dropping/dropTargets'
import { majorSpacingFor, spacingsForTopic } from '../placement/branchSpacing'
import { calloutOffsetForTopic } from '../placement/calloutPlacement'
import { computeSidedChildOffsets } from '../placement/sidedBranch'
import { computeChildOffsetsAlongSecondary } from '../placement/standardBranch'
import { TIMELINE_NODE_SECONDARY_DIRECTION } from './timelineDirections'

/** The branch of a topic whose children stand on the axis itself. */
export function computeTimelineBranch(context: BranchContext): Branch {
  const spacing = axisSpacingOf(context)
  const offsets = placeTimelineNodes(context, spacing)
  return {
    ...spacingsForTopic(context),
    majorSpacing: spacing / 2,
    offsetForChildTopicById: offsets,
    calloutOffset: calloutOffsetForTopic(context, offsets, { secondaryGrowthDirection: primaryDirectionOf(context) }),
    foldButtonMetrics: computeFoldButtonMetrics(context),
    bounds: rectOf(context.node.nodeView),
  }
}

/** The branch of a topic whose children stand above and below the axis. */
export function computeSidedTimelineBranch(context: BranchContext): Branch {
  const spacings: Spacings = { ...spacingsForTopic(context), majorSpacing: axisSpacingOf(context) / 2 }
  return computeSidedChildOffsets(context, {
    spacings,
    secondaryGrowthDirection: primaryDirectionOf(context),
    passiveGrowthDirectionForFirstChildTopic: 'up',
    baseIndent: spacings.majorSpacing + spacings.arrowSpacing,
  })
}

/** Timelines below other topics are as spacious as that of a central topic. */
function axisSpacingOf({ topicFigure, sheetFigure }: BranchContext): number {
  const { isCompactLayoutEnabled } = sheetFigure.viewAttributes
  return majorSpacingFor(isCompactLayoutEnabled, TopicClass.CentralTopic, topicFigure.viewAttributes.majorSpacingLevel)
}

/** One side of the axis while it is being filled. */
interface AxisSide {
  isEmpty: boolean
  nextBranchStart: number
}

/**
 * Puts the nodes on the axis, one after another. On a horizontal axis, a node on one side may start while the branch of
 * the node before it still goes on on the other side:
 *
 *               ├ subtopic
 *               ├ subtopic of the first node
 *     topic ── first ── second ──
 *                         ├ subtopic
 */
export function placeTimelineNodes(context: BranchContext, spacing: number): ReadonlyMap<string, Point> {
  const { node, topicFigure, sheetFigure } = context
  const { viewAttributes, layoutFactors, outerPaddingsForChildTopicById, marginsForChildTopicById } = topicFigure
  const axis = primaryDirectionOf(context)
  const isCompact = isHorizontalGrowthDirection(axis)
  const frame = transposerForGrowthDirection(axis)
  const start = bottomOf(frame.tRect(rectOf(node.nodeView))) + spacing
  const clockwiseSide: AxisSide = { isEmpty: true, nextBranchStart: start }
  const counterclockwiseSide: AxisSide = { isEmpty: true, nextBranchStart: start }
  let nextBranchStart = start
  let nextNodeStart = start

  const offsets = new Map<string, Point>()
  for (const id of viewAttributes.visibleChildrenTopics) {
    const child = requireValue(sheetFigure.topicFigureByTopicId.get(id))
    const isClockwise = layoutFactors.passiveGrowthDirectionForChildTopicById.get(id) === clockwiseGrowthDirection(axis)
    const [side, otherSide] = isClockwise
      ? [clockwiseSide, counterclockwiseSide]
      : [counterclockwiseSide, clockwiseSide]
    const paddings = frame.tInsets(outerPaddingsForChildTopicById.get(id) ?? zeroInsets)
    const margins = frame.tInsets(marginsForChildTopicById.get(id) ?? zeroInsets)
    const branchRect = frame.tRect(rectOf(child.branch.bounds))
    const nodeRect = frame.tRect(rectOf(child.node.nodeView))
    const branchTop = topOf(branchRect) - paddings.top

    // Boundaries reach over the axis: what begins or ends with one keeps the other side off too.
    const branchStart =
      paddings.top > 0 ? Math.max(side.nextBranchStart, otherSide.nextBranchStart) : side.nextBranchStart
    const position =
      (isCompact ? Math.max(branchStart - branchTop, nextNodeStart - topOf(nodeRect)) : nextBranchStart - branchTop) +
      (side.isEmpty ? 0 : margins.top)
    offsets.set(id, frame.rPoint({ x: 0, y: position }))

    nextBranchStart = position + bottomOf(branchRect) + paddings.bottom + spacing + margins.bottom
    nextNodeStart = position + bottomOf(nodeRect) + spacing
    side.isEmpty = false
    side.nextBranchStart = nextBranchStart
    const startOfOtherSide = paddings.bottom > 0 ? nextBranchStart : nextNodeStart
    otherSide.nextBranchStart = Math.max(otherSide.nextBranchStart, startOfOtherSide)
  }
  return offsets
}

/** The branch of a node on the axis: a column on the side of the node. */
export function computeTimelineNodeBranch(context: BranchContext): Branch {
  const { extraMajorSpacingForNextSibling = 0, passiveGrowthDirectionForEachChildTopic } =
    context.topicFigure.layoutFactors
  const spacings = spacingsForTopic(context, { isTreeLikeStructure: true })
  const majorSpacing = spacings.majorSpacing + extraMajorSpacingForNextSibling
  return computeChildOffsetsAlongSecondary(context, {
    spacings: { ...spacings, majorSpacing },
    secondaryGrowthDirection: TIMELINE_NODE_SECONDARY_DIRECTION,
    passiveGrowthDirectionForEachChildTopic: passiveGrowthDirectionForEachChildTopic ?? primaryDirectionOf(context),
    baseIndent: majorSpacing,
  })
}
