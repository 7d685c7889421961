/*
 * Streams the markers of the selection to the host while its marker panel is open. The command
 * just sets a module-wide flag; reportMarkers switches on that flag between the marker stream and
 * silence. Each opening subscribes afresh, so the comparison with the markers sent last starts
 * anew.
 */
import { combineLatest, distinctUntilChanged, EMPTY, map, type Observable, type Subscription, switchMap } from 'rxjs'
import { isStructurallyEqual } from '../../../basics/equality'
import { plainTopicsOf } from '../../../editing/context/selections'
import { topicOf } from '../../../editing/context/sheetChanges'
import { publisher } from '../../../toolkit/streams/streams'
import type { CommandHandlers } from '../../commands/commandTable'
import type { SendEvent } from '../../hostEvents'
import type { SheetState } from '../../sheets/sheetState'

const $isShowingMarkerPanel = publisher(false)

export const markerPanelCommands: Pick<CommandHandlers, 'ToggleMarkerPanel'> = {
  ToggleMarkerPanel: ({ isShowing }) => $isShowingMarkerPanel.next(isShowing),
}

/** While the panel is shown, tells the host the markers of the first selected topic of the shown sheet. */
export function reportMarkers($currentSheetState: Observable<SheetState>, send: SendEvent): Subscription {
  // switchMap lets go of the sheet shown before, so its later changes aren't reported. The
  // structural comparison keeps quiet when an edit yields a new but equal list.
  const $markers = $currentSheetState.pipe(
    switchMap(({ $sheet, $selection }) => combineLatest([$sheet, $selection])),
    map(([sheet, selection]) => topicOf(sheet, plainTopicsOf(selection)?.[0] ?? '')?.markers ?? []),
    distinctUntilChanged<readonly string[]>(isStructurallyEqual),
  )
  return $isShowingMarkerPanel
    .pipe(switchMap(isShowing => (isShowing ? $markers : EMPTY)))
    .subscribe(markers => send('UpdateMarkers', { markers }))
}
