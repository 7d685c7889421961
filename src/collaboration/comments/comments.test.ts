/*
 * Tests comments from badge to storage: how badges, drag previews and drop outlines are composed,
 * what a click does, how records are read and written, and which threads a filter lets pass. The
 * view and click tests share one sketched map with two threads, and expected coordinates are given
 * relative to the anchor point of topic 'a'. Clicks run through a real chain of request handlers
 * with mocked actions. The record tests build raw JSON from one minimal thread and override single
 * fields.
 */
import { expect, test, vi } from 'vitest'
import * as Y from 'yjs'
import type { EditContext } from '../../editing/context/editContext'
import type { EditRequest } from '../../editing/context/editRequest'
import { contextOf, figureOf } from '../../editing/context/sketch.fixture'
import { makeExtendedHitTester, makeRequestHandlerForHitTestingByAiming } from '../../interaction/handling/hitTesting'
import { chainRequestHandlers } from '../../interaction/handling/requestHandler'
import type { LayoutInstruments } from '../../layout/engine/instruments'
import { jsonOf, setSharedMapKey, sharedRecordOf } from '../binding/sharedJson'
import {
  makeSupportingViewComposerForCommentDragPreviews,
  makeSupportingViewComposerForCommentDroppingTopics,
  makeSupportingViewComposerForComments,
} from './badges'
import {
  makeHitTesterForComment,
  makeRequestHandlerForInsertingCommentsBySingleTapping,
  makeRequestHandlerForOpeningCommentBySingleTapping,
} from './commentGestures'
import { deserializeSharedDoc } from './commentRecords'
import { applySharedDelta, computeSharedDiff } from './commentWriting'
import { type CommentFilter, filterCommentThreadsBy } from './shownThreads'

/**
 * Topic 'hidden' has no badge in this sketch, which lets the first test show that its thread is
 * left out.
 */
const context = contextOf('r(a b+(hidden))')
const sheetFigure = figureOf(context)
const { x, y } = sheetFigure.topicFigureByTopicId.get('a')!.anchorPoint
/**
 * The thread on 'hidden' comes first, so a badge composer or hit tester has to get past it to
 * reach the one on 'a'. The badge of 'a' is centred 100 to the right of the topic's anchor point.
 */
const commentThreads = ['hidden', 'a'].map(id => ({
  id,
  parentTopicId: id,
  position: { x: 100, y: 0 },
  unread: false,
  resolved: false,
  commentsCount: 120,
}))
/**
 * Text gets a fixed size, so the expected places don't depend on fonts.
 */
const layoutInstruments = { measureText: () => ({ width: 15, height: 16 }) } as unknown as LayoutInstruments
const input = { ...context, sheetFigure, commentThreads, layoutInstruments }

test('a badge keeps its size on the screen around its place, and counts to 99', () => {
  // At zoom 0.5 the badge is scaled by 2. Half its size, 17.5 by 14, thus becomes 35 by 28 in
  // content units, which is taken off the centre at x + 100 and y. The list has one entry, so the
  // match also fails if 'hidden' gets a badge.
  expect(makeSupportingViewComposerForComments()({ ...input, zoomScale: 0.5 }).views).toMatchObject([
    {
      id: 'comment-thread:a',
      transform: { a: 2, tx: x + 100 - 35, ty: y - 28 },
      subviews: [{ type: 'image' }, { content: [{ text: '99' }], x: 8, y: 7 }],
    },
  ])
})

test('a badge has a shadow of its own, another in a dark scheme', () => {
  const shadowIn = (isDarkScheme: boolean) => {
    const [badge] = makeSupportingViewComposerForComments()({ ...input, isDarkScheme }).views ?? []
    return badge?.type === 'group' ? badge.subviews[0]?.shadow : null
  }
  // Only the second, wider shadow differs between the schemes.
  expect([shadowIn(false), shadowIn(true)]).toMatchObject([
    [{ blur: 2 }, { blur: 10 }],
    [{ blur: 2 }, { blur: 6 }],
  ])
})

