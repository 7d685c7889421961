/*
 * Plays edit requests against small sketches of a map and compares the sketch or the session that
 * comes out. The handlers for topics, boundaries and zones are chained with the one for canceling,
 * so the tests also show that they don't get in each other's way. play threads the context from
 * one request to the next; the folding test calls the chain itself because its options change
 * midway.
 */
import { expect, test } from 'vitest'
import type { EditContext } from '../../editing/context/editContext'
import type { EditRequest } from '../../editing/context/editRequest'
import type { LockedObject } from '../../editing/context/lockedObjects'
import { contextOf, optionsFor, sketchOf } from '../../editing/context/sketch.fixture'
import { chainRequestHandlers } from '../handling/requestHandler'
import {
  makeRequestHandlerForCancelingAnyEditSession,
  makeRequestHandlerForEditingBoundaryTitleText,
  makeRequestHandlerForEditingTopicTitleText,
  makeRequestHandlerForEditingZoneTitleText,
} from './titleRequestHandlers'

const handle = chainRequestHandlers([
  makeRequestHandlerForEditingTopicTitleText(),
  makeRequestHandlerForEditingBoundaryTitleText(),
  makeRequestHandlerForEditingZoneTitleText(),
  makeRequestHandlerForCancelingAnyEditSession(),
])

/**
 * Carries the whole text so far, not just the new letter: "x" is followed by "xy".
 */
const typed = (text: string): EditRequest => ({
  kind: 'input',
  text,
  textSpans: [{ text }],
  defaultAttributes: {},
  selection: null,
})
const pointer = { pointerType: 'mouse', x: 0, y: 0, ctrl: false, shift: false, alt: false } as const
const [reach, doubleTap] = [
  { kind: 'reach', ...pointer },
  { kind: 'doubleTap', ...pointer },
] as const
const finish = { kind: 'finish' } as const

/** With `pointedId` the pointer rests on that topic all the while. */
function play(sketch: string, requests: readonly EditRequest[], pointedId?: string, lockedObjects?: LockedObject[]) {
  const start = contextOf(sketch)
  const options = { ...optionsFor(start), lockedObjects }
  const pointerTarget = pointedId ? ({ kind: 'topic', id: pointedId } as const) : null
  let context: EditContext = start
  // The target is set again before each request, because handling a key clears it from the
  // context.
  for (const request of requests) context = handle(request, { ...context, pointerTarget }, options)
  return context
}

// Columns: name, sketch before, requests, id of the topic under the pointer, sketch after. A star
// marks what is selected.
test.each<[string, string, EditRequest[], string | undefined, string]>([
  [
    'typing replaces the first selected title',
    'root(a* b*)',
    [typed('x'), typed('xy'), finish],
    undefined,
    'root(xy* b)',
  ],
  ['a press commits', 'root(a* b)', [typed('x'), reach], 'b', 'root(x* b)'],
  ['Escape writes nothing', 'root(a* b)', [typed('x'), { kind: 'cancel' }, finish], undefined, 'root(a* b)'],
  ['a double tap opens what is pointed at', 'root(a* b)', [doubleTap, typed('x'), finish], 'b', 'root(a x*)'],
  ['zones are typed into like the others', 'root(~f) <z:f>*', [typed('x'), finish], undefined, 'root(~f) <x:f>*'],
])('%s', (_, before, requests, pointedId, after) => {
  expect(sketchOf(play(before, requests, pointedId))).toBe(after)
})

test('only the first key scrolls to the title', () => {
  expect(play('root(a*)', [typed('x')]).editSession).toMatchObject({ revealsTextInput: true })
  expect(play('root(a*)', [typed('x'), typed('xy')]).editSession).toMatchObject({ revealsTextInput: false })
})

test('who types into a title that a colleague folds away loses no letter', () => {
  const start = contextOf('root(a(b*))')
  const begun = handle(typed('x'), start, optionsFor(start))
  // From the second key on, the options come from a map where a is folded and b has no place. The
  // session must still take the text and commit it to b.
  const whileFolded = optionsFor(contextOf('root(a+(b))'))
  const goneOn = handle(typed('xy'), begun, whileFolded)
  expect(sketchOf(handle(finish, goneOn, whileFolded))).toBe('root(a(xy*))')
})

test("a pointer on a collaborator's topic stops double taps and presses, and no key", () => {
  // The selected a is free, while b under the pointer is locked.
  const onLocked = (...requests: EditRequest[]) => play('root(a* b)', requests, 'b', [{ kind: 'topic', id: 'b' }])
  expect(onLocked(doubleTap).editSession).toBeNull()
  // The press on b commits nothing, so a keeps its old title; the keys and Enter in the next case
  // don't ask for the pointer and reach a.
  expect(sketchOf(onLocked(typed('x'), reach))).toBe('root(a* b)')
  expect(sketchOf(onLocked(typed('x'), typed('xy'), finish))).toBe('root(xy* b)')
})
