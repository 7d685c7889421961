/*
 * Sends commands through a real dispatcher to a real slideshow, and checks what settings,
 * transitions and log entries come of them. Time is faked, so each test decides how far
 * transitions, font loads and preview pauses have got when the next command arrives. `openPage`
 * builds a fresh page for each case, with one skipped topic and one ordinary topic below the root.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import type { Presenter } from '../deck/presenter'
import { nameOf, slideshowOf, topic, watchTransitions } from '../deck/talk.fixture'
import { makeDispatcher } from './hostCommands'

beforeEach(() => {
  vi.useFakeTimers()
  // Besides keeping the output quiet, the spy on `error` holds the calls that the logging test
  // compares.
  for (const level of ['info', 'error'] as const) vi.spyOn(console, level).mockImplementation(() => {})
})
afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
})

/**
 * `fontTimes` gives the milliseconds that the fonts of an appearance take; one that isn't listed
 * is ready almost at once.
 */
function openPage(fontTimes: Readonly<Record<string, number>> = {}) {
  const slideshow = slideshowOf(topic('R', [topic('A', [], { topicSlide: 'skip' }), topic('B')]))
  const transitions = watchTransitions(slideshow, 100)
  const setSlideSkippedLayer = vi.fn()
  const send = makeDispatcher({
    page: { slideshow, setSlideSkippedLayer },
    fonts: { loadForAppearance: id => new Promise(resolve => setTimeout(resolve, fontTimes[id])) },
    showPreviewView() {},
  })
  // A function, because the values are to be read after the commands have run: [1600, 'default',
  // false] at the start.
  const settings = () => [slideshow.slideSize.width, slideshow.slideAppearanceId, slideshow.disablesWatermark]
  return { slideshow, transitions, setSlideSkippedLayer, send, settings }
}

it.each(['a transition', 'a zoomed picture', 'a preview'])(
  'loses no setting that is sent during %s',
  async busyWith => {
    const { slideshow, send, settings } = openPage()
    const zoom = (toggle: 'show' | 'close') =>
      slideshow.presenterDidReceivePointerInteraction({} as Presenter, {
        kind: 'hit',
        boxId: '',
        modal: { toggle, contentType: 'image' },
      })
    if (busyWith === 'a zoomed picture') zoom('show')
    else send(busyWith === 'a preview' ? 'preview' : 'forward', { topicId: 'R' })
    // Lets the transition, picture or preview get under way before the settings arrive.
    await vi.advanceTimersByTimeAsync(10)
    send('notifyAspectRatio', '4:3')
    send('notifySlideAppearance', 'light')
    send('notifyWatermark', 'false')
    await vi.advanceTimersByTimeAsync(1000)
    // A picture that is still zoomed closes only now, so the settings have to outlast it.
    if (slideshow.isShowingModal) zoom('close')
    await vi.advanceTimersByTimeAsync(1000)
    expect(settings()).toEqual([1200, 'light', true])
  },
)

it('changes the appearance when its fonts are there, unless another was chosen meanwhile', async () => {
  const { send, settings } = openPage({ innocence: 2000, 'hand-drawn': 1000 })
  send('notifySlideAppearance', 'innocence')
  send('notifySlideAppearance', 'hand-drawn')
  // One millisecond before the faster fonts are there, so neither choice may show yet.
  await vi.advanceTimersByTimeAsync(999)
  expect(settings()).toContain('default')
  // At 1000 ms 'hand-drawn' is applied. At 2000 ms the fonts of 'innocence' arrive, but it is no
  // longer the last choice and is dropped.
  await vi.advanceTimersByTimeAsync(5000)
  expect(settings()).toContain('hand-drawn')
})

it('logs what it cannot do, and changes nothing', async () => {
  const { send, settings } = openPage()
  send('notifyAspectRatio', '1:1')
  send('notifySlideAppearance', 'plaid')
  // Every plain object inherits a `constructor`, so this name shows that only the table's own
  // commands can be called.
  send('constructor')
  await vi.runAllTimersAsync()
  expect(vi.mocked(console.error).mock.calls.flat()).toEqual([
    'failed to notifyAspectRatio with 1:1',
    'failed to setAppearanceId with plaid',
    'Exec constructor with error: Error: There is no such command',
  ])
  expect(settings()).toEqual([1600, 'default', false])
})

it('repeats a preview until the next one, and covers a topic without slides', async () => {
  const { send, transitions, setSlideSkippedLayer } = openPage()
  send('preview', { topicId: 'R', slideType: 'topic' })
  // Long enough for two rounds with the pause of 1500 ms between them, too short for a third.
  await vi.advanceTimersByTimeAsync(3000)
  expect(transitions.map(({ targetSlide }) => nameOf(targetSlide)).join(' ')).toBe('R R0 R1 R R0 R1')
  expect(setSlideSkippedLayer).toHaveBeenLastCalledWith(true)
  send('preview', { topicId: 'A' })
  await vi.advanceTimersByTimeAsync(10_000)
  expect(transitions).toHaveLength(6)
  expect(setSlideSkippedLayer).toHaveBeenLastCalledWith(false)
  // The one timer left is the pause of the loop for A; the loop for R has left none behind.
  expect(vi.getTimerCount()).toBe(1)
})
