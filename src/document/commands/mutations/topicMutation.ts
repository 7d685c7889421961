/*
 * Collects changes to one topic and commits them in one step. The add methods append to lists in
 * the patch, so repeated calls build up, while the callout is a single value. Nothing reaches the
 * repository before `commit`, which returns the view of the topic from the resulting document.
 */
import { requireArgumentKind } from '../../../basics/existence'
import type { InsertPosition } from '../../repository/elements'
import type { TopicInsertion, TopicPatch } from '../../repository/patches'
import { commitTopicPatch } from '../../repository/patchTransactions'
import type { Document } from '../../views/document'
import { requireTopic } from '../../views/queries/viewsById'
import type { TopicView } from '../../views/topicView'
import { BoundaryBuilder } from '../builders/boundaryBuilder'
import { type NewTopics, patchesOf, SummaryBuilder, TopicBuilder, topicPatchesOf } from '../builders/topicBuilder'
import { ExtensiblePatchEditor } from '../patchEditor'

export class TopicMutation extends ExtensiblePatchEditor<TopicPatch> {
  constructor(
    private readonly document: Document,
    topicId: string,
  ) {
    super({ id: topicId })
  }

  /** Without a position the topics join at the end. */
  addChildren(children: NewTopics, position?: InsertPosition | null): this {
    // Appends one insertion per call: adding A and B at one position and then C at another leaves
    // two entries, each with its own position.
    this.patch.additionalChildren = [...(this.patch.additionalChildren ?? []), insertionOf(children, position)]
    return this
  }

  addDetachedChildren(children: NewTopics, position?: InsertPosition | null): this {
    this.patch.additionalDetachedChildren = [
      ...(this.patch.additionalDetachedChildren ?? []),
      insertionOf(children, position),
    ]
    return this
  }

  addBoundaries(builders: readonly BoundaryBuilder[]): this {
    const boundaries = patchesOf(builders, BoundaryBuilder)
    // Boundaries carry no position, so they are spread into one flat list: a call with two and a
    // call with one leave three entries.
    this.patch.additionalBoundaries = [...(this.patch.additionalBoundaries ?? []), ...boundaries]
    return this
  }

  addSummaries(builders: readonly SummaryBuilder[]): this {
    const summaries = patchesOf(builders, SummaryBuilder)
    this.patch.additionalSummaries = [...(this.patch.additionalSummaries ?? []), ...summaries]
    return this
  }

  /** Replaces the callout that the topic has. */
  callout(topic: TopicBuilder): this {
    // Assigns instead of appending, so a later call overwrites the callout set by an earlier one.
    this.patch.callout = requireArgumentKind(topic, TopicBuilder).patch
    return this
  }

  commit(): TopicView {
    const next = this.document.withRepository(commitTopicPatch(this.document.internalRepository, this.patch))
    return requireTopic(next, this.id)
  }
}

/**
 * Puts the position beside the fields that `topicPatchesOf` yields. `options` comes after the
 * spread, so the position given here is the one that counts, even when it is undefined.
 */
function insertionOf(children: NewTopics, position: InsertPosition | null | undefined): TopicInsertion {
  return { ...topicPatchesOf(children), options: position }
}
