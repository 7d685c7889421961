/*
 * Applies a patch to a whole sheet: the element itself, then its body of root topic, zones and
 * relationships, and last its settings, markers, extensions and theme styles. Within the body,
 * lists that replace the present ones come before additions to the same list, so additions land in
 * the new list. Steps read the sheet from the draft again where earlier ones may have changed its
 * lists.
 */
import { requireValue } from '../../../basics/existence'
import { newElementId } from '../../../basics/randomId'
import { TopicType } from '../../vocabulary/topicType'
import {
  addResource,
  lookupElement,
  makeNameRecord,
  ownEntryOf,
  registerElement,
  setElementField,
  setElementFields,
  setElementRef,
  sheetElementOf,
  storedFieldsOf,
} from '../access'
import type { RepositoryDraft } from '../draft'
import type { CustomMarkerGroup, NameRecord, SheetElement, StyleFields } from '../elements'
import { insertAtIndex, insertAtPosition } from '../order/insertPosition'
import type { CustomMarkerInsertion, SheetPatch } from '../patches'
import { removeRelationships, removeTopicTree, removeZone } from '../removal'
import type { TransactionContext } from '../transaction'
import { mergeExtensions } from './mergeExtensions'
import type { SheetContext } from './patchContext'
import { addRelationships } from './relationshipPatch'
import { makeRoomForTopic } from './singleTopic'
import { applyTopicPatch } from './topicPatch'
import { applyZonePatches } from './zonePatch'

/**
 * The excepted fields need more than a copy: they are merged, checked against known values, or
 * built from the elements that the patch brings along.
 */
const STORED_FIELDS = storedFieldsOf<
  SheetElement,
  | 'revisionId'
  | 'rootTopicId'
  | 'relationships'
  | 'zones'
  | 'lineTapered'
  | 'customMarkerGroups'
  | 'legendMarkers'
  | 'extensions'
  | 'themeStyles'
>({
  title: true,
  classes: true,
  arrangeableLayerOrder: true,
  topicOverlapping: true,
  floatingTopicAutoColor: true,
  relationshipAutoColor: true,
  rootTopicZIndex: true,
  topicPositioning: true,
  topicNotesDisplay: true,
  topicTasksDisplay: true,
  topicTasksCreatorVisibility: true,
  nonWorkingDaysSkipping: true,
  floatingTopicFlexibility: true,
  compactLayoutLevel: true,
  labelSortOrder: true,
  cjkFontFamily: true,
  fillColor: true,
  multiLineColors: true,
  colorList: true,
  legendVisibility: true,
  legendPosition: true,
  skeletonThemeId: true,
  colorThemeId: true,
})

/** Applies a sheet with everything in it. The caller puts the answered id into the workbook's list. */
export function applySheetPatch(draft: RepositoryDraft, patch: SheetPatch, context: TransactionContext): string {
  const { id } = patch
  if (lookupElement(draft, id) === null) {
    // A new sheet needs a revision id, so one is made up when the patch has none; an empty string
    // counts as none. The sheet is registered as its own owner.
    registerElement(draft, { id, type: 'sheet', revisionId: patch.revisionId || newElementId() }, id)
  }
  const sheet = currentSheet(draft, id)
  // An existing sheet keeps its revision id unless the patch names one.
  if (patch.revisionId) setElementField(draft, sheet, 'revisionId', patch.revisionId)
  if (patch.ref !== undefined) setElementRef(draft, sheet, patch.ref)
  applyBody(draft, patch, { ...context, ownerSheetId: id })
  // After the body: a stored layer order of the patch holds over what its new zones and topics appended.
  setElementFields(draft, sheet, patch, STORED_FIELDS)
  if (patch.lineTapered !== undefined) {
    // Only the two known values are stored. Any other value, null included, is written as null.
    const isKnown = patch.lineTapered === 'tapered' || patch.lineTapered === 'none'
    setElementField(draft, sheet, 'lineTapered', isKnown ? patch.lineTapered : null)
  }
  applyMarkers(draft, sheet, patch)
  if (patch.extensions) {
    const present = currentSheet(draft, id).extensions
    setElementField(draft, sheet, 'extensions', mergeExtensions(present, patch.extensions))
  }
  if (patch.themeStyles) {
    const present = currentSheet(draft, id).themeStyles
    setElementField(draft, sheet, 'themeStyles', mergeNames(present, patch.themeStyles, withoutNulls))
  }
  return id
}

