import { requireValue } from '../../basics/existence'
import { removeTaskDependenciesOn } from '../schedule/taskIndex'
import {
  asBoundaryElement,
  asRelationshipElement,
  asZoneElement,
  elementsOfSheet,
  lookupElement,
  ownerSheetIdOf,
  releaseRef,
  setElementField,
  sheetElementOf,
  topicElementOf,
  unregisterElement,
} from './access'
import type { RepositoryDraft } from './draft'
import type { SheetElement } from './elements'
import {
  incomingRelationshipIdsOf,
  outgoingRelationshipIdsOf,
  parentTopicIdOf,
  releaseZoneItems,
  removeRelationshipIds,
  setIndex,
  setSheetTaskIndexes,
  topicTypeOf,
  zoneIdOf,
} from './indexes'
import { renumberChildren } from './order/childNumbering'
import { without } from './order/insertPosition'
import {
  isAroundParent,
  type RangedList,
  rangedElementOf,
  rangeOf,
  setRange,
  summaryElementOfTopic,
  validRange,
} from './order/ranges'

/** Removes a topic with everything below it from its parent topic. */
export function removeTopicFromParent(draft: RepositoryDraft, topicId: string, parentId: string): void {
  const hadNumbering = requireValue(topicElementOf(draft, topicId)).numberingPattern !== undefined
  if (topicTypeOf(draft, topicId) === 'summary') removeSummary(draft, topicId)
  removeTopicTree(draft, topicId)
  const parent = requireValue(topicElementOf(draft, parentId))
  setElementField(draft, parent, 'children', without(parent.children, topicId))
  setElementField(draft, parent, 'detachedChildren', without(parent.detachedChildren, topicId))
  if (parent.callout === topicId) setElementField(draft, parent, 'callout', null)
  if (hadNumbering) renumberChildren(draft, parentId)
}

/** Removes a topic with everything below it, and repairs its parent's ranges. The parent's lists stay as they are. */
export function removeTopicTree(draft: RepositoryDraft, topicId: string): void {
  if (topicElementOf(draft, topicId) === null) return
  const parentId = parentTopicIdOf(draft, topicId)
  if (parentId !== null) {
    repairRangesAfterChildRemoval(draft, parentId, topicId, 'boundaries', false)
    repairRangesAfterChildRemoval(draft, parentId, topicId, 'summaries', false)
  }
  // Trees from files may be deeper than the call stack.
  const pending = [topicId]
  for (let id = pending.pop(); id !== undefined; id = pending.pop()) {
    const topic = topicElementOf(draft, id)
    if (topic === null) continue
    removeRelationshipsOf(draft, id)
    for (const boundaryId of topic.boundaries ?? []) removeBoundary(draft, boundaryId, false)
    for (const summaryTopicId of topic.summaries ?? []) {
      const summary = summaryElementOfTopic(draft, summaryTopicId)
      if (summary !== null) unregisterElement(draft, summary.id)
      pending.push(summaryTopicId)
    }
    for (const childId of topic.children ?? []) pending.push(childId)
    for (const childId of topic.detachedChildren ?? []) pending.push(childId)
    if (topic.callout !== undefined) pending.push(topic.callout)
    removeTaskDependenciesOn(draft, id)
    releaseRef(draft, topic.ref, id)
    unregisterElement(draft, id)
  }
}

/**
 * Makes the ranges of a parent's boundaries or summaries follow the removal of one child, which is still in its list.
 * What covered that child alone leaves the parent's list, and goes with its records unless `keepSingle` is set.
 */
export function repairRangesAfterChildRemoval(
  draft: RepositoryDraft,
  parentId: string,
  childId: string,
  list: RangedList,
  keepSingle: boolean,
): void {
  const parent = topicElementOf(draft, parentId)
  const ids = parent?.[list]
  if (parent === null || ids === undefined) return
  const position = parent.children?.indexOf(childId) ?? -1
  if (position === -1) return
  const kept = ids.filter(id => {
    const element = rangedElementOf(draft, list, id)
    if (element === null) return false
    if (isAroundParent(element)) return true
    const range = rangeOf(element)
    if (range === null || (range.start === position && range.end === position)) {
      if (range === null || !keepSingle) removeRangedElement(draft, list, id)
      return false
    }
    if (position < range.start) setRange(draft, element, { start: range.start - 1, end: range.end - 1 })
    else if (position <= range.end) setRange(draft, element, { start: range.start, end: range.end - 1 })
    return true
  })
  setElementField(draft, parent, list, kept)
}

/** All of them at once: a topic may have thousands. */
export function removeRelationships(draft: RepositoryDraft, relationshipIds: Iterable<string>): void {
  const removed = new Set(relationshipIds)
  const sheets = new Set<SheetElement>()
  const sourceIds = new Set<string>()
  const targetIds = new Set<string>()
  for (const id of removed) {
    const { ref, sourceId, targetId } = requireValue(asRelationshipElement(lookupElement(draft, id)))
    sheets.add(ownerSheetOf(draft, id))
    if (sourceId !== undefined) sourceIds.add(sourceId)
    if (targetId !== undefined) targetIds.add(targetId)
    releaseRef(draft, ref, id)
    unregisterElement(draft, id)
  }
  for (const sheet of sheets) {
    setElementField(
      draft,
      sheet,
      'relationships',
      sheet.relationships?.filter(id => !removed.has(id)),
    )
  }
  for (const id of sourceIds) removeRelationshipIds(draft, id, 'outgoingRelationshipIds', removed)
  for (const id of targetIds) removeRelationshipIds(draft, id, 'incomingRelationshipIds', removed)
}

