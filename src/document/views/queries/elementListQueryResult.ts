/*
 * Keeps a list of selectors together with the document in which they are to be looked up. Nothing
 * is resolved on construction; each conversion hands both to the make function of one selection
 * class, so a selector that matches nothing goes unnoticed until then.
 */
import type { ClonedFragment } from '../../commands/clone/clonedFragment'
import { cloneSelection } from '../../commands/clone/cloneSelection'
import {
  BoundarySelection,
  RelationshipSelection,
  SummarySelection,
  TopicSelection,
  ZoneSelection,
} from '../../commands/selections'
import type { Selector } from '../../repository/elements'
import type { Document } from '../document'

/** Several elements, as they were asked for: each conversion keeps those of its kind and answers null without any. */
export class ElementListQueryResult {
  constructor(
    readonly ownerDocument: Document,
    readonly selectors: readonly Selector[],
  ) {}

  asTopics(): TopicSelection | null {
    return TopicSelection.make(this.ownerDocument, this.selectors)
  }

  asRelationships(): RelationshipSelection | null {
    return RelationshipSelection.make(this.ownerDocument, this.selectors)
  }

  asBoundaries(): BoundarySelection | null {
    return BoundarySelection.make(this.ownerDocument, this.selectors)
  }

  /** Summaries are selected by their topics. */
  asSummaries(): SummarySelection | null {
    return SummarySelection.make(this.ownerDocument, this.selectors)
  }

  asZones(): ZoneSelection | null {
    return ZoneSelection.make(this.ownerDocument, this.selectors)
  }

  /**
   * Passes on every selector whatever its kind, where the conversions narrow the list to one kind.
   */
  clone(): ClonedFragment {
    return cloneSelection(this.ownerDocument.internalRepository, this.selectors)
  }
}
