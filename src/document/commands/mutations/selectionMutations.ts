/*
 * Edits many elements of one kind and commits them together. A map holds one patch for each
 * element id; the setters write into those patches, and `commit` hands the whole map to the
 * repository functions in a single call, then queries the resulting document for a selection. The
 * list of given ids is kept beside the map, because the final query follows that list. For
 * summaries the two differ: the list holds topic ids, the map summary ids.
 */
import { requireValue } from '../../../basics/existence'
import { deepCopyJson } from '../../repository/access'
import { summaryElementOfTopic } from '../../repository/order/ranges'
import type { BoundaryPatch, RelationshipPatch, SummaryPatch, TopicPatch, ZonePatch } from '../../repository/patches'
import {
  commitBoundaryPatches,
  commitRelationshipPatches,
  commitSummaryPatches,
  commitTopicPatches,
  commitZonePatches,
} from '../../repository/patchTransactions'
import type { Document } from '../../views/document'
import type { ElementListQueryResult } from '../../views/queries/elementListQueryResult'
import { type AttributesOf, type ExtensionInput, mergeAttributes, setExtension } from '../patchEditor'
import type {
  BoundarySelection,
  RelationshipSelection,
  SummarySelection,
  TopicSelection,
  ZoneSelection,
} from '../selections'

/** Collects one patch for each of several elements. */
abstract class SelectionMutation<Patch extends { id: string }> {
  /**
   * Read-only as a map, so the set of elements is fixed after construction. The patches in it are
   * still changed in place by the setters.
   */
  protected readonly patchById: ReadonlyMap<string, Patch>

  constructor(
    protected readonly document: Document,
    patches: readonly Patch[],
  ) {
    // Duplicate ids collapse into one entry: the ids a, b, a give three patches but a map of two,
    // in the order a, b, where the later patch for a has replaced the first.
    this.patchById = new Map(patches.map(patch => [patch.id, patch]))
  }

  /** Sets the same attributes on every element; null removes an attribute. */
  attrs(values: AttributesOf<Patch>): this {
    // Copied once before the loop, so that later changes to the caller's object do not reach the
    // patches.
    const copy = deepCopyJson(values)
    for (const patch of this.patchById.values()) mergeAttributes(patch, copy)
    return this
  }

  /** Sets attributes of its own on each element. */
  mapAttrs(attributesFor: (id: string) => AttributesOf<Patch>): this {
    // The callback runs once for each distinct id. Its answer is copied every time, because it may
    // return the same object for several elements.
    for (const [id, patch] of this.patchById) mergeAttributes(patch, deepCopyJson(attributesFor(id)))
    return this
  }
}

export class TopicsMutation extends SelectionMutation<TopicPatch> {
  constructor(
    document: Document,
    private readonly ids: readonly string[],
  ) {
    super(document, patchesFor(ids))
  }

  /** Null removes the extension. */
  extensionBy(provider: string, extension: ExtensionInput | null): this {
    for (const patch of this.patchById.values()) setExtension(patch, provider, extension)
    return this
  }

  /**
   * Each topic can name a provider of its own. With a null extension the provider is still needed,
   * as it tells which extension to remove.
   */
  mapExtensionBy(extensionFor: (id: string) => { provider: string; extension: ExtensionInput | null }): this {
    for (const [id, patch] of this.patchById) {
      const { provider, extension } = extensionFor(id)
      setExtension(patch, provider, extension)
    }
    return this
  }

  commit(): TopicSelection {
    const repository = commitTopicPatches(this.document.internalRepository, this.patchById)
    // Queries with the ids as they were given, so a repeated id is asked for again although it has
    // a single patch.
    return requireValue(elementsIn(this.document.withRepository(repository), this.ids).asTopics())
  }
}

export class RelationshipsMutation extends SelectionMutation<RelationshipPatch> {
  constructor(
    document: Document,
    private readonly ids: readonly string[],
  ) {
    super(document, patchesFor(ids))
  }

  commit(): RelationshipSelection {
    const repository = commitRelationshipPatches(this.document.internalRepository, this.patchById)
    return requireValue(elementsIn(this.document.withRepository(repository), this.ids).asRelationships())
  }
}

export class BoundariesMutation extends SelectionMutation<BoundaryPatch> {
  constructor(
    document: Document,
    private readonly ids: readonly string[],
  ) {
    super(document, patchesFor(ids))
  }

  commit(): BoundarySelection {
    const repository = commitBoundaryPatches(this.document.internalRepository, this.patchById)
    return requireValue(elementsIn(this.document.withRepository(repository), this.ids).asBoundaries())
  }
}

/** `mapAttrs` goes by the ids of the summaries themselves, not of their topics. */
export class SummariesMutation extends SelectionMutation<SummaryPatch> {
  constructor(
    document: Document,
    private readonly topicIds: readonly string[],
  ) {
    // Keys the patches by summary element: if the topics t1 and t2 have the summaries s1 and s2,
    // the map holds s1 and s2, while `topicIds` keeps t1 and t2 for the query in `commit`.
    super(
      document,
      patchesFor(topicIds.map(id => requireValue(summaryElementOfTopic(document.internalRepository, id)).id)),
    )
  }

  commit(): SummarySelection {
    const repository = commitSummaryPatches(this.document.internalRepository, this.patchById)
    return requireValue(elementsIn(this.document.withRepository(repository), this.topicIds).asSummaries())
  }
}

export class ZonesMutation extends SelectionMutation<ZonePatch> {
  constructor(
    document: Document,
    private readonly ids: readonly string[],
  ) {
    super(document, patchesFor(ids))
  }

  commit(): ZoneSelection {
    const repository = commitZonePatches(this.document.internalRepository, this.patchById)
    return requireValue(elementsIn(this.document.withRepository(repository), this.ids).asZones())
  }
}

/**
 * Makes a separate object for each id, since the setters fill it in place and a shared one would
 * mix the changes of different elements. A bare id is a complete starting patch for all five
 * kinds.
 */
function patchesFor(ids: readonly string[]): { id: string }[] {
  return ids.map(id => ({ id }))
}

/**
 * Answers an untyped result, which each `commit` narrows to its own kind of selection.
 */
function elementsIn(document: Document, ids: readonly string[]): ElementListQueryResult {
  return document.queryList(ids.map(id => ({ id })))
}
