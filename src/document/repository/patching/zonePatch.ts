/*
 * Creates or updates zones and decides which elements belong to them. Plain fields are copied by a
 * fixed list, while items take their own path: selectors fill slots, and filled slots are settled
 * into the zone's list, the zone index and the sheet's layer order. A selector given by ref may
 * fill its slot later, so settling can run several times for one patch.
 */
import { requireValue } from '../../../basics/existence'
import {
  asZoneElement,
  inSameSheet,
  lookupElement,
  ownerSheetIdOf,
  registerElement,
  setElementField,
  setElementFields,
  setElementRef,
  sheetElementOf,
  storedFieldsOf,
} from '../access'
import type { RepositoryDraft } from '../draft'
import type { Repository, Selector, ZoneElement } from '../elements'
import { updateZoneItems, zoneIdOf } from '../indexes'
import type { ZonePatch } from '../patches'
import { leaveZones } from '../removal'
import { applyEach, type SheetContext } from './patchContext'

/**
 * `items` is kept out of this list because changing it must also update the zone index and the
 * layer order, which `applyItems` takes care of.
 */
const STORED_FIELDS = storedFieldsOf<ZoneElement, 'items'>({
  title: true,
  attributedTitle: true,
  classes: true,
  fillColor: true,
  fillPattern: true,
  borderLineWidth: true,
  borderLinePattern: true,
  borderLineColor: true,
  textColor: true,
  textBackgroundColor: true,
  fontFamily: true,
  fontSize: true,
  fontWeight: true,
  fontStyle: true,
  textTransform: true,
  textDecoration: true,
  textAlign: true,
  position: true,
  size: true,
  folded: true,
  lockRatio: true,
  autoFitContent: true,
})

/** The caller puts the answered id into the sheet's list. */
export function applyZonePatch(draft: RepositoryDraft, patch: ZonePatch, context: SheetContext): string {
  const { id } = patch
  if (lookupElement(draft, id) === null) registerElement(draft, { id, type: 'zone' }, context.ownerSheetId)
  const zone = requireValue(asZoneElement(lookupElement(draft, id)))
  if (patch.ref !== undefined) setElementRef(draft, zone, patch.ref)
  setElementFields(draft, zone, patch, STORED_FIELDS)
  // Undefined items leave the zone's content alone, whereas null counts as an empty list and
  // clears it.
  if (patch.items !== undefined) applyItems(draft, id, patch.items ?? [], context)
  return id
}

/** Applies zones that may hold each other: all of them exist before the first gets its items. */
export function applyZonePatches(
  draft: RepositoryDraft,
  patches: readonly ZonePatch[],
  context: SheetContext,
): string[] {
  // Items are stripped from the first pass, so that a zone can name one that comes later in the
  // same list.
  const ids = applyEach(patches, ({ items: _, ...patch }) => applyZonePatch(draft, patch, context))
  for (const { id, items } of patches) if (items !== undefined) applyItems(draft, id, items ?? [], context)
  return ids
}

function applyItems(
  draft: RepositoryDraft,
  zoneId: string,
  selectors: readonly Selector[],
  { refResolver }: SheetContext,
): void {
  // One slot per selector keeps the patch's order, whatever the order in which refs resolve.
  const slots: (string | null)[] = selectors.map(() => null)
  const met = new Set<string>()
  const settle = (target: RepositoryDraft) => settleItems(target, zoneId, slots, met)
  selectors.forEach((selector, index) => {
    if (selector.id !== undefined) {
      if (inSameSheet(draft, zoneId, selector.id)) slots[index] = selector.id
    } else {
      refResolver.onResolved(selector.ref, (target, id) => {
        if (!inSameSheet(target, zoneId, id)) return
        slots[index] = id
        settle(target)
      })
    }
  })
  // With selectors present but no slot filled, nothing is settled, so the zone keeps its old
  // items. An empty selector list does settle, and empties the zone.
  if (selectors.length === 0 || slots.some(id => id !== null)) settle(draft)
}

/**
 * Makes the filled slots the zone's items. An item comes over from the zone that holds it, but only once: if another
 * zone claims it later in the transaction, it stays there.
 */
function settleItems(
  draft: RepositoryDraft,
  zoneId: string,
  slots: readonly (string | null)[],
  met: Set<string>,
): void {
  const items = new Set<string>()
  const leaving = new Set<string>()
  for (const id of slots) {
    if (id === null || holdsZone(draft, id, zoneId)) continue
    const holder = zoneIdOf(draft, id)
    if (holder !== null && holder !== zoneId) {
      // Say this zone took t, and another zone then claimed it. When a late ref settles this zone
      // again, t is in `met` but held elsewhere, so it is left out here.
      if (met.has(id)) continue
      leaving.add(id)
    }
    met.add(id)
    items.add(id)
  }
  leaveZones(draft, leaving)
  const zone = requireValue(asZoneElement(lookupElement(draft, zoneId)))
  const oldItems = zone.items ?? []
  setElementField(draft, zone, 'items', [...items])
  updateZoneItems(draft, zoneId, oldItems, [...items])

  const sheet = sheetElementOf(draft, requireValue(ownerSheetIdOf(draft, zoneId)))
  const order = sheet?.arrangeableLayerOrder
  if (!sheet || order === undefined) return
  // An item of a zone has no place of its own in the layer order; one that leaves gets a place at
  // the end. With order [r, a, b], old items [c] and new items [a], the order becomes [r, b, c].
  const left = oldItems.filter(id => !items.has(id) && !order.includes(id))
  setElementField(draft, sheet, 'arrangeableLayerOrder', [...order.filter(id => !items.has(id)), ...left])
}

/** Whether the element is the zone, or a zone around it: such a one cannot become its item. */
function holdsZone(repo: Repository, id: string, zoneId: string): boolean {
  // Walks outwards from the zone. Refusing every zone met on the way keeps zones from containing
  // themselves, which would make this loop endless.
  for (let around: string | null = zoneId; around !== null; around = zoneIdOf(repo, around)) {
    if (around === id) return true
  }
  return false
}
