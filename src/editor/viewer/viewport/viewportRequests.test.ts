/*
 * Runs viewport requests through the handler one after another and looks at the metrics that come
 * out. A test builds its starting metrics with `metricsOf`, sends requests through `metricsAfter`,
 * and reads the result by zoom scale, visible area or where a content point lands. The handler is
 * pure, so the same starting metrics can serve several runs within one test.
 */
import { describe, expect, it } from 'vitest'
import { insetsOf, zeroInsets } from '../../../basics/geometry/insets'
import { zeroPoint } from '../../../basics/geometry/point'
import { centerOf, type Rect } from '../../../basics/geometry/rect'
import type { ViewportRequest } from '../../../editing/context/editRequest'
import {
  initialViewportMetricsWith,
  transformToViewport,
  type ViewportMetrics,
  visibleAreaOf,
} from '../../../toolkit/viewport/viewportMetrics'
import { makeViewportRequestHandler } from './viewportRequests'

const limits = { minimumZoomScale: 0.2, maximumZoomScale: 5 }
/**
 * Centered on the zero point, so content that is fitted or shown at the default center has equal
 * room on both sides.
 */
const content: Rect = { x: -1000, y: -500, width: 2000, height: 1000 }

/**
 * At scale 1 around the zero point, the 800 by 600 viewport shows x from -400 to 400 and y from
 * -300 to 300. The numbers in the tests below build on that.
 */
function metricsOf({ bounds = content, zoomScale = 1, center = zeroPoint, insets = zeroInsets } = {}): ViewportMetrics {
  return initialViewportMetricsWith({ width: 800, height: 600 }, insets, bounds, zoomScale, center)
}

/**
 * Folds the requests over a state without a gesture. Only the metrics are answered, so a gesture
 * can't reach from one call into the next and has to be started within the same list.
 */
function metricsAfter(metrics: ViewportMetrics, ...requests: readonly ViewportRequest[]): ViewportMetrics {
  return requests.reduce(makeViewportRequestHandler(limits), { metrics, gestureSession: null }).metrics
}

