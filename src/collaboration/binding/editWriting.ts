import type * as Y from 'yjs'
import type { ContentEdit } from './contentEdit'
import {
  type ElementIndex,
  insertElement,
  isAlive,
  isWithin,
  type JsonElement,
  listAt,
  ownJsonOf,
  removeElement,
  type SharedElement,
  type SharedPlace,
} from './elements'
import { writeValue } from './ownValues'
import { jsonOf, type SharedMap } from './sharedJson'

/**
 * Writes an edit to wherever its elements are now, and keeps the index up to date. A change to what is gone is skipped,
 * and so is a move into what is gone or into its own branch. Answers where each element that it moved stood before.
 */
export function writeEdit(
  main: Y.Doc,
  index: ElementIndex<SharedMap>,
  { values, placements, removals }: ContentEdit,
): ReadonlyMap<string, SharedElement> {
  // Values first: a moved element is a copy, which takes them along.
  for (const change of values) {
    const element = index.get(change.id)
    if (element) writeValue(element.node, change)
  }

  const moved = new Map<string, SharedElement>()
  for (const { kind, element } of placements) {
    const place = placeFor(element, index)
    const present = livingElement(element.id, index)
    if (!place || (present ? isWithin(place.parent, present) : kind === 'moved')) continue
    if (present) moved.set(element.id, present)
    // The root topic that gives way is deleted before anything can be moved out of it, so the new one comes whole.
    const replacesRoot = place.slot === 'rootTopic' && place.parent?.node.has(place.slot)
    const json = replacesRoot ? element.node : present ? jsonOf(present.node) : ownJsonOf(element.node)
    if (present) removeElement(main, present)
    insertElement(main, index, place, json, positionFor(element, place))
  }

  // What a colleague has moved out of a removed branch stays.
  const removedIds = new Set(removals.map(({ id }) => id))
  for (const { id, parent } of removals) {
    const present = livingElement(id, index)
    if (present && !(parent && removedIds.has(parent.id))) removeElement(main, present)
  }
  return moved

  /** Behind the nearest earlier sibling that is still there. */
  function positionFor({ siblings, index: ownIndex }: JsonElement, place: SharedPlace): number {
    const items = listAt(main, place)?.toArray() ?? []
    for (let earlier = ownIndex - 1; earlier >= 0; earlier--) {
      const position = items.indexOf(index.get(siblings[earlier]!.id)?.node)
      if (position >= 0) return position + 1
    }
    return 0
  }
}

function placeFor({ parent, slot }: JsonElement, index: ElementIndex<SharedMap>): SharedPlace | null {
  if (!parent) return { parent, slot }
  const sharedParent = livingElement(parent.id, index)
  return sharedParent && { parent: sharedParent, slot }
}

function livingElement(id: string, index: ElementIndex<SharedMap>): SharedElement | null {
  const element = index.get(id)
  return element && isAlive(element.node) ? element : null
}
