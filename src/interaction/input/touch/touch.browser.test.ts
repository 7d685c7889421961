/*
 * Plays scripted finger steps to the touch interpreter and compares the requests it sends. The
 * table covers taps, drags, pans and pinches, and how one gesture gives way to another; the last
 * test covers the glide after a quick release. Each case starts an interpreter of its own, so no
 * finger or waiting tap carries over to the next. The waits are chosen around the time limits,
 * such as the 250 ms a tap waits for a second one.
 */
import { expect, test } from 'vitest'
import { type InputStep, startInput } from '../inputSteps.fixture'
import { makeTouchInterpreter, type TouchInterpreterOptions } from './touch'

const SECOND = { finger: 2 } as const

interface Case {
  name: string
  options?: TouchInterpreterOptions
  /**
   * Sets the dragging mode to viewport, in which a held finger pans instead of lifting what is
   * under it.
   */
  pansByLongPress?: boolean
  steps: InputStep[]
  /**
   * One line per request: its kind, its location, then a held modifier or a scale other than 1.
   */
  requests: string[]
}

// The numbers follow from the steps. In the pinch, fingers at 100 and 200 have their middle at 150
// and are 100 apart; with the second one at 250 the middle is 175 and the distance 150, hence
// x1.5. In the panning case 8 pixels start nothing and 9 do, hence the start at 59,50 and none at
// 58,50.
test.each<Case>([
  {
    name: 'a tap',
    steps: [
      ['down', 50, 50],
      ['up', 52, 50, { shiftKey: true }],
      ['wait', 250],
    ],
    requests: [
      'aim 50,50',
      'aim 52,50 shift',
      'reach 52,50 shift',
      'tap 52,50 shift',
      'singleTap 52,50 shift',
      'aimOut',
    ],
  },
  {
    name: 'a double tap',
    steps: [
      ['down', 50, 50],
      ['up', 50, 50],
      ['wait', 100],
      ['down', 60, 50],
      ['up', 60, 50],
      ['wait', 500],
    ],
    requests: [
      'aim 50,50',
      'aim 50,50',
      'reach 50,50',
      'tap 50,50',
      'aim 60,50',
      'tap 60,50',
      'doubleTap 60,50',
      'aimOut',
    ],
  },
  {
    name: 'two quick taps at different places: neither is lost',
    steps: [
      ['down', 50, 50],
      ['up', 50, 50],
      ['wait', 200],
      ['down', 70, 50],
      ['up', 70, 50],
      ['wait', 100],
      ['wait', 200],
    ],
    requests: [
      ...['aim 50,50', 'aim 50,50', 'reach 50,50', 'tap 50,50', 'singleTap 50,50'],
      ...['aim 70,50', 'aim 70,50', 'reach 70,50', 'tap 70,50', 'singleTap 70,50', 'aimOut'],
    ],
  },
  {
    name: 'a third tap in time doubles again, one after that time does not',
    steps: [
      ...(['down', 'up', 'down', 'up', 'down', 'up'] as const).map(kind => [kind, 50, 50] as const),
      ['wait', 250],
      ['down', 50, 50],
      ['up', 50, 50],
    ],
    requests: [
      ...['aim 50,50', 'aim 50,50', 'reach 50,50', 'tap 50,50'],
      ...['aim 50,50', 'tap 50,50', 'doubleTap 50,50', 'aimOut'],
      ...['aim 50,50', 'tap 50,50', 'doubleTap 50,50', 'aimOut'],
      ...['aim 50,50', 'aim 50,50', 'reach 50,50', 'tap 50,50'],
    ],
  },
  {
    name: 'a drag after a long press',
    steps: [
      ['down', 50, 50],
      ['wait', 300],
      ['move', 55, 50],
      ['move', 59, 50],
      ['up', 60, 50],
    ],
    requests: ['aim 50,50', 'aim 50,50', 'reach 50,50', 'lift 50,50', 'drag 59,50', 'reveal 59,50', 'drop 60,50'],
  },
  {
    name: 'a handle, which needs no long press',
    options: { canPerformQuickLifting: () => true },
    steps: [
      ['down', 50, 50],
      ['move', 59, 50],
      ['up', 60, 50],
    ],
    requests: ['aim 50,50', 'reach 50,50', 'lift 50,50', 'drag 59,50', 'reveal 59,50', 'drop 60,50'],
  },
  {
    name: 'a long press with a second finger on the glass',
    steps: [
      ['down', 50, 50],
      ['down', 90, 50, SECOND],
      ['wait', 300],
    ],
    requests: ['aim 50,50'],
  },
  {
    name: 'a lost finger ends its drag',
    steps: [['down', 50, 50], ['wait', 300], ['cancel'], ['down', 90, 50]],
    requests: ['aim 50,50', 'aim 50,50', 'reach 50,50', 'lift 50,50', 'dragEnd', 'aim 90,50'],
  },
  {
    name: 'panning, held still before the release',
    steps: [
      ['down', 50, 50],
      ['move', 58, 50],
      ['wait', 10],
      ['move', 59, 50],
      ['move', 80, 50],
      ['wait', 1000],
      ['up', 80, 50],
      ['wait', 100],
    ],
    requests: ['aim 50,50', 'aimOut', 'start 59,50', 'change 59,50', 'change 80,50'],
  },
  {
    name: 'a pinch, after which the finger that is left pans',
    steps: [
      ['down', 100, 50],
      ['down', 200, 50, SECOND],
      ['move', 100, 50],
      ['move', 250, 50, SECOND],
      ['wait', 300],
      ['up', 250, 50, SECOND],
      ['move', 100, 60],
      ['wait', 10],
      ['up', 100, 60],
      ['wait', 20],
    ],
    requests: [
      'aim 100,50',
      'end',
      'aimOut',
      'start 150,50',
      'change 175,50 x1.5',
      'end',
      'aimOut',
      'start 100,60',
      'change 100,60',
    ],
  },
  {
    name: 'a second finger turns panning into a pinch',
    steps: [['down', 100, 50], ['move', 110, 50], ['down', 210, 50, SECOND], ['move', 210, 51, SECOND], ['blur']],
    requests: ['aim 100,50', 'aimOut', 'start 110,50', 'change 110,50', 'end', 'aimOut', 'start 160,50.5', 'end'],
  },
  {
    name: 'panning after a long press, where that moves the view',
    pansByLongPress: true,
    steps: [['down', 50, 50], ['wait', 300], ['move', 60, 50], ['cancel'], ['down', 50, 50], ['move', 60, 50]],
    requests: [
      ...['aim 50,50', 'aimOut', 'start 50,50', 'change 60,50', 'end'],
      ...['aim 50,50', 'aimOut', 'start 60,50', 'change 60,50'],
    ],
  },
])('$name', ({ steps, requests, options, pansByLongPress }) => {
  const input = startInput(makeTouchInterpreter(options), {
    pointerType: 'touch',
    getDraggingMode: () => (pansByLongPress ? 'viewport' : 'default'),
  })
  // The whole list is compared, so an extra request fails as much as a lost one or a changed
  // order.
  expect(input.play(...steps)).toEqual(requests)
})

