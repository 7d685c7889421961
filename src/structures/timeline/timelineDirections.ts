/*
 * Settles in which directions a timeline and its nodes grow. An axis rule picks the direction of
 * the axis and the class to show, and computeTimelineLayoutFactors then gives each node a side of
 * that axis. computeTimelineNodeLayoutFactors runs for a single node and reads axis and side back
 * from the factors of its parent, so those have to be there first. Past the estimate it also reads
 * the places of the nodes from the parent's branch, to keep subtopics clear of a taller neighbor.
 */
import { requireValue } from '../../basics/existence'
import { translate } from '../../basics/geometry/point'
import { centerOf, type Rect, rectOf } from '../../basics/geometry/rect'
import { isNearlyEqual } from '../../basics/numbers'
import type { LayoutFactors } from '../../layout/figures/branch'
import type { LayoutFactorsContext } from '../../layout/figures/topicContext'
import {
  assertLinearGrowthDirection,
  isHorizontalGrowthDirection,
  isVerticalGrowthDirection,
  type StructureClassVariants,
} from '../../layout/queries/growthDirections'
import type { GrowthDirection, LinearGrowthDirection } from '../../toolkit/vocabulary/growthDirection'
import { TimelineStructureClass } from '../../toolkit/vocabulary/structureClasses'
import { childGrowthDirectionsFor } from '../placement/growthFrames'
import { sidesForChildrenByAllocation } from '../placement/sidedBranch'

/**
 * Merged into the shared interface, so that the value travels with the other factors to
 * computeTimelineNodeBranch. It is optional: where it is left out, the branch counts it as 0.
 */
declare module '../../layout/figures/branch' {
  interface LayoutFactors {
    /** By how much the subtopics of a timeline node stand further out, to be clear of the next node. */
    readonly extraMajorSpacingForNextSibling?: number
  }
}

const { Horizontal, HorizontalRTL, Vertical, VerticalBTT } = TimelineStructureClass
const { SidedHorizontal, SidedHorizontalRTL, SymmetricVertical, SymmetricVerticalBTT } = TimelineStructureClass

/** Each kind of timeline by the direction of its axis. */
export const TIMELINE_CLASS_VARIANTS: readonly StructureClassVariants[] = [
  { right: Horizontal, left: HorizontalRTL },
  { right: SidedHorizontal, left: SidedHorizontalRTL },
  { down: Vertical, up: VerticalBTT },
  { down: SymmetricVertical, up: SymmetricVerticalBTT },
]

/** The subtopics of a node follow each other from the top to the bottom, also above and below a horizontal axis. */
export const TIMELINE_NODE_SECONDARY_DIRECTION = 'down'

/**
 * Direction and class are separate because they can disagree: a class may still be shown where its
 * own direction is not allowed.
 */
export interface TimelineAxis {
  readonly direction: LinearGrowthDirection
  /** What is shown as the topic's structure. */
  readonly structureClass: TimelineStructureClass
}

/** Decides by the directions that are allowed, and by the class that is asked for. */
export type TimelineAxisRule = (allowed: readonly GrowthDirection[], desiredClass: string | null) => TimelineAxis

/**
 * HorizontalRTL stays the shown class even if the axis has to run to the right: with just 'right'
 * allowed, the result is 'right' and HorizontalRTL. Conversely, no desired class and just 'left'
 * allowed give 'left' and Horizontal.
 */
export const horizontalAxis: TimelineAxisRule = (allowed, desiredClass) => ({
  direction: growsLeft(allowed, desiredClass === HorizontalRTL) ? 'left' : 'right',
  structureClass: desiredClass === HorizontalRTL ? HorizontalRTL : Horizontal,
})

export const sidedAxis: TimelineAxisRule = (allowed, desiredClass) => ({
  direction: growsLeft(allowed, desiredClass === SidedHorizontalRTL) ? 'left' : 'right',
  structureClass: desiredClass === SidedHorizontal || desiredClass === SidedHorizontalRTL ? desiredClass : Horizontal,
})

function growsLeft(allowed: readonly GrowthDirection[], isAskedTo: boolean): boolean {
  // Left needs permission, and then either a wish or the lack of an alternative: ['left', 'right']
  // without a wish gives false, ['left'] gives true. An empty list gives false, so the axis falls
  // back to the right.
  return allowed.includes('left') && (isAskedTo || !allowed.includes('right'))
}

/**
 * Going up takes both the wish and the permission, and class and direction change together.
 * Without the wish the axis runs down, even if 'up' is the one direction allowed.
 */
