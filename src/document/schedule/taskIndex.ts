/*
 * Derives what the topics of a sheet show as tasks, from their own stored content and from
 * everything below them. `recalculateSheetTasks` picks the sheets that hold a valid task and has a
 * `SheetTaskIndexer` walk each tree from the bottom up, so that a parent finds the finished
 * indexes of its children. The same walk turns dependencies around, so that a topic also knows who
 * waits for it. Both maps end up in the draft. `removeTaskDependenciesOn` relies on them and has
 * to run while the index still lists the successors of the topic.
 */
import { isRawObject } from '../../basics/rawJson'
import { makeNameRecord, ownEntryOf, setElementField, sheetElementOf, topicElementOf } from '../repository/access'
import type { RepositoryDraft } from '../repository/draft'
import type { JsonObject, JsonValue, Repository, SheetElement, TopicElement } from '../repository/elements'
import { setSheetTaskIndexes, taskDependenciesIndexOf } from '../repository/indexes'
import { ExtensionProviders } from '../vocabulary/extensionIds'
import { MS_PER_DAY } from './localClock'
import {
  dependencyEntriesOf,
  normalizeTaskAttributes,
  type TaskAttributes,
  type TaskDependency,
} from './taskAttributes'
import { emptyRollup, rollUpTasks, rollUpTodos, roundToHundredths, type TaskRollup } from './taskRollups'
import { completeTaskSchedule, makeSheetCalculator } from './taskSchedule'
import { workingDaySettingsOf } from './workingDaySettings'
import type { WorkingTimeCalculator } from './workingTimeCalculator'

/**
 * A number as progress makes a planned task, even when there is a status too. Any other valid task
 * is a to-do, shown with progress once there are to-dos below it.
 */
export type TaskPresentation = 'planned-task' | 'todo-checkbox' | 'todo-progress'

/** What a topic's task looks like once everything below it has been rolled up; `tasksBelow` lists what that is. */
export interface TaskIndex {
  /**
   * The topic's own task with its schedule completed; null when only topics below have tasks.
   */
  readonly taskAttributes: TaskAttributes | null
  readonly taskPresentation: TaskPresentation | null
  readonly todoStatus: 'todo' | 'done' | null
  readonly todoProgress: number | null
  readonly todoRollupProgress: number | null
  /**
   * Set for planned tasks only, and taken from the members below when these have any progress.
   * `taskRollupProgress` holds that mean for other topics too, which is how it travels up through
   * them.
   */
  readonly taskProgress: number | null
  readonly taskRollupProgress: number | null
  readonly taskStartDate: number | null
  readonly taskDueDate: number | null
  readonly taskRollupStartDate: number | null
  readonly taskRollupDueDate: number | null
  /**
   * Rolled-up durations are rounded up to whole days, the topic's own is not: 36 hours give 2 in a
   * roll-up and 1.5 here when nothing below has dates.
   */
  readonly taskDurationDays: number | null
  readonly taskDurationMilliseconds: number | null
  readonly taskRollupDurationDays: number | null
  readonly taskRollupDurationMilliseconds: number | null
  readonly taskPriority: number | null
  /**
   * True unless the task says otherwise, also for topics without a task.
   */
  readonly taskLockDuration: boolean
  readonly taskCreator: string | null
  readonly taskAssignees: readonly string[]
}

/** Who waits for whom. `predecessors` is there only for a planned task that has dependencies. */
export interface TaskDependenciesIndex {
  /**
   * May be empty, when all dependencies lead out of the sheet.
   */
  readonly predecessors?: readonly TaskDependency[]
  readonly successors?: readonly TaskDependency[]
}

/** Derives the task data of whole sheets anew. A sheet without valid tasks ends without any. */
export function recalculateSheetTasks(draft: RepositoryDraft, sheetIds: ReadonlySet<string>): void {
  // One pass over all task topics serves every requested sheet. Once a sheet is known to have a
  // task, its other topics are not normalised again here.
  const withTasks = new Set<string>()
  for (const [topicId, sheetId] of draft.taskTopics.entries()) {
    if (sheetIds.has(sheetId) && !withTasks.has(sheetId) && hasTask(draft, topicId)) withTasks.add(sheetId)
  }
  for (const sheetId of sheetIds) {
    const sheet = withTasks.has(sheetId) ? sheetElementOf(draft, sheetId) : null
    // Sheets without a valid task or a root topic are set to null as well; skipping them would
    // leave an earlier index in place.
    setSheetTaskIndexes(draft, sheetId, sheet?.rootTopicId ? indexTasks(draft, sheet, sheet.rootTopicId) : null)
  }
}

