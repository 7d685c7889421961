import { sheetHasTasks } from '../../document/schedule/taskIndex'
import type { WorkingDaySettings } from '../../document/schedule/workingDaySettings'
import type { SheetView } from '../../document/views/sheetView'
import type { TopicView } from '../../document/views/topicView'
import { type TaskAssignee, toPercentProgress } from '../graph/records/task'
import type { TaskJson } from '../graph/records/taskJson'

export type ToAssignees = (memberIds: readonly string[]) => readonly TaskAssignee[]

/**
 * The plan of a sheet: the planned tasks in its main tree and in its floating topics. A task's subtasks are the nearest
 * planned tasks below it, across topics that are none.
 */
export function sheetToTaskJson(sheet: SheetView, toAssignees: ToAssignees): TaskJson[] {
  const forest: TaskJson[] = []
  if (!sheetHasTasks(sheet.ownerDocument.internalRepository, sheet.id)) return forest
  const { rootTopic } = sheet
  // A list instead of recursion: trees from files may be deeper than the call stack.
  const pending = [rootTopic, ...rootTopic.detachedChildren].reverse().map(topic => ({ topic, siblings: forest }))
  for (let next = pending.pop(); next; next = pending.pop()) {
    const { topic } = next
    let { siblings } = next
    if (isTask(topic)) {
      const subtasks: TaskJson[] = []
      siblings.push(topicToTaskJson(topic, subtasks, toAssignees))
      siblings = subtasks
    }
    // Progress rolls up only where a planned task lies below.
    if (topic.taskRollupProgress === null) continue
    for (const child of [...topic.children].reverse()) pending.push({ topic: child, siblings })
  }
  return forest
}

/** The calendar that the sheet's tasks are scheduled over; null while it skips no days. */
export function schedulingSettingsOf(sheet: SheetView): WorkingDaySettings | null {
  return sheet.nonWorkingDaysSkipping === 'skip' ? sheet.workingDaySettings : null
}

export const isTask = (topic: TopicView): boolean => topic.taskPresentation === 'planned-task'

function topicToTaskJson(topic: TopicView, children: readonly TaskJson[], toAssignees: ToAssignees): TaskJson {
  const { taskStartDate, taskDueDate, taskAssignees, taskPredecessors } = topic
  const isDated = taskStartDate !== null && taskDueDate !== null
  return {
    id: topic.id,
    name: topic.title ?? undefined,
    duration: topic.taskDurationMilliseconds ?? undefined,
    progress: toPercentProgress(topic.taskProgress ?? 0),
    children,
    startDate: isDated ? taskStartDate : undefined,
    dueDate: isDated ? taskDueDate : undefined,
    assignees: taskAssignees.length > 0 ? toAssignees(taskAssignees) : undefined,
    dependencies: taskPredecessors.length > 0 ? taskPredecessors : undefined,
    creator: topic.taskCreator || undefined,
    priority: topic.taskPriority ?? undefined,
    lockDuration: topic.taskLockDuration,
  }
}
