import { newElementId } from '../../../basics/randomId'
import {
  asBoundaryElement,
  asRelationshipElement,
  asZoneElement,
  lookupElement,
  makeNameRecord,
  topicElementOf,
} from '../../repository/access'
import type {
  BoundaryElement,
  RelationshipElement,
  Repository,
  SheetElement,
  SummaryElement,
  TopicElement,
  ZoneElement,
} from '../../repository/elements'
import {
  isAroundParent,
  type RangedElement,
  rangeOf,
  summaryElementOfTopic,
  validRange,
} from '../../repository/order/ranges'
import type {
  BoundaryPatch,
  RelationshipPatch,
  SheetPatch,
  SummaryPatch,
  TopicPatch,
  ZonePatch,
} from '../../repository/patches'
import type { FragmentDraft } from './fragmentDraft'

/** For topics of which only some children are copied: which ones. */
export type ChildrenOverride = ReadonlyMap<string, readonly string[]>

/** How topics are copied: what of their children, and whether with the floating ones. */
export interface TopicCloning {
  readonly childrenOverride: ChildrenOverride
  readonly withDetachedChildren: boolean
}

const wholeSheet: TopicCloning = { childrenOverride: new Map(), withDetachedChildren: true }

// Every clone keeps the stored fields of its element, gets a fresh id and notes old id -> new id in the fragment.

/** Copies a topic with all that hangs on it. */
export function cloneTopic(
  repo: Repository,
  topicId: string,
  fragment: FragmentDraft,
  cloning: TopicCloning,
): TopicPatch | null {
  // Every begun copy joins the list and is completed in its turn: recursion would limit the depth of the tree.
  const begunCopies: BegunCopy[] = []
  const begin = (id: string | undefined): TopicPatch | null => {
    const source = id === undefined ? null : topicElementOf(repo, id)
    if (source === null) return null
    const { type: _, children, detachedChildren, boundaries, summaries, callout, ...fields } = source
    const copy: TopicPatch = { ...fields, id: newElementId() }
    fragment.register(source.id, copy.id)
    fragment.collectReferences(source, copy)
    begunCopies.push({ source, copy })
    return copy
  }
  const topicCopy = begin(topicId)
  for (const begun of begunCopies) completeCopy(repo, begun, fragment, cloning.childrenOverride, begin)

  const { detachedChildren } = begunCopies[0]?.source ?? {}
  if (topicCopy !== null && cloning.withDetachedChildren && detachedChildren?.length) {
    const below: TopicCloning = { ...cloning, withDetachedChildren: false }
    topicCopy.detachedChildren = detachedChildren.flatMap(id => cloneTopic(repo, id, fragment, below) ?? [])
  }
  return topicCopy
}

interface BegunCopy {
  readonly source: TopicElement
  readonly copy: TopicPatch
}

/** Gives a copy what hangs on its source, floating children apart. */
function completeCopy(
  repo: Repository,
  { source, copy }: BegunCopy,
  fragment: FragmentDraft,
  childrenOverride: ChildrenOverride,
  begin: (topicId: string | undefined) => TopicPatch | null,
): void {
  const { children: ownChildren = [], boundaries = [], summaries = [] } = source
  const childIds = childrenOverride.get(source.id) ?? ownChildren
  if (childIds.length > 0) copy.children = childIds.flatMap(id => begin(id) ?? [])
  const callout = begin(source.callout)
  if (callout !== null) copy.callout = callout
  if (boundaries.length === 0 && summaries.length === 0) return

  const indexOfChild = new Map(childIds.map((id, index) => [id, index]))
  const boundaryCopies = boundaries.flatMap(id => {
    const boundary = asBoundaryElement(lookupElement(repo, id))
    if (boundary === null) return []
    const start = isAroundParent(boundary) ? 0 : startOfCopies(coveredChildrenOf(boundary, ownChildren), indexOfChild)
    return start === null ? [] : [cloneBoundary(boundary, start, fragment)]
  })
  if (boundaryCopies.length > 0) copy.boundaries = boundaryCopies
  const summaryCopies = summaries.flatMap(id => {
    const summary = summaryElementOfTopic(repo, id)
    if (summary === null) return []
    const covered = coveredChildrenOf(summary, ownChildren)
    const start = startOfCopies(covered, indexOfChild)
    return start === null ? [] : [cloneSummary(summary, begin(id), { start, count: covered.length }, fragment)]
  })
  if (summaryCopies.length > 0) copy.summaries = summaryCopies
}

