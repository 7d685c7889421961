/*
 * Plays scripted pointer steps into the mouse interpreter and compares the requests that come out,
 * each written as a short string such as "tap 11,12 shift". Every test starts its own input, so no
 * press, timer or drag carries over from one test to the next. What a call of play returns is only
 * what has arrived since the call before; a test drops the requests of its preparation by ignoring
 * that result, and a call without steps just collects. The table holds gestures that need nothing
 * but steps, while the tests below it add options, window events, view changes or a stop.
 */
import { expect, test } from 'vitest'
import { makeTextInputManager } from '../text/textInputManager'
import { type InputStep, startInput } from './inputSteps.fixture'
import { makeMouseInterpreter } from './mouse'

/**
 * The DOM numbers the two differently: "button" is an index, in which 2 is the secondary button,
 * and "buttons" is a bit mask of what is held, in which 2 is the secondary button too.
 */
const SECONDARY = { button: 2, buttons: 2 } as const

// Several cases sit close to a limit of distance. From 10,10 to 12,12 is about 2.8 and still makes
// a double click, while 13,10 is 3 away and makes two single clicks. In the drag, 12,12 and
// 12.5,10 yield nothing; 20,10 then lifts at the point of the press, not at that of the pointer.
// Two quick clicks end after a wait of 150, too early for the second singleTap.
test.each<{ name: string; steps: InputStep[]; requests: string[] }>([
  {
    name: 'a click',
    steps: [
      ['down', 10, 10],
      ['up', 11, 12, { shiftKey: true }],
      ['wait', 199],
      ['wait', 1],
    ],
    requests: ['aim 10,10', 'reach 10,10', 'tap 11,12 shift', 'singleTap 11,12 shift'],
  },
  {
    name: 'a double click, which has the keys of its first click',
    steps: [
      ['down', 10, 10],
      ['up', 10, 10, { ctrlKey: true }],
      ['down', 12, 12],
      ['up', 12, 12],
      ['wait', 500],
    ],
    requests: ['aim 10,10', 'reach 10,10', 'tap 10,10 ctrl', 'doubleTap 12,12 ctrl'],
  },
  {
    name: 'two quick clicks at different places',
    steps: [
      ['down', 10, 10],
      ['up', 10, 10],
      ['wait', 150],
      ['down', 13, 10],
      ['up', 13, 10],
      ['wait', 150],
    ],
    requests: ['aim 10,10', 'reach 10,10', 'tap 10,10', 'singleTap 10,10', 'aim 13,10', 'reach 13,10', 'tap 13,10'],
  },
  {
    name: 'a click after which the pointer moves on',
    steps: [
      ['down', 10, 10],
      ['up', 10, 10],
      ['move', 12, 10],
      ['move', 13, 10],
      ['wait', 500],
    ],
    requests: ['aim 10,10', 'reach 10,10', 'tap 10,10', 'singleTap 10,10', 'aim 13,10'],
  },
  {
    name: 'a drag, which starts at the press',
    steps: [
      ['down', 10, 10],
      ['move', 12, 12],
      ['move', 12.5, 10],
      ['move', 20, 10],
      ['up', 21, 10],
    ],
    requests: ['aim 10,10', 'reach 10,10', 'lift 10,10', 'drag 20,10', 'reveal 20,10', 'drop 21,10'],
  },
  {
    name: 'a drag that leaves the viewport and comes back',
    steps: [['down', 10, 10], ['move', 20, 10], ['leave'], ['move', 30, 10], ['up', 30, 10]],
    requests: ['aim 10,10', 'reach 10,10', 'lift 10,10', 'dragOut', 'drag 30,10', 'reveal 30,10', 'drop 30,10'],
  },
  {
    name: 'a press after a release outside the page',
    steps: [
      ['down', 10, 10],
      ['down', 40, 40],
      ['up', 40, 40],
    ],
    requests: ['aim 10,10', 'reach 10,10', 'aim 40,40', 'reach 40,40', 'tap 40,40'],
  },
  {
    name: 'a press after a drag that was released outside the page',
    steps: [['down', 10, 10], ['move', 20, 10], ['leave'], ['down', 40, 40], ['up', 40, 40]],
    requests: ['aim 10,10', 'reach 10,10', 'lift 10,10', 'dragOut', 'dragEnd', 'aim 40,40', 'reach 40,40', 'tap 40,40'],
  },
  {
    name: 'panning with the secondary button',
    steps: [
      ['down', 10, 10, SECONDARY],
      ['move', 20, 10, SECONDARY],
      ['move', 30, 15, SECONDARY],
      ['up', 30, 15, SECONDARY],
    ],
    requests: ['aimOut', 'start 20,10', 'change 20,10', 'change 30,15', 'end'],
  },
  {
    name: 'a click with the secondary button',
    steps: [
      ['down', 10, 10, SECONDARY],
      ['up', 10, 10, SECONDARY],
      ['wait', 0],
    ],
    requests: ['reach 10,10', 'menu 10,10'],
  },
  { name: 'hovering', steps: [['move', 5, 5, { buttons: 0 }], ['leave']], requests: ['aim 5,5', 'aimOut'] },
])('$name', ({ steps, requests }) => {
  const input = startInput(makeMouseInterpreter())
  // The whole list is compared in order, so a surplus request fails a case just as a lacking one
  // does.
  expect(input.play(...steps)).toEqual(requests)
})

