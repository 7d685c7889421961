import type { Point } from '../../basics/geometry/point'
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
import { hasCountOfFirstHalf, isUnbalancedMap } from './mapHalves'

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

/** New main topics fill the right side up to this number and then go to the left, unless they are placed. */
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
  const map = unbalancedMapFigure(previousFigure, parentId)
  if (!parent || !map) return withoutStaleCount(sheet, parentId)

  const others = parent.children.filter(({ id }) => !newChildIds.includes(id))
  const formerCount = Math.min(rightCountOf(parent, others, map), others.length)
  const joins = joinsRightSide(parent, map, formerCount, formerCount === others.length, placement)
  const count = joins ? formerCount + newChildIds.length : formerCount
  return count === readUnbalancedRightCount(parent) ? sheet : withRightCount(parent, count).ownerSheet
}

function joinsRightSide(
  parent: TopicView,
  map: TopicFigure,
  rightCount: number,
  isLeftSideEmpty: boolean,
  { before, after, insertPoint }: NewTopicsPlacement,
): boolean {
  if (insertPoint) return insertPoint.x >= map.anchorPoint.x
  if (before !== undefined) return map.modelAttributes.childrenTopics.indexOf(before) < rightCount
  if (after !== undefined) {
    const rightHalf = rightHalfOf(map)
    const opensLeftSide = rightCount === FULL_RIGHT_SIDE && isLeftSideEmpty && rightHalf.at(-1) === after
    const isFirstOnTheLeft = rightCount >= FULL_RIGHT_SIDE && parent.children[rightCount]?.id === after
    return !opensLeftSide && !isFirstOnTheLeft && rightHalf.includes(after)
  }
  // Behind a topic on the left, only the left side has a place.
  return rightCount < FULL_RIGHT_SIDE && isLeftSideEmpty
}

/** To be called before topics leave their parents, with the figure of the sheet as it still is. */
export function adjustUnbalancedRightCount(
  sheet: SheetView,
  topicIds: readonly string[],
  previousFigure: FigureWithTopics | null,
): SheetView {
  const leaving = new Set(topicIds)
  const countByParentId = new Map<string, number | null>()
  for (const id of leaving) {
    const topic = sheet.query({ id })?.asTopic()
    const parent = topic && topic.topicType !== TopicType.Detached ? topic.parentTopic : null
    const map = parent && unbalancedMapFigure(previousFigure, parent.id)
    const known = parent && countByParentId.get(parent.id)
    if (parent && hasStaleCount(parent)) countByParentId.set(parent.id, null)
    if (!map || known === null) continue
    // A map that is left empty begins anew: it would send all that is pasted into it to one side.
    if (parent.children.every(child => leaving.has(child.id))) countByParentId.set(parent.id, null)
    else if (rightHalfOf(map).includes(id)) {
      countByParentId.set(parent.id, Math.max(0, (known ?? rightCountOf(parent, parent.children, map)) - 1))
    }
  }

  return withRightCounts(sheet, countByParentId)
}

/**
 * To be called after topics have been pasted behind all other children. They don't all go to the left of a map that has
 * nothing there yet: as many as both sides need to be even stay on the right.
 */
export function countPastedTopics(sheet: SheetView, parentId: string, countOfPasted: number): SheetView {
  const parent = sheet.query({ id: parentId })?.asTopic()
  const storedCount = parent && readUnbalancedRightCount(parent)
  if (!parent || typeof storedCount !== 'number' || hasStaleCount(parent)) return withoutStaleCount(sheet, parentId)
  const { length } = parent.children
  const formerLength = length - countOfPasted
  const evenCount = Math.ceil(length / 2)
  const isSpread = storedCount >= formerLength && evenCount > formerLength
  return isSpread ? withRightCounts(sheet, new Map([[parentId, evenCount]])) : sheet
}

/** In another structure nobody counts on: when it is a map again, the old number would send nearly all to the left. */
function withoutStaleCount(sheet: SheetView, parentId: string): SheetView {
  const parent = sheet.query({ id: parentId })?.asTopic()
  return parent && hasStaleCount(parent) ? withRightCounts(sheet, new Map([[parentId, null]])) : sheet
}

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
      return {
        provider: UNBALANCED_MAP_EXTENSION,
        extension: count === null ? null : unbalancedMapExtensionFor(count),
      }
    })
    .commit()
  return changed.primaryOwnerSheet ?? sheet
}

/** The stored count, and the topics that a boundary or a summary keeps on the right beyond it; else what the map shows. */
function rightCountOf(parent: TopicView, children: readonly TopicView[], map: TopicFigure): number {
  const storedCount = readUnbalancedRightCount(parent)
  if (storedCount === null) return countOfRightChildren(map)
  const kept = new Set(rightHalfOf(map).slice(map.modelAttributes.countOfFirstHalfChildrenTopicsForUnbalancedMap ?? 0))
  let count = storedCount
  while (kept.has(children[count]?.id ?? '')) count += 1
  return count
}

function withRightCount(topic: TopicView, count: number): TopicView {
  return topic.asMutable().extensionBy(UNBALANCED_MAP_EXTENSION, unbalancedMapExtensionFor(count)).commit()
}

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
function rightHalfOf({ viewAttributes, branch }: TopicFigure): readonly string[] {
  return viewAttributes.visibleChildrenTopics.slice(0, branch.countOfFirstHalf)
}

function countOfRightChildren(map: TopicFigure): number {
  const { childrenTopics } = map.modelAttributes
  return rightHalfOf(map).filter(id => childrenTopics.includes(id)).length
}
