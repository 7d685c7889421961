/*
 * Starts topics and summaries: it registers them, sets their indexes and writes what they hold
 * themselves. Anything that hangs on a topic is not applied here but left in the shared queue of
 * the tree, which the caller walks afterwards. A summary starts its own topic the same way, so
 * both kinds feed one queue. Topics that are about to take an id already in use get the old one
 * cleared away first.
 */
import { requireValue } from '../../../basics/existence'
import { removeTaskDependenciesOn } from '../../schedule/taskIndex'
import { ExtensionProviders } from '../../vocabulary/extensionIds'
import { TopicType } from '../../vocabulary/topicType'
import {
  addResource,
  asSummaryElement,
  lookupElement,
  registerElement,
  setElementField,
  setElementFields,
  setElementRef,
  storedFieldsOf,
  topicElementOf,
} from '../access'
import type { RepositoryDraft } from '../draft'
import type { SummaryElement, TopicElement } from '../elements'
import { parentTopicIdOf, setIndex, topicTypeOf } from '../indexes'
import { renumberChildren } from '../order/childNumbering'
import type { SummaryPatch, TopicPatch } from '../patches'
import { removeTopicFromParent, removeTopicTree } from '../removal'
import { mergeExtensions } from './mergeExtensions'
import type { ChildContext, SheetContext } from './patchContext'

// A topic or a summary by itself. What hangs on it is applied by `topicPatch.ts`.

/** What the patches of one tree share. */
export interface Tree extends SheetContext {
  /** Topics that are there, without what hangs on them: this follows in turn. */
  readonly begun: TopicPatch[]
  /** Work that waits for the whole tree. */
  readonly atEnd: (() => void)[]
}

/**
 * Contexts for different topics of a tree differ in the parent but share the same two arrays, so
 * whatever is pushed through one is seen by the walk over the tree.
 */
export interface BranchContext extends Tree, ChildContext {}

/**
 * Answers the topic's id once the topic is registered and its own fields are written. Without a
 * parent id, the parent index of an existing topic stays as it is. The caller sees to the list in
 * which the topic stands.
 */
export function beginTopic(
  draft: RepositoryDraft,
  patch: TopicPatch,
  topicType: TopicType,
  { ownerSheetId, begun }: Tree,
  parentTopicId: string | undefined,
): string {
  const { id } = patch
  const present = topicElementOf(draft, id)
  const isNew = present === null
  const topic: TopicElement = present ?? { id, type: 'topic' }
  if (isNew) registerElement(draft, topic, ownerSheetId, topicType, parentTopicId)
  else {
    setIndex(draft, id, 'topicType', topicType)
    if (parentTopicId !== undefined) setIndex(draft, id, 'parentTopicId', parentTopicId)
  }
  // The answer tells whether the patch has more than stored fields. If not, the topic is finished
  // below without being queued, which spares the walk a visit to plain topics.
  const hasFurtherFields = setElementFields(draft, topic, patch, STORED_FIELDS, isNew)
  if (patch.imageSource) addResource(draft, patch.imageSource)
  // A new topic is not among its parent's children yet: whoever puts it there counts them.
  if (!isNew && (patch.numberingPattern !== undefined || patch.numberingFixedIndex !== undefined)) {
    // Numbers are counted among attached children only, so for any other type nothing is
    // renumbered.
    const parentId = topicType === TopicType.Attached ? parentTopicIdOf(draft, id) : null
    if (parentId !== null) renumberChildren(draft, parentId)
  }
  if (!hasFurtherFields) return id
  applyContents(draft, topic, patch)
  if (patch.ref !== undefined) setElementRef(draft, topic, patch.ref)
  // Queued instead of applied by recursion. The topic is registered at this point, so its children
  // find their parent when their turn comes.
  begun.push(patch)
  return id
}

/**
 * Of the excepted fields, notes, markers and extensions are written by applyContents, and the rest
 * when the queue is walked. The constant stands below its first use, which works because it is
 * read only when a topic is applied.
 */
const STORED_FIELDS = storedFieldsOf<
  TopicElement,
  'notes' | 'markers' | 'extensions' | 'children' | 'detachedChildren' | 'callout' | 'boundaries' | 'summaries'
