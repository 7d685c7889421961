/*
 * Computes where topics can be dropped on a timeline and where the indicator for such a drop
 * appears. Positions along the axis are calculated in a transposed frame in which the axis runs
 * down the y coordinate, and are turned back at the end, so one calculation serves the four
 * directions. The regions come first: the indicator takes the insertion index, and before the
 * first node also the region, from the chosen target. Drops among the subtopics of a node go
 * through the shared branch indicator instead.
 */
import { requireValue } from '../../basics/existence'
import { inset, invertInsets, zeroInsets } from '../../basics/geometry/insets'
import { type Point, translate } from '../../basics/geometry/point'
import { bottomOf, boundsOfPoints, leftOf, type Rect, rectOf, rightOf, topOf } from '../../basics/geometry/rect'
import type { DropTarget } from '../../layout/figures/branch'
import type { DropIndicatorContext, TopicContext } from '../../layout/figures/topicContext'
import {
  isHorizontalGrowthDirection,
  isVerticalGrowthDirection,
  transposerForGrowthDirection,
} from '../../layout/queries/growthDirections'
import type { GroupView } from '../../toolkit/view/viewRecord'
import type { LinearGrowthDirection } from '../../toolkit/vocabulary/growthDirection'
import { dropIndicatorForBranch, makeDropIndicatorView } from '../dropping/dropIndicators'
import { dropRegionForBranch, primaryDirectionOf } from '../dropping/dropTargets'
import { unexpectedPrimaryDirection } from '../structureFamily'
import { TIMELINE_NODE_SECONDARY_DIRECTION } from './timelineDirections'

/** How far the last region reaches beyond the last branch. */
const EXPANSION_AT_END = 80
/** Half the least width of the regions. */
const NEAR_AXIS = 20

/** Where topics can be dropped among the nodes on the axis: from the middle of one to the middle of the next. */
export function computeTimelineDropTargets(context: TopicContext): readonly DropTarget[] {
  const { topicId, topicFigure, sheetFigure } = context
  const { node, branch, viewAttributes, outerPaddingsForChildTopicById } = topicFigure
  const axis = primaryDirectionOf(context)
  const { visibleChildrenTopics: nodes } = viewAttributes
  // Without nodes there are no middles to span between, so a single region next to the topic takes
  // the drop at index 0.
  if (nodes.length === 0) {
    const region = dropRegionForBranch(node.nodeView, axis, branch.majorSpacing)
    return [{ drop: { id: `${topicId}-childless`, parentTopicId: topicId, insertionIndex: 0 }, region }]
  }

  const frame = transposerForGrowthDirection(axis)
  const placed = nodes.map(id => {
    const { bounds } = requireValue(sheetFigure.topicFigureByTopicId.get(id)).branch
    const offset = requireValue(branch.offsetForChildTopicById.get(id))
    const paddings = outerPaddingsForChildTopicById.get(id) ?? zeroInsets
    // Insets turned negative enlarge the rectangle, so the region also covers the outer paddings
    // of the branch. This happens before the transposition because the paddings are given in
    // untransposed directions.
    const rect = frame.tRect(inset(translate(rectOf(bounds), offset), invertInsets(paddings)))
    const { y } = frame.tPoint(offset)
    // The region is bounded along the axis by the node's anchor at y, and across it by the whole
    // branch. The end of the branch matters just for the last node.
    return { end: bottomOf(rect), points: acrossAxis(leftOf(rect), rightOf(rect), y) }
  })
  const startOfAxis = bottomOf(frame.tRect(rectOf(node.nodeView)))
  // One region more than there are nodes. If the topic ends at 20, the nodes are anchored at 100
  // and 200 and the last branch ends at 230, the regions run from 20 to 100, 100 to 200 and 200 to
  // 310.
  return Array.from({ length: placed.length + 1 }, (_, index) => {
    // At index 0 this is undefined, and at the last index next is. Both cannot be missing at once,
    // since an empty list has returned above; requireValue(previous) relies on that.
    const previous = placed[index - 1]
    const next = placed[index]
    const points = [
      ...(previous?.points ?? acrossAxis(0, 0, startOfAxis)),
      ...(next?.points ?? acrossAxis(0, 0, requireValue(previous).end + EXPANSION_AT_END)),
    ]
    return {
      drop: { id: `${topicId}:${index}`, parentTopicId: topicId, insertionIndex: index },
      region: frame.rRect(requireValue(boundsOfPoints(...points))),
    }
  })
}

