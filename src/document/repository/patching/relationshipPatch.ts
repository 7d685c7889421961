/*
 * Creates or updates relationships and ties their two ends to elements. Each tie is recorded
 * twice: as an end id on the relationship, and as the relationship's id in an index kept for the
 * end element, so both are written together. An end named by id is tied at once, while one named
 * by a ref is handed to the resolver with a callback that does the same work.
 */
import { requireValue } from '../../../basics/existence'
import {
  asRelationshipElement,
  inSameSheet,
  lookupElement,
  registerElement,
  setElementField,
  setElementFields,
  setElementRef,
  sheetElementOf,
  storedFieldsOf,
} from '../access'
import type { RepositoryDraft } from '../draft'
import type { InsertPosition, RelationshipElement, Repository, Selector } from '../elements'
import { addRelationshipId, removeRelationshipIds } from '../indexes'
import { insertAtPosition } from '../order/insertPosition'
import type { RelationshipPatch } from '../patches'
import { applyEach, type SheetContext } from './patchContext'

/**
 * The end ids are excepted because writing them alone would leave the index of the end elements
 * behind. They go through setRelationshipEnd instead.
 */
const STORED_FIELDS = storedFieldsOf<RelationshipElement, 'sourceId' | 'targetId' | 'flexibleControlPoints'>({
  title: true,
  attributedTitle: true,
  classes: true,
  controlPoint1: true,
  controlPoint2: true,
  sourceRefPoint: true,
  targetRefPoint: true,
  shapeClass: true,
  textColor: true,
  textBackgroundColor: true,
  fontFamily: true,
  fontSize: true,
  lineColor: true,
  lineWidth: true,
  linePattern: true,
  arrowBeginClass: true,
  arrowEndClass: true,
  fontWeight: true,
  fontStyle: true,
  textTransform: true,
  textDecoration: true,
  textAlign: true,
})

/** The caller puts the answered id into the sheet's list. */
export function applyRelationshipPatch(
  draft: RepositoryDraft,
  patch: RelationshipPatch,
  context: SheetContext,
): string {
  const { id } = patch
  if (lookupElement(draft, id) === null) registerElement(draft, { id, type: 'relationship' }, context.ownerSheetId)
  const relationship = requireValue(asRelationshipElement(lookupElement(draft, id)))
  setElementFields(draft, relationship, patch, STORED_FIELDS)
  // Null or a missing value leaves the present points as they are.
  if (patch.flexibleControlPoints) {
    setElementField(draft, relationship, 'flexibleControlPoints', patch.flexibleControlPoints)
  }
  // The relationship has to be registered by now, since an end is accepted only if it lies in the
  // same sheet.
  applyEnd(draft, id, 'source', patch.source, context)
  applyEnd(draft, id, 'target', patch.target, context)
  if (patch.ref !== undefined) setElementRef(draft, relationship, patch.ref)
  return id
}

/** Applies relationships and inserts them into the sheet's list, at its end without a position. */
export function addRelationships(
  draft: RepositoryDraft,
  patches: readonly RelationshipPatch[] | null | undefined,
  position: InsertPosition | null | undefined,
  context: SheetContext,
): void {
  const ids = applyEach(patches, patch => applyRelationshipPatch(draft, patch, context))
  // Without patches neither the sheet nor its list is touched.
  if (ids.length === 0) return
  const sheet = requireValue(sheetElementOf(draft, context.ownerSheetId))
  const relationships = insertAtPosition(draft, sheet.relationships ?? [], ids, position)
  setElementField(draft, sheet, 'relationships', relationships)
}

export type RelationshipEndName = 'source' | 'target'

/** Whether the element can be an end of the relationship: a topic, boundary or zone of its sheet. */
export function isPossibleEnd(repo: Repository, relationshipId: string, endId: string): boolean {
  // An id that is not in the repository has no type and is refused, as is another relationship.
  const type = lookupElement(repo, endId)?.type
  return (type === 'topic' || type === 'boundary' || type === 'zone') && inSameSheet(repo, relationshipId, endId)
}

/** Ties one end to an element, and frees the element that it was tied to. */
export function setRelationshipEnd(
  draft: RepositoryDraft,
  relationshipId: string,
  end: RelationshipEndName,
  endId: string,
): void {
  const relationship = requireValue(asRelationshipElement(lookupElement(draft, relationshipId)))
  const field = end === 'source' ? 'sourceId' : 'targetId'
  const side = end === 'source' ? 'outgoingRelationshipIds' : 'incomingRelationshipIds'
  const oldEndId = relationship[field]
  if (oldEndId === endId) return
  // Moving the source from A to B takes the relationship out of A's outgoing ids, writes B as
  // sourceId and adds the relationship to B's outgoing ids. The old end is read before the field
  // is overwritten, or A could no longer be found.
  if (oldEndId !== undefined) removeRelationshipIds(draft, oldEndId, side, new Set([relationshipId]))
  setElementField(draft, relationship, field, endId)
  addRelationshipId(draft, endId, side, relationshipId)
}

function applyEnd(
  draft: RepositoryDraft,
  relationshipId: string,
  end: RelationshipEndName,
  selector: Selector | null | undefined,
  context: SheetContext,
): void {
  // The draft is a parameter because the resolver passes one to the callback itself. The check
  // runs when the end is set, not when the callback is handed over. An element that cannot be an
  // end is skipped silently, and the relationship keeps the end it had.
  const setEnd = (target: RepositoryDraft, endId: string) => {
    if (isPossibleEnd(target, relationshipId, endId)) setRelationshipEnd(target, relationshipId, end, endId)
  }
  // No selector means that this end stays as it is; an end can be moved by a patch but not
  // cleared.
  if (!selector) return
  if (selector.id !== undefined) setEnd(draft, selector.id)
  else context.refResolver.onResolved(selector.ref, setEnd)
}
