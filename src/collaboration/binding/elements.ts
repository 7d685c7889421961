import type * as Y from 'yjs'
import { isRawObject, listOf, type RawObject } from '../../basics/rawJson'
import {
  ensureSharedList,
  ensureSharedMap,
  insertIntoSharedList,
  isSharedList,
  isSharedMap,
  type SharedList,
  type SharedMap,
  setSharedMapKey,
  sharedContentOf,
} from './sharedJson'

// The elements of a content (sheets, topics, boundaries, summaries, relationships, zones) and where each stands, for
// its JSON and for its shared form alike.

/** The lists under a topic's `children`. */
export const CHILDREN_GROUPS = ['attached', 'detached', 'summary', 'callout'] as const
/** The lists of other elements that a topic or a sheet holds. */
export const COMPONENT_ARRAYS = ['boundaries', 'summaries', 'relationships', 'zones'] as const
/** The keys under which other elements stand. All others are an element's own values. */
export const NON_OWN_KEYS: ReadonlySet<string> = new Set(['children', 'rootTopic', ...COMPONENT_ARRAYS])

/** Where in its parent an element stands. Sheets stand in the content. */
export type Slot = (typeof CHILDREN_GROUPS)[number] | (typeof COMPONENT_ARRAYS)[number] | 'rootTopic' | 'content'

export interface Element<Node> {
  readonly id: string
  readonly node: Node
  /** Null for a sheet. */
  readonly parent: Element<Node> | null
  readonly slot: Slot
  /** The elements of its slot as they were when it was found, itself among them at `index`. */
  readonly siblings: readonly Element<Node>[]
  readonly index: number
}

export type JsonElement = Element<RawObject>
export type SharedElement = Element<SharedMap>
export type ElementIndex<Node> = Map<string, Element<Node>>

/** A slot of a shared element, or the content. */
export type SharedPlace = Pick<SharedElement, 'parent' | 'slot'>

/** Parents come before their children. What has no id is no element. */
export function jsonElementsOf(items: readonly unknown[], slot: Slot = 'content'): JsonElement[] {
  return elementsOf(jsonForm, items, null, slot)
}

export function sharedElementsOf(main: Y.Doc): SharedElement[] {
  return elementsOf(sharedForm, sharedContentOf(main).toArray(), null, 'content')
}

/** Of several elements with one id, the first. */
export function indexOf<Node>(elements: readonly Element<Node>[]): ElementIndex<Node> {
  const index: ElementIndex<Node> = new Map()
  for (const element of elements) if (!index.has(element.id)) index.set(element.id, element)
  return index
}

/** An element without the elements below it. Lists that hold none stay: other clients write into them. */
export function ownJsonOf(json: RawObject): RawObject {
  const isKept = ([key, value]: [string, unknown]) =>
    !NON_OWN_KEYS.has(key) || (Array.isArray(value) && value.length === 0)
  return Object.fromEntries(Object.entries(json).filter(isKept))
}

/** The ids of a topic's children, or of those from one place to another: no floating topics, summaries or callouts. */
export function childIdsOf({ children }: RawObject = {}, first = 0, last = Infinity): readonly string[] {
  const topics = isRawObject(children) ? listOf(children.attached) : []
  return topics
    .slice(first, last + 1)
    .flatMap(topic => (isRawObject(topic) && typeof topic.id === 'string' ? [topic.id] : []))
}

/** A shared map that was deleted, alone or with its branch, has no entries any more. */
export const isAlive = (map: SharedMap): boolean => map.has('id')

/** Whether an element is the other one or lies in its branch. */
export function isWithin<Node>(element: Element<Node> | null, top: Element<Node>): boolean {
  for (let each = element; each; each = each.parent) if (each.node === top.node) return true
  return false
}

export function sheetOf<Node>(element: Element<Node>): Element<Node> {
  let top = element
  while (top.parent) top = top.parent
  return top
}

