/*
 * Turns the possible drop of a topic drag into a cursor and preview views. A drop at a free
 * position shows the connection line stretched from the parent to the dragged node, while a drop
 * into a structure shows the indicator of that place. Both are computed relative to the parent and
 * then moved by its anchor into sheet coordinates. If the layout or the parent can't be found, no
 * views are drawn but the cursor still applies.
 */
import { translate } from '../../../basics/geometry/point'
import { unionOfRects } from '../../../basics/geometry/rect'
import { addVector, type Vector, vectorFor } from '../../../basics/geometry/vector'
import type { TopicDrop } from '../../../layout/figures/branch'
import { topicFigureContext } from '../../../layout/figures/topicContext'
import { parentTopicFigureOf } from '../../../layout/queries/topicFigures'
import {
  clipPathAroundNode,
  computeConnectionShape,
  computeSingleChildPassiveGrowthDirection,
  connectionContextOf,
  connectionViews,
} from '../../../structures/connections/connectionLines'
import { computeDropIndicatorView } from '../../../structures/dropping/dropIndicators'
import type { ViewRecord } from '../../../toolkit/view/viewRecord'
import { dragOffsetOf, dragSessionOf } from '../../handling/dragGesture'
import type { ComposerInput, SupportingViewComposer } from '../../handling/supportingViews'
import { layoutContextOf } from '../../supportingViews/layoutContext'
import { DragPreviewOpacity } from './draggedTopics'

/** Shows where the dragged topics would land. */
export function makeSupportingViewComposerForTopicDragPreview(): SupportingViewComposer {
  return input => {
    const session = dragSessionOf(input.editSession, 'topic')
    if (!input.sheetFigure || !session) return {}
    const { possibleDrop, primaryTopicId, shouldCopy } = session
    const cursor = shouldCopy ? 'copy' : 'grabbing'
    // Detaching, or having nowhere to drop, changes the cursor alone. Past this point the drop is
    // either a free position or a place in a structure.
    if (!possibleDrop || possibleDrop === 'detach') return { cursor }
    const views =
      possibleDrop === 'freePosition'
        ? makeDraggedTopicConnectionPreviewViews(input, primaryTopicId, dragOffsetOf(session))
        : dropIndicatorViewsForDrop(input, possibleDrop)
    return { cursor, views }
  }
}

/** The sign that the parent's structure has for that place; none when the place is gone. */
export function dropIndicatorViewsForDrop(
  input: ComposerInput,
  { id, parentTopicId }: TopicDrop,
): readonly ViewRecord[] {
  const layout = layoutContextOf(input)
  const parent = input.sheetFigure?.topicFigureByTopicId.get(parentTopicId)
  // The drop is looked up again by id among the parent's present targets, because a new layout
  // during the drag can remove the place that the session remembers.
  const dropTarget = parent?.supplementaries.dropTargets.find(({ drop }) => drop.id === id)
  if (!layout || !parent || !dropTarget) return []
  const view = computeDropIndicatorView({ ...topicFigureContext(layout, parentTopicId), dropTarget })
  return view ? [translate(view, parent.anchorPoint)] : []
}

/** The line from the parent to a topic that has been dragged by the offset. */
function makeDraggedTopicConnectionPreviewViews(
  input: ComposerInput,
  topicId: string,
  offset: Vector,
): readonly ViewRecord[] {
  const layout = layoutContextOf(input)
  const topic = layout?.sheetFigure.topicFigureByTopicId.get(topicId)
  const parent = layout && parentTopicFigureOf(topicId, layout.sheetFigure.topicFigureByTopicId)
  // A topic without a recorded direction has no side for the line to leave from, so it gets no
  // preview, just like one without a parent.
  const laidOutDirection = parent?.layoutFactors.passiveGrowthDirectionForChildTopicById.get(topicId)
  if (!layout || !topic || !parent || !laidOutDirection) return []

  const context = topicFigureContext(layout, parent.topicId)
  // The child's place relative to its parent, plus the drag. With the parent at (100, 50), the
  // topic at (300, 80) and a drag of (20, -10), it is (220, 20).
  const childOffset = addVector(vectorFor(topic.anchorPoint, parent.anchorPoint), offset)
  const child = { childIndex: topic.modelAttributes.topicIndex, childOffset, childNode: topic.node }
  // The child's index, offset and node replace any of the same name from the parent's context, so
  // the line is shaped for the dragged place. The growth direction is computed anew from that
  // offset, with the laid-out one as its starting point.
  const shape = computeConnectionShape({
    ...connectionContextOf(context, parent.supplementaries),
    ...child,
    childPassiveGrowthDirection: computeSingleChildPassiveGrowthDirection({ ...context, ...child }, laidOutDirection),
  })
  // Parent and topic are both part of the id, and each arrow has a suffix, so the three parts of a
  // line never share one.
  const idOf = (part: string) => `dragged-topic-connection${part}:${parent.topicId}:${topicId}`
  const ids = { line: idOf(''), sourceArrow: idOf('-arrow-start'), targetArrow: idOf('-arrow-end') }
  // For a radial parent the line is clipped around the parent's node. The clip area joins the
  // parent's branch with the dragged branch at its new offset, or a topic dragged far out would
  // have its line cut off at the old bounds.
  const clipPath =
    parent.layoutFactors.primaryGrowthDirection === 'radial'
      ? clipPathAroundNode(unionOfRects(parent.branch.bounds, translate(topic.branch.bounds, childOffset)), parent.node)
      : null
  return connectionViews(context, shape, ids, topic.viewAttributes.connectionLineColor).map(view => ({
    ...translate(view, parent.anchorPoint),
    clipPath,
    opacity: DragPreviewOpacity,
  }))
}
