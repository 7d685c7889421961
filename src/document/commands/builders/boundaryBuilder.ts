/*
 * Collects the values of a boundary in a patch, through setters that return the builder and so can
 * be chained.
 */
import { newElementId } from '../../../basics/randomId'
import type { BoundaryRangeType } from '../../repository/elements'
import type { BoundaryPatch } from '../../repository/patches'
import { PatchEditor } from '../patchEditor'

export class BoundaryBuilder extends PatchEditor<BoundaryPatch> {
  constructor(seed?: Partial<BoundaryPatch> | null) {
    // The id comes after the spread, so that an empty one in the seed can't replace the new id.
    super({ ...seed, id: seed?.id ?? newElementId() })
  }

  rangeStart(index: number): this {
    this.patch.rangeStart = index
    return this
  }

  rangeEnd(index: number): this {
    this.patch.rangeEnd = index
    return this
  }

  rangeType(type: BoundaryRangeType): this {
    this.patch.rangeType = type
    return this
  }
}
