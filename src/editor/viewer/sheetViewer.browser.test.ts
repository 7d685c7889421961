/*
 * Opens sheet viewers in a browser page, on a small document of two maps, and checks what the host
 * is told, what is drawn and which input is taken. `openSheets` makes the first map active, and
 * its `show` opens a viewer and notes it for the clean-up. Messages to the host gather in a shared
 * list that is read through `eventsOf` and emptied after each test. Layout and drawing end some
 * time after a change, so tests poll for their results.
 */
import '../page.css'
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { isPointNear } from '../../basics/geometry/point'
import { centerOf } from '../../basics/geometry/rect'
import { createRepositoryFromPatch } from '../../document/repository/transaction'
import { Document } from '../../document/views/document'
import { visibleAreaOf } from '../../toolkit/viewport/viewportMetrics'
import type { SendEvent } from '../hostEvents'
import { makePagePreviews } from '../linkPreviews/pagePreviews'
import { makeSheetManager } from '../sheets/sheetManager'
import type { SheetState } from '../sheets/sheetState'
import { createViewer, type SheetViewer } from './sheetViewer'

const events: [name: string, payload: unknown][] = []
const viewers: SheetViewer[] = []
const send: SendEvent = (name, payload) => events.push([name, payload])

// A sheet's element is appended to `container`, and silently left out of the page if there is
// none. The fixed size gives the tests their numbers: the middle of 800 by 600 is at 400, 300.
beforeEach(() => {
  document.body.innerHTML = '<div id="container" style="width: 800px; height: 600px"></div>'
})

afterEach(() => {
  // `splice(0)` empties the list as it hands the viewers over. A viewer that its test has closed
  // already is disposed of a second time here, so `dispose` must bear that.
  for (const viewer of viewers.splice(0)) viewer.dispose()
  // After the viewers are gone, so that whatever they send while closing isn't left to the next
  // test.
  events.length = 0
})

/**
 * Payloads keep the order in which they were sent, so the last one is the host's latest knowledge.
 */
const eventsOf = (wanted: string) => events.filter(([name]) => name === wanted).map(([, payload]) => payload)

/** A document of two small maps, the first of which shows. */
function openSheets() {
  // Ids contain the map's own id, which keeps them apart between the two sheets. Each map has
  // three topics.
  const mapOf = (id: string) => ({
    id,
    rootTopic: {
      id: `root of ${id}`,
      title: `Center of ${id}`,
      children: [
        { id: `a of ${id}`, title: 'First' },
        { id: `b of ${id}`, title: 'Second' },
      ],
    },
  })
  const sheetManager = makeSheetManager(
    new Document(createRepositoryFromPatch({ sheets: [mapOf('one'), mapOf('two')] })),
  )
  const show = (id: string) => {
    const state = sheetManager.getOrCreateState(id)
    const viewer = createViewer(state, sheetManager, { send, linkPreviews: makePagePreviews(send) })
    viewers.push(viewer)
    return { state, viewer }
  }
  sheetManager.setActiveSheet('one')
  return { sheetManager, show }
}

/**
 * Returns a promise: without `await` a test would go on before the first drawing.
 */
const isDrawn = (viewer: SheetViewer) => expect.poll(() => viewer.isInited()).toBe(true)

function retitleRoot({ $sheet }: SheetState, title: string): void {
  $sheet.next($sheet.value.rootTopic.asMutable().attrs({ title }).commit().ownerSheet)
}

