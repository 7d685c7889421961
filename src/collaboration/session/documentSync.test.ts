import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import * as Y from 'yjs'
import { TopicBuilder } from '../../document/commands/builders/topicBuilder'
import { relationship, summary, topic } from '../../document/commands/testDocument.fixture'
import type { Document } from '../../document/views/document'
import {
  readUnbalancedRightCount,
  UNBALANCED_MAP_EXTENSION,
  unbalancedMapExtensionFor,
} from '../../document/views/unbalancedMap'
import { deleteSheet, duplicateSheet, moveSheet } from '../../editing/sheetOperations'
import { patchBetween } from '../assistant/patchBetween'
import { listAt } from '../binding/elements'
import { makeMainDocument } from '../binding/mainDocument'
import { applyDocumentPatchToSharedDocument } from '../binding/patchWriting'
import {
  fillMainDocument,
  insertIntoSharedList,
  readMainDocument,
  setSharedMapKey,
  sharedContentOf,
  sharedMetadataOf,
} from '../binding/sharedJson'
import {
  add,
  change,
  documentOf,
  documentOn,
  type Edit,
  editByDelta,
  join,
  move,
  remove,
  rename,
  serverWith,
  settle,
  sketchesOf,
  topicIn,
} from './team.fixture'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

function teamOn(start: Document | string) {
  const server = serverWith(start)
  const pages = [join(server, 1), join(server, 2), join(server, 3)] as const
  /** What all have when they have talked. */
  function agreed(): string {
    settle(server, pages)
    const sketch = sketchesOf(documentOn(server))
    for (const page of pages) expect(page.sketch()).toBe(sketch)
    return sketch
  }
  return { server, ann: pages[0], bob: pages[1], pages, agreed }
}

const relate =
  (source: string, target: string): Edit =>
  ({ sheets: [sheet] }) =>
    sheet!
      .asMutable()
      .addRelationships([relationship(`${source}>${target}`, source, target)])
      .commit().ownerDocument

const sumUp =
  (parentId: string, child = 0): Edit =>
  document =>
    topicIn(document, parentId)
      .asMutable()
      .addSummaries([summary(topic('sum'), child, child)])
      .commit().ownerDocument

/** How many main topics of a map stand on the right. */
const onTheRight =
  (count: number): Edit =>
  document =>
    topicIn(document, 'r').asMutable().extensionBy(UNBALANCED_MAP_EXTENSION, unbalancedMapExtensionFor(count)).commit()
      .ownerDocument

type Case = readonly [name: string, start: string, ann: readonly Edit[], bob: readonly Edit[], outcome: string]

describe('an edit that waits while a colleague’s arrives', () => {
  test.each<Case>([
    ['renames the topic that was meant', 'r(a b c)', [rename('c', 'C')], [add('x', 'r', 0)], 'r(x a b C)'],
    ['follows its topic', 'r(a b)', [rename('b', 'B')], [move('b', 'a')], 'r(a(B))'],
    ['inserts behind the nearest sibling left', 'r(a b c)', [add('x', 'r', 2)], [remove('b')], 'r(a x c)'],
    ['deletes the topic that was meant', 'r(a b c)', [remove('b')], [add('x', 'r', 0)], 'r(x a c)'],
    [
      'moves the branch as it is now',
      'r(a(a1) b)',
      [rename('a', 'A'), move('a', 'b')],
      [rename('a1', 'A1'), add('a2', 'a')],
      'r(b(A(A1 a2)))',
    ],
    ['skips a change to what is gone', 'r(a b)', [rename('a', 'A'), add('x', 'a')], [remove('a')], 'r(b)'],
    ['skips a move into what is gone', 'r(a b)', [move('a', 'b')], [remove('b')], 'r(a)'],
    ['skips a move into its own branch', 'r(a b)', [move('a', 'b')], [move('b', 'a')], 'r(a(b))'],
    ['turns parent and child around', 'r(a(b))', [move('b', 'r'), move('a', 'b')], [rename('a', 'A')], 'r(b(A))'],
  ])('%s', (_, start, waiting, arriving, outcome) => {
    const { ann, bob, agreed } = teamOn(start)
    bob.write(...arriving)
    bob.exchange()
    ann.receive()
    for (const edit of waiting) ann.edit(edit)
    expect(agreed()).toBe(outcome)
  })

  test('finds markers, extensions and style properties by name, and replaces other lists whole', () => {
    const extend =
      (provider: string, content: string | null): Edit =>
      document =>
        topicIn(document, 'a')
          .asMutable()
          .extensionBy(provider, content === null ? null : { content })
          .commit().ownerDocument
    const start = change('a', { markers: ['m1', 'm2'], labels: ['l1', 'l2'], fillColor: '#111111' })(documentOf('r(a)'))
    const { ann, bob, agreed } = teamOn(extend('second', '2')(extend('first', '1')(start)))
    bob.write(change('a', { markers: ['m0', 'm1', 'm2'], labels: ['l0', 'l1', 'l2'], lineColor: '#222222' }))
    bob.write(extend('first', null))
    bob.exchange()
    ann.receive()
    ann.edit(change('a', { markers: ['m1', 'm3'], labels: ['l1'], fillColor: null }))
    ann.edit(extend('second', 'two'))
    agreed()
    const topic = topicIn(bob.$doc.value, 'a')
    expect(topic).toMatchObject({ markers: ['m0', 'm1', 'm3'], labels: ['l1'], fillColor: null, lineColor: '#222222' })
    expect([topic.extensionBy('first'), topic.extensionBy('second')?.content]).toEqual([null, 'two'])
  })
})

