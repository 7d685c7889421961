import { MIN_DURATION } from '../../../document/schedule/workingTimeCalculator'
import { ConstraintCalculationError, type Dependency } from '../dependencies/dependency'
import type { Task } from '../records/task'
import type { Plan } from './plan'

/** The earliest start that its dependencies allow a task of this duration; undefined when they set no bound. */
export function calculateTaskMinStartTime(plan: Plan, task: Pick<Task, 'id' | 'duration'>): number | undefined {
  return latestConstraint(plan, task.id, (dependency, predecessor) =>
    dependency.calculateStartConstraint(predecessor, task, plan.calculator.calculateStart),
  )
}

/** The earliest finish that its dependencies allow; a task that can be resized also keeps its first working day. */
export function calculateTaskMinFinishTime(plan: Plan, task: Task): number | undefined {
  const awaited = latestConstraint(plan, task.id, (dependency, predecessor) =>
    dependency.calculateFinishConstraint(predecessor, task, plan.calculator.calculateFinish),
  )
  return laterOf(awaited, isResizable(task) ? plan.calculator.calculateFinish(task.start, MIN_DURATION) : null)
}

/** The start of the last working day of a task that can be resized; other tasks have no latest start. */
export function calculateTaskMaxStartTime({ calculator }: Plan, task: Task): number | undefined {
  return isResizable(task) ? (calculator.calculateStart(task.finish, MIN_DURATION) ?? undefined) : undefined
}

/** Whether a change of one of its dates leaves the other where it is. */
export const isResizable = (task: Task): boolean => !task.isDurationLocked() && task.hasTimingSet()

/** The later one of the times that are there. */
export function laterOf(time: number | undefined, other: number | null | undefined): number | undefined {
  return time === undefined ? (other ?? undefined) : Math.max(time, other ?? time)
}

function latestConstraint(
  { tasks, dependencies }: Plan,
  taskId: string,
  compute: (dependency: Dependency, predecessor: Task) => number | null,
): number | undefined {
  let latest: number | undefined
  for (const dependency of dependencies.normal.incomingOf(taskId)) {
    const predecessor = tasks.getTask(dependency.fromTaskId)
    // Plans without dates are common, and an error for each of their dependencies is slow.
    if (!predecessor || (predecessor.start ?? predecessor.finish) === undefined) continue
    try {
      latest = laterOf(latest, compute(dependency, predecessor))
    } catch (error) {
      if (!(error instanceof ConstraintCalculationError)) throw error
    }
  }
  return latest
}
