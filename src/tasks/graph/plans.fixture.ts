import { MS_PER_DAY } from '../../document/schedule/localClock'
import type { WorkingDaySettings } from '../../document/schedule/workingDaySettings'
import type { TaskOperation } from './operations/taskOperation'
import type { TaskJson } from './records/taskJson'
import { TaskGraph } from './taskGraph'

/** Days count as in January 2024, whose first is a Monday, and run on into the later months. */
export const startOf = (day: number): number => new Date(2024, 0, day).getTime()
export const endOf = (day: number): number => new Date(2024, 0, day, 23, 59, 59).getTime()
export const days = (count: number): number => count * MS_PER_DAY

export const weekendsOff: WorkingDaySettings = {
  id: 'week',
  name: 'Week',
  defaultWorkingDays: [1, 2, 3, 4, 5],
  rules: [],
}

/** A task that begins on that day and waits, finish to start, for the tasks named. */
export function task(id: string, day: number | null, length = 1, ...awaited: readonly string[]): TaskJson {
  return {
    id,
    duration: days(length),
    startDate: day === null ? undefined : startOf(day),
    dependencies: awaited.map(predecessor => ({ id: predecessor })),
  }
}

export function graphOf(forest: readonly TaskJson[], workingDaySettings?: WorkingDaySettings): TaskGraph {
  return TaskGraph.fromJson(forest, { workingDaySettings, ignoreCache: true })
}

/** The first and last day of each task, as in "a 1-2, b undated". */
export function datesOf(graph: TaskGraph): string {
  const dayAt = (time: number) => Math.round((new Date(time).setHours(0, 0, 0, 0) - startOf(0)) / MS_PER_DAY)
  return graph
    .getAllTasks()
    .map(each => `${each.id} ${each.hasTimingSet() ? `${dayAt(each.start)}-${dayAt(each.finish)}` : 'undated'}`)
    .join(', ')
}

/** What the graph announces of the edit. */
export function announced(graph: TaskGraph, edit: (graph: TaskGraph) => unknown): TaskOperation[] {
  const operations: TaskOperation[] = []
  const collect = (operation: TaskOperation) => operations.push(operation)
  graph.addOperationListener(collect)
  edit(graph)
  graph.flushPendingOperations()
  graph.removeOperationListener(collect)
  return operations
}
