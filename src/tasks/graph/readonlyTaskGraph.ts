import { requireValue } from '../../basics/existence'
import type { WorkingDaySettings } from '../../document/schedule/workingDaySettings'
import type { DurationOptions } from '../../document/schedule/workingTimeCalculator'
import type { Dependency, DependencyRecord } from './dependencies/dependency'
import type { DependencyValidity } from './dependencies/dependencyManager'
import type { DependencyLists } from './dependencies/dependencyTable'
import type { LongestPathResult } from './dependencies/graphAnalyzer'
import type { Task } from './records/task'
import {
  calculateTaskMaxStartTime,
  calculateTaskMinFinishTime,
  calculateTaskMinStartTime,
} from './scheduling/constraints'
import { makePlan, type Plan } from './scheduling/plan'
import { type ScheduleValidationResult, validateSchedule } from './scheduling/validation'

export interface CriticalPathResult extends LongestPathResult {
  readonly criticalTasks: ReadonlySet<string>
}

/** All that can be asked of a task graph; `TaskGraph` adds the edits. Tasks and dependencies are the live ones. */
export class ReadonlyTaskGraph {
  protected readonly plan: Plan

  /** Without settings every day is a working day. They never change: other settings take another graph. */
  constructor(workingDaySettings?: WorkingDaySettings | null) {
    this.plan = makePlan(workingDaySettings ?? null)
  }

  // Tasks

  getTask(taskId: string): Task | undefined {
    return this.plan.tasks.getTask(taskId)
  }

  /** In the order of adding. */
  getAllTasks(): Task[] {
    return this.plan.tasks.getAllTasks()
  }

  getChildTasks(taskId: string): Task[] {
    return this.plan.tasks.getChildTasks(taskId)
  }

  getTopLevelTasks(): Task[] {
    return this.plan.tasks.getTopLevelTasks()
  }

  // Dependencies

  /** Those that schedule: between two regular tasks. */
  getAllDependencies(): Dependency[] {
    return this.plan.dependencies.normal.all()
  }

  getTaskDependencies(taskId: string): DependencyLists<Dependency> {
    return this.plan.dependencies.normal.listsOf(taskId)
  }

  getAllSummaryTaskDependencies(): Dependency[] {
    return this.plan.dependencies.atSummaries.all()
  }

  getSummaryTaskDependencies(taskId: string): DependencyLists<Dependency> {
    return this.plan.dependencies.atSummaries.listsOf(taskId)
  }

  getAllInvalidDependencies(): DependencyRecord[] {
    return this.plan.dependencies.invalid.all()
  }

  getTaskInvalidDependencies(taskId: string): DependencyLists<DependencyRecord> {
    return this.plan.dependencies.invalid.listsOf(taskId)
  }

  getValidPredecessors(taskId: string): string[] {
    return this.plan.dependencies.getValidPredecessors(taskId)
  }

  getValidSuccessors(taskId: string): string[] {
    return this.plan.dependencies.getValidSuccessors(taskId)
  }

  getValidDependencyTypes(fromTaskId: string, toTaskId: string): DependencyValidity {
    return this.plan.dependencies.getValidDependencyTypes(fromTaskId, toTaskId)
  }

  // Cycles and other conflicts

  hasCycle(): boolean {
    return this.plan.analyzer.hasCycle()
  }

  /** At most a thousand, each as its ids in the order of its dependencies. */
  getAllCycles(): readonly (readonly string[])[] {
    return this.plan.analyzer.getAllCycles()
  }

  refreshCycleCache(): void {
    this.plan.analyzer.invalidateCycleCache()
  }

  /** Whether any dependency is invalid, ends at a summary task or lies on a cycle. */
  hasConflictDependency(): boolean {
    const { invalid, atSummaries } = this.plan.dependencies
    return invalid.size > 0 || atSummaries.size > 0 || this.hasCycle()
  }

  /** Whether the task is at either end of such a dependency. */
  detectTaskHasConflictDependency(taskId: string): boolean {
    const { invalid, atSummaries } = this.plan.dependencies
    return invalid.involves(taskId) || atSummaries.involves(taskId) || this.plan.analyzer.isTaskInCycle(taskId)
  }

  /** Whether this dependency ends at a summary task or lies on a cycle. Invalid ones don't count here. */
  isConflictDependency(fromTaskId: string, toTaskId: string): boolean {
    const { dependencies, analyzer } = this.plan
    const isAtSummary = dependencies.atSummaries.get(fromTaskId, toTaskId) !== undefined
    return isAtSummary || analyzer.isDependencyInCycle(fromTaskId, toTaskId)
  }

  // The schedule

  calculateTaskMinStartTime(taskId: string): number | undefined {
    const task = this.getTask(taskId)
    return task && calculateTaskMinStartTime(this.plan, task)
  }

  calculateTaskMinFinishTime(taskId: string): number | undefined {
    const task = this.getTask(taskId)
    return task && calculateTaskMinFinishTime(this.plan, task)
  }

  calculateTaskMaxStartTime(taskId: string): number | undefined {
    const task = this.getTask(taskId)
    return task && calculateTaskMaxStartTime(this.plan, task)
  }

  /** Throws for a graph with cycles. */
  calculateCriticalPath(): CriticalPathResult {
    const longest = this.plan.analyzer.findLongestPath()
    return { ...longest, criticalTasks: new Set(longest.path) }
  }

  validateSchedule(): ScheduleValidationResult {
    return validateSchedule(this.plan)
  }

  // The calendar

  getWorkingDaySettings(): WorkingDaySettings | undefined {
    return this.plan.calculator.calendar.settings ?? undefined
  }

  isWorkingDay(time: number): boolean {
    return this.plan.calculator.calendar.isWorkingDay(time)
  }

  /** Null when there is none within a hundred years. */
  findNextWorkingDay(time: number): number | null {
    return this.plan.calculator.calendar.findNextWorkingDay(time)
  }

  /** Null when there is none within a hundred years. */
  findPreviousWorkingDay(time: number): number | null {
    return this.plan.calculator.calendar.findPreviousWorkingDay(time)
  }

  /** The working time between the two, by default in whole days and at least one. */
  calculateWorkingDaysDuration(start: number, finish: number, options?: DurationOptions): number {
    return requireValue(this.plan.calculator.calculateDuration(start, finish, options))
  }
}
