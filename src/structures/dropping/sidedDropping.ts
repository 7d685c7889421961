/*
 * Computes drop regions and indicators for topics whose children stand on both sides of an axis
 * while sharing one order along it. Each region spans the axis from one neighbor in that order to
 * the next, whichever sides they are on, so sides play a part just in how far it reaches. The
 * indicator then decides the side: that of the child it would push on, or the one opposite the
 * last child. Both parts count slots from zero over the whole list of children, so they must be
 * given the same list.
 */
import { requireValue } from '../../basics/existence'
import { inset, invertInsets, zeroInsets } from '../../basics/geometry/insets'
import { type Point, translate } from '../../basics/geometry/point'
import { bottomOf, boundsOfPoints, centerOf, leftOf, rectOf, rightOf } from '../../basics/geometry/rect'
import type { DropTarget } from '../../layout/figures/branch'
import type { DropIndicatorContext, TopicContext } from '../../layout/figures/topicContext'
import {
  arePerpendicularDirections,
  clockwiseGrowthDirection,
  oppositeGrowthDirection,
  transposerForGrowthDirection,
} from '../../layout/queries/growthDirections'
import type { GroupView } from '../../toolkit/view/viewRecord'
import type { LinearGrowthDirection } from '../../toolkit/vocabulary/growthDirection'
import { foldPointBeyond, stackFrameFor } from '../placement/growthFrames'
import { sidesOfChildren } from '../placement/sidedBranch'
import { makeDropIndicatorView } from './dropIndicators'
import { DROP_REGION_EXPANSIONS, dropRegionForBranch, primaryDirectionOf } from './dropTargets'

/**
 * There is no threshold near the axis here, because the regions cover the full width of the node
 * across it anyway.
 */
export interface SidedDropTargetOptions
  extends Partial<Omit<typeof DROP_REGION_EXPANSIONS, 'regionExpansionForNearAxisThreshold'>> {
  readonly childrenTopics?: readonly string[]
  /**
   * Taken from the parent's layout when left out, which requires a linear direction.
   */
  readonly primaryGrowthDirection?: LinearGrowthDirection
  /**
   * The same as the primary direction by default; the opposite one is allowed too, a perpendicular
   * one throws.
   */
  readonly secondaryGrowthDirection?: LinearGrowthDirection
  readonly passiveGrowthDirectionForChildTopicById?: ReadonlyMap<string, LinearGrowthDirection>
  /**
   * The regions reach at least this far from the axis on both sides, even if the node is narrower.
   */
  readonly baseIndent?: number
}

