/*
 * Builds the patch of a new sheet out of the patches of other builders, and turns lists or
 * fragments of such sheets into plain patches.
 */
import { newElementId } from '../../../basics/randomId'
import type { SheetPatch } from '../../repository/patches'
import { SheetPatchEditor } from '../sheetPatchEditor'
import { RelationshipBuilder } from './relationshipBuilder'
import { patchesOf, TopicBuilder } from './topicBuilder'
import { ZoneBuilder } from './zoneBuilder'

/** Sheets to add: a list, or whatever has one, such as a cloned fragment. */
export type NewSheets = readonly SheetBuilder[] | { readonly sheets?: readonly SheetBuilder[] }

/** A new sheet; it always has a root topic. */
export class SheetBuilder extends SheetPatchEditor {
  constructor(seed?: Partial<SheetPatch> | null) {
    super({ ...seed, id: seed?.id ?? newElementId(), rootTopic: seed?.rootTopic ?? new TopicBuilder().patch })
  }

  /**
   * Replaces the whole list; an empty one leaves the sheet without relationships.
   */
  relationships(relationships: readonly RelationshipBuilder[]): this {
    this.patch.relationships = patchesOf(relationships, RelationshipBuilder)
    return this
  }

  zones(zones: readonly ZoneBuilder[]): this {
    this.patch.zones = patchesOf(zones, ZoneBuilder)
    return this
  }
}

/**
 * A fragment without sheets gives an empty list.
 */
export function sheetPatchesOf(sheets: NewSheets): SheetPatch[] {
  return patchesOf(isList(sheets) ? sheets : sheets.sheets, SheetBuilder)
}

/**
 * `Array.isArray` alone wouldn't rule out a readonly list in the other branch, where
 * `sheets.sheets` is read.
 */
function isList(sheets: NewSheets): sheets is readonly SheetBuilder[] {
  return Array.isArray(sheets)
}
