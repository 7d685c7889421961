import { requireValue } from '../../basics/existence'
import { SummaryMover } from '../commands/movers'
import { SummaryMutation } from '../commands/mutations/elementMutations'
import { removeSummaryOf } from '../commands/removers'
import type { SummaryElement } from '../repository/elements'
import { parentTopicIdOf } from '../repository/indexes'
import type { SummaryMoveOptions } from '../repository/moves/summaryMove'
import { ElementView } from './elementView'
import { requireOwnerSheet, requireTopic } from './queries/viewsById'
import type { SheetView } from './sheetView'
import type { TopicView } from './topicView'

/** A brace over a run of sibling topics. It goes by the id of its summary topic, which carries the text. */
export class SummaryView extends ElementView<SummaryElement> {
  /** The id of the summary topic, not of the summary record. */
  override get id(): string {
    return requireValue(this.internalElement.topicId)
  }

  get classes(): readonly string[] {
    return this.internalElement.classes ?? []
  }

  get rangeStart(): number {
    return requireValue(this.internalElement.rangeStart)
  }

  get rangeEnd(): number {
    return requireValue(this.internalElement.rangeEnd)
  }

  get topic(): TopicView {
    return requireTopic(this.ownerDocument, this.id)
  }

  /** The topic whose children are summarised. */
  get parentTopic(): TopicView {
    return requireTopic(
      this.ownerDocument,
      parentTopicIdOf(this.ownerDocument.internalRepository, this.internalElement.id),
    )
  }

  get ownerSheet(): SheetView {
    return requireOwnerSheet(this.ownerDocument, this.internalElement.id)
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

  asTopic(): TopicView {
    return this.topic
  }

  asMutable(): SummaryMutation {
    return new SummaryMutation(this.ownerDocument, this.id)
  }

  asMovable(range: SummaryMoveOptions): SummaryMover | null {
    return SummaryMover.make(this.ownerDocument, this.id, range)
  }

  /** Removes the summary with its topic; answers the parent topic in the new document. */
  remove(): TopicView {
    return removeSummaryOf(this.ownerDocument, this.id)
  }
}
