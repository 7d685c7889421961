import { isRawObject, type RawObject } from '../../basics/rawJson'
import { DocumentDataStructureVersion } from '../archive/versions'
import { makeNameRecord } from '../repository/access'
import type { JsonObject, JsonValue } from '../repository/elements'
import type { Document } from '../views/document'

/**
 * How long the part of a path may be that stands for objects, in characters. Each text below repeats it: without a
 * limit a small file of deeply nested objects would fill the memory.
 */
const LONGEST_NESTING = 1000

/** Turns nested objects into paths such as "creator/name"; only texts count. */
export function flattenMetadata(json: RawObject): Record<string, string> {
  const metadata = makeNameRecord<string>()
  const flatten = (object: RawObject, path: string) => {
    for (const [name, value] of Object.entries(object)) {
      if (typeof value === 'string') metadata[path + name] = value
      else if (isRawObject(value) && path.length + name.length < LONGEST_NESTING) flatten(value, `${path}${name}/`)
    }
  }
  flatten(json, '')
  return metadata
}

/**
 * Turns the paths back into nested objects. A name that holds a text cannot hold an object as well: below it the rest
 * of a path stays one name, "a/b" beside "a", which reads back as the same path.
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
    for (let slash = key.indexOf('/'); slash >= 0 && slash < LONGEST_NESTING; slash = key.indexOf('/', slash + 1)) {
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
