/*
 * Collects the views that join a topic to its visible children or to its unfold button and wraps
 * them in two nested groups. For a child, the shape of the connection is computed first, then the
 * views along it, and both are kept by the child's id beside the flat list that is drawn. The
 * branch offsets, the nodes and the unfold button group have to be known beforehand, as they are
 * read here and not computed.
 */
import { requireValue } from '../../basics/existence'
import type { BranchConnectionShape, ConnectionGroup } from '../../layout/figures/branch'
import type { SupplementariesContext } from '../../layout/figures/topicContext'
import type { GroupView, ShapeView, ViewRecord } from '../../toolkit/view/viewRecord'
import { shapeViewForLine } from '../../toolkit/view/viewTree'
import {
  clipPathAroundNode,
  computeConnectionLine,
  computeConnectionShape,
  connectionContextOf,
  connectionViews,
} from './connectionLines'

/** The lines from a topic to its children, or to the button that stands for them; null when nothing is drawn. */
export function computeConnectionGroup(context: SupplementariesContext): ConnectionGroup | null {
  const { topicId, topicFigure, sheetFigure, supplementaries } = context
  const { connectableChildrenTopics, isConnectionLineVisibleForUnfoldButton } = topicFigure.viewAttributes
  if (connectableChildrenTopics.length === 0 && !isConnectionLineVisibleForUnfoldButton) return null
  const { branch, layoutFactors, node } = topicFigure
  // The line to the button opens the list, so it comes before the lines to the children in drawing
  // order.
  const views: ViewRecord[] = [...lineToUnfoldButton(context)]
  const connectionShapeForChildTopicById = new Map<string, BranchConnectionShape>()
  const connectionViewsForChildTopicById = new Map<string, readonly ViewRecord[]>()

  // The part of the context that is the same for all children is built once; the loop adds the
  // child's own values. The index among them is the topicIndex of the child, not its position in
  // this loop.
  const connectionContext = connectionContextOf(context, supplementaries)
  for (const childId of connectableChildrenTopics) {
    const child = requireValue(sheetFigure.topicFigureByTopicId.get(childId))
    const shape = computeConnectionShape({
      ...connectionContext,
      childIndex: child.modelAttributes.topicIndex,
      childOffset: requireValue(branch.offsetForChildTopicById.get(childId)),
      childNode: child.node,
      childPassiveGrowthDirection: layoutFactors.passiveGrowthDirectionForChildTopicById.get(childId) ?? 'right',
    })
    // The shape is recorded before the views are checked, so a child whose line is not drawn still
    // has its shape in the result, though no entry among the views.
    connectionShapeForChildTopicById.set(childId, shape)
    const ids = {
      line: `topic-connection:${topicId}:${childId}`,
      sourceArrow: `topic-connection-arrow-start:${topicId}:${childId}`,
      targetArrow: `topic-connection-arrow-end:${topicId}:${childId}`,
    }
    const childViews = connectionViews(context, shape, ids, child.viewAttributes.connectionLineColor)
    if (childViews.length === 0) continue
    connectionViewsForChildTopicById.set(childId, childViews)
    views.push(...childViews)
  }
  // Without views the whole result is null, and the shapes gathered so far go with it.
  if (views.length === 0) return null

  // The outer group sits at the bounds and the content is moved back by the same amount, so the
  // subviews keep the topic's own coordinates. With bounds at (-50, -40) the content lies at (50,
  // 40), and a line starting at (0, 0) ends up at the topic's origin. The clip path is given in
  // these coordinates too.
  const { x, y, width, height } = branch.bounds
  const connectionContentView: GroupView = {
    id: `topic-connection-group-content:${topicId}`,
    type: 'group',
    subviews: views,
    x: -x,
    y: -y,
    width,
    height,
    ...(layoutFactors.primaryGrowthDirection === 'radial' && { clipPath: clipPathAroundNode(branch.bounds, node) }),
  }
  return {
    connectionShapeForChildTopicById,
    connectionGroupView: {
      id: `topic-connection-group:${topicId}`,
      type: 'group',
      subviews: [connectionContentView],
      x,
      y,
      width,
      height,
    },
    connectionContentView,
    connectionViewsForChildTopicById,
  }
}

function lineToUnfoldButton(context: SupplementariesContext): readonly ShapeView[] {
  const { topicId, topicFigure, supplementaries } = context
  const { isConnectionLineVisibleForUnfoldButton, connectionLineColor, connectionLineWidth } =
    topicFigure.viewAttributes
  const button = isConnectionLineVisibleForUnfoldButton ? supplementaries.unfoldButtonGroup : null
  if (button === null) return []
  const connectionPath = [
    { moveTo: button.unfoldButtonConnectionStartPoint },
    { lineTo: button.unfoldButtonConnectionEndPoint },
  ]
  // This line passes through the same extension chain as those to the children, so a rule that
  // returns null removes it as well. It takes the topic's own line color, whereas the other lines
  // take that of the child.
  const line = computeConnectionLine({ ...context, connectionPath, connectionFillPath: null })
  if (line === null) return []
  const id = `topic-connection-for-unfold-button:${topicId}`
  return [shapeViewForLine(id, line, connectionLineColor, connectionLineWidth)]
}
