import { isUnsupportedDataStructureVersion, readDataStructureVersion } from '../../document/archive/versions'
import { deserializeDocumentContent } from '../../document/content/reading/contentReader'
import { serializeDocumentContent } from '../../document/content/writing/contentWriter'
import type { Document } from '../../document/views/document'
import { editBetween, indexContent } from '../binding/contentEdit'
import { removeDoubles } from '../binding/doubles'
import { writeEdit } from '../binding/editWriting'
import { ensureListAt } from '../binding/elements'
import type { MainDocument } from '../binding/mainDocument'
import {
  jsonWithRepairs,
  repairsOfDoubledIds,
  repairsOfRanges,
  repairsOfSummaryTopics,
  writeRepairs,
} from '../binding/repairs'
import { type DocumentJson, jsonOf, sharedMetadataOf } from '../binding/sharedJson'
import { DEFAULT_LOCAL_ORIGIN } from './origins'
import { makeVersionReader, type VersionReader } from './versionReader'

/** The version of a file that is newer than the page, which is neither read nor written; else null. */
export function newerVersionOf({ shared }: MainDocument): string | null {
  const version = readDataStructureVersion(jsonOf(sharedMetadataOf(shared)))
  return isUnsupportedDataStructureVersion(version) ? version : null
}

/** Reads the shared document as it is after its repairs, which are written if that is allowed. */
export function readWithRepairs(
  main: MainDocument,
  readVersion: VersionReader,
  canWrite: boolean,
): { readonly document: Document; readonly hasChangedIds: boolean } {
  const idRepairs = repairsOfDoubledIds(main)
  const repairs = [...idRepairs, ...repairsOfSummaryTopics(main), ...repairsOfRanges(main)]
  const isWritten = canWrite && repairs.length > 0
  if (isWritten) main.shared.transact(() => writeRepairs(repairs), DEFAULT_LOCAL_ORIGIN)
  const json = repairs.length > 0 && !isWritten ? jsonWithRepairs(main.shared, repairs) : main.json()
  return { document: readVersion(json), hasChangedIds: isWritten && idRepairs.length > 0 }
}

/** What a session starts with. */
export interface StartReading {
  readonly document: Document
  /** The document as the page writes it. */
  readonly json: DocumentJson
  /** The shared document at that moment. */
  readonly sharedJson: DocumentJson
  readonly isNewer: boolean
  /** For the versions that follow. */
  readonly readVersion: VersionReader
}

/**
 * Reads the document that a session starts with, and makes the shared content say it the way the page would: the
 * page's edits are differences between such forms.
 */
export function readAtConnection(main: MainDocument, canWrite: boolean): StartReading {
  const readVersion = makeVersionReader()
  if (newerVersionOf(main) !== null) {
    const json = main.json()
    return { document: deserializeDocumentContent([], {}), json, sharedJson: json, isNewer: true, readVersion }
  }
  const { shared } = main
  if (canWrite) shared.transact(() => removeDoubles(main), DEFAULT_LOCAL_ORIGIN)
  const { document } = readWithRepairs(main, readVersion, canWrite)
  const { content } = serializeDocumentContent(document)
  if (canWrite) {
    const edit = editBetween(indexContent(main.json().content), indexContent(content))
    const index = main.index()
    shared.transact(() => {
      writeEdit(shared, index, edit)
      // Every sheet is written with this list, so other clients take it to be there.
      for (const { id } of document.sheets) {
        const parent = index.get(id)
        if (parent) ensureListAt(shared, { parent, slot: 'zones' })
      }
    }, DEFAULT_LOCAL_ORIGIN)
  }
  const sharedJson = main.json()
  return { document, json: { content, metadata: sharedJson.metadata }, sharedJson, isNewer: false, readVersion }
}
