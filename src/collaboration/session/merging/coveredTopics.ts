import type { Document } from '../../../document/views/document'
import type { TopicView } from '../../../document/views/topicView'
import type { ContentEdit, IndexedContent } from '../../binding/contentEdit'
import {
  childIdsOf,
  insertElement,
  isWithin,
  type JsonElement,
  listAt,
  removeElement,
  type SharedElement,
} from '../../binding/elements'
import type { MainDocument } from '../../binding/mainDocument'
import { type Repair, rangeText, readRange, repairsOfRanges } from '../../binding/repairs'
import { isSharedMap, jsonOf, type SharedMap } from '../../binding/sharedJson'
import type { UndoneStep } from './mapSides'

// A boundary or summary stores the places of the first and the last topic that it covers. Whoever writes them knows
// nothing of the topics that others add and remove meanwhile: it would go to their neighbours.

/** The ids of the topics that each boundary and summary covers. One around its parent itself is not among them. */
export function coveredTopicsOf(main: MainDocument): ReadonlyMap<string, readonly unknown[]> {
  const covered = new Map<string, readonly unknown[]>()
  for (const { id, node, parent, slot } of main.elements()) {
    const range = slot === 'boundaries' || slot === 'summaries' ? readRange(node.get('range')) : null
    if (!range) continue
    const topics = listAt(main.shared, { parent, slot: 'attached' })?.slice(Math.min(...range), Math.max(...range) + 1)
    covered.set(id, topics?.map(topic => (isSharedMap(topic) ? topic.get('id') : null)) ?? [])
  }
  return covered
}

/**
 * Takes boundaries and summaries along whose topics a colleague has moved away without knowing of them. One whose topics
 * are all missing stays: they may come back. Answers what it moved, as it stood before.
 */
export function followTopics(
  main: MainDocument,
  shown: Document,
  isNewRange: (element: SharedMap) => boolean,
): readonly SharedElement[] {
  const moved: SharedElement[] = []
  for (const element of main.elements()) {
    const { node, parent } = element
    const former = formerOf(element, shown)
    if (!former || isNewRange(node) || node.get('range') !== rangeText(former.rangeStart, former.rangeEnd)) continue
    const formerIds = former.parentTopic.internalElement.children?.slice(former.rangeStart, former.rangeEnd + 1) ?? []
    const topics = formerIds.flatMap(id => main.index().get(id) ?? [])
    const first = topics.find(({ slot }) => slot === 'attached')
    const summaryTopic = main.index().get(String(node.get('topicId')))
    if (!first || topics.some(topic => topic.parent?.node === parent?.node)) continue
    if (summaryTopic && isWithin(first, summaryTopic)) continue
    const places = topics.filter(topic => topic.siblings === first.siblings).map(({ index }) => index)
    const range = rangeText(Math.min(...places), Math.max(...places))
    for (const each of summaryTopic ? [element, summaryTopic] : [element]) {
      const json = jsonOf(each.node)
      const place = { parent: first.parent, slot: each.slot }
      removeElement(main.shared, each)
      moved.push(each)
      insertElement(main.shared, main.index(), place, each === element ? { ...json, range } : json)
    }
  }
  return moved
}

/** As it was shown, if it had the same parent. */
function formerOf({ id, node, parent, slot }: SharedElement, shown: Document) {
  if (slot !== 'boundaries' && slot !== 'summaries') return null
  const former =
    slot === 'boundaries'
      ? shown.query({ id })?.asBoundary()
      : shown.query({ id: String(node.get('topicId')) })?.asSummary()
  return former?.parentTopic.id === parent?.id ? former : null
}

/** Where a topic stood and stands among its siblings. */
interface Shift {
  readonly from: number
  readonly to: number
  /** No colleague has moved it: only what is around it has changed. */
  readonly hasStayed: boolean
}

/**
 * Answers what the places must become after a merge or an undo, so that the topics stay covered that were so in `shown`.
 * `isNews` answers whether a colleague has put a topic where it is since then.
 */
