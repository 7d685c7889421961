/*
 * Writes a workbook patch into a draft in three steps: metadata, then a full replacement of the
 * sheets, then the operations in their given order, so that each operation sees the sheet list
 * left by the one before. Sheets are built by the sheet patch code, which answers ids; placing
 * those ids in `draft.sheets` is left to the callers here.
 */
import type { RepositoryDraft } from '../draft'
import { moveSheetInList } from '../moves/sheetMove'
import { insertAtPosition, insertIndexFor, without } from '../order/insertPosition'
import type { SheetPatch, WorkbookOperation, WorkbookPatch } from '../patches'
import { removeSheetElements } from '../removal'
import type { TransactionContext } from '../transaction'
import { applyEach } from './patchContext'
import { applySheetPatch } from './sheetPatch'

export function applyWorkbookPatch(draft: RepositoryDraft, patch: WorkbookPatch, context: TransactionContext): void {
  for (const [key, value] of Object.entries(patch.metadata ?? {})) {
    // A falsy value, such as null or an empty string, removes the key.
    if (value) draft.metadata.set(key, value)
    else draft.metadata.delete(key)
  }
  if (patch.sheets) {
    for (const sheetId of draft.sheets) removeSheetElements(draft, sheetId)
    draft.sheets = applySheets(draft, patch.sheets, context)
  }
  for (const operation of patch.operations ?? []) applyOperation(draft, operation, context)
}

function applyOperation(draft: RepositoryDraft, operation: WorkbookOperation, context: TransactionContext): void {
  switch (operation.type) {
    case 'addSheets': {
      const ids = applySheets(draft, operation.patch.sheets, context)
      draft.sheets = insertAtPosition(draft, draft.sheets, ids, operation.patch.options)
      break
    }
    case 'removeSheets':
      for (const sheetId of operation.patch) removeSheetElements(draft, sheetId)
      break
    case 'moveSheet': {
      const { sheet, options } = operation.patch
      if (!draft.sheets.includes(sheet)) break
      // A numeric target is used as it is. Any other position is looked up in the list without the
      // moving sheet, and -1 leaves the order unchanged.
      const index = typeof options === 'number' ? options : insertIndexFor(draft, without(draft.sheets, sheet), options)
      if (typeof options === 'number' || index !== -1) moveSheetInList(draft, sheet, index)
      break
    }
    case 'updatedSheets':
      for (const patch of operation.patch) {
        // The index is taken before the removal, which drops the id from `draft.sheets`. With [a,
        // b, c] and a patch for b, index 1 is kept, [a, c] remains, and b goes back between them.
        const index = draft.sheets.indexOf(patch.id)
        if (index === -1) continue
        removeSheetElements(draft, patch.id)
        const added = applySheets(draft, [patch], context)
        draft.sheets = [...draft.sheets.slice(0, index), ...added, ...draft.sheets.slice(index)]
      }
      break
  }
}

function applySheets(draft: RepositoryDraft, patches: readonly SheetPatch[], context: TransactionContext): string[] {
  return applyEach(patches, patch => {
    const sheetId = applySheetPatch(draft, patch, context)
    context.registerRelatedSheet(sheetId)
    return sheetId
  })
}
