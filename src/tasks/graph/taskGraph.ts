import type { WorkingDaySettings } from '../../document/schedule/workingDaySettings'
import {
  type Dependency,
  type DependencyOptions,
  type DependencyRecord,
  recordOf,
  type UncheckedDependencyOptions,
} from './dependencies/dependency'
import { OperationDispatcher, type OperationListener } from './operations/operationDispatcher'
import {
  createOperation,
  type TaskOperationPayloads,
  type TaskOperationType,
  timeChangesBetween,
} from './operations/taskOperation'
import { ReadonlyTaskGraph } from './readonlyTaskGraph'
import { type Task, type TaskAssignee, type TaskOptions, timesOf } from './records/task'
import { isTaskJsonEquals, isWorkingDaySettingsEquals } from './records/taskEquality'
import { asForest, type TaskJson } from './records/taskJson'
import { calculateInitialSchedule, type ScheduleCorrection } from './scheduling/initialSchedule'
import { recalculateAffectedSubgraph } from './scheduling/propagation'
import * as timeEdits from './scheduling/timeEdits'
import { type DependencyDefaults, fillFromJson, graphToJson } from './taskGraphSerializer'

export interface FromJsonOptions extends DependencyDefaults {
  readonly workingDaySettings?: WorkingDaySettings | null
  /** Builds a new graph even when the last one holds this very plan. */
  readonly ignoreCache?: boolean
  /** Called in a microtask, and only when a new graph was built. */
  readonly onComplete?: (completion: FromJsonCompletion) => void
}

export interface FromJsonCompletion {
  readonly graph: TaskGraph
  readonly corrections: readonly ScheduleCorrection[]
  readonly invalidDependencies: readonly DependencyRecord[]
  readonly summaryTaskDependencies: readonly Dependency[]
}

/**
 * A plan that keeps itself in order: every edit moves the tasks that depend on it, and is announced to the listeners as
 * operations, 16 ms after the last edit or, with `flush`, before it returns. An edit that changes nothing announces and
 * flushes nothing. One that is refused throws, and leaves the graph as it was.
 */
export class TaskGraph extends ReadonlyTaskGraph {
  private static lastInstanceFromJson: TaskGraph | undefined

  private readonly dispatcher = new OperationDispatcher()
  private isInitializing = false
  private lastInitializationCorrections: readonly ScheduleCorrection[] = []

  // Building

  /** The graph that was built last, with its listeners, if by now it holds exactly this plan; else a new one. */
  static fromJson(json: TaskJson | readonly TaskJson[], options: FromJsonOptions = {}): TaskGraph {
    const { workingDaySettings, ignoreCache, onComplete } = options
    const forest = asForest(json)
    const last = TaskGraph.lastInstanceFromJson
    if (!ignoreCache && last?.holds(forest, workingDaySettings)) return last

    const graph = new TaskGraph(workingDaySettings)
    graph.init(() => fillFromJson(graph, forest, options))
    if (onComplete) {
      const completion = {
        graph,
        corrections: graph.getInitializationCorrections(),
        invalidDependencies: graph.getAllInvalidDependencies(),
        summaryTaskDependencies: graph.getAllSummaryTaskDependencies(),
      }
      queueMicrotask(() => onComplete(completion))
    }
    TaskGraph.lastInstanceFromJson = graph
    return graph
  }

  /** Lets go of the graph that `fromJson` would reuse. */
  static forgetLastInstance(): void {
    TaskGraph.lastInstanceFromJson = undefined
  }

  toJson(): TaskJson[] {
    return graphToJson(this)
  }

  /** Fills the graph without announcing anything, and schedules all of it once at the end. */
  init<Result>(build: (graph: this) => Result): Result {
    const wasInitializing = this.isInitializing
    this.isInitializing = true
    try {
      const result = build(this)
      this.lastInitializationCorrections = calculateInitialSchedule(this.plan)
      return result
    } finally {
      this.isInitializing = wasInitializing
    }
  }

  getInitializationCorrections(): readonly ScheduleCorrection[] {
    return this.lastInitializationCorrections
  }

  // Listeners

  addOperationListener(listener: OperationListener): void {
    this.dispatcher.addListener(listener)
  }

  removeOperationListener(listener: OperationListener): void {
    this.dispatcher.removeListener(listener)
  }