/**
 * Keeps a region at least 40 wide around the axis: left -5 and right 60 become -20 and 60. Without
 * this, the edge at the topic, given as 0 and 0, would have no width.
 */
function acrossAxis(left: number, right: number, y: number): readonly Point[] {
  return [
    { x: Math.min(left, -NEAR_AXIS), y },
    { x: Math.max(right, NEAR_AXIS), y },
  ]
}

export function makeTimelineDropIndicator(context: DropIndicatorContext): GroupView {
  const { topicFigure, sheetFigure, dropTarget } = context
  const { node, branch, layoutFactors, viewAttributes } = topicFigure
  const { primaryGrowthDirection: axis } = layoutFactors
  // A transposed frame needs a linear direction, so 'radial' has to be ruled out before the frame
  // is made.
  if (axis === 'radial') throw unexpectedPrimaryDirection(axis, topicFigure)
  const { visibleChildrenTopics: nodes } = viewAttributes
  const frame = transposerForGrowthDirection(axis)
  // Measures the node alone, without its subtopics, because the indicator sits in the gap on the
  // axis itself.
  const placedNode = (id: string): Rect => {
    const { nodeView } = requireValue(sheetFigure.topicFigureByTopicId.get(id)).node
    return frame.tRect(translate(rectOf(nodeView), requireValue(branch.offsetForChildTopicById.get(id))))
  }

  const { insertionIndex } = dropTarget.drop
  const nextId = nodes[insertionIndex]
  const previousId = nodes[insertionIndex - 1]
  const pointOnAxis = (): Point => {
    // Behind the last node, or behind the topic if it has none, there is no gap to halve, so the
    // indicator keeps a distance of majorSpacing.
    if (nextId === undefined) {
      const last = previousId === undefined ? frame.tRect(rectOf(node.nodeView)) : placedNode(previousId)
      return { x: 0, y: bottomOf(last) + branch.majorSpacing }
    }
    // Before the first node, the near edge of the region stands for the end of the topic. Between
    // two nodes the gap is halved: a previous node ending at 120 and a next one starting at 160
    // put the indicator at 140.
    const start =
      previousId === undefined ? topOf(frame.tRect(rectOf(dropTarget.region))) : bottomOf(placedNode(previousId))
    return { x: 0, y: (start + topOf(placedNode(nextId))) / 2 }
  }
  return makeDropIndicatorView(context, frame.rPoint(pointOnAxis()), axis)
}

/** For the nodes of a horizontal axis, whose subtopics stand above or below them. */
export function makeTimelineNodeDropIndicator(context: DropIndicatorContext): GroupView {
  const { topicFigure } = context
  const { primaryGrowthDirection, passiveGrowthDirectionForEachChildTopic } = topicFigure.layoutFactors
  if (!isVerticalGrowthDirection(primaryGrowthDirection)) {
    throw unexpectedPrimaryDirection(primaryGrowthDirection, topicFigure)
  }
  return indicatorAtTimelineNode(
    context,
    primaryGrowthDirection,
    passiveGrowthDirectionForEachChildTopic ?? primaryGrowthDirection,
  )
}

/** For the nodes of a vertical axis, whose subtopics stand beside them. */
export function makeVerticalTimelineDropIndicator(context: DropIndicatorContext): GroupView {
  const { topicFigure } = context
  const { primaryGrowthDirection } = topicFigure.layoutFactors
  if (!isHorizontalGrowthDirection(primaryGrowthDirection)) {
    throw unexpectedPrimaryDirection(primaryGrowthDirection, topicFigure)
  }
  // Both directions are the same here, matching computeTimelineNodeLayoutFactors, which gives
  // subtopics beside a vertical axis the side of their node.
  return indicatorAtTimelineNode(context, primaryGrowthDirection, primaryGrowthDirection)
}

function indicatorAtTimelineNode(
  context: DropIndicatorContext,
  primaryGrowthDirection: LinearGrowthDirection,
  passiveGrowthDirection: LinearGrowthDirection,
): GroupView {
  const { viewAttributes, branch } = context.topicFigure
  return dropIndicatorForBranch(
    context,
    viewAttributes.visibleChildrenTopics,
    primaryGrowthDirection,
    TIMELINE_NODE_SECONDARY_DIRECTION,
    passiveGrowthDirection,
    { baseIndent: branch.majorSpacing },
  )
}
