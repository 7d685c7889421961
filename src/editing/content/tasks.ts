import { isRawObject } from '../../basics/rawJson'
import type { TaskDependency } from '../../document/schedule/taskAttributes'
import { MIN_DURATION } from '../../document/schedule/workingTimeCalculator'
import type { SheetView } from '../../document/views/sheetView'
import { ExtensionProviders } from '../../document/vocabulary/extensionIds'
import { topicsOf, updateTopicsExtension } from '../context/sheetChanges'
import { changingTasks } from './todos'

/** Fields to lay over a topic's stored task; null takes one away. Times are timestamps, the duration milliseconds. */
export interface TaskPatch {
  /** From 0 to 1. */
  readonly progress?: number | null
  readonly start?: number | null
  readonly due?: number | null
  readonly duration?: number | null
  readonly priority?: number | null
  readonly lockDuration?: boolean | null
  /** A member's id. */
  readonly creator?: string | null
  readonly assignees?: readonly string[] | null
  /** What the task waits for: each with its `id`, and a `type` and a `lag` unless they are "FS" and 0. */
  readonly dependencies?: readonly TaskDependency[] | null
}

/** Any patch makes the topic a planned task; null takes its task away. A callout gets none. */
export function changeTopicTask(topicId: string, sheet: SheetView, patch: TaskPatch | null): SheetView {
  return changeTopicsTasks(sheet, new Map([[topicId, patch]]))
}

/** The same for many topics, by id, in one transaction: each commit indexes the sheet's tasks anew. */
export function changeTopicsTasks(sheet: SheetView, patches: ReadonlyMap<string, TaskPatch | null>): SheetView {
  const topics = topicsOf(sheet, patches.keys()).filter(({ topicType }) => topicType !== 'callout')
  const ids = topics.map(({ id }) => id)
  return updateTopicsExtension(sheet, ids, ExtensionProviders.Task, topic => {
    const patch = patches.get(topic.id)
    if (patch === null) return null
    const stored = topic.extensionBy(ExtensionProviders.Task)
    const merged = { ...(isRawObject(stored?.content) ? stored.content : {}), ...patch }
    const progress = typeof merged.progress === 'number' ? merged.progress : 0
    const duration = typeof merged.duration === 'number' ? merged.duration : MIN_DURATION
    return { content: { ...merged, progress, duration, ...spanUntilDue(patch, merged) }, resources: stored?.resources }
  })
}

/** Both ends tell the duration: another one beside them would move the due date that was asked for. */
function spanUntilDue(patch: TaskPatch | undefined, { start }: TaskPatch): Pick<TaskPatch, 'start' | 'duration'> {
  if (!patch?.due || patch.duration !== undefined || !start) return {}
  const startsTooLate = patch.start === undefined && start > patch.due
  return startsTooLate ? { start: null } : { duration: null }
}

/** Makes plain topics of the selected planned tasks. */
export const makeExecutorForRemovingTopicsTask = changingTasks(
  topic => topic.taskPresentation === 'planned-task',
  (ids, sheet) => updateTopicsExtension(sheet, ids, ExtensionProviders.Task, () => null),
)
