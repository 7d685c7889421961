/*
 * Gives read access to a relationship and starts the commands that change it. The record holds
 * only the ids of its two ends, which are resolved in the owner document each time they are read.
 * The commands get the document and the id, and this view goes on showing the old version after
 * they have run.
 */
import type { Point } from '../../basics/geometry/point'
import { RelationshipMover } from '../commands/movers'
import { RelationshipMutation } from '../commands/mutations/elementMutations'
import { removeRelationshipOf } from '../commands/removers'
import type { ControlPoint, RelationshipElement } from '../repository/elements'
import type { RelationshipMoveOptions } from '../repository/moves/relationshipMove'
import { requireRelationshipEnd } from './queries/viewsById'
import type { RelationshipEndView } from './relationshipEndView'
import type { SheetView } from './sheetView'
import { TitledView } from './titledView'

/** A line between two ends, each a topic, a boundary or a zone of the same sheet. */
export class RelationshipView extends TitledView<RelationshipElement> {
  /**
   * Fails when the stored id leads to nothing, or to an element that can't be an end, such as a
   * sheet.
   */
  get source(): RelationshipEndView {
    return requireRelationshipEnd(this.ownerDocument, this.internalElement.sourceId)
  }

  get target(): RelationshipEndView {
    return requireRelationshipEnd(this.ownerDocument, this.internalElement.targetId)
  }

  get controlPoint1(): ControlPoint | null {
    return this.internalElement.controlPoint1 ?? null
  }

  get controlPoint2(): ControlPoint | null {
    return this.internalElement.controlPoint2 ?? null
  }

  /**
   * Unlike the two control points above, this is an empty list when unset, so callers can iterate
   * without a check.
   */
  get flexibleControlPoints(): readonly Point[] {
    return this.internalElement.flexibleControlPoints ?? []
  }

  get sourceRefPoint(): Point | null {
    return this.internalElement.sourceRefPoint ?? null
  }

  get targetRefPoint(): Point | null {
    return this.internalElement.targetRefPoint ?? null
  }

  get shapeClass(): string | null {
    return this.internalElement.shapeClass ?? null
  }

  /**
   * Text as it is stored, not a number; callers that calculate with it must convert it first.
   */
  get lineWidth(): string | null {
    return this.internalElement.lineWidth ?? null
  }

  get linePattern(): string | null {
    return this.internalElement.linePattern ?? null
  }

  get lineColor(): string | null {
    return this.internalElement.lineColor ?? null
  }

  get arrowBeginClass(): string | null {
    return this.internalElement.arrowBeginClass ?? null
  }

  get arrowEndClass(): string | null {
    return this.internalElement.arrowEndClass ?? null
  }

  /**
   * Callers must expect null in place of a mover, whereas asMutable always answers a mutation.
   */
  asMovable(ends: RelationshipMoveOptions): RelationshipMover | null {
    return RelationshipMover.make(this.ownerDocument, this.id, ends)
  }

  /**
   * Answers the sheet, as the relationship itself has no place in the new document.
   */
  remove(): SheetView {
    return removeRelationshipOf(this.ownerDocument, this.id)
  }

  asMutable(): RelationshipMutation {
    return new RelationshipMutation(this.ownerDocument, this.id)
  }
}
