import { requireValue } from '../../basics/existence'
import { zeroInsets } from '../../basics/geometry/insets'
import type { Point } from '../../basics/geometry/point'
import { countKeepingSides } from '../../document/views/unbalancedMap'
import type { Branch, Spacings } from '../../layout/figures/branch'
import type { BranchContext, TopicContext } from '../../layout/figures/topicContext'
import type { TopicFigure } from '../../layout/figures/topicFigure'
import { allocationGroupIndexes, mergeAllocationLists } from '../../layout/ranges/childRanges'
import { isInProgress } from '../../layout/topic/storedTopicFigure'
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
  const countOfFirstHalf = countOfRightHalf(context, spacings)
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

/**
 * How many main topics are expected on the right before it is known how high their branches are: as many as before, and
 * in a new map as many as their topics let expect.
 */
export function expectedCountOfRightHalf(context: TopicContext): number {
  const { topicId, topicFigure, sheetFigure, outdatedSheetFigureRef } = context
  const correction = isInProgress(sheetFigure) ? sheetFigure.expectedHalves.correctionFor(topicId) : null
  if (correction !== null) return correction
  const groups = groupsOfMainTopics(topicFigure)
  const storedCount = storedCountOf(topicFigure, groups)
  if (storedCount !== null) return storedCount
  const { current, complete } = outdatedSheetFigureRef
  const former = (current ?? complete)?.topicFigureByTopicId.get(topicId)
  const children = topicFigure.viewAttributes.visibleChildrenTopics
  if (former && hasCountOfFirstHalf(former.branch)) return countLikeBefore(former, children, children.length / 2)
  const countsOfTopics = mainTopicsOf(context).map(({ stats }) => stats.aggregatedCountOfTopics)
  return usualCountOfRightHalf(countsOfTopics, groups)
}

/** How many main topics stand on the right of a map that divides itself, by how many topics each branch has. */
export function usualCountOfRightHalf(countsOfTopics: readonly number[], groups: readonly number[]): number {
  return countOfRightSideBranches(
    countsOfTopics.map(count => 30 * count),
    groups,
    0,
  )
}

/**
 * How many main topics stand on the right. The coordinate pass decides it, by the heights of the branches; that one run
 * comes to another number than it expected has it begin anew, and then the number holds.
 */
function countOfRightHalf(context: BranchContext, { minorSpacing }: Spacings): number {
  const { topicId, topicFigure, sheetFigure, layoutIntent, computedBranch } = context
  const expectedCount = topicFigure.layoutFactors.countOfFirstHalf ?? 0
  if (layoutIntent === 'validate') return computedBranch?.().countOfFirstHalf ?? expectedCount
  if (layoutIntent !== 'coordinate' || !isInProgress(sheetFigure)) return expectedCount
  const { expectedHalves } = sheetFigure
  if (expectedHalves.correctionFor(topicId) !== null) return expectedCount

  const groups = groupsOfMainTopics(topicFigure)
  const storedCount = storedCountOf(topicFigure, groups)
  const mainTopics = [
    topicFigure.extendedAttributes.desiredStructureClass,
    ...topicFigure.viewAttributes.visibleChildrenTopics,
    ...groups,
  ].join(' ')
  const lastCount = expectedHalves.lastDivisionOf(mainTopics)
  const count = storedCount ?? countByHeights(context, groups, minorSpacing, lastCount)
  if (storedCount === null) expectedHalves.noteDivision(mainTopics, count)
  if (count !== expectedCount) expectedHalves.correct(topicId, count)
  return count
}

/**
 * While a map is edited, its main topics stay on their sides: in a balanced one until another division is clearly better,
 * in an unbalanced one unless it is continued. `lastCount` is the one that it has had with the same topics: after an undo
 * they are back on their sides.
 */
