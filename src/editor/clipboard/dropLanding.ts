import { filter, from, fromEvent, lastValueFrom, takeUntil } from 'rxjs'
import type { ClipboardItem } from '../../editing/context/clipboardItem'
import { dropItems, dropPlaceOf } from '../../interaction/drops/inboundDrop'
import { executorOptionsFor } from '../actions/runOperations'
import { $lockedObjects, currentEditor, requireEditor } from '../pageState'
import { getSheetStateValue, isSameSheet, type SheetState } from '../sheets/sheetState'

/**
 * Keeps the place that the drag shows now. The items land there when they are loaded, whatever is being done by then and
 * whichever sheet shows, as an undo step of their own. Escape calls them off, unless it ends something else.
 */
export async function landDrop(state: SheetState, loading: Promise<readonly ClipboardItem[]>): Promise<void> {
  const editor = requireEditor()
  const place = dropPlaceOf(getSheetStateValue(state))
  // A colleague who takes the topic in hand later doesn't keep the items out.
  const lockedObjects = $lockedObjects.value
  // Before the sheet hears of the key, and ends what it is for.
  const $escape = fromEvent<KeyboardEvent>(window, 'keydown', { capture: true }).pipe(
    filter(({ key }) => key === 'Escape' && !editor.getCurrentSheetState().$editSession.value),
  )
  const items = await lastValueFrom(from(loading).pipe(takeUntil($escape)), { defaultValue: [] })
  if (!place || currentEditor() !== editor) return
  const sheet = editor.$doc.value.query({ id: state.id })?.asSheet()
  const options = { ...executorOptionsFor(getSheetStateValue(state)), lockedObjects }
  const landed = sheet && dropItems(items, place, sheet, options)
  if (!landed || isSameSheet(landed, sheet)) return
  editor.endTypedStep()
  // As after every drag, the sign of the place shows until the layout does.
  const { $editSession } = state
  if (editor.isActiveSheet(state.id) && !$editSession.value) $editSession.next({ ...place.session, committed: true })
  editor.$doc.next(landed.ownerDocument)
  editor.endTypedStep()
}
