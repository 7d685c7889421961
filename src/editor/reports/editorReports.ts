/*
 * Starts the reports about a document and gathers them in one subscription, so that unsubscribing
 * from it ends them all, including those of sheets drawn later.
 */
import { merge, Subscription } from 'rxjs'
import type { EditorCore } from '../editorCore'
import { $editable, $isMultiSelectMode, $lockedObjects } from '../pageState'
import { reportOutline } from '../panels/outlinePanel'
import { reportMarkers } from '../panels/topicContent/markerPanel'
import { subscribeForTheme } from '../themes/themeCommands'
import { observeSheetState, type ReportingPage } from './sheetReports'

/** Keeps the host informed about the shown document. The editor must be the page's current one already. */
export function reportToHost(editor: EditorCore, page: ReportingPage): Subscription {
  const { send } = page
  const subscriptions = new Subscription()
  subscriptions.add(reportOutline(editor, send))
  subscriptions.add(reportMarkers(editor.$currentSheetState, send))
  subscriptions.add(subscribeForTheme(editor, send))
  subscriptions.add(editor.$drawnSheets.subscribe(state => subscriptions.add(observeSheetState(state, editor, page))))
  // Each of these changes only signals the current sheet. The list itself is computed in
  // observeSheetState after a pause in the signals, so a burst of changes leads to one sending.
  subscriptions.add(
    merge(editor.$doc, editor.$currentSheetState, $editable, $isMultiSelectMode, $lockedObjects).subscribe(() =>
      editor.getCurrentSheetState().$disabledActionsSignal.next(),
    ),
  )
  return subscriptions
}
