/*
 * Shows an element as the end of relationships without fixing which of three kinds it is. To get
 * the view of its real kind it asks the document again by id, which keeps the view classes as type
 * imports. Relationships are found through the repository's indexes and not in the record of the
 * end.
 */
import type { BoundaryElement, TopicElement, ZoneElement } from '../repository/elements'
import { incomingRelationshipIdsOf, outgoingRelationshipIdsOf } from '../repository/indexes'
import type { BoundaryView } from './boundaryView'
import { ElementView } from './elementView'
import { requireRelationships } from './queries/viewsById'
import type { RelationshipView } from './relationshipView'
import type { TopicView } from './topicView'
import type { ZoneView } from './zoneView'

/** A topic, boundary or zone, seen as something that relationships begin or end at. */
export class RelationshipEndView extends ElementView<TopicElement | BoundaryElement | ZoneElement> {
  get type(): 'topic' | 'boundary' | 'zone' {
    return this.internalElement.type
  }

  /**
   * The view carries the selector with which the document first found the element, which may
   * differ from the one held here.
   */
  asTopic(): TopicView | null {
    return this.ownerDocument.query({ id: this.id })?.asTopic() ?? null
  }

  asBoundary(): BoundaryView | null {
    return this.ownerDocument.query({ id: this.id })?.asBoundary() ?? null
  }

  asZone(): ZoneView | null {
    return this.ownerDocument.query({ id: this.id })?.asZone() ?? null
  }

  /**
   * Fails when an indexed id leads to no relationship.
   */
  get incomingRelationships(): readonly RelationshipView[] {
    return requireRelationships(
      this.ownerDocument,
      incomingRelationshipIdsOf(this.ownerDocument.internalRepository, this.id),
    )
  }

  get outgoingRelationships(): readonly RelationshipView[] {
    return requireRelationships(
      this.ownerDocument,
      outgoingRelationshipIdsOf(this.ownerDocument.internalRepository, this.id),
    )
  }
}