describe('edits that cross', () => {
  test.each<Case>([
    ['deleting the last child spares a new one', 'r(a(a1))', [remove('a1')], [add('x', 'a')], 'r(a(x))'],
    ['two first children both stay', 'r(a)', [add('x', 'a')], [add('y', 'a')], 'r(a(y x))'],
    ['a title in a moved branch stays', 'r(a(a1) b)', [rename('a1', 'A1')], [move('a', 'b')], 'r(b(a(A1)))'],
    [
      'a child in a moved branch stays',
      'r(a(a1) b)',
      [add('x', 'a'), add('y', 'x')],
      [move('a', 'b')],
      'r(b(a(a1 x(y))))',
    ],
    ['of two moved into each other, the later goes back', 'r(t q)', [move('t', 'q')], [move('q', 't')], 'r(t(q))'],
    ['a move into what is deleted goes back', 'r(p(t) q)', [move('t', 'q')], [remove('q')], 'r(p(t))'],
    ['or to the root', 'r(p(t) q)', [move('t', 'q'), remove('p')], [remove('q')], 'r(t)'],
    ['deleting a branch wins over work in it', 'r(a b)', [add('x', 'a'), rename('a', 'A')], [remove('a')], 'r(b)'],
    ['of two moves of one topic, one wins', 'r(t(u) a b)', [move('t', 'a')], [move('t', 'b')], 'r(a(t(u)) b)'],
    [
      'a range past the last child is lowered',
      'r(a b c [0-2] {1-2}sum(s1))',
      [remove('a')],
      [remove('b')],
      'r(c [0-0] {0-0}sum(s1))',
    ],
    [
      'a branch that two have moved keeps its summary',
      'r(t(u {0-0}sum) a b)',
      [move('t', 'a')],
      [move('t', 'b')],
      'r(a(t(u {0-0}sum)) b)',
    ],
  ])('%s', (_, start, annsEdits, bobsEdits, outcome) => {
    const { ann, bob, agreed } = teamOn(start)
    ann.write(...annsEdits)
    bob.write(...bobsEdits)
    bob.exchange()
    expect(agreed()).toBe(outcome)
  })

  test('a write that was skipped while its topic was buried lands when the topic returns', () => {
    const { ann, bob, pages, agreed } = teamOn('r(a b)')
    const carl = pages[2]
    bob.write(add('x', 'a'))
    bob.exchange()
    ann.exchange()
    ann.sync.flush()
    carl.write(move('a', 'b'))
    carl.exchange()
    ann.receive()
    ann.write(rename('x', 'X'), add('y', 'x'))
    ann.sync.flush()
    expect(ann.sketch()).toBe('r(b(a))')
    expect(agreed()).toBe('r(b(a(X(y))))')
  })

  test.each<[string, Edit]>([
    ['moves', move('a', 'b')],
    ['deletes, and brings back,', remove('a')],
  ])('a new note that is written on stays in a branch that a colleague %s meanwhile', (_, edit) => {
    const { ann, bob, agreed } = teamOn('r(a(a1) b)')
    for (const text of ['Buy', 'Buy bread']) bob.write(change('a1', { notes: { text, html: null } }))
    bob.exchange()
    ann.write(edit)
    agreed()
    ann.history().undo()
    agreed()
    expect(topicIn(ann.$doc.value, 'a1').notes?.text).toBe('Buy bread')
  })

  const longText = 'Buy bread and milk. '.repeat(1000)

  test.each<[string, readonly Edit[], string | undefined]>([
    ['what somebody who has left wrote into it stays', [], `${longText}!`],
    ['its deletion stays', [change('t', { notes: null })], undefined],
  ])('when a colleague moves an earlier version of a long note, %s', (_, annsEdits, outcome) => {
    const { server, ann, bob, pages, agreed } = teamOn('r(t a)')
    const carl = pages[2]
    ann.write(change('t', { notes: { text: longText, html: null } }))
    agreed()
    carl.write(move('t', 'a'))
    bob.write(change('t', { notes: { text: `${longText}!`, html: null } }))
    settle(server, [ann, bob])
    ann.write(...annsEdits)
    settle(server, [ann, carl])
    expect(topicIn(documentOn(server), 't').notes?.text).toBe(outcome)
  })

  test.each(['an earlier version of', 'no'])(
    'what somebody writes on into a note stays when another page brings it back to a copy with %s note',
    copied => {
      const { server, ann, bob, pages, agreed } = teamOn('r(t a)')
      const carl = pages[2]
      ann.write(change('t', { notes: { text: 'Buy', html: null } }))
      settle(server, copied === 'no' ? [ann, bob] : pages)
      carl.write(move('t', 'a'))
      bob.write(change('t', { notes: { text: 'Buy bread', html: null } }))
      settle(server, [ann, bob])
      carl.exchange()
      bob.write(change('t', { notes: { text: 'Buy bread and milk', html: null } }))
      for (const page of [ann, bob]) {
        page.receive()
        page.sync.flush()
      }
      agreed()
      // Both pages have written a text. Bob's has the higher id, but even so it would go with a note that is set anew.
      expect(topicIn(ann.$doc.value, 't').notes?.text).toBe('Buy bread and milk')
    },
  )

  test('a topic keeps the first two colours that it is given at once', () => {
    const { server, ann, bob, agreed } = teamOn('r(a)')
    ann.write(change('a', { fillColor: '#111111' }))
    bob.write(change('a', { lineColor: '#222222' }))
    agreed()
    expect(topicIn(ann.$doc.value, 'a')).toMatchObject({ fillColor: '#111111', lineColor: '#222222' })

    // Other clients set a whole new style when they take one of them away.
    setSharedMapKey(makeMainDocument(server).index().get('a')!.node, 'style', { properties: {} })
    agreed()
    expect(topicIn(ann.$doc.value, 'a')).toMatchObject({ fillColor: null, lineColor: null })
  })

  test('what is only in one copy of a moved topic stays, also when its author has left', () => {
    const { server, ann, bob } = teamOn('r(t a b)')
    ann.write(move('t', 'a'))
    bob.write(move('t', 'b'), add('x', 't'))
    bob.exchange()
    settle(server, [ann])
    expect(ann.sketch()).toBe('r(a(t(x)) b)')
  })

  test('a topic stays when each of its copies gives way to another', () => {
    const { ann, bob, pages, agreed } = teamOn('r(t a b c)')
    const carl = pages[2]
    ann.write(move('t', 'a'))
    ann.exchange()
    bob.write(move('t', 'b'))
    bob.exchange()
    carl.receive()
    carl.sync.flush()
    expect(carl.sketch()).toBe('r(a(t) b c)')
    ann.write(move('t', 'c'))
    ann.receive()
    ann.sync.flush()
    expect(ann.sketch()).toBe('r(a b(t) c)')
    expect(agreed()).toBe('r(a(t) b c)')
  })

  test('a topic stays when its branch is written again without it', () => {
    const { server, ann, bob, pages } = teamOn('r(c e d(t) z(y))')
    const carl = pages[2]
    const dora = join(server, 4)
    ann.write(move('d', 'e'))
    ann.exchange()
    bob.write(move('t', 'y'))
    bob.exchange()
    carl.receive()
    carl.sync.flush()
    expect(carl.sketch()).toBe('r(c e(d(t)) z(y))')
    ann.write(move('d', 'c'))
    dora.write(move('c', 'z'))
    dora.exchange()
    ann.receive()
    ann.sync.flush()
    expect(ann.sketch()).toBe('r(e z(y(t) c(d)))')
    carl.exchange()
    settle(server, [...pages, dora])
    expect(ann.sketch()).toBe('r(e z(y(t) c(d)))')
  })

  test('a page that moves one copy along with its parent keeps no other', () => {
    const { ann, bob, agreed } = teamOn('r(a b t)')
    ann.write(move('t', 'b'))
    bob.write(move('t', 'a'))
    bob.exchange()
    ann.receive()
    ann.edit(move('a', 'b'))
    expect(agreed()).toBe('r(b(a(t)))')
  })

  test('two topics that somebody has stored with one id both stay', () => {
    const { server, agreed } = teamOn('r(a)')
    const list = listAt(server, makeMainDocument(server).index().get('a')!)!
    for (const title of ['first', 'second']) insertIntoSharedList(list, list.length, { id: 'twice', title })
    expect(agreed()).toBe('r(a first second)')
  })

  test.each([
    ['a copied sheet with the ids of its topics', { id: 'copied' }, 'r(a b) a>b | r(a b) a>b'],
    ['another sheet with the same id', { rootTopic: { id: 'x', title: 'x' }, relationships: [] }, 'r(a b) a>b | x'],
  ])('%s stays beside the first', (_, difference, outcome) => {
    const { server, agreed } = teamOn('r(a b) a>b')
    const other = new Y.Doc()
    Y.applyUpdate(other, Y.encodeStateAsUpdate(server))
    const sheet = makeMainDocument(other).json().content[0]
    insertIntoSharedList(sharedContentOf(other), 1, Object.assign({}, sheet, difference))
    Y.applyUpdate(server, Y.encodeStateAsUpdate(other))
    expect(agreed()).toBe(outcome)
  })

  test('a summary that was doubled without its topic stays once', () => {
    const { server, agreed } = teamOn('r(a {0-0}sum)')
    const main = makeMainDocument(server)
    const summary = main.elements().find(({ slot }) => slot === 'summaries')!
    insertIntoSharedList(listAt(server, summary)!, 1, main.jsonOf(summary.node))
    expect(agreed()).toBe('r(a {0-0}sum)')
  })

  const twoSheets = () => duplicateSheet(documentOf('r(a b) a>b'), 'sheet', text => text)!.ownerDocument

  test('the file keeps its sheets when each deletes one of the last two', () => {
    const start = twoSheets()
    const server = serverWith(start)
    const pages = [join(server, 1), join(server, 2)]
    for (const [index, page] of pages.entries()) {
      page.write(document => deleteSheet(document, start.sheets[index]!.id)!.ownerDocument)
      page.$doc.subscribe(({ sheets }) => expect(sheets).not.toHaveLength(0))
    }
    settle(server, pages)
    expect(sketchesOf(documentOn(server))).toBe('r(a b) a>b | r(a b) a>b')
  })

  test('a sheet that two have moved is there once', () => {
    const start = twoSheets()
    const { ann, bob, agreed } = teamOn(start)
    for (const page of [ann, bob]) page.write(document => moveSheet(document, 'sheet', { at: 1 })!.ownerDocument)
    expect(agreed()).toBe('r(a b) a>b | r(a b) a>b')
  })
})

