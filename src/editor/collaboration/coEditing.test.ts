/*
 * Checks editing with others from joining to quitting, with a page and a server that run in the
 * same test. `main` is the shared document on the server: a test writes into it to act as a
 * colleague, and reads it to see what has been stored. `rules` let the server refuse connections,
 * one queued refusal at a time, or make the file read-only. Changes take time both ways, so many
 * expectations poll, and waits that would be long run on a clock that the tests push on.
 */
import { beforeEach, describe, expect, test, vi } from 'vitest'
import { jsonOf, setSharedMapKey, sharedMetadataOf, sharedRecordOf } from '../../collaboration/binding/sharedJson'
import {
  add,
  documentOn,
  editByDelta,
  move,
  remove,
  rename,
  sketchesOf,
} from '../../collaboration/session/team.fixture'
import { contentOf, currentMetadata } from '../hostEntry.fixture'
import { $editable, $lockedObjects } from '../pageState'
import { $collaborativeStatus, $renderCommentThreads, collaborativeActionHandler } from './coEditingState'
import { patiently, startPageAndServer } from './testServer.fixture'

// `log` is needed too: the test of the static share asserts on this mock.
beforeEach(() => {
  for (const level of ['log', 'info', 'error'] as const) vi.spyOn(console, level).mockImplementation(() => {})
})

const soon = <Value>(read: () => Value) => expect.poll(read, patiently)
type World = Awaited<ReturnType<typeof startPageAndServer>>
const stored = ({ main }: World) => sketchesOf(documentOn(main))
/**
 * Holds the history since the start: `[true, false, true]` is a page that joined, lost the
 * connection and got it back.
 */
const onlineStates = ({ page }: World) =>
  page.payloadsOf('OnCollaborationConnectionStatusChange').map(({ online }) => online)

/** Time passes as ever, and `vi.waitUntil` and the test may push it on. */
const takeOverTime = () => vi.useFakeTimers({ shouldAdvanceTime: true, toFake: ['setTimeout', 'clearTimeout', 'Date'] })

test('edits go both ways, undo is the person’s own, and the last edit is written at quitting', async () => {
  const world = await startPageAndServer()
  const { page, main, edit, shown } = world
  await world.join()
  expect(world.attempts).toEqual([
    'doc.file token /api/drive/connection/doc/file?strategy=force&fileType=mindmap',
    'shared.file token /api/drive/connection/shared/file?fileType=mindmap',
  ])
  expect(page.editor().makeUndoHandler()).toBeNull()
  edit(rename('a', 'A'))
  await soon(() => stored(world)).toBe('r(A b)')
  editByDelta(main, rename('b', 'B'))
  await soon(shown).toBe('r(A B)')
  expect(page.editor().$historyHead.value.previous).toBeNull()
  page.command('Undo')
  expect(shown()).toBe('r(a B)')
  const type = (topicId: string, text: string) => {
    const { $editSession } = page.editor().getCurrentSheetState()
    $editSession.next({ kind: 'text-edit', source: 'topic-title', topicId, text, edited: true })
  }
  // The title is unfinished when `Undo` comes. It becomes a step of its own and is taken back at
  // once, which is why `Redo` can bring `typed`.
  type('a', 'typed')
  page.command('Undo')
  expect(shown()).toBe('r(a B)')
  page.command('Redo')
  expect(shown()).toBe('r(typed B)')
  page.command('Undo')

  // The first message can't be parsed and is passed over; the host hears of the second alone.
  for (const message of ['no JSON', '{"type":"renamed"}']) main.broadcastStateless(message)
  await soon(() => page.payloadsOf('OnCollaborationStatelessEvent')).toEqual([{ type: 'renamed' }])

  edit(add('x', 'r'))
  // The root's title is still being typed at quitting. It must reach both the host, as the root
  // title, and the server.
  type('r', 'R')
  await world.quit()
  expect(world.nativePayloadsOf('FlushRootTitle')).toEqual([{ rootTitle: 'R', rootTitleUnedited: false }])
  await soon(() => stored(world)).toBe('R(a B x)')
})

test('undo selects what it brings back, also while a colleague writes', async () => {
  const world = await startPageAndServer()
  await world.join()
  const { page, main, shown } = world
  page.command('SelectTopic', { id: 'a' })
  page.command('Delete')
  await soon(() => stored(world)).toBe('r(b)')
  editByDelta(main, rename('b', 'B'))
  // It has come by then, and isn't shown yet.
  await new Promise(resolve => setTimeout(resolve, 50))
  // The undo meets a change that has arrived but isn't shown. Both must hold afterwards: a is back
  // and selected, and b has the colleague's title.
  page.command('Undo')
  const { $selection } = page.editor().getCurrentSheetState()
  expect([shown(), $selection.value]).toMatchObject(['r(a B)', { topics: ['a'] }])
})

