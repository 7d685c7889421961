import type { SheetView } from '../../document/views/sheetView'
import { hasRemovedLocked } from '../../editing/context/lockedObjects'
import { deleteSheet, duplicateSheet, insertSheet, moveSheet, renameSheet } from '../../editing/sheetOperations'
import type { StringTranslator } from '../../toolkit/async/translator'
import { endEditSession } from '../actions/selectTopic'
import { $lockedObjects, requireEditor } from '../pageState'
import type { CommandHandlers } from './commandTable'

type SheetCommands = Pick<
  CommandHandlers,
  'CreateSheet' | 'DeleteSheet' | 'DuplicateSheet' | 'MoveSheet' | 'RenameSheet' | 'SwitchSheet'
>

export function makeSheetCommands(translate: StringTranslator): SheetCommands {
  const shownDocument = () => requireEditor().$doc.value

  /** Shows the document that an operation led to; one that doesn't apply leads to none. */
  function take(sheet: SheetView | null): void {
    if (sheet) requireEditor().$doc.next(sheet.ownerDocument)
  }

  function rename(id: string, title: string): void {
    const sheet = renameSheet(shownDocument(), id, title)
    if (sheet) take(sheet)
    else console.error(`Sheet ${id} not found`)
  }

  return {
    CreateSheet({ title }) {
      const { $currentSheetId, switchSheet } = requireEditor()
      endEditSession()
      const sheet = insertSheet(shownDocument(), $currentSheetId.value, translate)
      if (!sheet) return
      take(sheet)
      switchSheet(sheet.id)
      rename(sheet.id, title)
    },
    // When the shown sheet is deleted, the editor turns to its neighbour by itself. One that a colleague works on stays.
    DeleteSheet({ id }) {
      if (requireEditor().isActiveSheet(id)) endEditSession()
      const document = shownDocument()
      const neighbour = deleteSheet(document, id)
      if (neighbour && !hasRemovedLocked(document, neighbour.ownerDocument, $lockedObjects.value)) take(neighbour)
    },
    DuplicateSheet({ id }) {
      if (shownDocument().query({ id })?.asSheet()) endEditSession()
      take(duplicateSheet(shownDocument(), id, translate))
    },
    MoveSheet: ({ id, ...destination }) => take(moveSheet(shownDocument(), id, destination)),
    RenameSheet: ({ id, title }) => rename(id, title),
    SwitchSheet({ id }) {
      // Undo alone may switch to a sheet that the document lacks.
      if (shownDocument().sheets.some(sheet => sheet.id === id)) requireEditor().switchSheet(id)
      else console.error(`Sheet ${id} not found`)
    },
  }
}
