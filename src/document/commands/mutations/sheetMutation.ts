/*
 * Collects changes to one sheet, including new relationships and zones, and commits them in one
 * step. The patch starts with the sheet id and gains a group with each add call. `commit` applies
 * it to the repository and returns the view of the sheet from the resulting document.
 */
import type { InsertPosition } from '../../repository/elements'
import { commitSheetPatch } from '../../repository/patchTransactions'
import type { Document } from '../../views/document'
import { requireSheet } from '../../views/queries/viewsById'
import type { SheetView } from '../../views/sheetView'
import { RelationshipBuilder } from '../builders/relationshipBuilder'
import { patchesOf } from '../builders/topicBuilder'
import { ZoneBuilder } from '../builders/zoneBuilder'
import { SheetPatchEditor } from '../sheetPatchEditor'

export class SheetMutation extends SheetPatchEditor {
  constructor(
    private readonly document: Document,
    sheetId: string,
  ) {
    super({ id: sheetId })
  }

  addRelationships(builders: readonly RelationshipBuilder[], position?: InsertPosition | null): this {
    const relationships = patchesOf(builders, RelationshipBuilder)
    // Each call remains a group of its own because its position applies to its builders alone: two
    // calls leave two entries, in the order of the calls.
    this.patch.additionalRelationships = [
      ...(this.patch.additionalRelationships ?? []),
      { relationships, options: position },
    ]
    return this
  }

  addZones(builders: readonly ZoneBuilder[], position?: InsertPosition | null): this {
    const zones = patchesOf(builders, ZoneBuilder)
    this.patch.additionalZones = [...(this.patch.additionalZones ?? []), { zones, options: position }]
    return this
  }

  commit(): SheetView {
    const next = this.document.withRepository(commitSheetPatch(this.document.internalRepository, this.patch))
    return requireSheet(next, this.id)
  }
}
