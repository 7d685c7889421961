/*
 * Runs an edit in a transaction that knows which sheets it touches.
 */
import { requireValue } from '../../basics/existence'
import { ownerSheetIdOf } from '../repository/access'
import type { RepositoryDraft } from '../repository/draft'
import { runDocumentTransaction } from '../repository/transaction'
import { sheetHasTasks } from '../schedule/taskIndex'
import type { Document } from '../views/document'

/** Changes the sheets of the given elements in one transaction and answers the next document. */
export function editSheetsOf(
  document: Document,
  elementIds: readonly string[],
  edit: (draft: RepositoryDraft) => void,
  { recalculatesTasks = false } = {},
): Document {
  const repository = runDocumentTransaction(document.internalRepository, (draft, context) => {
    // Resolved before the edit, which may remove the very elements that lead to their sheets.
    // Three ids on two sheets register two.
    const sheetIds = new Set(elementIds.map(id => requireValue(ownerSheetIdOf(draft, id))))
    for (const sheetId of sheetIds) context.registerRelatedSheet(sheetId)
    // Also checked before the edit, so removing a sheet's last task still triggers the
    // recalculation.
    if (recalculatesTasks && [...sheetIds].some(sheetId => sheetHasTasks(draft, sheetId))) {
      context.registerTaskRecalculation()
    }
    edit(draft)
  })
  return document.withRepository(repository)
}
