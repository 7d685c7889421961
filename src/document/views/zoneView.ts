import type { Point } from '../../basics/geometry/point'
import type { Size } from '../../basics/geometry/size'
import { ZoneMutation } from '../commands/mutations/zoneMutation'
import { removeZoneOf } from '../commands/removers'
import type { ZoneElement } from '../repository/elements'
import { topicTypeOf } from '../repository/indexes'
import { TopicType } from '../vocabulary/topicType'
import type { SheetView } from './sheetView'
import { TitledView } from './titledView'

/** A titled area of the sheet that holds floating topics. */
export class ZoneView extends TitledView<ZoneElement> {
  get position(): Point | null {
    return this.internalElement.position ?? null
  }

  get size(): Size | null {
    return this.internalElement.size ?? null
  }

  /** Null unless a real yes or no is stored. */
  get folded(): boolean | null {
    const stored: unknown = this.internalElement.folded
    return typeof stored === 'boolean' ? stored : null
  }

  get lockRatio(): boolean | null {
    return this.internalElement.lockRatio ?? null
  }

  get autoFitContent(): boolean | null {
    return this.internalElement.autoFitContent ?? null
  }

  get associatedItems(): readonly string[] {
    return this.associatedTopics
  }

  /** Ids of the floating topics that the zone holds, in item order. */
  get associatedTopics(): readonly string[] {
    const repository = this.ownerDocument.internalRepository
    return (this.internalElement.items ?? []).filter(id => topicTypeOf(repository, id) === TopicType.Detached)
  }

  get borderLineWidth(): string | null {
    return this.internalElement.borderLineWidth ?? null
  }

  get borderLinePattern(): string | null {
    return this.internalElement.borderLinePattern ?? null
  }

  get borderLineColor(): string | null {
    return this.internalElement.borderLineColor ?? null
  }

  get fillPattern(): string | null {
    return this.internalElement.fillPattern ?? null
  }

  get fillColor(): string | null {
    return this.internalElement.fillColor ?? null
  }

  /** The topics of the zone stay on the sheet; answers the sheet in the new document. */
  remove(): SheetView {
    return removeZoneOf(this.ownerDocument, this.id)
  }

  asMutable(): ZoneMutation {
    return new ZoneMutation(this.ownerDocument, this.id)
  }
}
