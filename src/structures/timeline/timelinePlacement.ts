import { compactMap, requireValue } from '../../basics/existence'
import { zeroInsets } from '../../basics/geometry/insets'
import { type Point, translate, zeroPoint } from '../../basics/geometry/point'
import { bottomOf, doRectsIntersect, type Rect, rectOf, topOf } from '../../basics/geometry/rect'
import { vectorFor } from '../../basics/geometry/vector'
import type { Branch, Spacings } from '../../layout/figures/branch'
import type { BranchContext } from '../../layout/figures/topicContext'
import type { TopicFigure } from '../../layout/figures/topicFigure'
import {
  clockwiseGrowthDirection,
  isHorizontalGrowthDirection,
  transposerForGrowthDirection,
} from '../../layout/queries/growthDirections'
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
  readonly placed: Map<string, Point>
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
  const clockwiseSide: AxisSide = { placed: new Map(), nextBranchStart: start }
  const counterclockwiseSide: AxisSide = { placed: new Map(), nextBranchStart: start }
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

    const offsetFor = (branchStart: number): Point => {
      const start = isCompact
        ? Math.max(branchStart - branchTop, nextNodeStart - topOf(nodeRect))
        : nextBranchStart - branchTop
      return frame.rPoint({ x: 0, y: start + (side.placed.size > 0 ? margins.top : 0) })
    }
    let offset = offsetFor(side.nextBranchStart)
    const doesOtherSideGoOn = isCompact && otherSide.nextBranchStart > side.nextBranchStart
    if (doesOtherSideGoOn && doesBoundaryMeetBranches(context, id, offset, otherSide.placed)) {
      offset = offsetFor(otherSide.nextBranchStart)
    }
    const position = frame.tPoint(offset).y
    offsets.set(id, offset)
    side.placed.set(id, offset)

    nextBranchStart = position + bottomOf(branchRect) + paddings.bottom + spacing + margins.bottom
    nextNodeStart = position + bottomOf(nodeRect) + spacing
    side.nextBranchStart = nextBranchStart
    const startOfOtherSide = paddings.bottom > 0 ? nextBranchStart : nextNodeStart
    otherSide.nextBranchStart = Math.max(otherSide.nextBranchStart, startOfOtherSide)
  }
  return offsets
}

/** A boundary reaches over the axis: its frame or its title may lie where the branches of the other side still go on. */
function doesBoundaryMeetBranches(
  { topicFigure, sheetFigure }: BranchContext,
  topicId: string,
  offset: Point,
  others: ReadonlyMap<string, Point>,
): boolean {
  const { boundaryAllocationStackForChildTopicById: stacks } = topicFigure.viewAttributes
  const frames = (stacks.get(topicId) ?? []).flatMap(({ id, starts }) => {
    const figure = starts ? sheetFigure.boundaryFigureByBoundaryId.get(id) : undefined
    if (!figure?.content.isContentValid) return []
    const { content, body, title, viewAttributes } = figure
    const shift = vectorFor(offset, content.offsetForCoveredChildTopicById.get(topicId) ?? zeroPoint)
    const parts = viewAttributes.prefersHiddenTitle ? [body.bodyView] : [body.bodyView, title.titleView]
    return parts.map(part => translate(rectOf(part), shift))
  })
  if (frames.length === 0) return false
  return Array.from(others).some(([id, otherOffset]) => {
    const places = placesBesideNode(requireValue(sheetFigure.topicFigureByTopicId.get(id)), sheetFigure)
    return places.some(place => frames.some(frame => doRectsIntersect(frame, translate(place, otherOffset))))
  })
}

/** What the branches below a topic cover, and the boundaries and summaries around them, relative to its anchor point. */
function placesBesideNode(
  { branch, viewAttributes }: TopicFigure,
  sheetFigure: BranchContext['sheetFigure'],
): readonly Rect[] {
  const { visibleNormalBoundaries, visibleSummaryTopics } = viewAttributes
  const branches = Array.from(branch.offsetForChildTopicById, ([id, offset]) =>
    translate(requireValue(sheetFigure.topicFigureByTopicId.get(id)).branch.bounds, offset),
  )
  const around = [
    ...compactMap(visibleNormalBoundaries, id => sheetFigure.boundaryFigureByBoundaryId.get(id)),
    ...compactMap(visibleSummaryTopics, id => sheetFigure.summaryFigureBySummaryTopicId.get(id)),
  ]
  return [...branches, ...around.map(({ bounds }) => bounds)]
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
    // On a horizontal axis, the branches of its neighbors go on over the node.
    isAmongOtherBranches: !isHorizontalGrowthDirection(primaryDirectionOf(context)),
  })
}
