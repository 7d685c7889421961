/* Zooming changes only how wide a cell is. Pages see that width as a level. */
import { clamp } from '../../../basics/numbers'
import type { ZoomConfig } from '../state/config'

export const MIN_ZOOM = 1
export const MAX_ZOOM = 100
const ZOOM_SPAN = MAX_ZOOM - MIN_ZOOM

export function cellWidthToZoom(width: number, min: number, max: number): number {
  const share = max > min ? (width - min) / (max - min) : 0
  return clamp(Math.round(MIN_ZOOM + share * ZOOM_SPAN), MIN_ZOOM, MAX_ZOOM)
}

/** Not quite the inverse: there are more widths than levels. */
export function zoomToCellWidth(zoom: number, min: number, max: number): number {
  return clamp(Math.round(min + ((zoom - MIN_ZOOM) / ZOOM_SPAN) * (max - min)), min, max)
}

export const widerStop = (width: number, { widthByAction, step }: ZoomConfig): number =>
  widthByAction.find(stop => stop > width) ?? width + step

export const narrowerStop = (width: number, { widthByAction, step }: ZoomConfig): number =>
  widthByAction.filter(stop => stop < width).at(-1) ?? width - step

/** The scroll position that keeps the time in place which lies `anchorX` pixels into the view. */
export const calculateScrollAfterZoom = (scrollLeft: number, anchorX: number, ratio: number): number =>
  Math.max(0, (anchorX + scrollLeft) * ratio - anchorX)
