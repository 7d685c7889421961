/*
 * Creates or updates one boundary in the draft from a patch. The element is registered when its id
 * is new, tied to the parent topic through an index, and then given the fields of the patch. The
 * range is handled last and apart, because what may be written there depends on the range type of
 * both the patch and the boundary.
 */
import { requireValue } from '../../../basics/existence'
import {
  asBoundaryElement,
  lookupElement,
  registerElement,
  setElementField,
  setElementFields,
  setElementRef,
  storedFieldsOf,
} from '../access'
import type { RepositoryDraft } from '../draft'
import type { BoundaryElement } from '../elements'
import { setIndex } from '../indexes'
import { setRange } from '../order/ranges'
import type { BoundaryPatch } from '../patches'
import type { ChildContext } from './patchContext'

/**
 * The range fields are named as exceptions, so the generic copy does not write them and
 * applyBoundaryPatch alone decides about them.
 */
const STORED_FIELDS = storedFieldsOf<BoundaryElement, 'rangeType' | 'rangeStart' | 'rangeEnd'>({
  title: true,
  attributedTitle: true,
  classes: true,
  shapeClass: true,
  fillColor: true,
  fillOpacity: true,
  textColor: true,
  textBackgroundColor: true,
  fontFamily: true,
  fontSize: true,
  lineColor: true,
  lineWidth: true,
  linePattern: true,
  fillPattern: true,
  fontWeight: true,
  fontStyle: true,
  textTransform: true,
  textDecoration: true,
  textAlign: true,
})

const RANGE_FIELDS = new Set(['rangeStart', 'rangeEnd'] as const)

/** The caller puts the answered id into the list of the parent topic. */
export function applyBoundaryPatch(draft: RepositoryDraft, patch: BoundaryPatch, context: ChildContext): string {
  const { id } = patch
  if (lookupElement(draft, id) === null) registerElement(draft, { id, type: 'boundary' }, context.ownerSheetId)
  const boundary = requireValue(asBoundaryElement(lookupElement(draft, id)))
  setIndex(draft, id, 'parentTopicId', context.parentTopicId)
  if (patch.ref !== undefined) setElementRef(draft, boundary, patch.ref)
  setElementFields(draft, boundary, patch, STORED_FIELDS)
  // A boundary around its parent always gets the range 0 to 0, whatever numbers the patch carries.
  if (patch.rangeType === 'parent') {
    setElementField(draft, boundary, 'rangeType', 'parent')
    setRange(draft, boundary, { start: 0, end: 0 })
  } else if (boundary.rangeType !== 'parent') {
    // A new boundary has no range type yet and lands here too. One that is already 'parent' stays
    // so, and the range numbers of a patch without that type are ignored.
    setElementField(draft, boundary, 'rangeType', 'children')
    setElementFields(draft, boundary, patch, RANGE_FIELDS)
  }
  return id
}
