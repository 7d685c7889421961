import { type Insets, inset, zeroInsets } from '../../basics/geometry/insets'
import { isPoint, type Point, zeroPoint } from '../../basics/geometry/point'
import { centerOf, type Rect, zeroRect } from '../../basics/geometry/rect'
import { isSize, type Size, zeroSize } from '../../basics/geometry/size'
import { clamp } from '../../basics/numbers'

/**
 * How a sheet lies in its viewport: the scaled content sits in a large scrollable layer with blank margins around
 * it, and the viewport scrolls over the layer.
 *
 * Three coordinate spaces: viewport (pixels from the viewport's top-left corner), layer (viewport plus
 * `viewportLocation`) and content (the units of the sheet figure).
 */
export interface ViewportMetrics {
  readonly viewportSize: Size
  /** Strips of the viewport that the host's own interface covers, in pixels. */
  readonly viewportInsets: Insets
  /** Blank margins around the scaled content inside the layer, in pixels. */
  readonly contentMargins: Insets
  /** In content units. */
  readonly contentBounds: Rect
  /** Pixels per content unit. */
  readonly zoomScale: number
  readonly layerSize: Size
  /** Scroll offset of the viewport over the layer, in pixels. */
  readonly viewportLocation: Point
}

/** What the conversion between viewport and content coordinates reads. */
type ContentPlacement = Pick<ViewportMetrics, 'contentMargins' | 'contentBounds' | 'zoomScale' | 'viewportLocation'>

export function emptyViewportMetrics(): ViewportMetrics {
  return {
    viewportSize: zeroSize,
    viewportInsets: zeroInsets,
    contentMargins: zeroInsets,
    contentBounds: zeroRect,
    zoomScale: 1,
    layerSize: zeroSize,
    viewportLocation: zeroPoint,
  }
}

/** A point, a size or a rectangle of the viewport in content coordinates; further fields are kept. */
export function transformFromViewport<Value extends Point | Size>(value: Value, metrics: ContentPlacement): Value {
  const { contentMargins, contentBounds, zoomScale, viewportLocation } = metrics
  return {
    ...value,
    ...(isPoint(value) && {
      x: (value.x + viewportLocation.x - contentMargins.left) / zoomScale + contentBounds.x,
      y: (value.y + viewportLocation.y - contentMargins.top) / zoomScale + contentBounds.y,
    }),
    ...(isSize(value) && { width: value.width / zoomScale, height: value.height / zoomScale }),
  }
}

/** The inverse of `transformFromViewport`. */
export function transformToViewport<Value extends Point | Size>(value: Value, metrics: ContentPlacement): Value {
  const { contentMargins, contentBounds, zoomScale, viewportLocation } = metrics
  return {
    ...value,
    ...(isPoint(value) && {
      x: (value.x - contentBounds.x) * zoomScale + contentMargins.left - viewportLocation.x,
      y: (value.y - contentBounds.y) * zoomScale + contentMargins.top - viewportLocation.y,
    }),
    ...(isSize(value) && { width: value.width * zoomScale, height: value.height * zoomScale }),
  }
}

/** The whole viewport, in content coordinates. */
export function renderingAreaOf(metrics: ViewportMetrics): Rect {
  const { width, height } = metrics.viewportSize
  return transformFromViewport<Rect>({ x: 0, y: 0, width, height }, metrics)
}

/** The part of the viewport that the host's interface leaves free, in content coordinates. */
export function visibleAreaOf(metrics: ViewportMetrics): Rect {
  return transformFromViewport(uncoveredViewport(metrics.viewportSize, metrics.viewportInsets), metrics)
}

/** Margins wide enough to scroll the content until its edge reaches the opposite edge of the visible area. */
export function computePreferredContentMargins(viewportSize: Size, viewportInsets: Insets): Insets {
  return {
    left: viewportSize.width + viewportInsets.left,
    top: viewportSize.height + viewportInsets.top,
    right: viewportSize.width + viewportInsets.right,
    bottom: viewportSize.height + viewportInsets.bottom,
  }
}

export function computeLayerSize(contentBounds: Rect, zoomScale: number, margins: Insets): Size {
  return {
    width: contentBounds.width * zoomScale + margins.left + margins.right,
    height: contentBounds.height * zoomScale + margins.top + margins.bottom,
  }
}

/** The scroll offset that shows `contentPoint` at `targetLocation` of the viewport, as far as the layer reaches. */
export function computeViewportLocationToPlacePointAtTargetLocation(
  contentPoint: Point,
  targetLocation: Point,
  layerSize: Size,
  viewportSize: Size,
  contentBounds: Rect,
  zoomScale: number,
  margins: Insets,
): Point {
  const layerPosition = transformToViewport<Point>(contentPoint, {
    contentMargins: margins,
    contentBounds,
    zoomScale,
    viewportLocation: zeroPoint,
  })
  return {
    x: clamp(layerPosition.x - targetLocation.x, 0, layerSize.width - viewportSize.width),
    y: clamp(layerPosition.y - targetLocation.y, 0, layerSize.height - viewportSize.height),
  }
}

/** The scroll offset that shows `contentPoint` in the middle of the visible area. */
export function computeViewportLocationToCenterOn(
  contentPoint: Point,
  layerSize: Size,
  viewportSize: Size,
  viewportInsets: Insets,
  contentBounds: Rect,
  zoomScale: number,
  margins: Insets,
): Point {
  return computeViewportLocationToPlacePointAtTargetLocation(
    contentPoint,
    centerOf(uncoveredViewport(viewportSize, viewportInsets)),
    layerSize,
    viewportSize,
    contentBounds,
    zoomScale,
    margins,
  )
}

export function initialViewportMetricsWith(
  viewportSize: Size,
  viewportInsets: Insets,
  contentBounds: Rect,
  zoomScale: number,
  centerPoint: Point,
): ViewportMetrics {
  const contentMargins = computePreferredContentMargins(viewportSize, viewportInsets)
  const metrics = { viewportSize, viewportInsets, contentMargins, contentBounds, zoomScale }
  return viewportMetricsToCenterOn(metrics, centerPoint)
}

/** Shows a content point in the middle of what the host's interface leaves free. */
export function viewportMetricsToCenterOn(
  metrics: Omit<ViewportMetrics, 'layerSize' | 'viewportLocation'>,
  point: Point,
  zoomScale: number = metrics.zoomScale,
): ViewportMetrics {
  const { viewportSize, viewportInsets, contentMargins, contentBounds } = metrics
  const layerSize = computeLayerSize(contentBounds, zoomScale, contentMargins)
  const viewportLocation = computeViewportLocationToCenterOn(
    point,
    layerSize,
    viewportSize,
    viewportInsets,
    contentBounds,
    zoomScale,
    contentMargins,
  )
  return { ...metrics, zoomScale, layerSize, viewportLocation }
}

/** What a size meant in screen pixels is multiplied by to keep that size on screen while the sheet is zoomed. */
export function scaleFactorForReversedZooming(zoomScale: number): number {
  return zoomScale > 0 ? 1 / zoomScale : 1
}

function uncoveredViewport(size: Size, insets: Insets): Rect {
  return inset({ ...size, x: 0, y: 0 }, insets)
}
