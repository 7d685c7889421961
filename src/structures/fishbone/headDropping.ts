/*
 * Finds where bones can be dropped on a fishbone's head, and where the indicator for such a drop
 * appears. The targets divide the length of the backbone at the joints of the present bones, and
 * the insertion index of the chosen target later tells the indicator which two bones are its
 * neighbors. Both parts read the joints from the finished branch, so the bones must be placed
 * first.
 */
import { requireValue } from '../../basics/existence'
import { inset, invertInsets, zeroInsets } from '../../basics/geometry/insets'
import { translate } from '../../basics/geometry/point'
import { bottomOf, boundsOfPoints, rectOf, rightOf, topOf } from '../../basics/geometry/rect'
import type { DropTarget } from '../../layout/figures/branch'
import type { DropIndicatorContext, TopicContext } from '../../layout/figures/topicContext'
import { isHorizontalGrowthDirection, oppositeGrowthDirection } from '../../layout/queries/growthDirections'
import type { GroupView } from '../../toolkit/view/viewRecord'
import { makeDropIndicatorView } from '../dropping/dropIndicators'
import { dropRegionForBranch, primaryDirectionOf } from '../dropping/dropTargets'
import { foldPointBeyond } from '../placement/growthFrames'
import { unexpectedPrimaryDirection } from '../structureFamily'
import { boneFrameFor, fishboneSlantPoint, headFrameFor } from './fishboneFrames'

/** How far the regions reach up and down beyond the major spacing. */
const REGION_EXPANSION = 15

/** Bones can be dropped between the joints of two others, before the first and behind the last. */
export function computeFishHeadDropTargets(context: TopicContext): readonly DropTarget[] {
  const { topicId, topicFigure, sheetFigure } = context
  const { node, branch, viewAttributes, outerPaddingsForChildTopicById } = topicFigure
  const { majorSpacing, offsetForChildTopicById } = branch
  const { visibleChildrenTopics: bones } = viewAttributes
  const backbone = primaryDirectionOf(context)
  const lastId = bones.at(-1)
  if (lastId === undefined) {
    const region = dropRegionForBranch(node.nodeView, backbone, majorSpacing)
    return [{ drop: { id: `${topicId}-childless`, parentTopicId: topicId, insertionIndex: 0 }, region }]
  }

  const frame = headFrameFor(backbone)
  const nodeRect = frame.tRect(rectOf(node.nodeView))
  // Inverting the paddings turns the inset into an outset, so the bounds grow by the outer
  // paddings of the last bone.
  const lastBranch = inset(
    requireValue(sheetFigure.topicFigureByTopicId.get(lastId)).branch.bounds,
    invertInsets(outerPaddingsForChildTopicById.get(lastId) ?? zeroInsets),
  )
  const end = rightOf(frame.tRect(translate(rectOf(lastBranch), requireValue(offsetForChildTopicById.get(lastId)))))
  // Neighboring limits enclose one region, so n bones give n + 2 limits and n + 1 regions. With
  // the node ending at 50, joints at 100 and 180 and the end at 300, the regions are 50 to 100,
  // 100 to 180 and 180 to 300, for the indexes 0, 1 and 2.
  const limits = [rightOf(nodeRect), ...bones.map(id => jointOf(context, id)), end]
  // A region covers both sides of the backbone. With a major spacing of 40 it reaches from -55 to
  // 55, or further where the node itself is taller.
  const top = Math.min(topOf(nodeRect), -majorSpacing - REGION_EXPANSION)
  const bottom = Math.max(bottomOf(nodeRect), majorSpacing + REGION_EXPANSION)
  return Array.from({ length: bones.length + 1 }, (_, index) => ({
    drop: { id: `${topicId}:${index}`, parentTopicId: topicId, insertionIndex: index },
    region: frame.rRect(boundsOfPoints({ x: limits[index]!, y: top }, { x: limits[index + 1]!, y: bottom })),
  }))
}

/** Shows the topics at the end of a new bone. */
export function makeFishHeadDropIndicator(context: DropIndicatorContext): GroupView {
  const { topicFigure, dropTarget } = context
  const { node, branch, layoutFactors, viewAttributes } = topicFigure
  const { primaryGrowthDirection: backbone, passiveGrowthDirectionForChildTopicById: laneOfBone } = layoutFactors
  if (!isHorizontalGrowthDirection(backbone)) throw unexpectedPrimaryDirection(backbone, topicFigure)
  const { visibleChildrenTopics: bones } = viewAttributes
  const nextId = bones[dropTarget.drop.insertionIndex]
  // At index 0 this reads position -1, which yields undefined: there is no bone before the first.
  const previousId = bones[dropTarget.drop.insertionIndex - 1]
  if (nextId === undefined && previousId === undefined) {
    const point = foldPointBeyond(node.nodeView, backbone, branch.majorSpacing)
    return makeDropIndicatorView(context, point, backbone)
  }

  const frame = headFrameFor(backbone)
  const start = previousId === undefined ? rightOf(frame.tRect(rectOf(node.nodeView))) : jointOf(context, previousId)
  const end = nextId === undefined ? rightOf(frame.tRect(rectOf(dropTarget.region))) : jointOf(context, nextId)
  // The new bone takes the side of the bone whose place it takes. Behind the last bone it goes to
  // the side opposite to that one.
  const lane =
    nextId === undefined
      ? oppositeGrowthDirection(requireValue(laneOfBone.get(requireValue(previousId))))
      : requireValue(laneOfBone.get(nextId))
  // A negative depth leads up from the backbone and away from the head. Between joints at 100 and
  // 180, with a major spacing of 40, the bone starts at 140 and ends at about (163, -40).
  const endOfBone = translate({ x: (start + end) / 2, y: 0 }, fishboneSlantPoint(-branch.majorSpacing))
  // The point was computed for a bone above the backbone; the frame of the lane turns it below
  // where needed. Both frames let the backbone grow to the right, so the x values taken from the
  // head's frame hold here too.
  return makeDropIndicatorView(context, boneFrameFor(backbone, lane).rPoint(endOfBone), lane)
}

/** How far along the backbone the bone begins. */
function jointOf({ topicFigure: { branch, layoutFactors } }: TopicContext, boneId: string): number {
  const joint = requireValue(branch.jointOffsetForChildTopicById?.get(boneId))
  return headFrameFor(layoutFactors.primaryGrowthDirection).tPoint(joint).x
}