function indexTasks(repo: Repository, { id, nonWorkingDaysSkipping }: SheetElement, rootTopicId: string) {
  // One calculator, and so one calendar, serves all tasks of the sheet.
  const calculator = makeSheetCalculator(workingDaySettingsOf(repo, id), nonWorkingDaysSkipping === 'skip')
  const { tasks, dependencies } = new SheetTaskIndexer(repo, id, calculator).indexTree(rootTopicId)
  // The maps alone: the indexer would keep the whole draft in memory.
  return { tasks, dependencies }
}

/** Whether any topic of the sheet carries a valid task. */
export function sheetHasTasks(repo: Repository, sheetId: string): boolean {
  for (const [topicId, ownerSheetId] of repo.taskTopics.entries()) {
    if (ownerSheetId === sheetId && hasTask(repo, topicId)) return true
  }
  return false
}

/** Takes a topic that goes away out of the dependencies of every task that waits for it. */
export function removeTaskDependenciesOn(draft: RepositoryDraft, topicId: string): void {
  // Here `id` is the waiting task, whose content is rewritten, and not the topic that goes away.
  for (const { id } of taskDependenciesIndexOf(draft, topicId)?.successors ?? []) {
    const successor = topicElementOf(draft, id)
    const extension = taskExtensionOf(draft, id)
    if (!successor || !extension || !isRawObject(extension.content)) continue
    const { dependencies, ...others } = extension.content
    if (!Array.isArray(dependencies)) continue
    // Entries of any other shape are kept as they are, since they can't name the topic.
    const kept = dependencies.filter((entry: JsonValue) => !isRawObject(entry) || entry.id !== topicId)
    // The field goes altogether when nothing is left, instead of staying as an empty list.
    const content: JsonObject = kept.length > 0 ? { ...others, dependencies: kept } : others
    const extensions = makeNameRecord(successor.extensions)
    extensions[ExtensionProviders.Task] = { ...extension, content }
    setElementField(draft, successor, 'extensions', extensions)
  }
}

/**
 * Being listed in `taskTopics` is not enough: content such as an unknown status with a start date
 * normalises to null.
 */
const hasTask = (repo: Repository, topicId: string) => normalizeTaskAttributes(taskExtensionOf(repo, topicId)) !== null

const taskExtensionOf = (repo: Repository, topicId: string) =>
  ownEntryOf(topicElementOf(repo, topicId)?.extensions, ExtensionProviders.Task)

/**
 * Lists that still grow during the walk; outside, they are seen as the read-only
 * `TaskDependenciesIndex`.
 */
interface DependencyLists {
  predecessors?: TaskDependency[]
  successors?: TaskDependency[]
}

class SheetTaskIndexer {
  readonly tasks = new Map<string, TaskIndex>()
  readonly dependencies = new Map<string, DependencyLists>()

  constructor(
    private readonly repo: Repository,
    private readonly sheetId: string,
    private readonly calculator: WorkingTimeCalculator,
  ) {}

  indexTree(rootTopicId: string): this {
    // A list instead of recursion: trees from files may be deeper than the call stack.
    const topics: TopicElement[] = []
    // A topic is listed before anything below it is even looked up, so the reversed list has every
    // child ahead of its parent.
    const pending = [rootTopicId]
    for (let id = pending.pop(); id !== undefined; id = pending.pop()) {
      const topic = topicElementOf(this.repo, id)
      // An id without an element is passed over, along with whatever would hang on it.
      if (!topic) continue
      topics.push(topic)
      for (const child of topic.children ?? []) pending.push(child)
      // Floating and summary topics get indexes of their own, although their parents leave them
      // out.
      for (const child of topic.detachedChildren ?? []) pending.push(child)
      for (const summaryTopic of topic.summaries ?? []) pending.push(summaryTopic)
    }
    // Topics below come first: a task is as far as they are.
    for (const topic of topics.reverse()) this.indexTopic(topic)
    return this
  }

  private indexTopic({ id, children = [], extensions }: TopicElement): void {
    const extension = ownEntryOf(extensions, ExtensionProviders.Task)
    const attributes = completeTaskSchedule(normalizeTaskAttributes(extension), this.calculator)
    // Floating topics and summary topics below don't add to their parent's progress.
    const members: TaskIndex[] = []
    for (const child of children) {
      const index = this.tasks.get(child)
      // Comparing with the shared object is enough to tell that a child has no task and none
      // below. Such children have nothing to add to a mean or a date range.
      if (index && index !== indexWithoutTasks) members.push(index)
    }
    this.tasks.set(
      id,
      attributes || members.length > 0
        ? makeTaskIndex(attributes, rollUpTasks(members, this.calculator), rollUpTodos(members))
        : indexWithoutTasks,
    )
    this.indexDependencies(id, attributes)
  }

