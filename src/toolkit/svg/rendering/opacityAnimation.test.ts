/*
 * Drives the opacity code by hand, with frames that pass only when a test asks for them, so that
 * exact values can be checked at exact times. The first group works on the animation controller
 * alone, through a helper that starts one linear animation and collects the values it writes. The
 * second puts the transition phase reconciler on top of a controller and follows one view as it
 * enters, leaves, returns and leaves again.
 */
import { describe, expect, it, vi } from 'vitest'
import type { ShapeView, ViewTransitions } from '../../view/viewRecord'
import { makeAnimationController, makeTransitionPhaseReconciler } from './opacityAnimation'

/** Animation frames that come when the test says so. */
function makeFrames() {
  let waiting: ((time: number) => void)[] = []
  let time = 1000
  return {
    request: (callback: (time: number) => void) => waiting.push(callback),
    pass(milliseconds: number) {
      time += milliseconds
      // The list is emptied before the callbacks run, so a callback that requests another frame
      // waits for the next `pass` instead of running again in this one.
      const callbacks = waiting
      waiting = []
      for (const callback of callbacks) callback(time)
    },
    countWaiting: () => waiting.length,
  }
}

function makeAnimated(to: number, duration: number, from: number) {
  const frames = makeFrames()
  const controller = makeAnimationController(frames.request)
  const values: number[] = []
  const drive = (target: number, newDuration = duration) =>
    controller.drive('a', 'opacity', target, newDuration, 'linear', from, value => values.push(value))
  drive(to)
  // The first frame of a loop only sets the clock and advances nothing; from here on each `pass`
  // moves the animation.
  frames.pass(0)
  return { frames, controller, drive, value: () => values.at(-1) }
}

describe('an animation', () => {
  it('runs from start to end and then calls back, and no frame is long enough to skip it', () => {
    const { frames, controller, value } = makeAnimated(1, 200, 0)
    const settled = vi.fn()
    controller.notifyOnAllSettled('a', settled)
    expect(value()).toBe(0)
    frames.pass(50)
    expect(value()).toBeCloseTo(0.25)
    // A frame counts for 64 ms at most: 50 + 64 = 114 of 200 ms gives 0.57.
    frames.pass(5000)
    expect(value()).toBeCloseTo(0.57)
    for (let frame = 0; frame < 2; frame++) frames.pass(64)
    expect(value()).toBe(1)
    expect(settled).toHaveBeenCalledOnce()
    expect([controller.hasRunning('a'), frames.countWaiting()]).toEqual([false, 0])
  })

  it('turns back to its start, and goes from where it is to a new end', () => {
    const { frames, drive, value } = makeAnimated(1, 100, 0)
    frames.pass(60)
    // The target is the old start, so the 60 ms already run are played backwards: after 20 ms 40
    // of 100 are left, hence 0.4.
    drive(0)
    frames.pass(20)
    expect(value()).toBeCloseTo(0.4)
    // 0.8 is neither end of the running animation, so a new one starts at 0.4; half of its 40 ms
    // brings 0.6.
    drive(0.8, 40)
    frames.pass(20)
    expect(value()).toBeCloseTo(0.6)
  })

  it('writes the end at once when there is no time or no way to go', () => {
    const { frames, controller, value } = makeAnimated(1, 0, 0)
    expect(value()).toBe(1)
    const settled = vi.fn()
    controller.notifyOnAllSettled('a', settled)
    controller.drive('a', 'opacity', 0.5, 100, 'linear', 0.5, () => {})
    // Even without a running animation the callback waits for the next frame and is not called
    // from within `drive`.
    expect(settled).not.toHaveBeenCalled()
    frames.pass(16)
    expect(settled).toHaveBeenCalledOnce()
  })
})

describe('views that come and go', () => {
  const opacity: ViewTransitions['opacity'] = { enter: { from: 0, duration: 100 }, exit: { to: 0, duration: 100 } }
  const view = (id: string, transitions?: ViewTransitions): ShapeView => ({
    id,
    type: 'shape',
    path: [],
    ...(transitions && { transitions }),
  })

  it('stay above the others until they have faded out, unless they come back', () => {
    const frames = makeFrames()
    const controller = makeAnimationController(frames.request)
    const renderAgain = vi.fn()
    const { reconcile } = makeTransitionPhaseReconciler(controller, renderAgain)
    const phaseOf = () => controller.getPendingPhase('a')
    const plain = [view('b')]
    const both = [view('a', { opacity }), view('b')]
    expect(reconcile(plain)).toBe(plain)

    reconcile(both)
    expect(phaseOf()).toBe('enter')
    reconcile(both)
    expect(phaseOf()).toBe('update')

    expect(reconcile(plain).map(({ id, opacity }) => [id, opacity])).toEqual([
      ['b', undefined],
      ['a', 0],
    ])
    expect(phaseOf()).toBe('exit')
    expect(reconcile(both)).toHaveLength(2)
    expect(phaseOf()).toBe('update')

    reconcile(plain)
    // Two callbacks are registered by now, one for each exit. Both run in the next frame, but the
    // one from the first exit finds another copy of the view and does nothing, so there is one new
    // render.
    controller.drive('a', 'opacity', 0, 0, 'linear', 1, () => {})
    frames.pass(16)
    expect(renderAgain).toHaveBeenCalledOnce()
    expect(reconcile(plain)).toBe(plain)
  })
})
