/*
 * Makes the commands that create, delete and reset relationships. Creation is a small state
 * machine kept in context.editSession: a selection of two ends is joined at once, while fewer open
 * a relationship-creation session, in which further calls of the same command supply first the
 * source and then the target. A place picked in the open becomes a new floating topic that serves
 * as the end. A factory returns null when the command is not possible, and the session then stays
 * as it is; a pick of a locked end instead returns an executor that closes the session.
 */
import type { Point } from '../../basics/geometry/point'
import type { SheetView } from '../../document/views/sheetView'
import type { SheetFigure } from '../../layout/figures/sheetFigure'
import { RelationshipShapeClass } from '../../toolkit/vocabulary/shapeIds'
import type { EditContext, RelationshipCreationSession, Selection } from '../context/editContext'
import type { Executor, ExecutorFactory, ExecutorOptions } from '../context/executor'
import { isBoundaryLocked, isRelationshipLocked, isTopicLocked, isZoneLocked } from '../context/lockedObjects'
import { selectedRelationshipsOf } from '../context/selections'
import { elementsOf } from '../context/sheetChanges'
import { interrupted } from '../titles/inPlaceEditing'
import { addFloatingTopicAt, sheetPositionOf } from '../topics/insertedTopics'
import { withInsertedTopics } from '../topics/insertion'

/** What the person has picked while a relationship is being made: an end, or else a place for a new floating topic. */
export interface PickedEnd {
  /**
   * Takes precedence over endPosition when both are given.
   */
  readonly endId?: string | null
  /** A point of the figure. */
  readonly endPosition?: Point | null
}

type Options = ExecutorOptions & PickedEnd & { readonly sheetFigure: SheetFigure }

/** Joins two selected ends. With fewer, a session begins, in which the same command takes the ends as they are picked. */
export const makeExecutorForInsertingRelationship: ExecutorFactory<void, PickedEnd> = (context, given) => {
  const { sheetFigure } = given
  if (!sheetFigure) return null
  const options = { ...given, sheetFigure }
  const session = context.editSession
  if (session?.kind !== 'relationship-creation') return startingFromSelection(context, options)
  // A committed session has its relationship already and takes no more picks.
  if (session.committed) return null
  return session.sourceId === null
    ? pickingSource(context, session, options)
    : pickingTarget(context, session, session.sourceId, options)
}

export const makeExecutorForDeletingSelectedRelationships: ExecutorFactory = (context, { lockedObjects }) => {
  const ids = selectedRelationshipsOf(context.selection)
  if (context.editSession || ids.length === 0 || ids.some(id => isRelationshipLocked(id, lockedObjects))) return null
  return () => {
    const sheet = elementsOf(context.sheet, ids).asRelationships()?.remove() ?? context.sheet
    return { ...context, sheet, selection: null, pointerTarget: null }
  }
}

/** Lets the selected relationships whose ends were placed by hand find their own way again. */
export const makeExecutorForResettingRelationshipPointPositions: ExecutorFactory = (context, { lockedObjects }) => {
  // Relationships with no end placed by hand are passed over, even if their control points were
  // moved.
  const ids = selectedRelationshipsOf(context.selection).filter(id => {
    const relationship = context.sheet.query({ id })?.asRelationship()
    return relationship?.sourceRefPoint || relationship?.targetRefPoint
  })
  if (context.editSession || ids.length === 0 || ids.some(id => isRelationshipLocked(id, lockedObjects))) return null
  return () => {
    // The control points go together with the ends; flexibleControlPoints is left as it is.
    const noPoints = { sourceRefPoint: null, targetRefPoint: null, controlPoint1: null, controlPoint2: null }
    const reset = elementsOf(context.sheet, ids).asRelationships()?.asMutable().attrs(noPoints).commit()
    return { ...context, sheet: reset?.primaryOwnerSheet ?? context.sheet }
  }
}

export function isRelationshipEndLocked(endId: string, lockedObjects: ExecutorOptions['lockedObjects']): boolean {
  // An end may be a topic, a boundary or a zone, and the id does not tell which, so all three
  // locks are asked.
  return [isTopicLocked, isBoundaryLocked, isZoneLocked].some(isLocked => isLocked(endId, lockedObjects))
}

export function addRelationshipBetween(
  sheet: SheetView,
  sourceId: string,
  targetId: string,
  prefersStraight = false,
): { readonly sheet: SheetView; readonly newRelationshipId: string } {
  const relationship = sheet.Relationship().source({ id: sourceId }).target({ id: targetId })
  if (prefersStraight) relationship.attrs({ shapeClass: RelationshipShapeClass.Straight })
  // The id is read from the builder, so callers can select the relationship without searching the
  // new sheet.
  return { sheet: sheet.asMutable().addRelationships([relationship]).commit(), newRelationshipId: relationship.id }
}

