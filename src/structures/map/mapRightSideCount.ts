import { compactMap } from '../../basics/existence'
import type { Point } from '../../basics/geometry/point'
import { allTopicsWithin } from '../../document/views/queries/traversal'
import type { SheetView } from '../../document/views/sheetView'
import type { TopicView } from '../../document/views/topicView'
import {
  readUnbalancedRightCount,
  UNBALANCED_MAP_EXTENSION,
  unbalancedMapExtensionFor,
} from '../../document/views/unbalancedMap'
import { TopicType } from '../../document/vocabulary/topicType'
import type { SheetFigure } from '../../layout/figures/sheetFigure'
import type { TopicFigure } from '../../layout/figures/topicFigure'
import { allocationGroupIndexes, rangeMembershipByChild } from '../../layout/ranges/childRanges'
import { countOfLeadingRunWithout, hasCountOfFirstHalf, isUnbalancedMap, usualCountOfRightHalf } from './mapHalves'

// The document stores how many main topics of an unbalanced map stand on the right. These functions keep the number in
// step with edits, so that no other topic jumps to the other side.

type FigureWithTopics = Pick<SheetFigure, 'topicFigureByTopicId'>

/** Where the user has put new topics; empty when they just joined at the end. */
export interface NewTopicsPlacement {
  readonly before?: string
  readonly after?: string
  /** In sheet coordinates. */
  readonly insertPoint?: Point
}

/** The first main topics go to the right, and later ones to the left. */
const FULL_RIGHT_SIDE = 3

/** To be called after new topics have joined a parent, with the figure of the sheet from before. */
export function writeUnbalancedRightCount(
  sheet: SheetView,
  newChildIds: readonly string[],
  previousFigure: FigureWithTopics | null,
  parentId: string,
  placement: NewTopicsPlacement = {},
): SheetView {
  const parent = sheet.query({ id: parentId })?.asTopic()
  if (!parent) return sheet
  const map = unbalancedMapFigure(previousFigure, parentId)
  if (!map) return hasStaleCount(parent) ? withRightCounts(sheet, new Map([[parentId, null]])) : sheet

  const newIds = new Set(newChildIds)
  const formerCount = rightCountOf(parent, map, newIds)
  const countOfJoining = countOfNewOnTheRight(parent, map, newIds, formerCount, placement)
  const storedCount = readUnbalancedRightCount(parent)
  // Topics that only a boundary keeps on the right go back when it goes, unless they must be counted.
  const count = countOfJoining > 0 ? formerCount + countOfJoining : Math.min(storedCount ?? formerCount, formerCount)
  return count === storedCount ? sheet : withRightCounts(sheet, new Map([[parentId, count]]))
}

/** The order of the topics decides. There is a choice only behind the last one on the right. */
function countOfNewOnTheRight(
  parent: TopicView,
  map: TopicFigure,
  newIds: ReadonlySet<string>,
  rightCount: number,
  { after, insertPoint }: NewTopicsPlacement,
): number {
  const ids = childIdsOf(parent)
  const index = ids.findIndex(id => newIds.has(id))
  const countOfNew = ids.filter(id => newIds.has(id)).length
  const isLeftSideEmpty = rightCount + countOfNew === ids.length
  const allIf = (joins: boolean) => (joins ? countOfNew : 0)

  if (index !== rightCount) return allIf(index < rightCount)
  if (insertPoint) return allIf(insertPoint.x >= map.anchorPoint.x)
  if (after !== undefined) return allIf(!isLeftSideEmpty || rightCount !== FULL_RIGHT_SIDE)
  if (!isLeftSideEmpty) return 0
  if (countOfNew === 1) return allIf(rightCount < FULL_RIGHT_SIDE)
  // A whole list stands on both sides.
  const countsOfTopics = parent.children.map(child => [...allTopicsWithin([child])].length)
  return Math.max(0, usualCountOfRightHalf(countsOfTopics, groupsOfChildren(parent)) - rightCount)
}

