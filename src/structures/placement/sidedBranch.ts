import { requireValue } from '../../basics/existence'
import type { Point } from '../../basics/geometry/point'
import { bottomOf, type Rect } from '../../basics/geometry/rect'
import type { Transposer } from '../../basics/geometry/transposer'
import type { Branch, Spacings } from '../../layout/figures/branch'
import type { BranchContext } from '../../layout/figures/topicContext'
import {
  arePerpendicularDirections,
  assertLinearGrowthDirection,
  clockwiseGrowthDirection,
  oppositeGrowthDirection,
} from '../../layout/queries/growthDirections'
import { type AllocationLists, allocationGroupIndexes, mergeAllocationLists } from '../../layout/ranges/childRanges'
import type { LinearGrowthDirection } from '../../toolkit/vocabulary/growthDirection'
import { computeFoldButtonMetrics } from '../connections/foldButtons'
import { spacingsForTopic } from './branchSpacing'
import { calloutOffsetForTopic } from './calloutPlacement'
import { childInFrame } from './childInFrame'
import { foldPointBeyond, stackFrameFor } from './growthFrames'

export interface SidedStackingOptions {
  readonly primaryGrowthDirection: LinearGrowthDirection
  readonly secondaryGrowthDirection: LinearGrowthDirection
  /** From the topic to its children, along the axis. */
  readonly majorSpacing: number
  readonly minorSpacing: number
  /** From the axis to the children. */
  readonly baseIndent?: number
  readonly contentAlign?: 'nodeEdge' | 'branchEdge'
}

export interface SidedBranchOptions extends Partial<SidedStackingOptions> {
  readonly passiveGrowthDirectionForFirstChildTopic?: LinearGrowthDirection
  readonly spacings?: Spacings
}

/**
 * A branch whose children stand on both sides of an axis that goes on where the topic grows:
 *
 *        topic
 *          ├── first child
 *     ─────┤
 *          ├── third child
 */
export function computeSidedChildOffsets(
  context: BranchContext,
  {
    spacings = spacingsForTopic(context),
    passiveGrowthDirectionForFirstChildTopic = 'right',
    ...options
  }: SidedBranchOptions = {},
): Branch {
  const { node, topicFigure } = context
  const stacking: SidedStackingOptions = {
    primaryGrowthDirection: assertLinearGrowthDirection(topicFigure.layoutFactors.primaryGrowthDirection),
    secondaryGrowthDirection: 'down',
    majorSpacing: spacings.majorSpacing,
    minorSpacing: spacings.minorSpacing,
    baseIndent: spacings.majorSpacing,
    ...options,
  }
  const offsets = stackSidedChildren(context, topicFigure.viewAttributes.visibleChildrenTopics, node.nodeView, stacking)
  return {
    ...spacings,
    offsetForChildTopicById: offsets,
    calloutOffset: calloutOffsetForTopic(context, offsets, {
      secondaryGrowthDirection: stacking.secondaryGrowthDirection,
      passiveGrowthDirectionForEachChildTopic: passiveGrowthDirectionForFirstChildTopic,
    }),
    foldButtonMetrics: computeFoldButtonMetrics(context),
    bounds: node.nodeView,
  }
}

/** One side of the axis while it is being filled, in the frame in which the axis runs down and the side is on the right. */
interface Side {
  readonly frame: Transposer
  readonly opposite: LinearGrowthDirection
  readonly indent: number
  isEmpty: boolean
  /** Where the next branch and the next node may start at the earliest. */
  nextBranchStart: number
  nextNodeStart: number
}

/**
 * Places children on the sides that the topic's layout factors give them. Each starts behind the one before it on its
 * own side, and its node behind the anchor point of the one before it on the other side.
 */
