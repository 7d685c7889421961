/*
 * Moves topics within a sheet to a place among the attached or detached children of a topic,
 * together with the summaries and boundaries that belong to them. Planning reads the unchanged
 * workbook and records who leaves which parent and which ranged elements come along. Applying
 * first takes everything out of the old parents, then inserts the topics, and then settles ranges,
 * layers and numbering. Ranges in the plan are positions in its list of topics, not child indexes,
 * until they are placed under the new parent.
 */
import { requireValue } from '../../../basics/existence'
import { TopicType } from '../../vocabulary/topicType'
import {
  inSameSheet,
  ownerSheetIdOf,
  resolveSelector,
  setElementField,
  sheetElementOf,
  topicElementOf,
} from '../access'
import type { RepositoryDraft } from '../draft'
import type {
  BoundaryElement,
  BoundaryRangeType,
  InsertPosition,
  Repository,
  Selector,
  TopicElement,
} from '../elements'
import { findUpwards } from '../findUpwards'
import { parentTopicIdOf, setIndex, topicTypeOf } from '../indexes'
import { renumberChildren } from '../order/childNumbering'
import { insertAtIndex, insertIndexFor, without } from '../order/insertPosition'
import {
  type ChildRange,
  isAroundParent,
  type RangedList,
  rangedElementOf,
  rangeOf,
  setRange,
  shiftRangesForInsertion,
} from '../order/ranges'
import { ancestorChainOf, topicOrderComparator, topicsRightAbove } from '../order/topicOrder'
import { leaveZones, removeBoundary, removeSummary, repairRangesAfterChildRemoval } from '../removal'

/** Where topics move among their siblings: to one of the three places, or to the end of the list. */
export interface SingleTopicMoveOptions {
  /** Without a parent the topic stays with its own. */
  readonly parent?: Selector
  /** The list of the parent that it joins; "attached" without it. */
  readonly as?: 'attached' | 'detached'
  readonly at?: number
  readonly before?: Selector
  readonly after?: Selector
}

export interface TopicMoveOptions extends SingleTopicMoveOptions {
  readonly parent: Selector
}

export interface TopicMovePlan {
  /** The topics that move, in tree order; ranges of the plan count in this list. */
  readonly topics: readonly string[]
  readonly as: 'attached' | 'detached'
  /** Index in the new parent's list without the moving topics. */
  readonly at: number
  readonly newParentId: string
  /**
   * By id of the old parent. The new parent is among them when topics only change places below it.
   */
  readonly oldParentTopicInfoMap: ReadonlyMap<string, LeavingTopics>
  /** Summaries whose topics all move, by summary topic. */
  readonly takeAwaySummaryInfoMap: ReadonlyMap<string, ChildRange>
  /** Boundaries whose topics all move, and those around a moving topic itself. */
  readonly takeAwayBoundaryInfoMap: ReadonlyMap<string, ChildRange & { readonly rangeType: BoundaryRangeType }>
}

/**
 * The topics that one parent loses, split by the list they hang in and kept in tree order.
 */
export interface LeavingTopics {
  readonly children: readonly string[]
  readonly detachedChildren: readonly string[]
}

/** Null when the topics cannot move there. */
export function planTopicMove(
  repo: Repository,
  topicIds: readonly string[],
  options: TopicMoveOptions,
): TopicMovePlan | null {
  const newParentId = resolveSelector(repo, options.parent)
  const newParent = newParentId === null ? null : topicElementOf(repo, newParentId)
  if (newParentId === null || newParent === null || topicTypeOf(repo, newParentId) === TopicType.Callout) return null
  // A single topic from another sheet refuses the whole move, whereas topics that merely cannot be
  // moved are dropped from the list below.
  if (!topicIds.every(id => inSameSheet(repo, id, newParentId))) return null

  const topics = movingTopics(repo, topicIds, newParentId)
  if (topics.length === 0) return null
  const moving = new Set(topics)
  const as = options.as ?? 'attached'
  const list = (as === 'attached' ? newParent.children : newParent.detachedChildren) ?? []
  // The place is counted without the moving topics, since these have left the list when it is
  // used. With children A, B, C, D, moving B before D gives 2, the index of D in A, C, D.
  const at = insertIndexFor(
    repo,
    list.filter(id => !moving.has(id)),
    positionOf(options),
  )
  if (at === -1) return null

  const oldParentTopicInfoMap = leavingTopicsByParent(repo, topics)
  return {
    topics,
    as,
    at,
    newParentId,
    oldParentTopicInfoMap,
    takeAwaySummaryInfoMap: summariesToTake(repo, topics, [...oldParentTopicInfoMap.keys()]),
    takeAwayBoundaryInfoMap: boundariesToTake(repo, topics, [...oldParentTopicInfoMap.keys()]),
  }
}

