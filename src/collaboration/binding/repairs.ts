import * as Y from 'yjs'
import { listOf } from '../../document/rawJson'
import { listAt, type SharedElement, sheetOf } from './elements'
import type { MainDocument } from './mainDocument'
import {
  type DocumentJson,
  type JsonMemory,
  jsonOf,
  readMainDocument,
  type SharedMap,
  setSharedMapKey,
} from './sharedJson'

// Edits that are sound each by itself may merge into a content that isn't. Every page that sees it works out the very
// same repair, so it doesn't matter how many of them write it.

/** A value that an element must get. */
export type Repair = { readonly element: SharedMap; readonly key: string; readonly value: unknown }

export function writeRepairs(repairs: readonly Repair[]): void {
  for (const { element, key, value } of repairs) setSharedMapKey(element, key, value)
}

/** What the repairs would make of a document that stays as it is. */
export function jsonWithRepairs(main: Y.Doc, repairs: readonly Repair[]): DocumentJson {
  const read: JsonMemory = new WeakMap()
  const json = readMainDocument(main, read)
  for (const { element, key, value } of repairs) Object.assign(jsonOf(element, read), { [key]: value })
  return json
}

/** Two people who move one topic make two copies of it. The later gets a new id, and both stay. */
export function repairsOfDoubledIds(main: MainDocument): readonly Repair[] {
  const index = main.index()
  const doubles = main.elements().filter(element => index.get(element.id) !== element)
  if (doubles.length === 0) return []
  const repairs: Repair[] = doubles.map(({ node }) => ({ element: node, key: 'id', value: idFromIdentity(node) }))

  // What names a doubled id means the element that stands nearest: for a summary beside it, else in its sheet.
  const doublesById = new Map<unknown, SharedElement[]>()
  for (const double of doubles) doublesById.set(double.id, [...(doublesById.get(double.id) ?? []), double])
  function meantBy(id: unknown, isNear: (element: SharedElement) => boolean): unknown {
    const first = typeof id === 'string' ? index.get(id) : undefined
    const double = doublesById.get(id)?.find(isNear)
    return double && first && !isNear(first) ? idFromIdentity(double.node) : id
  }
  for (const element of main.elements()) {
    const { node, slot, parent } = element
    const isNear = (other: SharedElement) =>
      slot === 'summaries' ? other.parent === parent && other.slot === 'summary' : sheetOf(other) === sheetOf(element)
    for (const key of referenceKeys.get(slot) ?? []) {
      const named = jsonOf(node.get(key))
      const ids = Array.isArray(named) ? listOf(named) : [named]
      const meant = ids.map(id => meantBy(id, isNear))
      if (meant.every((id, position) => id === ids[position])) continue
      repairs.push({ element: node, key, value: Array.isArray(named) ? meant : meant[0] })
    }
  }
  return [...repairs, ...repairsOfSharedSummaryTopics(doubles)]
}

const referenceKeys = new Map([
  ['content', ['arrangeableLayerOrder']],
  ['summaries', ['topicId']],
  ['relationships', ['end1Id', 'end2Id']],
  ['zones', ['items']],
])

/** A summary that is doubled in its own list takes the double of its topic: no two may name the same. */
function repairsOfSharedSummaryTopics(doubles: readonly SharedElement[]): readonly Repair[] {
  const freeTopics = doubles.filter(({ slot }) => slot === 'summary')
  return doubles.flatMap(({ id, node, parent, slot, siblings, index }) => {
    if (slot !== 'summaries' || siblings.findIndex(sibling => sibling.id === id) === index) return []
    const position = freeTopics.findIndex(topic => topic.parent === parent && topic.id === node.get('topicId'))
    const [topic] = position < 0 ? [] : freeTopics.splice(position, 1)
    return topic ? { element: node, key: 'topicId', value: idFromIdentity(topic.node) } : []
  })
}

/** Who made the shared map, and when by his clock: the same on every page, and no other map's. */
function idFromIdentity(element: SharedMap): string {
  const { type } = Y.createRelativePositionFromTypeIndex(element, 0)
  return `copy-${type?.client.toString(36)}-${type?.clock.toString(36)}`
}

/** Two people who each delete a child may leave a range past the last one, which readers drop with all that it holds. */
export function repairsOfRanges(main: MainDocument): readonly Repair[] {
  return main.elements().flatMap(({ node, parent, slot }) => {
    if (slot !== 'summaries' && slot !== 'boundaries') return []
    const [, start, end] = /^.(\d+),\s*(\d+).$/.exec(String(node.get('range')))?.map(Number) ?? []
    const last = (listAt(main.shared, { parent, slot: 'attached' })?.length ?? 0) - 1
    if (start === undefined || end === undefined || last < 0 || Math.max(start, end) <= last) return []
    return { element: node, key: 'range', value: `(${Math.min(start, last)},${Math.min(end, last)})` }
  })
}