describe('viewport requests', () => {
  // The margins of 16 leave 768 by 568 pixels. The first content takes the smaller of 768 / 2000
  // and 568 / 1000, which is 0.384. The second would need 768 / 4000 = 0.192 and is held at 0.2.
  // Empty content counts as 1 by 1, which gives 568 and is held at 5.
  it.each<[string, Rect, number]>([
    ['shows all of it', content, 768 / 2000],
    ['that is too wide for the smallest scale', { x: 0, y: 0, width: 4000, height: 1000 }, 0.2],
    ['that is empty', { x: 5, y: 5, width: 0, height: 0 }, 5],
  ])('fits content %s', (_, bounds, zoomScale) => {
    const fitted = metricsAfter(metricsOf({ bounds }), { kind: 'fitContent', margins: insetsOf(16) })
    expect(fitted.zoomScale).toBeCloseTo(zoomScale)
    expect(centerOf(visibleAreaOf(fitted))).toEqual(centerOf(bounds))
  })

  it('keeps the content under the pointer while zooming, also where a limit ends it', () => {
    const pointerLocation = { x: 200, y: 450 }
    const metrics = metricsOf()
    // The content point under the pointer at scale 1: -400 + 200 across and -300 + 450 down.
    const contentPoint = { x: -200, y: 150 }
    expect(transformToViewport(contentPoint, metrics)).toEqual(pointerLocation)
    // The second pinch asks for 20 and ends at the limit of 5. The location must be computed from
    // the limited scale, or the content would slide away from the pointer there.
    for (const [magnifyingScale, zoomScale] of [
      [1.5, 1.5],
      [20, 5],
    ] as const) {
      const zoomed = metricsAfter(
        metrics,
        { kind: 'startViewportGesture', pointerLocation },
        { kind: 'changeViewportGesture', pointerLocation, magnifyingScale },
        { kind: 'endViewportGesture' },
      )
      expect(zoomed.zoomScale).toBe(zoomScale)
      expect(transformToViewport(contentPoint, zoomed)).toEqual(pointerLocation)
    }
  })

  it('ignores a gesture that never started or has ended', () => {
    const metrics = metricsOf()
    const change: ViewportRequest = {
      kind: 'changeViewportGesture',
      pointerLocation: { x: 50, y: 0 },
      magnifyingScale: 2,
    }
    // `toBe` asks for the very same object, not for an equal one, because callers can tell by
    // identity that nothing happened.
    expect(metricsAfter(metrics, change)).toBe(metrics)
    const start: ViewportRequest = { kind: 'startViewportGesture', pointerLocation: zeroPoint }
    expect(metricsAfter(metrics, start, { kind: 'endViewportGesture' }, change)).toBe(metrics)
  })

  it.each<[string, ViewportRequest]>([
    [
      'its content grows to one side',
      { kind: 'adaptToContentBoundsChange', contentBounds: { ...content, x: -3000, width: 4000 } },
    ],
    ['the page is turned', { kind: 'adaptToViewportSizeChange', viewportSize: { width: 600, height: 800 } }],
  ])('keeps what is in the middle when %s', (_, request) => {
    // Away from the middle of the content, so that centering on the content instead of on the
    // former middle would be noticed.
    const center = { x: 120, y: -40 }
    expect(centerOf(visibleAreaOf(metricsAfter(metricsOf({ center }), request)))).toEqual(center)
  })

  it('centers within the zoom limits, and keeps the scale when none is asked for', () => {
    const center = { kind: 'centerOn', preferredVisibleAreaCenter: { x: 10, y: 20 } } as const
    expect(metricsAfter(metricsOf({ zoomScale: 2 }), center).zoomScale).toBe(2)
    expect(metricsAfter(metricsOf(), { ...center, preferredZoomScale: 10 }).zoomScale).toBe(5)
  })
})

describe('revealing', () => {
  // Goes without a constraint ratio, so the viewport moves the whole way.
  const reveal = (metrics: ViewportMetrics, area: Rect) => metricsAfter(metrics, { kind: 'reveal', area })

  it('moves no further than it must', () => {
    const metrics = metricsOf()
    // The free edge is 5 percent of the visible area but at least 20, here 40 across and 30 down.
    // This area lies well within the remaining -360 to 360 and -270 to 270.
    expect(reveal(metrics, { x: -100, y: -100, width: 200, height: 200 })).toEqual(metrics)
    // The visible area ends at 400, and 40 are kept free.
    expect(visibleAreaOf(reveal(metrics, { x: 400, y: 0, width: 100, height: 20 }))).toMatchObject({ x: -260, y: -300 })
  })

  it('centers an area that is too large', () => {
    // The width of 790 exceeds the 720 that remain between the edges. One side that doesn't fit is
    // enough to center on both axes, though the height of 10 would fit easily.
    const area = { x: 0, y: 0, width: 790, height: 10 }
    expect(centerOf(visibleAreaOf(reveal(metricsOf(), area)))).toEqual(centerOf(area))
  })

  // The keyboard leaves 240 of the 600 pixels. At scale 4 these show 60 units of content, and the
  // edges of 20 above and below still leave 20 for the topic's height of 10, so it is moved into
  // the room rather than centered.
  it('brings a topic at the lower edge of the map above the keyboard at any zoom', () => {
    for (const zoomScale of [0.5, 1, 4]) {
      const keyboard = { kind: 'adaptToViewportInsetsChange', viewportInsets: insetsOf(0, 0, 0, 360) } as const
      const metrics = metricsAfter(metricsOf({ zoomScale, center: { x: 0, y: 490 } }), keyboard)
      const topic = { x: -10, y: 480, width: 20, height: 10 }
      const { y, height } = visibleAreaOf(reveal(metrics, topic))
      expect(y + height).toBeGreaterThan(topic.y + topic.height)
    }
  })
})
