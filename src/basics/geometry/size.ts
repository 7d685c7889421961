import type { Insets } from './insets'

export interface Size {
  readonly width: number
  readonly height: number
}

export const zeroSize: Size = Object.freeze({ width: 0, height: 0 })

export function isSize(value: unknown): value is Size {
  return (
    typeof value === 'object' &&
    value !== null &&
    'width' in value &&
    'height' in value &&
    typeof value.width === 'number' &&
    typeof value.height === 'number'
  )
}

export function sizeOf(size: Size): Size {
  return { width: size.width, height: size.height }
}

/** Grows a size by insets, by another size, or by dw and dh. */
export function expandSize<T extends Size>(size: T, by: Insets | Size | number, dh = 0): T & Size {
  if (typeof by === 'number') return { ...size, width: size.width + by, height: size.height + dh }
  if ('left' in by) {
    return { ...size, width: size.width + by.left + by.right, height: size.height + by.top + by.bottom }
  }
  return { ...size, width: size.width + by.width, height: size.height + by.height }
}

export function negateSize<T extends Size>(size: T): T & Size {
  return { ...size, width: -size.width, height: -size.height }
}

export function scaleSize<T extends Size>(size: T, sx: number, sy = sx): T & Size {
  return { ...size, width: size.width * sx, height: size.height * sy }
}

/** One of several things in a row: its length, and the gap that follows it when something comes after. */
export interface StackedSpan {
  readonly length: number
  readonly margin?: number
}

/** How long the spans are in a row. Empty spans drop out together with their margins. */
export function stackedLengthOf(spans: Iterable<StackedSpan>): number {
  let total = 0
  let pendingMargin = 0
  for (const { length, margin = 0 } of spans) {
    if (length === 0) continue
    total += pendingMargin + length
    pendingMargin = margin
  }
  return total
}
