/*
 * Checks a plan against itself and puts the contradictions it finds into sentences. Tasks with
 * both times pass through three generators, which look at their dependencies, their own times and
 * the span of their children. What these yield is gathered behind the message about cycles, which
 * concerns the whole plan, undated tasks included. The plan is valid when nothing was gathered.
 */
import { endOfDay, MS_PER_DAY, wallTimeOf } from '../../../document/schedule/localClock'
import type { Task } from '../records/task'
import type { Plan } from './plan'
import { requiredStartOf, spanOfChildren } from './propagation'

export interface ScheduleValidationResult {
  readonly isValid: boolean
  readonly errors: readonly string[]
}

type DatedTask = Task & { start: number; finish: number }

/** Tells in words what is wrong with the tasks that have both times. Changes nothing. */
export function validateSchedule(plan: Plan): ScheduleValidationResult {
  const dated = plan.tasks.getAllTasks().filter((task): task is DatedTask => task.hasTimingSet())
  const errors = [
    ...(plan.analyzer.hasCycle() ? ['Schedule contains cycles'] : []),
    ...dated.flatMap(task => [...dependencyErrors(plan, task)]),
    ...dated.flatMap(task => [...timeErrors(task)]),
    ...dated.flatMap(task => [...summaryErrors(plan, task)]),
  ]
  return { isValid: errors.length === 0, errors }
}

function* dependencyErrors(plan: Plan, task: DatedTask): Generator<string> {
  // Any answer but undefined is reported as it stands, without comparing it with `task.start`
  // here.
  const required = requiredStartOf(plan, task)
  if (required === undefined) return
  yield `Task '${task.id}' violates dependency constraint. Required start: ${required}, actual start: ${task.start}`
}

function* timeErrors(task: DatedTask): Generator<string> {
  const { id, start, finish, duration } = task
  if (finish < start) yield `Task '${id}' has finish time (${finish}) before start time (${start})`
  if (duration < 0) yield `Task '${id}' has negative duration (${duration})`
  if (task.isSummaryTask()) return
  // In calendar days, also where the plan skips days off.
  const expected = endOfDay(Math.floor((wallTimeOf(start) + duration) / MS_PER_DAY) - 1)
  // A start anywhere in day 10 and a duration of two days give floor(12.x) - 1 = 11, so the finish
  // has to be the end of day 11.
  if (expected === null || differ(finish, expected)) yield `Task '${id}' has inconsistent start/duration/finish times`
}

function* summaryErrors(plan: Plan, task: DatedTask): Generator<string> {
  const span = spanOfChildren(plan, task)
  if (!span) return
  for (const edge of ['start', 'finish'] as const) {
    if (!differ(task[edge], span[edge])) continue
    yield `Summary task '${task.id}' ${edge} time (${task[edge]}) doesn't match children ${edge} time (${span[edge]})`
  }
}

/**
 * Times a whole millisecond apart differ, while a rounding error of up to a thousandth passes.
 */
const differ = (time: number, other: number) => Math.abs(time - other) > 0.001
