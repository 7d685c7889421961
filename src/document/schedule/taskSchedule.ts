import type { JsonValue } from '../repository/elements'
import { positiveTimeOf } from './taskAttributes'
import { makeWorkingDayCalendar } from './workingDayCalendar'
import type { WorkingDaySettings } from './workingDaySettings'
import { MIN_DURATION, makeWorkingTimeCalculator, type WorkingTimeCalculator } from './workingTimeCalculator'

/** Stored task content or normalised attributes: the schedule reads and writes the same three fields of both. */
interface Schedulable {
  readonly [field: string]: JsonValue | undefined
}

interface Schedule {
  readonly start?: number | null
  readonly due?: number | null
  readonly duration?: number | null
}

/**
 * Fills in the one of start, due date and duration that follows from the other two. Only planned tasks, those with a
 * number as progress, have a schedule. Dates and durations that no date can hold count as absent, given or computed.
 */
export function completeTaskSchedule<Task extends Schedulable>(
  task: Task | null,
  calculator: WorkingTimeCalculator,
): (Task & Schedule) | null {
  if (task === null || typeof task.progress !== 'number') return task
  const start = positiveTimeOf(task.start)
  const due = positiveTimeOf(task.due)
  const duration = positiveTimeOf(task.duration)
  const possible = withoutImpossibleTimes(task)
  if (start !== null) {
    if (due === null) {
      const length = duration ?? MIN_DURATION
      return { ...possible, duration: length, due: calculator.calculateFinish(start, length) }
    }
    const measured = calculator.calculateDuration(start, due)
    if (duration === null) return { ...possible, duration: measured }
    return measured === duration ? possible : { ...possible, due: calculator.calculateFinish(start, duration) }
  }
  if (due !== null) {
    if (duration !== null) return { ...possible, start: calculator.calculateStart(due, duration) }
    const { due: _, ...withoutDue } = possible
    return withoutDue as Task
  }
  return duration === null ? { ...possible, duration: MIN_DURATION } : possible
}

/** For one task, without a calculator at hand; `skips` tells whether the sheet skips non-working days. */
export function completeTaskScheduleWith<Task extends Schedulable>(
  task: Task | null,
  settings: WorkingDaySettings | null,
  skips: boolean,
): (Task & Schedule) | null {
  return completeTaskSchedule(task, makeSheetCalculator(settings, skips))
}

/** The calculator for the tasks of a sheet. Without a calendar of its own it counts in whole days. */
export function makeSheetCalculator(settings: WorkingDaySettings | null, skips: boolean): WorkingTimeCalculator {
  return makeWorkingTimeCalculator(makeWorkingDayCalendar(settings), skips || settings === null)
}

function withoutImpossibleTimes<Task extends Schedulable>(task: Task): Task {
  const impossible = (['start', 'due', 'duration'] as const).filter(field => {
    const value = task[field]
    return typeof value === 'number' && value > 0 && positiveTimeOf(value) === null
  })
  if (impossible.length === 0) return task
  return { ...task, ...Object.fromEntries(impossible.map(field => [field, null])) }
}