export function stackSidedChildren(
  context: BranchContext,
  childIds: readonly string[],
  parentRect: Rect,
  options: SidedStackingOptions,
): ReadonlyMap<string, Point> {
  if (childIds.length === 0) return new Map()
  const { primaryGrowthDirection: primary, secondaryGrowthDirection: secondary, majorSpacing, minorSpacing } = options
  if (arePerpendicularDirections(primary, secondary)) {
    throw new Error(
      `Illegal Arguments: secondaryGrowthDirection(${secondary}) is NOT allowed when computing topic offsets in a "Sided Topic Branch" with primaryGrowthDirection(${primary}).`,
    )
  }
  const sideOfChild = sidesOfChildren(context, childIds, secondary)

  const pointOnAxis = foldPointBeyond(parentRect, primary, majorSpacing)
  const sides = new Map(
    sidesOfAxis(secondary).map(side => {
      const frame = stackFrameFor(secondary, side)
      const start = frame.tPoint(pointOnAxis).y
      const ownChildren = childIds.filter(id => sideOfChild.get(id) === side)
      const state: Side = {
        frame,
        opposite: oppositeGrowthDirection(side),
        indent: indentOfSide(context, ownChildren, frame, options),
        isEmpty: true,
        nextBranchStart: start,
        nextNodeStart: start,
      }
      return [side, state]
    }),
  )

  const places: { readonly id: string; readonly frame: Transposer; readonly x: number; readonly y: number }[] = []
  const start = requireValue(sides.get(clockwiseGrowthDirection(secondary))).nextBranchStart
  let end = start
  for (const id of childIds) {
    const side = requireValue(sides.get(requireValue(sideOfChild.get(id))))
    const { nodeRect, extent, margins } = childInFrame(context, id, side.frame)
    const y =
      Math.max(side.nextBranchStart - extent.y, side.nextNodeStart - nodeRect.y) + (side.isEmpty ? 0 : margins.top)
    const alignedRect = options.contentAlign === 'branchEdge' ? extent : nodeRect
    places.push({ id, frame: side.frame, x: side.indent - alignedRect.x, y })
    side.isEmpty = false
    side.nextBranchStart = y + bottomOf(extent) + minorSpacing + margins.bottom
    requireValue(sides.get(side.opposite)).nextNodeStart = y + minorSpacing
    end = Math.max(end, y + bottomOf(extent))
  }
  // A stack that runs back towards the topic ends where it would otherwise start.
  const shift = secondary === oppositeGrowthDirection(primary) ? end - start : 0
  return new Map(places.map(({ id, frame, x, y }) => [id, frame.rPoint({ x, y: y - shift })]))
}

function indentOfSide(
  context: BranchContext,
  childIds: readonly string[],
  frame: Transposer,
  { baseIndent = 0, contentAlign }: SidedStackingOptions,
): number {
  let indent = 0
  for (const id of childIds) {
    const { nearRoom, nodeRect, branchRect } = childInFrame(context, id, frame)
    indent = Math.max(indent, nearRoom + (contentAlign === 'branchEdge' ? 0 : nodeRect.x - branchRect.x))
  }
  return baseIndent + indent
}

/** The side that lies clockwise from the direction of the axis, then the other one. */
function sidesOfAxis(secondary: LinearGrowthDirection): readonly [LinearGrowthDirection, LinearGrowthDirection] {
  const clockwise = clockwiseGrowthDirection(secondary)
  return [clockwise, oppositeGrowthDirection(clockwise)]
}

/** The side of each child; fails for one that grows along the axis. */
export function sidesOfChildren(
  { topicFigure }: Pick<BranchContext, 'topicFigure'>,
  childIds: readonly string[],
  secondary: LinearGrowthDirection,
  directions = topicFigure.layoutFactors.passiveGrowthDirectionForChildTopicById,
): ReadonlyMap<string, LinearGrowthDirection> {
  const [clockwise, other] = sidesOfAxis(secondary)
  return new Map(
    childIds.map(id => {
      const side = directions.get(id)
      if (side === clockwise || side === other) return [id, side]
      throw new Error(
        `Illegal Arguments: passiveGrowthDirectionForChildTopicById contains direction other than "${other}" or "${clockwise}".`,
      )
    }),
  )
}

/** Alternates between the sides, but keeps together what one boundary or summary covers. */
export function sidesForChildrenByAllocation(
  children: readonly string[],
  boundaryAllocations: AllocationLists,
  summaryAllocations: AllocationLists,
  firstSide: LinearGrowthDirection,
): ReadonlyMap<string, LinearGrowthDirection> {
  const groups = allocationGroupIndexes(children, mergeAllocationLists(boundaryAllocations, summaryAllocations))
  return new Map(
    children.map((id, index) => [id, groups[index]! % 2 === 0 ? firstSide : oppositeGrowthDirection(firstSide)]),
  )
}
