/*
 * Pairs the difference of two documents with the JSON of the elements concerned, taken from the
 * later one. Added and restructured elements come in full, and updated ones with their own values,
 * which are the forms that the preflight asks for.
 */
import type { RawObject } from '../../basics/rawJson'
import { diffDocuments } from '../../document/archive/documentDiff'
import { serializeDocumentContent } from '../../document/content/writing/contentWriter'
import type { Document } from '../../document/views/document'
import { isStructuralUpdate, type PatchWithElements } from '../binding/documentPatch'
import { indexOf, jsonElementsOf, ownJsonOf } from '../binding/elements'

/** The assistant's side: the patch that it would send to make one version of a document another. */
export function patchBetween(earlier: Document, later: Document): PatchWithElements {
  const documentPatch = diffDocuments(earlier, later)
  const { addedElements = {}, updatedElements = {} } = documentPatch
  const stored = indexOf(jsonElementsOf(serializeDocumentContent(later).content))
  // An id that isn't found gets a bare form, which still matches its key.
  const formsOf = (ids: readonly string[], formOf: (json: RawObject) => RawObject) =>
    Object.fromEntries(ids.map(id => [id, formOf(stored.get(id)?.node ?? { id })]))
  // An empty list adds nothing in `flatMap`, so this filters and picks the ids in one go.
  const restructured = Object.entries(updatedElements).flatMap(([id, update]) => (isStructuralUpdate(update) ? id : []))
  return {
    documentPatch,
    patchElements: {
      full: formsOf([...Object.keys(addedElements), ...restructured], json => json),
      shallow: formsOf(Object.keys(updatedElements), ownJsonOf),
    },
  }
}
