/*
 * Lets several pages edit one shared document and checks that they end with the same content,
 * whatever was merged, doubled or damaged on the way. Documents are sketched as text: `r(a b)` is
 * a root with two topics, `a>b` a relationship, `{0-0}sum` a summary over the topics from index 0
 * to 0, and `|` parts the sheets. A test makes its edits on the pages or straight in the server's
 * document, lets everything settle, and compares the sketch. The order of writing, exchanging and
 * receiving decides which page knows of what, so it is part of each case.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import * as Y from 'yjs'
import { TopicBuilder } from '../../document/commands/builders/topicBuilder'
import type { TextStyleFields } from '../../document/repository/elements'
import { deleteSheet, duplicateSheet, moveSheet } from '../../editing/sheetOperations'
import { listAt } from '../binding/elements'
import { makeMainDocument } from '../binding/mainDocument'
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
  type Case,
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
  teamOn,
  topicIn,
} from './team.fixture'

// The passes that read and write the shared document wait on timers, so time moves here only when
// a test or its helpers advance it.
beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

describe('an edit that waits while a colleague’s arrives', () => {
  // Each row holds the start, what Ann's page still has to write, what Bob's page has written
  // before, and the outcome. In the third, x was put behind b at index 2; b is gone, so x goes
  // behind a, the next sibling to the left.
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
    // Bob's change is now in Ann's shared document, but her editor still shows the old one until
    // the remote pass runs. Her edits are thus made on the old content and written into the new.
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
    // Only the difference to her old document is written. For markers that is m2 out and m3 in, so
    // Bob's m0 stays; labels are set as one value, so his l0 goes.
    ann.edit(change('a', { markers: ['m1', 'm3'], labels: ['l1'], fillColor: null }))
    ann.edit(extend('second', 'two'))
    // Called for its effect: Bob's document is read next and must hold Ann's edits by then.
    agreed()
    const topic = topicIn(bob.$doc.value, 'a')
    expect(topic).toMatchObject({ markers: ['m0', 'm1', 'm3'], labels: ['l1'], fillColor: null, lineColor: '#222222' })
    expect([topic.extensionBy('first'), topic.extensionBy('second')?.content]).toEqual([null, 'two'])
  })
})

test('two people may format different words of one title at the same moment', () => {
  const format = (first: TextStyleFields, second: TextStyleFields) =>
    change('a', {
      attributedTitle: [
        { text: 'one ', ...first },
        { text: 'two', ...second },
      ],
    })
  const [bold, red] = [{ fontWeight: '700' }, { textColor: '#ff0000' }]
  const { ann, bob, agreed } = teamOn(format(bold, bold)(change('a', { title: 'one two' })(documentOf('r(a)'))))
  // Neither page has seen the other's change. Ann turns the first word red and Bob the second, so
  // a title written as one value would lose one of the two.
  ann.write(format(red, bold))
  bob.write(format(bold, red))
  agreed()
  expect(topicIn(ann.$doc.value, 'a').attributedTitle).toMatchObject([red, red])
})

test('two topics that somebody has stored with one id both stay', () => {
  const { server, agreed } = teamOn('r(a)')
  // This is the list in which a itself stands, so the two new topics become its siblings, not its
  // children.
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
  // Only the named keys are replaced. The first row keeps the topics and so their ids under a new
  // sheet id; the second keeps the sheet id but has another root topic.
  insertIntoSharedList(sharedContentOf(other), 1, Object.assign({}, sheet, difference))
  Y.applyUpdate(server, Y.encodeStateAsUpdate(other))
  expect(agreed()).toBe(outcome)
})

test('a summary that was doubled without its topic stays once', () => {
  const { server, agreed } = teamOn('r(a {0-0}sum)')
  const main = makeMainDocument(server)
  const summary = main.elements().find(({ slot }) => slot === 'summaries')!
  // Only the summary's own entry is put in again, right behind the first; its topic is not.
  insertIntoSharedList(listAt(server, summary)!, 1, main.jsonOf(summary.node))
  expect(agreed()).toBe('r(a {0-0}sum)')
})

const twoSheets = () => duplicateSheet(documentOf('r(a b) a>b'), 'sheet', text => text)!.ownerDocument

test('the file keeps its sheets when each deletes one of the last two', () => {
  const start = twoSheets()
  const server = serverWith(start)
  const pages = [join(server, 1), join(server, 2)]
  for (const [index, page] of pages.entries()) {
    // Each page deletes a different sheet, so the merged document has none. Each still shows the
    // sheet that the other has deleted and writes that one back, which is why two return.
    page.write(document => deleteSheet(document, start.sheets[index]!.id)!.ownerDocument)
    // Checked on every change, not just at the end: the editor must not be given a document
    // without sheets even for a moment.
    page.$doc.subscribe(({ sheets }) => expect(sheets).not.toHaveLength(0))
  }
  settle(server, pages)
  expect(sketchesOf(documentOn(server))).toBe('r(a b) a>b | r(a b) a>b')
})

test('a sheet that two have moved is there once', () => {
  const start = twoSheets()
  const { ann, bob, agreed } = teamOn(start)
  for (const page of [ann, bob]) page.write(document => moveSheet(document, 'sheet', { at: 1 })!.ownerDocument)
  // Both sheets look alike in the sketch, so this checks their number, not their order. A move
  // that left a copy behind would show as a third.
  expect(agreed()).toBe('r(a b) a>b | r(a b) a>b')
})

describe('at the start', () => {
  test('of the copies that two have left of a moved topic, one stays', () => {
    const { server, ann, bob } = teamOn('r(t a b)')
    ann.write(move('t', 'a'))
    bob.write(move('t', 'b'), add('x', 't'))
    // The pages never hear of each other, so both copies of t reach the server and the joining
    // page has to remove one. The copy in a stays, and x, which Bob added to the other, is kept in
    // it.
    for (const { shared } of [ann, bob]) Y.applyUpdate(server, Y.encodeStateAsUpdate(shared))
    expect(join(server, 4).sketch()).toBe('r(a(t(x)) b)')
  })

  const damaged = () => {
    const server = new Y.Doc()
    const children = {
      attached: ['first', 'second'].map(title => ({ id: 'twice', title })),
      summary: [{ id: 'sum', title: 'sum' }],
    }
    // The range ends at index 4, but the root has only the topics 0 and 1, so the repair cuts it
    // to 1-1.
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
    // Repairs are written outside the recorded steps, so undo cannot bring the damage back.
    expect(pages.map(page => page.history().canUndo())).toEqual([false, false])
  })

  test('a page that may not write shows what a repair would make', () => {
    const server = damaged()
    const before = Y.encodeStateAsUpdate(server)
    const page = join(server, 1, { canWrite: false })
    expect(page.sketch()).toBe('r(first second {1-1}sum)')
    page.write(change('r', { branchState: 'folded' }))
    settle(server, [page])
    // Compares the whole encoded state, so even a write that left the content equal would show.
    // The page's own folding is dropped as well.
    expect(Y.encodeStateAsUpdate(server)).toEqual(before)
  })

  test('markers that are none keep nobody out, whatever their members are called', () => {
    const server = serverWith('r(a)')
    const { node } = makeMainDocument(server).index().get('a')!
    // Every plain object inherits something called `constructor`, so a lookup by member name could
    // find what was never stored.
    setSharedMapKey(node, 'markers', [{ constructor: 'x' }, { markerId: 'm' }])
    expect(topicIn(join(server, 1).$doc.value, 'a').markers).toEqual(['m'])
  })

  test('what arrives while the editor is built is shown, and not written back', () => {
    const server = serverWith('r(a b)')
    const page = join(server, 1, { whileBuilding: () => editByDelta(server, remove('a')) })
    expect(page.sketch()).toBe('r(b)')
    // A state vector has an entry for each client that has written. None for 1 means that this
    // page has only taken in the removal.
    expect(Y.decodeStateVector(Y.encodeStateVector(page.shared)).has(1)).toBe(false)
  })
})

test('a file that has become newer than the page is neither read nor written until it no longer is', () => {
  const { server, ann } = teamOn('r(a)')
  const setVersion = (version: string) => sharedMetadataOf(server).set('dataStructureVersion', version)
  setVersion('4')
  editByDelta(server, add('x', 'r'))
  const before = readMainDocument(server)
  ann.receive()
  ann.edit(rename('a', 'A'))
  settle(server, [ann])
  // x is not read and the new title stays on Ann's page. The version is reported once, however
  // many passes run.
  expect([ann.sketch(), ann.reports]).toEqual(['r(A)', ['version 4']])
  expect(readMainDocument(server)).toEqual(before)
  setVersion('3')
  settle(server, [ann])
  // The rename was passed over while the file was newer and is not made up for later, so the title
  // is a again.
  expect([ann.sketch(), ann.reports]).toEqual(['r(a x)', ['version 4', 'version null']])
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
  // Edits come at 0, 90, 180, 270 and 360 ms. The first four never leave 200 ms of quiet, so the
  // limit of 300 writes them; the last is written at 360 + 200 = 560.
  expect(times).toEqual([300, 560])
})

test('a colleague’s title leaves every other record and sheet as it was', () => {
  const { ann, bob, agreed } = teamOn(duplicateSheet(documentOf('r(a b)'), 'sheet', text => text)!.ownerDocument)
  const before = ann.$doc.value.internalRepository.elements
  bob.write(rename('a', 'A'))
  agreed()
  // The document is read anew after Bob's edit, yet equal records are taken over from the one
  // shown. Even r, the parent of a, counts as unchanged.
  expect([...ann.$doc.value.internalRepository.elements.keysChangedSince(before)].sort()).toEqual(['a', 'sheet'])
})

test('a branch of a thousand levels is written and read', () => {
  const { ann, bob, server } = teamOn('r')
  let branch = new TopicBuilder({ id: 'deepest' })
  // Built from the inside out, which leaves `deepest` 1001 levels below r. Code that calls itself
  // for each level may run out of stack here.
  for (let level = 0; level < 1000; level++) branch = new TopicBuilder().children([branch])
  ann.write(document => topicIn(document, 'r').asMutable().addChildren([branch]).commit().ownerDocument)
  settle(server, [ann, bob])
  expect(topicIn(bob.$doc.value, 'deepest').children).toEqual([])
})