test('a dragged badge has a preview under the pointer, and the topic below it a faint outline', () => {
  // The pointer has moved 10 to the right, so the preview's centre goes from x + 100 to x + 110.
  // Without a zoom scale half the badge's width is 17.5.
  const way = { startPoint: { x: 1, y: 1 }, currentPoint: { x: 11, y: 1 } }
  const data = { commentThreadId: 'a', ...way, possibleDrop: { topicId: 'b' } }
  const editSession = { kind: 'custom', customKind: 'comment-drag-drop', data } as const
  expect(makeSupportingViewComposerForCommentDragPreviews()({ ...input, editSession })).toMatchObject({
    cursor: 'grabbing',
    views: [{ id: 'comment-thread-preview:a', transform: { tx: x + 110 - 17.5 } }],
  })
  expect(makeSupportingViewComposerForCommentDroppingTopics()({ ...input, editSession }).views).toMatchObject([
    { id: 'topic-outline-for-comment-dropping:b', opacity: 0.5 },
  ])
})

/**
 * Plays one whole click. Each request gets the context that the one before it left, which is how
 * the target found on 'reach' or set on 'tap' gets to 'singleTap'.
 */
function click(start: EditContext, point: { x: number; y: number }) {
  const actions = {
    handleInsertCommentThreadAction: vi.fn(() => ({ commentThreadId: 'new' })),
    handleMoveCommentThreadAction: vi.fn(),
    handleOpenCommentThreadAction: vi.fn(),
  }
  // Hit testing stands first because both other handlers depend on the pointer target or on what
  // replaces it.
  const handle = chainRequestHandlers([
    makeRequestHandlerForHitTestingByAiming(makeExtendedHitTester([makeHitTesterForComment()])),
    makeRequestHandlerForInsertingCommentsBySingleTapping(actions),
    makeRequestHandlerForOpeningCommentBySingleTapping(actions),
  ])
  // No zoom scale is given, so the insertion handler counts with 1.
  const options = { sheetFigure, commentThreads }
  const requests = ['reach', 'tap', 'singleTap'].map(kind => ({ kind, ...point }) as EditRequest)
  return { ...actions, context: requests.reduce((before, request) => handle(request, before, options), start) }
}

// The hit area is 40 wide around a centre at 100 and so ends at 120: 119 is inside, 121 outside.
test.each([
  [119, 1],
  [121, 0],
])('a tap %i beside the topic opens %i threads', (distance, count) => {
  expect(click(context, { x: x + distance, y }).handleOpenCommentThreadAction).toHaveBeenCalledTimes(count)
})

test('a tap that starts a thread does not open it', () => {
  // The tap is placed so that adding the tip's offset of (10, -11) lands exactly on the anchor
  // point of 'a'. The inserted position relative to that topic is then (0, 0).
  const after = click(
    { ...context, editSession: { kind: 'custom', customKind: 'comment-creation' } },
    { x: x - 10, y: y + 11 },
  )
  expect(after.handleInsertCommentThreadAction.mock.calls).toMatchObject([
    [{ parentTopicId: 'a', position: { x: 0, y: 0 } }],
  ])
  // The same click also sends a 'singleTap', at a time when the edit session is over. The mark on
  // the new pointer target is what holds it back.
  expect(after.handleOpenCommentThreadAction).not.toHaveBeenCalled()
  expect(after.context.editSession).toBeNull()
})

/**
 * The null topic is there to be read as absent.
 */
const anchor = { sheetId: 's', topicId: null, position: { x: 0, y: 0 } }
const action = { id: 'a', createdDate: 1, author: {}, type: 'pin', payload: 'top' }
/**
 * The given fields come last and so replace the defaults, each as a whole: a new `anchor` isn't
 * merged with the old one.
 */
const threadWith = (fields: object) => ({
  commentThreads: [{ id: 't', anchor, createdDate: 1, comments: [], status: {}, actions: [action], ...fields }],
})

