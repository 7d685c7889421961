/*
 * Tests three ways of moving the view: the wheel, the zoom events of the window, and the scrolling
 * of a real element. Wheel events are dispatched in one burst and then checked frame by frame,
 * which shows both their merging and their order. The zoom events are checked for scale and
 * center. The last test leads one scrolling manager through a chain of steps that start from the
 * position left by the ones before, so their order matters.
 */
import { afterEach, expect, test, vi } from 'vitest'
import type { ViewportRequest } from '../../editing/context/editRequest'
import { initialViewportMetricsWith } from '../../toolkit/viewport/viewportMetrics'
import { makeBrowsingInterpreter } from './browsing'
import { lineOf, startInput } from './inputSteps.fixture'
import { makeElementScrollingManager, scrollPositionOf } from './scrollingManager'
import { makeScaleScrollChangeInterpreter } from './zoomCommands'

// The last test fakes the timers itself, and they would stay faked after it without this.
afterEach(() => vi.useRealTimers())

test.each<{ name: string; events: WheelEventInit[]; frames: string[][] }>([
  {
    name: 'what comes between two frames scrolls once',
    events: Array.from({ length: 10 }, () => ({ deltaY: 5 })),
    frames: [['aimOut', 'start 0,0', 'change 0,-50', 'end'], []],
  },
  {
    name: 'scrolling and zooming in turn',
    events: [{ deltaX: 3 }, { deltaY: -80, ctrlKey: true, clientX: 40, clientY: 60 }, { deltaY: 7 }],
    frames: [
      ['aimOut', 'start 0,0', 'change -3,0', 'end'],
      // Not by more than half.
      ['aimOut', 'start 10,10', 'change 10,10 x1.5', 'end'],
      ['aimOut', 'start 0,0', 'change 0,-7', 'end'],
    ],
  },
  {
    name: 'zooming at two places',
    events: [
      { deltaY: 10, metaKey: true, clientX: 40, clientY: 60 },
      { deltaY: 10, metaKey: true, clientX: 41, clientY: 60 },
    ],
    frames: [
      ['aimOut', 'start 10,10', 'change 10,10 x0.9', 'end'],
      ['aimOut', 'start 11,10', 'change 11,10 x0.9', 'end'],
    ],
  },
  {
    name: 'sideways with Shift',
    events: [{ deltaY: 30, shiftKey: true }],
    frames: [['aimOut', 'start 0,0', 'change -30,0', 'end']],
  },
  {
    name: 'Shift with a wheel that knows both ways',
    events: [{ deltaX: 4, deltaY: 30, shiftKey: true }],
    frames: [['aimOut', 'start 0,0', 'change -4,-30', 'end']],
  },
])('$name', ({ events, frames }) => {
  const input = startInput(makeBrowsingInterpreter(), { shouldShiftKeyFlipScrollDirection: true })
  for (const init of events) {
    // Events made by script are not cancelable by default, and preventDefault would then leave
    // defaultPrevented false.
    const event = new WheelEvent('wheel', { cancelable: true, ...init })
    input.viewport.dispatchEvent(event)
    expect(event.defaultPrevented).toBe(true)
  }
  for (const requests of frames) {
    vi.advanceTimersToNextFrame()
    expect(input.play()).toEqual(requests)
  }
})

// A scale between two steps goes to the next one in the direction asked for, as 1.1 to 1.2; the
// largest, 5, stays as it is.
test.each([
  ['zoomIn', 1.1, 1.2],
  ['zoomIn', 5, 5],
  ['zoomOut', 1, 0.8],
  ['zoomOut', 0.2, 0.1],
  ['zoomInit', 3, 1],
])('%s at %d asks for %d around the visible center, while the sheet is shown', (name, zoomScale, expected) => {
  const size = { width: 300, height: 200 }
  const insets = { left: 0, top: 0, right: 0, bottom: 40 }
  const bounds = { x: -500, y: -500, width: 1000, height: 1000 }
  const metrics = initialViewportMetricsWith(size, insets, bounds, zoomScale, { x: 7, y: 9 })
  const requests: ViewportRequest[] = []
  let isActive = true
  const input = startInput(
    makeScaleScrollChangeInterpreter(
      () => isActive,
      () => metrics,
    ),
    {
      onViewportRequest: request => requests.push(request),
    },
  )
  window.dispatchEvent(new Event(name))
  const center = { x: expect.closeTo(7), y: expect.closeTo(9) }
  const wanted = { kind: 'centerOn', preferredVisibleAreaCenter: center, preferredZoomScale: expected }
  expect(requests).toEqual([wanted])

  isActive = false
  window.dispatchEvent(new Event(name))
  // Active again, so that the stop alone accounts for the silence after the last event.
  isActive = true
  input.stop()
  window.dispatchEvent(new Event(name))
  expect(requests).toHaveLength(1)
})

