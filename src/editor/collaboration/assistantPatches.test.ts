/*
 * Checks that an assistant's results land in a document as steps that can be undone, by sending a
 * page the commands of its host and reading the messages it answers with. `open` starts the page
 * with a local document or one shared through a server. Its helper `patch` applies the difference
 * between the current document and an edited one, and answers the id that `undo` and `canUndo`
 * take. Outcomes are mostly read as sketches: `r(a b)` is the topic r with the children a and b.
 */
import { readFileSync } from 'node:fs'
import { beforeEach, describe, expect, test, vi } from 'vitest'
import { patchBetween } from '../../collaboration/assistant/patchBetween'
import { computeJsonDiff } from '../../collaboration/binding/jsonDelta'
import type { ChatbotToolResult } from '../../collaboration/hostMessages'
import {
  add,
  change,
  documentOf,
  documentOn,
  type Edit,
  editByDelta,
  move,
  remove,
  rename,
  sketchesOf,
} from '../../collaboration/session/team.fixture'
import { deserializeDocumentContent } from '../../document/content/reading/contentReader'
import { serializeDocumentContent } from '../../document/content/writing/contentWriter'
import type { Document } from '../../document/views/document'
import { duplicateSheet, moveSheet } from '../../editing/sheetOperations'
import { contentOf, currentMetadata } from '../hostEntry.fixture'
import type { HostEvents } from '../hostEvents'
import { $lockedObjects } from '../pageState'
import { patiently, startPageAndServer } from './testServer.fixture'

beforeEach(() => {
  for (const level of ['info', 'error'] as const) vi.spyOn(console, level).mockImplementation(() => {})
})

/**
 * Reads anew until the expectation holds or the time in `patiently` is up. The result must be
 * awaited, or the test goes on without it.
 */
const soon = <Value>(read: () => Value) => expect.poll(read, patiently)

async function open(kind: 'local' | 'shared', start: Document = documentOf('r(a b)')) {
  const world = await startPageAndServer(start)
  const { page } = world
  if (kind === 'shared') await world.join()
  else {
    page.command('Init', { sheets: serializeDocumentContent(start).content, metadata: currentMetadata })
    await soon(() => page.payloadsOf('InitSheets')).toHaveLength(1)
  }
  async function ask<Name extends keyof HostEvents>(command: string, payload: object, answer: Name) {
    // The number of earlier answers serves as the request's id and as the place of its own answer:
    // after two answers, the request is 2 and waits for the entry at index 2. It is counted before
    // the command, which may answer at once. Requests of one kind that run side by side get the
    // same number, and so the same answer.
    const count = page.payloadsOf(answer).length
    page.command(command, { requestId: count, ...payload })
    return vi.waitUntil(() => page.payloadsOf(answer)[count], patiently)
  }
  const current = () => page.editor().$doc.value
  const apply = (details: unknown, more: Partial<ChatbotToolResult> = {}) =>
    ask('ApplyChatbotToolEnd', { toolCallId: 'call', details, ...more }, 'ChatbotApplyResult')
  return {
    ...world,
    ask,
    apply,
    current,
    /** Answers the undo item id. */
    async patch(edit: Edit): Promise<string> {
      // The difference is taken from the document as it is at the call, so patches made in turn
      // build on each other.
      const result = await apply(patchBetween(current(), edit(current())))
      if (!result.landed || !result.undoItemId) throw new Error(`The patch is no step: ${JSON.stringify(result)}`)
      return result.undoItemId
    },
    undo: (...undoItemIds: string[]) => ask('ChatbotUndo', { undoItemIds }, 'ChatbotUndoResult'),
    async canUndo(...lists: string[][]) {
      // Each list goes as a message of its own, and the answers are read by position, so the third
      // boolean belongs to the third list.
      const messages = lists.map((undoItemIds, localId) => ({ localId, undoItemIds }))
      const { results } = await ask('ChatbotCanUndoBatch', { messages }, 'ChatbotCanUndoBatchResult')
      return results.map(({ canUndo }) => canUndo)
    },
  }
}

