/*
 * Scheduling only goes forward: a dependency can push a task later, but nothing pulls it earlier. A task for which the
 * calendar finds no date keeps its times, so that it stops nobody else from being scheduled.
 */
import type { Task } from '../records/task'
import { calculateTaskMinStartTime } from './constraints'
import type { Plan } from './plan'

/** Reschedules the tasks and all that wait for them, then their summaries. Tasks on cycles stay where they are. */
export function recalculateAffectedSubgraph(plan: Plan, taskIds: Iterable<string>): void {
  const { tasks, dependencies, analyzer } = plan
  const offCycles = (ids: Iterable<string>) => [...ids].filter(id => !analyzer.isTaskInCycle(id))
  const affectedIds = offCycles(dependencies.withSuccessors(offCycles(taskIds)))
  const { isValid, sortedIds } = analyzer.topologicalSort(affectedIds)
  if (!isValid) throw new Error('Cycle detected in affected subgraph')
  for (const task of tasks.getTasks(sortedIds)) calculateTaskSchedule(plan, task)
  updateSummariesAbove(plan, tasks.getTasks(affectedIds))
}

/** Pushes a regular task to its earliest start when it lies before that, even onto a day off. */
export function calculateTaskSchedule(plan: Plan, task: Task): void {
  const start = requiredStartOf(plan, task)
  if (start !== undefined) setTimingIfSound(task, start, finishFrom(plan, start, task))
}

/** The start that its dependencies push a task to; undefined when it can stay. */
export function requiredStartOf(plan: Plan, task: Pick<Task, 'id' | 'duration' | 'start'>): number | undefined {
  const earliest = calculateTaskMinStartTime(plan, task)
  return earliest !== undefined && (task.start === undefined || earliest > task.start) ? earliest : undefined
}

/** The end of the last working day from that start on, or the given finish when it lies on the days off right after. */
export function finishFrom(
  { calculator }: Plan,
  start: number,
  { duration, finish }: Pick<Task, 'duration' | 'finish'>,
): number | null {
  return calculator.preserveUserFinishIfAdjacentNonWorkingDay(finish, calculator.calculateFinish(start, duration))
}

/** Answers whether the two make a span, and so were set. */
export function setTimingIfSound(task: Task, start: number | null, finish: number | null): boolean {
  if (start === null || finish === null || start >= finish) return false
  task.setTiming(start, finish)
  return true
}

/** Rolls up every summary above the tasks, each once and after those inside it. */
export function updateSummariesAbove(plan: Plan, changed: readonly Task[]): void {
  const outermostFirst = new Set<Task>()
  for (const task of changed) {
    const ancestors = new Set<Task>()
    let parent = plan.tasks.getTask(task.parentId)
    while (parent && !outermostFirst.has(parent) && !ancestors.has(parent)) {
      ancestors.add(parent)
      parent = plan.tasks.getTask(parent.parentId)
    }
    for (const ancestor of [...ancestors].reverse()) outermostFirst.add(ancestor)
  }
  for (const summary of [...outermostFirst].reverse()) calculateSummaryDuration(plan, summary)
}

/** Makes a summary span its children; without dated children it has no times. */
export function calculateSummaryDuration(plan: Plan, summary: Task): void {
  if (!summary.isSummaryTask()) return
  const span = spanOfChildren(plan, summary)
  if (!span) summary.clearTiming()
  else if (setTimingIfSound(summary, span.start, span.finish)) {
    summary.duration = plan.calculator.calculateDuration(span.start, span.finish) ?? summary.duration
  }
}

/** From the first start to the last finish of the direct children that have both; null when there are none. */
export function spanOfChildren({ tasks }: Plan, summary: Task): { start: number; finish: number } | null {
  const span = { start: Number.POSITIVE_INFINITY, finish: Number.NEGATIVE_INFINITY }
  for (const child of tasks.getChildTasks(summary.id)) {
    if (!child.hasTimingSet()) continue
    span.start = Math.min(span.start, child.start)
    span.finish = Math.max(span.finish, child.finish)
  }
  return Number.isFinite(span.start) ? span : null
}
