/*
 * Deletes a branch 20,000 maps deep in one Yjs document and checks that a second, fed only by
 * encoded updates, keeps just its sibling.
 */
import { expect, test } from 'vitest'
import * as Y from 'yjs'
import { unnestDeletion } from './deepDeletion'
import { fillMainDocument, sharedContentOf } from './sharedJson'

test('what is nested deeper than the call stack is deleted, here and where the deletion arrives', () => {
  unnestDeletion()
  const [page, colleague] = [new Y.Doc(), new Y.Doc()]
  const branch = Array.from({ length: 20_000 }).reduce<object>(inner => ({ inner }), {})
  fillMainDocument(page, { content: [branch, 'other'], metadata: {} })
  Y.applyUpdate(colleague, Y.encodeStateAsUpdate(page))
  // The colleague must hold the branch before it is deleted, or the second update would leave
  // nothing to delete there.
  expect(sharedContentOf(colleague).length).toBe(2)

  sharedContentOf(page).delete(0)
  Y.applyUpdate(colleague, Y.encodeStateAsUpdate(page))
  expect(sharedContentOf(colleague).toJSON()).toEqual(['other'])
})
