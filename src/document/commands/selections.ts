/*
 * Turns selectors into lists of elements of one kind and offers the commands that fit that kind. A
 * static `make` filters the selectors, the shared constructor resolves them to ids, and the
 * methods hand the document and those ids to mutations, movers, arrangers or removers. A selection
 * stays bound to the document it was made from: commands answer views or selections of a next
 * document, and further work has to continue from those.
 */
import { filterSelectors, ownerSheetIdOf, resolveSelectors } from '../repository/access'
import type { ElementRecord, Selector } from '../repository/elements'
import type { TopicMoveOptions } from '../repository/moves/topicMove'
import type { ArrangeOptions } from '../repository/order/layerOrder'
import { summaryElementOfTopic } from '../repository/order/ranges'
import type { Document } from '../views/document'
import { requireSheet } from '../views/queries/viewsById'
import type { SheetView } from '../views/sheetView'
import { TopicsArranger, ZonesArranger } from './arrangers'
import type { ClonedFragment } from './clone/clonedFragment'
import { flattenCloneSelection } from './clone/flattenClone'
import { TopicsMover } from './movers'
import {
  BoundariesMutation,
  RelationshipsMutation,
  SummariesMutation,
  TopicsMutation,
  ZonesMutation,
} from './mutations/selectionMutations'
import { removeBoundariesOf, removeRelationshipsOf, removeSummariesOf, removeZonesOf, TopicsRemover } from './removers'

/**
 * Several elements of one kind, in the order in which they were asked for. Each `make` keeps the selectors whose
 * element exists and is of the kind, and answers null when none is left.
 */
abstract class ElementSelection {
  /** The distinct elements, in first-seen order. */
  readonly ids: readonly string[]

  /**
   * Does no filtering of its own; it relies on `make` for selectors that fit the kind and are not
   * empty as a list.
   */
  protected constructor(
    readonly ownerDocument: Document,
    readonly selectors: readonly Selector[],
  ) {
    // Resolved once, here. Selectors for a, b and a again give the ids [a, b], while `selectors`
    // keeps what was passed in.
    this.ids = resolveSelectors(ownerDocument.internalRepository, selectors)
  }

  /**
   * The sheet of the first id. Null would need a selection without ids, which `make` does not hand
   * out.
   */
  get primaryOwnerSheet(): SheetView | null {
    return this.ownerSheets[0] ?? null
  }

  /**
   * Worked out anew at each access. Topics on the sheets s1, s2, s1 give [s1, s2], because the set
   * keeps first-seen order.
   */
  get ownerSheets(): readonly SheetView[] {
    const sheetIds = new Set(this.ids.map(id => ownerSheetIdOf(this.ownerDocument.internalRepository, id)))
    return Array.from(sheetIds, id => requireSheet(this.ownerDocument, id))
  }
}

export class TopicSelection extends ElementSelection {
  static make(document: Document, selectors: readonly Selector[]): TopicSelection | null {
    const kept = selectorsOfType(document, selectors, 'topic')
    return kept.length > 0 ? new TopicSelection(document, kept) : null
  }

  /**
   * Not nullable, unlike the mover, remover and arranger below, whose own `make` may refuse the
   * topics.
   */
  asMutable(): TopicsMutation {
    return new TopicsMutation(this.ownerDocument, this.ids)
  }

  asMovable(options: TopicMoveOptions): TopicsMover | null {
    return TopicsMover.make(this.ownerDocument, this.ids, options)
  }

  /**
   * Topics without a parent are left out: a root topic and its child give a remover for the child
   * alone, and a root topic by itself gives null.
   */
  asRemovable(): TopicsRemover | null {
    return TopicsRemover.make(this.ownerDocument, this.ids)
  }

  asArrangeable(options: ArrangeOptions): TopicsArranger | null {
    return TopicsArranger.make(this.ownerDocument, this.ids, options)
  }

  /** Copies of the topics and of everything below them, as one flat list. */
  flattenClone(): ClonedFragment {
    // Takes the selectors, where the other methods of this class pass the resolved ids.
    return flattenCloneSelection(this.ownerDocument.internalRepository, this.selectors)
  }
}

export class BoundarySelection extends ElementSelection {
  static make(document: Document, selectors: readonly Selector[]): BoundarySelection | null {
    const kept = selectorsOfType(document, selectors, 'boundary')
    return kept.length > 0 ? new BoundarySelection(document, kept) : null
  }

  asMutable(): BoundariesMutation {
    return new BoundariesMutation(this.ownerDocument, this.ids)
  }

  /** Answers the topics that had the boundaries. */
  remove(): TopicSelection | null {
    return removeBoundariesOf(this.ownerDocument, this.ids)
  }
}

export class RelationshipSelection extends ElementSelection {
  static make(document: Document, selectors: readonly Selector[]): RelationshipSelection | null {
    const kept = selectorsOfType(document, selectors, 'relationship')
    return kept.length > 0 ? new RelationshipSelection(document, kept) : null
  }

  asMutable(): RelationshipsMutation {
    return new RelationshipsMutation(this.ownerDocument, this.ids)
  }

  /** Answers the sheet of the first relationship. */
  remove(): SheetView | null {
    // `ids` has at least one entry when the selection comes from `make`, so the null for an empty
    // list does not arise.
    return removeRelationshipsOf(this.ownerDocument, this.ids)
  }
}

/** Selects summaries by their topics. */
export class SummarySelection extends ElementSelection {
  /**
   * Tests for a summary that belongs to the element instead of testing the element's type. The ids
   * of this selection are therefore topic ids, not those of the summary records.
   */
  static make(document: Document, selectors: readonly Selector[]): SummarySelection | null {
    const repository = document.internalRepository
    const kept = filterSelectors(
      repository,
      selectors,
      element => summaryElementOfTopic(repository, element.id) !== null,
    )
    return kept.length > 0 ? new SummarySelection(document, kept) : null
  }

  asMutable(): SummariesMutation {
    // Receives topic ids, so the mutation has to find each summary through its topic.
    return new SummariesMutation(this.ownerDocument, this.ids)
  }

  /** Answers the topics that had the summaries. */
  remove(): TopicSelection | null {
    // Fits because `removeSummariesOf` expects the ids of the summaries' topics too. The selection
    // that comes back holds the parents of those topics.
    return removeSummariesOf(this.ownerDocument, this.ids)
  }
}

export class ZoneSelection extends ElementSelection {
  static make(document: Document, selectors: readonly Selector[]): ZoneSelection | null {
    const kept = selectorsOfType(document, selectors, 'zone')
    return kept.length > 0 ? new ZoneSelection(document, kept) : null
  }

  asMutable(): ZonesMutation {
    return new ZonesMutation(this.ownerDocument, this.ids)
  }

  /**
   * Null when the arranger's `make` refuses the zones or the options.
   */
  asArrangeable(options: ArrangeOptions): ZonesArranger | null {
    return ZonesArranger.make(this.ownerDocument, this.ids, options)
  }

  /** Answers the sheet of the first zone. */
  remove(): SheetView | null {
    return removeZonesOf(this.ownerDocument, this.ids)
  }
}

/**
 * Keeps the order of the selectors: for a topic t, a zone z and a topic u, the type 'topic' leaves
 * t and u.
 */
function selectorsOfType(document: Document, selectors: readonly Selector[], type: ElementRecord['type']): Selector[] {
  return filterSelectors(document.internalRepository, selectors, element => element.type === type)
}
