/*
 * Edits a small document and checks what diffDocuments tells of the two versions, often in both
 * directions. An edit does not change the document in place but yields a new one, so the same
 * starting document serves all tests.
 */
import { expect, test } from 'vitest'
import { documentOf, sheet, topic } from '../commands/testDocument.fixture'
import { diffDocuments, EMPTY_DOCUMENT_DIFF } from './documentDiff'

const document = documentOf(
  sheet('one', topic('root', topic('a'), topic('b', topic('c')))),
  sheet('two', topic('other')),
)
/**
 * An edit of a topic also gives its sheet a new revision, of which only the type is expected.
 */
const revised = { one: { set: { revisionId: expect.any(String) } } }

test('a document does not differ from itself', () => {
  // Identity counts here, not just equal content: callers may compare with the constant.
  expect(diffDocuments(document, document)).toBe(EMPTY_DOCUMENT_DIFF)
})

test('changed and lost fields are told with the new revision of their sheet', () => {
  const renamed = document.query({ id: 'a' })!.asTopic()!.asMutable().attrs({ title: 'new' }).commit().ownerDocument
  expect(diffDocuments(document, renamed)).toEqual({ updatedElements: { ...revised, a: { set: { title: 'new' } } } })
  expect(diffDocuments(renamed, document).updatedElements?.a).toEqual({ set: { title: 'a' } })
  const untitled = document.query({ id: 'a' })!.asTopic()!.asMutable().attrs({ title: null }).commit().ownerDocument
  expect(diffDocuments(document, untitled).updatedElements?.a).toEqual({ unset: ['title'] })
})

test('removed elements are named, with everything below them', () => {
  const smaller = document.query({ id: 'b' })!.asTopic()!.asRemovable()!.remove().ownerDocument
  const diff = diffDocuments(document, smaller)
  // Sorted, as the order in which changed ids are found is not what is tested.
  expect([...diff.removedElements!].sort()).toEqual(['b', 'c'])
  expect(Object.keys(diffDocuments(smaller, document).addedElements!).sort()).toEqual(['b', 'c'])
})

test('metadata and sheet order', () => {
  const marked = document.asMutable().metadataFor('activeSheetId', 'one').commit()
  expect(diffDocuments(document, marked)).toEqual({ metadata: { activeSheetId: 'one' } })
  // The later document lacks the key, which the empty text tells.
  expect(diffDocuments(marked, document)).toEqual({ metadata: { activeSheetId: '' } })
  const moved = document.query({ id: 'two' })!.asSheet()!.asMovable({ at: 0 })!.move().ownerDocument
  expect(diffDocuments(document, moved)).toEqual({ sheets: { order: ['two', 'one'] } })
})
