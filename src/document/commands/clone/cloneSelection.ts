/*
 * Turns a selection into a fragment of copies in three passes that share one draft: whole sheets,
 * then topics, then zones with their items. The order matters, because each pass reads the id map
 * and the top-level indexes that earlier ones filled. Topics are copied as subtrees first, then
 * the boundaries and summaries that span them, and last the relationships, whose ends need new ids
 * by then. Links between copies are settled when the draft is finished.
 */
import { requireValue } from '../../../basics/existence'
import type { Point } from '../../../basics/geometry/point'
import {
  asBoundaryElement,
  asRelationshipElement,
  asZoneElement,
  inSameSheet,
  lookupElement,
  ownerSheetIdOf,
  resolveSelectors,
  sheetElementOf,
  topicElementOf,
} from '../../repository/access'
import type { Repository, Selector, ZoneElement } from '../../repository/elements'
import {
  incomingRelationshipIdsOf,
  outgoingRelationshipIdsOf,
  parentTopicIdOf,
  topicTypeOf,
} from '../../repository/indexes'
import { isAroundParent, summaryElementOfTopic } from '../../repository/order/ranges'
import type { TopicPatch } from '../../repository/patches'
import { TopicType } from '../../vocabulary/topicType'
import type { ClonedFragment, ZoneRelativePositions } from './clonedFragment'
import {
  cloneBoundary,
  cloneRelationship,
  cloneSheet,
  cloneSummary,
  cloneTopic,
  cloneZones,
  coveredChildrenOf,
  startOfCopies,
  type TopicCloning,
} from './cloneElements'
import { FragmentDraft } from './fragmentDraft'
import {
  ancestorIdsOf,
  childrenOverrideFor,
  comesWithParent,
  sortedTopicIds,
  summarisedTopicIdsOf,
} from './selectedTopics'

/** Copies the selected sheets, topics and zones with all that hangs on them. The repository stays as it is. */
export function cloneSelection(repo: Repository, selectors: readonly Selector[]): ClonedFragment {
  const ids = resolveSelectors(repo, selectors)
  const fragment = new FragmentDraft()
  for (const id of ids) {
    const sheet = sheetElementOf(repo, id)
    if (sheet) fragment.sheets.push(cloneSheet(repo, sheet, fragment))
  }
  cloneSelectedTopics(repo, ids, fragment)
  // Runs after the topics, since it leaves out zone items that already have a place in
  // `indexInTopics`.
  cloneSelectedZones(repo, ids, fragment)
  return fragment.finish()
}

/**
 * Called once for the selected topics and, when zones are selected, again for their items. The
 * second run appends to the same `topics`, so its indexes continue where the first run ended.
 */
