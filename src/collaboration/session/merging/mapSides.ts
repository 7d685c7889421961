import { isRawObject, listOf, type RawObject } from '../../../basics/rawJson'
import type { Document } from '../../../document/views/document'
import {
  countKeepingSides,
  readUnbalancedRightCount,
  UNBALANCED_MAP_EXTENSION,
  unbalancedMapExtensionFor,
} from '../../../document/views/unbalancedMap'
import type { ContentEdit, IndexedContent } from '../../binding/contentEdit'
import { childIdsOf } from '../../binding/elements'
import type { MainDocument } from '../../binding/mainDocument'
import type { ValueChange, ValuePath } from '../../binding/ownValues'
import type { SharedMap } from '../../binding/sharedJson'

// A map stores how many of its main topics stand on the right. Whoever writes the number knows nothing of the topics
// that others add and remove meanwhile: it would send theirs to the other side.

type CountChanges = ContentEdit['values']

/** Also of a count that a map gets for the first time. */
export function isChangeOfCount({ path: [list, item] }: ValueChange): boolean {
  return list === 'extensions' && typeof item === 'object' && item.key === UNBALANCED_MAP_EXTENSION
}

/** An undone step, and the content in which it was taken back. */
export interface UndoneStep {
  readonly before: IndexedContent
  readonly after: IndexedContent
  readonly present: IndexedContent
}

/**
 * What the counts in the content that an undo has left must become, so that each topic has the side that it had before
 * the step, or else the one that a colleague has given it.
 */
export function countsAfterUndo(content: IndexedContent, { before, after, present }: UndoneStep): CountChanges {
  return [...content.values()].flatMap(({ id, node }) => {
    if (present.get(id)?.node === node) return []
    const [former, left, shown] = [before, after, present].map(each => sidesOf(each.get(id)?.node))
    return countChange(id, node, topic => {
      const isUntouched = shown?.get(topic) === left?.get(topic)
      return isUntouched ? (former?.get(topic) ?? shown?.get(topic)) : shown?.get(topic)
    })
  })
}

/**
 * What the counts must become when colleagues have changed the topics of a map at the same moment as the person.
 * `isNews` answers whether a colleague has put a topic where it is since `shown`: it may have left its side.
 */
export function countsAfterMerge(
  main: MainDocument,
  shown: Document,
  isNews: (topic: SharedMap) => boolean,
): CountChanges {
  return main.elements().flatMap(({ id, node }) => {
    const map = node.has('extensions') ? main.jsonOf(node) : {}
    const count = rightCountOf(map)
    const former = count === null ? null : shown.query({ id })?.asTopic()
    // Another count is that of a colleague who knew of all topics.
    if (!former || readUnbalancedRightCount(former) !== count) return []
    const sides = new Map(former.children.map((topic, index) => [topic.id, index < (count ?? 0)]))
    return countChange(id, map, topic => {
      const shared = main.index().get(topic)
      return shared && isNews(shared.node) ? undefined : sides.get(topic)
    })
  })
}

function countChange(id: string, map: RawObject, isOnTheRight: (id: string) => boolean | undefined): CountChanges {
  const count = rightCountOf(map)
  const topics = childIdsOf(map)
  if (count === null) return []
  const sound = countKeepingSides(topics, isOnTheRight, count)
  if (sound === Math.min(count, topics.length)) return []
  const { content } = unbalancedMapExtensionFor(sound)
  return [{ id, path: pathOfCount, before: extensionOf(map)?.content, after: content }]
}

const pathOfCount: ValuePath = ['extensions', { by: 'provider', key: UNBALANCED_MAP_EXTENSION }, 'content']

/** For each main topic whether it stands on the right; empty for a map that divides them itself. */
function sidesOf(map: RawObject = {}): ReadonlyMap<string, boolean> {
  const count = rightCountOf(map)
  return new Map(count === null ? [] : childIdsOf(map).map((id, index) => [id, index < count]))
}

const rightCountOf = (map: RawObject): number | null =>
  readUnbalancedRightCount({ extensionBy: () => extensionOf(map) ?? null })

const extensionOf = ({ extensions }: RawObject): RawObject | undefined =>
  listOf(extensions)
    .filter(isRawObject)
    .find(({ provider }) => provider === UNBALANCED_MAP_EXTENSION)
