/*
 * Checks the way between documents and their JSON texts: reading, writing, refusing oversized
 * input, repairing, default colors and template translation. Failures are observed through an
 * `onError` mock or a rejected promise, and most inputs are small sheets written out as plain
 * values.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { requireReadableJson } from '../archive/textLimits'
import {
  DefaultMetadata,
  deserializeDocumentWithFix,
  deserializeKorva,
  fixContent,
  serializeDocument,
  withDefaultAutoColor,
} from './documentTexts'
import { translateTemplateTexts } from './templateTexts'

/**
 * The href uses the archive's scheme, so writing has to list 'resources/a.pdf' as a resource,
 * without the 'zuq:'.
 */
const sheet = { id: 's', rootTopic: { id: 'r', title: 'Root', href: 'zuq:resources/a.pdf' } }
/**
 * Root and child share the id 'r', which reading refuses and repair has to resolve.
 */
const doubled = [{ id: 's', rootTopic: { id: 'r', children: { attached: [{ id: 'r', title: 'Twin' }] } } }]

afterEach(() => {
  vi.restoreAllMocks()
})

test('a document goes through its texts and back', async () => {
  const document = await deserializeKorva([sheet], DefaultMetadata)
  if (!document) throw new Error('not read')
  const { content, metadata, resources } = await serializeDocument(document)
  // A partial match, so the writer may add fields of its own to the sheet.
  expect(content).toMatchObject([sheet])
  expect(metadata).toEqual({ dataStructureVersion: '3', layoutEngineVersion: '5' })
  expect(resources).toEqual(['resources/a.pdf'])
})

test.each([
  ['broken text', '[{', '{}', 'SyntaxError'],
  ['a newer data structure', '[]', '{"dataStructureVersion": "4"}', 'UnsupportedDataStructureError'],
  ['double ids', JSON.stringify(doubled), '{}', 'Error'],
])('tells once why a document cannot be read: %s', async (_, content, metadata, name) => {
  const onError = vi.fn()
  expect(await deserializeKorva(content, metadata, onError)).toBeNull()
  // The outer list holds the calls and the inner one the arguments, so this demands exactly one
  // call with one error.
  expect(onError.mock.calls).toEqual([[expect.objectContaining({ name })]])
})

// The second row starts with a string that holds an escaped quote; a scan that took it for the end
// of the string would misjudge the brackets after it. The last row is 268,435,457 blanks.
test.each([
  ['lists in lists', '['.repeat(1e6)],
  ['lists in objects', `["\\"", ${'{"":['.repeat(2e5)}`],
  ['empty lists', `[${'[],'.repeat(3e6)}[]]`],
  ['numbers', `[${'1,'.repeat(6e6)}1]`],
  ['blanks', ' '.repeat(2 ** 28 + 1)],
])('a text of more %s than any map has is refused before it is parsed', async (_, content) => {
  // One mock gathers three errors: the text as content, as metadata, and in a repair, whose
  // rejection `catch` passes on.
  const onError = vi.fn()
  await deserializeKorva(content, '{}', onError)
  await deserializeKorva('[]', content, onError)
  await fixContent({ contentStr: content }).catch(onError)
  expect(onError.mock.calls.map(String)).toEqual(Array(3).fill('Error: The map is too large.'))
  // The translator throws directly instead of returning a promise, hence the separate check.
  expect(() => translateTemplateTexts(content, String)).toThrow('too large')
})

test('a note may hold any number of brackets and commas', async () => {
  // The repeated piece has five characters, among them a backslash and a quote, so the note is 20
  // million long and full of escapes once it is JSON text.
  const plain = { content: '\\"[{,'.repeat(4e6) }
  const document = await deserializeKorva([{ id: 's', rootTopic: { id: 'r', notes: { plain } } }], '{}')
  expect(document?.sheets[0]?.rootTopic.notes?.text).toHaveLength(plain.content.length)
})

test('a map may hold any number of values that say something', () => {
  // As many values as in the refused row of numbers, but these are strings with content.
  expect(() => requireReadableJson(`[${'"important",'.repeat(6e6)}1]`)).not.toThrow()
})

test('damaged content is repaired where reading fails', async () => {
  // A failed read is logged to the console; the mock keeps that out of the test output.
  vi.spyOn(console, 'error').mockImplementation(() => {})
  expect(await deserializeDocumentWithFix([sheet], {})).toMatchObject({ fixedContent: null })
  // Content may come as a value or as text, and both have to be repairable.
  for (const content of [doubled, JSON.stringify(doubled)]) {
    const { doc, fixedContent } = await deserializeDocumentWithFix(content, '{}')
    expect(doc).toBeNull()
    // Reading the repaired content again proves that the ids no longer clash, and the title shows
    // that the child was kept.
    const repaired = await deserializeKorva(JSON.stringify(fixedContent), '{}')
    expect(repaired?.sheets[0]?.rootTopic.children.map(child => child.title)).toEqual(['Twin'])
  }
  // Text that is not JSON leaves nothing to repair, so both results are null.
  expect(await deserializeDocumentWithFix('[{', '{}')).toEqual({ doc: null, fixedContent: null })
  await expect(fixContent({ contentStr: '[]' })).rejects.toThrow('data exception.')
})

test('new documents get their colors from the theme unless they say otherwise', () => {
  const defaults = { floatingTopicAutoColor: 'follow-color-theme', relationshipAutoColor: 'follow-target-topic' }
  const own = { id: 't', floatingTopicAutoColor: 'none' }
  expect(JSON.parse(withDefaultAutoColor([{ id: 's' }, own]))).toEqual([
    { id: 's', ...defaults },
    { ...defaults, ...own },
  ])
  // A single sheet goes in and comes out without a list around it, and null counts as unset, just
  // like a missing key.
  expect(JSON.parse(withDefaultAutoColor('{"id": "s", "relationshipAutoColor": null}'))).toEqual({
    id: 's',
    ...defaults,
  })
})

test('templates are translated wherever they show text', () => {
  const matrix = (text: string) => ({
    provider: 'org.korva.ui.spreadsheet',
    content: [{ name: 'columns', content: [{ name: 'column', content: text }] }],
  })
  // Called twice: with the identity for the input, and with a "!" added for the expected result.
  // Whatever is not wrapped in `text` has to stay as it is, such as the empty title and the other
  // provider's 'kept'. `filled` stands for the empty lists that translation adds to child topics.
  const content = (text: (text: string) => string, filled: object) => [
    {
      title: text('sheet'),
      relationships: [{ title: text('line') }, { title: '' }],
      rootTopic: {
        title: text('root'),
        labels: [text('label')],
        extensions: [matrix(text('column')), { provider: 'other', content: [{ content: [{ content: 'kept' }] }] }],
        boundaries: [{ title: text('boundary') }],
        children: Object.fromEntries(
          ['attached', 'detached', 'summary', 'callout'].map(kind => [kind, [{ title: text(kind), ...filled }]]),
        ),
      },
    },
  ]
  const translated = translateTemplateTexts(JSON.stringify(content(text => text, {})), text => `${text}!`)
  expect(JSON.parse(translated)).toEqual(content(text => `${text}!`, { labels: [], extensions: [] }))
})
