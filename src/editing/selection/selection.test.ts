/*
 * Checks moving, extending, selecting all and setting the selection, mostly by comparing sketches
 * of a sheet before and after. In a sketch a star marks a selected topic, a plus a folded one and
 * a tilde a floating one.
 */
import { expect, test } from 'vitest'
import { makeTestLayout } from '../../layout/sheet/layoutOnce.fixture'
import { makeDefaultLayoutExtensions } from '../../plugins/defaultLayoutExtensions'
import type { LinearGrowthDirection } from '../../toolkit/vocabulary/growthDirection'
import { contextOf, optionsFor, run, sketchAfter, sketchOf } from '../context/sketch.fixture'
import {
  makeExecutorForExtendingTopicSelectionByDirection as extend,
  makeExecutorForNavigatingBetweenTopics as navigate,
  topicInDirection,
} from './navigation'
import { makeExecutorForSelectingAllTopics, makeExecutorForSettingSelection } from './settingSelection'

/**
 * Locks the topic by its id, so a sketch needs only a topic named held to have one that can't be
 * selected.
 */
const lockedObjects = [{ kind: 'topic', id: 'held', unselectable: true }] as const

test.each<[before: string, LinearGrowthDirection, after: string | null]>([
  ['root*(a b)', 'right', 'root(a* b)'],
  ['root(a* b* c)', 'down', 'root(a b* c)'],
  ['root(a b(x*))', 'left', 'root(a b*(x))'],
  // No rule of the structure leads from one branch into the next, or to a floating topic.
  ['root(a(x*) b(y))', 'down', 'root(a(x) b(y*))'],
  ['root*(~f ~g)', 'down', 'root(~f* ~g)'],
  ['root(a*)', 'up', 'root(a*)'],
  ['root(a* held)', 'down', 'root(a* held)'],
  ['root(a)', 'down', null],
])('from %s %s', (before, direction, after) => {
  // A null in the last column means that the executor declined, as it does with nothing selected.
  // A move that finds no target gives the same sketch back.
  expect(sketchAfter(navigate, before, { direction, lockedObjects })).toBe(after)
})

test('navigation never lands on a topic that is out of scope', () => {
  const { sheet } = contextOf('root(~f ~g)')
  const { layOut } = makeTestLayout([makeDefaultLayoutExtensions()])
  // With nothing hidden, the same step leads to f, as in the table above.
  expect(topicInDirection(layOut({ sheet, hiddenFloatingTopics: ['f'] }), 'root', 'down')).toBe('g')
})

test.each([
  [navigate, 'root(a c*)'],
  [extend, 'root(a* c*)'],
])('a topic that was deleted a moment ago, but still shows, is passed over', (step, after) => {
  // The figure still has b, c and d, while the sheets below lack some of them.
  const { sheetFigure } = optionsFor(contextOf('root(a* b c d)'))
  expect(sketchAfter(step, 'root(a* c)', { direction: 'down', sheetFigure })).toBe(after)
  // Here b, c and d are all gone, so the search runs out and the selection stays.
  expect(sketchAfter(step, 'root(a*)', { direction: 'down', sheetFigure })).toBe('root(a*)')
})

test('extending the selection goes on from its last topic, and shrinks it on the way back', () => {
  expect(sketchAfter(extend, 'root(a* b* c)', { direction: 'down' })).toBe('root(a* b* c*)')
  expect(sketchAfter(extend, 'root(a* b* c)', { direction: 'up' })).toBe('root(a* b c)')
})

test('selecting all leaves out what is folded away or held by others', () => {
  // The folded a is selected but x beneath it isn't; held is left out while its child y is taken.
  expect(sketchAfter(makeExecutorForSelectingAllTopics, 'root(a+(x) held(y) {0-0}sum ~f)', { lockedObjects })).toBe(
    'root*(a+*(x) held(y*) {0-0}sum* ~f*)',
  )
})

test.each([
  [['x', 'gone'], 'root(a(b(x+*(y))) c)'],
  [['gone'], 'root(a+(b+(x+(y))) c*)'],
])('setting the selection to %o unfolds what hides it', (topics, after) => {
  // Unknown ids drop out. For x, the branches a and b unfold but x itself stays folded; with
  // nothing known left, the sheet and the old selection stay.
  const payload = { selection: { kind: 'topics', topics } } as const
  expect(sketchAfter(makeExecutorForSettingSelection, 'root(a+(b+(x+(y))) c*)', { payload })).toBe(after)
})

test.each([
  ['x', 'a'],
  ['f', 'a'],
  ['hidden', null],
  ['b', null],
])('selecting %s leaves the scope at %s', (id, scopeTopicId) => {
  // The scope survives for x inside it and for the visible floating f, and ends for the hidden
  // floating topic and for b outside.
  const context = { ...contextOf('root(a(x) b ~f ~hidden)'), scopeTopicId: 'a', hiddenFloatingTopics: ['hidden'] }
  const after = run(makeExecutorForSettingSelection, context, {
    payload: { selection: { kind: 'topics', topics: [id] } },
  })!
  expect(sketchOf(after)).toContain(`${id}*`)
  expect(after.scopeTopicId).toBe(scopeTopicId)
})
