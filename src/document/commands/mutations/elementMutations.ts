/*
 * Collects changes to one relationship, boundary or summary in a patch and commits them. The
 * constructor seeds the patch with the id of the element, and `commit` turns the patch into a
 * repository, gives that to `withRepository` and returns the view found in the resulting document.
 * Summaries use two ids: the patch carries that of the summary element, while callers and the view
 * lookup go by that of its topic.
 */
import { requireValue } from '../../../basics/existence'
import { summaryElementOfTopic } from '../../repository/order/ranges'
import type { BoundaryPatch, RelationshipPatch, SummaryPatch } from '../../repository/patches'
import { commitBoundaryPatch, commitRelationshipPatch, commitSummaryPatch } from '../../repository/patchTransactions'
import type { BoundaryView } from '../../views/boundaryView'
import type { Document } from '../../views/document'
import { requireBoundary, requireRelationship, requireSummary } from '../../views/queries/viewsById'
import type { RelationshipView } from '../../views/relationshipView'
import type { SummaryView } from '../../views/summaryView'
import { PatchEditor } from '../patchEditor'

export class RelationshipMutation extends PatchEditor<RelationshipPatch> {
  constructor(
    private readonly document: Document,
    relationshipId: string,
  ) {
    super({ id: relationshipId })
  }

  commit(): RelationshipView {
    const repository = commitRelationshipPatch(this.document.internalRepository, this.patch)
    return requireRelationship(this.document.withRepository(repository), this.id)
  }
}

export class BoundaryMutation extends PatchEditor<BoundaryPatch> {
  constructor(
    private readonly document: Document,
    boundaryId: string,
  ) {
    super({ id: boundaryId })
  }

  commit(): BoundaryView {
    const repository = commitBoundaryPatch(this.document.internalRepository, this.patch)
    return requireBoundary(this.document.withRepository(repository), this.id)
  }
}

export class SummaryMutation extends PatchEditor<SummaryPatch> {
  constructor(
    private readonly document: Document,
    private readonly topicId: string,
  ) {
    // Exchanges the topic id for the id of the summary element. It reads the `document` parameter
    // because `this` cannot be used before `super` has returned.
    super({ id: requireValue(summaryElementOfTopic(document.internalRepository, topicId)).id })
  }

  /** The id of the summary topic: the one that a summary goes by. */
  override get id(): string {
    return this.topicId
  }

  commit(): SummaryView {
    const repository = commitSummaryPatch(this.document.internalRepository, this.patch)
    // Needs the topic id: `this.patch.id` names the summary element instead.
    return requireSummary(this.document.withRepository(repository), this.topicId)
  }
}