const differenceOf = (a: Document, b: Document) =>
  computeJsonDiff(serializeDocumentContent(a).content, serializeDocumentContent(b).content)

function sample(name: string): Document {
  const read = (file: string) =>
    JSON.parse(readFileSync(new URL(`../../../samples/${name}/${file}`, import.meta.url), 'utf8'))
  return deserializeDocumentContent(read('content.json'), read('metadata.json'))
}

/** Additions, moves and removals in the first sheet, which take boundaries, summaries and relationships along. */
function revised(document: Document): Document {
  const { id: sheetId, rootTopic } = document.sheets[0]!
  const [first = '', second = '', ...others] = rootTopic.children.map(({ id }) => id)
  // The order counts, as each edit gets what the one before has made: `new` must exist before
  // `first` moves into it. With the children a b c d, c is removed and d moves to the front. With
  // a b c, c is both the first and the last of the others; the query finds it gone, and the move
  // is left out.
  const edits: readonly Edit[] = [
    add('new', second, 0),
    change(first, { title: 'Changed', labels: ['new'], fillColor: '#123456' }),
    move(first, 'new'),
    ...others.slice(0, 1).map(remove),
    ...others.slice(-1).map(id => (each: Document) => (each.query({ id }) ? move(id, rootTopic.id, 0)(each) : each)),
    each => duplicateSheet(each, sheetId, text => text)!.ownerDocument,
    each => moveSheet(each, sheetId, { at: 1 })!.ownerDocument,
  ]
  return edits.reduce((before, edit) => edit(before), document)
}