describe('what a colleague takes away stays away', () => {
  test('also before the server has confirmed that it was there', () => {
    const { server, ann, bob, agreed } = teamOn('r(a b)')
    ann.write(add('x', 'a'), move('b', 'a'))
    Y.applyUpdate(server, Y.encodeStateAsUpdate(ann.shared))
    bob.receive()
    bob.sync.flush()
    bob.write(remove('x'), remove('b'))
    bob.exchange()
    expect(agreed()).toBe('r(a)')
  })

  const writers: Record<string, (team: ReturnType<typeof teamOn>, edit: Edit) => void> = {
    'a page'({ bob }, edit) {
      bob.write(edit)
      bob.exchange()
    },
    deltas: ({ server }, edit) => editByDelta(server, edit),
    patches({ server }, edit) {
      const before = documentOn(server)
      applyDocumentPatchToSharedDocument(server, patchBetween(before, edit(before)))
    },
  }

  describe.each(Object.entries(writers))('written by %s', (_, write) => {
    function afterRemovals() {
      const team = teamOn('r(p(a) q)')
      team.ann.write(add('x', 'a'), add('y', 'p'), rename('a', 'A'))
      team.agreed()
      for (const edit of [remove('x'), remove('y'), rename('a', 'a')]) write(team, edit)
      return team
    }

    test('also when he moves the parent a second later', () => {
      const team = afterRemovals()
      team.ann.receive()
      vi.advanceTimersByTime(1000)
      write(team, move('p', 'q'))
      expect(team.agreed()).toBe('r(q(p(a)))')
    })

    test('also when he does both while the page sleeps', () => {
      const team = afterRemovals()
      write(team, move('p', 'q'))
      team.ann.sync.forgetConfirmedWrites()
      expect(team.agreed()).toBe('r(q(p(a)))')
    })

    test('also when the page itself moves the parent before it has shown that', () => {
      const team = afterRemovals()
      team.ann.receive()
      team.ann.write(move('p', 'q'))
      expect(team.agreed()).toBe('r(q(p(a)))')
    })
  })

  test('what the server has not confirmed is not forgotten', () => {
    const { ann, bob, agreed } = teamOn('r(a b)')
    ann.write(add('x', 'a'))
    bob.write(move('a', 'b'))
    ann.sync.forgetConfirmedWrites()
    expect(agreed()).toBe('r(b(a(x)))')
  })

  test('a confirmed move does not bring its topic out of a deleted branch', () => {
    const { ann, bob, agreed } = teamOn('r(t q)')
    ann.write(move('t', 'q'))
    agreed()
    bob.write(remove('q'))
    expect(agreed()).toBe('r')
  })
})

