import type { Document } from '../../document/views/document'
import type { SheetView } from '../../document/views/sheetView'
import { type Publisher, publisher } from '../../toolkit/streams/streams'
import { makeSheetState, replaceSheet, type SheetState } from './sheetState'

/** The sheets of the shown document, with the state of each that was ever needed. */
export interface SheetManager {
  /** Null while no sheet is shown. */
  readonly $activeSheetId: Publisher<string | null>
  getSheets(): readonly SheetView[]
  isActiveSheet(id: string): boolean
  setActiveSheet(id: string): void
  /** Null while no sheet is shown. */
  getActiveState(): SheetState | null
  /**
   * Fails for a sheet that the document lacks, unless it was there before: the state of a deleted sheet stays, and
   * serves the sheet again when an undo brings it back.
   */
  getOrCreateState(id: string): SheetState
  /** Hands every state its sheet of the document. */
  updateSheets(document: Document): void
  dispose(): void
}

export function makeSheetManager(document: Document): SheetManager {
  let sheets = document.sheets
  const states = new Map<string, SheetState>()
  const $activeSheetId = publisher<string | null>(null)

  function getOrCreateState(id: string): SheetState {
    const known = states.get(id)
    if (known) return known
    const sheet = sheets.find(each => each.id === id)
    if (!sheet) throw new Error(`Sheet with id "${id}" not found`)
    const state = makeSheetState(sheet, () => id === $activeSheetId.value)
    states.set(id, state)
    return state
  }

  return {
    $activeSheetId,
    getSheets: () => sheets,
    isActiveSheet: id => id === $activeSheetId.value,
    setActiveSheet: id => $activeSheetId.next(id),
    getActiveState: () => ($activeSheetId.value === null ? null : getOrCreateState($activeSheetId.value)),
    getOrCreateState,

    updateSheets(document) {
      sheets = document.sheets
      for (const sheet of sheets) {
        const state = states.get(sheet.id)
        // A sheet that didn't change must be handed on too: an edit of its old view would bring the old document back.
        if (state && state.$sheet.value.ownerDocument !== document) replaceSheet(state, sheet)
      }
    },

    dispose() {
      for (const state of states.values()) state.dispose()
      states.clear()
      $activeSheetId.next(null)
    },
  }
}