function startingFromSelection(context: EditContext, options: Options): Executor | null {
  const ends = endsAmong(context.selection, options.sheetFigure)
  if (!ends || ends.length > 2 || ends.some(id => isRelationshipEndLocked(id, options.lockedObjects))) return null
  return () => {
    const before = interrupted(context, options)
    // No selected end leaves both null and the session waits for a source; one end becomes the
    // source and the target is picked next.
    const [sourceId = null, targetId = null] = ends
    if (sourceId === null || targetId === null) {
      return { ...before, editSession: { kind: 'relationship-creation', sourceId, currentPoint: null } }
    }
    return joined({ ...before, editSession: null }, sourceId, targetId, options) ?? abandoned(before)
  }
}

/** Null for a selection of things that can be no ends. */
function endsAmong(selection: Selection | null, { zoneFigureByZoneId }: SheetFigure): readonly string[] | null {
  switch (selection?.kind) {
    case undefined:
      return []
    case 'topics':
      return selection.topics
    case 'boundaries':
      return selection.boundaries
    case 'zones':
      // A single folded zone rules out the whole selection.
      return selection.zones.some(id => zoneFigureByZoneId.get(id)?.modelAttributes.folded) ? null : selection.zones
    default:
      return null
  }
}

function pickingSource(context: EditContext, session: RelationshipCreationSession, options: Options): Executor | null {
  const { endId, endPosition, sheetFigure, lockedObjects, $T } = options
  if (endId) {
    const editSession = isRelationshipEndLocked(endId, lockedObjects) ? null : { ...session, sourceId: endId }
    return () => ({ ...context, editSession })
  }
  if (!endPosition) return null
  return () => {
    // The new topic is selected and becomes the source, so the next pick is taken as the target.
    const { sheet, newTopicId: id } = addFloatingTopicAt(context.sheet, sheetPositionOf(endPosition, sheetFigure), $T)
    return {
      ...context,
      sheet,
      editSession: { ...session, sourceId: id },
      selection: { kind: 'topics', topics: [id] },
      pointerTarget: { kind: 'topic', id },
    }
  }
}

function pickingTarget(
  context: EditContext,
  session: RelationshipCreationSession,
  sourceId: string,
  options: Options,
): Executor | null {
  const { endId, endPosition, sheetFigure, lockedObjects, $T } = options
  // Picking the source again is refused without ending the session, so another target can still be
  // picked.
  if (endId === sourceId || !(endId || endPosition)) return null
  // The source is checked again because the locks are given afresh with each pick.
  const isLocked = [sourceId, endId].some(id => id && isRelationshipEndLocked(id, lockedObjects))
  if (isLocked) return () => ({ ...context, editSession: null })
  return () => {
    if (endId) {
      // The session stays, marked as committed, so that the insertion factory turns down further
      // picks.
      const committed = { ...context, editSession: { ...session, committed: true }, pointerTarget: null }
      return joined(committed, sourceId, endId, options, session.prefersStraight) ?? abandoned(context)
    }
    // The source may have left the sheet since it was picked, and then no floating topic is added.
    if (!endPosition || !isEnd(sourceId, context.sheet, sheetFigure)) return abandoned(context)
    const added = addFloatingTopicAt(context.sheet, sheetPositionOf(endPosition, sheetFigure), $T)
    // The new topic has no figure in the given sheetFigure, so joined would find an end missing;
    // the relationship is added directly instead.
    const { sheet } = addRelationshipBetween(added.sheet, sourceId, added.newTopicId, session.prefersStraight)
    return withInsertedTopics({ ...context, editSession: null }, sheet, [added.newTopicId], options)
  }
}

/** With the new relationship selected; null when an end is missing. */
function joined(
  context: EditContext,
  sourceId: string,
  targetId: string,
  { sheetFigure }: Options,
  prefersStraight?: boolean,
): EditContext | null {
  if (![sourceId, targetId].every(id => isEnd(id, context.sheet, sheetFigure))) return null
  const { sheet, newRelationshipId } = addRelationshipBetween(context.sheet, sourceId, targetId, prefersStraight)
  return { ...context, sheet, selection: { kind: 'relationships', relationships: [newRelationshipId] } }
}

function isEnd(id: string, sheet: SheetView, sheetFigure: SheetFigure): boolean {
  // The figure can lag behind the sheet, so an end must be in both: one that was just deleted may
  // still have a figure, and one just added may have none.
  return sheetFigure.relationshipEndFigureByRelationshipEndId.has(id) && sheet.query({ id }) !== null
}

function abandoned(context: EditContext): EditContext {
  return { ...context, editSession: null, pointerTarget: null }
}
