import { isStructurallyEqual } from '../../basics/equality'
import { newElementId } from '../../basics/randomId'
import { isRawObject, type RawObject } from '../../basics/rawJson'
import { NON_OWN_KEYS } from './elements'
import { applyDeltaToSharedArray, computeJsonDiff, isVolatileKey } from './jsonDelta'
import {
  ensureSharedList,
  ensureSharedMap,
  insertIntoSharedList,
  isSharedList,
  isSharedMap,
  jsonOf,
  type SharedList,
  type SharedMap,
  setSharedMapKey,
} from './sharedJson'

// The values that an element holds itself, each as small as it can be told apart: a title, one property of its style,
// one marker. They are found by name and never by place, so a change fits whatever a colleague has done beside it.

/** A key of an object, or the item of a list whose member `by` is `key`. */
type Step = string | ItemStep
interface ItemStep {
  readonly by: string
  readonly key: string
}

export type ValuePath = readonly Step[]

/** Undefined stands for a value that isn't there. */
export interface ValueChange {
  readonly path: ValuePath
  readonly before: unknown
  readonly after: unknown
  /** For an item of a list, the keys of the items in front of it. */
  readonly behind?: readonly string[]
}

export function ownValueChanges(before: RawObject, after: RawObject): readonly ValueChange[] {
  const changes: ValueChange[] = []
  compareMembers(before, after, [], changes)
  return changes
}

/** What says the same by changing only what differs. */
export function smallestChanges(change: ValueChange): readonly ValueChange[] {
  const changes: ValueChange[] = []
  compare(change, changes)
  return changes
}

export function readValue(element: SharedMap, path: ValuePath): unknown {
  return jsonOf(path.reduce<unknown>(memberOf, element))
}

/** The map or list in which the value stands, or would stand; undefined where that is gone. */
export function holderOf(element: SharedMap, path: ValuePath): unknown {
  return path.slice(0, -1).reduce<unknown>(memberOf, element)
}

/** Whether those who made the maps and lists around the value in its element knew of none before. */
export function isHolderFirst(element: SharedMap, path: ValuePath): boolean {
  const holders = path.slice(0, -1).map((_, depth) => holderOf(element, path.slice(0, depth + 2)))
  return holders.every(holder => (isSharedMap(holder) || isSharedList(holder)) && holder._item?.origin === null)
}

/** Changes nothing where the object that held the value is gone, as the width of a picture that was removed. */
export function writeValue(element: SharedMap, { path, before, after, behind = [] }: ValueChange): void {
  const step = path.at(-1)
  if (after !== undefined) makeImpliedHolders(element, path)
  const holder = holderOf(element, path)
  if (typeof step === 'object' && isSharedList(holder)) writeItem(holder, step, after, behind)
  else if (typeof step === 'string' && isSharedMap(holder)) writeMember(holder, step, before, after)
}

/** The member by which the items of an element's list are told apart. Those of other lists may have an `id`. */
const itemKeys = new Map<Step | undefined, string>([
  ['markers', 'markerId'],
  ['extensions', 'provider'],
])

/** Below this many steps values count as a whole: files may nest them deeper than the call stack. */
const DEEPEST_PATH = 32

function compareMembers(before: RawObject, after: RawObject, path: ValuePath, changes: ValueChange[]): void {
  function compareKey(key: string, one: unknown, other: unknown): void {
    if (one === other || (path.length === 0 && NON_OWN_KEYS.has(key))) return
    if (!isVolatileKey(key, path.at(-1), path.at(-2)))
      compare({ path: [...path, key], before: one, after: other }, changes)
  }
  for (const key of Object.keys(after))
    compareKey(key, Object.hasOwn(before, key) ? before[key] : undefined, after[key])
  for (const key of Object.keys(before)) if (!Object.hasOwn(after, key)) compareKey(key, before[key], undefined)
}

function compare(change: ValueChange, changes: ValueChange[]): void {
  const { path } = change
  const implied = impliedHolderAt(path)
  const { before = implied, after = implied } = change
  if (path.length < DEEPEST_PATH) {
    if (isRawObject(before) && isRawObject(after)) {
      compareMembers(before, after, path, changes)
      return
    }
    if (compareItems(before, after, path, changes)) return
  }
  if (!isStructurallyEqual(before, after)) changes.push(change)
}

/** False unless both are lists whose items have keys, and those that both have stand in the same order. */
function compareItems(before: unknown, after: unknown, path: ValuePath, changes: ValueChange[]): boolean {
  const by = (path.length === 1 && itemKeys.get(path[0])) || 'id'
  const former = itemsByKey(before, by)
  const present = itemsByKey(after, by)
  if (!former || !present) return false
  const keys = [...present.keys()]
  const stayed = [...former.keys()].filter(key => present.has(key))
  if (keys.filter(key => former.has(key)).some((key, index) => key !== stayed[index])) return false
  for (const key of new Set([...former.keys(), ...keys])) {
    const behind = keys.slice(0, Math.max(keys.indexOf(key), 0))
    compare({ path: [...path, { by, key }], before: former.get(key), after: present.get(key), behind }, changes)
  }
  return true
}

function itemsByKey(list: unknown, by: string): Map<string, RawObject> | null {
  if (!Array.isArray(list)) return null
  const items = new Map<string, RawObject>()
  for (const item of list) {
    const key = isRawObject(item) ? item[by] : null
    if (typeof key !== 'string' || items.has(key)) return null
    items.set(key, item)
  }
  return items
}

/** What files leave out while it is empty. It is never deleted: a colleague may be writing into it. */
function impliedHolderAt(path: ValuePath): RawObject | readonly never[] | undefined {
  const [first, second] = path
  if (first === 'style' && (path.length === 1 || (path.length === 2 && second === 'properties'))) return {}
  return path.length === 1 && itemKeys.has(first) ? [] : undefined
}

function makeImpliedHolders(element: SharedMap, path: ValuePath): void {
  const [first, second] = path
  if (first === 'style' && second === 'properties' && path.length === 3) {
    if (!isSharedMap(element.get(first))) setSharedMapKey(element, first, { id: newElementId() })
    ensureSharedMap(ensureSharedMap(element, first), second)
  } else if (typeof first === 'string' && itemKeys.has(first) && path.length === 2) ensureSharedList(element, first)
}

/** Two people may have added the same item; readers take the last. */
function memberOf(holder: unknown, step: Step): unknown {
  if (typeof step === 'string') return isSharedMap(holder) ? holder.get(step) : undefined
  return isSharedList(holder) ? holder.toArray().filter(isItem(step)).at(-1) : undefined
}

const isItem =
  ({ by, key }: ItemStep) =>
  (item: unknown) =>
    isSharedMap(item) && item.get(by) === key

function writeMember(map: SharedMap, key: string, before: unknown, after: unknown): void {
  const present = map.get(key)
  if (after === undefined) map.delete(key)
  else if (isSharedList(present) && Array.isArray(after) && isStructurallyEqual(jsonOf(present), before)) {
    applyDeltaToSharedArray(present, computeJsonDiff(before, after))
  } else setSharedMapKey(map, key, after)
}

function writeItem(list: SharedList, step: ItemStep, after: unknown, behind: readonly string[]): void {
  for (let index = list.length - 1; index >= 0; index--) if (isItem(step)(list.get(index))) list.delete(index)
  if (after === undefined) return
  const items = list.toArray()
  const earlier = behind.map(key => items.findIndex(isItem({ by: step.by, key }))).filter(index => index >= 0)
  insertIntoSharedList(list, (earlier.at(-1) ?? -1) + 1, after)
}
