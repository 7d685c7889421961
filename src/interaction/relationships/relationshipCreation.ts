/*
 * Drives the making of a relationship from pointer requests. Aiming and dragging only update the
 * point in the edit session, while a tap or a drop picks an end through the insertion executor.
 * That pick reads `pointerTarget` from the context, so the target has to be set before it.
 */
import { type Point, pointOf } from '../../basics/geometry/point'
import type { EditContext } from '../../editing/context/editContext'
import { selectableObjectIdOfPointerTarget } from '../../editing/context/pointerTargets'
import { makeExecutorForInsertingRelationship } from '../../editing/elements/relationships'
import { makeExecutorForStartingInPlaceEditingOfSelection } from '../../editing/titles/inPlaceEditing'
import type { RequestHandler, RequestHandlingOptions } from '../handling/requestHandler'
import { relationshipEndAtPoint } from './relationshipEnds'

/** While a relationship is being made, each tap picks an end; one on the empty map puts a floating topic there. */
export function makeRequestHandlerForInsertingRelationshipsBySingleTapping(): RequestHandler {
  return (request, context, options) => {
    const { editSession: session } = context
    const { sheetFigure } = options
    // Requests pass through without effect unless a relationship is being made and its session is
    // still uncommitted.
    if (session?.kind !== 'relationship-creation' || session.committed || !sheetFigure) return context
    if (request.kind === 'aim') {
      return { ...context, editSession: { ...session, currentPoint: pointOf(request), prefersStraight: request.shift } }
    }
    if (request.kind === 'tap') return pickEnd(context, request, options)
    // Aiming and tapping are handled above, so they work in sessions that don't allow dragging.
    if (!session.allowsDragging) return context
    switch (request.kind) {
      case 'drag': {
        // The target is looked up anew at each drag step and kept in the context, where the drop
        // finds it.
        const pointerTarget = relationshipEndAtPoint(sheetFigure, request)
        return { ...context, pointerTarget, editSession: { ...session, currentPoint: pointOf(request) } }
      }
      case 'dragOut':
        // The session survives, but has no current point until the pointer is back.
        return { ...context, editSession: { ...session, currentPoint: null } }
      case 'dragEnd':
        return { ...context, editSession: null }
      case 'drop':
        return pickEnd(context, request, options)
      default:
        return context
    }
  }
}

function pickEnd(context: EditContext, point: Point, options: RequestHandlingOptions): EditContext {
  const endId = selectableObjectIdOfPointerTarget(context.pointerTarget, options.sheetFigure)
  const picked = makeExecutorForInsertingRelationship(context, { ...options, endId, endPosition: pointOf(point) })?.()
  if (!picked) return context
  const opensTitle = options.shouldStartEditingAfterInsertingTopic && picked.selection?.kind === 'topics'
  // If editing the title can't be started, the picked end still counts.
  return (opensTitle && makeExecutorForStartingInPlaceEditingOfSelection(picked, options)?.()) || picked
}