export function planSingleTopicMove(
  repo: Repository,
  topicId: string,
  options: SingleTopicMoveOptions,
): TopicMovePlan | null {
  const parentId = parentTopicIdOf(repo, topicId)
  // A topic without a parent, such as the root topic, has no siblings to move among and cannot be
  // moved.
  if (parentId === null) return null
  return planTopicMove(repo, [topicId], { ...options, parent: options.parent ?? { id: parentId } })
}

export function applyTopicMove(draft: RepositoryDraft, plan: TopicMovePlan): void {
  const { topics, as, at, newParentId } = plan
  const isNumbered = (id: string) => hasNumberingSettings(topicElementOf(draft, id))
  // Must be found out before anything is written: topics that become detached lose their numbering
  // settings further down, and then nothing would show that their old parents need new numbers.
  const numberedParentIds = new Set(
    [...plan.oldParentTopicInfoMap].flatMap(([parentId, { children }]) => (children.some(isNumbered) ? parentId : [])),
  )
  // Topics that floated with numbering settings count from now on.
  if (numberedParentIds.size > 0 || (as === 'attached' && topics.some(isNumbered))) numberedParentIds.add(newParentId)

  for (const [parentId, leaving] of plan.oldParentTopicInfoMap) leaveParent(draft, plan, parentId, leaving)

  // Read only now, because the new parent may also be an old one; a record from before the leaving
  // would bring the removed ids back into its list.
  const newParent = requireValue(topicElementOf(draft, newParentId))
  const list = as === 'attached' ? 'children' : 'detachedChildren'
  setElementField(draft, newParent, list, insertAtIndex(newParent[list] ?? [], topics, at))
  for (const id of topics) {
    setIndex(draft, id, 'parentTopicId', newParentId)
    setIndex(draft, id, 'topicType', as === 'attached' ? TopicType.Attached : TopicType.Detached)
  }
  if (as === 'attached') {
    joinRanges(draft, plan)
    leaveLayers(draft, topics)
  } else {
    // Summaries cover attached children, so a summary whose topics all start to float is removed
    // rather than carried along.
    for (const summaryTopicId of plan.takeAwaySummaryInfoMap.keys()) removeSummary(draft, summaryTopicId)
    detachBoundaries(draft, plan)
  }

  for (const id of topics) {
    // An index from the old list means nothing in the new one, so it is cleared for attached
    // topics too, before the parents concerned are renumbered.
    setIndex(draft, id, 'numberingIndex', null)
    const topic = topicElementOf(draft, id)
    if (topic === null || as === 'attached') continue
    setElementField(draft, topic, 'numberingPattern', null)
    setElementField(draft, topic, 'numberingTiered', null)
    setElementField(draft, topic, 'numberingFixedIndex', null)
  }
  for (const parentId of numberedParentIds) renumberChildren(draft, parentId)
}

function positionOf({ at, before, after }: TopicMoveOptions): InsertPosition | null {
  // If several places are given, `at` wins over `before`, and `before` over `after`.
  if (at !== undefined) return { at }
  if (before !== undefined) return { before }
  return after === undefined ? null : { after }
}

/** The topics that can move below the new parent, without those that come along with another one anyway. */
function movingTopics(repo: Repository, topicIds: readonly string[], newParentId: string): string[] {
  // A topic above the new parent cannot move below it, as it would become its own ancestor.
  const fixed = new Set(ancestorChainOf(repo, newParentId))
  const movable = new Set(
    topicIds.filter(id => {
      const type = topicTypeOf(repo, id)
      const hangsInList = type === TopicType.Attached || type === TopicType.Detached
      return hangsInList && parentTopicIdOf(repo, id) !== null && !fixed.has(id)
    }),
  )
  // Shared by all the searches of this call, so that stretches of the tree which several topics
  // have in common are walked once.
  const answers = new Map<string, boolean>()
  const comesAlong = (topicId: string) =>
    findUpwards(
      repo,
      topicId,
      answers,
      false,
      id => topicsRightAbove(repo, id).some(above => movable.has(above)) || null,
    )
  // Sorting makes the result independent of the order in which the caller named the topics. The
  // ranges to take along rely on it, since they keep just a first and a last position.
  return [...movable].filter(id => !comesAlong(id)).sort(topicOrderComparator(repo))
}

