/*
 * Applies topics and summaries together with everything below them. Each call makes a tree with a
 * queue of begun topics and a list of closing steps; the first topic is begun, and the queue is
 * then walked, each topic's branch adding its children and summary topics to the end. Closing
 * steps run after the walk, because relationships and some boundaries need topics that appear only
 * during it. Within a branch, replacements come before insertions, and ranges are checked last.
 */
import { requireValue } from '../../../basics/existence'
import { TopicType } from '../../vocabulary/topicType'
import { setElementField, sheetElementOf, topicElementOf } from '../access'
import type { RepositoryDraft } from '../draft'
import type { TopicElement } from '../elements'
import { renumberChildren } from '../order/childNumbering'
import { insertAtIndex, insertAtPosition, insertIndexFor } from '../order/insertPosition'
import { insertionModeOf, type RangedList, shiftRangesForInsertion } from '../order/ranges'
import type { BoundaryPatch, SummaryPatch, TopicAssociations, TopicInsertion, TopicPatch } from '../patches'
import {
  dropInvalidBoundaries,
  dropInvalidSummaries,
  removeBoundary,
  removeSummary,
  removeTopicFromParent,
  removeTopicTree,
} from '../removal'
import { applyBoundaryPatch } from './boundaryPatch'
import { applyEach, type ChildContext, type SheetContext } from './patchContext'
import { addRelationships } from './relationshipPatch'
import { type BranchContext, beginSummary, beginTopic, makeRoomForTopic, type Tree } from './singleTopic'

/**
 * Applies a topic with everything that its patch brings along. Without a parent in the context, an existing topic
 * stays where it hangs. The caller puts the answered id into the list that the topic belongs to.
 */
export function applyTopicPatch(
  draft: RepositoryDraft,
  patch: TopicPatch,
  topicType: TopicType,
  context: SheetContext & Partial<ChildContext>,
): string {
  const tree = makeTree(context)
  beginTopic(draft, patch, topicType, tree, context.parentTopicId)
  finishTree(draft, tree)
  return patch.id
}

/** Answers the id of the summary's topic, under which the parent topic lists it. */
export function applySummaryPatch(draft: RepositoryDraft, patch: SummaryPatch, context: ChildContext): string {
  // The spread copies the tree, but its arrays stay the same, so the topic that beginSummary
  // queues is found by finishTree.
  const tree = makeTree(context)
  const topicId = beginSummary(draft, patch, { ...tree, parentTopicId: context.parentTopicId })
  finishTree(draft, tree)
  return topicId
}

/**
 * Every call from outside starts with an empty queue, so closing steps wait for their own tree
 * only.
 */
function makeTree({ refResolver, ownerSheetId }: SheetContext): Tree {
  return { refResolver, ownerSheetId, begun: [], atEnd: [] }
}

function finishTree(draft: RepositoryDraft, { refResolver, ownerSheetId, begun, atEnd }: Tree): void {
  // The list grows while it is walked: trees from files may be deeper than the call stack.
  for (const patch of begun) {
    // The topic of a summary without a valid range is gone again.
    if (topicElementOf(draft, patch.id) === null) continue
    // The patch's own topic is the parent here, since the context is meant for what hangs on it.
    // For a root R with children A and B, and C below A, the queue runs R, A, B, C if each has
    // something to apply.
    applyBranch(draft, patch, { refResolver, ownerSheetId, begun, atEnd, parentTopicId: patch.id })
  }
  for (const step of atEnd) step()
}

/** Applies what a patch says about the things that hang on its topic. */
function applyBranch(draft: RepositoryDraft, patch: TopicPatch, context: BranchContext): void {
  const { id } = patch
  if (patch.children !== undefined) {
    // Null or an empty list leaves the present children in place.
    replaceChildren(draft, id, 'children', patch.children, context)
    renumberChildren(draft, id)
  }
  if (patch.detachedChildren) replaceChildren(draft, id, 'detachedChildren', patch.detachedChildren, context)
  if (patch.boundaries !== undefined) {
    for (const boundaryId of currentTopic(draft, id).boundaries ?? []) removeBoundary(draft, boundaryId, false)
    // The list is cleared as a whole once its boundaries are removed. A patch with null ends here
    // with no boundaries, as addBoundaries then has nothing to add.
    setElementField(draft, currentTopic(draft, id), 'boundaries', null)
    addBoundaries(draft, patch.boundaries, context)
  }
  if (patch.summaries !== undefined) {
    for (const topicId of currentTopic(draft, id).summaries ?? []) removeSummary(draft, topicId, false)
    setElementField(draft, currentTopic(draft, id), 'summaries', null)
    addSummaries(draft, patch.summaries, context)
  }
  if (patch.callout) replaceCallout(draft, id, patch.callout, context)
  // These ranges count from the first child of the topic, so they are not moved.
  if (patch.childrenAssociations) addAssociations(draft, patch.childrenAssociations, 0, context)
  if (patch.detachedChildrenAssociations) {
    const topicIds = currentTopic(draft, id).detachedChildren ?? []
    addDetachedAssociations(draft, patch.detachedChildrenAssociations, topicIds, context)
  }
  if (patch.additionalChildren) {
    // All insertions are made before the children are numbered once.
    for (const insertion of patch.additionalChildren) insertChildren(draft, id, insertion, context)
    renumberChildren(draft, id)
  }
  for (const insertion of patch.additionalDetachedChildren ?? []) insertDetachedChildren(draft, id, insertion, context)
  addBoundaries(draft, patch.additionalBoundaries, context)
  addSummaries(draft, patch.additionalSummaries, context)
  // Ranges can be judged only now that the list of children is settled. A summary dropped here may
  // have a topic waiting in the queue, which is why finishTree skips topics that are gone.
  dropInvalidBoundaries(draft, id)
  dropInvalidSummaries(draft, id)
}