/** The children that a boundary or summary spans; none for a range that doesn't fit them. */
export function coveredChildrenOf(element: RangedElement, children: readonly string[]): readonly string[] {
  const range = rangeOf(element)
  return validRange(range, children.length) ? children.slice(range.start, range.end + 1) : []
}

/** Where a run of topics begins in a list of copies; null unless all of them are there. */
export function startOfCopies(covered: readonly string[], indexById: ReadonlyMap<string, number>): number | null {
  const start = indexById.get(covered[0] ?? '')
  return start !== undefined && covered.every(id => indexById.has(id)) ? start : null
}

/** The copy spans as many topics as the original, from `start` on. */
export function cloneBoundary(source: BoundaryElement, start: number, fragment: FragmentDraft): BoundaryPatch {
  const { type: _, rangeStart = 0, rangeEnd = 0, ...fields } = source
  const id = newElementId()
  fragment.register(source.id, id)
  return { ...fields, id, rangeStart: start, rangeEnd: start + rangeEnd - rangeStart }
}

export function cloneSummary(
  source: SummaryElement,
  topic: TopicPatch | null,
  range: { readonly start: number; readonly count: number },
  fragment: FragmentDraft,
): SummaryPatch {
  const { type: _, topicId: __, ...fields } = source
  const id = newElementId()
  fragment.register(source.id, id)
  return { ...fields, id, topic, rangeStart: range.start, rangeEnd: range.start + range.count - 1 }
}

/** Null unless both ends have been copied. */
export function cloneRelationship(source: RelationshipElement, fragment: FragmentDraft): RelationshipPatch | null {
  const { type: _, sourceId = '', targetId = '', ...fields } = source
  const newSourceId = fragment.idMap.get(sourceId)
  const newTargetId = fragment.idMap.get(targetId)
  if (newSourceId === undefined || newTargetId === undefined) return null
  const id = newElementId()
  fragment.register(source.id, id)
  return { ...fields, id, source: { id: newSourceId }, target: { id: newTargetId } }
}

/** Copies zones with those of their items that have been copied. */
export function cloneZones(sources: readonly ZoneElement[], fragment: FragmentDraft): ZonePatch[] {
  const copies = sources.map((source): ZonePatch => {
    const { type: _, items: __, ...fields } = source
    const id = newElementId()
    fragment.register(source.id, id)
    return { ...fields, id }
  })
  // Only now: a zone may hold another one of the list.
  copies.forEach((copy, index) => {
    copy.items = newIdsOf(sources[index]?.items, fragment).map(id => ({ id }))
  })
  return copies
}

export function cloneSheet(repo: Repository, source: SheetElement, fragment: FragmentDraft): SheetPatch {
  const { type: _, revisionId: __, rootTopicId, relationships = [], zones = [], ...rest } = source
  const { customMarkerGroups = [], arrangeableLayerOrder, ...fields } = rest

  const rootTopic = rootTopicId === undefined ? null : cloneTopic(repo, rootTopicId, fragment, wholeSheet)
  const copy: SheetPatch = { ...fields, id: newElementId(), rootTopic: rootTopic ?? { id: newElementId() } }
  const zoneElements = zones.flatMap(id => asZoneElement(lookupElement(repo, id)) ?? [])
  if (zoneElements.length > 0) copy.zones = cloneZones(zoneElements, fragment)
  const relationshipCopies = relationships.flatMap(id => {
    const relationship = asRelationshipElement(lookupElement(repo, id))
    return (relationship && cloneRelationship(relationship, fragment)) ?? []
  })
  if (relationshipCopies.length > 0) copy.relationships = relationshipCopies
  if (arrangeableLayerOrder) copy.arrangeableLayerOrder = newIdsOf(arrangeableLayerOrder, fragment)
  if (customMarkerGroups.length > 0) {
    copy.customMarkerGroups = makeNameRecord()
    for (const group of customMarkerGroups) {
      copy.customMarkerGroups[group.id] = group
      for (const marker of group.markers) fragment.collectResource(marker.resource)
    }
  }
  fragment.collectExtensionResources(source.extensions)
  fragment.register(source.id, copy.id)
  return copy
}

function newIdsOf(ids: readonly string[] | undefined, fragment: FragmentDraft): string[] {
  return (ids ?? []).flatMap(id => fragment.idMap.get(id) ?? [])
}