function leavingTopicsByParent(repo: Repository, topics: readonly string[]): Map<string, LeavingTopics> {
  const byParent = new Map<string, { children: string[]; detachedChildren: string[] }>()
  for (const id of topics) {
    // There is a parent for each topic here, because `movingTopics` has dropped those without one.
    const parentId = requireValue(parentTopicIdOf(repo, id))
    const leaving = byParent.get(parentId) ?? { children: [], detachedChildren: [] }
    byParent.set(parentId, leaving)
    leaving[topicTypeOf(repo, id) === TopicType.Attached ? 'children' : 'detachedChildren'].push(id)
  }
  return byParent
}

function summariesToTake(repo: Repository, topics: readonly string[], oldParentIds: readonly string[]) {
  return new Map(oldParentIds.flatMap(parentId => rangesToTake(repo, topics, parentId, 'summaries')))
}

function boundariesToTake(repo: Repository, topics: readonly string[], oldParentIds: readonly string[]) {
  const around = new Map<string, ChildRange & { rangeType: BoundaryRangeType }>()
  for (const parentId of oldParentIds) {
    for (const [id, range] of rangesToTake(repo, topics, parentId, 'boundaries')) {
      around.set(id, { ...range, rangeType: 'children' })
    }
  }
  // A boundary around a floating topic is listed by the topic itself, not by its parent, so the
  // loop over the old parents does not find it.
  topics.forEach((topicId, position) => {
    if (topicTypeOf(repo, topicId) !== TopicType.Detached) return
    for (const id of boundariesAround(repo, topicId)) {
      around.set(id, { start: position, end: position, rangeType: 'parent' })
    }
  })
  return around
}

/** The ranged elements of a parent whose children all move, each with the positions of these among the topics. */
function rangesToTake(
  repo: Repository,
  topics: readonly string[],
  parentId: string,
  list: RangedList,
): [string, ChildRange][] {
  const parent = topicElementOf(repo, parentId)
  if (!parent?.[list]) return []
  const positions = new Map(topics.map((id, position) => [id, position]))
  return parent[list].flatMap((id): [string, ChildRange][] => {
    const element = rangedElementOf(repo, list, id)
    const range = rangeOf(element)
    // A boundary around its parent has the range 0..0, which would be mistaken here for the
    // parent's first child.
    if (element === null || range === null || isAroundParent(element)) return []
    const covered = parent.children?.slice(range.start, range.end + 1) ?? []
    const start = positions.get(covered[0] ?? '')
    const end = positions.get(covered.at(-1) ?? '')
    // With children A, B, C, D and moving topics B, C, a summary over 1..2 gives positions 0..1.
    // If only B moves, C has no position and the summary stays behind.
    if (start === undefined || end === undefined || !covered.every(childId => positions.has(childId))) return []
    return [[id, { start, end }]]
  })
}

function boundariesAround(repo: Repository, topicId: string): string[] {
  return (topicElementOf(repo, topicId)?.boundaries ?? []).filter(id => {
    const boundary = rangedElementOf(repo, 'boundaries', id)
    return boundary !== null && isAroundParent(boundary)
  })
}

function leaveParent(draft: RepositoryDraft, plan: TopicMovePlan, parentId: string, leaving: LeavingTopics): void {
  // Looked up afresh for each use, since each step writes to the parent and an older record would
  // undo the step before.
  const currentParent = () => requireValue(topicElementOf(draft, parentId))
  // Children leave one by one, each with its ranges repaired first, so that indexes and list agree
  // again before the next child is handled.
  for (const childId of leaving.children) {
    repairRangesAfterChildRemoval(draft, parentId, childId, 'summaries', true)
    repairRangesAfterChildRemoval(draft, parentId, childId, 'boundaries', true)
    setElementField(draft, currentParent(), 'children', without(currentParent().children, childId))
  }
  const staying = (map: ReadonlyMap<string, unknown>) => (id: string) => !map.has(id)
  // Only the ids are taken out of the parent's lists here. The elements themselves must go on
  // existing, because `joinRanges` and `detachBoundaries` look them up later.
  const { takeAwaySummaryInfoMap: takenSummaries, takeAwayBoundaryInfoMap: takenBoundaries } = plan
  setElementField(draft, currentParent(), 'summaries', currentParent().summaries?.filter(staying(takenSummaries)))
  if (leaving.children.length > 0) {
    setElementField(draft, currentParent(), 'boundaries', currentParent().boundaries?.filter(staying(takenBoundaries)))
  }
  for (const childId of leaving.detachedChildren) {
    setElementField(draft, currentParent(), 'detachedChildren', without(currentParent().detachedChildren, childId))
    const child = requireValue(topicElementOf(draft, childId))
    // A topic that joins a branch hands the boundary around it over to the new parent, where
    // `joinRanges` lists it. A topic that goes on floating keeps it.
    if (plan.as === 'attached') {
      setElementField(draft, child, 'boundaries', child.boundaries?.filter(staying(takenBoundaries)))
    }
  }
}