test('scrolls that end elsewhere than the viewport was told are reported, and no others', () => {
  // The frames and the clock are faked together, so the place reached after a given time is exact.
  vi.useFakeTimers({ toFake: ['requestAnimationFrame', 'cancelAnimationFrame', 'performance'] })
  const element = document.createElement('div')
  Object.assign(element.style, { width: '100px', height: '100px', overflow: 'hidden' })
  element.innerHTML = '<div style="width: 2000px; height: 2000px"></div>'
  document.body.append(element)
  const requests: string[] = []
  const manager = makeElementScrollingManager(element, request => requests.push(lineOf(request)))
  manager.suspend()
  // The element may round the fraction away; that difference must not count as a scroll from
  // elsewhere.
  manager.scrollTo({ x: 100.4, y: 0 })
  manager.suspend()
  expect(requests).toEqual([])

  manager.scrollTo({ x: 500.4, y: 0 }, { smooth: true, duration: 160 })
  // The first frame only starts the clock.
  vi.advanceTimersByTime(16 + 80)
  // After 80 of 160 ms the scroll is halfway between 100.4 and 500.4, which reads as 300.
  // Suspending ends it there and reports the place, and the 500 ms that follow move nothing.
  manager.suspend()
  vi.advanceTimersByTime(500)
  expect(scrollPositionOf(element)).toEqual({ x: 300, y: 0 })
  expect(requests).toEqual(['adaptToViewportLocationChange 300,0'])

  manager.scrollTo({ x: 500, y: 20 }, { smooth: true })
  vi.advanceTimersByTime(100)
  // In the midst of a smooth scroll this neither reports the place nor keeps the scroll from
  // reaching 500,20.
  manager.followScroll()
  vi.advanceTimersByTime(500)
  manager.followScroll()
  expect(scrollPositionOf(element)).toEqual({ x: 500, y: 20 })
  expect(requests).toHaveLength(1)

  // What the browser does when a key is pressed.
  element.scrollTop = 60
  manager.followScroll()
  expect(requests.slice(1)).toEqual(['adaptToViewportLocationChange 500,60'])

  // What it does for a framed page, seen by the wheel before the event of the scroll comes.
  element.append(document.createElement('iframe'))
  element.scrollTop = 90
  manager.suspend()
  expect(scrollPositionOf(element)).toEqual({ x: 500, y: 60 })
  expect(requests).toHaveLength(2)

  // The same for a page that takes the focus, though nobody can press in it.
  const frame = document.createElement('iframe')
  // With scrollTop at 60 the box shows 60 to 160, so this frame at 170 is out of view, and 90
  // would bring it in. The scroll is undone all the same.
  frame.style.cssText = 'position: absolute; left: 520px; top: 170px; pointer-events: none'
  // Makes left and top of the absolute children count from this element.
  element.style.position = 'relative'
  element.append(frame)
  frame.focus({ preventScroll: true })
  element.scrollTop = 90
  manager.followScroll()
  expect(scrollPositionOf(element)).toEqual({ x: 500, y: 60 })

  // The same beside a title that is being typed in full view.
  const title = document.createElement('div')
  Object.assign(title, { contentEditable: 'true', textContent: 'typed' })
  title.style.cssText = 'position: absolute; left: 520px; top: 100px'
  element.append(title)
  title.focus({ preventScroll: true })
  // The caret is at the end of a title whose top, at 100, already lies within the 60 to 160 in
  // view, so typing needs no scroll.
  document.getSelection()?.collapse(title.firstChild, 5)
  element.scrollTop = 90
  manager.followScroll()
  expect(scrollPositionOf(element)).toEqual({ x: 500, y: 60 })
  expect(requests).toHaveLength(2)
  element.remove()
})
