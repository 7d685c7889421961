/*
 * Puts documents of extreme depth through reading, editing, copying, saving and mending, to show
 * that none of these fails on nesting. The first test nests topics, the second nests extension
 * content and metadata. Both build their input without recursion, and their edits start from the
 * same `document`, whose content stays as it was after each commit.
 */
import { expect, test } from 'vitest'
import { isStructurallyEqual } from '../basics/equality'
import { fixContent, serializeDocument } from './content/documentTexts'
import { deserializeDocumentContent } from './content/reading/contentReader'
import { exportElementContent } from './content/writing/elementExport'
import type { Document } from './views/document'
import { allTopicsWithin } from './views/queries/traversal'

/**
 * Code that called itself once or more per level would risk exhausting the call stack at this
 * depth.
 */
const DEPTH = 10_000

function chainOfTopics() {
  // Built from the innermost topic outwards, `t9999` up to the root `t0`. Each topic but the last
  // has one child and a boundary around it.
  let topic: object = { id: `t${DEPTH - 1}` }
  for (let level = DEPTH - 2; level >= 0; level--) {
    topic = { id: `t${level}`, children: { attached: [topic] }, boundaries: [{ id: `b${level}`, range: '(0,0)' }] }
  }
  return [{ id: 'sheet', rootTopic: topic }]
}

const topicIn = (document: Document, id: string) => {
  const topic = document.query({ id })?.asTopic()
  if (!topic) throw new Error(`No topic ${id}`)
  return topic
}
const countTopics = (document: Document) => [...allTopicsWithin(document.sheets.map(sheet => sheet.rootTopic))].length

test('a chain of ten thousand topics is read, edited, copied, moved, saved and mended like any other', async () => {
  const content = chainOfTopics()
  const document = deserializeDocumentContent(content, {})
  expect(countTopics(document)).toBe(DEPTH)

  const renamed = topicIn(document, `t${DEPTH - 1}`)
    .asMutable()
    .attrs({ title: 'the last' })
    .commit()
  expect(renamed.isFoldedInZone).toBe(false)
  const { content: saved, metadata } = await serializeDocument(renamed.ownerDocument)
  const again = deserializeDocumentContent(saved, metadata)
  expect(topicIn(again, renamed.id).title).toBe('the last')
  expect(exportElementContent(again, 'sheet')).not.toBeNull()
  expect(await fixContent({ content })).toHaveLength(1)

  // The ids `t1` to `t9999`: all but the root, each one nested in the one before.
  const everything = Array.from({ length: DEPTH - 1 }, (_, index) => ({ id: `t${index + 1}` }))
  const selection = document.queryList(everything).asTopics()
  expect(selection?.flattenClone().topics).toHaveLength(DEPTH - 1)
  // Nested selections must not be pasted twice: 10,000 topics plus the 9,999 copied ones make
  // 19,999.
  const pasted = topicIn(document, 't0').asMutable().addChildren(document.queryList(everything).clone()).commit()
  expect(countTopics(pasted.ownerDocument)).toBe(2 * DEPTH - 1)
  const moved = topicIn(document, 't5000')
    .asMovable({ parent: { id: 't1' }, at: 0 })
    ?.move()
  // `t5000` goes in at index 0, ahead of the child `t2` that was there.
  expect(moved?.parentTopic?.children.map(({ id }) => id)).toEqual(['t5000', 't2'])
  expect(topicIn(document, 't1').asRemovable()?.remove().children).toEqual([])
})

test('extensions and metadata that are nested as deep go through every edit and every file', async () => {
  // Repeating the opening and closing texts gives the depth, with `"x"` innermost.
  const nested = (opening: string, closing: string) => JSON.parse(`${opening.repeat(DEPTH)}"x"${closing.repeat(DEPTH)}`)
  const extensions = [{ provider: 'odd', content: nested('{"a":[null,', ']}') }]
  const content = [{ id: 'sheet', extensions, rootTopic: { id: 'root', extensions } }]
  const document = deserializeDocumentContent(content, { ...nested('{"text":"t","a":', '}'), own: 'kept' })
  const stored = topicIn(document, 'root').internalElement.extensions
  const revise = (extension: object) =>
    topicIn(document, 'root').asMutable().extensionBy('odd', extension).commit().ownerSheet.revisionId
  // The stored content was given with a null at the head of each list. The same content without
  // them must count as no change, whereas another key must give a new revision.
  expect(revise({ content: nested('{"a":[', ']}') })).toBe(document.sheets[0]?.revisionId)
  expect(revise({ content: nested('{"b":[', ']}') })).not.toBe(document.sheets[0]?.revisionId)

  const copied = document.asMutable().addSheets(document.sheets[0]!.clone()).commit()
  const { content: saved, metadata } = await serializeDocument(copied)
  const again = deserializeDocumentContent(saved, metadata)
  for (const { rootTopic } of again.sheets) {
    expect(isStructurallyEqual(rootTopic.internalElement.extensions, stored)).toBe(true)
  }
  expect(again.metadataFor('own')).toBe('kept')
  expect(again.metadataKeys).toEqual(expect.arrayContaining([...document.metadataKeys]))
  expect(await fixContent({ content })).toHaveLength(1)
})
