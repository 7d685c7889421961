import { newElementId } from '../../../basics/randomId'
import { isRawObject } from '../../../basics/rawJson'
import { withExternalCache } from '../../repository/draft'
import type { JsonObject } from '../../repository/elements'
import type { SheetPatch } from '../../repository/patches'
import { createRepositoryFromPatch } from '../../repository/transaction'
import { Document } from '../../views/document'
import { flattenMetadata } from '../metadataPaths'
import { isIdentified, type ReadingContext } from './fieldReading'
import { readSheet } from './sheetReader'
import type { DeserializeOptions } from './warnings'

/**
 * Reads a document from the parsed JSON of its texts. Values of the wrong kind are dropped with a warning, and the rest
 * is read on; only an id that occurs twice makes the whole reading fail.
 */
export function deserializeDocumentContent(
  contentJSON: unknown,
  metadataJSON: unknown,
  cacheJSON?: unknown,
  options: DeserializeOptions = {},
): Document {
  const metadata = isRawObject(metadataJSON) ? flattenMetadata(metadataJSON) : {}
  const sheets = readSheets(contentJSON, { registerId: makeIdRegister(options.idRegister), options })
  const repository = createRepositoryFromPatch({ metadata, sheets })
  // Nobody looks further into the cache: it is carried along as it is.
  return new Document(isRawObject(cacheJSON) ? withExternalCache(repository, cacheJSON as JsonObject) : repository)
}

/** Reads a single sheet. Ids that occur twice are the caller's concern. */
export function deserializeSheetContent(
  sheetJSON: unknown,
  register: DeserializeOptions | ((id: string) => void) = {},
): SheetPatch {
  const options = typeof register === 'function' ? { idRegister: register } : register
  const context = { registerId: (id: string) => options.idRegister?.(id), options }
  const patch = isIdentified(sheetJSON) ? readSheet(sheetJSON, context) : null
  if (!patch) throw new Error(`No "id" in sheet object: ${JSON.stringify(sheetJSON)}`)
  return patch
}

function readSheets(content: unknown, context: ReadingContext): SheetPatch[] {
  if (!Array.isArray(content)) {
    context.options.onWarning?.({ code: 'INVALID_FIELD', field: 'content', droppedValue: content })
    return []
  }
  const sheets: SheetPatch[] = []
  for (const value of content) {
    const sheet = readSheet(value, context)
    // Everything that shows a sheet starts from its root topic.
    if (sheet) sheets.push(sheet.rootTopic ? sheet : { ...sheet, rootTopic: { id: newElementId() } })
  }
  return sheets
}

function makeIdRegister(idRegister: DeserializeOptions['idRegister']): (id: string) => void {
  const ids = new Set<string>()
  return id => {
    if (ids.has(id)) throw new Error('Duplicated ID found during deserialization process.')
    ids.add(id)
    idRegister?.(id)
  }
}
