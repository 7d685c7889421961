import { MS_PER_DAY } from './localClock'
import type { TaskIndex } from './taskIndex'
import type { WorkingTimeCalculator } from './workingTimeCalculator'

/** A topic right below the one that is rolled up. */
export interface RollupMember {
  readonly id: string
  readonly index: TaskIndex
}

export interface TodoRollup {
  /** The to-dos below, at any depth. */
  readonly descendants: readonly string[]
  /** Mean progress of the members that are to-dos or hold some; null when there are none. */
  readonly progress: number | null
}

export interface TaskRollup extends TodoRollup {
  readonly start: number | null
  readonly due: number | null
  readonly duration: number | null
  readonly durationDays: number | null
}

export const emptyRollup: TaskRollup = {
  descendants: [],
  progress: null,
  start: null,
  due: null,
  duration: null,
  durationDays: null,
}

export function rollUpTodos(members: readonly RollupMember[]): TodoRollup {
  if (members.length === 0) return emptyRollup
  return rollUpProgress(members, ({ id, index }) => ({
    id: index.taskPresentation === 'todo-checkbox' || index.taskPresentation === 'todo-progress' ? id : null,
    descendants: index.todoDescendants,
    progress: index.todoProgress,
    rollupProgress: index.todoRollupProgress,
  }))
}

export function rollUpTasks(members: readonly RollupMember[], calculator: WorkingTimeCalculator): TaskRollup {
  if (members.length === 0) return emptyRollup
  const { descendants, progress } = rollUpProgress(members, ({ id, index }) => ({
    id: index.taskPresentation === 'planned-task' ? id : null,
    descendants: index.taskDescendants,
    progress: index.taskProgress,
    rollupProgress: index.taskRollupProgress,
  }))
  // Every member's dates count here, also those of to-dos.
  let start: number | null = null
  let due: number | null = null
  for (const { index } of members) {
    const memberStart = index.taskRollupStartDate ?? index.taskAttributes?.start
    const memberDue = index.taskRollupDueDate ?? index.taskAttributes?.due
    if (memberStart && (start === null || memberStart < start)) start = memberStart
    if (memberDue && (due === null || memberDue > due)) due = memberDue
  }
  const duration = calculator.calculateDuration(start, due)
  return {
    descendants,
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

interface ProgressPart {
  /** The member's own id when it is of the kind that is rolled up. */
  readonly id: string | null
  readonly descendants: readonly string[]
  readonly progress: number | null
  readonly rollupProgress: number | null
}

function rollUpProgress(members: readonly RollupMember[], partOf: (member: RollupMember) => ProgressPart): TodoRollup {
  const descendants: string[] = []
  let sum = 0
  let count = 0
  for (const member of members) {
    const part = partOf(member)
    if (part.id === null && part.descendants.length === 0) continue
    count++
    sum += (part.id === null ? part.rollupProgress : part.progress) ?? 0
    if (part.id !== null) descendants.push(part.id)
    for (const id of part.descendants) descendants.push(id)
  }
  return { descendants, progress: count === 0 ? null : roundToHundredths(sum / count) }
}
