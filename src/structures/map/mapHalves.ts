import { requireValue } from '../../document/requireValue'
import type { Branch, Spacings } from '../../layout/figures/branch'
import type { BranchContext, TopicContext } from '../../layout/figures/topicContext'
import type { TopicFigure } from '../../layout/figures/topicFigure'
import { allocationGroupIndexes, mergeAllocationLists } from '../../layout/ranges/childRanges'
import { zeroInsets } from '../../toolkit/geometry/insets'
import type { Point } from '../../toolkit/geometry/point'
import { MapStructureClass } from '../../toolkit/vocabulary/structureClasses'
import { TopicClass } from '../../toolkit/vocabulary/topicClass'
import { computeFoldButtonMetrics } from '../connections/foldButtons'
import { spacingsForTopic } from '../placement/branchSpacing'
import { calloutOffsetForTopic } from '../placement/calloutPlacement'
import { stackChildBranches } from '../placement/childPlacement'

/** How the main topics on one side follow one another: clockwise around the map. */
export interface MapSide {
  readonly primaryGrowthDirection: 'left' | 'right'
  readonly secondaryGrowthDirection: 'up' | 'down'
  readonly passiveGrowthDirectionForEachChildTopic: 'left' | 'right'
}

export const RIGHT_SIDE: MapSide = {
  primaryGrowthDirection: 'right',
  secondaryGrowthDirection: 'down',
  passiveGrowthDirectionForEachChildTopic: 'right',
}

export const LEFT_SIDE: MapSide = {
  primaryGrowthDirection: 'left',
  secondaryGrowthDirection: 'up',
  passiveGrowthDirectionForEachChildTopic: 'left',
}

/** Places the first main topics on the right, from the top, and the others on the left, from the bottom. */
export function computeMapBranch(context: BranchContext): Branch {
  const { node, topicFigure } = context
  const spacings = spacingsForTopic(context)
  const countOfFirstHalf = countOfRightHalf(context, spacings, ({ branch }) => branch.bounds.height)
  const stacked = layoutMapHalves(context, countOfFirstHalf, spacings)
  const offsets = topicFigure.viewAttributes.isFreePositioningEnabled ? withStoredPositions(context, stacked) : stacked
  return {
    ...spacings,
    offsetForChildTopicById: offsets,
    calloutOffset: calloutOffsetForTopic(context, offsets, { secondaryGrowthDirection: 'radial' }),
    foldButtonMetrics: computeFoldButtonMetrics(context),
    bounds: node.nodeView,
    countOfFirstHalf,
  }
}

/** Whether the branch is that of a map, with its children on two sides. */
export function hasCountOfFirstHalf(branch: Branch): branch is Branch & { readonly countOfFirstHalf: number } {
  return typeof branch.countOfFirstHalf === 'number'
}

export function isUnbalancedMap(structureClass: string | null): boolean {
  return (
    structureClass === MapStructureClass.MapUnbalanced || structureClass === MapStructureClass.MapUnbalancedSymmetric
  )
}

/** How far apart the outer main topics of one side must be at least. */
export function minimumBaselineLengthForMap(structureClass: string | null): number {
  return structureClass === MapStructureClass.MapUnbalancedSymmetric ? 0 : 130
}

/** How many main topics stand on the right, given how high the branch of each is. */
export function countOfRightHalf(
  { topicFigure, sheetFigure }: TopicContext,
  { minorSpacing }: Pick<Spacings, 'minorSpacing'>,
  heightOf: (child: TopicFigure) => number,
): number {
  const { visibleChildrenTopics, boundaryAllocationStackForChildTopicById, summaryAllocationStackForChildTopicById } =
    topicFigure.viewAttributes
  const groups = allocationGroupIndexes(
    visibleChildrenTopics,
    mergeAllocationLists(boundaryAllocationStackForChildTopicById, summaryAllocationStackForChildTopicById),
  )
  const storedCount = topicFigure.modelAttributes.countOfFirstHalfChildrenTopicsForUnbalancedMap
  if (storedCount !== null && isUnbalancedMap(topicFigure.extendedAttributes.desiredStructureClass)) {
    return countOfLeadingRunWithout(groups, storedCount)
  }
  const heights = visibleChildrenTopics.map(id => heightOf(requireValue(sheetFigure.topicFigureByTopicId.get(id))))
  return countOfRightSideBranches(heights, groups, minorSpacing)
}

