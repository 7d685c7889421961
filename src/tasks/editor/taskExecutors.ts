import type { SheetView } from '../../document/views/sheetView'
import { changeTopicTask, type TaskPatch } from '../../editing/content/tasks'
import type { Selection } from '../../editing/context/editContext'
import type { ExecutorFactory } from '../../editing/context/executor'
import { hasTopicsLocked } from '../../editing/context/lockedObjects'
import { plainTopicsOf } from '../../editing/context/selections'
import { interrupted } from '../../editing/titles/inPlaceEditing'

/** How a sheet shows and schedules its tasks; null where it doesn't say. */
export interface TaskGlobalSettings {
  /** "block" shows a card in each planned task. */
  readonly topicTasksDisplay: string | null
  /** "visible" names the creator on the card. */
  readonly topicTasksCreatorVisibility: string | null
  /** "skip" or "include"; only a sheet with a working-day calendar can skip. */
  readonly nonWorkingDaysSkipping: string | null
}

/** Writes the task of the one selected topic, and moves no other. */
export const makeExecutorForChangingTopicTask = changingWithOneTopic<{ readonly task: TaskPatch | null }>(
  (sheet, { task }, topicId) => changeTopicTask(topicId, sheet, task),
)

export const makeExecutorForChangingTaskGlobalSettings = changingWithOneTopic(changeTaskGlobalAttributes)

function changeTaskGlobalAttributes(sheet: SheetView, settings: Partial<TaskGlobalSettings>): SheetView {
  return sheet.asMutable().attrs(settings).commit()
}

/** The task panel is about one topic: null for any other selection. */
export function onlyTopicOf(selection: Selection | null): string | null {
  const [topicId = null, another] = plainTopicsOf(selection) ?? []
  return another === undefined ? topicId : null
}

function changingWithOneTopic<Payload>(
  change: (sheet: SheetView, payload: Payload, topicId: string) => SheetView,
): ExecutorFactory<Payload> {
  return (context, options) => {
    const topicId = onlyTopicOf(context.selection)
    if (topicId === null || hasTopicsLocked([topicId], options.lockedObjects)) return null
    return payload => {
      const settled = interrupted(context, options)
      return { ...settled, sheet: change(settled.sheet, payload, topicId) }
    }
  }
}