describe.each(['local', 'shared'] as const)('in a %s map', kind => {
  test.each(['plain', 'travel', 'elements'])('a patch makes the sample %s its later version, and back', async name => {
    const world = await open(kind, sample(name))
    const earlier = world.current()
    const later = revised(earlier)
    const id = await world.patch(() => later)
    expect(differenceOf(world.current(), later)).toBeUndefined()
    if (kind === 'shared') await soon(() => differenceOf(documentOn(world.main), later)).toBeUndefined()
    expect(await world.undo(id)).toMatchObject({ undone: true, undoneCount: 1 })
    expect(differenceOf(world.current(), earlier)).toBeUndefined()
  })

  test('steps are taken back only from the top', async () => {
    const world = await open(kind)
    const first = await world.patch(rename('a', 'A'))
    const second = await world.patch(rename('b', 'B'))
    // `second` lies on top of `first`. A list passes if it ends with the top step and keeps the
    // order in which the steps were made. The last three fail: one is turned round, one skips
    // `second`, and one is empty.
    expect(await world.canUndo([first, second], [second], [second, first], [first], [])).toEqual([
      true,
      true,
      false,
      false,
      false,
    ])
    world.edit(add('x', 'r'))
    expect(await world.undo(second)).toMatchObject({ undone: false, undoneCount: 0 })
    world.page.command('Undo')
    const reports = world.page.payloadsOf('ChatbotUndoStackChanged').length
    // The list is worked off from its end: `second` and `first` are undone, then the unknown id
    // stops it. So `undone` is false although two steps are gone, and each of these has sent a
    // report of the changed stack.
    expect(await world.undo('unknown', first, second)).toMatchObject({ undone: false, undoneCount: 2 })
    expect(world.page.payloadsOf('ChatbotUndoStackChanged')).toHaveLength(reports + 2)
    expect(world.shown()).toBe('r(a b)')
    // Redo brings back the title A, but the step no longer answers to its former id.
    world.page.command('Redo')
    expect([world.shown(), await world.canUndo([first])]).toEqual(['r(A b)', [false]])
  })

  test.each<[string, string, readonly Edit[], string]>([
    ['a topic that one moves is there once after the other', 'r(a b)', [move('b', 'a'), add('x', 'r')], 'r(a b x)'],
    ['what each adds to one topic stays', 'r(a(a1))', [add('x', 'a'), add('y', 'a', 0)], 'r(a(y a1 x))'],
    ['a topic stays that leaves a branch which moves', 'r(a(a1) b)', [move('a1', 'b'), move('a', 'b')], 'r(b(a a1))'],
    [
      'what one adds to a topic goes along when the other moves it',
      'r(a b)',
      [move('a', 'b'), document => add('y', 'b')(add('x', 'a')(document))],
      'r(b(y a(x)))',
    ],
    ['a new title stays where the other adds a topic', 'r(a)', [rename('a', 'A'), add('x', 'a')], 'r(A(x))'],
    ['what one removes stays away', 'r(a(a1) b)', [remove('a1'), add('x', 'r')], 'r(a b x)'],
  ])('of two patches that were made at the same time, %s', async (_, start, edits, outcome) => {
    const { apply, current, shown } = await open(kind, documentOf(start))
    // Both are made from the same start before either is applied, so the second knows nothing of
    // the first. In the third case, the patch that moves a was made when a1 was still in it, and
    // yet a1 must stay in b, where the first patch has put it.
    const patches = edits.map(edit => patchBetween(current(), edit(current())))
    for (const patch of patches) expect(await apply(patch)).toMatchObject({ landed: true })
    expect(shown()).toBe(outcome)
  })

  test('a title that is being typed outlasts the undo of a patch', async () => {
    const { page, patch, undo, shown } = await open(kind)
    const id = await patch(rename('a', 'A'))
    const { $editSession } = page.editor().getCurrentSheetState()
    $editSession.next({ kind: 'text-edit', source: 'topic-title', topicId: 'b', text: 'typed', edited: true })
    await undo(id)
    page.command('FinishEditingTitle')
    expect(shown()).toBe('r(a typed)')
  })

  test('a bad result gets its reason and changes nothing', async () => {
    const { apply, current } = await open(kind)
    const before = current()
    // A patch that would land. The cases that spread it differ from it in one property, so the
    // refusal is due to that one.
    const good = patchBetween(before, rename('a', 'A')(before))
    const decoration = (id: string) => ({
      clientAction: { type: 'set_topic_decoration', payload: { kind: 'sticker', topicIds: [id] } },
    })
    const cases: readonly (readonly [string, unknown, Partial<ChatbotToolResult>?])[] = [
      ['ApplyFailed', null],
      ['VersionTooNew', { ...good, protocolVersion: 3 }],
      ['ApplyFailed', { ...good, rolledBack: true }],
      ['ApplyTimeout', good, { commitDeadlineEpochMs: Date.now() - 1 }],
      ['UnsupportedChannel', { clientAction: { type: 'dance' } }],
      ['ApplyFailed', { ...good, documentPatch: {} }],
      ['ApplyFailed', { ...good, patchElements: { full: {}, shallow: {} } }],
      ['ApplyFailed', decoration('a')],
      ['ApplyFailed', decoration('sheet'), { stagedResources: ['cat.svg'] }],
      ['ApplyFailed', { clientAction: { type: 'switch_sheet', payload: { sheetId: 'a' } } }],
    ]
    for (const [dropReason, details, more] of cases) {
      expect(await apply(details, more), JSON.stringify(details)).toMatchObject({ landed: false, dropReason })
    }
    // The very same object, so no case has put even an equal copy in its place.
    expect(current()).toBe(before)
    // The action that failed above lands once the file is staged, which shows that the missing
    // file was the reason. The file's name ends up in the topic's image source.
    expect(await apply(decoration('a'), { stagedResources: ['cat.svg'] })).toMatchObject({ landed: true })
    expect(current().query({ id: 'a' })?.asTopic()).toMatchObject({ title: 'a', imageSource: 'zuq:resources/cat.svg' })
  })

  test('the context names the sheet, the selection and the state', async () => {
    const { page, ask } = await open(kind)
    page
      .editor()
      .getCurrentSheetState()
      .$selection.next({ kind: 'topics', topics: ['b'] })
    const context = await ask('GetChatbotContext', {}, 'ChatbotContextResult')
    expect(context).toMatchObject({ sheetId: 'sheet', selectedTopicIds: ['b'] })
    expect(context).toHaveProperty(kind === 'local' ? 'localDocument.content.0.id' : 'stateVector.0')
  })
})

