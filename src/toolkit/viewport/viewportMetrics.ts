import type { Insets } from '../geometry/insets'
import type { Point } from '../geometry/point'
import type { Rect } from '../geometry/rect'
import type { Size } from '../geometry/size'

/**
 * How a sheet lies in its viewport: the scaled content sits in a large scrollable layer with blank margins around
 * it, and the viewport scrolls over the layer.
 *
 * Three coordinate spaces: viewport (pixels from the viewport's top-left corner), layer (viewport plus
 * `viewportLocation`) and content (the units of the sheet figure).
 */
export type ViewportMetrics = {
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

const noInsets: Insets = { left: 0, top: 0, right: 0, bottom: 0 }

export function emptyViewportMetrics(): ViewportMetrics {
  return {
    viewportSize: { width: 0, height: 0 },
    viewportInsets: noInsets,
    contentMargins: noInsets,
    contentBounds: { x: 0, y: 0, width: 0, height: 0 },
    zoomScale: 1,
    layerSize: { width: 0, height: 0 },
    viewportLocation: { x: 0, y: 0 },
  }
}

/** A point, a size or a rectangle of the viewport in content coordinates; further fields are kept. */
export function transformFromViewport<Value extends Point | Size>(value: Value, metrics: ContentPlacement): Value {
  const { contentMargins, contentBounds, zoomScale, viewportLocation } = metrics
  return {
    ...value,
    ...(isPointLike(value) && {
      x: (value.x + viewportLocation.x - contentMargins.left) / zoomScale + contentBounds.x,
      y: (value.y + viewportLocation.y - contentMargins.top) / zoomScale + contentBounds.y,
    }),
    ...(isSizeLike(value) && { width: value.width / zoomScale, height: value.height / zoomScale }),
  }
}

/** The inverse of `transformFromViewport`. */
export function transformToViewport<Value extends Point | Size>(value: Value, metrics: ContentPlacement): Value {
  const { contentMargins, contentBounds, zoomScale, viewportLocation } = metrics
  return {
    ...value,
    ...(isPointLike(value) && {
      x: (value.x - contentBounds.x) * zoomScale + contentMargins.left - viewportLocation.x,
      y: (value.y - contentBounds.y) * zoomScale + contentMargins.top - viewportLocation.y,
    }),
    ...(isSizeLike(value) && { width: value.width * zoomScale, height: value.height * zoomScale }),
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
    viewportLocation: { x: 0, y: 0 },
  })
  return {
    x: Math.min(Math.max(layerPosition.x - targetLocation.x, 0), layerSize.width - viewportSize.width),
    y: Math.min(Math.max(layerPosition.y - targetLocation.y, 0), layerSize.height - viewportSize.height),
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
  const visible = uncoveredViewport(viewportSize, viewportInsets)
  const center = { x: visible.x + visible.width / 2, y: visible.y + visible.height / 2 }
  return computeViewportLocationToPlacePointAtTargetLocation(
    contentPoint,
    center,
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
  const layerSize = computeLayerSize(contentBounds, zoomScale, contentMargins)
  const viewportLocation = computeViewportLocationToCenterOn(
    centerPoint,
    layerSize,
    viewportSize,
    viewportInsets,
    contentBounds,
    zoomScale,
    contentMargins,
  )
  return { viewportSize, viewportInsets, contentMargins, contentBounds, zoomScale, layerSize, viewportLocation }
}

/** What a size meant in screen pixels is multiplied by to keep that size on screen while the sheet is zoomed. */
export function scaleFactorForReversedZooming(zoomScale: number): number {
  return zoomScale > 0 ? 1 / zoomScale : 1
}

function uncoveredViewport(size: Size, insets: Insets): Rect {
  return {
    x: insets.left,
    y: insets.top,
    width: size.width - insets.left - insets.right,
    height: size.height - insets.top - insets.bottom,
  }
}

function isPointLike(value: Point | Size): value is Point {
  return 'x' in value && 'y' in value && typeof value.x === 'number' && typeof value.y === 'number'
}

function isSizeLike(value: Point | Size): value is Size {
  return 'width' in value && 'height' in value && typeof value.width === 'number' && typeof value.height === 'number'
}
