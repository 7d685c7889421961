import { combineLatest, filter, mergeMap, type Subscription, timer } from 'rxjs'
import { computeDisabledActions } from '../actions/disabledActions'
import { selectTopicForHost } from '../actions/selectTopic'
import type { CommandHandlers } from '../commands/commandTable'
import type { EditorCore } from '../editorCore'
import type { SendEvent } from '../hostEvents'
import { $outlineVisible, requireEditor } from '../pageState'
import { updateMarkerGroups } from './catalogues'
import { getOutlineModel } from './outlineModel'

export const makeOutlineCommands = (send: SendEvent): Pick<CommandHandlers, 'ToggleOutline' | 'TapTopicInOutline'> => ({
  ToggleOutline: ({ isShowing }) => $outlineVisible.next(isShowing),
  TapTopicInOutline({ id }) {
    selectTopicForHost(id)
    setTimeout(() =>
      send('ShowContextMenuInOutline', computeDisabledActions(requireEditor().getCurrentSheetStateValue())),
    )
  },
})

/** While the outline is shown, sends it whole after every change of the document and every change of the sheet. */
export function reportOutline(
  {
    $doc,
    $currentSheetId,
    getCurrentSheetState,
  }: Pick<EditorCore, '$doc' | '$currentSheetId' | 'getCurrentSheetState'>,
  send: SendEvent,
): Subscription {
  return combineLatest([$outlineVisible, $currentSheetId, $doc])
    .pipe(
      filter(([isShowing]) => isShowing),
      // The edit that caused it has still to set its selection.
      mergeMap(() => timer(0)),
    )
    .subscribe(() => {
      const { $sheet, $selection } = getCurrentSheetState()
      updateMarkerGroups(send)
      send('UpdateOutlineModel', getOutlineModel($sheet.value, $selection.value))
    })
}