function countByHeights(
  context: BranchContext,
  groups: readonly number[],
  minorSpacing: number,
  lastCount: number | null,
): number {
  const { topicId, topicFigure, outdatedSheetFigureRef } = context
  const heights = mainTopicsOf(context).map(({ branch }) => branch.bounds.height)
  const balancedCount = countOfRightSideBranches(heights, groups, minorSpacing)
  const former = outdatedSheetFigureRef.complete?.topicFigureByTopicId.get(topicId)
  if (!former) return balancedCount

  const isUnbalanced = isUnbalancedMap(topicFigure.extendedAttributes.desiredStructureClass)
  const wasUnbalanced = isUnbalancedMap(former.extendedAttributes.desiredStructureClass)
  const isOfSameKind = hasCountOfFirstHalf(former.branch) && (isUnbalanced || !wasUnbalanced)
  if (lastCount === null && !isOfSameKind) return balancedCount

  const { visibleChildrenTopics } = topicFigure.viewAttributes
  const formerCount = lastCount ?? countLikeBefore(former, visibleChildrenTopics, balancedCount)
  // What the assistant writes comes last and is not counted: it must not all go to the left.
  const isContinued =
    lastCount === null && !former.viewAttributes.visibleChildrenTopics.includes(visibleChildrenTopics.at(-1) ?? '')
  if (isUnbalanced && !isContinued) return countOfLeadingRunWithout(groups, formerCount)

  const tearsGroup = formerCount > 0 && groups[formerCount] === groups[formerCount - 1]
  if (tearsGroup) return balancedCount
  const heightWith = (count: number) =>
    Math.max(...splitListAt(heights, count).map(half => half.reduce((sum, height) => sum + height + minorSpacing, 0)))
  return heightWith(balancedCount) < CLEARLY_BETTER * heightWith(formerCount) ? balancedCount : formerCount
}

/** A map that becomes lower by a fifth is worth that a topic jumps to the other side. */
const CLEARLY_BETTER = 0.8

function countLikeBefore(former: TopicFigure, children: readonly string[], preferredCount: number): number {
  const { branch, viewAttributes } = former
  const formerSides = new Map(
    viewAttributes.visibleChildrenTopics.map((id, index) => [id, index < (branch.countOfFirstHalf ?? 0)]),
  )
  return countKeepingSides(children, id => formerSides.get(id), preferredCount)
}

const mainTopicsOf = ({ topicFigure, sheetFigure }: TopicContext): readonly TopicFigure[] =>
  topicFigure.viewAttributes.visibleChildrenTopics.map(id => requireValue(sheetFigure.topicFigureByTopicId.get(id)))

/** For each main topic the number of its group: boundaries and summaries keep theirs on one side. */
function groupsOfMainTopics({ viewAttributes }: TopicFigure): readonly number[] {
  const { visibleChildrenTopics, boundaryAllocationStackForChildTopicById, summaryAllocationStackForChildTopicById } =
    viewAttributes
  return allocationGroupIndexes(
    visibleChildrenTopics,
    mergeAllocationLists(boundaryAllocationStackForChildTopicById, summaryAllocationStackForChildTopicById),
  )
}

/** Null where the map divides its topics itself. */
function storedCountOf({ modelAttributes, extendedAttributes }: TopicFigure, groups: readonly number[]): number | null {
  const count = modelAttributes.countOfFirstHalfChildrenTopicsForUnbalancedMap
  return count !== null && isUnbalancedMap(extendedAttributes.desiredStructureClass)
    ? countOfLeadingRunWithout(groups, count)
    : null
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
  return groups.length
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
          // A topic that was dragged across the map doesn't push the ones that it left outwards: its near side changed.
          return isOnOtherSide
            ? frame.tInsets(topicFigure.outerPaddingsForChildTopicById.get(childId) ?? zeroInsets).right
            : null
        },
      }),
    })
  return new Map([...stack(rightHalf, RIGHT_SIDE), ...stack(leftHalf, LEFT_SIDE)])
}

function withStoredPositions(context: BranchContext, offsets: ReadonlyMap<string, Point>): ReadonlyMap<string, Point> {
  return new Map(Array.from(offsets, ([id, offset]) => [id, positionOf(context, id) ?? offset]))
}

/** Where the user has put a main topic. */
export function positionOf({ sheetFigure }: TopicContext, topicId: string): Point | null {
  return requireValue(sheetFigure.topicFigureByTopicId.get(topicId)).modelAttributes.position
}
