import type * as Y from 'yjs'
import type { RawObject } from '../../basics/rawJson'
import {
  CHILDREN_GROUPS,
  type ElementIndex,
  indexOf,
  NON_OWN_KEYS,
  type SharedElement,
  sharedElementsOf,
} from './elements'
import { type DocumentJson, type JsonMemory, jsonOf, readMainDocument, type SharedMap } from './sharedJson'

/** A shared main document with what has been read of it. It answers for the state after the last transaction. */
export interface MainDocument {
  readonly shared: Y.Doc
  /** Only what has changed since the last call is read again. */
  json(): DocumentJson
  jsonOf(element: SharedMap): RawObject
  elements(): readonly SharedElement[]
  /** Whoever adds elements in a transaction may enter them here: it is made anew afterwards. */
  index(): ElementIndex<SharedMap>
}

export function makeMainDocument(shared: Y.Doc): MainDocument {
  const known: JsonMemory = new WeakMap()
  let found: { readonly elements: readonly SharedElement[]; readonly index: ElementIndex<SharedMap> } | null = null

  shared.on('afterTransaction', ({ changed, changedParentTypes }) => {
    for (const holder of changedParentTypes.keys()) known.delete(holder)
    if ([...changed.values()].some(keys => [...keys].some(mayPlaceElements))) found = null
  })

  function find() {
    if (found) return found
    const elements = sharedElementsOf(shared)
    found = { elements, index: indexOf(elements) }
    return found
  }

  return {
    shared,
    json: () => readMainDocument(shared, known),
    jsonOf: element => jsonOf(element, known),
    elements: () => find().elements,
    index: () => find().index,
  }
}

/** A change of a list has no key. */
function mayPlaceElements(key: string | null): boolean {
  return key === null || key === 'id' || NON_OWN_KEYS.has(key) || CHILDREN_GROUPS.some(group => group === key)
}