function applyBody(draft: RepositoryDraft, patch: SheetPatch, context: SheetContext): void {
  const { id } = patch
  if (patch.rootTopic) {
    // The old root goes first. makeRoomForTopic demands a parent for every topic it finds, which a
    // root cannot offer, so a new root under the old id would fail there.
    const oldRootId = currentSheet(draft, id).rootTopicId
    if (oldRootId !== undefined) removeTopicTree(draft, oldRootId)
    // The new root may carry the id of a topic that still hangs elsewhere in the draft.
    makeRoomForTopic(draft, patch.rootTopic.id)
    const rootTopicId = applyTopicPatch(draft, patch.rootTopic, TopicType.Root, context)
    setElementField(draft, currentSheet(draft, id), 'rootTopicId', rootTopicId)
  }
  if (patch.zones !== undefined) {
    // A patch with null removes the present zones as well and leaves an empty list.
    for (const zoneId of currentSheet(draft, id).zones ?? []) removeZone(draft, zoneId)
    setElementField(draft, currentSheet(draft, id), 'zones', applyZonePatches(draft, patch.zones ?? [], context))
  }
  for (const { zones, options } of patch.additionalZones ?? []) {
    // Read before the zones are applied, so that the new ones can be told from those already
    // listed.
    const present = currentSheet(draft, id).zones ?? []
    const ids = applyZonePatches(draft, zones, context)
    const sheet = currentSheet(draft, id)
    setElementField(draft, sheet, 'zones', insertAtPosition(draft, present, ids, options))
    const order = sheet.arrangeableLayerOrder
    if (order === undefined) continue
    // Only zones that were not listed before join the layer order, as the others have their place
    // there. With zones [z1], added ids [z1, z2] and the order [t1, z1], the order becomes [t1,
    // z1, z2]. A sheet without a stored order gets none.
    const newIds = ids.filter(zoneId => !present.includes(zoneId))
    setElementField(draft, sheet, 'arrangeableLayerOrder', insertAtIndex(order, newIds, order.length))
  }
  if (patch.relationships !== undefined) {
    // Null removes all relationships and adds none. The additional ones below are inserted after
    // this, at their own positions.
    removeRelationships(draft, currentSheet(draft, id).relationships ?? [])
    addRelationships(draft, patch.relationships, null, context)
  }
  for (const { relationships, options } of patch.additionalRelationships ?? []) {
    addRelationships(draft, relationships, options, context)
  }
}

function applyMarkers(draft: RepositoryDraft, sheet: SheetElement, patch: SheetPatch): void {
  if (patch.customMarkerGroups || patch.ensureCustomMarkers) {
    // A map keeps the place of a group that is replaced.
    const groups = new Map((currentSheet(draft, sheet.id).customMarkerGroups ?? []).map(group => [group.id, group]))
    for (const [groupId, group] of Object.entries(patch.customMarkerGroups ?? {})) {
      // The markers of a group are replaced as a whole, not merged one by one. Null in the patch
      // removes the group.
      if (group) groups.set(groupId, { id: groupId, markers: group.markers })
      else groups.delete(groupId)
      for (const { resource } of group?.markers ?? []) if (resource) addResource(draft, resource)
    }
    // Runs after the groups are replaced, so that a marker is looked for in the groups as they
    // will be stored.
    for (const insertion of patch.ensureCustomMarkers ?? []) ensureMarker(draft, groups, insertion)
    setElementField(draft, sheet, 'customMarkerGroups', [...groups.values()])
  }
  if (patch.legendMarkers) {
    const present = currentSheet(draft, sheet.id).legendMarkers
    setElementField(
      draft,
      sheet,
      'legendMarkers',
      mergeNames(present, patch.legendMarkers, marker => marker),
    )
  }
}

function ensureMarker(
  draft: RepositoryDraft,
  groups: Map<string, CustomMarkerGroup>,
  { groupId, marker }: CustomMarkerInsertion,
): void {
  // A group that is not there yet is created with this marker as its only one.
  const markers = groups.get(groupId)?.markers ?? []
  // A marker with the same id stays as it is: neither the fields nor the resource of the inserted
  // one are taken over.
  if (markers.some(({ id }) => id === marker.id)) return
  groups.set(groupId, { id: groupId, markers: [...markers, marker] })
  if (marker.resource) addResource(draft, marker.resource)
}

/** The present entries with those of the patch in their place, null removing one; null where none is left. */
function mergeNames<Entry, EntryPatch = Entry>(
  present: NameRecord<Entry> | undefined,
  patch: Readonly<Record<string, EntryPatch | null>>,
  entryOf: (patch: EntryPatch) => Entry,
): NameRecord<Entry> | null {
  // With the entries a and b present, a patch with null for a and a value for c leaves b and c. A
  // patch with null for both a and b leaves nothing, and the answer is null rather than an empty
  // record.
  const merged = makeNameRecord(present)
  for (const name of Object.keys(patch)) {
    const entry = ownEntryOf(patch, name)
    if (entry === null) delete merged[name]
    else merged[name] = entryOf(entry)
  }
  return Object.keys(merged).length > 0 ? merged : null
}

/**
 * A style replaces the present one of its name as a whole, so members left out here are gone from
 * the stored style. A style with nothing but nulls becomes an empty object and still counts as an
 * entry.
 */
function withoutNulls(style: { readonly [Key in keyof StyleFields]?: StyleFields[Key] | null }): StyleFields {
  return Object.fromEntries(Object.entries(style).filter(([, value]) => value !== null && value !== undefined))
}

/**
 * Reads the sheet as it stands in the draft at this moment. The sheet must be registered already.
 */
function currentSheet(draft: RepositoryDraft, id: string): SheetElement {
  return requireValue(sheetElementOf(draft, id))
}
