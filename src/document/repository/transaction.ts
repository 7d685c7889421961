import { isStructurallyEqual } from '../../basics/equality'
import { newElementId } from '../../basics/randomId'
import { recalculateSheetTasks } from '../schedule/taskIndex'
import { setElementField, sheetElementOf } from './access'
import { draftOf, emptyRepository, finishDraft, type RepositoryDraft } from './draft'
import type { ElementRecord, Repository } from './elements'
import { renumberAllAskedFor } from './order/childNumbering'
import type { WorkbookPatch } from './patches'
import { applyWorkbookPatch } from './patching/workbookPatch'
import { pruneRemovedElements, removeRelationships } from './removal'

export interface TransactionContext {
  readonly refResolver: RefResolver
  /** Names a sheet that the transaction changes: it gets its derived data and its revision renewed. */
  readonly registerRelatedSheet: (sheetId: string) => void
  /** Asks for new task indexes of every related sheet. */
  readonly registerTaskRecalculation: () => void
}

export type Producer = (draft: RepositoryDraft, context: TransactionContext) => void

/** Runs the producer on a draft of the repository, which itself never changes, and answers the new version. */
export function runDocumentTransaction(repo: Repository, producer: Producer): Repository {
  const draft = draftOf(repo)
  const refResolver = new RefResolver()
  const relatedSheetIds = new Set<string>()
  let recalculatesTasks = false
  producer(draft, {
    refResolver,
    registerRelatedSheet: sheetId => relatedSheetIds.add(sheetId),
    registerTaskRecalculation: () => {
      recalculatesTasks = true
    },
  })
  refResolver.resolve(draft)
  renumberAllAskedFor(draft)
  pruneRemovedElements(draft)
  if (recalculatesTasks) recalculateSheetTasks(draft, relatedSheetIds)
  removeDanglingRelationships(draft, relatedSheetIds)
  renewRevisions(draft, relatedSheetIds)
  return finishDraft(draft)
}

/** Builds a new workbook from a patch. */
export function createRepositoryFromPatch(patch: WorkbookPatch): Repository {
  return runDocumentTransaction(emptyRepository, (draft, context) => {
    context.registerTaskRecalculation()
    applyWorkbookPatch(draft, patch, context)
  })
}

type ResolvedCallback = (draft: RepositoryDraft, id: string) => void

/** Work that waits until every element of the transaction has claimed its ref. */
export class RefResolver {
  private readonly callbacksByRef = new Map<string, ResolvedCallback[]>()

  onResolved(ref: string, callback: ResolvedCallback): void {
    const callbacks = this.callbacksByRef.get(ref)
    if (callbacks === undefined) this.callbacksByRef.set(ref, [callback])
    else callbacks.push(callback)
  }

  /** Refs that nobody has claimed are dropped with their work. */
  resolve(draft: RepositoryDraft): void {
    for (const [ref, callbacks] of this.callbacksByRef) {
      const id = draft.refs.get(ref)
      if (id !== undefined) for (const callback of callbacks) callback(draft, id)
    }
  }
}

// Only new relationships can lack an end: ends are replaced, never removed.
function removeDanglingRelationships(draft: RepositoryDraft, relatedSheetIds: ReadonlySet<string>): void {
  const dangling = [...draft.newRelationshipIds].filter(id => {
    const entry = draft.elements.get(id)
    if (entry?.record.type !== 'relationship' || !relatedSheetIds.has(entry.sheetId)) return false
    return entry.record.sourceId === undefined || entry.record.targetId === undefined
  })
  if (dangling.length > 0) removeRelationships(draft, dangling)
}

/** Gives the related sheets a new revision, except those in which nothing differs from the starting repository. */
function renewRevisions(draft: RepositoryDraft, relatedSheetIds: ReadonlySet<string>): void {
  const unchanged = new Set(relatedSheetIds)
  for (const [id, part] of draft.touched) {
    if (unchanged.size === 0) break
    if (part === 'entry') continue
    const before = draft.elements.before.get(id)
    const after = draft.elements.get(id)
    if (before?.sheetId === after?.sheetId && hasSameContent(before?.record, after?.record)) continue
    if (before !== undefined) unchanged.delete(before.sheetId)
    if (after !== undefined) unchanged.delete(after.sheetId)
  }
  for (const sheetId of relatedSheetIds) {
    const sheet = sheetElementOf(draft, sheetId)
    if (sheet === null) continue
    const before = unchanged.has(sheetId) ? draft.elements.before.get(sheetId)?.record : null
    setElementField(draft, sheet, 'revisionId', before?.type === 'sheet' ? before.revisionId : newElementId())
  }
}

function hasSameContent(before: ElementRecord | undefined, after: ElementRecord | undefined): boolean {
  if (before?.type === 'sheet' && after?.type === 'sheet') {
    return isStructurallyEqual({ ...before, revisionId: after.revisionId }, after)
  }
  return isStructurallyEqual(before, after)
}
