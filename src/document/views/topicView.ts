/*
 * Gives read access to one topic by joining two sources: the topic's own stored record, and
 * indexes that the document works out from all its records. Plain fields come straight from the
 * record, with null or an empty list standing in for what is missing. Parent, zone, type,
 * numbering and task values are looked up by the topic's id instead, so they depend on other
 * records too. Links to other elements are stored as ids and turned into views through the same
 * document. Changes do not happen here: the conversions at the end hand the document and the id to
 * movers, removers and mutations.
 */
import { requireValue } from '../../basics/existence'
import type { Point } from '../../basics/geometry/point'
import { BoundaryBuilder } from '../commands/builders/boundaryBuilder'
import { TopicMover } from '../commands/movers'
import { TopicMutation } from '../commands/mutations/topicMutation'
import { TopicRemover } from '../commands/removers'
import { ownEntryOf } from '../repository/access'
import type { ExtensionRecord, NotesContent, TopicElement } from '../repository/elements'
import {
  numberingIndexOf,
  parentTopicIdOf,
  taskDependenciesIndexOf,
  taskIndexOf,
  topicTypeOf,
  zoneIdOf,
} from '../repository/indexes'
import type { SingleTopicMoveOptions } from '../repository/moves/topicMove'
import { readOnlyView } from '../repository/readOnlyView'
import type { TaskDependency } from '../schedule/taskAttributes'
import type { TaskDependenciesIndex, TaskIndex } from '../schedule/taskIndex'
import { tasksBelow } from '../schedule/tasksBelow'
import { ExtensionProviders } from '../vocabulary/extensionIds'
import type { TopicType } from '../vocabulary/topicType'
import type { BoundaryView } from './boundaryView'
import { type MatrixColumns, matrixColumnsFrom } from './matrixColumns'
import {
  findTopic,
  findZone,
  requireBoundary,
  requireRelationshipEnd,
  requireSummary,
  requireTopics,
} from './queries/viewsById'
import type { RelationshipEndView } from './relationshipEndView'
import type { SummaryView } from './summaryView'
import { completeTaskExtension } from './taskExtension'
import { TitledView } from './titledView'
import type { ZoneView } from './zoneView'

/** One topic of any type. Getters answer null, or an empty list, for what is not set. */
export class TopicView extends TitledView<TopicElement> {
  // The tree

  get topicType(): TopicType {
    // The type is derived through an index, not read from the record. There is no null answer
    // here, unlike for the stored fields, so a topic without a type counts as an error rather than
    // as a case for the caller.
    return requireValue(topicTypeOf(this.ownerDocument.internalRepository, this.id))
  }

  /**
   * Null when there is no parent to find, so code that climbs the tree can use this as its
   * stopping condition.
   */
  get parentTopic(): TopicView | null {
    return findTopic(this.ownerDocument, parentTopicIdOf(this.ownerDocument.internalRepository, this.id))
  }

  /** The zone that lists this very topic among its items. */
  get parentZone(): ZoneView | null {
    // Only a direct listing counts here. A child of a listed topic gets its zone from ancestorZone
    // instead.
    return findZone(this.ownerDocument, zoneIdOf(this.ownerDocument.internalRepository, this.id))
  }

  /** The nearest zone that holds this topic or one of its ancestors. */
  get ancestorZone(): ZoneView | null {
    return findZone(this.ownerDocument, this.ownerDocument.ancestorZoneIdOf(this.id))
  }

  /**
   * A summary goes by the id of its summary topic, so this topic's own id is enough to find it.
   */
  get ownerSummary(): SummaryView | null {
    // asSummary of this class leads straight back to this getter, so the query has to answer
    // something that resolves the summary by itself. Going through a topic view here would recurse
    // without end.
    return this.ownerDocument.query({ id: this.id })?.asSummary() ?? null
  }

  /**
   * Holds the attached children only; the detached ones are kept in a separate list and do not
   * appear here.
   */
  get children(): readonly TopicView[] {
    return requireTopics(this.ownerDocument, this.internalElement.children)
  }

  get detachedChildren(): readonly TopicView[] {
    return requireTopics(this.ownerDocument, this.internalElement.detachedChildren)
  }

  /**
   * The views come in the order of the stored ids, and a topic without the list answers an empty
   * one.
   */
  get boundaries(): readonly BoundaryView[] {
    return (this.internalElement.boundaries ?? []).map(id => requireBoundary(this.ownerDocument, id))
  }

  get summaries(): readonly SummaryView[] {
    return (this.internalElement.summaries ?? []).map(id => requireSummary(this.ownerDocument, id))
  }

  get callout(): TopicView | null {
    return findTopic(this.ownerDocument, this.internalElement.callout)
  }

  /** True when a folded zone hides this topic. */
  get isFoldedInZone(): boolean {
    return this.ownerDocument.isTopicFoldedInZone(this.id)
  }

  // Content

  get titleUnedited(): boolean | null {
    // Three answers are possible: a stored false stays false, and null means that nothing was
    // stored. Testing for truth alone would merge the last two.
    return this.internalElement.titleUnedited ?? null
  }

  get href(): string | null {
    return this.internalElement.href ?? null
  }

