import type { RepositoryDraft } from '../draft'
import type { InsertPosition, Repository } from '../elements'
import { insertIndexFor, without } from '../order/insertPosition'

/** The sheet's new index among the others, or null for an invalid position. */
export function planSheetMove(repo: Repository, sheetId: string, position: InsertPosition): number | null {
  const index = insertIndexFor(repo, without(repo.sheets, sheetId), position)
  return index === -1 ? null : index
}

export function moveSheetInList(draft: RepositoryDraft, sheetId: string, index: number): void {
  const others = without(draft.sheets, sheetId)
  draft.sheets = [...others.slice(0, index), sheetId, ...others.slice(index)]
}