export const verticalAxis: TimelineAxisRule = (allowed, desiredClass) =>
  desiredClass === VerticalBTT && allowed.includes('up')
    ? { direction: 'up', structureClass: VerticalBTT }
    : { direction: 'down', structureClass: Vertical }

export const symmetricAxis: TimelineAxisRule = (allowed, desiredClass) =>
  desiredClass === SymmetricVerticalBTT && allowed.includes('up')
    ? { direction: 'up', structureClass: SymmetricVerticalBTT }
    : { direction: 'down', structureClass: SymmetricVertical }

export function computeTimelineLayoutFactors(context: LayoutFactorsContext, axisRule: TimelineAxisRule): LayoutFactors {
  const { extendedAttributes, viewAttributes } = context.topicFigure
  const { visibleChildrenTopics: nodes } = viewAttributes
  const constraints = context.constraints()
  const axis = axisRule(constraints.allowedGrowthDirections, extendedAttributes.desiredStructureClass)
  const sideOfNode = sidesForChildrenByAllocation(
    nodes,
    viewAttributes.boundaryAllocationStackForChildTopicById,
    viewAttributes.summaryAllocationStackForChildTopicById,
    isHorizontalGrowthDirection(axis.direction) ? 'up' : 'right',
  )
  // The constraints are spread first so that the fields after them win. Each node is allowed just
  // the side it was given, while ranges of nodes grow along the axis.
  return {
    ...constraints,
    primaryGrowthDirection: axis.direction,
    effectiveStructureClass: axis.structureClass,
    passiveGrowthDirectionForChildTopicById: sideOfNode,
    constraintsForChildTopicById: new Map(
      Array.from(sideOfNode, ([id, side]) => [id, { allowedGrowthDirections: [side] }]),
    ),
    rangeGrowthDirectionForChildTopicById: new Map(nodes.map(id => [id, axis.direction])),
  }
}

/** Subtopics of a node grow on in the direction of a horizontal axis, but away from a vertical one. */
export function computeTimelineNodeLayoutFactors(context: LayoutFactorsContext): LayoutFactors {
  const { topicId, topicFigure } = context
  const { visibleChildrenTopics: children } = topicFigure.viewAttributes
  const { layoutFactors: ofTimeline } = requireValue(context.parentTopicFigure())
  const axis = assertLinearGrowthDirection(ofTimeline.primaryGrowthDirection)
  const side = requireValue(ofTimeline.passiveGrowthDirectionForChildTopicById.get(topicId))
  // With the axis to the right and the node's side up, subtopics get the passive direction right;
  // with the axis down and the side right, they get right as well, the same as the primary
  // direction.
  const passive = isVerticalGrowthDirection(axis) ? side : axis
  const constraintsForChild = { allowedGrowthDirections: childGrowthDirectionsFor(passive) }
  return {
    ...context.constraints(),
    primaryGrowthDirection: side,
    passiveGrowthDirectionForEachChildTopic: passive,
    passiveGrowthDirectionForChildTopicById: new Map(children.map(id => [id, passive])),
    constraintsForChildTopicById: new Map(children.map(id => [id, constraintsForChild])),
    rangeGrowthDirectionForChildTopicById: new Map(children.map(id => [id, TIMELINE_NODE_SECONDARY_DIRECTION])),
    extraMajorSpacingForNextSibling: extraSpacingForNextNode(context),
  }
}

/**
 * Nodes centered on one horizontal line reach up and down by half their height, so a taller next
 * node sticks out by half the difference. With heights 30 and 50 the subtopics move out by 10;
 * with 50 and 30 by nothing.
 */
function extraSpacingForNextNode(context: LayoutFactorsContext): number {
  const { topicId, layoutIntent, parentTopicFigure, sheetFigure } = context
  // Before the first pass is through, nothing has a place.
  if (layoutIntent === 'estimate') return 0
  const { viewAttributes, branch } = requireValue(parentTopicFigure())
  const nodes = viewAttributes.visibleChildrenTopics
  const placedNode = (id: string): Rect => {
    const { node } = requireValue(sheetFigure.topicFigureByTopicId.get(id))
    return translate(rectOf(node.nodeView), requireValue(branch.offsetForChildTopicById.get(id)))
  }
  const nextId = nodes[nodes.indexOf(topicId) + 1]
  // The last node has no neighbor to clear.
  if (nextId === undefined) return 0
  const [own, next] = [placedNode(topicId), placedNode(nextId)]
  // On a vertical axis the centers lie at different heights, so the result is 0 there. The
  // comparison is tolerant because the offsets are computed numbers.
  return isNearlyEqual(centerOf(own).y, centerOf(next).y) ? Math.max(0, (next.height - own.height) / 2) : 0
}