describe('a sheet in the page', () => {
  it('lets the host go on when its layout fails, and is laid out after the next change', async () => {
    // Keeps the expected failure out of the output, and records it: the message is the first
    // argument, the error the second.
    const logged = vi.spyOn(console, 'error').mockImplementation(() => {})
    const { state, viewer } = openSheets().show('one')
    const sound = state.$sheet.value
    const labelled = sound.rootTopic
      .asMutable()
      .attrs({ labels: ['b', 'a'] })
      .commit().ownerSheet
    // No map is known to do this: here the platform refuses to compare the labels.
    const refused = new Error('Refused')
    // `compare` is a getter on the prototype, so it is the getter that is mocked, and merely
    // reading it throws.
    const compare = vi.spyOn(Intl.Collator.prototype, 'compare', 'get').mockImplementation(() => {
      throw refused
    })
    // Comes in the same turn as the opening, so the very first layout already meets the labels
    // that it has to sort.
    state.$sheet.next(labelled.asMutable().attrs({ labelSortOrder: 'auto' }).commit())
    await expect.poll(() => eventsOf('SheetFigurePending').at(-1)).toEqual({ pending: false })
    expect(logged.mock.calls[0]?.[1]).toBe(refused)
    compare.mockRestore()
    logged.mockRestore()

    // The subscription to changes must have outlived the failure, or this sheet would never be
    // laid out.
    state.$sheet.next(sound)
    await isDrawn(viewer)
    expect(viewer.viewport.querySelector('svg')?.textContent).toBe('Center of oneFirstSecond')
  })

  it('is laid out, drawn and drawn again when it changes', async () => {
    const { state, viewer } = openSheets().show('one')
    // Checked without waiting: the message is sent while the viewer is being created.
    expect(eventsOf('SheetFigurePending')).toEqual([{ pending: true }])
    await isDrawn(viewer)
    expect(eventsOf('SheetFigurePending')).toEqual([{ pending: true }, { pending: false }])
    expect(viewer.viewport.querySelector('svg')?.textContent).toBe('Center of oneFirstSecond')

    const figures: unknown[] = []
    state.$sheetFigure.subscribe(figure => figures.push(figure))
    retitleRoot(state, 'Another center')
    await expect.poll(() => viewer.viewport.querySelector('svg')?.textContent).toBe('Another centerFirstSecond')
    // The one that was there and a single new one: no estimate of the title's size was ever shown.
    expect(figures).toHaveLength(2)
  })

  it('has nothing left to do once it is closed', async () => {
    // Faked before the viewer opens, as timers set earlier wouldn't be counted. Animation frames
    // stay real, since the drawing's progress is noted in one.
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
    const { viewer } = openSheets().show('one')
    await isDrawn(viewer)
    viewer.dispose()
    // The count can be read only while the timers are still faked.
    const countOfTimers = vi.getTimerCount()
    vi.useRealTimers()
    expect(countOfTimers).toBe(0)
  })

  it('shows its center in the middle, and keeps it there when the page is resized', async () => {
    const { state, viewer } = openSheets().show('one')
    await isDrawn(viewer)
    const middle = () => {
      const text = [...viewer.viewport.querySelectorAll('span > span')].find(
        span => span.textContent === 'Center of one',
      )
      // If the text is missing, an empty box makes the comparison fail instead of throwing here.
      const box = text?.getBoundingClientRect() ?? new DOMRect()
      const around = viewer.viewport.getBoundingClientRect()
      return { x: box.x + box.width / 2 - around.x, y: box.y + box.height / 2 - around.y }
    }
    // Within one pixel, as the browser may place text at fractions of one.
    expect(isPointNear(middle(), { x: 400, y: 300 }, 1)).toBe(true)
    // Once narrower and once wider than at first: the middle must move from 400 to 150, then to
    // 800.
    for (const width of [300, 1600]) {
      document.getElementById('container')!.style.width = `${width}px`
      // The browser scrolls an element that became too large for its content, and may tell so before the new size.
      viewer.viewport.dispatchEvent(new Event('scroll'))
      // The size observer calls back later, so the new size has to be waited for.
      await expect.poll(() => state.$viewportMetrics.value.viewportSize).toEqual({ width, height: 600 })
      expect(isPointNear(middle(), { x: width / 2, y: 300 }, 1)).toBe(true)
    }
  })

  it('takes input only while it is the active one', async () => {
    const { sheetManager, show } = openSheets()
    const { state } = show('one')
    const requests: string[] = []
    state.$editRequest.subscribe(({ kind }) => requests.push(kind))
    // Goes through the state, as the host's events do. No test step here waits, because a figure
    // that is published meanwhile would add a `layout` request to the list.
    const press = () => {
      const place = { pointerType: 'mouse', pointerId: 1, clientX: 100, clientY: 100, button: 0, bubbles: true }
      state.$viewportEvent.next(new PointerEvent('pointerdown', place))
    }
    press()
    expect(requests).toEqual(['aim', 'reach'])
    sheetManager.setActiveSheet('two')
    // The event still reaches the element; its requests are dropped because the sheet is no longer
    // active.
    press()
    expect(requests).toEqual(['aim', 'reach'])
  })

  it('zooms by the wheel and tells the host, also when that has ended', async () => {
    const { state, viewer } = openSheets().show('one')
    await isDrawn(viewer)
    // Waits for the opening report, which `slice(1)` leaves out below.
    await expect.poll(() => eventsOf('UpdateZoomScale')).toEqual([{ isZooming: false, scale: 1 }])
    // Has to be cancelable, or `defaultPrevented` would stay false whatever the viewer does.
    const wheel = new WheelEvent('wheel', { deltaY: -20, ctrlKey: true, clientX: 400, clientY: 300, cancelable: true })
    viewer.viewport.dispatchEvent(wheel)
    expect(wheel.defaultPrevented).toBe(true)
    await expect.poll(() => state.$viewportMetrics.value.zoomScale).toBe(1.2)
    const reports = (...zooming: boolean[]) => zooming.map(isZooming => ({ isZooming, scale: 1.2 }))
    // The zooming itself is reported by now, its end only later.
    expect(eventsOf('UpdateZoomScale').slice(1)).toEqual(reports(true))
    await expect.poll(() => eventsOf('UpdateZoomScale').slice(1)).toEqual(reports(true, false))
  })

  it('fits its map into the page as soon as there is one', async () => {
    const { state, viewer } = openSheets().show('one')
    const fitMap = () => window.dispatchEvent(new Event('fitMapToViewport'))
    // No figure has been drawn yet, so the wish must be kept until there is one.
    fitMap()
    await isDrawn(viewer)
    const { zoomScale, viewportLocation } = state.$viewportMetrics.value
    // 5 is the viewport's largest scale: a small map isn't blown up to the limit.
    expect(zoomScale).toBeLessThan(5)
    // Fitting again changes nothing, which shows that the early wish was carried out.
    fitMap()
    expect(state.$viewportMetrics.value).toMatchObject({ zoomScale, viewportLocation })
  })

  it('goes back to where an undo says that it was', async () => {
    const { state, viewer } = openSheets().show('one')
    await isDrawn(viewer)
    const former = state.$viewportMetrics.value
    state.$centerOnRequest.next({ x: 150, y: -80 })
    expect(centerOf(visibleAreaOf(state.$viewportMetrics.value))).toEqual({ x: 150, y: -80 })
    // Only the state is set, as an undo does; the viewport follows a little later.
    state.$viewportMetrics.next(former)
    await expect.poll(() => viewer.viewport.scrollLeft).toBe(Math.round(former.viewportLocation.x))
    expect(state.$viewportMetrics.value).toEqual(former)
  })

  it('can be had for a file without ever having been shown', async () => {
    const { state, viewer } = openSheets().show('two')
    // Long enough for a layout to show up if the inactive sheet were wrongly given one.
    await new Promise(resolve => setTimeout(resolve, 50))
    expect(state.$sheetFigure.value).toBeNull()
    const figure = await viewer.figureForExport()
    expect(figure?.pendingTasks).toBe(0)
    // The root and its two children.
    expect(figure?.topicFigureByTopicId.size).toBe(3)
  })

  it('is had for a file with what was changed a moment before', async () => {
    const { state, viewer } = openSheets().show('one')
    await isDrawn(viewer)
    retitleRoot(state, 'Another center')
    // Nothing waits between the change and this call, so the export itself must notice that the
    // last layout was of an older sheet.
    const figure = await viewer.figureForExport()
    const root = figure?.topicFigureByTopicId.get('root of one')
    expect([root?.viewAttributes.transformedTitleText, figure?.pendingTasks]).toEqual(['Another center', 0])
  })
})
