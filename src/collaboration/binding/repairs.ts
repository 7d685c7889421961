import * as Y from 'yjs'
import { listOf } from '../../basics/rawJson'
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
export interface Repair {
  readonly element: SharedMap
  readonly key: string
  readonly value: unknown
}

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

/** A damaged file may have an id twice. The later element gets a new one, and both stay. */
export function repairsOfDoubledIds(main: MainDocument): readonly Repair[] {
  const index = main.index()
  const doubles = main.elements().filter(element => index.get(element.id) !== element)
  if (doubles.length === 0) return []
  const repairs: Repair[] = doubles.map(({ node }) => ({ element: node, key: 'id', value: idFromIdentity(node) }))

  // What names a doubled id means the element in its own sheet.
  const doublesById = new Map<unknown, SharedElement[]>()
  for (const double of doubles) doublesById.set(double.id, [...(doublesById.get(double.id) ?? []), double])
  function meantBy(id: unknown, isNear: (element: SharedElement) => boolean): unknown {
    const first = typeof id === 'string' ? index.get(id) : undefined
    const double = doublesById.get(id)?.find(isNear)
    return double && first && !isNear(first) ? idFromIdentity(double.node) : id
  }
  for (const element of main.elements()) {
    const { node, slot } = element
    const isNear = (other: SharedElement) => sheetOf(other) === sheetOf(element)
    for (const key of referenceKeys.get(slot) ?? []) {
      const named = jsonOf(node.get(key))
      const ids = Array.isArray(named) ? listOf(named) : [named]
      const meant = ids.map(id => meantBy(id, isNear))
      if (meant.every((id, position) => id === ids[position])) continue
      repairs.push({ element: node, key, value: Array.isArray(named) ? meant : meant[0] })
    }
  }
  return repairs
}

const referenceKeys = new Map([
  ['content', ['arrangeableLayerOrder']],
  ['relationships', ['end1Id', 'end2Id']],
  ['zones', ['items']],
])

/**
 * Readers refuse a topic that two summaries name, and drop one that none names with all that it holds. So copies of
 * summaries and of their topics are paired anew; a summary that is one too many names nothing, and is dropped.
 */
export function repairsOfSummaryTopics(main: MainDocument): readonly Repair[] {
  const topicsByParent = new Map<SharedElement | null, SharedElement[]>()
  for (const element of main.elements()) {
    const { slot, parent } = element
    if (slot === 'summary') topicsByParent.set(parent, [...(topicsByParent.get(parent) ?? []), element])
  }
  return main.elements().flatMap(({ slot, parent, siblings, index }) => {
    if (slot !== 'summaries' || index > 0) return []
    const topics = topicsByParent.get(parent) ?? []
    const topicIdOf = ({ node }: SharedElement) => node.get('topicId')
    const free = new Set(topics)
    const taken = new Map<SharedElement, SharedElement>()
    function takeFirst(summary: SharedElement, isWanted: (topic: SharedElement) => boolean): void {
      const topic = [...free].find(isWanted)
      if (topic && free.delete(topic)) taken.set(summary, topic)
    }
    for (const summary of siblings) takeFirst(summary, ({ id }) => id === topicIdOf(summary))
    const rivals = siblings.filter(each => !taken.has(each) && topics.some(({ id }) => id === topicIdOf(each)))
    for (const rival of rivals) takeFirst(rival, () => true)
    return [...taken.keys(), ...rivals.filter(rival => !taken.has(rival))].flatMap(summary => {
      const topic = taken.get(summary)
      const value = topic && main.index().get(topic.id) === topic ? topic.id : idFromIdentity((topic ?? summary).node)
      return value === topicIdOf(summary) ? [] : { element: summary.node, key: 'topicId', value }
    })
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
    const range = readRange(node.get('range'))
    const last = (listAt(main.shared, { parent, slot: 'attached' })?.length ?? 0) - 1
    if (!range || last < 0 || Math.max(...range) <= last) return []
    return { element: node, key: 'range', value: rangeText(Math.min(range[0], last), Math.min(range[1], last)) }
  })
}

/** The places of the first child and the last; null for a boundary around its parent itself. */
export function readRange(text: unknown): readonly [first: number, last: number] | null {
  const [, first, last] = /^.(\d+),\s*(\d+).$/.exec(String(text)) ?? []
  return first && last ? [Number(first), Number(last)] : null
}

export const rangeText = (first: number, last: number): string => `(${first},${last})`
