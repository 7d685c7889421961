import { isRawObject, listOf, type RawObject } from '../../basics/rawJson'
import {
  readUnbalancedRightCount,
  UNBALANCED_MAP_EXTENSION,
  unbalancedMapExtensionFor,
} from '../../document/unbalancedMap'
import type { ContentEdit, IndexedContent } from '../binding/contentEdit'
import type { ValuePath } from '../binding/ownValues'

/** An undone step, and the content in which it was taken back. */
export interface UndoneStep {
  readonly before: IndexedContent
  readonly after: IndexedContent
  readonly present: IndexedContent
}

const pathOfCount: ValuePath = ['extensions', { by: 'provider', key: UNBALANCED_MAP_EXTENSION }, 'content']

/**
 * A map stores how many of its main topics stand on the right, and a step knows nothing of those that colleagues have
 * added or removed since. Answers what the counts in the content that an undo has left must become, so that each topic
 * has the side that it had before the step, or else the one that a colleague has given it.
 */
export function countsThatKeepSides(
  content: IndexedContent,
  { before, after, present }: UndoneStep,
): ContentEdit['values'] {
  return [...content.values()].flatMap(({ id, node }) => {
    const count = present.get(id)?.node === node ? null : rightCountOf(node)
    if (count === null) return []
    const [former, left, shown] = [before, after, present].map(each => sidesOf(each.get(id)?.node))
    const topics = mainTopicsOf(node)
    const ofRightSide = topics.filter(topic => {
      const isUntouched = shown?.get(topic) === left?.get(topic)
      return isUntouched ? (former?.get(topic) ?? shown?.get(topic)) : shown?.get(topic)
    })
    if (ofRightSide.length === Math.min(count, topics.length)) return []
    const { content: sound } = unbalancedMapExtensionFor(ofRightSide.length)
    return [{ id, path: pathOfCount, before: extensionOf(node)?.content, after: sound }]
  })
}

/** For each main topic whether it stands on the right; empty for a map that divides them itself. */
function sidesOf(map: RawObject = {}): ReadonlyMap<string, boolean> {
  const count = rightCountOf(map)
  return new Map(count === null ? [] : mainTopicsOf(map).map((id, index) => [id, index < count]))
}

function mainTopicsOf({ children }: RawObject): readonly string[] {
  const topics = isRawObject(children) ? listOf(children.attached) : []
  return topics.flatMap(topic => (isRawObject(topic) && typeof topic.id === 'string' ? [topic.id] : []))
}

const rightCountOf = (map: RawObject): number | null =>
  readUnbalancedRightCount({ extensionBy: () => extensionOf(map) ?? null })

const extensionOf = ({ extensions }: RawObject): RawObject | undefined =>
  listOf(extensions)
    .filter(isRawObject)
    .find(({ provider }) => provider === UNBALANCED_MAP_EXTENSION)
