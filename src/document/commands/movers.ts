/*
 * Moves sheets, topics, relationships, boundaries and summaries in two phases: a plan function
 * reads the repository of a document, and an apply function later works on the draft that
 * `editSheetsOf` supplies. Between the two, a mover keeps the document, the ids it needs and the
 * settled plan, so the plan belongs to that one state of the document. The views and selections
 * that `move` returns are looked up in the resulting document, not in the one that the mover
 * holds. Both topic movers pass through `moveTopics`.
 */
import { requireValue } from '../../basics/existence'
import type { InsertPosition } from '../repository/elements'
import {
  applyBoundaryMove,
  type BoundaryMoveOptions,
  type BoundaryMovePlan,
  planBoundaryMove,
} from '../repository/moves/boundaryMove'
import {
  applyRelationshipMove,
  planRelationshipMove,
  type RelationshipMoveOptions,
  type RelationshipMovePlan,
} from '../repository/moves/relationshipMove'
import { moveSheetInList, planSheetMove } from '../repository/moves/sheetMove'
import {
  applySummaryMove,
  planSummaryMove,
  type SummaryMoveOptions,
  type SummaryMovePlan,
} from '../repository/moves/summaryMove'
import {
  applyTopicMove,
  planSingleTopicMove,
  planTopicMove,
  type SingleTopicMoveOptions,
  type TopicMoveOptions,
  type TopicMovePlan,
} from '../repository/moves/topicMove'
import type { BoundaryView } from '../views/boundaryView'
import type { Document } from '../views/document'
import {
  requireBoundary,
  requireRelationship,
  requireSheet,
  requireSummary,
  requireTopic,
} from '../views/queries/viewsById'
import type { RelationshipView } from '../views/relationshipView'
import type { SheetView } from '../views/sheetView'
import type { SummaryView } from '../views/summaryView'
import type { TopicView } from '../views/topicView'
import type { TopicSelection } from './selections'
import { editSheetsOf } from './sheetTransaction'

// Each `make` settles the move on the document as it is and answers null when it does not apply; `move` carries it out.

export class SheetMover {
  /**
   * Private, so that a mover exists only with an index that `make` has obtained from the planner.
   */
  private constructor(
    private readonly document: Document,
    private readonly sheetId: string,
    private readonly index: number,
  ) {}

  static make(document: Document, sheetId: string, position: InsertPosition): SheetMover | null {
    const index = planSheetMove(document.internalRepository, sheetId, position)
    // Compares with null because 0 is a possible index and is falsy: the `plan && ...` form of the
    // other movers would answer 0 here instead of a mover.
    return index === null ? null : new SheetMover(document, sheetId, index)
  }

  move(): SheetView {
    // Passes no element ids, since this move changes the order of the sheet list itself. The other
    // movers name the elements that they move.
    const next = editSheetsOf(this.document, [], draft => moveSheetInList(draft, this.sheetId, this.index))
    return requireSheet(next, this.sheetId)
  }
}

export class TopicMover {
  private constructor(
    private readonly document: Document,
    private readonly topicId: string,
    private readonly plan: TopicMovePlan,
  ) {}

  /** Without a parent in the options the topic moves among its siblings. */
  static make(document: Document, topicId: string, options: SingleTopicMoveOptions): TopicMover | null {
    const plan = planSingleTopicMove(document.internalRepository, topicId, options)
    // A null plan short-circuits and becomes the answer. A plan is an object and therefore truthy,
    // so the shorter test is enough here.
    return plan && new TopicMover(document, topicId, plan)
  }

  move(): TopicView {
    // The id stays the same through the move, so it finds the topic again in the document that
    // `moveTopics` returns.
    return requireTopic(moveTopics(this.document, this.plan), this.topicId)
  }
}

export class TopicsMover {
  private constructor(
    private readonly document: Document,
    private readonly plan: TopicMovePlan,
  ) {}

  static make(document: Document, topicIds: readonly string[], options: TopicMoveOptions): TopicsMover | null {
    const plan = planTopicMove(document.internalRepository, topicIds, options)
    return plan && new TopicsMover(document, plan)
  }

  /** Answers the topics that moved: those below another moving one came along with it. */
  move(): TopicSelection {
    const next = moveTopics(this.document, this.plan)
    // Queries by the ids in the plan, not by those given to `make`, so the selection can be
    // shorter than the list that the caller passed in.
    return requireValue(next.queryList(this.plan.topics.map(id => ({ id }))).asTopics())
  }
}

/**
 * Shared by the single and the group move, so both are applied in the same way. The ids in
 * `plan.topics` tell `editSheetsOf` which elements are concerned, and topic moves are the only
 * ones here that ask for tasks to be recalculated.
 */
function moveTopics(document: Document, plan: TopicMovePlan): Document {
  return editSheetsOf(document, plan.topics, draft => applyTopicMove(draft, plan), { recalculatesTasks: true })
}

export class RelationshipMover {
  private constructor(
    private readonly document: Document,
    private readonly relationshipId: string,
    private readonly plan: RelationshipMovePlan,
  ) {}

  /**
   * The new ends are settled here: `move` takes no arguments and applies the plan made from them,
   * so a different target needs another mover.
   */
  static make(document: Document, relationshipId: string, ends: RelationshipMoveOptions): RelationshipMover | null {
    const plan = planRelationshipMove(document.internalRepository, relationshipId, ends)
    return plan && new RelationshipMover(document, relationshipId, plan)
  }

  move(): RelationshipView {
    const { document, relationshipId, plan } = this
    // The same id serves three steps: it names the element for `editSheetsOf`, tells the apply
    // function what to change in the draft, and finds the view afterwards.
    const next = editSheetsOf(document, [relationshipId], draft => applyRelationshipMove(draft, relationshipId, plan))
    return requireRelationship(next, relationshipId)
  }
}

export class BoundaryMover {
  private constructor(
    private readonly document: Document,
    private readonly boundaryId: string,
    private readonly plan: BoundaryMovePlan,
  ) {}

  static make(document: Document, boundaryId: string, options: BoundaryMoveOptions): BoundaryMover | null {
    const plan = planBoundaryMove(document.internalRepository, boundaryId, options)
    return plan && new BoundaryMover(document, boundaryId, plan)
  }

  move(): BoundaryView {
    const { document, boundaryId, plan } = this
    const next = editSheetsOf(document, [boundaryId], draft => applyBoundaryMove(draft, boundaryId, plan))
    // Reads from `next`, the document that carries the edit, so a caller who wants to go on
    // editing has to continue from this view's document and not from the one given to `make`.
    return requireBoundary(next, boundaryId)
  }
}

export class SummaryMover {
  private constructor(
    private readonly document: Document,
    private readonly topicId: string,
    private readonly plan: SummaryMovePlan,
  ) {}

  /**
   * A summary is addressed by the id of its topic throughout: in planning, in applying and in the
   * final lookup. The id of the summary element itself does not fit here.
   */
  static make(document: Document, topicId: string, range: SummaryMoveOptions): SummaryMover | null {
    const plan = planSummaryMove(document.internalRepository, topicId, range)
    return plan && new SummaryMover(document, topicId, plan)
  }

  move(): SummaryView {
    const { document, topicId, plan } = this
    const next = editSheetsOf(document, [topicId], draft => applySummaryMove(draft, topicId, plan))
    return requireSummary(next, topicId)
  }
}