/** Where topics can be dropped among children on both sides of an axis: each region reaches across the axis. */
export function computeSidedDropTargets(
  context: TopicContext,
  options: SidedDropTargetOptions = {},
): readonly DropTarget[] {
  const { topicId, topicFigure, sheetFigure } = context
  const { node, branch, viewAttributes, outerPaddingsForChildTopicById } = topicFigure
  const { childrenTopics = viewAttributes.visibleChildrenTopics, baseIndent = 0 } = options
  const primary = options.primaryGrowthDirection ?? primaryDirectionOf(context)
  const secondary = options.secondaryGrowthDirection ?? primary
  const expansions = { ...DROP_REGION_EXPANSIONS, ...options }
  if (arePerpendicularDirections(primary, secondary)) {
    throw new Error(
      `Illegal Arguments: SecondaryGrowthDirection(${secondary}) is NOT allowed when computing topic drop targets in a "Sided Topic Branch" with PrimaryGrowthDirection(${primary}).`,
    )
  }
  // Without children there is one region in front of the node, by default 20 deeper than the major
  // spacing and 30 wider than the node at both ends.
  if (childrenTopics.length === 0) {
    const region = dropRegionForBranch(node.nodeView, primary, branch.majorSpacing, {
      primaryRegionExpansion: expansions.regionExpansionForChildlessBranch,
      secondaryRegionExpansion: expansions.regionExpansionForStartTopic,
    })
    return [{ drop: { id: `${topicId}-childless`, parentTopicId: topicId, insertionIndex: 0 }, region }]
  }

  const sides = sidesOfChildren(context, childrenTopics, secondary, options.passiveGrowthDirectionForChildTopicById)
  // Two frames are in use: in this one y grows in the order of the children, in the next one with
  // the distance from the node. They differ when the stack runs back towards the node.
  const frame = transposerForGrowthDirection(secondary)
  const primaryFrame = transposerForGrowthDirection(primary)
  const nodeRect = frame.tRect(rectOf(node.nodeView))
  // A node 100 by 40 with an indent of 26 gives -50 to 50 when growing down, but -26 to 26 when
  // growing right, where half its height is just 20.
  const right = Math.max(rightOf(nodeRect), baseIndent)
  const left = Math.min(leftOf(nodeRect), -baseIndent)
  const across = (y: number): readonly Point[] => [
    { x: right, y },
    { x: left, y },
  ]

  // Starts at the node's own edge and is raised while the children are mapped below, so it must
  // not be read before that is done.
  let farthestDepth = bottomOf(primaryFrame.tRect(rectOf(node.nodeView)))
  const children = childrenTopics.map(id => {
    const child = requireValue(sheetFigure.topicFigureByTopicId.get(id))
    const offset = requireValue(branch.offsetForChildTopicById.get(id))
    const paddings = outerPaddingsForChildTopicById.get(id) ?? zeroInsets
    // Inverted insets widen the branch by its outer paddings, so the end of the stack includes the
    // room around the outermost child.
    const branchRect = inset(translate(rectOf(child.branch.bounds), offset), invertInsets(paddings))
    farthestDepth = Math.max(farthestDepth, bottomOf(primaryFrame.tRect(branchRect)))
    const rect = frame.tRect(translate(rectOf(child.node.nodeView), offset))
    const { y } = frame.tPoint(offset)
    const isClockwise = sides.get(id) === clockwiseGrowthDirection(secondary)
    // The first point is the edge of the child's node facing away from the axis. Together with the
    // width across the axis, the bounding box then covers the child as well as the node's width.
    return { y, points: [{ x: isClockwise ? leftOf(rect) : rightOf(rect), y }, ...across(y)] }
  })

  // Perpendicular directions have been refused above, so a difference means that the two are
  // opposite.
  const isReversed = secondary !== primary
  const depthAtNode = frame.tPoint(foldPointBeyond(node.nodeView, primary, 0)).y
  // The depth is measured away from the node, so it goes through the parent's coordinates into the
  // frame of the order. For a stack running up below a node, a depth of 200 becomes -200 and the
  // node's edge at 20 becomes -20.
  const depthAtEnd = frame.tPoint(primaryFrame.rPoint({ x: 0, y: farthestDepth })).y
  // Start and end follow the order of the children, not the distance from the node. In a reversed
  // stack the first child is the farthest one.
  const [start, end] = isReversed ? [depthAtEnd, depthAtNode] : [depthAtNode, depthAtEnd]
  return Array.from({ length: children.length + 1 }, (_, slot) => {
    const previous = children[slot - 1]
    const next = children[slot]
    // The spread makes a new array for each slot. That matters because a child's points serve the
    // slots before and behind it, and more points may be pushed below. A missing neighbor is
    // replaced by the start or the end of the stack.
    const points = [...(previous?.points ?? across(start)), ...(next?.points ?? across(end))]
    // At the open end of the stack, the region reaches beyond the outermost child.
    if (isReversed && !previous && next) points.push(...across(next.y - expansions.regionExpansionForStartTopic))
    // Which end is open depends on the order: behind the last child normally, before the first one
    // when reversed. The points can just enlarge the box, so the farther of this and the stack's
    // end wins.
    if (!isReversed && !next && previous) points.push(...across(previous.y + expansions.regionExpansionForEndTopic))
    return {
      drop: { id: `${topicId}:${slot}`, parentTopicId: topicId, insertionIndex: slot },
      region: frame.rRect(requireValue(boundsOfPoints(...points))),
    }
  })
}

/** The indicator for one of these drop targets, on the side on which the topics would go. */
export function dropIndicatorForSidedBranch(
  context: DropIndicatorContext,
  childIds: readonly string[],
  primary: LinearGrowthDirection,
  secondary: LinearGrowthDirection,
  defaultSide: LinearGrowthDirection,
  { baseIndent = 0 }: { readonly baseIndent?: number } = {},
): GroupView {
  const { topicFigure, sheetFigure, dropTarget } = context
  const { node, branch, layoutFactors } = topicFigure
  // The first child goes one major spacing beyond the node's edge, shifted from the axis by the
  // indent, and grows towards the default side.
  if (childIds.length === 0) {
    const frame = transposerForGrowthDirection(primary)
    const depth = bottomOf(frame.tRect(rectOf(node.nodeView))) + branch.majorSpacing
    return makeDropIndicatorView(context, frame.rPoint({ x: baseIndent, y: depth }), defaultSide)
  }

  const { insertionIndex } = dropTarget.drop
  // Sides are read from the layout of the finished topic. A neighbor that does not exist, or has
  // no side recorded, gives undefined and lets the next rule decide.
  const sideOf = (id: string | undefined): LinearGrowthDirection | undefined =>
    id === undefined ? undefined : layoutFactors.passiveGrowthDirectionForChildTopicById.get(id)
  const nextId = childIds[insertionIndex]
  const sideOfPrevious = sideOf(childIds[insertionIndex - 1])
  // Dropped topics take the side of the child whose place they get. Behind the last one they
  // alternate: with sides right, left, right, slot 1 gives left and slot 3 gives left as well.
  const side = sideOf(nextId) ?? (sideOfPrevious ? oppositeGrowthDirection(sideOfPrevious) : defaultSide)
  const frame = stackFrameFor(secondary, side)
  let x = baseIndent
  // Lines the indicator up with the near edge of the next child's branch. Behind the last child
  // there is nothing to line up with, so the indent stands.
  if (nextId !== undefined) {
    const { bounds } = requireValue(sheetFigure.topicFigureByTopicId.get(nextId)).branch
    const offset = requireValue(branch.offsetForChildTopicById.get(nextId))
    x = leftOf(frame.tRect(translate(rectOf(bounds), offset)))
  }
  // Along the axis the middle of the region is taken, which between two children is halfway
  // between their offsets.
  const { y } = centerOf(frame.tRect(rectOf(dropTarget.region)))
  return makeDropIndicatorView(context, frame.rPoint({ x, y }), side)
}
