/*
 * Builds the views of small square or oval knobs and tells whether a point hits one. A
 * configuration gives the look at zoom 1; the factory scales it once, derives frame and path from
 * it, and answers a function that places a view at each position it is given. The area for hits is
 * worked out apart from the drawn shape, so drawing and hit testing need scales that belong to the
 * same zoom.
 */
import { inset, insetsOf } from '../../basics/geometry/insets'
import { pathForEllipseInRect, pathForRect } from '../../basics/geometry/path'
import { type Point, translate, zeroPoint } from '../../basics/geometry/point'
import { isPointInside, type Rect, rectCenteredAt, scaleRect } from '../../basics/geometry/rect'
import { type Size, scaleSize } from '../../basics/geometry/size'
import { type Rgba, rgba, white } from '../../toolkit/color/rgba'
import type { ShapeView, ViewShadow } from '../../toolkit/view/viewRecord'
import { scaleFactorForReversedZooming } from '../../toolkit/viewport/viewportMetrics'
import { SelectionOutlineColor } from './outlines'

export const InactiveHandleFillColor = rgba(159, 159, 159)

/** How the knob by which something is resized or bent looks, at zoom 1. */
export interface HandleViewConfiguration {
  readonly borderLineWidth: number
  readonly borderColor: Rgba
  readonly fillColor: Rgba
  readonly shapeType: 'rect' | 'oval'
  /** Relative to the position of the handle. */
  readonly shapeBounds: Rect
  readonly shadow: ViewShadow
}

export function defaultHandleViewConfiguration(size: Size = { width: 5, height: 5 }): HandleViewConfiguration {
  return {
    borderLineWidth: 1,
    borderColor: white(),
    fillColor: SelectionOutlineColor,
    shapeType: 'rect',
    shapeBounds: rectCenteredAt(zeroPoint, size),
    shadow: { color: rgba(0, 0, 0, 0.3), blur: 1 },
  }
}

/**
 * Colors, shape type and shadow pass through as they are, so the blur of the shadow doesn't follow
 * the scale.
 */
export function scaledHandleViewConfiguration(
  configuration: HandleViewConfiguration,
  scale: number,
): HandleViewConfiguration {
  return {
    ...configuration,
    borderLineWidth: configuration.borderLineWidth * scale,
    shapeBounds: scaleRect(configuration.shapeBounds, scale),
  }
}

export type HandleViewFactory = (id: string, position: Point, isActive?: boolean) => ShapeView

export function makeHandleViewFactory(configuration: HandleViewConfiguration, scale = 1): HandleViewFactory {
  const { borderLineWidth, borderColor, fillColor, shapeType, shapeBounds, shadow } = scaledHandleViewConfiguration(
    configuration,
    scale,
  )
  // The border lies wholly outside the shape bounds: with the defaults, bounds from -2.5 to 2.5
  // and a line of 1 give a frame from -3.5 to 3.5.
  const frame = inset(shapeBounds, insetsOf(-borderLineWidth))
  // The path counts from the corner of the frame, not from the handle. A stroke straddles its
  // path, so the inset of half a line, here from 0.5 to 6.5 in a frame of 7, keeps it within the
  // frame.
  const rect = inset({ ...frame, ...zeroPoint }, insetsOf(borderLineWidth / 2))
  const path = shapeType === 'oval' ? pathForEllipseInRect(rect) : pathForRect(rect)
  return (id, position, isActive = true) => ({
    id,
    type: 'shape',
    path,
    lineWidth: borderLineWidth,
    lineCap: 'round',
    strokeColor: borderColor,
    fillColor: isActive ? fillColor : InactiveHandleFillColor,
    ...translate(frame, position),
    shadow,
  })
}

/** The area around a handle that answers to the pointer, relative to the handle. It keeps its size on the screen. */
export function handleHitBounds(zoomScale = 1, size: Size = { width: 16, height: 16 }): Rect {
  // A factor of 2 turns the default size into 32 by 32, reaching 16 to each side of the handle.
  return rectCenteredAt(zeroPoint, scaleSize(size, scaleFactorForReversedZooming(zoomScale)))
}

export function isPointOnHandle(point: Point, handlePosition: Point, hitBounds: Rect): boolean {
  return isPointInside(point, translate(hitBounds, handlePosition))
}