  get labels(): readonly string[] {
    return this.internalElement.labels ?? []
  }

  get markers(): readonly string[] {
    return this.internalElement.markers ?? []
  }

  get notes(): NotesContent | null {
    return this.internalElement.notes ?? null
  }

  get notesDisplay(): string | null {
    return this.internalElement.notesDisplay ?? null
  }

  get position(): Point | null {
    return this.internalElement.position ?? null
  }

  get structureClass(): string | null {
    return this.internalElement.structureClass ?? null
  }

  get branchState(): string | null {
    return this.internalElement.branchState ?? null
  }

  /**
   * Lists the key of each stored entry, whatever its content looks like, so a provider named here
   * may still hold content that its reader cannot use.
   */
  get extensionProviders(): readonly string[] {
    return Object.keys(this.internalElement.extensions ?? {})
  }

  /**
   * The stored extension, read-only. A task comes with its schedule completed and without
   * dependencies on topics that no longer exist.
   */
  extensionBy(provider: string): ExtensionRecord | null {
    const extension = ownEntryOf(this.internalElement.extensions, provider)
    // This has to come before the task branch, because completing a task reads the content of the
    // entry at once.
    if (extension === null) return null
    // Only a task needs the sheet, for its calendar settings, so the owner sheet is looked up in
    // that case alone. With stored dependencies on a and b, of which b has been deleted, the
    // reader gets only the one on a. Entries without a string id are dropped as well.
    const isTask = provider === ExtensionProviders.Task
    return readOnlyView(isTask ? completeTaskExtension(extension, this.ownerSheet) : extension)
  }

  /** The columns of a matrix topic; null for every other topic. */
  get matrix(): MatrixColumns | null {
    const extension = ownEntryOf(this.internalElement.extensions, ExtensionProviders.Matrix)
    // A missing entry is null and passes through the && unchanged, so the content is parsed only
    // when there is an entry.
    return extension && matrixColumnsFrom(extension.content)
  }

  get imageSource(): string | null {
    return this.internalElement.imageSource ?? null
  }

  get imageWidth(): number | null {
    return this.internalElement.imageWidth ?? null
  }

  get imageHeight(): number | null {
    return this.internalElement.imageHeight ?? null
  }

  get imagePlacement(): string | null {
    return this.internalElement.imagePlacement ?? null
  }

  get imageLockRatio(): boolean | null {
    return this.internalElement.imageLockRatio ?? null
  }

  get imageBorderLineColor(): string | null {
    return this.internalElement.imageBorderLineColor ?? null
  }

  /**
   * A number, whereas borderLineWidth of the topic itself is a string.
   */
  get imageBorderLineWidth(): number | null {
    return this.internalElement.imageBorderLineWidth ?? null
  }

  get imageShadowVisible(): boolean | null {
    return this.internalElement.imageShadowVisible ?? null
  }

  /**
   * A stored 0 is kept, since only a missing value turns into null.
   */
  get imageOpacity(): number | null {
    return this.internalElement.imageOpacity ?? null
  }

  get imageIsMathJaxImage(): boolean | null {
    return this.internalElement.imageIsMathJaxImage ?? null
  }

  // Style

  get shapeClass(): string | null {
    return this.internalElement.shapeClass ?? null
  }

  get lineClass(): string | null {
    return this.internalElement.lineClass ?? null
  }

  get lineWidth(): string | null {
    return this.internalElement.lineWidth ?? null
  }

  get linePattern(): string | null {
    return this.internalElement.linePattern ?? null
  }

  get fillPattern(): string | null {
    return this.internalElement.fillPattern ?? null
  }

  get borderLineWidth(): string | null {
    return this.internalElement.borderLineWidth ?? null
  }

  get borderLinePattern(): string | null {
    return this.internalElement.borderLinePattern ?? null
  }

  get arrowEndClass(): string | null {
    return this.internalElement.arrowEndClass ?? null
  }

  get fillColor(): string | null {
    return this.internalElement.fillColor ?? null
  }

  get lineColor(): string | null {
    return this.internalElement.lineColor ?? null
  }

  get borderLineColor(): string | null {
    return this.internalElement.borderLineColor ?? null
  }

  get customWidth(): number | null {
    return this.internalElement.customWidth ?? null
  }

  get alignmentByLevel(): string | null {
    return this.internalElement.alignmentByLevel ?? null
  }

  // Numbering

  get numberingPattern(): string | null {
    return this.internalElement.numberingPattern ?? null
  }

  get numberingTiered(): boolean | null {
    return this.internalElement.numberingTiered ?? null
  }

  /**
   * The stored setting as it stands; numberingIndex is the derived position and comes from an
   * index.
   */
  get numberingFixedIndex(): number | null {
    return this.internalElement.numberingFixedIndex ?? null
  }

  /** Zero-based: index 0 is shown as the first number. */
  get numberingIndex(): number | null {
    return numberingIndexOf(this.ownerDocument.internalRepository, this.id)
  }

  // Task, as derived for the whole sheet