test('a result turns to the sheet that it names', async () => {
  const { page, apply, current } = await open('local')
  const later = duplicateSheet(current(), 'sheet', text => text)!
  const shownId = () => page.editor().$currentSheetId.value
  await apply({ ...patchBetween(current(), later.ownerDocument), focusSheetId: later.id })
  expect(shownId()).toBe(later.id)
  const result = await apply({ clientAction: { type: 'switch_sheet', payload: { sheetId: 'sheet' } } })
  expect([result.landed, shownId()]).toEqual([true, 'sheet'])
})

test('undoing a step whose topic a colleague has deleted leaves the person’s own edit', async () => {
  const world = await open('shared')
  world.edit(rename('b', 'B'))
  const id = await world.patch(rename('a', 'A'))
  // The colleague's deletion is made on the server's document, so the rename must have arrived
  // there first.
  await soon(() => documentOn(world.main).query({ id: 'a' })?.asTopic()?.title).toBe('A')
  editByDelta(world.main, remove('a'))
  await soon(world.shown).toBe('r(B)')
  await world.undo(id)
  expect(world.shown()).toBe('r(B)')
  // The next undo reaches the person's own rename of b, so the patch's step doesn't stand in its
  // way.
  world.page.command('Undo')
  expect(world.shown()).toBe('r(b)')
})

test('undoing a patch leaves what a colleague has written into the same topic since', async () => {
  const world = await open('shared')
  const id = await world.patch(add('x', 'a'))
  await soon(() => sketchesOf(documentOn(world.main))).toBe('r(a(x) b)')
  editByDelta(world.main, rename('a', 'A'))
  await soon(world.shown).toBe('r(A(x) b)')
  // Takes away x, which the patch added, and leaves the title A, which came later from the
  // colleague.
  await world.undo(id)
  expect(world.shown()).toBe('r(A b)')
})

test('a patch that removes what a colleague is working on is dropped', async () => {
  const { apply, current, shown } = await open('shared', documentOf('r(a(b) c)'))
  // The lock is on b, which sits in a. Removing a would take it along and is refused, while c is
  // free.
  $lockedObjects.next([{ kind: 'topic', id: 'b', unselectable: true }])
  const without = (id: string) => apply(patchBetween(current(), remove(id)(current())))
  expect(await without('a')).toMatchObject({ landed: false, dropReason: 'ApplyFailed' })
  expect(await without('c')).toMatchObject({ landed: true })
  expect(shown()).toBe('r(a(b))')
})

test('a result for a map that is replaced while it waits is dropped', async () => {
  const { page, apply, current, shown } = await open('local')
  const details = { documentPatch: { metadata: { note: 'new' } }, patchElements: { full: {}, shallow: {} } }
  const again = { ...details, documentPatch: { metadata: { note: 'newer' } } }
  // As soon as the first result has set `note`, another document is opened, while the second
  // result is still waiting.
  const former = page.editor().$doc.subscribe(({ metadataKeys }) => {
    if (metadataKeys.includes('note')) page.command('Init', { sheets: contentOf('other'), metadata: currentMetadata })
  })
  void apply(details)
  void apply(again)
  // Read from the messages rather than from `apply`, as both calls wait for the same place among
  // the answers.
  await soon(() => page.payloadsOf('ChatbotApplyResult')).toMatchObject([
    { landed: true },
    { dropReason: 'DocumentChanged' },
  ])
  former.unsubscribe()
  expect([shown(), current().metadataFor('note')]).toEqual(['other', ''])
})