test.each<[string, Edit, Edit, string, number]>([
  [
    'add',
    document => onTheRight(4)(add('x', 'r', 1)(document)),
    document => onTheRight(4)(add('y', 'r', 2)(document)),
    'r(a x b y c d)',
    5,
  ],
  [
    'delete',
    document => onTheRight(2)(remove('a')(document)),
    document => onTheRight(2)(remove('b')(document)),
    'r(c d)',
    1,
  ],
  [
    'move and delete',
    document => onTheRight(4)(move('d', 'r', 1)(document)),
    document => onTheRight(2)(remove('c')(document)),
    'r(a d b)',
    3,
  ],
])('when two %s main topics at once, the others stay on their sides', (_, annsEdit, bobsEdit, outcome, rightCount) => {
  const { ann, bob, pages, agreed } = teamOn(onTheRight(3)(documentOf('r(a b c d)')))
  ann.write(annsEdit)
  bob.write(bobsEdit)
  // What another colleague does reaches them first.
  pages[2].write(change('r', { fillColor: '#111111' }))
  pages[2].exchange()
  for (const page of [ann, bob]) {
    page.receive()
    page.sync.flush()
  }
  expect(agreed()).toBe(outcome)
  expect(readUnbalancedRightCount(topicIn(bob.$doc.value, 'r'))).toBe(rightCount)
})