describe('a refusal', () => {
  const reactions = [
    ['private_access_mode', ['OnFileUnavailable'], 2],
    ['file_not_exists', ['OnFileNotFound'], 2],
    ['doc_quarantined', ['OnDocQuarantined'], 2],
    ['collaboration_forbidden', ['InitStaticMapShare'], 1],
    ['password_required', [], 2],
    ['anything else', [], 2],
  ] as const

  test.each(reactions)('%s ends the start', async (reason, events, attempts) => {
    const world = await startPageAndServer()
    world.rules.refusals.push(reason)
    await world.join()
    const heard = world.page.takeEventNames().filter(name => /^(On|Init)/.test(name))
    expect(heard).toEqual([...events, 'InitCollaboration'])
    expect(world.attempts).toHaveLength(attempts)
    await soon(() => world.sockets.clients.size).toBe(attempts - 1)
  })

  test('asks for the password until it is right, and keeps it for that file alone', async () => {
    const world = await startPageAndServer()
    world.rules.refusals.push('password_required', 'password_incorrect')
    // The person's answers, in turn. The first join thus tries the file three times: without a
    // password, with `wrong` and with the right one. The second join sends the right one straight
    // away, and the other file gets none.
    world.rules.passwords.push('wrong', 'r&ght')
    await world.join()
    await world.join()
    world.rules.refusals.push('file_not_exists')
    await world.join({ fileId: 'other' })
    expect(world.nativePayloadsOf('RequestFilePassword')).toEqual([{ incorrect: false }, { incorrect: true }])
    // Connections to the shared file are left out. `&` must arrive as `%26`, or it would end the
    // password within the query.
    const passwords = world.attempts.filter(each => each.startsWith('doc.')).map(each => each.split('password=')[1])
    expect(passwords).toEqual([undefined, 'wrong', 'r%26ght', 'r%26ght', undefined])
  })

  test.each([
    [1, 1],
    [2, 0],
  ])('while a version is restored is waited out once: %i of them', async (count, shownDocuments) => {
    const { page, rules, request, attempts } = await startPageAndServer()
    takeOverTime()
    rules.refusals.push(...Array(count).fill('snapshot_restoring'))
    const start = Date.now()
    page.command('InitCollaboration', request)
    // Each look pushes the clock on by 200 ms, so a wait of five seconds is over after some 25
    // looks. `advanceTimersByTime` answers `vi`, which is truthy, so the condition after it
    // decides.
    await vi.waitUntil(() => vi.advanceTimersByTime(200) && page.payloadsOf('InitCollaboration').length > 0, patiently)
    expect(Date.now() - start).toBeGreaterThanOrEqual(5000)
    // After one refusal, a second try opens the file, which makes three attempts and one shown
    // document. After two, the page gives up with two attempts and shows none.
    expect([page.payloadsOf('InitSheets').length, attempts.length]).toEqual([shownDocuments, 2 + shownDocuments])
  })

  test('at a later connection is answered too, and the page is not online meanwhile', async () => {
    const world = await startPageAndServer()
    await world.join()
    world.rules.refusals.push('password_required')
    world.rules.passwords.push('new')
    world.server.closeConnections('doc.file')
    await soon(() => onlineStates(world)).toEqual([true, false])
    // Made after the connection broke. It is stored once the password has let the page in again,
    // and the refused attempt in between adds no message of its own.
    world.edit(rename('a', 'A'))
    await soon(() => stored(world)).toBe('r(A b)')
    expect(onlineStates(world)).toEqual([true, false, true])

    world.rules.isReadOnly = true
    world.server.closeConnections('doc.file')
    await soon(() => $editable.value).toBe(false)
  })
})

