import { isSafeResourcePath } from '../archive/entryPaths'
import type { JsonObject } from '../repository/elements'
import type { Document } from '../views/document'
import { nestMetadata } from './metadataPaths'
import { serializeSheetContent } from './sheetWriter'

export interface DocumentContent {
  readonly content: readonly JsonObject[]
  readonly metadata: JsonObject
  /** Paths of the stored files that the content uses, each once. */
  readonly resources: readonly string[]
}

/** References to files of the archive begin with this, and go on with the file's path. */
const RESOURCE_SCHEME = 'zuq:'

/** Turns a document into the JSON values that the archive stores; the reader makes an equal document of them. */
export function serializeDocumentContent(document: Document): DocumentContent {
  const { sheets } = document
  if (sheets.length === 0) return { content: [], metadata: {}, resources: [] }
  const resources = new Set<string>()
  const register = (reference: string) => {
    if (!reference.startsWith(RESOURCE_SCHEME)) return
    const path = reference.slice(RESOURCE_SCHEME.length)
    // A path out of the archive would have the host copy, or overwrite, somebody else's files.
    if (isSafeResourcePath(path)) resources.add(path)
  }
  const content = sheets.map(sheet => serializeSheetContent(sheet, register))
  return { content, metadata: nestMetadata(document), resources: [...resources] }
}
