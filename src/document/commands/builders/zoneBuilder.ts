/*
 * Builds the patch of a zone, under the seed's id or a new one; its items are selectors, and each
 * call replaces them all.
 */
import { newElementId } from '../../../basics/randomId'
import type { Selector } from '../../repository/elements'
import type { ZonePatch } from '../../repository/patches'
import { PatchEditor } from '../patchEditor'

export class ZoneBuilder extends PatchEditor<ZonePatch> {
  constructor(seed?: Partial<ZonePatch> | null) {
    super({ ...seed, id: seed?.id ?? newElementId() })
  }

  items(selectors: readonly Selector[]): this {
    this.patch.items = selectors
    return this
  }
}