test('an unknown action is read as reserved, and null as absent', () => {
  const [thread] = deserializeSharedDoc(threadWith({})).commentThreads
  // Keys are compared by name, since `toEqual` would take a member that is undefined for an absent
  // one.
  expect([thread?.actions[0]?.type, Object.keys(thread?.anchor ?? {})]).toEqual(['reserved', ['sheetId', 'position']])
})

// Each row spoils a single value, and the message names the expected type and the value found. A
// resolved state of 1 fails too, as nothing is converted.
test.each([
  [{ actions: [{ ...action, payload: true }] }, 'Not a JSON string: true'],
  [{ anchor: { ...anchor, position: { x: 1 } } }, 'Not a point object: {"x":1}'],
  [{ comments: {} }, 'Not a JSON array: {}'],
  [{ status: { resolved: 1 } }, 'Not a boolean: 1'],
])('a thread with %j cannot be read', (fields, message) => {
  expect(() => deserializeSharedDoc(threadWith(fields))).toThrow(message)
})

const commentBy = (author: object) => ({ id: 'c', content: {}, createdDate: 1, author, readed: [] })

test('a thread is written without its empty optional values', () => {
  const side = new Y.Doc()
  // The delta below starts from a record with an empty thread list, so the side document must hold
  // just that before the delta is applied.
  setSharedMapKey(sharedRecordOf(side), 'commentThreads', [])
  const comments = [commentBy({ korvaId: 'me', clientId: 0, name: '' })]
  // Reading keeps the empty texts, the zero and the false of this record; they are dropped only
  // when it is written.
  const record = deserializeSharedDoc({
    ...threadWith({ anchor: { ...anchor, topicId: '' }, comments, actions: [], status: { resolved: false } }),
    settings: { unreadCommentSetting: [{ korvaId: 'me', filter: '' }] },
  })
  applySharedDelta(side, computeSharedDiff({ commentThreads: [] }, record)!)
  const stored = jsonOf(sharedRecordOf(side))
  // The status comes back as an empty object because `resolved: false` is left out. The undefined
  // topicId here stands for a missing key, which `toEqual` accepts.
  expect(stored).toEqual({
    ...threadWith({ anchor: { ...anchor, topicId: undefined }, comments: [commentBy({ korvaId: 'me' })], actions: [] }),
    settings: { unreadCommentSetting: [{ korvaId: 'me' }] },
  })
  // Both sides are compared in their written form, so the empty values still present in `record`
  // make no difference.
  expect(computeSharedDiff(deserializeSharedDoc(stored), record)).toBeNull()
})

// Empty and resolved threads are hidden unless asked for, while the two `only` options narrow the
// result further.
test.each<[CommentFilter, string, string]>([
  [{}, 'sheet', 'mine theirs'],
  [{ showsEmpty: true, showsResolved: true }, 'sheet', 'mine theirs empty resolved'],
  [{ onlyOwn: true }, 'sheet', 'mine'],
  [{ onlyCurrentSheet: true }, 'another', ''],
])('the filter %j on %s lets pass: %s', (filter, sheetId, ids) => {
  // By default a thread has a comment by 'you', so that only 'mine' counts as written in by 'me'.
  const usual = { anchor: { ...anchor, sheetId: 'sheet' }, comments: [commentBy({ korvaId: 'you' })] }
  // 'orphan' goes back to the sheet id 's', which the document doesn't have. It is missing from
  // every expected result, even from the row that shows both empty and resolved threads.
  const threads = [
    { id: 'mine', comments: [commentBy({ korvaId: 'me' })] },
    { id: 'theirs' },
    { id: 'empty', comments: [] },
    { id: 'resolved', status: { resolved: true } },
    { id: 'orphan', anchor },
  ].flatMap(fields => deserializeSharedDoc(threadWith({ ...usual, ...fields })).commentThreads)
  const passed = filterCommentThreadsBy(threads, context.sheet.ownerDocument, sheetId, 'me', filter)
  // Joining the ids also checks that filtering keeps the order of the threads.
  expect(passed.map(({ id }) => id).join(' ')).toBe(ids)
})