  flushPendingOperations(): void {
    this.dispatcher.flushOperations()
  }

  // Tasks

  /** Schedules nothing, not even the parent. */
  addTask(taskOptions: TaskOptions, flush = false): Task {
    const task = this.plan.tasks.addTask(taskOptions)
    // A parent that has just become a summary is on no cycle any more.
    if (task.isChildTask()) this.refreshCycleCache()
    this.announce('ADD_TASK', { taskId: task.id, taskOptions }, flush)
    return task
  }

  /** The tasks that it kept on a cycle are scheduled. Its children stay behind. */
  removeTask(taskId: string, flush = false): void {
    const cycleMates = [...this.plan.analyzer.getTasksInCyclesContainingTask(taskId)].filter(id => id !== taskId)
    const removedTask = this.plan.tasks.removeTask(taskId).toInterface()
    const removedDependencies = this.plan.dependencies.normal.deleteAllOf(taskId).map(recordOf)
    this.plan.dependencies.removeTaskDependencies(taskId)
    const watched = this.reschedule(cycleMates)
    this.announce('REMOVE_TASK', { taskId, removedTask, removedDependencies }, flush, watched)
  }

  /** Listeners and pending operations stay. */
  clear(flush = false): void {
    const clearedTasks = this.getAllTasks().map(task => task.toInterface())
    const clearedDependencies = this.getAllDependencies().map(recordOf)
    this.plan.tasks.clear()
    this.plan.dependencies.clear()
    this.refreshCycleCache()
    this.announce('CLEAR_GRAPH', { clearedTasks, clearedDependencies }, flush)
  }

  // Dependencies

  /** Makes each of the regular tasks wait for the one before it, wherever that is allowed. */
  linkTasks(taskIds: readonly string[], options?: DependencyOptions, flush = false): void {
    const dependencies: DependencyRecord[] = []
    let previous: string | undefined
    for (const id of taskIds.filter(id => this.plan.tasks.isRegularTask(id))) {
      if (previous !== undefined && this.getValidDependencyTypes(previous, id).canCreateDependency) {
        const added = this.plan.dependencies.addDependency(previous, id, options)
        if (added) dependencies.push(recordOf(added))
      }
      previous = id
    }
    if (dependencies.length === 0) return
    const targets = dependencies.map(({ toTaskId }) => toTaskId)
    this.announce('LINK_TASKS', { taskIds: targets, dependencies }, flush, this.reschedule(targets))
  }

  /** Refuses nothing: what can't be scheduled becomes a conflict. Ask `getValidDependencyTypes` first to avoid that. */
  addDependency(fromTaskId: string, toTaskId: string, options?: UncheckedDependencyOptions, flush = false): void {
    const added = this.plan.dependencies.addDependency(fromTaskId, toTaskId, options)
    if (!added) return
    const isNormal = this.plan.dependencies.normal.get(fromTaskId, toTaskId) !== undefined
    const watched = isNormal ? this.reschedule([toTaskId, fromTaskId]) : []
    this.announce('ADD_DEPENDENCY', recordOf(added), flush, watched)
  }

  updateDependency(fromTaskId: string, toTaskId: string, changes: DependencyOptions, flush = false): void {
    const dependency = this.plan.dependencies.requireDependency(fromTaskId, toTaskId)
    if (changes.type === dependency.type && changes.lag === dependency.lag) return
    if (!this.plan.dependencies.updateDependency(fromTaskId, toTaskId, changes)) return
    const payload = { fromTaskId, toTaskId, updatedDependency: recordOf(dependency) }
    this.announce('UPDATE_DEPENDENCY', payload, flush, this.reschedule([toTaskId]))
  }

  /** The tasks that it kept on a cycle are scheduled. */
  removeDependency(fromTaskId: string, toTaskId: string, flush = false): void {
    const wasInCycle = this.plan.analyzer.isDependencyInCycle(fromTaskId, toTaskId)
    const removedDependency = recordOf(this.plan.dependencies.removeDependency(fromTaskId, toTaskId))
    const freed = wasInCycle ? [toTaskId, fromTaskId] : [toTaskId]
    const watched = this.reschedule(this.plan.tasks.isRegularTask(toTaskId) ? freed : [])
    this.announce('REMOVE_DEPENDENCY', { fromTaskId, toTaskId, removedDependency }, flush, watched)
  }