test.each<[string, Edit, Edit, string]>([
  ['add', add('x', 'r', 0), add('y', 'r', 1), 'r(x a y b c d e [5-6] {5-6}sum)'],
  ['delete', remove('a'), remove('b'), 'r(c d e [1-2] {1-2}sum)'],
  ['move and delete', move('c', 'r', 0), remove('a'), 'r(c b d e [2-3] {2-3}sum)'],
])('when two %s topics at once, boundaries and summaries keep theirs', (_, annsEdit, bobsEdit, outcome) => {
  const { ann, bob, agreed } = teamOn('r(a b c d e [3-4] {3-4}sum)')
  ann.write(annsEdit)
  bob.write(bobsEdit)
  expect(agreed()).toBe(outcome)
})

/** Makes the first boundary of the root cover other topics. */
const stretch =
  (first: number, last: number): Edit =>
  document => {
    const [boundary] = topicIn(document, 'r').boundaries
    return boundary!.asMutable().attrs({ rangeStart: first, rangeEnd: last }).commit().ownerDocument
  }

test('a boundary stays as a colleague has drawn it who was offline, though its places are those of before', () => {
  const { ann, bob, agreed } = teamOn('r(a b c [0-0])')
  bob.write(stretch(0, 1))
  agreed()
  ann.write(remove('a'), stretch(0, 1))
  expect(agreed()).toBe('r(b c [0-1])')
})