test('a drag follows the keys and the view without a move of the pointer, until the drop', () => {
  const input = startInput(makeMouseInterpreter())
  input.play(['down', 10, 10], ['move', 20, 10], ['move', 30, 10])
  // Neither this key nor the view change below carries a pointer position, so both drags are
  // expected at the last one, 30,10.
  window.dispatchEvent(new KeyboardEvent('keydown', { shiftKey: true }))
  input.changeViewport()
  expect(input.play()).toEqual(['drag 30,10 shift', 'drag 30,10'])
  // The reveal is not among the requests collected before; it takes this wait to arrive.
  expect(input.play(['wait', 16])).toEqual(['reveal 30,10'])
  input.play(['up', 30, 10], ['wait', 50])
  input.changeViewport()
  expect(input.play(['wait', 50])).toEqual([])
})

test('in the dragging mode "viewport" the primary button pans', () => {
  const input = startInput(makeMouseInterpreter(), { getDraggingMode: () => 'viewport' })
  const requests = input.play(['down', 10, 10], ['move', 20, 10], ['blur'], ['up', 20, 10])
  // The blur comes before the release, and two ends are expected for one start, so a receiver has
  // to bear an end while nothing is being panned.
  expect(requests).toEqual(['aim 10,10', 'reach 10,10', 'aimOut', 'start 20,10', 'change 20,10', 'end', 'end'])
})

test('a Control-click opens the menu where that is wanted', () => {
  const input = startInput(makeMouseInterpreter({ translatesCtrlClickAsContextMenu: true }))
  const control = { ctrlKey: true }
  expect(input.play(['down', 10, 10, control], ['up', 11, 10, control])).toEqual([
    'aim 10,10',
    'reach 10,10',
    'menu 11,10',
  ])
  // The release is now 2 away from the press instead of 1, and the same Control-click counts as a
  // tap that keeps its key.
  expect(input.play(['down', 10, 10, control], ['up', 12, 10, control])).toEqual([
    'aim 10,10',
    'reach 10,10',
    'tap 12,10 ctrl',
  ])
})

test('text areas, touches and an edited title keep their events', () => {
  let isActive = true
  // The replaced isActive reads the variable at each call, so the test can end the editing later
  // without a new input.
  const textInputManager = { ...makeTextInputManager(document, () => {}), isActive: () => isActive }
  const { container } = textInputManager
  const input = startInput(makeMouseInterpreter(), { textInputManager })
  const textarea = document.createElement('textarea')
  input.viewport.append(container, textarea)
  // Events made by a script don't bubble unless told to, as real pointer moves do.
  const hover = (target: Element, pointerType = 'mouse') =>
    target.dispatchEvent(new PointerEvent('pointermove', { pointerType, bubbles: true }))
  hover(textarea)
  hover(container)
  hover(input.viewport, 'touch')
  expect(input.play()).toEqual([])
  isActive = false
  hover(container)
  // The event was made without coordinates, which leaves them at 0; -30,-50 is that corner of the
  // window as the requests count it.
  expect(input.play()).toEqual(['aim -30,-50'])
})

test('nothing arrives after the end', () => {
  const input = startInput(makeMouseInterpreter())
  // The stop follows while the singleTap of this click is still due, so the wait below would bring
  // it out if its timer lived on.
  input.play(['down', 10, 10], ['up', 10, 10])
  input.stop()
  expect(input.play(['wait', 500], ['down', 10, 10])).toEqual([])
})
