import type { SheetView } from '../../../src/document/views/sheetView'
import type { TaskPatch } from '../../../src/editing/content/tasks'
import { schedulingSettingsOf, sheetToTaskJson } from '../../../src/tasks/editor/sheetToTaskJson'
import { TaskGraph } from '../../../src/tasks/graph/taskGraph'
import { readShownSheet } from '../files/shownSheet'
import type { Host } from '../host'
import { asOneStep, selectTopic } from '../selection'
import { sendPatches, timesOf } from './storeOperations'

/**
 * Moves all tasks to where a change of dependencies or of days off puts them. The page doesn't do so by itself: `send`
 * tells it of the same `change`, with that topic selected, and all is one step to undo.
 */
export async function reschedule(
  { editor, document }: Host,
  topicId: string,
  change: (sheet: SheetView) => SheetView,
  send: () => void,
): Promise<void> {
  const sheet = await readShownSheet(editor, await document.settled())
  if (!sheet) return

  const changed = change(sheet)
  const workingDaySettings = schedulingSettingsOf(changed)
  // A new graph notes which stored times it has corrected.
  const graph = TaskGraph.fromJson(
    sheetToTaskJson(changed, () => []),
    { workingDaySettings, ignoreCache: true },
  )
  const patches = new Map<string, TaskPatch>()
  for (const { taskId } of graph.getInitializationCorrections()) {
    const times = timesOf(graph, taskId)
    if (times) patches.set(taskId, times)
  }
  asOneStep(editor, () => {
    if (!selectTopic(editor, topicId)) return
    send()
    sendPatches(editor, patches)
    editor.send('SelectTopic', { id: topicId })
  })
}
