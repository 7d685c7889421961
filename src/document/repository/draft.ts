import type { ElementEntry, ElementRecord, JsonObject, Repository, ResourceRecord, SheetTaskIndexes } from './elements'
import { LayeredMap, type LayeredMapDraft } from './layeredMap'

export type Writable<Fields> = { -readonly [Key in keyof Fields]: Fields[Key] }

/**
 * What a transaction writes into. It reads like a `Repository`, so every look-up works on it too. Entries and records
 * of the starting repository are copied before their first write; lists inside records are always replaced.
 */
export interface RepositoryDraft extends Repository {
  readonly metadata: LayeredMapDraft<string>
  sheets: readonly string[]
  readonly resources: LayeredMapDraft<ResourceRecord>
  readonly elements: LayeredMapDraft<ElementEntry>
  readonly refs: LayeredMapDraft<string>
  readonly taskIndexes: LayeredMapDraft<SheetTaskIndexes>
  readonly taskTopics: LayeredMapDraft<string>
  /**
   * What this draft has made its own, by element id: the entry alone, or the record too. Records that were created,
   * changed or removed are all here.
   */
  readonly touched: Map<string, 'entry' | 'record'>
  /** Lists of relationship ids that this draft has made, to go on writing into: copying them each time takes long. */
  readonly ownLists: Map<readonly string[], string[]>
  /** Those among the touched elements that may lack an end. */
  readonly newRelationshipIds: Set<string>
  /** Sheets that lost an element, which layer orders and zones may still list. */
  readonly sheetsWithRemovals: Set<string>
  /** Topics whose children are numbered anew at the end. */
  readonly parentsToRenumber: Set<string>
}

export const emptyRepository: Repository = {
  metadata: LayeredMap.empty(),
  sheets: [],
  resources: LayeredMap.empty(),
  externalCache: null,
  elements: LayeredMap.empty(),
  refs: LayeredMap.empty(),
  taskIndexes: LayeredMap.empty(),
  taskTopics: LayeredMap.empty(),
}

export function draftOf(repo: Repository): RepositoryDraft {
  return {
    metadata: repo.metadata.edit(),
    sheets: repo.sheets,
    resources: repo.resources.edit(),
    externalCache: repo.externalCache,
    elements: repo.elements.edit(),
    refs: repo.refs.edit(),
    taskIndexes: repo.taskIndexes.edit(),
    taskTopics: repo.taskTopics.edit(),
    touched: new Map(),
    ownLists: new Map(),
    newRelationshipIds: new Set(),
    sheetsWithRemovals: new Set(),
    parentsToRenumber: new Set(),
  }
}

/** Ends a draft, which must not be written afterwards. */
export function finishDraft(draft: RepositoryDraft): Repository {
  return {
    metadata: draft.metadata.finish(),
    sheets: draft.sheets,
    resources: draft.resources.finish(),
    externalCache: draft.externalCache,
    elements: draft.elements.finish(),
    refs: draft.refs.finish(),
    taskIndexes: draft.taskIndexes.finish(),
    taskTopics: draft.taskTopics.finish(),
  }
}

export function withExternalCache(repo: Repository, externalCache: JsonObject | null): Repository {
  return { ...repo, externalCache }
}

/** The element's entry to write into, or null when there is no such element. */
export function writableEntryOf(draft: RepositoryDraft, id: string): Writable<ElementEntry> | null {
  const entry = draft.elements.get(id)
  if (entry === undefined) return null
  if (draft.touched.has(id)) return entry
  const copy = { ...entry }
  draft.elements.set(id, copy)
  draft.touched.set(id, 'entry')
  return copy
}

/** The element's record to write into, or null when there is no such element. */
export function writableRecordOf(draft: RepositoryDraft, id: string): Writable<ElementRecord> | null {
  if (draft.touched.get(id) === 'record') return draft.elements.get(id)?.record ?? null
  const entry = writableEntryOf(draft, id)
  if (entry === null) return null
  entry.record = { ...entry.record }
  draft.touched.set(id, 'record')
  return entry.record
}