/** Null where there is none yet, and for a root topic. */
export function listAt(main: Y.Doc, place: SharedPlace): SharedList | null {
  if (!place.parent) return sharedContentOf(main)
  const holder = listHolderAt(place)
  const list = isSharedMap(holder) ? holder.get(place.slot) : null
  return isSharedList(list) ? list : null
}

/** What has the list of a slot: the parent itself, or its map of lists, which may be missing. */
export const listHolderAt = ({ parent, slot }: SharedPlace): unknown =>
  isChildrenGroup(slot) ? parent?.node.get('children') : parent?.node

export function ensureListAt(main: Y.Doc, { parent, slot }: SharedPlace): SharedList {
  if (!parent) return sharedContentOf(main)
  return ensureSharedList(isChildrenGroup(slot) ? ensureSharedMap(parent.node, 'children') : parent.node, slot)
}

/** Writes an element with all that its JSON holds, and enters it into the index. Without a position it is the last. */
export function insertElement(
  main: Y.Doc,
  index: ElementIndex<SharedMap>,
  { parent, slot }: SharedPlace,
  json: RawObject,
  position?: number,
): void {
  let inserted: unknown
  if (parent && slot === 'rootTopic') {
    setSharedMapKey(parent.node, slot, json)
    inserted = parent.node.get(slot)
  } else {
    const list = ensureListAt(main, { parent, slot })
    const at = position ?? list.length
    insertIntoSharedList(list, at, json)
    inserted = list.get(at)
  }
  for (const element of elementsOf(sharedForm, [inserted], parent, slot)) index.set(element.id, element)
}

/** Its list stays, however empty: what others add to it at this moment would go with it. */
export function removeElement(main: Y.Doc, element: SharedElement): void {
  const list = listAt(main, element)
  const position = list?.toArray().indexOf(element.node) ?? -1
  if (position >= 0) list?.delete(position)
}

const isChildrenGroup = (slot: Slot) => CHILDREN_GROUPS.some(group => group === slot)

/** How one form of a content is looked into. */
interface Form<Node> {
  isNode(value: unknown): value is Node
  get(node: Node, key: string): unknown
  itemsOf(value: unknown): readonly unknown[]
}

const jsonForm: Form<RawObject> = { isNode: isRawObject, get: (node, key) => node[key], itemsOf: listOf }

const sharedForm: Form<SharedMap> = {
  isNode: isSharedMap,
  get: (node, key) => node.get(key),
  itemsOf: value => (isSharedList(value) ? value.toArray() : []),
}

function elementsOf<Node>(
  { isNode, get, itemsOf }: Form<Node>,
  topItems: readonly unknown[],
  topParent: Element<Node> | null,
  topSlot: Slot,
): Element<Node>[] {
  // The list grows while it is walked: trees may be deeper than the call stack.
  const elements: Element<Node>[] = []
  function add(items: readonly unknown[], parent: Element<Node> | null, slot: Slot): void {
    const siblings: Element<Node>[] = []
    for (const node of items) {
      if (!isNode(node)) continue
      const id = get(node, 'id')
      if (typeof id !== 'string') continue
      const element = { id, node, parent, slot, siblings, index: siblings.length }
      siblings.push(element)
      elements.push(element)
    }
  }
  function addLists(holder: Node, parent: Element<Node>, slots: readonly Slot[]): void {
    for (const slot of slots) {
      const list = get(holder, slot)
      if (list !== undefined) add(itemsOf(list), parent, slot)
    }
  }
  add(topItems, topParent, topSlot)
  for (const element of elements) {
    if (element.slot === 'content') add([get(element.node, 'rootTopic')], element, 'rootTopic')
    const children = get(element.node, 'children')
    if (isNode(children)) addLists(children, element, CHILDREN_GROUPS)
    addLists(element.node, element, COMPONENT_ARRAYS)
  }
  return elements
}
