/*
 * Lets pages of one team change the same map at the same moment, and checks the counts and ranges
 * they agree on afterwards. In a sketch such as r(a b [0-1] {1-1}sum), square brackets hold the
 * places a boundary covers and braces those of a summary, counted from 0 among the children. Edits
 * written without an exchange between them cross.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { readUnbalancedRightCount } from '../../../document/views/unbalancedMap'
import { add, change, documentOf, type Edit, move, onTheRight, remove, stretch, teamOn, topicIn } from '../team.fixture'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

// Three of four topics start on the right. With x and y added there at once each page counts 4,
// yet together they make 5: a x b y c, with d still on the left.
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
  // This pass comes before the two have heard of each other, so it must not make them forget that
  // they have counted topics.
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

test('a boundary stays as a colleague has drawn it who was offline, though its places are those of before', () => {
  const { ann, bob, agreed } = teamOn('r(a b c [0-0])')
  bob.write(stretch(0, 1))
  agreed()
  // Without a the boundary holds b at 0-0, and the stretch adds c. The numbers 0-1 are the old
  // ones but now mean b and c, so comparing numbers alone would miss the change.
  ann.write(remove('a'), stretch(0, 1))
  expect(agreed()).toBe('r(b c [0-1])')
})

test('a boundary and a summary go along with a topic that a colleague moves who does not know of them yet', () => {
  const { ann, bob, agreed } = teamOn('r(a b c(d) [0-0] {0-0}sum(s))')
  const summarize: Edit = document =>
    topicIn(document, 'sum').asSummary()!.asMovable({ rangeStart: 1, rangeEnd: 1 })!.move().ownerDocument
  ann.write(stretch(1, 1), summarize)
  bob.write(move('b', 'c', 1))
  expect(agreed()).toBe('r(a c(d b [1-1] {1-1}sum(s)))')
  bob.history().undo()
  expect(agreed()).toBe('r(a b c(d) [1-1] {1-1}sum(s))')
})

test('a boundary stays around the topic that a colleague puts into it before he moves the first one away', () => {
  const { bob, agreed } = teamOn('r(a b c [0-0])')
  // The range ends as 0-0, just as it began, but around b instead of a. Following a would take the
  // boundary into c.
  bob.write(stretch(0, 1), move('a', 'c'))
  expect(agreed()).toBe('r(b c(a) [0-0])')
})

test('a summary that goes along is not lost when a colleague moves another one there at that moment', () => {
  const { ann, bob, pages, agreed } = teamOn('r(a c d e {1-2}sum(s) {3-3}other)')
  ann.write(move('c', 'a'))
  bob.write(move('d', 'a'))
  pages[2].write(move('e', 'a'))
  // Ann hears of Bob's move here, while the third page's move stays unsent until agreed().
  bob.exchange()
  ann.exchange()
  ann.sync.flush()
  expect(ann.sketch()).toBe('r(a(d c {0-0}sum(s)) e {1-1}other)')
  expect(agreed()).toContain('sum(s)')
})