/** Puts the summaries and boundaries that came along around the same topics in their new place. */
function joinRanges(draft: RepositoryDraft, plan: TopicMovePlan): void {
  const { at, newParentId, topics, takeAwaySummaryInfoMap, takeAwayBoundaryInfoMap } = plan
  const join = (list: RangedList, taken: ReadonlyMap<string, ChildRange>) => {
    // Ranges already in place make room first. The ones that came along join the list only
    // afterwards, or they would be shifted as well.
    shiftRangesForInsertion(draft, newParentId, list, 'at', at, topics.length)
    for (const [id, { start, end }] of taken) {
      const element = requireValue(rangedElementOf(draft, list, id))
      // Positions among the topics become child indexes: inserted at 2, a range of 0..1 becomes
      // 2..3.
      setRange(draft, element, { start: start + at, end: end + at })
      if (element.type === 'boundary') setElementField(draft, element, 'rangeType', 'children')
      // A summary has two ids, its own and that of its summary topic, which is the one listed;
      // both need the new parent. For a boundary the two are the same, and the second call changes
      // nothing.
      setIndex(draft, element.id, 'parentTopicId', newParentId)
      setIndex(draft, id, 'parentTopicId', newParentId)
    }
    const newParent = requireValue(topicElementOf(draft, newParentId))
    setElementField(draft, newParent, list, [...(newParent[list] ?? []), ...taken.keys()])
  }
  join('summaries', takeAwaySummaryInfoMap)
  join('boundaries', takeAwayBoundaryInfoMap)
}

/** A boundary around one topic goes on surrounding it where it floats; one around several has nothing to hold. */
function detachBoundaries(draft: RepositoryDraft, plan: TopicMovePlan): void {
  for (const [id, { start, end, rangeType }] of plan.takeAwayBoundaryInfoMap) {
    // It surrounded a floating topic already and is still listed by that topic, so nothing has to
    // change.
    if (rangeType === 'parent') continue
    // A range of 1..1 leads to the second moving topic, while 0..2 spans three topics and the
    // boundary is removed.
    const topicId = start === end ? plan.topics[start] : undefined
    if (topicId === undefined) {
      removeBoundary(draft, id)
      continue
    }
    const boundary = requireValue(rangedElementOf(draft, 'boundaries', id)) as BoundaryElement
    // Read anew in each round, as a former round may have given the same topic another boundary.
    const topic = requireValue(topicElementOf(draft, topicId))
    setElementField(draft, boundary, 'rangeType', 'parent')
    setRange(draft, boundary, { start: 0, end: 0 })
    setElementField(draft, topic, 'boundaries', [...(topic.boundaries ?? []), id])
    setIndex(draft, id, 'parentTopicId', topicId)
  }
}

/** Topics in a branch are no layers of their own, and a folded zone must not hide them. */
function leaveLayers(draft: RepositoryDraft, topics: readonly string[]): void {
  leaveZones(draft, new Set(topics))
  for (const id of topics) {
    // The sheet is looked up for each topic again, because the round before may have replaced its
    // layer order.
    const sheet = sheetElementOf(draft, requireValue(ownerSheetIdOf(draft, id)))
    const order = sheet?.arrangeableLayerOrder
    if (sheet && order) setElementField(draft, sheet, 'arrangeableLayerOrder', without(order, id))
  }
}

function hasNumberingSettings(topic: TopicElement | null): boolean {
  // A fixed index of 0 counts as a setting, so it is compared with undefined; an empty pattern or
  // a false flag does not count. Without a topic the answer is false.
  return Boolean(topic?.numberingPattern || topic?.numberingTiered) || topic?.numberingFixedIndex !== undefined
}