export function rangesAfterMerge(
  main: MainDocument,
  shown: Document,
  isNews: (topic: SharedMap) => boolean,
  isNewRange: (element: SharedMap) => boolean,
): readonly Repair[] {
  const pastTheEnd = new Set(repairsOfRanges(main).map(({ element }) => element))
  const shiftsByParent = new Map<SharedMap, readonly Shift[]>()

  /** Of all children that are still there; empty if each stands where it stood. */
  function shiftsIn(parent: SharedElement, former: TopicView): readonly Shift[] {
    const known = shiftsByParent.get(parent.node)
    if (known) return known
    const shifts = former.children.flatMap(({ id }, from) => {
      const topic = main.index().get(id)
      if (topic?.parent?.node !== parent.node || topic.slot !== 'attached') return []
      return [{ from, to: topic.index, hasStayed: !isNews(topic.node) }]
    })
    const found = shifts.some(({ from, to }) => from !== to) ? shifts : []
    shiftsByParent.set(parent.node, found)
    return found
  }

  return main.elements().flatMap(element => {
    const { node, parent } = element
    const former = formerOf(element, shown)
    if (!parent || !former) return []
    const { rangeStart, rangeEnd } = former
    const isPastTheEnd = pastTheEnd.has(node)
    // Another range is that of a colleague who knew of all topics; so is the same one if he has written it anew.
    const isMeant = isNewRange(node) || node.get('range') !== rangeText(rangeStart, rangeEnd)
    if (isMeant && !isPastTheEnd) return []

    const isInRange = (place: number) => rangeStart <= place && place <= rangeEnd
    const shifts = shiftsIn(parent, former.parentTopic)
    const covered = shifts.filter(({ from }) => isInRange(from))
    const stayed = covered.filter(({ hasStayed }) => hasStayed)
    const places = (stayed.length > 0 ? stayed : covered).map(({ to }) => to).sort((a, b) => a - b)
    const [start] = places
    const coversOthers = shifts.some(({ from, to, hasStayed }) => hasStayed && !isInRange(from) && isInRange(to))
    if (start === undefined || (!isPastTheEnd && places.every(isInRange) && !coversOthers)) return []
    return [{ element: node, key: 'range', value: rangeText(start, places.at(-1)!) }]
  })
}

/**
 * What the ranges that an undo has changed or brought back must become in the content that it has left, so that each
 * covers what it did before the step. One that a colleague has made cover other topics since is left alone: new places
 * alone don't tell that.
 */
export function rangesAfterUndo(
  content: IndexedContent,
  { values, placements }: ContentEdit,
  { before, after, present }: UndoneStep,
): ContentEdit['values'] {
  const changed = [...values.filter(({ path: [key] }) => key === 'range'), ...placements.map(({ element }) => element)]
  return changed.flatMap(({ id }) => {
    const element = content.get(id)
    if (!element) return []
    const [wanted, left, shown] = [coverageIn(before, id), coverageIn(after, id), coverageIn(present, id)]
    if (left.topics.some(shown.leavesOut) || shown.topics.some(left.leavesOut)) return []
    const places = wanted.topics.flatMap(topic => placeBeside(element, content.get(topic)) ?? []).sort((a, b) => a - b)
    const [first = 0] = places
    const last = places.at(-1) ?? first
    const coversOthers = childIdsOf(element.parent?.node, first, last).some(wanted.leavesOut)
    if (places.length === 0 || coversOthers) return []
    const range = rangeText(first, last)
    return range === element.node.range ? [] : [{ id, path: ['range'], before: element.node.range, after: range }]
  })
}

interface Coverage {
  readonly topics: readonly string[]
  /** Whether the topic stands beside those that are covered. Where there is no range, all do. */
  leavesOut(topic: string): boolean
}

function coverageIn(content: IndexedContent, id: string): Coverage {
  const element = content.get(id)
  const range = readRange(element?.node.range)
  if (!element || !range) return { topics: [], leavesOut: () => true }
  const [first, last] = [Math.min(...range), Math.max(...range)]
  return {
    topics: childIdsOf(element.parent?.node, first, last),
    leavesOut(topic) {
      const place = placeBeside(element, content.get(topic))
      return place !== null && (place < first || place > last)
    },
  }
}

/** The place of a topic in the list that the boundary or summary belongs to. */
const placeBeside = ({ parent }: JsonElement, topic: JsonElement | undefined): number | null =>
  topic?.slot === 'attached' && topic.parent?.id === parent?.id ? topic.index : null