  get taskIndex(): TaskIndex | null {
    // The getters below read their values from this one lookup result. It is null for a topic
    // without an entry in the index, and they then fall back to null, an empty list or their own
    // default.
    return taskIndexOf(this.ownerDocument.internalRepository, this.id)
  }

  /**
   * Kept apart from taskIndex, so one of the two may be null while the other is not.
   */
  get taskDependenciesIndex(): TaskDependenciesIndex | null {
    return taskDependenciesIndexOf(this.ownerDocument.internalRepository, this.id)
  }

  get taskPresentation(): TaskIndex['taskPresentation'] | null {
    return this.taskIndex?.taskPresentation ?? null
  }

  get todoStatus(): TaskIndex['todoStatus'] | null {
    return this.taskIndex?.todoStatus ?? null
  }

  get todoProgress(): TaskIndex['todoProgress'] | null {
    return this.taskIndex?.todoProgress ?? null
  }

  /**
   * The rollup values are fields of their own in the index. Neither kind stands in for the other:
   * a missing rollup answers null even when the plain value is set.
   */
  get todoRollupProgress(): TaskIndex['todoRollupProgress'] | null {
    return this.taskIndex?.todoRollupProgress ?? null
  }

  get taskProgress(): TaskIndex['taskProgress'] | null {
    return this.taskIndex?.taskProgress ?? null
  }

  get taskRollupProgress(): TaskIndex['taskRollupProgress'] | null {
    return this.taskIndex?.taskRollupProgress ?? null
  }

  get taskStartDate(): TaskIndex['taskStartDate'] | null {
    return this.taskIndex?.taskStartDate ?? null
  }

  get taskRollupStartDate(): TaskIndex['taskRollupStartDate'] | null {
    return this.taskIndex?.taskRollupStartDate ?? null
  }

  get taskDueDate(): TaskIndex['taskDueDate'] | null {
    return this.taskIndex?.taskDueDate ?? null
  }

  get taskRollupDueDate(): TaskIndex['taskRollupDueDate'] | null {
    return this.taskIndex?.taskRollupDueDate ?? null
  }

  get taskCreator(): TaskIndex['taskCreator'] | null {
    return this.taskIndex?.taskCreator ?? null
  }

  get taskPriority(): TaskIndex['taskPriority'] | null {
    return this.taskIndex?.taskPriority ?? null
  }

  get taskDurationDays(): TaskIndex['taskDurationDays'] | null {
    return this.taskIndex?.taskDurationDays ?? null
  }

  get taskRollupDurationDays(): TaskIndex['taskRollupDurationDays'] | null {
    return this.taskIndex?.taskRollupDurationDays ?? null
  }

  get taskDurationMilliseconds(): TaskIndex['taskDurationMilliseconds'] | null {
    return this.taskIndex?.taskDurationMilliseconds ?? null
  }

  get taskRollupDurationMilliseconds(): TaskIndex['taskRollupDurationMilliseconds'] | null {
    return this.taskIndex?.taskRollupDurationMilliseconds ?? null
  }

  /**
   * Answers ids, not views. It shares its search with taskDescendants and differs only in the kind
   * of task asked for.
   */
  get todoDescendants(): readonly string[] {
    return tasksBelow(this.ownerDocument.internalRepository, this.id, 'todo')
  }

  get taskAssignees(): readonly string[] {
    return this.taskIndex?.taskAssignees ?? []
  }

  get taskDescendants(): readonly string[] {
    return tasksBelow(this.ownerDocument.internalRepository, this.id, 'task')
  }

  /**
   * The one task getter that defaults to true. A topic with no task index therefore answers true,
   * and only a stored false gives false, so this cannot tell whether the topic is a task.
   */
  get taskLockDuration(): boolean {
    return this.taskIndex?.taskLockDuration ?? true
  }

  /**
   * Comes from the dependency index and not from the stored extension, so it need not match entry
   * for entry what extensionBy answers.
   */
  get taskPredecessors(): readonly TaskDependency[] {
    return this.taskDependenciesIndex?.predecessors ?? []
  }

  get taskSuccessors(): readonly TaskDependency[] {
    return this.taskDependenciesIndex?.successors ?? []
  }

  // Conversions and commands

  asRelationshipEnd(): RelationshipEndView {
    return requireRelationshipEnd(this.ownerDocument, this.id)
  }

  /**
   * Null for a topic that is not the summary topic of any summary.
   */
  asSummary(): SummaryView | null {
    return this.ownerSummary
  }

  /**
   * The result may be null, in which case there is no move to carry out, so callers must check
   * before using it.
   */
  asMovable(options: SingleTopicMoveOptions): TopicMover | null {
    return TopicMover.make(this.ownerDocument, this.id, options)
  }

  asRemovable(): TopicRemover | null {
    return TopicRemover.make(this.ownerDocument, this.id)
  }

  /**
   * Unlike asMovable and asRemovable, this has no null answer.
   */
  asMutable(): TopicMutation {
    return new TopicMutation(this.ownerDocument, this.id)
  }

  /**
   * The builder receives neither the document nor this topic's id, so it starts out the same
   * whichever topic it is asked of.
   */
  Boundary(): BoundaryBuilder {
    return new BoundaryBuilder()
  }
}
