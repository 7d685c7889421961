/*
 * Checks the viewport metrics with one fixed viewport, content rectangle and center point, varying
 * zoom, insets and target. Most expectations start from `initialViewportMetricsWith`, whose
 * margins and layer size then feed the conversions and the scroll offset.
 */
import { describe, expect, it } from 'vitest'
import {
  computeViewportLocationToPlacePointAtTargetLocation,
  initialViewportMetricsWith,
  transformFromViewport,
  transformToViewport,
  visibleAreaOf,
} from './viewportMetrics'

const viewportSize = { width: 800, height: 600 }
const noInsets = { left: 0, top: 0, right: 0, bottom: 0 }
const contentBounds = { x: -100, y: -50, width: 400, height: 300 }
const center = { x: 100, y: 100 }

describe('viewport metrics', () => {
  it('show the chosen point in the middle of what the host leaves free', () => {
    // Across, the point lies at (100 + 100) * 1 + 800 = 1000 in the layer, and 400 less puts it in
    // the middle: 600.
    const metrics = initialViewportMetricsWith(viewportSize, noInsets, contentBounds, 1, center)
    expect(metrics).toMatchObject({
      contentMargins: { left: 800, top: 600, right: 800, bottom: 600 },
      layerSize: { width: 2000, height: 1500 },
      viewportLocation: { x: 600, y: 450 },
    })
    expect(visibleAreaOf(metrics)).toEqual({ x: -300, y: -200, width: 800, height: 600 })

    // Zooming scales the content but not the margins: 200 * 2 + 800 - 400 = 800.
    const zoomed = initialViewportMetricsWith(viewportSize, noInsets, contentBounds, 2, center)
    expect(zoomed.viewportLocation).toEqual({ x: 800, y: 600 })

    const withKeyboard = initialViewportMetricsWith(
      viewportSize,
      { ...noInsets, bottom: 100 },
      contentBounds,
      1,
      center,
    )
    expect(withKeyboard.contentMargins.bottom).toBe(700)
    // With 100 of 600 pixels covered, the middle of the free height is 250, not 300.
    expect(transformToViewport(center, withKeyboard)).toEqual({ x: 400, y: 250 })
    expect(visibleAreaOf(withKeyboard).height).toBe(500)
  })

  it('convert points, sizes and rectangles there and back, with their further fields', () => {
    const metrics = initialViewportMetricsWith(viewportSize, noInsets, contentBounds, 2.5, center)
    const rect = { x: 13, y: -7, width: 50, height: 25, id: 'a' }
    const content = transformFromViewport(rect, metrics)
    expect(content).toMatchObject({ width: 20, height: 10, id: 'a' })
    const back = transformToViewport(content, metrics)
    // Dividing and multiplying by the zoom may leave rounding errors, hence `closeTo`.
    expect([back.x, back.y, back.width]).toEqual([13, -7, 50].map(value => expect.closeTo(value, 9)))
    // A value without x and y is scaled but not shifted.
    expect(transformToViewport({ width: 2, height: 4 }, metrics)).toEqual({ width: 5, height: 10 })
  })

  it.each([
    [
      { x: 5000, y: 5000 },
      { x: 0, y: 0 },
    ],
    [
      { x: -5000, y: -5000 },
      { x: 1200, y: 900 },
    ],
  ])('keep the layer under the viewport: target %o', (target, expected) => {
    const { layerSize, contentMargins } = initialViewportMetricsWith(viewportSize, noInsets, contentBounds, 1, center)
    const place = computeViewportLocationToPlacePointAtTargetLocation
    // Across, 1000 - 5000 is raised to 0, and 1000 + 5000 is cut to 2000 - 800 = 1200.
    expect(place(center, target, layerSize, viewportSize, contentBounds, 1, contentMargins)).toEqual(expected)
  })
})
