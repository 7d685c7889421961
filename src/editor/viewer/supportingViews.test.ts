import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { zeroInsets } from '../../basics/geometry/insets'
import { zeroPoint } from '../../basics/geometry/point'
import { mergeSupportingViews, type SupportingViews } from '../../interaction/handling/supportingViews'
import { publisher } from '../../toolkit/streams/streams'
import { initialViewportMetricsWith, type ViewportMetrics } from '../../toolkit/viewport/viewportMetrics'
import { followSupportingViews } from './supportingViews'

beforeEach(() => {
  vi.useFakeTimers()
  vi.stubGlobal('window', new EventTarget())
})
afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

const area = { x: 1, y: 2, width: 3, height: 4 }
const title = { ...area, id: 'title' }
const typedTitle = { ...title, type: 'text', content: [], active: true } as const

const ask = (views: Partial<SupportingViews>) => mergeSupportingViews([views])

function openSheet(mapWidth = 500) {
  const $supportingViews = publisher(ask({ rectToReveal: title }))
  const viewport = { reveal: vi.fn(), centerOn: vi.fn(), setDraggingMode: vi.fn() }
  const map = { x: -mapWidth / 2, y: -100, width: mapWidth, height: 200 }
  const size = { width: 800, height: 600 }
  const $shownMetrics = publisher<ViewportMetrics>(initialViewportMetricsWith(size, zeroInsets, map, 1, zeroPoint))
  followSupportingViews($supportingViews, viewport, () => true, $shownMetrics)
  vi.advanceTimersByTime(100)
  return { $supportingViews, viewport }
}

test.each<[what: string, next: Partial<SupportingViews>, revealed: readonly unknown[]]>([
  ['a title comes into view, though the next key comes sooner', { textInputView: typedTitle }, [[area]]],
  ['what is selected no longer stays where it is', {}, []],
])('%s', (_, next, revealed) => {
  const { $supportingViews, viewport } = openSheet()
  $supportingViews.next(ask(next))
  vi.advanceTimersByTime(100)
  expect(viewport.reveal.mock.calls).toEqual(revealed)
})

test.each([
  ['a map that has just been fitted to the window stays there', 500, []],
  ['in one that is too large for that, what is selected comes into view', 5000, [[area]]],
])('%s', (_, mapWidth, revealed) => {
  const { viewport } = openSheet(mapWidth)
  window.dispatchEvent(new Event('fitMapToViewport'))
  vi.advanceTimersByTime(200)
  expect(viewport.reveal.mock.calls).toEqual(revealed)
})
