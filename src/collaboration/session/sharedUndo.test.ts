/*
 * Plays edits of Ann and Bob on a small map, takes Ann's back and compares the sketch that the
 * pages agree on. What a step may still take back depends on what Bob did after it, so agreed()
 * stands between the writes wherever one must know of the other, and is left out where they are
 * meant to cross. Ranges in the sketches count places from 0 among the children.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import { relationship, summary, topic } from '../../document/commands/testDocument.fixture'
import { readUnbalancedRightCount } from '../../document/views/unbalancedMap'
import { insertIntoSharedList, readMainDocument, sharedContentOf } from '../binding/sharedJson'
import {
  add,
  type Case,
  change,
  documentOf,
  type Edit,
  move,
  onTheRight,
  remove,
  rename,
  stretch,
  teamOn,
  topicIn,
} from './team.fixture'

// The clock stands still unless a test moves it on, so a test decides itself whether a delayed
// pass has run.
beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

/**
 * An edit maps one document to the next, so several can be nested into a single step, whereas
 * separate arguments of write become separate steps.
 */
const relate =
  (source: string, target: string): Edit =>
  ({ sheets: [sheet] }) =>
    sheet!
      .asMutable()
      .addRelationships([relationship(`${source}>${target}`, source, target)])
      .commit().ownerDocument

/**
 * The summary covers just the one child at that place, the first by default.
 */
const sumUp =
  (parentId: string, child = 0): Edit =>
  document =>
    topicIn(document, parentId)
      .asMutable()
      .addSummaries([summary(topic('sum'), child, child)])
      .commit().ownerDocument

describe('undo', () => {
  test('leaves a boundary around its topic when a colleague has removed another one since', () => {
    const { ann, bob, agreed } = teamOn('r(a b c d [2-2])')
    ann.write(remove('a'))
    agreed()
    bob.write(remove('b'))
    agreed()
    // The boundary is around c throughout. With b gone for good, c stands at 1 once a is back; the
    // 2-2 from before the step would now surround d.
    ann.history().undo()
    expect(agreed()).toBe('r(a c d [1-1])')
    ann.history().redo()
    expect(agreed()).toBe('r(c d [0-0])')
  })

  // Before the step a had no children at all. Putting that state back as a whole would take y
  // along, so only x may go.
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
    // Time moves on by the settling time of a pass between the two edits, but not after the
    // second. Undo must still find the second as a step of its own, and leave A alone.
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
    // No exchange comes between the undos and this move, so Bob moves a without knowing that x is
    // back in it.
    bob.write(move('a', 'b'))
    expect(agreed()).toBe('r(b(a(x)))')
  })

  // Each row gives the start, Ann's steps, Bob's edits after them, and the sketch after one undo.
  // Stretching 1-1 to 1-2 around b and c, for instance, becomes 0-1 when Bob removes a, and undo
  // leaves b alone at 0-0. Where t was moved from p into the new x and p is gone since, t has
  // nowhere to return to, so x stays to hold it. Where Bob has removed b, nothing is left of its
  // renaming, and the same undo goes on to the step that renamed a.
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
    // Bob has to know of Ann's steps before he writes, as many of his edits build on topics she
    // has added.
    agreed()
    bob.write(...bobsEdits)
    agreed()
    ann.history().undo()
    expect(agreed()).toBe(outcome)
  })

  // Here the edits cross, unlike in the table above: Bob puts x at place 1 while b still stands
  // there. The boundary lost its only topic with b, and must come back around b, not around x,
  // which is next to it.
  test('puts a boundary back around its own topic when a colleague added one in front of it as it was removed', () => {
    const { ann, bob, agreed } = teamOn('r(a b c [1-1])')
    ann.write(remove('b'))
    bob.write(add('x', 'r', 1))
    agreed()
    ann.history().undo()
    expect(agreed()).toBe('r(a b x c [1-1])')
  })

  // The title and titleUnedited are taken back together or not at all. Bob's B keeps both as they
  // are, while the fill colour, which he left alone, goes back to null. His own undo then returns
  // to A, the title he replaced.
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
    // Since y is in work it stays, and x stays because it holds y. That leaves nothing of the
    // newer step to take back, so the same undo also turns A back into a.
    ann.idsInWork.add('y')
    ann.history().undo()
    expect(agreed()).toBe('r(a x(y))')
  })

  // Ann's x makes it 4 on the right: a x b c. Bob's y raises that to 5, and undoing x must give 4,
  // not the 3 from before her step. In the last row his new title keeps x in place, so the 4 stays
  // as well.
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
    // Redo follows the same rules as undo: removing the summary again would take Bob's x with it.
    ann.history().redo()
    expect(agreed()).toBe('r(a {0-0}sum(x))')
  })

  test('forgets the steps of before when topics have got other ids', () => {
    const { server, ann, agreed } = teamOn('r(a)')
    ann.write(rename('a', 'A'))
    agreed()
    // Only the sheet gets a new id, so the copy repeats the ids of its topics. Steps are told by
    // ids and can't outlive the change that makes them distinct again.
    insertIntoSharedList(sharedContentOf(server), 0, { ...Object(readMainDocument(server).content[0]), id: 'copied' })
    agreed()
    expect(ann.history().canUndo()).toBe(false)
    // With no step left, undo ends at once and changes nothing.
    ann.history().undo()
    expect(agreed()).toBe('r(A) | r(A)')
  })

  test('is not taken for a burial', () => {
    const { ann, bob, agreed } = teamOn('r(a b)')
    ann.write(document => move('a', 'b')(add('x', 'a')(rename('a', 'A')(document))))
    ann.history().undo()
    expect(agreed()).toBe('r(a b)')
    // Moving a again must not bring back anything the undo took away: neither x nor the title A
    // may return.
    bob.write(move('a', 'b'))
    expect(agreed()).toBe('r(b(a))')
  })
})
