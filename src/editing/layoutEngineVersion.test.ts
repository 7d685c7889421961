/*
 * Runs documents of different layout engine versions through the validation and checks which
 * repairs they get, then checks the merging that one of these repairs relies on. Each version row
 * gets a freshly built document with two sheets, and topics are looked up by id in the result. The
 * second test chains its merges, each working on the sheet that an earlier one returned.
 */
import { expect, test } from 'vitest'
import { documentOf, selectors, sheet, topic } from '../document/commands/testDocument.fixture'
import type { Document } from '../document/views/document'
import { ExtensionProviders } from '../document/vocabulary/extensionIds'
import { validateDocumentForLayoutEngine } from './layoutEngineVersion'
import { mergeTopicsExtendedStyle } from './styles/topicExtendedStyle'

const size = { imageWidth: 40, imageHeight: 20 }

/**
 * The equation is a callout on the second sheet and each sheet has its own matrix, so a repair
 * that covered just the first sheet, or just ordinary children, would be noticed.
 */
function documentWith(version: string | null): Document {
  const equation = topic('equation')
    .attrs(size)
    .extensionBy(ExtensionProviders.Equation, { content: { content: 'x^2' } })
  const matrix = (id: string) => topic(id).attrs({ structureClass: 'org.korva.ui.spreadsheet.column' })
  const document = documentOf(
    sheet('first', topic('root', topic('picture').attrs(size), matrix('matrix'))),
    sheet('second', topic('other root', matrix('other matrix')).callout(equation)),
  )
  return document.asMutable().metadataFor('layoutEngineVersion', version).commit()
}

// The number before the dot decides: '5.1' counts as 5 and passes like '5'. '10' must come out as
// newer, which a comparison as text would get wrong.
test.each([
  { version: null, incompatibility: null, isRepaired: false },
  { version: '5', incompatibility: null, isRepaired: false },
  { version: '5.1', incompatibility: null, isRepaired: false },
  { version: '10', incompatibility: 'unsupported-features', isRepaired: false },
  { version: '4', incompatibility: 'obsolete-features', isRepaired: true },
  { version: 'abc', incompatibility: 'undetermined', isRepaired: true },
  { version: '2', incompatibility: 'obsolete-features', isRepaired: true, keepsCellsApart: true },
])('version $version: $incompatibility', ({ version, incompatibility, isRepaired, keepsCellsApart = false }) => {
  const given = documentWith(version)
  const result = validateDocumentForLayoutEngine(given)
  expect(result.incompatibility).toBe(incompatibility)
  // Compared by identity: a document that needs no repair has to come back as the same object.
  expect(result.document === given).toBe(!isRepaired)

  const topicOf = (id: string) => result.document.query({ id })?.asTopic()
  expect(topicOf('equation')?.imageWidth).toBe(isRepaired ? null : 40)
  // The picture has the same size but no equation, so it keeps its width in every row.
  expect(topicOf('picture')?.imageWidth).toBe(40)
  for (const id of ['matrix', 'other matrix']) {
    expect(topicOf(id)?.extensionBy(ExtensionProviders.ExtendedStyle)?.content).toEqual(
      keepsCellsApart ? { 'matrix-cell-merging': 'unmerged' } : undefined,
    )
  }
})

test('an extended style is merged key by key, and goes when its last key does', () => {
  const document = documentOf(sheet('sheet', topic('root', topic('a'), topic('b'))))
  const ids = selectors('a', 'b').map(({ id }) => id)
  const before = document.sheets[0]!
  const both = mergeTopicsExtendedStyle(ids, { 'grid-number-of-columns': 3, 'matrix-cell-merging': 'unmerged' }, before)
  const one = mergeTopicsExtendedStyle(['a'], { 'grid-number-of-columns': null }, both)
  const none = mergeTopicsExtendedStyle(['a'], { 'matrix-cell-merging': null }, one)
  const styleOf = (sheet: typeof before, id: string) =>
    sheet.query({ id })?.asTopic()?.extensionBy(ExtensionProviders.ExtendedStyle)?.content
  expect(styleOf(one, 'a')).toEqual({ 'matrix-cell-merging': 'unmerged' })
  expect(styleOf(one, 'b')).toEqual({ 'grid-number-of-columns': 3, 'matrix-cell-merging': 'unmerged' })
  // With the second key gone too, no empty record may stay behind.
  expect(styleOf(none, 'a')).toBeUndefined()
  expect(mergeTopicsExtendedStyle(['unknown'], {}, none)).toBe(none)
})
