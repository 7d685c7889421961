/*
 * Routes the messages of the host's task panel. The `UpdateTask` commands go through one shared
 * task host to edits that keep the schedule, so tasks that wait for the changed one may move too.
 * The rest run an executor or action on the current state, or just show and hide the task info.
 */
import {
  updateTaskDue,
  updateTaskDuration,
  updateTaskLockDuration,
  updateTaskPriority,
  updateTaskProgress,
  updateTaskStart,
} from '../../tasks/editor/taskEdits'
import {
  makeExecutorForChangingTaskGlobalSettings,
  makeExecutorForChangingTopicTask,
} from '../../tasks/editor/taskExecutors'
import { execAction } from '../actions/actionTable'
import { execWithPayload } from '../actions/runOperations'
import type { SendEvent } from '../hostEvents'
import { $isShowingTaskInfo, makeTaskHost } from '../panels/topicContent/taskPanel'
import type { CommandHandlers } from './commandTable'

/** What the host's task panel asks for. */
export function makeTaskCommands(send: SendEvent) {
  const host = makeTaskHost(send)
  return {
    ToggleTaskInfo: ({ isShowing }) => $isShowingTaskInfo.next(isShowing),
    UpdateTaskPriority: ({ priority }) => updateTaskPriority(host, priority),
    UpdateTaskProgress: ({ progress }) => updateTaskProgress(host, progress),
    UpdateTaskStart: ({ start }) => updateTaskStart(host, start),
    UpdateTaskDue: ({ due }) => updateTaskDue(host, due),
    UpdateTaskDuration: ({ duration }) => updateTaskDuration(host, duration),
    UpdateTaskLockDuration: ({ locked }) => updateTaskLockDuration(host, locked),
    // Writes the selected topic without moving its followers: with `a` put on day 8, a task that
    // waits for it keeps its dates, where `UpdateTaskStart` would move it.
    ChangeTopicsTaskInfo: task => execWithPayload(makeExecutorForChangingTopicTask, { task }),
    RemoveTopicsTaskInfo: () => execAction('RemoveTaskInfo'),
    ChangeTaskGlobalSettings: settings => execWithPayload(makeExecutorForChangingTaskGlobalSettings, settings),
  } satisfies Partial<CommandHandlers>
}