>({
  title: true,
  titleUnedited: true,
  attributedTitle: true,
  classes: true,
  notesDisplay: true,
  labels: true,
  href: true,
  position: true,
  structureClass: true,
  branchState: true,
  imageSource: true,
  imageWidth: true,
  imageHeight: true,
  imagePlacement: true,
  imageLockRatio: true,
  imageBorderLineColor: true,
  imageBorderLineWidth: true,
  imageShadowVisible: true,
  imageOpacity: true,
  imageIsMathJaxImage: true,
  customWidth: true,
  shapeClass: true,
  fillColor: true,
  textColor: true,
  textBackgroundColor: true,
  fontFamily: true,
  fontSize: true,
  lineClass: true,
  lineColor: true,
  lineWidth: true,
  linePattern: true,
  fillPattern: true,
  borderLineWidth: true,
  borderLinePattern: true,
  arrowEndClass: true,
  borderLineColor: true,
  fontWeight: true,
  fontStyle: true,
  textTransform: true,
  textDecoration: true,
  textAlign: true,
  alignmentByLevel: true,
  numberingPattern: true,
  numberingTiered: true,
  numberingFixedIndex: true,
})

function applyContents(draft: RepositoryDraft, topic: TopicElement, patch: TopicPatch): void {
  // Repeated markers are dropped and the first of each keeps its place: [a, b, a] becomes [a, b].
  // Null gives an empty list.
  if (patch.markers !== undefined) setElementField(draft, topic, 'markers', [...new Set(patch.markers)])
  if (patch.notes !== undefined) {
    // Null passes through and is stored as null. Otherwise the notes are replaced as a whole, and
    // a form that the patch lacks becomes null instead of keeping its old text.
    const notes = patch.notes && { text: patch.notes.text ?? null, html: patch.notes.html ?? null }
    setElementField(draft, topic, 'notes', notes)
  }
  if (patch.extensions) {
    // Null removes the task from this topic, so dependencies on it have to go as well.
    if (patch.extensions[ExtensionProviders.Task] === null) removeTaskDependenciesOn(draft, topic.id)
    const present = topicElementOf(draft, topic.id)?.extensions
    setElementField(draft, topic, 'extensions', mergeExtensions(present, patch.extensions))
  }
}

/**
 * Answers the id of the summary's topic, not of the summary, because the parent topic lists its
 * summaries by their topics.
 */
export function beginSummary(draft: RepositoryDraft, patch: SummaryPatch, context: BranchContext): string {
  const { id } = patch
  if (lookupElement(draft, id) === null) registerElement(draft, { id, type: 'summary' }, context.ownerSheetId)
  const summary = requireValue(asSummaryElement(lookupElement(draft, id)))
  setIndex(draft, id, 'parentTopicId', context.parentTopicId)
  if (patch.topic) {
    const oldTopicId = summary.topicId
    // A topic under the same id is updated in place. Any other id may belong to a topic that hangs
    // elsewhere and has to leave that place first.
    if (oldTopicId !== patch.topic.id) makeRoomForTopic(draft, patch.topic.id)
    const topicId = beginTopic(draft, patch.topic, TopicType.Summary, context, context.parentTopicId)
    setIndex(draft, topicId, 'ownerSummaryId', id)
    setElementField(draft, summary, 'topicId', topicId)
    // The old topic is removed only after the summary points to the new one.
    if (oldTopicId !== undefined && oldTopicId !== topicId) {
      removeTopicTree(draft, oldTopicId)
      const parent = requireValue(topicElementOf(draft, context.parentTopicId))
      // The new topic takes the place of the old one, so the order of the list holds: where [t1,
      // t2] is listed and t1 gives way to t3, the result is [t3, t2].
      const summaries = parent.summaries?.map(listedId => (listedId === oldTopicId ? topicId : listedId))
      if (summaries !== undefined) setElementField(draft, parent, 'summaries', summaries)
    }
  }
  setElementFields(draft, summary, patch, SUMMARY_FIELDS)
  // A summary cannot do without a topic: a new one whose patch brings none fails here.
  return requireValue(asSummaryElement(lookupElement(draft, id))?.topicId)
}

const SUMMARY_FIELDS = storedFieldsOf<SummaryElement, 'topicId'>({
  rangeStart: true,
  rangeEnd: true,
  classes: true,
  shapeClass: true,
  lineColor: true,
  lineWidth: true,
  linePattern: true,
})

/** A topic that joins a list under the id of an existing one replaces it: no topic hangs in two places. */
export function makeRoomForTopic(draft: RepositoryDraft, id: string): void {
  // An id that is no topic yet needs no room. A topic without a parent, such as a root, fails
  // here, so a root must be removed before its id is used again.
  if (topicTypeOf(draft, id) !== null) removeTopicFromParent(draft, id, requireValue(parentTopicIdOf(draft, id)))
}
