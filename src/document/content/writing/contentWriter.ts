import { resourcePathOf } from '../../archive/entryPaths'
import type { JsonObject } from '../../repository/elements'
import type { Document } from '../../views/document'
import { nestMetadata } from '../metadataPaths'
import { serializeSheetContent } from './sheetWriter'

export interface DocumentContent {
  readonly content: readonly JsonObject[]
  readonly metadata: JsonObject
  /** Paths of the stored files that the content uses, each once. */
  readonly resources: readonly string[]
}

/** Turns a document into the JSON values that the archive stores; the reader makes an equal document of them. */
export function serializeDocumentContent(document: Document): DocumentContent {
  const { sheets } = document
  if (sheets.length === 0) return { content: [], metadata: {}, resources: [] }
  const resources = new Set<string>()
  const register = (reference: string) => {
    const path = resourcePathOf(reference)
    if (path !== null) resources.add(path)
  }
  const content = sheets.map(sheet => serializeSheetContent(sheet, { register }))
  return { content, metadata: nestMetadata(document), resources: [...resources] }
}