type ChildList = 'children' | 'detachedChildren'

/**
 * The list in which a topic stands decides its type.
 */
const TYPE_IN_LIST = { children: TopicType.Attached, detachedChildren: TopicType.Detached } as const

function replaceChildren(
  draft: RepositoryDraft,
  id: string,
  list: ChildList,
  patches: readonly TopicPatch[] | null,
  context: BranchContext,
): void {
  if (!patches || patches.length === 0) return
  const oldIds = currentTopic(draft, id)[list] ?? []
  // The old trees go before the new topics begin, so a patch may use the ids of old children again
  // and gets fresh topics under them.
  for (const childId of oldIds) removeTopicTree(draft, childId)
  if (oldIds.length > 0) setElementField(draft, currentTopic(draft, id), list, null)
  const ids = beginNewTopics(draft, patches, TYPE_IN_LIST[list], context)
  setElementField(draft, currentTopic(draft, id), list, ids)
}

function replaceCallout(draft: RepositoryDraft, id: string, patch: TopicPatch, context: BranchContext): void {
  const oldCallout = currentTopic(draft, id).callout
  // The old callout is removed even if the new one has the same id, so nothing of it carries over.
  if (oldCallout !== undefined) removeTopicFromParent(draft, oldCallout, id)
  const [callout] = beginNewTopics(draft, [patch], TopicType.Callout, context)
  setElementField(draft, currentTopic(draft, id), 'callout', callout)
}

function insertChildren(draft: RepositoryDraft, id: string, insertion: TopicInsertion, context: BranchContext): void {
  if (insertion.topics.length === 0) return
  // Has to come before the index is found, since a moved topic may be a sibling. If A of [A, B, C]
  // is inserted at the end, the list is first [B, C], the index is 2 and the result is [B, C, A].
  for (const { id: topicId } of insertion.topics) makeRoomForTopic(draft, topicId)
  const present = currentTopic(draft, id).children ?? []
  const found = insertIndexFor(draft, present, insertion.options)
  // Without a place to be found, the topics go to the end.
  const index = found === -1 ? present.length : found
  const ids = beginNewTopics(draft, insertion.topics, TopicType.Attached, context)
  setElementField(draft, currentTopic(draft, id), 'children', insertAtIndex(present, ids, index))
  if (insertion.options) {
    const mode = insertionModeOf(insertion.options)
    // Existing ranges are told about the insertion by its index and the number of distinct new
    // topics, for example 1 and 2 for two topics put after the first child.
    shiftRangesForInsertion(draft, id, 'boundaries', mode, index, ids.length)
    shiftRangesForInsertion(draft, id, 'summaries', mode, index, ids.length)
  }
  // Comes after the shift: the new ranges are already moved by the index and would otherwise be
  // shifted a second time.
  addAssociations(draft, insertion, index, context)
}

function insertDetachedChildren(
  draft: RepositoryDraft,
  id: string,
  insertion: TopicInsertion,
  context: BranchContext,
): void {
  if (insertion.topics.length === 0) return
  const ids = beginNewTopics(draft, insertion.topics, TopicType.Detached, context)
  // Read after the topics are begun, because making room for them may have taken some out of this
  // very list.
  const topic = currentTopic(draft, id)
  const children = insertAtPosition(draft, topic.detachedChildren ?? [], ids, insertion.options)
  setElementField(draft, topic, 'detachedChildren', children)
  // Positions count among the inserted topics, so their ids are passed and not the whole list.
  addDetachedAssociations(draft, insertion, ids, context)
  const sheet = requireValue(sheetElementOf(draft, context.ownerSheetId))
  const order = sheet.arrangeableLayerOrder
  // New detached topics join a stored layer order at its end. A sheet without one gets none.
  if (order) setElementField(draft, sheet, 'arrangeableLayerOrder', insertAtIndex(order, ids, order.length))
}