describe('undo', () => {
  test('leaves a boundary around its topic when a colleague has removed another one since', () => {
    const { ann, bob, agreed } = teamOn('r(a b c d [2-2])')
    ann.write(remove('a'))
    agreed()
    bob.write(remove('b'))
    agreed()
    ann.history().undo()
    expect(agreed()).toBe('r(a c d [1-1])')
    ann.history().redo()
    expect(agreed()).toBe('r(c d [0-0])')
  })

  test('takes back one’s own first child, and not a colleague’s beside it', () => {
    const { ann, bob, agreed } = teamOn('r(a)')
    ann.write(add('x', 'a'))
    agreed()
    bob.write(add('y', 'a'))
    agreed()
    ann.history().undo()
    expect(ann.sketch()).toBe('r(a(y))')
    ann.history().redo()
    expect(agreed()).toBe('r(a(x y))')
  })

  test('right after an edit takes back that edit', () => {
    const { ann } = teamOn('r(a b)')
    expect(ann.history().canUndo()).toBe(false)
    ann.edit(rename('a', 'A'))
    expect(ann.history().canUndo()).toBe(true)
    vi.advanceTimersByTime(200)
    ann.edit(rename('b', 'B'))
    ann.history().undo()
    expect(ann.sketch()).toBe('r(A b)')
  })

  test('brings back for good what a colleague moves the parent of at that moment', () => {
    const { ann, bob, agreed } = teamOn('r(a(x) b)')
    ann.write(rename('a', 'A'), remove('x'))
    agreed()
    ann.history().undo()
    ann.history().undo()
    bob.write(move('a', 'b'))
    expect(agreed()).toBe('r(b(a(x)))')
  })

  test.each<Case>([
    ['finds its topic in a branch that was moved', 'r(p(a) b)', [rename('a', 'A')], [move('p', 'b')], 'r(b(p(a)))'],
    ['leaves a topic where a colleague has moved it on', 'r(t a b)', [move('t', 'a')], [move('t', 'b')], 'r(a b(t))'],
    ['leaves a new topic that a colleague has moved', 'r(a)', [add('x', 'r')], [move('x', 'a')], 'r(a(x))'],
    ['leaves a new topic that a colleague has filled', 'r(a)', [add('x', 'a')], [add('y', 'x')], 'r(a(x(y)))'],
    [
      'leaves a new topic that a colleague has related to another one',
      'r(a)',
      [add('x', 'a')],
      [relate('x', 'a')],
      'r(a(x)) x>a',
    ],
    [
      'leaves a new topic without which a colleague’s summary would go',
      'r(a)',
      [add('x', 'a')],
      [sumUp('a')],
      'r(a(x {0-0}sum))',
    ],
    [
      'leaves a new topic beside others that a colleague has summed up',
      'r(a b)',
      [add('x', 'r', 1)],
      [sumUp('r', 1)],
      'r(a x b {1-1}sum)',
    ],
    [
      'leaves a colleague’s summary where it is when it takes a topic in front of it',
      'r(a b)',
      [add('x', 'r', 0)],
      [sumUp('r', 1)],
      'r(a b {0-0}sum)',
    ],
    [
      'leaves a new topic whose summary, of the same step, a colleague has filled',
      'r(a)',
      [document => sumUp('a')(add('x', 'a')(document))],
      [add('y', 'sum')],
      'r(a(x {0-0}sum(y)))',
    ],
    [
      'takes back the only topic in a surrounded branch',
      'r(a([]) b)',
      [add('x', 'a')],
      [rename('b', 'B')],
      'r(a([]) B)',
    ],
    [
      'leaves a new topic that holds what cannot move back',
      'r(p(t) q)',
      [document => move('t', 'x')(add('x', 'q')(document))],
      [remove('p')],
      'r(q(x(t)))',
    ],
    ['leaves a new topic that a colleague has renamed', 'r(a)', [add('x', 'a')], [rename('x', 'X')], 'r(a(X))'],
    [
      'takes back how far a boundary reaches when a colleague has removed a topic in front of it',
      'r(a b c [1-1])',
      [stretch(1, 2)],
      [remove('a')],
      'r(b c [0-0])',
    ],
    [
      'puts a topic back into its boundary when a colleague has added one in front of it',
      'r(a b c [1-2])',
      [remove('b')],
      [add('x', 'r', 0)],
      'r(x a b c [2-3])',
    ],
    [
      'puts a boundary and a summary back around their only topic when a colleague has added one in front of it',
      'r(a b c [1-1] {1-1}sum)',
      [remove('b')],
      [add('x', 'r', 0)],
      'r(x a b c [2-2] {2-2}sum)',
    ],
    [
      'leaves a boundary that a colleague has stretched further',
      'r(a b c d [1-1])',
      [stretch(1, 2)],
      [stretch(1, 3)],
      'r(a b c d [1-3])',
    ],
    ['goes on to the step before', 'r(a b)', [rename('a', 'A'), rename('b', 'B')], [remove('b')], 'r(a)'],
    [
      'passes over a title that a colleague has replaced',
      'r(a b)',
      [rename('b', 'B'), rename('a', 'A')],
      [rename('a', 'C')],
      'r(C b)',
    ],
  ])('%s', (_, start, annsEdits, bobsEdits, outcome) => {
    const { ann, bob, agreed } = teamOn(start)
    ann.write(...annsEdits)
    agreed()
    bob.write(...bobsEdits)
    agreed()
    ann.history().undo()
    expect(agreed()).toBe(outcome)
  })

  test('puts a boundary back around its own topic when a colleague added one in front of it as it was removed', () => {
    const { ann, bob, agreed } = teamOn('r(a b c [1-1])')
    ann.write(remove('b'))
    bob.write(add('x', 'r', 1))
    agreed()
    ann.history().undo()
    expect(agreed()).toBe('r(a b x c [1-1])')
  })

  test('leaves a colleague’s title whole, and does not call it unedited', () => {
    const { ann, bob, agreed } = teamOn(change('a', { titleUnedited: true })(documentOf('r(a)')))
    ann.write(change('a', { title: 'A', titleUnedited: null, fillColor: '#111111' }))
    agreed()
    bob.write(rename('a', 'B'))
    agreed()
    ann.history().undo()
    agreed()
    expect(topicIn(bob.$doc.value, 'a')).toMatchObject({ title: 'B', titleUnedited: null, fillColor: null })
    bob.history().undo()
    expect(agreed()).toBe('r(A)')
  })

  test('leaves a new topic in which a colleague is typing, and what holds it', () => {
    const { ann, agreed } = teamOn('r(a)')
    ann.write(rename('a', 'A'), document => add('y', 'x')(add('x', 'r')(document)))
    ann.idsInWork.add('y')
    ann.history().undo()
    expect(agreed()).toBe('r(a x(y))')
  })

  test.each<[string, Edit, string, number]>([
    ['has added another one', document => onTheRight(5)(add('y', 'r', 3)(document)), 'r(a b y c d)', 4],
    ['has removed another one', document => onTheRight(3)(remove('b')(document)), 'r(a c d)', 2],
    ['has renamed the new one', rename('x', 'X'), 'r(a X b c d)', 4],
  ])('leaves the other main topics on their sides when a colleague %s', (_, bobsEdit, outcome, rightCount) => {
    const { ann, bob, agreed } = teamOn(onTheRight(3)(documentOf('r(a b c d)')))
    ann.write(document => onTheRight(4)(add('x', 'r', 1)(document)))
    agreed()
    bob.write(bobsEdit)
    agreed()
    ann.history().undo()
    expect(agreed()).toBe(outcome)
    expect(readUnbalancedRightCount(topicIn(bob.$doc.value, 'r'))).toBe(rightCount)
  })

  test('leaves a summary whose topic a colleague has filled', () => {
    const { ann, bob, agreed } = teamOn('r(a {0-0}sum)')
    ann.write(remove('sum'))
    ann.history().undo()
    agreed()
    bob.write(add('x', 'sum'))
    agreed()
    ann.history().redo()
    expect(agreed()).toBe('r(a {0-0}sum(x))')
  })

  test('forgets the steps of before when topics have got other ids', () => {
    const { server, ann, agreed } = teamOn('r(a)')
    ann.write(rename('a', 'A'))
    agreed()
    insertIntoSharedList(sharedContentOf(server), 0, { ...Object(readMainDocument(server).content[0]), id: 'copied' })
    agreed()
    expect(ann.history().canUndo()).toBe(false)
    ann.history().undo()
    expect(agreed()).toBe('r(A) | r(A)')
  })

  test('is not taken for a burial', () => {
    const { ann, bob, agreed } = teamOn('r(a b)')
    ann.write(document => move('a', 'b')(add('x', 'a')(rename('a', 'A')(document))))
    ann.history().undo()
    expect(agreed()).toBe('r(a b)')
    bob.write(move('a', 'b'))
    expect(agreed()).toBe('r(b(a))')
  })
})