  private indexDependencies(id: string, attributes: TaskAttributes | null): void {
    // Comes before the checks, so every topic that is walked gets an entry, if only an empty one.
    const own = this.dependenciesOf(id)
    // To-dos may carry dependencies in their content, but they don't count here.
    if (typeof attributes?.progress !== 'number') return
    const entries = dependencyEntriesOf(attributes)
    if (entries.length === 0) return
    const predecessors: TaskDependency[] = []
    own.predecessors = predecessors
    for (const entry of entries) {
      const predecessor = this.dependenciesOf(entry.id)
      // A dependency on a topic of another sheet, or on none at all, is no predecessor. It is
      // still noted as a successor under the id it names.
      if (this.repo.elements.get(entry.id)?.sheetId === this.sheetId) predecessors.push(entry)
      predecessor.successors ??= []
      // The entry is turned around: when `b` waits for `{ id: 'a', type: 'FS', lag: 1 }`, `a` gets
      // the same type and lag with the id `b`.
      predecessor.successors.push({ ...entry, id })
    }
  }

  /**
   * Creates the lists on first request, because a task may be named as predecessor before the walk
   * reaches it. Callers change the returned object in place.
   */
  private dependenciesOf(id: string): DependencyLists {
    const known = this.dependencies.get(id)
    if (known) return known
    const lists: DependencyLists = {}
    this.dependencies.set(id, lists)
    return lists
  }
}

function makeTaskIndex(
  attributes: TaskAttributes | null,
  tasks: TaskRollup,
  todoRollupProgress: number | null,
): TaskIndex {
  const presentation = presentationOf(attributes, todoRollupProgress)
  // For a to-do this is null, which empties its date and duration fields; the roll-up fields keep
  // what the members gave.
  const planned = presentation === 'planned-task' ? attributes : null
  const { start = null, due = null, duration = null, progress = null } = planned ?? {}
  return {
    taskAttributes: attributes,
    taskPresentation: presentation,
    todoStatus: attributes?.status ?? null,
    todoProgress: todoProgressOf(presentation, attributes, todoRollupProgress),
    todoRollupProgress,
    taskProgress: progress === null ? null : (tasks.progress ?? roundToHundredths(progress)),
    taskRollupProgress: tasks.progress,
    taskStartDate: planned && (tasks.start ?? start),
    taskDueDate: planned && (tasks.due ?? due),
    taskRollupStartDate: tasks.start,
    taskRollupDueDate: tasks.due,
    taskDurationDays: planned && (tasks.durationDays ?? (duration === null ? null : duration / MS_PER_DAY)),
    taskDurationMilliseconds: planned && (tasks.duration ?? duration),
    taskRollupDurationDays: tasks.durationDays,
    taskRollupDurationMilliseconds: tasks.duration,
    taskPriority: attributes?.priority ?? null,
    taskLockDuration: attributes?.lockDuration ?? true,
    taskCreator: typeof attributes?.creator === 'string' ? attributes.creator : null,
    taskAssignees: Array.isArray(attributes?.assignees)
      ? attributes.assignees.filter(assignee => typeof assignee === 'string')
      : [],
  }
}

function presentationOf(attributes: TaskAttributes | null, todoRollupProgress: number | null): TaskPresentation | null {
  if (attributes === null) return null
  // Has to come before the to-do cases, as a task with both progress and status counts as planned.
  if (attributes.progress !== null) return 'planned-task'
  return todoRollupProgress === null ? 'todo-checkbox' : 'todo-progress'
}

function todoProgressOf(
  presentation: TaskPresentation | null,
  attributes: TaskAttributes | null,
  todoRollupProgress: number | null,
): number | null {
  // With to-dos below, the topic's own status no longer matters: one marked done over members at 1
  // and 0 shows 0.5.
  if (presentation === 'todo-progress') return todoRollupProgress
  return presentation === 'todo-checkbox' ? Number(attributes?.status === 'done') : null
}

/** Most topics have no task and none below: they share this one. */
const indexWithoutTasks: TaskIndex = makeTaskIndex(null, emptyRollup, null)
