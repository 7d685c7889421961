import { isSafeResourcePath } from '../archive/entryPaths'
import { DocumentDataStructureVersion } from '../archive/versions'
import { makeNameRecord } from '../repository/access'
import type { JsonObject, JsonValue } from '../repository/elements'
import type { Document } from '../views/document'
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

/**
 * Turns paths such as "creator/name" into nested objects. A name that holds a text cannot hold an object as well: below
 * it the rest of a path stays one name, "a/b" beside "a", which reads back as the same path.
 */
export function nestMetadata(document: Pick<Document, 'metadataKeys' | 'metadataFor'>): JsonObject {
  const root = makeNameRecord<JsonValue>()
  root.dataStructureVersion = DocumentDataStructureVersion
  const keys = document.metadataKeys.filter(key => key !== '' && !key.endsWith('/') && document.metadataFor(key) !== '')
  const texts = new Set(keys).add('dataStructureVersion')
  // The objects made so far, by their path with a closing "/".
  const objects = new Map<string, Record<string, JsonValue>>([['', root]])
  for (const key of keys) {
    let path = ''
    let parent = root
    for (let slash = key.indexOf('/'); slash >= 0; slash = key.indexOf('/', slash + 1)) {
      if (texts.has(key.slice(0, slash))) break
      const childPath = key.slice(0, slash + 1)
      let child = objects.get(childPath)
      if (!child) {
        child = makeNameRecord<JsonValue>()
        objects.set(childPath, child)
        parent[key.slice(path.length, slash)] = child
      }
      parent = child
      path = childPath
    }
    parent[key.slice(path.length)] = document.metadataFor(key)
  }
  return root
}