function cloneSelectedTopics(repo: Repository, ids: readonly string[], fragment: FragmentDraft): void {
  const sortedIds = sortedTopicIds(repo, ids)
  const selected = new Set(sortedIds)
  const cloning: TopicCloning = { childrenOverride: childrenOverrideFor(repo, selected), withDetachedChildren: false }
  // This set is live: `register` adds to it while the loop below runs, so a topic that was copied
  // as part of an earlier subtree is skipped. It starts empty, so copies made with whole sheets
  // don't count here.
  const copied = fragment.noteNewCopies()
  const parentIds = new Set<string>()
  const takenApartSummaryTopicIds = new Set<string>()

  for (const id of sortedIds) {
    if (copied.has(id) || comesWithParent(repo, id, selected, cloning.childrenOverride)) continue
    // A summary comes apart when something inside it is copied and its own topic is not.
    const summaryTopicId = nearestSummaryTopicAbove(repo, id)
    if (summaryTopicId !== null && !selected.has(summaryTopicId)) takenApartSummaryTopicIds.add(summaryTopicId)

    const type = topicTypeOf(repo, id)
    const parentId = parentTopicIdOf(repo, id) ?? ''
    // A summary topic comes with its summary when any of the summarised topics is copied beside it.
    const isBesideCopies = !selected.has(parentId) && summarisedTopicIdsOf(repo, id).some(each => selected.has(each))
    // The summary topic is left to `cloneRangesOver`, which copies it together with its range;
    // copying it here as well would put a second copy at top level.
    if (type === TopicType.Summary && isBesideCopies) continue
    // Boundaries and summaries span attached children, so floating and summary topics give no
    // parent to look at.
    if (type === TopicType.Attached) parentIds.add(parentId)

    const copy = cloneTopic(repo, id, fragment, cloning)
    if (copy !== null) addTopLevelTopic(fragment, id, copy)
  }

  // Waits for the loop to end, because a range can be placed only when the topics it spans have
  // their index in `topics`.
  for (const parentId of parentIds) {
    cloneRangesOver(repo, parentId, fragment, cloning, { selected, takenApartSummaryTopicIds })
  }
  // The ids are spread into an array because copying a relationship registers its id too, which
  // would make the set grow during the walk. Copied boundaries and summary topics are among the
  // ids, as a relationship may end at them.
  cloneRelationshipsBetween(repo, [...copied], fragment)
}

/** A boundary around the topic itself becomes one around a run of one topic, until the topic finds its new place. */
function addTopLevelTopic(fragment: FragmentDraft, sourceId: string, copy: TopicPatch): void {
  // Taken before the push, so it is the index the topic is about to get. For the third topic it is
  // 2, and a boundary around it becomes one with the range 2 to 2.
  const index = fragment.topics.length
  const own = copy.boundaries?.filter(boundary => boundary.rangeType !== 'parent') ?? []
  for (const boundary of copy.boundaries ?? []) {
    if (boundary.rangeType !== 'parent') continue
    fragment.boundaries.push({ ...boundary, rangeType: 'children', rangeStart: index, rangeEnd: index })
  }
  if (own.length > 0) copy.boundaries = own
  else delete copy.boundaries
  fragment.topics.push(copy)
  fragment.indexInTopics.set(sourceId, index)
}

/** Copies the boundaries and summaries of a topic that is not copied itself, over those of its children that are. */
function cloneRangesOver(
  repo: Repository,
  parentId: string,
  fragment: FragmentDraft,
  cloning: TopicCloning,
  options: { readonly selected: ReadonlySet<string>; readonly takenApartSummaryTopicIds: ReadonlySet<string> },
): void {
  const { children = [], boundaries = [], summaries = [] } = topicElementOf(repo, parentId) ?? {}
  for (const id of boundaries) {
    const boundary = asBoundaryElement(lookupElement(repo, id))
    // A boundary around the parent has nothing to surround here, since the parent itself isn't
    // copied.
    if (boundary === null || isAroundParent(boundary)) continue
    // With children a, b, c and a boundary over b and c, copying just b and c gives them the
    // indexes 0 and 1. The start is then 0, and the range 1 to 2 becomes 0 to 1. If c were not
    // copied, the start would be null and the boundary would stay behind.
    const start = startOfCopies(coveredChildrenOf(boundary, children), fragment.indexInTopics)
    if (start !== null) fragment.boundaries.push(cloneBoundary(boundary, start, fragment))
  }
  for (const summaryTopicId of summaries) {
    const summary = summaryElementOfTopic(repo, summaryTopicId)
    if (summary === null || options.takenApartSummaryTopicIds.has(summaryTopicId)) continue
    const covered = coveredChildrenOf(summary, children)
    const copied = covered.filter(id => fragment.indexInTopics.has(id))
    // Part of the summarised topics is enough when the summary topic is selected too.
    if (copied.length < covered.length && !options.selected.has(summaryTopicId)) continue
    // For a summary over b and c of which c alone was copied, as the first topic, `start` is 0 and
    // the count 1, so the range becomes 0 to 0. When none of them was copied there is no start.
    const start = startOfCopies(copied, fragment.indexInTopics)
    if (start === null) continue
    const topic = cloneTopic(repo, summaryTopicId, fragment, cloning)
    fragment.summaries.push(cloneSummary(summary, topic, { start, count: copied.length }, fragment))
  }
}