function beginNewTopics(
  draft: RepositoryDraft,
  patches: readonly TopicPatch[],
  topicType: TopicType,
  context: BranchContext,
): string[] {
  return applyEach(patches, patch => {
    // Only an id that the draft already knows can stand in the way.
    if (draft.elements.has(patch.id)) makeRoomForTopic(draft, patch.id)
    return beginTopic(draft, patch, topicType, context, context.parentTopicId)
  })
}

/** Adds what came with new children whose first one stands at `offset`. Without a whole range it is left out. */
function addAssociations(
  draft: RepositoryDraft,
  { boundaries, summaries, relationships }: TopicAssociations,
  offset: number,
  context: BranchContext,
): void {
  addBoundaries(draft, movedRanges(boundaries, offset), context)
  addSummaries(draft, movedRanges(summaries, offset), context)
  // They may end anywhere below the new children.
  context.atEnd.push(() => addRelationships(draft, relationships, null, context))
}

/**
 * Answers copies with both numbers moved: a range of 0 to 1 at offset 3 becomes 3 to 4. A patch
 * that lacks either number is dropped, even a boundary of type 'parent'.
 */
function movedRanges<Patch extends BoundaryPatch | SummaryPatch>(
  patches: readonly Patch[] | null | undefined,
  offset: number,
): Patch[] {
  return (patches ?? []).flatMap(patch => {
    const { rangeStart, rangeEnd } = patch
    if (typeof rangeStart !== 'number' || typeof rangeEnd !== 'number') return []
    return [{ ...patch, rangeStart: rangeStart + offset, rangeEnd: rangeEnd + offset }]
  })
}

/** Adds what came with detached topics: each gets the first boundary whose range names its position. */
function addDetachedAssociations(
  draft: RepositoryDraft,
  { boundaries, relationships }: TopicAssociations,
  topicIds: readonly string[],
  context: BranchContext,
): void {
  const boundaryByPosition = new Map<number, BoundaryPatch>()
  for (const boundary of boundaries ?? []) {
    const position = boundary.rangeStart
    // Only a range of a single position names a topic: 2 to 2 is taken for the third topic, while
    // 1 to 2 is passed over. The first boundary for a position wins.
    if (typeof position !== 'number' || position !== boundary.rangeEnd || boundaryByPosition.has(position)) continue
    boundaryByPosition.set(position, boundary)
  }
  context.atEnd.push(() => {
    // By now the topics have the boundaries of their own patches, which replace all others.
    topicIds.forEach((topicId, position) => {
      const boundary = boundaryByPosition.get(position)
      if (boundary !== undefined) {
        // The boundary now belongs to the detached topic itself and encloses it, so its type is
        // 'parent' and applyBoundaryPatch sets its range to 0 to 0.
        addBoundaries(draft, [{ ...boundary, rangeType: 'parent' }], { ...context, parentTopicId: topicId })
      }
    })
    // Added after the boundaries of this step, which may be ends of these relationships.
    addRelationships(draft, relationships, null, context)
  })
}

function addBoundaries(
  draft: RepositoryDraft,
  patches: readonly BoundaryPatch[] | null | undefined,
  context: ChildContext,
): void {
  // The patches are applied before appendToList reads the list, so the list is taken as they leave
  // it. The same order holds for summaries, where beginSummary may itself rewrite the list.
  appendToList(
    draft,
    context.parentTopicId,
    'boundaries',
    applyEach(patches, patch => applyBoundaryPatch(draft, patch, context)),
  )
}

function addSummaries(
  draft: RepositoryDraft,
  patches: readonly SummaryPatch[] | null | undefined,
  context: BranchContext,
): void {
  appendToList(
    draft,
    context.parentTopicId,
    'summaries',
    applyEach(patches, patch => beginSummary(draft, patch, context)),
  )
}

function appendToList(draft: RepositoryDraft, topicId: string, list: RangedList, ids: readonly string[]): void {
  // Nothing to add leaves a missing list missing instead of storing an empty one.
  if (ids.length === 0) return
  const topic = currentTopic(draft, topicId)
  setElementField(draft, topic, list, insertAtPosition(draft, topic[list] ?? [], ids, null))
}

/**
 * The topic must exist. It is read anew from the draft at each step, since removals and insertions
 * in between may have changed its lists.
 */
function currentTopic(draft: RepositoryDraft, id: string): TopicElement {
  return requireValue(topicElementOf(draft, id))
}
