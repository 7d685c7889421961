import { MS_PER_DAY } from './localClock'
import type { TaskIndex } from './taskIndex'
import type { WorkingTimeCalculator } from './workingTimeCalculator'

export interface TaskRollup {
  /** Mean progress of the members that are planned tasks or hold some; null when there are none. */
  readonly progress: number | null
  readonly start: number | null
  readonly due: number | null
  readonly duration: number | null
  readonly durationDays: number | null
}

export const emptyRollup: TaskRollup = {
  progress: null,
  start: null,
  due: null,
  duration: null,
  durationDays: null,
}

/** Mean progress of the members, the topics right below one, that are to-dos or hold some; null when there are none. */
export function rollUpTodos(members: readonly TaskIndex[]): number | null {
  return meanOf(members, ({ taskPresentation, todoProgress, todoRollupProgress }) =>
    taskPresentation === 'todo-checkbox' || taskPresentation === 'todo-progress' ? todoProgress : todoRollupProgress,
  )
}

export function rollUpTasks(members: readonly TaskIndex[], calculator: WorkingTimeCalculator): TaskRollup {
  if (members.length === 0) return emptyRollup
  const progress = meanOf(members, ({ taskPresentation, taskProgress, taskRollupProgress }) =>
    taskPresentation === 'planned-task' ? taskProgress : taskRollupProgress,
  )
  // Every member's dates count here, also those of to-dos.
  let start: number | null = null
  let due: number | null = null
  for (const index of members) {
    const memberStart = index.taskRollupStartDate ?? index.taskAttributes?.start
    const memberDue = index.taskRollupDueDate ?? index.taskAttributes?.due
    if (memberStart && (start === null || memberStart < start)) start = memberStart
    if (memberDue && (due === null || memberDue > due)) due = memberDue
  }
  const duration = calculator.calculateDuration(start, due)
  return {
    progress,
    start,
    due,
    duration,
    durationDays: duration === null ? null : Math.ceil(duration / MS_PER_DAY),
  }
}

/** To two decimals, from the exact value of the number: multiplying first would round some of them wrongly. */
export function roundToHundredths(value: number): number {
  return Number(value.toFixed(2))
}

function meanOf(members: readonly TaskIndex[], progressOf: (member: TaskIndex) => number | null): number | null {
  let sum = 0
  let count = 0
  for (const member of members) {
    const progress = progressOf(member)
    if (progress === null) continue
    count++
    sum += progress
  }
  return count === 0 ? null : roundToHundredths(sum / count)
}
