import { requireValue } from '../../basics/existence'
import { BoundaryMover } from '../commands/movers'
import { BoundaryMutation } from '../commands/mutations/elementMutations'
import { removeBoundaryOf } from '../commands/removers'
import type { BoundaryElement, BoundaryRangeType } from '../repository/elements'
import { parentTopicIdOf } from '../repository/indexes'
import type { BoundaryMoveOptions } from '../repository/moves/boundaryMove'
import { requireTopic } from './queries/viewsById'
import { TitledView } from './titledView'
import type { TopicView } from './topicView'

/** An outline around a run of sibling topics, or around one floating topic with all that hangs on it. */
export class BoundaryView extends TitledView<BoundaryElement> {
  /** "children": around children of the parent topic; "parent": around the parent topic itself. */
  get rangeType(): BoundaryRangeType {
    return this.internalElement.rangeType ?? 'children'
  }

  /** Index of the first enclosed child. */
  get rangeStart(): number {
    return requireValue(this.internalElement.rangeStart)
  }

  /** Index of the last enclosed child. */
  get rangeEnd(): number {
    return requireValue(this.internalElement.rangeEnd)
  }

  get parentTopic(): TopicView {
    return requireTopic(this.ownerDocument, parentTopicIdOf(this.ownerDocument.internalRepository, this.id))
  }

  get shapeClass(): string | null {
    return this.internalElement.shapeClass ?? null
  }

  get lineWidth(): string | null {
    return this.internalElement.lineWidth ?? null
  }

  get linePattern(): string | null {
    return this.internalElement.linePattern ?? null
  }

  get lineColor(): string | null {
    return this.internalElement.lineColor ?? null
  }

  get fillPattern(): string | null {
    return this.internalElement.fillPattern ?? null
  }

  get fillColor(): string | null {
    return this.internalElement.fillColor ?? null
  }

  get fillOpacity(): string | null {
    return this.internalElement.fillOpacity ?? null
  }

  asMovable(options: BoundaryMoveOptions): BoundaryMover | null {
    return BoundaryMover.make(this.ownerDocument, this.id, options)
  }

  /** Answers the parent topic in the new document. */
  remove(): TopicView {
    return removeBoundaryOf(this.ownerDocument, this.id)
  }

  asMutable(): BoundaryMutation {
    return new BoundaryMutation(this.ownerDocument, this.id)
  }
}
