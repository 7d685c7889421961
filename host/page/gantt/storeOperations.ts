import type { SheetView } from '../../../src/document/views/sheetView'
import type { TaskPatch } from '../../../src/editing/content/tasks'
import type { DependencyRecord } from '../../../src/tasks/graph/dependencies/dependency'
import type { TaskOperation } from '../../../src/tasks/graph/operations/taskOperation'
import type { TaskGraph } from '../../../src/tasks/graph/taskGraph'
import type { EditorConnection } from '../connection'
import { asOneStep, selectTopic } from '../selection'

/** Writes what one gesture in the chart did to its graph into the map's topics, as one step to undo. */
export function storeOperations(
  editor: EditorConnection,
  sheet: SheetView,
  graph: TaskGraph,
  operations: readonly TaskOperation[],
): void {
  const patches = patchesOf(sheet, graph, operations)
  if (patches.size > 0) asOneStep(editor, () => sendPatches(editor, patches))
}

export function sendPatches(editor: EditorConnection, patches: ReadonlyMap<string, TaskPatch>): void {
  for (const [id, patch] of patches) {
    if (selectTopic(editor, id)) editor.send('ChangeTopicsTaskInfo', patch)
  }
  // The first is the task that was edited. Selected before and after, it is also what undo and redo show.
  const [edited] = patches.keys()
  if (edited !== undefined) editor.send('SelectTopic', { id: edited })
}

/** Null for a summary task: the map works out its times by itself. */
export function timesOf(graph: TaskGraph, taskId: string): TaskPatch | null {
  const task = graph.getTask(taskId)
  if (!task || task.isSummaryTask()) return null
  return { start: task.start ?? null, due: task.finish ?? null, duration: task.duration }
}

function patchesOf(sheet: SheetView, graph: TaskGraph, operations: readonly TaskOperation[]): Map<string, TaskPatch> {
  const patches = new Map<string, TaskPatch>()
  const add = (id: string, patch: TaskPatch) => patches.set(id, { ...patches.get(id), ...patch })

  function addTimes(id: string): void {
    const times = timesOf(graph, id)
    if (times) add(id, times)
  }

  function addLink({ fromTaskId, toTaskId, type, lag }: DependencyRecord): void {
    const stored = patches.get(toTaskId)?.dependencies ?? sheet.query({ id: toTaskId })?.asTopic()?.taskPredecessors
    add(toTaskId, { dependencies: [...(stored ?? []), { id: fromTaskId, type: String(type), lag: Number(lag) }] })
  }

  for (const { type, payload } of operations) {
    if (type === 'ADD_DEPENDENCY') addLink(payload)
    else if (type === 'LINK_TASKS') payload.dependencies.forEach(addLink)
    else if (type === 'UPDATE_TASK_PROGRESS') add(payload.taskId, { progress: payload.newProgress / 100 })
    else if (type === 'SYSTEM_UPDATE') payload.affectedTaskIds.forEach(addTimes)
    else if ('changes' in payload) addTimes(payload.taskId)
  }
  return patches
}