describe('at the start', () => {
  test('of the copies that two have left of a moved topic, one stays', () => {
    const { server, ann, bob } = teamOn('r(t a b)')
    ann.write(move('t', 'a'))
    bob.write(move('t', 'b'), add('x', 't'))
    for (const { shared } of [ann, bob]) Y.applyUpdate(server, Y.encodeStateAsUpdate(shared))
    expect(join(server, 4).sketch()).toBe('r(a(t(x)) b)')
  })

  const damaged = () => {
    const server = new Y.Doc()
    const children = {
      attached: ['first', 'second'].map(title => ({ id: 'twice', title })),
      summary: [{ id: 'sum', title: 'sum' }],
    }
    const summaries = [{ id: 'summary', range: '(1,4)', topicId: 'sum' }]
    fillMainDocument(server, {
      content: [{ id: 'sheet', rootTopic: { id: 'r', title: 'r', children, summaries } }],
      metadata: {},
    })
    return server
  }

  test('a damaged file is mended alike by all, and that is no undo step', () => {
    const server = damaged()
    const pages = [join(server, 1), join(server, 2)]
    settle(server, pages)
    expect(sketchesOf(documentOn(server))).toBe('r(first second {1-1}sum)')
    expect(pages.map(page => page.history().canUndo())).toEqual([false, false])
  })

  test('a page that may not write shows what a repair would make', () => {
    const server = damaged()
    const before = Y.encodeStateAsUpdate(server)
    const page = join(server, 1, { canWrite: false })
    expect(page.sketch()).toBe('r(first second {1-1}sum)')
    page.write(change('r', { branchState: 'folded' }))
    settle(server, [page])
    expect(Y.encodeStateAsUpdate(server)).toEqual(before)
  })

  test('what arrives while the editor is built is shown, and not written back', () => {
    const server = serverWith('r(a b)')
    const page = join(server, 1, { whileBuilding: () => editByDelta(server, remove('a')) })
    expect(page.sketch()).toBe('r(b)')
    expect(Y.decodeStateVector(Y.encodeStateVector(page.shared)).has(1)).toBe(false)
  })
})

