/*
 * Ties the task scheduling of a sheet to the editor by building the host object that
 * observeSheetTasks works with. Each call of reportTasks makes a new host object, but the graphs,
 * the task module and the panel flag in it are module-wide and shared by them all.
 */
import type { Subscription } from 'rxjs'
import { makeSheetGraphs } from '../../../tasks/editor/sheetGraphs'
import type { TaskHost } from '../../../tasks/editor/taskHost'
import { observeSheetTasks } from '../../../tasks/editor/taskReports'
import { publisher } from '../../../toolkit/streams/streams'
import type { SendEvent } from '../../hostEvents'
import { requireEditor } from '../../pageState'
import { taskModule } from '../../providers/taskModule'
import type { SheetManager } from '../../sheets/sheetManager'
import type { SheetState } from '../../sheets/sheetState'

/** Whether the host shows its task panel; that outlives documents. */
export const $isShowingTaskInfo = publisher(false)

const graphs = makeSheetGraphs(taskModule)

/** Schedules the sheet's tasks and tells the host of them, until the subscription ends. */
export function reportTasks(state: SheetState, sheetManager: SheetManager, send: SendEvent): Subscription {
  return observeSheetTasks(makeTaskHost(send), state, sheetManager.$activeSheetId)
}

export function makeTaskHost(send: SendEvent): TaskHost {
  return {
    graphs,
    members: taskModule,
    $isShowingTaskInfo,
    // Asked at each call, so the answer follows the sheet that is current then, and the editor
    // need not exist yet when the host object is made.
    activeSheet: () => requireEditor().getCurrentSheetState(),
    sendTaskInfo: info => send('UpdateTaskInfo', info),
    sendTaskGlobalSettings: settings => send('UpdateTaskGlobalSettings', settings),
  }
}