/** `detach` takes it out of its parent's list too. */
export function removeBoundary(draft: RepositoryDraft, boundaryId: string, detach = true): void {
  const boundary = asBoundaryElement(lookupElement(draft, boundaryId))
  if (boundary === null) return
  if (detach) detachFromParent(draft, boundaryId, 'boundaries')
  releaseRef(draft, boundary.ref, boundaryId)
  removeRelationshipsOf(draft, boundaryId)
  unregisterElement(draft, boundaryId)
}

/** Removes the summary of a summary topic, and the topic with it; `detach` takes it out of its parent's list too. */
export function removeSummary(draft: RepositoryDraft, summaryTopicId: string, detach = true): void {
  const summary = summaryElementOfTopic(draft, summaryTopicId)
  if (summary === null) return
  if (detach) detachFromParent(draft, summaryTopicId, 'summaries')
  removeTopicTree(draft, summaryTopicId)
  unregisterElement(draft, summary.id)
}

/** The items stay where they are, outside any zone. */
export function removeZone(draft: RepositoryDraft, zoneId: string): void {
  const zone = requireValue(asZoneElement(lookupElement(draft, zoneId)))
  const sheet = ownerSheetOf(draft, zoneId)
  setElementField(draft, sheet, 'zones', without(sheet.zones, zoneId))
  releaseZoneItems(draft, zoneId, zone.items ?? [])
  releaseRef(draft, zone.ref, zoneId)
  removeRelationshipsOf(draft, zoneId)
  unregisterElement(draft, zoneId)
}

/** Removes a sheet with all its elements. */
export function removeSheetElements(draft: RepositoryDraft, sheetId: string): void {
  if (sheetElementOf(draft, sheetId) === null) return
  for (const element of [...elementsOfSheet(draft, sheetId)]) {
    if (element.type !== 'summary') releaseRef(draft, element.ref, element.id)
    unregisterElement(draft, element.id)
  }
  setSheetTaskIndexes(draft, sheetId, null)
  draft.sheets = without(draft.sheets, sheetId)
}

/** Removes the boundaries whose range doesn't fit the topic's children. */
export function dropInvalidBoundaries(draft: RepositoryDraft, topicId: string): void {
  dropInvalid(draft, topicId, 'boundaries')
}

/** Removes the summaries whose range doesn't fit the topic's children, or whose topic is missing. */
export function dropInvalidSummaries(draft: RepositoryDraft, topicId: string): void {
  dropInvalid(draft, topicId, 'summaries')
}

/** Takes topics and zones out of the zones that hold them. */
export function leaveZones(draft: RepositoryDraft, itemIds: ReadonlySet<string>): void {
  const zoneIds = new Set<string>()
  for (const id of itemIds) {
    const zoneId = zoneIdOf(draft, id)
    if (zoneId !== null) zoneIds.add(zoneId)
    setIndex(draft, id, 'zoneId', null)
  }
  for (const zoneId of zoneIds) {
    const zone = asZoneElement(lookupElement(draft, zoneId))
    if (zone !== null)
      setElementField(
        draft,
        zone,
        'items',
        zone.items?.filter(id => !itemIds.has(id)),
      )
  }
}

/**
 * Takes removed elements out of layer orders and zones. This waits until the end of the transaction: an element that
 * was removed and made anew under its old id keeps its place.
 */
export function pruneRemovedElements(draft: RepositoryDraft): void {
  for (const sheetId of draft.sheetsWithRemovals) {
    const sheet = sheetElementOf(draft, sheetId)
    if (sheet === null) continue
    const exists = (id: string) => ownerSheetIdOf(draft, id) === sheetId
    if (sheet.arrangeableLayerOrder?.every(exists) === false) {
      setElementField(draft, sheet, 'arrangeableLayerOrder', sheet.arrangeableLayerOrder.filter(exists))
    }
    for (const zoneId of sheet.zones ?? []) {
      const zone = asZoneElement(lookupElement(draft, zoneId))
      if (zone?.items === undefined) continue
      if (!zone.items.every(exists)) setElementField(draft, zone, 'items', zone.items.filter(exists))
      for (const itemId of zone.items) if (zoneIdOf(draft, itemId) === null) setIndex(draft, itemId, 'zoneId', zoneId)
    }
  }
}

function removeRelationshipsOf(draft: RepositoryDraft, endId: string): void {
  const ids = [...incomingRelationshipIdsOf(draft, endId), ...outgoingRelationshipIdsOf(draft, endId)]
  if (ids.length > 0) removeRelationships(draft, ids)
}

function removeRangedElement(draft: RepositoryDraft, list: RangedList, id: string): void {
  if (list === 'summaries') removeSummary(draft, id, false)
  else removeBoundary(draft, id, false)
}

function dropInvalid(draft: RepositoryDraft, topicId: string, list: RangedList): void {
  const topic = requireValue(topicElementOf(draft, topicId))
  const ids = topic[list]
  if (ids === undefined) return
  const childCount = topic.children?.length ?? 0
  const kept = ids.filter(id => {
    const element = rangedElementOf(draft, list, id)
    if (element !== null && (isAroundParent(element) || validRange(rangeOf(element), childCount))) return true
    removeRangedElement(draft, list, id)
    return false
  })
  if (kept.length < ids.length) setElementField(draft, topic, list, kept)
}

function detachFromParent(draft: RepositoryDraft, id: string, list: RangedList): void {
  const parent = requireValue(topicElementOf(draft, requireValue(parentTopicIdOf(draft, id))))
  setElementField(draft, parent, list, without(parent[list], id))
}

function ownerSheetOf(draft: RepositoryDraft, id: string): SheetElement {
  return requireValue(sheetElementOf(draft, requireValue(ownerSheetIdOf(draft, id))))
}
