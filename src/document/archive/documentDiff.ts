import { hasChanges } from '../../basics/equality'
import { makeNameRecord } from '../repository/access'
import type { ElementRecord, NameRecord } from '../repository/elements'
import type { Document } from '../views/document'

/** The fields of a record that got a new value, and the names of those that are gone. */
export interface ElementUpdate {
  readonly set?: NameRecord<unknown>
  readonly unset?: readonly string[]
}

/** What a later document holds otherwise than an earlier one; members without content are absent. */
export interface DocumentDiff {
  /** By metadata key; a removed key has the empty text. */
  readonly metadata?: NameRecord<string>
  readonly sheets?: { readonly order: readonly string[] }
  readonly addedElements?: NameRecord<{ readonly element: ElementRecord }>
  readonly updatedElements?: NameRecord<ElementUpdate>
  readonly removedElements?: readonly string[]
}

/** Comparing with it by identity tells quickly that nothing changed. */
export const EMPTY_DOCUMENT_DIFF: DocumentDiff = Object.freeze({})

/** Costs time in proportion to what changed: versions of a document share every record that no transaction touched. */
export function diffDocuments(earlier: Document, later: Document): DocumentDiff {
  const former = earlier.internalRepository
  const current = later.internalRepository
  if (former === current) return EMPTY_DOCUMENT_DIFF

  const metadata = makeNameRecord<string>()
  for (const key of current.metadata.keysChangedSince(former.metadata)) metadata[key] = current.metadata.get(key) ?? ''

  const added = makeNameRecord<{ readonly element: ElementRecord }>()
  const updated = makeNameRecord<ElementUpdate>()
  const removed: string[] = []
  for (const id of current.elements.keysChangedSince(former.elements)) {
    const before = former.elements.get(id)
    const after = current.elements.get(id)
    if (!after) removed.push(id)
    else if (before?.sheetId !== after.sheetId) added[id] = { element: after.record }
    else if (before.record !== after.record) {
      const update = updateOf(before.record, after.record)
      if (update) updated[id] = update
    }
  }

  const diff: DocumentDiff = {
    ...(isEmpty(metadata) ? {} : { metadata }),
    ...(hasChanges(former.sheets, current.sheets) ? { sheets: { order: [...current.sheets] } } : {}),
    ...(isEmpty(added) ? {} : { addedElements: added }),
    ...(isEmpty(updated) ? {} : { updatedElements: updated }),
    ...(removed.length === 0 ? {} : { removedElements: removed }),
  }
  return isEmpty(diff) ? EMPTY_DOCUMENT_DIFF : diff
}

function updateOf(before: ElementRecord, after: ElementRecord): ElementUpdate | null {
  const formerFields = new Map<string, unknown>(Object.entries(before))
  const set = makeNameRecord<unknown>()
  for (const [field, value] of Object.entries(after)) {
    if (hasChanges(formerFields.get(field), value)) set[field] = value
    formerFields.delete(field)
  }
  const unset = [...formerFields.keys()]
  if (isEmpty(set) && unset.length === 0) return null
  return { ...(isEmpty(set) ? {} : { set }), ...(unset.length === 0 ? {} : { unset }) }
}

const isEmpty = (record: object) => Object.keys(record).length === 0
