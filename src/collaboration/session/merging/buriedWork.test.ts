/*
 * Plays out edits that several pages make to one map without knowing of each other, and compares
 * what they end up with. A team starts from a sketch, in which parentheses hold children, `!x` is
 * a callout, and `[1-1]` a boundary and `{0-0}sum` a summary with the first and last place they
 * cover. What a test checks lies in the order of its writes, exchanges and flushes, so moving one
 * step can remove the conflict. The first group is about work that a crossing edit could bury, the
 * second about removals that must not be undone.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import * as Y from 'yjs'
import { TopicBuilder } from '../../../document/commands/builders/topicBuilder'
import { makeMainDocument } from '../../binding/mainDocument'
import { setSharedMapKey } from '../../binding/sharedJson'
import {
  add,
  type Case,
  change,
  documentOn,
  type Edit,
  editByDelta,
  join,
  move,
  remove,
  rename,
  settle,
  teamOn,
  topicIn,
} from '../team.fixture'

// Timers must be faked before a team is made; after that, delayed work runs only when a test
// advances the clock or flushes.
beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

/**
 * The id doubles as the title because sketches show titles, as the renaming cases do with `A1`.
 */
const addCallout =
  (id: string, topic: string): Edit =>
  document =>
    topicIn(document, topic)
      .asMutable()
      .callout(new TopicBuilder({ id, title: id }))
      .commit().ownerDocument

describe('edits that cross', () => {
  // Each case gives the start, ann's edits, bob's edits and the outcome. Where a and b go from `a
  // b c`, c is left at place 0, so `[0-2]` and `{1-2}` both become 0-0. A boundary that follows y
  // into b still reads `[1-1]`, but now counts b's children, where b1 has place 0.
  test.each<Case>([
    ['deleting the last child spares a new one', 'r(a(a1))', [remove('a1')], [add('x', 'a')], 'r(a(x))'],
    ['two first children both stay', 'r(a)', [add('x', 'a')], [add('y', 'a')], 'r(a(y x))'],
    [
      'a first branch stays beside a first callout',
      'r(a b(c))',
      [move('b', 'a')],
      [addCallout('x', 'a')],
      'r(a(b(c) !x))',
    ],
    [
      'and a first callout beside a first branch',
      'r(a b(c))',
      [addCallout('x', 'a')],
      [move('b', 'a')],
      'r(a(b(c) !x))',
    ],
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
    [
      'a moved boundary stays with its topic',
      'r(x y b(b1) [1-1])',
      [remove('x')],
      [move('y', 'b', 1)],
      'r(b(b1 y [1-1]))',
    ],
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
    // Bob exchanges first, which decides who is the later one: of t and q moved into each other,
    // his move holds and ann's goes back.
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
    // Carl has not received x, so the copy of a that his move makes lacks it.
    carl.write(move('a', 'b'))
    carl.exchange()
    ann.receive()
    // Ann's index has no x now, so her new title is noted without a node and its fate is
    // 'waiting'. Once x is back with its old title, that title is among the replaced ones, so 'X'
    // counts as buried and is written.
    ann.write(rename('x', 'X'), add('y', 'x'))
    ann.sync.flush()
    // Without this check the test could pass though x had never been missing.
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
    // After the deletion a1 is missing until this step. Bob's note on it must outlast that time,
    // which is why a missing element means 'waiting' and not 'removed'.
    ann.history().undo()
    agreed()
    expect(topicIn(ann.$doc.value, 'a1').notes?.text).toBe('Buy bread')
  })

  // 20,000 characters, far above the 64 from which a text is recognised by its hash alone.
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
    // Bob is left out, so only ann can restore his text. Her note took it over when she saw it in
    // the same node, and kept her own text as a replaced one; carl's copy holds just that.
    settle(server, [ann, carl])
    expect(topicIn(documentOn(server), 't').notes?.text).toBe(outcome)
  })

  // With no note in carl's copy, bob's page only waits: an absent note is not among the states he
  // has replaced. Ann has seen the topic without one, so she may bring back the text she knows.
  // Bob has replaced that text, so to him it counts as buried and he writes his own over it.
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
    // The topic's node is still the same and this style is not its first, so the missing colours
    // count as removed and are not written again.
    agreed()
    expect(topicIn(ann.$doc.value, 'a')).toMatchObject({ fillColor: null, lineColor: null })
  })

  test('what is only in one copy of a moved topic stays, also when its author has left', () => {
    const { server, ann, bob } = teamOn('r(t a b)')
    ann.write(move('t', 'a'))
    bob.write(move('t', 'b'), add('x', 't'))
    bob.exchange()
    // x is only in bob's copy and bob takes no further part, so ann must carry it over when she
    // gives up that copy.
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
    // Carl has dropped the copy in b, and ann those in a and c. Together that leaves no t at all,
    // so it has to be written again.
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
    // Carl gave up the t in y for the one in d, while ann wrote d again without t because y had
    // it. Merged, both would be gone.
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
    // There is no flush after the receive, so t may still stand in both a and b when a is moved.
    ann.edit(move('a', 'b'))
    expect(agreed()).toBe('r(b(a(t)))')
  })
})

describe('what a colleague takes away stays away', () => {
  test('also before the server has confirmed that it was there', () => {
    const { server, ann, bob, agreed } = teamOn('r(a b)')
    ann.write(add('x', 'a'), move('b', 'a'))
    // Hands ann's state to the server past her own sync, so she does not learn that it has
    // arrived.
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
  }

  describe.each(Object.entries(writers))('written by %s', (_, write) => {
    // Everybody knows ann's work before it is taken away, but her page has not been told of the
    // removals yet. The tests differ in when it learns of them.
    function afterRemovals() {
      const team = teamOn('r(p(a) q)')
      team.ann.write(add('x', 'a'), add('y', 'p'), rename('a', 'A'))
      team.agreed()
      // The title goes back to 'a', a value that ann's note has replaced. In a copy of the topic
      // that would look buried, so the note must be dropped before a copy comes.
      for (const edit of [remove('x'), remove('y'), rename('a', 'a')]) write(team, edit)
      return team
    }

    test('also when he moves the parent a second later', () => {
      const team = afterRemovals()
      team.ann.receive()
      // Gives the page time to notice the removals in the old maps before the move replaces those
      // with copies.
      vi.advanceTimersByTime(1000)
      write(team, move('p', 'q'))
      expect(team.agreed()).toBe('r(q(p(a)))')
    })

    test('also when he does both while the page sleeps', () => {
      const team = afterRemovals()
      write(team, move('p', 'q'))
      // Removals and move arrive together here, so the page cannot tell them apart and must give
      // up its confirmed notes.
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
    // x has not reached the server, so its note must survive this call; bob's copy of a has no x.
    ann.sync.forgetConfirmedWrites()
    expect(agreed()).toBe('r(b(a(x)))')
  })

  test('a confirmed move does not bring its topic out of a deleted branch', () => {
    const { ann, bob, agreed } = teamOn('r(t q)')
    ann.write(move('t', 'q'))
    agreed()
    // Bob knows that t is in q, unlike in the crossing case above, where a move into a deleted
    // topic goes back.
    bob.write(remove('q'))
    expect(agreed()).toBe('r')
  })
})