test('the view glides on after a quick release, until a finger stops it or the interpretation ends', () => {
  const input = startInput(makeTouchInterpreter(), { pointerType: 'touch' })
  // Moves 20 pixels and lifts with no wait in between, so the finger still has speed when it
  // leaves.
  const flick: InputStep[] = [
    ['down', 50, 50],
    ['wait', 10],
    ['move', 70, 50],
    ['up', 70, 50],
  ]
  input.play(...flick)
  // The requests of the flick itself were dropped with the result above, so the changes kept here
  // belong to the glide.
  const steps = input.play(['wait', 5000]).filter(line => line.startsWith('change'))
  expect(steps).toHaveLength(104)
  // Each change is a shift of its own, not a sum: 20 pixels, then 19, so the glide slows down from
  // its first steps.
  expect(steps.slice(0, 2)).toEqual(['change 20,0', 'change 19,0'])

  input.play(...flick, ['wait', 100])
  // The finger comes down while the view still glides. Its aim is all that follows, without a
  // further change.
  expect(input.play(['down', 50, 50], ['wait', 100])).toEqual(['aim 50,50'])
  // The wait lets the tap of that finger run out its 250 ms, so that it is settled before the next
  // flick.
  input.play(['up', 50, 50], ['wait', 500], ...flick)
  // This stops the interpreter right after the release, when a glide is due; the 500 ms that
  // follow must stay silent.
  input.stop()
  expect(input.play(['wait', 500])).toEqual([])
})
