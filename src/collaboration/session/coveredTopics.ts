import type { Document } from '../../document/views/document'
import type { MainDocument } from '../binding/mainDocument'
import { type Repair, repairsOfRanges } from '../binding/repairs'
import type { SharedMap } from '../binding/sharedJson'

/**
 * A boundary or summary stores the places of the first and the last topic that it covers. Whoever writes them knows
 * nothing of the topics that others add and remove meanwhile: it would go to their neighbours.
 *
 * Answers what the places must become after a merge or an undo, so that the topics stay covered that were so in `shown`.
 * `isNews` answers whether a colleague has put a topic where it is since then.
 */
export function rangesAfterMerge(
  main: MainDocument,
  shown: Document,
  isNews: (topic: SharedMap) => boolean,
): readonly Repair[] {
  const pastTheEnd = new Set(repairsOfRanges(main).map(({ element }) => element))
  return main.elements().flatMap(({ id, node, parent, slot }) => {
    if (slot !== 'boundaries' && slot !== 'summaries') return []
    const former =
      slot === 'boundaries'
        ? shown.query({ id })?.asBoundary()
        : shown.query({ id: String(node.get('topicId')) })?.asSummary()
    if (!former || former.parentTopic.id !== parent?.id) return []
    const { rangeStart, rangeEnd } = former
    const isPastTheEnd = pastTheEnd.has(node)
    // Another range is that of a colleague who knew of all topics.
    if (!isPastTheEnd && node.get('range') !== `(${rangeStart},${rangeEnd})`) return []

    const isInRange = (index: number) => rangeStart <= index && index <= rangeEnd
    const topics = former.parentTopic.children.flatMap((child, index) => {
      const topic = main.index().get(child.id)
      if (topic?.parent?.node !== parent.node || topic.slot !== 'attached') return []
      return [{ wasCovered: isInRange(index), index: topic.index, hasStayed: !isNews(topic.node) }]
    })
    const covered = topics.filter(({ wasCovered }) => wasCovered)
    const stayed = covered.filter(({ hasStayed }) => hasStayed)
    const places = (stayed.length > 0 ? stayed : covered).map(({ index }) => index).sort((a, b) => a - b)
    const [start] = places
    const coversOthers = topics.some(topic => topic.hasStayed && !topic.wasCovered && isInRange(topic.index))
    if (start === undefined || (!isPastTheEnd && places.every(isInRange) && !coversOthers)) return []
    return [{ element: node, key: 'range', value: `(${start},${places.at(-1)})` }]
  })
}
