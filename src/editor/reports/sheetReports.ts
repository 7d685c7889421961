import { debounceTime, first, merge, Subscription } from 'rxjs'
import { computeDisabledActions } from '../actions/disabledActions'
import type { EditorCore } from '../editorCore'
import { $editable } from '../pageState'
import { reportFormatPanel } from '../panels/formatPanel'
import { reportTasks } from '../panels/topicContent/taskPanel'
import type { SheetState } from '../sheets/sheetState'
import {
  reportRelationshipCreation,
  reportSelectedTopics,
  reportSelectionCount,
  reportTitleEditing,
} from './selectionReports'
import { reportTaps, type TapPage } from './taps'

export type ReportingPage = TapPage

/** The list of disabled actions is sent when nothing has asked for it for so many milliseconds. */
const DISABLED_ACTIONS_DELAY = 200

/** Tells the host what happens in one sheet, from its first drawing on. */
export function observeSheetState(state: SheetState, editor: EditorCore, page: ReportingPage): Subscription {
  const { send } = page
  const { sheetManager } = editor
  const subscriptions = new Subscription()
  const sendDisabledActions = () =>
    send('UpdateDisabledActions', computeDisabledActions(editor.getCurrentSheetStateValue()))

  /** What a host that only shows the map has no use for. */
  function reportEditing(): void {
    subscriptions.add(reportFormatPanel(state, sheetManager, send))
    subscriptions.add(reportSelectionCount(state, sheetManager, send))
    subscriptions.add(reportTitleEditing(state, sheetManager, send))
    subscriptions.add(reportRelationshipCreation(state, sheetManager, send))
    subscriptions.add(reportTasks(state, sheetManager, send))
  }

  subscriptions.add(reportTaps(state, editor, page, sendDisabledActions))
  subscriptions.add(reportSelectedTopics(state, sheetManager, send))
  subscriptions.add($editable.pipe(first(Boolean)).subscribe(reportEditing))
  subscriptions.add(
    merge(state.$disabledActionsSignal, state.$propertyComputingContext)
      .pipe(debounceTime(DISABLED_ACTIONS_DELAY))
      .subscribe(sendDisabledActions),
  )
  return subscriptions
}
