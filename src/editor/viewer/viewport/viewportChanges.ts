import { concatInsets, type Insets, inset, insetsOf, invertInsets, scaleInsets } from '../../../basics/geometry/insets'
import { type Point, translate } from '../../../basics/geometry/point'
import { bottomOf, centerOf, isRectInside, leftOf, type Rect, rightOf, topOf } from '../../../basics/geometry/rect'
import type { Size } from '../../../basics/geometry/size'
import { vectorFor } from '../../../basics/geometry/vector'
import {
  computeLayerSize,
  computePreferredContentMargins,
  computeViewportLocationToPlacePointAtTargetLocation,
  transformFromViewport,
  type ViewportMetrics,
  viewportMetricsToCenterOn,
  visibleAreaOf,
} from '../../../toolkit/viewport/viewportMetrics'

// How the viewport answers to what happens to it. Each function answers new metrics.

export interface ZoomLimits {
  readonly minimumZoomScale: number
  readonly maximumZoomScale: number
}

export function constrainZoomScale(scale: number, { minimumZoomScale, maximumZoomScale }: ZoomLimits): number {
  return Math.min(Math.max(scale, minimumZoomScale), maximumZoomScale)
}

/** What was in the middle stays there. */
export function viewportMetricsWithChangedContentBounds(
  metrics: ViewportMetrics,
  contentBounds: Rect,
): ViewportMetrics {
  return centeredAsBefore(metrics, { ...metrics, contentBounds })
}

/** What was in the middle stays there. */
export function viewportMetricsWithChangedViewportSize(metrics: ViewportMetrics, viewportSize: Size): ViewportMetrics {
  const contentMargins = computePreferredContentMargins(viewportSize, metrics.viewportInsets)
  return centeredAsBefore(metrics, { ...metrics, viewportSize, contentMargins })
}

function centeredAsBefore(before: ViewportMetrics, changed: ViewportMetrics): ViewportMetrics {
  return viewportMetricsToCenterOn(changed, centerOf(visibleAreaOf(before)))
}

export function viewportMetricsWithChangedViewportInsets(
  metrics: ViewportMetrics,
  viewportInsets: Insets,
): ViewportMetrics {
  return { ...metrics, viewportInsets }
}

export function viewportMetricsWithChangedViewportLocation(
  metrics: ViewportMetrics,
  viewportLocation: Point,
): ViewportMetrics {
  return { ...metrics, viewportLocation }
}

/** Shows all of the content, as large as the limits allow; `margins` are in pixels. */
export function viewportMetricsToFitContent(
  metrics: ViewportMetrics,
  margins: Insets,
  limits: ZoomLimits,
): ViewportMetrics {
  const { viewportSize, viewportInsets, contentBounds } = metrics
  const room = inset({ x: 0, y: 0, ...viewportSize }, concatInsets(viewportInsets, margins))
  const scale = Math.min(room.width / Math.max(contentBounds.width, 1), room.height / Math.max(contentBounds.height, 1))
  return viewportMetricsToCenterOn(metrics, centerOf(contentBounds), constrainZoomScale(scale, limits))
}

/** Panning or pinching: the content point where it began follows the pointer. */
export interface ViewportGestureSession {
  readonly initialPointerLocationInContent: Point
  readonly initialZoomScale: number
  readonly pointerLocation: Point
  /** Relative to the start. */
  readonly magnifyingScale: number
}

export function makeViewportGestureSession(metrics: ViewportMetrics, pointerLocation: Point): ViewportGestureSession {
  return {
    initialPointerLocationInContent: transformFromViewport(pointerLocation, metrics),
    initialZoomScale: metrics.zoomScale,
    pointerLocation,
    magnifyingScale: 1,
  }
}

export function mutateViewportMetricsForGestureChange(
  metrics: ViewportMetrics,
  limits: ZoomLimits,
  { initialPointerLocationInContent, initialZoomScale, pointerLocation, magnifyingScale }: ViewportGestureSession,
): ViewportMetrics {
  const { viewportSize, contentMargins, contentBounds } = metrics
  const zoomScale = constrainZoomScale(initialZoomScale * magnifyingScale, limits)
  const layerSize = computeLayerSize(contentBounds, zoomScale, contentMargins)
  const viewportLocation = computeViewportLocationToPlacePointAtTargetLocation(
    initialPointerLocationInContent,
    pointerLocation,
    layerSize,
    viewportSize,
    contentBounds,
    zoomScale,
    contentMargins,
  )
  return { ...metrics, zoomScale, layerSize, viewportLocation }
}

/**
 * Brings an area of the content into view, with some room around it, or into the middle when it is too large for that.
 * With a ratio above 0 the viewport goes only that part of the way.
 */
export function viewportMetricsToRevealArea(
  metrics: ViewportMetrics,
  area: Rect,
  constraintRatio = 0,
): ViewportMetrics {
  const room = roomToRevealIn(metrics)
  if (room.width <= area.width || room.height <= area.height) return viewportMetricsToCenterOn(metrics, centerOf(area))

  const { zoomScale, contentBounds, contentMargins, viewportInsets, viewportLocation } = metrics
  const way = vectorFor(area, shiftedInto(room, area))
  const step = constraintRatio > 0 ? zoomScale * constraintRatio : zoomScale
  const candidate = {
    ...metrics,
    viewportLocation: { x: viewportLocation.x + way.x * step, y: viewportLocation.y + way.y * step },
  }
  const layer = inset(contentBounds, invertInsets(scaleInsets(contentMargins, 1 / zoomScale)))
  const reachable = inset(layer, scaleInsets(viewportInsets, 1 / zoomScale))
  return isRectInside(reachable, visibleAreaOf(candidate)) ? candidate : metrics
}

/** The visible area without its edge. Only what is smaller can be revealed as a whole. */
export function roomToRevealIn(metrics: ViewportMetrics): Rect {
  const visibleArea = visibleAreaOf(metrics)
  const padding = (length: number) => Math.max(20, length * 0.05)
  return inset(visibleArea, insetsOf(padding(visibleArea.width), padding(visibleArea.height)))
}

/** The area, moved as little as it takes to lie within the room. */
function shiftedInto(room: Rect, area: Rect): Rect {
  if (isRectInside(expandOuterRect(room), shrinkInnerRect(area))) return area
  let shifted = area
  if (leftOf(shifted) < leftOf(room)) shifted = translate(shifted, { x: leftOf(room) - leftOf(shifted), y: 0 })
  if (rightOf(shifted) > rightOf(room)) shifted = translate(shifted, { x: rightOf(room) - rightOf(shifted), y: 0 })
  if (topOf(shifted) < topOf(room)) shifted = translate(shifted, { x: 0, y: topOf(room) - topOf(shifted) })
  if (bottomOf(shifted) > bottomOf(room)) shifted = translate(shifted, { x: 0, y: bottomOf(room) - bottomOf(shifted) })
  return shifted
}

export function expandOuterRect({ x, y, width, height }: Rect): Rect {
  return { x: Math.floor(x), y: Math.floor(y), width: Math.ceil(width), height: Math.ceil(height) }
}

export function shrinkInnerRect({ x, y, width, height }: Rect): Rect {
  return { x: Math.ceil(x), y: Math.ceil(y), width: Math.floor(width), height: Math.floor(height) }
}
