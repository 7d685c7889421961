/*
 * Drives the engine with a stubbed layout and a hand-run queue, so that each test decides when a
 * deferred run or an image answer happens. A request puts one callback into the queue,
 * `runDeferred` executes it, and a finished figure lands in `figures`. The last test leaves the
 * engine out and checks the timing of `delayedSheetFigureObserver` on a fake clock.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import type { SheetFigure } from '../figures/sheetFigure'
import { makeReusabilityHelper } from '../store/reusability'
import { delayedSheetFigureObserver } from './figurePublisher'
import type { LayoutInstruments } from './instruments'
import { makeLayoutEngine } from './layoutEngine'
import type { LayoutInput } from './layoutInput'

/** Stands in for the layout itself: these tests are about when it runs. */
const layOut = vi.hoisted(() => vi.fn<(input: LayoutInput, instruments: LayoutInstruments) => unknown>())
// Vitest moves this call above the imports, so `layOut` has to come from `vi.hoisted` to exist by
// then.
vi.mock('../sheet/sheetLayout', () => ({
  makeSheetLayout: (_store: unknown, instruments: LayoutInstruments) => (input: LayoutInput) =>
    layOut(input, instruments),
}))

beforeEach(() => {
  layOut.mockReset()
})

function makeEngine(options: { readonly handleError?: (error: unknown) => void } = {}) {
  const deferred: (() => void)[] = []
  const imageAnswers: ((source: string) => void)[] = []
  const figures: SheetFigure[] = []
  const engine = makeLayoutEngine(
    figure => figures.push(figure),
    {
      measureText: () => callback => callback({ width: 1, height: 1 }),
      loadImage: () => callback => void imageAnswers.push(callback),
      defer: callback => void deferred.push(callback),
      stringTranslatorFactory: () => new Promise(() => {}),
      ...options,
    },
    {},
    makeReusabilityHelper(),
  )
  const runDeferred = () => {
    // Emptied before the callbacks run, so a run that they request waits for the next call and
    // isn't counted in this one.
    const callbacks = deferred.splice(0)
    for (const callback of callbacks) callback()
    return callbacks.length
  }
  return { engine, figures, imageAnswers, runDeferred }
}

it('makes one run of several requests, for the last input, and another one when an image arrives', () => {
  layOut.mockImplementation(({ language }, instruments) => ({ language, image: instruments.sourceForImage('a') }))
  const { engine, figures, imageAnswers, runDeferred } = makeEngine()
  for (const language of ['a', 'b', 'c']) engine.layout({ language })
  expect(figures).toEqual([])
  // The first request schedules the run; the other two only replace the input, so 'c' is laid out.
  expect(runDeferred()).toBe(1)
  expect(figures).toEqual([{ language: 'c', image: 'korva-internal:/image/loading-indicator.svg' }])
  imageAnswers[0]?.('picture')
  expect(runDeferred()).toBe(1)
  expect(figures[1]).toEqual({ language: 'c', image: 'picture' })
  expect(runDeferred()).toBe(0)
})

it('stays usable after a failed run, whether or not there is an error handler', () => {
  const errors: unknown[] = []
  for (const options of [{ handleError: (error: unknown) => errors.push(error) }, {}]) {
    layOut.mockReturnValue({}).mockImplementationOnce(() => {
      throw new Error('broken extension')
    })
    const { engine, figures, runDeferred } = makeEngine(options)
    engine.layout({})
    // With a handler the guard answers null and no figure is made. Without one the error leaves
    // the run, which must still reset its running flag, or the next request would be ignored.
    if (options.handleError) runDeferred()
    else expect(runDeferred).toThrow('broken extension')
    expect(figures).toHaveLength(0)
    engine.layout({})
    runDeferred()
    expect(figures).toHaveLength(1)
  }
  expect(errors).toEqual([new Error('broken extension')])
})

it('hands on complete figures at once and incomplete ones at most once per delay', () => {
  vi.useFakeTimers()
  const published: string[] = []
  const startTime = Date.now()
  const observe = delayedSheetFigureObserver<{ readonly pendingTasks: number; readonly name: string }>(
    ({ name }) => published.push(`${name}@${Date.now() - startTime}`),
    callback => {
      const timer = setTimeout(callback, 50)
      return () => clearTimeout(timer)
    },
  )
  const observeAt = (time: number, name: string, pendingTasks: number) =>
    setTimeout(() => observe({ name, pendingTasks }), time)
  observeAt(0, 'a', 3)
  observeAt(10, 'b', 2)
  observeAt(30, 'c', 1)
  observeAt(40, 'd', 0)
  observeAt(200, 'e', 1)
  observeAt(210, 'f', 1)
  observeAt(260, 'g', 1)
  vi.runAllTimers()
  vi.useRealTimers()
  // 'd' is complete, so it goes out at 40 and the wait begun by 'a' yields nothing at 50. 'e'
  // starts a wait at 200 that 'f' takes over without prolonging it: 200 + 50 = 250. 'g' starts its
  // own: 260 + 50 = 310.
  expect(published).toEqual(['d@40', 'f@250', 'g@310'])
})
