/*
 * Collects the two ends of a relationship in a patch, through setters that can be chained.
 */
import { newElementId } from '../../../basics/randomId'
import type { Selector } from '../../repository/elements'
import type { RelationshipPatch } from '../../repository/patches'
import { PatchEditor } from '../patchEditor'

export class RelationshipBuilder extends PatchEditor<RelationshipPatch> {
  constructor(seed?: Partial<RelationshipPatch> | null) {
    // A seed's id is kept; without one the relationship gets a new id.
    super({ ...seed, id: seed?.id ?? newElementId() })
  }

  source(selector: Selector): this {
    this.patch.source = selector
    return this
  }

  target(selector: Selector): this {
    this.patch.target = selector
    return this
  }
}
