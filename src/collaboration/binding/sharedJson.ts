import * as Y from 'yjs'
import { isRawObject, type RawObject } from '../../basics/rawJson'

// JSON in shared documents: an object is a shared map, a list a shared array, and any other value is stored as it is.

export type SharedMap = Y.Map<unknown>
export type SharedList = Y.Array<unknown>

export const isSharedMap = (value: unknown): value is SharedMap => value instanceof Y.Map
export const isSharedList = (value: unknown): value is SharedList => value instanceof Y.Array

/** The sheets of a main document. */
export const sharedContentOf = (main: Y.Doc): SharedList => main.getArray('content')
export const sharedMetadataOf = (main: Y.Doc): SharedMap => main.getMap('metadata')
/** All that a side document holds: the comments and their settings. */
export const sharedRecordOf = (side: Y.Doc): SharedMap => side.getMap('shared')

/** The two texts of an archive, parsed. */
export interface DocumentJson {
  readonly content: readonly unknown[]
  readonly metadata: RawObject
}

export function readMainDocument(main: Y.Doc, known?: JsonMemory): DocumentJson {
  return { content: jsonOf(sharedContentOf(main), known), metadata: jsonOf(sharedMetadataOf(main), known) }
}

/** Adds to what is there, so it is for fresh documents alone. */
export function fillMainDocument(main: Y.Doc, { content, metadata }: DocumentJson): void {
  main.transact(() => {
    fill(sharedContentOf(main), content)
    fill(sharedMetadataOf(main), metadata)
  })
}

export function setSharedMapKey(map: SharedMap, key: string, json: unknown): void {
  fill(map.set(key, shellOf(json)), json)
}

export function insertIntoSharedList(list: SharedList, index: number, json: unknown): void {
  const shell = shellOf(json)
  list.insert(index, [shell])
  fill(shell, json)
}

/** The list under the key, which is made if something else or nothing is there. */
export function ensureSharedList(map: SharedMap, key: string): SharedList {
  const present = map.get(key)
  return isSharedList(present) ? present : map.set(key, new Y.Array())
}

export function ensureSharedMap(map: SharedMap, key: string): SharedMap {
  const present = map.get(key)
  return isSharedMap(present) ? present : map.set(key, new Y.Map())
}

/** The JSON of shared maps and lists that were read before and haven't changed since. */
export type JsonMemory = WeakMap<object, unknown>

/** What comes out of the memory is the very value of before: nobody may change it. */
export function jsonOf(shared: SharedMap, known?: JsonMemory): RawObject
export function jsonOf(shared: SharedList, known?: JsonMemory): readonly unknown[]
export function jsonOf(shared: unknown, known?: JsonMemory): unknown
export function jsonOf(shared: unknown, known?: JsonMemory): unknown {
  // The list grows while it is walked: trees may be deeper than the call stack.
  const unread: (() => void)[] = []
  function begin(value: unknown): unknown {
    if (!(value instanceof Y.AbstractType)) return value
    const json = known?.get(value) ?? emptyJsonOf(value)
    known?.set(value, json)
    return json
  }
  function emptyJsonOf(value: Y.AbstractType<unknown> | SharedMap | SharedList): unknown {
    if (isSharedList(value)) {
      const items: unknown[] = []
      unread.push(() => value.forEach(item => void items.push(begin(item))))
      return items
    }
    if (!isSharedMap(value)) return value.toJSON()
    const members: Record<string, unknown> = {}
    unread.push(() => value.forEach((member, key) => void setMember(members, key, begin(member))))
    return members
  }
  const json = begin(shared)
  for (const read of unread) read()
  return json
}

/** Names come from files, and "__proto__" is one of them. */
function setMember(object: Record<string, unknown>, key: string, value: unknown): void {
  if (key !== '__proto__') object[key] = value
  else Object.defineProperty(object, key, { value, enumerable: true, writable: true, configurable: true })
}

function shellOf(json: unknown): unknown {
  if (Array.isArray(json)) return new Y.Array()
  return isRawObject(json) ? new Y.Map() : (json ?? null)
}

/** Each shell is attached before it is filled: the library takes a detached tree in by recursion. */
function fill(shell: unknown, json: unknown): void {
  const unfilled = [[shell, json] as const]
  for (const [target, source] of unfilled) {
    if (isSharedList(target) && Array.isArray(source)) {
      const shells = source.map(shellOf)
      target.push(shells)
      for (const [index, item] of shells.entries()) unfilled.push([item, source[index]])
    } else if (isSharedMap(target) && isRawObject(source)) {
      for (const [key, member] of Object.entries(source)) {
        if (member !== undefined) unfilled.push([target.set(key, shellOf(member)), member])
      }
    }
  }
}
