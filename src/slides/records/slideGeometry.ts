import type { Insets } from '../../basics/geometry/insets'
import type { Rect } from '../../basics/geometry/rect'
import type { Size } from '../../basics/geometry/size'
import type { SlideSizeId } from '../../toolkit/vocabulary/topicContent/slideSettings'

/** In slide units. The order decides ties in `nearestSlideSizeKey`. */
export const SLIDE_SIZES: Readonly<Record<SlideSizeId, Size>> = {
  '4:3': { width: 1200, height: 900 },
  '16:9': { width: 1600, height: 900 },
  '3:4': { width: 900, height: 1200 },
  '9:16': { width: 900, height: 1600 },
}

export const DEFAULT_SLIDE_SIZE = SLIDE_SIZES['16:9']

const SIZE_KEYS = Object.keys(SLIDE_SIZES) as readonly SlideSizeId[]

/** The key of exactly this size. */
export function slideSizeKeyOf({ width, height }: Size): SlideSizeId | undefined {
  return SIZE_KEYS.find(key => SLIDE_SIZES[key].width === width && SLIDE_SIZES[key].height === height)
}

/** The key whose ratio differs least from the size's; none for a size without a ratio. */
export function nearestSlideSizeKey(size: Size): SlideSizeId | undefined {
  let nearest: SlideSizeId | undefined
  let least = Infinity
  for (const key of SIZE_KEYS) {
    const difference = Math.abs(SLIDE_SIZES[key].width / SLIDE_SIZES[key].height - size.width / size.height)
    if (difference < least) [nearest, least] = [key, difference]
  }
  return nearest
}

/** A square slide is neither portrait nor landscape. */
export function isPortrait({ width, height }: Size): boolean {
  return width < height
}

export function isLandscape({ width, height }: Size): boolean {
  return width > height
}

/** Slide units, or a percentage of a side of the slide. */
export type ViewportLength = number | { readonly pct: number; readonly unit: 'vh' | 'vw' | 'vmax' | 'vmin' }

export const vw = (pct: number): ViewportLength => ({ pct, unit: 'vw' })
export const vh = (pct: number): ViewportLength => ({ pct, unit: 'vh' })
export const vmin = (pct: number): ViewportLength => ({ pct, unit: 'vmin' })

export function resolveViewportLength(length: ViewportLength, { width, height }: Size): number {
  if (typeof length === 'number') return length
  const sides = { vw: width, vh: height, vmax: Math.max(width, height), vmin: Math.min(width, height) }
  return (length.pct * sides[length.unit]) / 100
}

/** Of rectangles given by the positions of their edges, as the page reports them. Touching counts. */
export function edgesOverlap(a: Insets, b: Insets): boolean {
  return a.left <= b.right && b.left <= a.right && a.top <= b.bottom && b.top <= a.bottom
}

/** Touching counts; what is absent overlaps nothing. */
export function rectsOverlap(a: Rect | null | undefined, b: Rect | null | undefined): boolean {
  return !!a && !!b && edgesOverlap(edgesOf(a), edgesOf(b))
}

function edgesOf({ x, y, width, height }: Rect): Insets {
  return { left: x, top: y, right: x + width, bottom: y + height }
}
