/*
 * Works out where a dragged topic can land among the children of a bone, and draws the mark that
 * shows the spot. Both functions ask bonePositionOf for a frame in which the bone stands above the
 * backbone, do their geometry there and turn the result back with the frame's r-methods. One set
 * of formulas thus serves bones above and below the backbone, whichever way it grows. For a bone
 * with children, the middle of the target's region decides how far along the slanted line the
 * indicator stands.
 */
import { requireValue } from '../../basics/existence'
import { inset, invertInsets, zeroInsets } from '../../basics/geometry/insets'
import { type Point, translate } from '../../basics/geometry/point'
import { bottomOf, boundsOfPoints, centerOf, rectOf, rightOf } from '../../basics/geometry/rect'
import type { DropTarget } from '../../layout/figures/branch'
import type { DropIndicatorContext, TopicContext } from '../../layout/figures/topicContext'
import type { GroupView } from '../../toolkit/view/viewRecord'
import { DROP_INDICATOR_HEIGHT, makeDropIndicatorView } from '../dropping/dropIndicators'
import { bonePositionOf } from './fishboneDirections'
import { fishboneSlantPoint, SLANT } from './fishboneFrames'

/** How far the region of a childless bone reaches past its node. */
const REACH_OF_CHILDLESS_BONE = 25

/** Where topics can be dropped among those that hang on the slanted line of a bone. */
export function computeFishboneDropTargets(context: TopicContext): readonly DropTarget[] {
  const { topicId, topicFigure, sheetFigure } = context
  const { node, branch, viewAttributes, outerPaddingsForChildTopicById } = topicFigure
  const { frame, spacingsOfHead } = bonePositionOf(context)
  const nodeRect = frame.tRect(rectOf(node.nodeView))
  const start: Point = { x: 0, y: bottomOf(nodeRect) }
  const { visibleChildrenTopics: children } = viewAttributes
  if (children.length === 0) {
    const region = boundsOfPoints(
      { x: rightOf(nodeRect) + REACH_OF_CHILDLESS_BONE, y: 0 },
      translate(start, fishboneSlantPoint(spacingsOfHead.majorSpacing)),
    )
    return [
      { drop: { id: `${topicId}-childless`, parentTopicId: topicId, insertionIndex: 0 }, region: frame.rRect(region) },
    ]
  }

  const placed = children.map(id => {
    const child = requireValue(sheetFigure.topicFigureByTopicId.get(id))
    const offset = frame.tPoint(requireValue(branch.offsetForChildTopicById.get(id)))
    const joint = frame.tPoint(requireValue(branch.jointOffsetForChildTopicById?.get(id)))
    const paddings = outerPaddingsForChildTopicById.get(id) ?? zeroInsets
    const branchBottom = bottomOf(frame.tRect(inset(rectOf(child.branch.bounds), invertInsets(paddings))))
    const farPoint = { x: offset.x + rightOf(frame.tRect(rectOf(child.node.nodeView))), y: offset.y }
    const afterBranch = translate(joint, fishboneSlantPoint(branchBottom + spacingsOfHead.majorSpacing))
    return { points: [joint, farPoint], afterBranch }
  })
  // There is one target more than there are children, as a topic can go before the first and after
  // the last. With two children, target 0 reaches from the bottom of the bone's node to the first
  // child, target 1 spans both children, and target 2 reaches from the second child to its
  // afterBranch point. At the ends placed[-1] and placed[2] are undefined, which selects the
  // fallback points.
  return Array.from({ length: placed.length + 1 }, (_, index) => {
    const previous = placed[index - 1]
    const next = placed[index]
    const points = [...(previous?.points ?? [start]), ...(next?.points ?? [requireValue(previous).afterBranch])]
    return {
      drop: { id: `${topicId}:${index}`, parentTopicId: topicId, insertionIndex: index },
      region: frame.rRect(requireValue(boundsOfPoints(...points))),
    }
  })
}

export function makeFishboneDropIndicator(context: DropIndicatorContext): GroupView {
  const { topicFigure, dropTarget } = context
  const { node, branch, layoutFactors, viewAttributes } = topicFigure
  const { frame, awayFromHead, spacingsOfHead } = bonePositionOf(context)
  const nodeBottom = bottomOf(frame.tRect(rectOf(node.nodeView)))
  // A bone without children has no neighbours to stand between, so its depth comes from the
  // spacings. With 50 for the head and 20 for the bone this is min(40, max(30, 35)) = 35; with 40
  // for the head it is 30, as the mark ends 10 short of the head's spacing.
  const depth =
    viewAttributes.visibleChildrenTopics.length === 0
      ? Math.min(spacingsOfHead.majorSpacing - 10, Math.max(branch.majorSpacing + 10, 35))
      : centerOf(frame.tRect(rectOf(dropTarget.region))).y - nodeBottom
  // The upper corner of the indicator keeps as far from the slanted line as a topic does.
  const distance = (DROP_INDICATOR_HEIGHT / 2) * SLANT + branch.majorSpacing
  const point = translate({ x: distance, y: nodeBottom }, fishboneSlantPoint(depth))
  return makeDropIndicatorView(
    context,
    frame.rPoint(point),
    layoutFactors.passiveGrowthDirectionForEachChildTopic ?? awayFromHead,
  )
}
