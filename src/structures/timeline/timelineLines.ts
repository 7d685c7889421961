import { requireValue } from '../../basics/existence'
import { translate } from '../../basics/geometry/point'
import { bottomOf, rectOf } from '../../basics/geometry/rect'
import type { BranchConnectionShape } from '../../layout/figures/branch'
import type { ConnectionShapeContext, TopicContext } from '../../layout/figures/topicContext'
import { transposerForGrowthDirection } from '../../layout/queries/growthDirections'
import { childConnectionEndPoint, connectionPointOnNode } from '../../layout/topic/connections/connectionPoints'
import { topicBranchOuterBoundsOf } from '../../layout/topic/passes/branchBounds'
import type { ViewRecord } from '../../toolkit/view/viewRecord'
import { colorOfAxisLine } from '../connections/axisLine'
import { primaryDirectionOf } from '../dropping/dropTargets'

/** The piece of the axis between a node and what stands before it: the previous node, or the topic itself. */
export function timelineConnectionShape(context: ConnectionShapeContext): BranchConnectionShape {
  const { topicFigure, sheetFigure, childIndex, childOffset, childNode, arrowSpacing } = context
  const axis = primaryDirectionOf(context)
  const previousId = topicFigure.viewAttributes.visibleChildrenTopics[childIndex - 1]
  const start =
    previousId === undefined
      ? connectionPointOnNode(topicFigure.node, axis)
      : translate(
          connectionPointOnNode(requireValue(sheetFigure.topicFigureByTopicId.get(previousId)).node, axis),
          requireValue(context.offsetForChildTopicById.get(previousId)),
        )
  const end = childConnectionEndPoint(childOffset, childNode, axis, arrowSpacing)
  return { path: [{ moveTo: start }, { lineTo: end }] }
}

/** Straight from the baseline to a topic above or below it. */
export function sidedTimelineConnectionShape(context: ConnectionShapeContext): BranchConnectionShape {
  const { childOffset, childNode, childPassiveGrowthDirection, arrowSpacing } = context
  const end = childConnectionEndPoint(childOffset, childNode, childPassiveGrowthDirection, arrowSpacing)
  return { path: [{ moveTo: { x: end.x, y: 0 } }, { lineTo: end }] }
}

/** The line along which the topics of a sided timeline stand. */
export function timelineBaselineView(context: TopicContext): ViewRecord {
  const { topicId, topicFigure } = context
  const { node, branch, viewAttributes } = topicFigure
  const frame = transposerForGrowthDirection(primaryDirectionOf(context))
  const start = bottomOf(frame.tRect(rectOf(node.nodeView)))
  // In the cell of a table the bounds of the branch are those of the cell: the line keeps to the topics.
  const bounds = topicBranchOuterBoundsOf({ sheetFigure: context.sheetFigure, topicFigure, node, branch })
  const end = bottomOf(frame.tRect(bounds))
  return {
    id: `timeline-sided-horizontal-baseline:${topicId}`,
    type: 'shape',
    path: [{ moveTo: frame.rPoint({ x: 0, y: start }) }, { lineTo: frame.rPoint({ x: 0, y: end }) }],
    lineWidth: viewAttributes.connectionLineWidth,
    strokeColor: colorOfAxisLine(context),
  }
}