  /** Of every kind, at either end. Schedules nothing. */
  removeTaskDependencies(taskId: string, flush = false): void {
    const removedDependencies = this.plan.dependencies.removeTaskDependencies(taskId).map(recordOf)
    this.refreshCycleCache()
    this.announce('REMOVE_TASK_DEPENDENCIES', { taskId, removedDependencies }, flush)
  }

  // Times

  /** In milliseconds of working time, from one day to 36,500. */
  updateTaskDuration(taskId: string, duration: number, flush = false): void {
    const task = this.plan.tasks.requireTask(taskId)
    if (duration === task.duration) return
    this.editTimes('UPDATE_TASK_DURATION', task, flush, () => timeEdits.updateTaskDuration(this.plan, task, duration))
  }

  /** Resizes an unlocked task and moves a locked one. Answers the start that it has then. */
  updateTaskStartTime(taskId: string, start: number | undefined, flush = false): number | undefined {
    return this.applyStartTimeChange(taskId, start, flush, timeEdits.updateTaskStartTime)
  }

  /** Moves the task, locked or not. Answers the start that it has then. */
  moveTaskStartTime(taskId: string, start: number | undefined, flush = false): number | undefined {
    return this.applyStartTimeChange(taskId, start, flush, timeEdits.moveTaskStartTime)
  }

  /** Resizes an unlocked task and moves a locked one. Answers the finish that it has then. */
  updateTaskFinishTime(taskId: string, finish: number | undefined, flush = false): number | undefined {
    const task = this.plan.tasks.requireTask(taskId)
    if (finish === task.finish) return finish
    this.editTimes('UPDATE_TASK_FINISH_TIME', task, flush, () =>
      timeEdits.updateTaskFinishTime(this.plan, task, finish),
    )
    return task.finish
  }

  updateTaskTimes(taskId: string, start: number, finish: number, flush = false): void {
    const task = this.plan.tasks.requireTask(taskId)
    if (start === task.start && finish === task.finish) return
    this.editTimes('UPDATE_TASK_TIMES', task, flush, () => timeEdits.updateTaskTimes(this.plan, task, start, finish))
  }

  // Other properties

  /** In percent. */
  updateTaskProgress(taskId: string, progress: number, flush = false): void {
    const task = this.plan.tasks.requireTask(taskId)
    if (task.isSummaryTask()) {
      throw new Error(
        'Cannot directly set progress for summary tasks. Summary task progress is calculated from child tasks.',
      )
    }
    if (progress < 0) throw new Error('Progress cannot be negative')
    if (progress > 100) throw new Error('Progress cannot be greater than 100')
    timeEdits.requireFinite('Progress', progress)
    const previousProgress = task.progress
    if (progress === previousProgress) return
    task.progress = progress
    this.announce('UPDATE_TASK_PROGRESS', { taskId, newProgress: progress, previousProgress }, flush)
  }

  updateTaskName(taskId: string, name: string | undefined, flush = false): void {
    const task = this.plan.tasks.requireTask(taskId)
    const previousName = task.name
    if (name === previousName) return
    task.name = name
    this.announce('UPDATE_TASK_NAME', { taskId, newName: name, previousName }, flush)
  }

  updateTaskCreator(taskId: string, creator: string | undefined, flush = false): void {
    const task = this.plan.tasks.requireTask(taskId)
    const previousCreator = task.creator
    if (creator === previousCreator) return
    task.creator = creator
    this.announce('UPDATE_TASK_CREATOR', { taskId, newCreator: creator, previousCreator }, flush)
  }

  updateTaskPriority(taskId: string, priority: number | undefined, flush = false): void {
    const task = this.plan.tasks.requireTask(taskId)
    const previousPriority = task.priority
    if (priority === previousPriority) return
    task.priority = priority
    this.announce('UPDATE_TASK_PRIORITY', { taskId, newPriority: priority, previousPriority }, flush)
  }

