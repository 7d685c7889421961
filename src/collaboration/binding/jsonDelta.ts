import { create, type Delta } from 'jsondiffpatch'
import { isRawObject } from '../../basics/rawJson'
import {
  insertIntoSharedList,
  isSharedList,
  isSharedMap,
  type SharedList,
  type SharedMap,
  setSharedMapKey,
} from './sharedJson'

// A delta names what differs, by key or by place:
//   [added]    [old, new]    [old, 0, 0] for deleted    { key: delta }    { _t: 'a', _oldIndex: …, newIndex: … }
// It counts places, so it fits only the very value that it was computed from.

/** What is made anew at every writing and says nothing: revisions, and the ids of styles and of a theme's styles. */
export function isVolatileKey(key: string, parentKey: unknown, grandparentKey: unknown): boolean {
  return key === 'revisionId' || (key === 'id' && (parentKey === 'style' || grandparentKey === 'theme'))
}

/** Undefined for equal values. A changed text is replaced whole, and a moved item is removed and added. */
export function computeJsonDiff(left: unknown, right: unknown): Delta {
  patcher ??= create({
    objectHash: (item, index) => (isRawObject(item) && item.id ? String(item.id) : `$$index:${index}`),
    arrays: { detectMove: false, includeValueOnMove: false },
    // The library takes what every object inherits, as "constructor", for a member of one that lacks it.
    propertyFilter: (key, { childName, parent }) =>
      !(key in Object.prototype) && !isVolatileKey(key, childName, parent?.childName),
  })
  return patcher.diff(left, right)
}

let patcher: ReturnType<typeof create> | undefined

export function applyDeltaToSharedMap(map: SharedMap, delta: unknown): void {
  if (!isRawObject(delta)) return
  for (const [key, change] of Object.entries(delta)) {
    if (!Array.isArray(change)) applyNestedDelta(map.get(key), change)
    else if (change.length === 3) map.delete(key)
    else setSharedMapKey(map, key, change.at(-1))
  }
}

export function applyDeltaToSharedArray(list: SharedList, delta: unknown): void {
  if (!isRawObject(delta) || delta._t !== 'a') return
  const keys = Object.keys(delta).filter(key => key !== '_t')
  const oldIndexes = keys.filter(key => key.startsWith('_')).map(key => Number(key.slice(1)))
  const newIndexes = keys.filter(key => !key.startsWith('_')).map(Number)
  // Deleting from the back keeps the lower old indexes valid; adding from the front puts each item at its final one.
  for (const index of oldIndexes.sort((a, b) => b - a)) list.delete(index)
  for (const index of newIndexes.sort((a, b) => a - b)) {
    const change = delta[index]
    if (!Array.isArray(change)) applyNestedDelta(list.get(index), change)
    else {
      if (change.length === 2) list.delete(index)
      insertIntoSharedList(list, index, change.at(-1))
    }
  }
}

function applyNestedDelta(target: unknown, delta: unknown): void {
  if (isSharedList(target)) applyDeltaToSharedArray(target, delta)
  else if (isSharedMap(target)) applyDeltaToSharedMap(target, delta)
}