test.each<[string, (world: World) => unknown]>([
  ['has slept', () => vi.setSystemTime(Date.now() + 601_000)],
  ['hears of a restored version', ({ rules }) => rules.refusals.push('snapshot_restoring')],
])('a page that %s takes no deletion for a burial', async (_, miss) => {
  const world = await startPageAndServer()
  await world.join()
  world.edit(add('x', 'a'))
  await soon(() => stored(world)).toBe('r(a(x) b)')
  // The confirmation is on its way before this.
  editByDelta(world.main, rename('b', 'B'))
  await soon(world.shown).toBe('r(a(x) B)')
  takeOverTime()
  world.server.closeConnections('doc.file')
  await soon(() => onlineStates(world)).toEqual([true, false])
  // Both edits are made while the page is cut off, so it learns of them when it returns. The page
  // itself had added x, and still the deletion must hold: `r(B(a))`, not `r(B(a(x)))`.
  for (const edit of [remove('x'), move('a', 'b')]) editByDelta(world.main, edit)
  miss(world)
  // Waits for any change rather than for the right one, so a wrong outcome shows up in the next
  // line instead of as a timeout.
  await vi.waitUntil(() => vi.advanceTimersByTime(50) && world.shown() !== 'r(a(x) B)', patiently)
  expect(world.shown()).toBe('r(B(a))')
})

describe('a session syncs only the editor that it built', () => {
  const openLocalFile = async ({ page, shown }: World) => {
    page.command('Init', { sheets: contentOf('local'), metadata: currentMetadata })
    await soon(shown).toBe('local')
  }

  test('another document ends it, and has its own undo', async () => {
    const world = await startPageAndServer()
    await world.join()
    world.edit(rename('a', 'A'))
    await openLocalFile(world)
    world.edit(rename('root of local', 'changed'))
    world.page.command('Undo')
    await soon(() => world.sockets.clients.size).toBe(0)
    // Neither the rename in the local document nor its undo reaches the server, which still holds
    // the earlier edit of the shared one.
    expect([stored(world), world.shown()]).toEqual(['r(A b)', 'local'])
  })

  test('also while it waits', async () => {
    const world = await startPageAndServer(null)
    // Not awaited yet, so the local file opens while the join is under way. The join must then
    // settle all the same, and its connection close.
    const start = world.join()
    await soon(() => world.attempts).toHaveLength(1)
    await openLocalFile(world)
    await start
    await soon(() => world.sockets.clients.size).toBe(0)
  })

  test('a document that was asked for earlier does not', async () => {
    const world = await startPageAndServer()
    world.page.command('Init', { sheets: contentOf('local'), metadata: currentMetadata })
    await world.join()
    expect(world.shown()).toBe('r(a b)')
  })

  test('a newer file is not shown, and the shown one is not written into it', async () => {
    const world = await startPageAndServer()
    await openLocalFile(world)
    sharedMetadataOf(world.main).set('dataStructureVersion', '4')
    const written = vi.fn()
    // Listens from after the test's own write of the version, so a call would mean that the page
    // has written. That is checked after the sockets are closed, when nothing more can arrive.
    world.main.on('update', written)
    await world.join()
    world.edit(rename('root of local', 'changed'))
    await world.quit()
    await soon(() => world.sockets.clients.size).toBe(0)
    expect(world.page.payloadsOf('OnUnsupportedDataStructure')).toEqual([{ dataStructureVersion: '4' }])
    expect(written).not.toHaveBeenCalled()
  })
})

test.each([
  ['a template’s translation', 'r(a)', { isCreateFromLocal: true }, 'translated_r(translated_a)'],
  ['a map made of Markdown', null, { markdown: '# Plan\n- one\n- two' }, 'Plan(one two)'],
])('%s is written at the start, and is no undo step', async (_, start, request, outcome) => {
  const world = await startPageAndServer(start)
  await world.join(request)
  await soon(() => stored(world)).toBe(outcome)
  // The content comes from the start and not from the person, who must not be able to undo it into
  // an empty or untranslated map.
  expect(world.page.editor().makeUndoHandler()).toBeNull()
})

test('colleagues show and lock, also beside a record without topics, and go with the session', async () => {
  const world = await startPageAndServer()
  await world.join()
  // The server's side speaks for Ann here: it sets the state of its own awareness, which the page
  // gets as a colleague's.
  const tell = (editor: object) => world.main.awareness.setLocalState({ user: { name: 'Ann' }, editor })
  tell({ action: 'edit' })
  await soon(() => $collaborativeStatus.value).toMatchObject([{ name: 'Ann', topics: [] }])
  tell({
    action: 'preedit',
    topics: [
      { type: 'summary', id: 'a' },
      { type: 'image', id: 'b' },
    ],
  })
  await soon(() => $lockedObjects.value).toEqual([{ kind: 'topic', id: 'a', unselectable: true }])
  const names = world.page.payloadsOf('OnCollaboratorChanged').map(users => users.map(({ name }) => name))
  expect(names).toEqual([['Me'], ['Me', 'Ann']])

  world.server.closeConnections('doc.file')
  await soon(() => onlineStates(world)).toEqual([true, false, true])
  await soon(() => [...world.main.awareness.getStates().values()].map(({ user }) => user.name)).toContain('Me')
  await world.quit()
  expect([$collaborativeStatus.value, $lockedObjects.value]).toEqual([[], []])
})