test('a file that has become newer than the page is neither read nor written', () => {
  const { server, ann } = teamOn('r(a)')
  sharedMetadataOf(server).set('dataStructureVersion', '4')
  editByDelta(server, add('x', 'r'))
  const before = readMainDocument(server)
  ann.receive()
  ann.edit(rename('a', 'A'))
  settle(server, [ann])
  expect([ann.sketch(), ann.reports]).toEqual(['r(A)', ['version 4']])
  expect(readMainDocument(server)).toEqual(before)
})

test('a newer version that comes without any content is taken back, and locks nobody out', () => {
  const { server, ann, bob, pages, agreed } = teamOn('r(a)')
  const guest = join(server, 4, { canWrite: false })
  const version = () => sharedMetadataOf(server).get('dataStructureVersion')
  for (const newer of ['99', '100']) {
    sharedMetadataOf(server).set('dataStructureVersion', newer)
    settle(server, [guest, ...pages])
    ann.edit(rename('a', newer))
    vi.advanceTimersByTime(3000)
    settle(server, [guest, ...pages])
    expect([version(), agreed(), guest.sketch()]).toEqual(['3', `r(${newer})`, `r(${newer})`])
  }
  expect([ann, bob, guest].flatMap(({ reports }) => reports)).toEqual([])

  // A newer program has written more by the time that the page looks.
  sharedMetadataOf(server).set('dataStructureVersion', '4')
  editByDelta(server, add('x', 'r'))
  settle(server, pages)
  expect([version(), ann.reports]).toEqual(['4', ['version 4']])
  sharedMetadataOf(server).set('dataStructureVersion', '3')
  expect(agreed()).toBe('r(100 x)')
  expect(ann.reports).toEqual(['version 4', 'version null'])
})

test.each(['before', 'after'])('a newer program may write its content shortly %s its version', order => {
  const { server, ann, pages } = teamOn('r(a)')
  const writeVersion = () => sharedMetadataOf(server).set('dataStructureVersion', '4')
  const writeContent = () => editByDelta(server, add('x', 'r'))
  for (const write of order === 'before' ? [writeContent, writeVersion] : [writeVersion, writeContent]) {
    write()
    ann.receive()
    ann.edit(rename('a', 'A'))
    vi.advanceTimersByTime(500)
  }
  vi.advanceTimersByTime(3000)
  settle(server, pages)
  expect([sharedMetadataOf(server).get('dataStructureVersion'), ann.reports]).toEqual(['4', ['version 4']])
})

test('edits are written 200 ms after the last, and at least every 300 ms', () => {
  const { ann } = teamOn('r(a)')
  const start = Date.now()
  const times: number[] = []
  ann.shared.on('update', () => times.push(Date.now() - start))
  for (let count = 0; count < 5; count++) {
    ann.edit(rename('a', `a${count}`))
    vi.advanceTimersByTime(90)
  }
  vi.advanceTimersByTime(1000)
  expect(times).toEqual([300, 560])
})

test('a colleague’s title leaves every other record and sheet as it was', () => {
  const { ann, bob, agreed } = teamOn(duplicateSheet(documentOf('r(a b)'), 'sheet', text => text)!.ownerDocument)
  const before = ann.$doc.value.internalRepository.elements
  bob.write(rename('a', 'A'))
  agreed()
  expect([...ann.$doc.value.internalRepository.elements.keysChangedSince(before)].sort()).toEqual(['a', 'sheet'])
})

test('a branch of a thousand levels is written and read', () => {
  const { ann, bob, server } = teamOn('r')
  let branch = new TopicBuilder({ id: 'deepest' })
  for (let level = 0; level < 1000; level++) branch = new TopicBuilder().children([branch])
  ann.write(document => topicIn(document, 'r').asMutable().addChildren([branch]).commit().ownerDocument)
  settle(server, [ann, bob])
  expect(topicIn(bob.$doc.value, 'deepest').children).toEqual([])
})
