/*
 * Breaks one rule of the preflight per row and expects its message, in the order in which the
 * rules are checked.
 */
import { expect, test } from 'vitest'
import { preflightChatbotPatch } from './patchPreflight'

const content = [{ id: 's1', rootTopic: { id: 'a' } }, { id: 's2' }]
/**
 * The id of the element matches its key, so a row can put the type alone in the wrong.
 */
const added = (id: string, type: unknown) => ({ [id]: { element: { id, type } } })

// The row with "constructor" needs a check of own keys: each plain object inherits a member of
// that name, so `in` would find a form where there is none. The row with the unknown x brings a
// shallow form, so that just the live element is missing.
test.each<[string, unknown, object?]>([
  ['Patch payload has an invalid shape', []],
  ['shallow sidecar id does not match key a', {}, { shallow: { a: { id: 'b' } } }],
  ['Patch metadata must contain strings', { metadata: { version: 1 } }],
  ['Patch sheets are invalid', { sheets: {} }],
  ['Removed element ids are invalid', { removedElements: [1] }],
  ['Added elements are invalid', { addedElements: [] }],
  ['Added element x is invalid', { addedElements: added('x', null) }],
  ['Updated elements are invalid', { updatedElements: 'a' }],
  ['Updated element a is invalid', { updatedElements: { a: { unset: 'title' } } }],
  [
    'Updated element x is missing from the live document or shallow sidecar',
    { updatedElements: { x: {} } },
    { shallow: { x: { id: 'x' } } },
  ],
  [
    'Structural update a has no full serializer',
    { updatedElements: { a: { unset: ['children'] } } },
    { shallow: { a: { id: 'a' } } },
  ],
  ['Added element constructor has no full serializer', { addedElements: added('constructor', 'topic') }],
  ['Sheet order must be non-empty and unique', { sheets: { order: ['s1', 's1'] } }],
  ['Sheet order is not the complete final sheet set', { sheets: { order: ['s2'] } }],
])('%s', (message, documentPatch, forms) => {
  // The forms are empty unless the row brings its own.
  const patch = { documentPatch, patchElements: { full: {}, shallow: {}, ...forms } }
  expect(() => preflightChatbotPatch(content, patch)).toThrow(
    expect.objectContaining({ code: 'invalidPatch', message }),
  )
})
