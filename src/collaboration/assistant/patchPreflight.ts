/*
 * Checks a patch in two passes, first its shape alone and then its ids against the live content.
 * Both go through `check`, which throws at the first broken rule, and neither changes anything.
 * The assertions also narrow the type, so callers can use the patch as a typed one afterwards.
 */
import { doesExist } from '../../basics/existence'
import { isRawObject, listOf } from '../../basics/rawJson'
import { type DocumentPatch, isStructuralUpdate, type PatchWithElements } from '../binding/documentPatch'
import { ChatbotPatchError } from './patchErrors'

/** A patch as the host hands it over. */
export interface UncheckedPatch {
  readonly documentPatch: unknown
  readonly patchElements: unknown
}

/** Fails at the first rule that the patch breaks: of its own shape, or against the content that it is meant for. */
export function preflightChatbotPatch(
  content: readonly unknown[],
  patch: UncheckedPatch,
): asserts patch is PatchWithElements {
  // Has to come first: the lines below take the members apart without looking at their types
  // again.
  validatePatchShape(patch)
  const { updatedElements = {}, addedElements = {}, sheets } = patch.documentPatch
  const { full, shallow } = patch.patchElements
  const liveIds = idsWithin(content)

  for (const [id, update] of Object.entries(updatedElements)) {
    // Asks for own keys, since ids come from outside and may equal an inherited name such as
    // "constructor".
    check(
      liveIds.has(id) && Object.hasOwn(shallow, id),
      `Updated element ${id} is missing from the live document or shallow sidecar`,
    )
    // An update of the structure needs the full form on top of the shallow one.
    check(!isStructuralUpdate(update) || Object.hasOwn(full, id), `Structural update ${id} has no full serializer`)
  }
  for (const id of Object.keys(addedElements))
    check(Object.hasOwn(full, id), `Added element ${id} has no full serializer`)
  if (!sheets) return
  const { order } = sheets
  // A repeated id makes the set smaller than the list: ['s1', 's1'] has the size 1 and the length
  // 2.
  check(order.length > 0 && new Set(order).size === order.length, 'Sheet order must be non-empty and unique')
  const finalIds = finalSheetIds(content, patch.documentPatch)
  // The order has no duplicates by now, so equal sizes and membership mean equal sets. With sheets
  // s1 and s2, s2 removed and s3 added, ['s3', 's1'] passes and ['s1'] doesn't.
  check(
    finalIds.size === order.length && order.every(id => finalIds.has(id)),
    'Sheet order is not the complete final sheet set',
  )
  for (const id of order) check(liveIds.has(id) || Object.hasOwn(full, id), `New sheet ${id} has no full serializer`)
}

function validatePatchShape(patch: UncheckedPatch): asserts patch is PatchWithElements {
  const { documentPatch, patchElements } = patch
  // Anything but an object leaves both undefined, which the next check refuses.
  const { full, shallow } = isRawObject(patchElements) ? patchElements : {}
  check(isRawObject(documentPatch) && isRawObject(full) && isRawObject(shallow), 'Patch payload has an invalid shape')
  for (const [label, forms] of Object.entries({ full, shallow })) {
    for (const [id, form] of Object.entries(forms)) {
      check(isRawObject(form) && form.id === id, `${label} sidecar id does not match key ${id}`)
    }
  }

  // The defaults stand for absent members only; a null stays null and fails its check.
  const { metadata = {}, sheets, removedElements = [], addedElements = {}, updatedElements = {} } = documentPatch
  check(isRawObject(metadata) && areTexts(Object.values(metadata)), 'Patch metadata must contain strings')
  check(sheets === undefined || (isRawObject(sheets) && areTexts(sheets.order)), 'Patch sheets are invalid')
  check(areTexts(removedElements), 'Removed element ids are invalid')
  check(isRawObject(addedElements), 'Added elements are invalid')
  for (const [id, added] of Object.entries(addedElements)) {
    // False for an entry that is no object, so that it fails below with the message for its id.
    const element = isRawObject(added) && added.element
    check(
      isRawObject(element) && element.id === id && typeof element.type === 'string',
      `Added element ${id} is invalid`,
    )
  }
  check(isRawObject(updatedElements), 'Updated elements are invalid')
  for (const [id, update] of Object.entries(updatedElements)) {
    // Both members may be absent: an empty object is a valid update.
    const { set = {}, unset = [] } = isRawObject(update) ? update : {}
    check(isRawObject(update) && isRawObject(set) && areTexts(unset), `Updated element ${id} is invalid`)
  }
}

/** Of every object at any depth. */
function idsWithin(content: readonly unknown[]): Set<unknown> {
  const ids = new Set<unknown>()
  // The list grows while it is walked: trees may be deeper than the call stack.
  const holders: object[] = [content]
  // `for...of` over an array also reaches what is pushed during the walk. Nothing remembers the
  // visited holders, so the content must be free of cycles.
  for (const holder of holders) {
    if ('id' in holder) ids.add(holder.id)
    for (const member of Object.values(holder)) if (typeof member === 'object' && member !== null) holders.push(member)
  }
  return ids
}

function finalSheetIds(
  content: readonly unknown[],
  { removedElements, addedElements = {} }: DocumentPatch,
): Set<unknown> {
  const removed = new Set(listOf(removedElements))
  // Only the top level holds sheets. Entries without an id are left out.
  const kept = content
    .map(sheet => (isRawObject(sheet) ? sheet.id : null))
    .filter(id => doesExist(id) && !removed.has(id))
  const added = Object.values(addedElements).filter(({ element }) => element.type === 'sheet')
  return new Set([...kept, ...added.map(({ element }) => element.id)])
}

/**
 * An empty list passes and a missing one doesn't, so `sheets` can't come without its order.
 */
const areTexts = (list: unknown) => Array.isArray(list) && list.every(item => typeof item === 'string')

function check(isKept: boolean, message: string): asserts isKept {
  if (!isKept) throw new ChatbotPatchError('invalidPatch', message)
}