  updateTaskLockDuration(taskId: string, locked: boolean, flush = false): void {
    const task = this.plan.tasks.requireTask(taskId)
    if (task.isSummaryTask()) {
      throw new Error(
        'Cannot set duration lock for summary tasks. Summary task duration is calculated from child tasks.',
      )
    }
    if (locked === task.isDurationLocked()) return
    const previousLockDuration = task.lockDuration
    task.lockDuration = locked
    this.announce('UPDATE_TASK_LOCK_DURATION', { taskId, newLockDuration: locked, previousLockDuration }, flush)
  }

  addTaskAssignee(taskId: string, assignee: TaskAssignee, flush = false): void {
    this.editAssignees('ADD_TASK_ASSIGNEE', taskId, flush, assignees =>
      assignees.some(({ id }) => id === assignee.id) ? assignees : [...assignees, assignee],
    )
  }

  removeTaskAssignee(taskId: string, assignee: Pick<TaskAssignee, 'id'>, flush = false): void {
    this.editAssignees('REMOVE_TASK_ASSIGNEE', taskId, flush, assignees =>
      assignees.filter(({ id }) => id !== assignee.id),
    )
  }

  private holds(forest: readonly TaskJson[], settings: FromJsonOptions['workingDaySettings']): boolean {
    // The JSON leaves invalid dependencies out, so it can't tell whether they have been removed since.
    return (
      this.plan.dependencies.invalid.size === 0 &&
      isWorkingDaySettingsEquals(this.getWorkingDaySettings(), settings) &&
      isTaskJsonEquals(this.toJson(), forest)
    )
  }

  private applyStartTimeChange(
    taskId: string,
    start: number | undefined,
    flush: boolean,
    edit: typeof timeEdits.moveTaskStartTime,
  ): number | undefined {
    const task = this.plan.tasks.requireTask(taskId)
    if (start !== task.start) this.editTimes('UPDATE_TASK_START_TIME', task, flush, () => edit(this.plan, task, start))
    return task.start
  }

  private editTimes(type: TimeOperationType, task: Task, flush: boolean, edit: () => void): void {
    const before = timesOf(task)
    const watched = this.watch([task.id])
    edit()
    const changes = timeChangesBetween(
      before,
      task,
      type === 'UPDATE_TASK_DURATION' ? ['duration', 'finish'] : undefined,
    )
    if (changes) this.announce(type, { taskId: task.id, changes }, flush, watched)
  }

  private editAssignees(
    type: 'ADD_TASK_ASSIGNEE' | 'REMOVE_TASK_ASSIGNEE',
    taskId: string,
    flush: boolean,
    edit: (assignees: readonly TaskAssignee[]) => readonly TaskAssignee[],
  ): void {
    const task = this.plan.tasks.requireTask(taskId)
    const previousAssignees = task.assignees ?? []
    const newAssignees = edit(previousAssignees)
    if (newAssignees.length === previousAssignees.length) return
    task.assignees = newAssignees
    this.announce(type, { taskId, newAssignees, previousAssignees }, flush)
  }

  /** After a change of dependencies: schedules the tasks and all behind them, and answers those for `announce`. */
  private reschedule(taskIds: readonly string[]): readonly Task[] {
    this.refreshCycleCache()
    if (this.isInitializing || taskIds.length === 0) return []
    const watched = this.watch(taskIds)
    recalculateAffectedSubgraph(this.plan, taskIds)
    return watched
  }

  /** Remembers the times of the tasks and of all behind them, and answers those for `announce`. */
  private watch(taskIds: readonly string[]): readonly Task[] {
    if (this.isInitializing) return []
    const watched = this.plan.tasks.getTasks(this.plan.dependencies.withSuccessors(taskIds))
    this.dispatcher.captureTaskStatesBefore(watched)
    return watched
  }

  /** Queues what was asked, then which of the watched tasks that moved. */
  private announce<Type extends TaskOperationType>(
    type: Type,
    payload: TaskOperationPayloads[Type],
    flush: boolean,
    watched: readonly Task[] = [],
  ): void {
    if (!this.isInitializing) {
      const operation = createOperation(type, 'user', payload)
      this.dispatcher.queueOperation(operation)
      this.dispatcher.generateSystemUpdate(operation.id, watched)
    }
    if (flush) this.flushPendingOperations()
  }
}

type TimeOperationType = `UPDATE_TASK_${'DURATION' | 'START_TIME' | 'FINISH_TIME' | 'TIMES'}`