function cloneRelationshipsBetween(repo: Repository, endIds: readonly string[], fragment: FragmentDraft): void {
  for (const endId of endIds) {
    for (const id of [...incomingRelationshipIdsOf(repo, endId), ...outgoingRelationshipIdsOf(repo, endId)]) {
      // A relationship between two copied ends turns up twice, as outgoing at one and incoming at
      // the other. The first copy registers its id, which stops the second.
      const relationship = fragment.idMap.has(id) ? null : asRelationshipElement(lookupElement(repo, id))
      const copy = relationship && cloneRelationship(relationship, fragment)
      if (copy) fragment.relationships.push(copy)
    }
  }
}

function nearestSummaryTopicAbove(repo: Repository, topicId: string): string | null {
  // A summary topic takes its summary with it, so it doesn't count as something inside a summary,
  // even if it lies below another one.
  if (topicTypeOf(repo, topicId) === TopicType.Summary) return null
  for (const id of ancestorIdsOf(repo, topicId)) if (topicTypeOf(repo, id) === TopicType.Summary) return id
  return null
}

function cloneSelectedZones(repo: Repository, ids: readonly string[], fragment: FragmentDraft): void {
  const positionIn = (zone: ZoneElement) =>
    sheetElementOf(repo, ownerSheetIdOf(repo, zone.id) ?? '')?.zones?.indexOf(zone.id) ?? -1
  const zones = ids
    .flatMap(id => asZoneElement(lookupElement(repo, id)) ?? [])
    .sort((a, b) => (inSameSheet(repo, a.id, b.id) ? positionIn(a) - positionIn(b) : 0))
  // Leaves `zoneRelativePositions` null, which tells the receiver that no zone was copied.
  if (zones.length === 0) return
  // A topic that is selected beside its zone has its copy already.
  const itemIds = zones.flatMap(zone => zone.items ?? []).filter(id => !fragment.indexInTopics.has(id))
  cloneSelectedTopics(repo, itemIds, fragment)
  // The items must have been copied before this, because `cloneZones` drops items without a new
  // id.
  fragment.zones.push(...cloneZones(zones, fragment))
  // The earlier calls ran before the zones had new ids, so relationships that end at a zone could
  // not be copied until now.
  cloneRelationshipsBetween(
    repo,
    zones.map(zone => zone.id),
    fragment,
  )
  fragment.zoneRelativePositions = zoneRelativePositionsOf(repo, zones, fragment)
}

function zoneRelativePositionsOf(
  repo: Repository,
  sources: readonly ZoneElement[],
  fragment: FragmentDraft,
): ZoneRelativePositions {
  const zones = new Map<string, Point | null>()
  const items = new Map<string, { zoneId: string; offset: Point }>()
  for (const zone of sources) {
    // Holds because `cloneZones` has registered every source zone by now.
    const zoneId = requireValue(fragment.idMap.get(zone.id))
    const zonePosition = zone.position ?? null
    zones.set(zoneId, zonePosition)
    // A zone without a position keeps its null entry, but there is nothing to measure its items
    // from.
    if (zonePosition === null) continue
    for (const itemId of zone.items ?? []) {
      const position = topicElementOf(repo, itemId)?.position
      const newItemId = fragment.idMap.get(itemId)
      if (position === undefined || newItemId === undefined) continue
      // A topic at (130, 90) in a zone at (100, 50) gets the offset (30, 40).
      items.set(newItemId, { zoneId, offset: { x: position.x - zonePosition.x, y: position.y - zonePosition.y } })
    }
  }
  return { zones, items }
}
