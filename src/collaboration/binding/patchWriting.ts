import type * as Y from 'yjs'
import { isStructurallyEqual } from '../../basics/equality'
import { isRawObject, listOf, type RawObject } from '../../basics/rawJson'
import type { ElementUpdate } from '../../document/archive/documentDiff'
import { ownEntryOf } from '../../document/repository/access'
import { isStructuralUpdate, type PatchElements, type PatchWithElements } from './documentPatch'
import {
  CHILDREN_GROUPS,
  COMPONENT_ARRAYS,
  type ElementIndex,
  ensureListAt,
  insertElement,
  isAlive,
  listAt,
  NON_OWN_KEYS,
  type SharedElement,
  type SharedPlace,
  sharedElementsOf,
} from './elements'
import { ownValueChanges } from './ownValues'
import { isSharedMap, jsonOf, type SharedMap, setSharedMapKey, sharedContentOf, sharedMetadataOf } from './sharedJson'

/** A patch with unresolved ids or a skipped order was applied only in part. */
export interface PatchApplyReport {
  readonly unresolvedIds: readonly string[]
  readonly sheetOrderSkipped: boolean
}

/**
 * Applies a patch in one transaction. The stored forms that come with it are the truth: elements come and go as the
 * updated element above them lists them. Those that the patch doesn't touch keep their shared maps.
 */
export function applyDocumentPatchToSharedDocument(
  main: Y.Doc,
  { documentPatch: { metadata = {}, sheets, updatedElements = {} }, patchElements }: PatchWithElements,
): PatchApplyReport {
  return main.transact(() => {
    const target = { main, index: new Map(sharedElementsOf(main).map(element => [element.id, element])) }
    for (const [key, value] of Object.entries(metadata)) {
      if (value === '') sharedMetadataOf(main).delete(key)
      else sharedMetadataOf(main).set(key, value)
    }
    const unresolvedIds = sheets ? reconcileSheetOrder(target, sheets.order, patchElements) : []
    for (const [id, update] of Object.entries(updatedElements)) {
      const element = target.index.get(id)
      if (!element) console.warn(`The patch updates ${id}, which is not in the document`)
      // One that the patch has taken out of its list comes back whole where it is listed now.
      else if (isAlive(element.node)) applyElementUpdate(target, element, update, patchElements)
    }
    return { unresolvedIds, sheetOrderSkipped: unresolvedIds.length > 0 }
  })
}

interface Target {
  readonly main: Y.Doc
  readonly index: ElementIndex<SharedMap>
}

/** Answers the new sheets that come without a stored form; with any such, the sheets stay as they are. */
function reconcileSheetOrder(target: Target, order: readonly string[], { full }: PatchElements): readonly string[] {
  const present = new Set(sharedContentOf(target.main).map(idOf))
  const unresolved = order.filter(id => !present.has(id) && !ownEntryOf(full, id))
  if (unresolved.length > 0) console.warn(`The patch lacks the sheets ${unresolved.join(', ')}`)
  else rebuildList(target, { parent: null, slot: 'content' }, order, (id, moved) => moved ?? ownEntryOf(full, id))
  return unresolved
}

function applyElementUpdate(target: Target, element: SharedElement, update: ElementUpdate, forms: PatchElements): void {
  const full = isStructuralUpdate(update) && ownEntryOf(forms.full, element.id)
  if (full) reconcileStructure(target, element, full)
  const shallow = ownEntryOf(forms.shallow, element.id)
  if (!shallow) return
  // A patch that changes nothing is a step all the same.
  setSharedMapKey(element.node, 'id', element.id)
  writeChangedValues(element.node, shallow)
  deleteKeys(element.node, key => !NON_OWN_KEYS.has(key) && !Object.hasOwn(shallow, key))
}

function reconcileStructure(target: Target, parent: SharedElement, full: RawObject): void {
  const { rootTopic, children } = full
  if (isRawObject(rootTopic) && idOf(parent.node.get('rootTopic')) !== rootTopic.id) {
    insertElement(target.main, target.index, { parent, slot: 'rootTopic' }, rootTopic)
  }
  for (const slot of CHILDREN_GROUPS) {
    reconcileChildrenGroup(target, parent, slot, itemsById(isRawObject(children) ? children[slot] : null))
  }
  for (const slot of COMPONENT_ARRAYS) {
    if (Array.isArray(full[slot])) reconcileComponents(target, { parent, slot }, itemsById(full[slot]))
    else parent.node.delete(slot)
  }
}

/** Leaves equal values alone: writing one anew, or undoing that, would take back what a colleague has made of it. */
function writeChangedValues(map: SharedMap, values: RawObject): void {
  const changedKeys = new Set(ownValueChanges(jsonOf(map), values).map(({ path: [key] }) => key))
  for (const [key, value] of Object.entries(values)) if (changedKeys.has(key)) setSharedMapKey(map, key, value)
}

type Items = ReadonlyMap<string, RawObject>

function reconcileChildrenGroup(target: Target, parent: SharedElement, slot: SharedPlace['slot'], items: Items): void {
  const place = { parent, slot }
  if (items.size === 0 && !listAt(target.main, place)) return
  rebuildList(target, place, [...items.keys()], (id, moved) => moved ?? items.get(id) ?? null)
  const children = parent.node.get('children')
  if (items.size > 0 || !isSharedMap(children)) return
  children.delete(slot)
  if (children.size === 0) parent.node.delete('children')
}

/** Unlike topics, these are taken from the patch even where they were there before. */
function reconcileComponents(target: Target, place: SharedPlace, items: Items): void {
  rebuildList(target, place, [...items.keys()], id => items.get(id) ?? null)
  for (const component of ensureListAt(target.main, place).toArray().filter(isSharedMap)) {
    const item = items.get(idOf(component) ?? '')
    if (!item || isStructurallyEqual(jsonOf(component), item)) continue
    writeChangedValues(component, item)
    deleteKeys(component, key => !Object.hasOwn(item, key))
  }
}

/** Makes a list hold the ids. `source` gives what isn't at its place yet, and is told what stood further back. */
function rebuildList(
  { main, index }: Target,
  place: SharedPlace,
  ids: readonly string[],
  source: (id: string, moved: RawObject | null) => RawObject | null,
): void {
  const list = ensureListAt(main, place)
  const wanted = new Set<string | null>(ids)
  for (let position = list.length - 1; position >= 0; position--) {
    if (!wanted.has(idOf(list.get(position)))) list.delete(position)
  }
  let position = 0
  for (const id of ids) {
    if (idOf(list.get(position)) !== id) {
      const found = list.toArray().findIndex((item, at) => at > position && idOf(item) === id)
      const moved = found < 0 ? null : list.get(found)
      const json = source(id, isSharedMap(moved) ? jsonOf(moved) : null)
      if (!json) {
        console.warn(`The patch lists ${id} without its content`)
        continue
      }
      if (found >= 0) list.delete(found)
      insertElement(main, index, place, json, position)
    }
    position++
  }
}

function itemsById(list: unknown): Items {
  const items = new Map<string, RawObject>()
  for (const item of listOf(list)) if (isRawObject(item) && typeof item.id === 'string') items.set(item.id, item)
  return items
}

function idOf(item: unknown): string | null {
  const id = isSharedMap(item) ? item.get('id') : null
  return typeof id === 'string' ? id : null
}

function deleteKeys(map: SharedMap, isUnwanted: (key: string) => boolean): void {
  for (const key of [...map.keys()].filter(isUnwanted)) map.delete(key)
}