/**
 * How many main topics stand on the right when the user has set a count: at least so many, and as many more as it
 * takes not to tear a group apart. `groups` numbers the groups of the main topics that must stay together.
 */
export function countOfLeadingRunWithout(groups: readonly number[], storedCount: number): number {
  // Topics may have gone since the count was stored, and the text in the document may be anything.
  const count = Math.min(Math.max(storedCount, 0), groups.length)
  if (count === 0) return 0
  for (let cut = count; cut < groups.length; cut++) {
    if (groups[cut] !== groups[cut - 1]) return cut
  }
  return count
}

/**
 * How many main topics stand on the right so that both sides are about equally high. Topics are taken alternately from
 * the front for the right side and from the back for the left, always for the lower side, and in whole groups.
 */
export function countOfRightSideBranches(
  heights: readonly number[],
  groups: readonly number[],
  minorSpacing: number,
): number {
  let front = 0
  let back = heights.length - 1
  let rightHeight = 0
  let leftHeight = 0
  while (front <= back) {
    if (rightHeight > leftHeight) {
      do {
        leftHeight += (leftHeight > 0 ? minorSpacing : 0) + heights[back]!
        back -= 1
      } while (front <= back && groups[back] === groups[back + 1])
    } else {
      do {
        rightHeight += (rightHeight > 0 ? minorSpacing : 0) + heights[front]!
        front += 1
      } while (front <= back && groups[front] === groups[front - 1])
    }
  }
  return front < 2 && startsWithTwoLowBranches(heights, groups) ? 2 : front
}

/** A map begins on the right: its second topic stays below the first one unless one of them is high. */
function startsWithTwoLowBranches(heights: readonly number[], groups: readonly number[]): boolean {
  const [first, second] = heights
  if (first === undefined || second === undefined) return false
  const limit = makeRightSideThreshold(heights.length)
  return first < limit && second < limit && groups[1] !== groups[2]
}

export function makeRightSideThreshold(countOfBranches: number): number {
  return 180 * (Math.log(countOfBranches) + 1)
}

export function splitListAt<Item>(list: readonly Item[], index: number): readonly [readonly Item[], readonly Item[]] {
  return [list.slice(0, index), list.slice(index)]
}

function layoutMapHalves(
  context: BranchContext,
  countOfFirstHalf: number,
  { majorSpacing, minorSpacing }: Spacings,
): ReadonlyMap<string, Point> {
  const { node, topicFigure } = context
  const { visibleChildrenTopics, enableOutwardOffset, isFreePositioningEnabled } = topicFigure.viewAttributes
  const [rightHalf, leftHalf] = splitListAt(visibleChildrenTopics, countOfFirstHalf)
  const stack = (children: readonly string[], side: MapSide) =>
    stackChildBranches(context, children, node.nodeView, {
      ...side,
      majorSpacing,
      minorSpacing,
      enableOutwardOffset,
      minimumBaselineLength: minimumBaselineLengthForMap(topicFigure.extendedAttributes.desiredStructureClass),
      thresholdDistanceForBaselineSnapping:
        topicFigure.modelAttributes.primaryClass === TopicClass.CentralTopic ? 50 : 25,
      ...(isFreePositioningEnabled && {
        computeCustomIndent: (childId, _node, _branch, frame) => {
          const x = positionOf(context, childId)?.x ?? 0
          const isOnOtherSide = side === RIGHT_SIDE ? x < 0 : x > 0
          // A topic that was dragged across the map doesn't push the ones that it left outwards.
          return isOnOtherSide
            ? frame.tInsets(topicFigure.outerPaddingsForChildTopicById.get(childId) ?? zeroInsets).left
            : null
        },
      }),
    })
  return new Map([...stack(rightHalf, RIGHT_SIDE), ...stack(leftHalf, LEFT_SIDE)])
}

function withStoredPositions(context: BranchContext, offsets: ReadonlyMap<string, Point>): ReadonlyMap<string, Point> {
  return new Map(Array.from(offsets, ([id, offset]) => [id, positionOf(context, id) ?? offset]))
}

function positionOf({ sheetFigure }: BranchContext, topicId: string): Point | null {
  return requireValue(sheetFigure.topicFigureByTopicId.get(topicId)).modelAttributes.position
}
