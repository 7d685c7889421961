/*
 * Wraps a record that a query has found and turns it into the view for its kind. The type field of
 * the record decides: on a match the document, the selector and the record go on to a new view,
 * otherwise the answer is null. Summaries are the exception, as they are looked up in the
 * repository by the id of their topic.
 */
import type { ElementRecord } from '../../repository/elements'
import { summaryElementOfTopic } from '../../repository/order/ranges'
import { BoundaryView } from '../boundaryView'
import { ElementView } from '../elementView'
import { RelationshipEndView } from '../relationshipEndView'
import { RelationshipView } from '../relationshipView'
import { SheetView } from '../sheetView'
import { SummaryView } from '../summaryView'
import { TopicView } from '../topicView'
import { ZoneView } from '../zoneView'

/** An element of any kind; each conversion answers null when the element is of another one. */
export class ElementQueryResult extends ElementView<ElementRecord> {
  /**
   * Reads "summary" for a summary's own record found by queryInSheet; Document.query answers null
   * for such a record.
   */
  get type(): ElementRecord['type'] {
    return this.internalElement.type
  }

  asSheet(): SheetView | null {
    const element = this.internalElement
    return element.type === 'sheet' ? new SheetView(this.ownerDocument, this.selector, element) : null
  }

  /**
   * Each call makes a new view, so compare views by id and not by identity, even when the query
   * result came from the cache.
   */
  asTopic(): TopicView | null {
    const element = this.internalElement
    return element.type === 'topic' ? new TopicView(this.ownerDocument, this.selector, element) : null
  }

  asRelationship(): RelationshipView | null {
    const element = this.internalElement
    return element.type === 'relationship' ? new RelationshipView(this.ownerDocument, this.selector, element) : null
  }

  asRelationshipEnd(): RelationshipEndView | null {
    // Relationships run between these three kinds only; a sheet or another relationship gives
    // null.
    const element = this.internalElement
    return element.type === 'topic' || element.type === 'boundary' || element.type === 'zone'
      ? new RelationshipEndView(this.ownerDocument, this.selector, element)
      : null
  }

  asBoundary(): BoundaryView | null {
    const element = this.internalElement
    return element.type === 'boundary' ? new BoundaryView(this.ownerDocument, this.selector, element) : null
  }

  /** A summary is reached through its summary topic. */
  asSummary(): SummaryView | null {
    const summary = summaryElementOfTopic(this.ownerDocument.internalRepository, this.id)
    return summary ? new SummaryView(this.ownerDocument, this.selector, summary) : null
  }

  asZone(): ZoneView | null {
    const element = this.internalElement
    return element.type === 'zone' ? new ZoneView(this.ownerDocument, this.selector, element) : null
  }
}