/** To be called before topics leave their parents, with the figure of the sheet as it still is. */
export function adjustUnbalancedRightCount(
  sheet: SheetView,
  topicIds: readonly string[],
  previousFigure: FigureWithTopics | null,
): SheetView {
  const leaving = new Set(topicIds)
  const parents = compactMap(topicIds, id => {
    const topic = sheet.query({ id })?.asTopic()
    return topic && topic.topicType !== TopicType.Detached ? topic.parentTopic : null
  })
  const countByParentId = new Map<string, number | null>()
  for (const parent of new Map(parents.map(parent => [parent.id, parent])).values()) {
    const map = unbalancedMapFigure(previousFigure, parent.id)
    const stays = ({ id }: TopicView) => !leaving.has(id)
    if (map && parent.children.some(stays)) {
      const formerCount = rightCountOf(parent, map)
      const count = parent.children.slice(0, formerCount).filter(stays).length
      if (count !== formerCount) countByParentId.set(parent.id, count)
    } else if (map || hasStaleCount(parent)) {
      // A map that is left empty begins anew: it would send all that is written into it to one side.
      countByParentId.set(parent.id, null)
    }
  }
  return withRightCounts(sheet, countByParentId)
}

/** In another structure nobody counts on: when it is a map again, the old number would send nearly all to the left. */
function hasStaleCount(parent: TopicView): boolean {
  const { structureClass } = parent
  return !!structureClass && !isUnbalancedMap(structureClass) && readUnbalancedRightCount(parent) !== null
}

/**
 * To be called after topics have got another structure, with their figures from before: what a map has balanced itself
 * stays as it is when it no longer does so, whatever count it had stored earlier.
 */
export function keepBalancedSides(sheet: SheetView, formerFigures: readonly TopicFigure[]): SheetView {
  const countById = new Map<string, number>()
  for (const figure of formerFigures) {
    const wasBalanced =
      hasCountOfFirstHalf(figure.branch) && !isUnbalancedMap(figure.extendedAttributes.desiredStructureClass)
    const structureClass = sheet.query({ id: figure.topicId })?.asTopic()?.structureClass ?? null
    if (wasBalanced && isUnbalancedMap(structureClass)) countById.set(figure.topicId, countOfRightChildren(figure))
  }
  return withRightCounts(sheet, countById)
}

/** Null for a map that has no count any more. */
function withRightCounts(sheet: SheetView, countById: ReadonlyMap<string, number | null>): SheetView {
  const maps = sheet.queryList(Array.from(countById.keys(), id => ({ id }))).asTopics()
  if (!maps) return sheet
  const changed = maps
    .asMutable()
    .mapExtensionBy(id => {
      const count = countById.get(id) ?? null
      const extension = count === null ? null : unbalancedMapExtensionFor(count)
      return { provider: UNBALANCED_MAP_EXTENSION, extension }
    })
    .commit()
  return changed.primaryOwnerSheet ?? sheet
}

/**
 * How many of the topics that aren't new stand on the right: the stored count, and what a boundary or a summary keeps
 * there beyond it; else what the map shows.
 */
function rightCountOf(parent: TopicView, map: TopicFigure, newIds: ReadonlySet<string> = new Set()): number {
  const ids = childIdsOf(parent)
  const groups = groupsOfChildren(parent).filter((_, index) => !newIds.has(ids[index]!))
  const storedCount = readUnbalancedRightCount(parent)
  return storedCount === null
    ? Math.min(countOfRightChildren(map), groups.length)
    : countOfLeadingRunWithout(groups, storedCount)
}

/** As the layout finds them in the figure. */
function groupsOfChildren(parent: TopicView): readonly number[] {
  const ids = childIdsOf(parent)
  return allocationGroupIndexes(ids, rangeMembershipByChild([...parent.boundaries, ...parent.summaries], ids))
}

const childIdsOf = ({ internalElement }: TopicView): readonly string[] => internalElement.children ?? []

/** The figure of a topic whose children stand on the two sides of an unbalanced map; null for any other topic. */
function unbalancedMapFigure(sheetFigure: FigureWithTopics | null, topicId: string): TopicFigure | null {
  const figure = sheetFigure?.topicFigureByTopicId.get(topicId)
  return figure &&
    isUnbalancedMap(figure.extendedAttributes.desiredStructureClass) &&
    hasCountOfFirstHalf(figure.branch)
    ? figure
    : null
}

// Not by the direction in which the topics themselves grow: an org chart on the right side grows down.
function countOfRightChildren({ modelAttributes, viewAttributes, branch }: TopicFigure): number {
  const rightHalf = viewAttributes.visibleChildrenTopics.slice(0, branch.countOfFirstHalf)
  return rightHalf.filter(id => modelAttributes.childrenTopics.includes(id)).length
}
