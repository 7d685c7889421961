/*
 * The task panel's edits of the selected task. Each goes through the sheet's graph, and all that it moved is in the
 * sheet, as one change, when it returns. One that the graph refuses throws and changes nothing.
 */
import type { SheetView } from '../../document/views/sheetView'
import { changeTopicsTasks, type TaskPatch } from '../../editing/content/tasks'
import { topicOf } from '../../editing/context/sheetChanges'
import type { TaskOperation } from '../graph/operations/taskOperation'
import type { Task } from '../graph/records/task'
import type { TaskGraph } from '../graph/taskGraph'
import { onlyTopicOf } from './taskExecutors'
import type { TaskHost } from './taskHost'

export function updateTaskPriority(host: TaskHost, priority: number | null): void {
  editSelectedTask(host, (graph, id) => graph.updateTaskPriority(id, priority ?? undefined))
}

/** Takes a fraction, as topics store it; the graph counts in percent. */
export function updateTaskProgress(host: TaskHost, progress: number): void {
  // What is no number goes on as it is, to be refused: multiplying would make 0 of null.
  const percent = typeof progress === 'number' ? Math.round(progress * 100) : progress
  editSelectedTask(host, (graph, id) => graph.updateTaskProgress(id, percent))
}

export function updateTaskLockDuration(host: TaskHost, locked: boolean): void {
  editSelectedTask(host, (graph, id) => graph.updateTaskLockDuration(id, locked))
}

export function updateTaskStart(host: TaskHost, start: number | null): void {
  editSelectedTask(host, (graph, id) => graph.updateTaskStartTime(id, start ?? undefined), allTimesOf)
}

export function updateTaskDue(host: TaskHost, due: number | null): void {
  editSelectedTask(host, (graph, id) => graph.updateTaskFinishTime(id, due ?? undefined), allTimesOf)
}

export function updateTaskDuration(host: TaskHost, duration: number): void {
  // Clears no date: the graph lacks the start of a topic for which the calendar found no due date.
  editSelectedTask(
    host,
    (graph, id) => graph.updateTaskDuration(id, duration),
    task => (task.hasTimingSet() ? allTimesOf(task) : { duration: task.duration }),
  )
}

type StoredTimes = Pick<TaskPatch, 'start' | 'due' | 'duration'>

const allTimesOf = ({ start, finish, duration }: Task): StoredTimes => ({
  start: start ?? null,
  due: finish ?? null,
  duration,
})

/**
 * `timesToStore` is for edits of times. They are stored even when the graph did not change: it may have corrected them
 * when it was built, in memory alone.
 */
function editSelectedTask(
  { graphs, activeSheet }: TaskHost,
  edit: (graph: TaskGraph, taskId: string) => void,
  timesToStore?: (task: Task) => StoredTimes,
): void {
  const state = activeSheet()
  const taskId = onlyTopicOf(state.$selection.value)
  if (taskId === null) return
  const graph = graphs.graphOf(state)
  const task = graph?.getTask(taskId)
  if (!graph || !task) return

  const sheet = state.$sheet.value
  const patches = new Map<string, TaskPatch>()
  function storeTimes(moved: Task | undefined, timesOf: typeof allTimesOf): void {
    if (!moved || moved.isSummaryTask()) return
    const times = timesOf(moved)
    if (!hasTimes(sheet, moved.id, times)) patches.set(moved.id, times)
  }

  const operations = operationsOf(graph, () => edit(graph, taskId))
  if (operations.length > 0) graphs.markEdited(state)
  for (const operation of operations) {
    const patch = propertyPatchOf(operation)
    if (patch) patches.set(taskId, patch)
    if (operation.type !== 'SYSTEM_UPDATE') continue
    for (const id of operation.payload.affectedTaskIds) if (id !== taskId) storeTimes(graph.getTask(id), allTimesOf)
  }
  if (timesToStore) storeTimes(task, timesToStore)
  if (timesToStore && patches.has(taskId) && task.hasTimingSet()) {
    // Its followers may have been moved in memory alone, too. Stored without them, the task would overtake them.
    for (const follower of followersOf(graph, taskId)) {
      const { id, start } = follower
      if (start !== undefined && !hasTimes(sheet, id, { start })) storeTimes(follower, allTimesOf)
    }
  }
  if (patches.size > 0) state.$sheet.next(changeTopicsTasks(sheet, patches))
}

/** All that wait for the task, directly or not. */
function followersOf(graph: TaskGraph, taskId: string): readonly Task[] {
  const ids = new Set([taskId])
  for (const id of ids) for (const { toTaskId } of graph.getTaskDependencies(id).outgoing) ids.add(toTaskId)
  ids.delete(taskId)
  return Array.from(ids, id => graph.getTask(id)).filter(task => task !== undefined)
}

/** What the graph announces of an edit, without waiting for its batch. */
function operationsOf(graph: TaskGraph, edit: () => void): readonly TaskOperation[] {
  edit()
  const operations: TaskOperation[] = []
  const collect = (operation: TaskOperation) => operations.push(operation)
  graph.addOperationListener(collect)
  graph.flushPendingOperations()
  graph.removeOperationListener(collect)
  return operations
}

function propertyPatchOf({ type, payload }: TaskOperation): TaskPatch | null {
  switch (type) {
    case 'UPDATE_TASK_PROGRESS':
      return { progress: payload.newProgress / 100 }
    case 'UPDATE_TASK_PRIORITY':
      return { priority: payload.newPriority ?? null }
    case 'UPDATE_TASK_LOCK_DURATION':
      return { lockDuration: payload.newLockDuration }
    default:
      return null
  }
}

function hasTimes(sheet: SheetView, topicId: string, times: StoredTimes): boolean {
  const stored = topicOf(sheet, topicId)?.taskIndex?.taskAttributes
  return Object.entries(times).every(([field, value]) => (stored?.[field] ?? null) === value)
}
