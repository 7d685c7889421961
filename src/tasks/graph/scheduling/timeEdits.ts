/*
 * The five ways to change a task's times. Each works out and checks the new times before it stores any of them, and
 * what follows from there can't fail: a refused edit leaves every task as it was.
 */
import { MS_PER_DAY } from '../../../document/schedule/localClock'
import { MIN_DURATION } from '../../../document/schedule/workingTimeCalculator'
import type { Task } from '../records/task'
import {
  calculateTaskMaxStartTime,
  calculateTaskMinFinishTime,
  calculateTaskMinStartTime,
  isResizable,
  laterOf,
} from './constraints'
import type { Plan } from './plan'
import { finishFrom, recalculateAffectedSubgraph, requiredStartOf, updateSummariesAbove } from './propagation'

/** The longest duration that an edit takes. */
export const MOST_DAYS = 36_500

/** The finish follows, to the end of any days off right after it. A task that lies too early is pushed as well. */
export function updateTaskDuration(plan: Plan, task: Task, duration: number): void {
  if (task.isSummaryTask()) {
    throw new Error(
      'Cannot directly set duration for summary tasks. Summary task duration is calculated from child tasks.',
    )
  }
  requireFinite('Duration', duration)
  if (duration < MIN_DURATION) throw new Error(`Duration cannot be less than one day, got ${duration}`)
  if (duration > MOST_DAYS * MS_PER_DAY) {
    throw new Error(`Duration cannot be greater than ${MOST_DAYS} days, got ${duration}`)
  }
  const { calculator, analyzer } = plan
  const { id, start } = task
  const finish = calculator.extendFinishToEndOfAdjacentNonWorkingDays(calculator.calculateFinish(start, duration))
  const required = analyzer.isTaskInCycle(id) ? undefined : requiredStartOf(plan, { id, start, duration })
  if (required !== undefined) startAt(plan, task, required, duration, finish ?? undefined)
  else store(plan, task, start, start === undefined ? undefined : finish, duration)
}

/** Drags the start edge of a task that can be resized; any other task moves as a whole. */
export function updateTaskStartTime(plan: Plan, task: Task, start: number | undefined): void {
  if (start === undefined || !isResizable(task)) {
    moveTaskStartTime(plan, task, start)
    return
  }
  checkNewStart(task, start)
  const allowed = Math.max(start, calculateTaskMinStartTime(plan, task) ?? start)
  stretch(plan, task, Math.min(allowed, calculateTaskMaxStartTime(plan, task) ?? allowed), task.finish)
}

/** Moves the whole task. Without a start it goes as early as its dependencies allow, or loses its times. */
export function moveTaskStartTime(plan: Plan, task: Task, start: number | undefined): void {
  checkNewStart(task, start)
  const allowed = laterOf(start, calculateTaskMinStartTime(plan, task))
  if (allowed === undefined) store(plan, task, undefined, undefined, task.duration)
  else startAt(plan, task, allowed, task.duration, task.finish)
}

/** Drags the finish edge of a task that can be resized; any other task moves so that it ends at that very instant. */
export function updateTaskFinishTime(plan: Plan, task: Task, finish: number | undefined): void {
  refuseSummary(task, 'finish time')
  if (finish !== undefined) requireFinite('Finish time', finish)
  const allowed = laterOf(finish, calculateTaskMinFinishTime(plan, task))
  if (allowed === undefined) store(plan, task, undefined, undefined, task.duration)
  else if (finish !== undefined && isResizable(task) && task.hasStartTime()) stretch(plan, task, task.start, allowed)
  else {
    const computed = plan.calculator.calculateStart(allowed, task.duration)
    const start = plan.calculator.preserveUserStartIfAdjacentNonWorkingDay(task.start, computed)
    store(plan, task, start, allowed, task.duration)
  }
}

/** Sets both edges, whether the duration is locked or not. */
export function updateTaskTimes(plan: Plan, task: Task, start: number, finish: number): void {
  refuseSummary(task, 'times')
  if (typeof start !== 'number' || typeof finish !== 'number') {
    throw new Error('Start time and finish time are required')
  }
  if (!Number.isFinite(start) || !Number.isFinite(finish)) {
    throw new Error('Start time and finish time must be valid numbers')
  }
  checkNewStart(task, start)
  if (finish < start) throw new Error('Finish time cannot be less than start time')
  stretch(plan, task, Math.max(start, calculateTaskMinStartTime(plan, task) ?? start), finish)
}

export function requireFinite(name: string, value: number): void {
  if (!Number.isFinite(value)) throw new Error(`${name} must be a finite number, got ${value}`)
}

function checkNewStart(task: Task, start: number | undefined): void {
  refuseSummary(task, 'start time')
  if (start === undefined) return
  requireFinite('Start time', start)
  if (start < 0) throw new Error('Start time cannot be negative')
}

function refuseSummary(task: Task, edited: string): void {
  if (!task.isSummaryTask()) return
  throw new Error(
    `Cannot directly set ${edited} for summary tasks. Summary task times are calculated from child tasks.`,
  )
}

/** Gives the task the working time between the two as its duration. */
function stretch(plan: Plan, task: Task, start: number, finish: number | undefined): void {
  startAt(plan, task, start, plan.calculator.calculateDuration(start, finish) ?? task.duration, finish)
}

function startAt(plan: Plan, task: Task, start: number, duration: number, wishedFinish: number | undefined): void {
  store(plan, task, start, finishFrom(plan, start, { duration, finish: wishedFinish }), duration)
}

/** A time is undefined to clear it, and null where the calendar found none. */
type NewTime = number | undefined | null

function store(plan: Plan, task: Task, start: NewTime, finish: NewTime, duration: number): void {
  if (start === null || finish === null) {
    const given = start === null ? `finish: ${finish}` : `start: ${start}`
    throw new Error(`Cannot find a date in the calendar for task '${task.id}', got ${given}, duration: ${duration}`)
  }
  // Its followers may have been dragged to where they would be pushed away from now.
  if (start === task.start && finish === task.finish && duration === task.duration) return
  task.setTiming(start, finish)
  task.duration = duration
  recalculateAffectedSubgraph(plan, plan.dependencies.getSuccessors(task.id))
  updateSummariesAbove(plan, [task])
}