describe('comments', () => {
  const comment = { id: 'c', content: { text: 'Hm' }, createdDate: 1, author: {}, readed: [] }
  const threadOn = (topicId: string, more: object = {}) => ({
    id: topicId,
    anchor: { sheetId: 'sheet', topicId, position: { x: 0, y: 0 } },
    createdDate: 1,
    comments: [comment],
    status: {},
    actions: [],
    ...more,
  })
  // In turn: a topic that doesn't exist, two threads with one id, a thread without comments, one
  // with an unknown field and a resolved one.
  const threads = [
    threadOn('gone'),
    threadOn('note'),
    threadOn('note'),
    threadOn('a', { comments: [] }),
    threadOn('s1', { unknown: 'kept' }),
    threadOn('r', { status: { resolved: true } }),
  ]
  async function worldWith(commentThreads: readonly object[]) {
    const world = await startPageAndServer('r(a(!note) {0-0}sum(s1))')
    setSharedMapKey(sharedRecordOf(world.side), 'commentThreads', commentThreads)
    return { ...world, storedThreads: () => jsonOf(sharedRecordOf(world.side)).commentThreads }
  }

  test('stale threads are deleted, and the open ones have badges on topics of any kind', async () => {
    const world = await worldWith(threads)
    await world.join()
    // The thread on the missing topic, one of the twins and the thread without comments are gone;
    // the unknown field is kept. The resolved thread stays stored but gets no badge.
    await soon(world.storedThreads).toEqual([threads[1], threads[4], threads[5]])
    expect($renderCommentThreads.value).toMatchObject([{ id: 'note', unread: true }, { id: 's1' }])
    collaborativeActionHandler.handleOpenCommentThreadAction({ kind: 'open-comment-thread', threadId: 's1' })
    expect(world.page.payloadsOf('OpenCommentThread')).toEqual([{ comments: [comment] }])
    world.edit(remove('s1'))
    expect($renderCommentThreads.value).toHaveLength(1)
    await world.quit()
    expect($renderCommentThreads.value).toEqual([])
  })

  // A stale thread can be told only with the document's topics and a full reading of the list. If
  // either is lacking, the stored threads must stay as they are, even the stale ones.
  test.each([
    ['the file is refused', threads, ['private_access_mode']],
    ['one of them cannot be read', [...threads, threadOn('a', { createdDate: 'today' })], []],
  ])('none is deleted when %s', async (_, commentThreads, refusals) => {
    const world = await worldWith(commentThreads)
    world.rules.refusals.push(...refusals)
    await world.join()
    await world.quit()
    await soon(() => world.sockets.clients.size).toBe(0)
    expect(world.storedThreads()).toEqual(commentThreads)
  })
})

test('a static share is read-only, follows its refreshes and reports a bad one', async () => {
  const { page, shown } = await startPageAndServer()
  const share = { contentJson: contentOf('first'), metadataJson: '{}' }
  page.command('InitStaticMapShare', share)
  expect(console.log).toHaveBeenCalledWith('InitStaticMapShare', share)
  await soon(shown).toBe('first')
  expect($editable.value).toBe(false)
  // The first is good, the second is JSON without a sheet and the third no JSON. Each of the two
  // bad ones brings a report, and `second` stays shown.
  for (const contentJson of [contentOf('second'), '[]', '{']) {
    page.command('RefreshStaticMapShare', { contentJson, metadataJson: '{}' })
  }
  await soon(() => page.payloadsOf('OnUnarchiveKorvaDocumentFailed')).toHaveLength(2)
  expect(page.payloadsOf('OnUnarchiveKorvaDocumentFailed')).toContainEqual({
    reason: expect.stringMatching(/^SyntaxError:./),
  })
  expect(shown()).toBe('second')

  // An `Init` that fails leaves the page read-only; the next one, which opens, makes it editable.
  page.command('Init', { sheets: '{' })
  await soon(() => page.payloadsOf('OnUnarchiveKorvaDocumentFailed')).toHaveLength(3)
  expect($editable.value).toBe(false)
  page.command('Init', { sheets: contentOf('own'), metadata: currentMetadata })
  await soon(shown).toBe('own')
  expect($editable.value).toBe(true)
})
