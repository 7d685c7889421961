import { MS_PER_DAY } from '../../../document/schedule/localClock'
import { type Task, type TaskTimes, timesOf } from '../records/task'
import type { Plan } from './plan'
import { calculateSummaryDuration, calculateTaskSchedule, finishFrom, setTimingIfSound } from './propagation'

/** One change that the initial schedule made to a task as it was loaded. */
export interface ScheduleCorrection {
  readonly taskId: string
  readonly field: keyof TaskTimes
  readonly before: number | undefined
  readonly after: number | undefined
  readonly reason:
    | 'duration_rounded_to_unit'
    | 'inferred_with_non_working_days'
    | 'inferred_from_predecessors'
    | 'dependency_constraint'
    | 'summary_aggregation'
  readonly details?: string
}

/**
 * Makes freshly loaded tasks agree with the calendar, their dependencies and their children, and answers what that
 * changed, in order. Dependencies don't move the tasks on cycles, but those hold the tasks behind them.
 */
export function calculateInitialSchedule(plan: Plan): ScheduleCorrection[] {
  const { tasks, analyzer } = plan
  const corrections: ScheduleCorrection[] = []
  const ids = tasks.getAllTaskIds()
  const { sortedIds } = analyzer.topologicalSort(ids.filter(id => !analyzer.isTaskInCycle(id)))
  for (const task of tasks.getTasks(sortedIds)) {
    correctTaskTimeWithNonWorkingDays(plan, task, corrections)
    applyDependencies(plan, task, corrections)
  }
  for (const task of tasks.getTasks(ids.filter(id => analyzer.isTaskInCycle(id)))) {
    correctTaskTimeWithNonWorkingDays(plan, task, corrections)
  }
  updateSummaryTaskSchedules(plan, corrections)
  return corrections
}

/** Rounds the duration up to whole days, and derives the finish from the start, or else the start from the finish. */
function correctTaskTimeWithNonWorkingDays(plan: Plan, task: Task, corrections: ScheduleCorrection[]): void {
  const note = watch(task, corrections)
  const { start, finish, duration: stored } = task
  const duration = Math.ceil(stored / MS_PER_DAY) * MS_PER_DAY
  task.duration = duration
  note('duration', 'duration_rounded_to_unit', `rounded ${stored}ms up to ${duration}ms`)
  if (start !== undefined) {
    setTimingIfSound(task, start, finishFrom(plan, start, task))
    note('finish', 'inferred_with_non_working_days', `calculated from start=${start}, duration=${duration}`)
  } else if (finish !== undefined) {
    setTimingIfSound(task, plan.calculator.calculateStart(finish, duration), finish)
    note('start', 'inferred_with_non_working_days', `calculated from finish=${finish}, duration=${duration}`)
  }
}

function applyDependencies(plan: Plan, task: Task, corrections: ScheduleCorrection[]): void {
  const note = watch(task, corrections)
  const hadStart = task.start !== undefined
  calculateTaskSchedule(plan, task)
  if (hadStart) note('start', 'dependency_constraint', `required>=${task.start}`)
  else note('start', 'inferred_from_predecessors', `calculated from constraints=${task.start}`)
  note('finish', 'dependency_constraint')
}

function updateSummaryTaskSchedules(plan: Plan, corrections: ScheduleCorrection[]): void {
  // Backwards, every summary comes after those inside it.
  for (const task of plan.tasks.getAllTasks().reverse()) {
    if (!task.isSummaryTask()) continue
    const note = watch(task, corrections)
    calculateSummaryDuration(plan, task)
    note('start', 'summary_aggregation')
    note('finish', 'summary_aggregation')
  }
}

/** Answers a function that notes a correction if a field of the task is no longer what it is now. */
function watch(task: Task, corrections: ScheduleCorrection[]) {
  const times = timesOf(task)
  return (field: keyof TaskTimes, reason: ScheduleCorrection['reason'], details?: string): void => {
    if (task[field] === times[field]) return
    const correction = { taskId: task.id, field, before: times[field], after: task[field], reason }
    corrections.push(details === undefined ? correction : { ...correction, details })
  }
}
