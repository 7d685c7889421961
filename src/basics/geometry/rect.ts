import { DEFAULT_TOLERANCE } from '../numbers'
import { isPoint, type Point } from './point'
import { isSize, type Size } from './size'

/**
 * An origin and a size, in view units. Width and height may be negative: the edges (`leftOf`, `topOf`, `rightOf`,
 * `bottomOf`) and all that is built on them look through that.
 */
export interface Rect extends Point, Size {}

export const zeroRect: Rect = Object.freeze({ x: 0, y: 0, width: 0, height: 0 })

export function isRect(value: unknown): value is Rect {
  return isPoint(value) && isSize(value)
}

export function rectOf(r: Rect): Rect {
  return { x: r.x, y: r.y, width: r.width, height: r.height }
}

export function leftOf(r: Rect): number {
  return r.width < 0 ? r.x + r.width : r.x
}

export function rightOf(r: Rect): number {
  return r.width < 0 ? r.x : r.x + r.width
}

export function topOf(r: Rect): number {
  return r.height < 0 ? r.y + r.height : r.y
}

export function bottomOf(r: Rect): number {
  return r.height < 0 ? r.y : r.y + r.height
}

export function centerOf(r: Rect): Point {
  return { x: r.x + r.width / 2, y: r.y + r.height / 2 }
}

export function topLeftOf(r: Rect): Point {
  return { x: leftOf(r), y: topOf(r) }
}

export function topRightOf(r: Rect): Point {
  return { x: rightOf(r), y: topOf(r) }
}

export function bottomLeftOf(r: Rect): Point {
  return { x: leftOf(r), y: bottomOf(r) }
}

export function bottomRightOf(r: Rect): Point {
  return { x: rightOf(r), y: bottomOf(r) }
}

export function topMiddleOf(r: Rect): Point {
  return { x: r.x + r.width / 2, y: topOf(r) }
}

export function bottomMiddleOf(r: Rect): Point {
  return { x: r.x + r.width / 2, y: bottomOf(r) }
}

export function leftMiddleOf(r: Rect): Point {
  return { x: leftOf(r), y: r.y + r.height / 2 }
}

export function rightMiddleOf(r: Rect): Point {
  return { x: rightOf(r), y: r.y + r.height / 2 }
}

export interface RectCorners {
  readonly topLeft: Point
  readonly topRight: Point
  readonly bottomLeft: Point
  readonly bottomRight: Point
}

export function cornersOf(r: Rect): RectCorners {
  return {
    topLeft: topLeftOf(r),
    topRight: topRightOf(r),
    bottomLeft: bottomLeftOf(r),
    bottomRight: bottomRightOf(r),
  }
}

export function scaleRect<T extends Rect>(r: T, sx: number, sy = sx): T & Rect {
  return { ...r, x: r.x * sx, y: r.y * sy, width: r.width * sx, height: r.height * sy }
}

export function rectCenteredAt<T extends Size>(center: Point, size: T): T & Rect {
  return { ...size, x: center.x - size.width / 2, y: center.y - size.height / 2 }
}

export function unionOfRects(a: Rect, b: Rect): Rect {
  const x = Math.min(leftOf(a), leftOf(b))
  const y = Math.min(topOf(a), topOf(b))
  return {
    x,
    y,
    width: Math.max(rightOf(a), rightOf(b)) - x,
    height: Math.max(bottomOf(a), bottomOf(b)) - y,
  }
}

export function unionOfOptionalRects(a: Rect | null | undefined, b: Rect | null | undefined): Rect | null {
  return a && b ? unionOfRects(a, b) : (a ?? b ?? null)
}

type OptionalRect = Rect | null | undefined

/** The union of all rects, given singly or in lists; nulls are skipped. Null when no rect is left. */
export function boundsOfRects(...rects: readonly (OptionalRect | readonly OptionalRect[])[]): Rect | null {
  let bounds: Rect | null = null
  for (const entry of rects) {
    if (isList(entry)) {
      for (const rect of entry) bounds = unionOfOptionalRects(bounds, rect)
    } else bounds = unionOfOptionalRects(bounds, entry)
  }
  return bounds
}

// Array.isArray does not tell readonly lists apart.
function isList(entry: OptionalRect | readonly OptionalRect[]): entry is readonly OptionalRect[] {
  return Array.isArray(entry)
}

/** The smallest rect that holds all points; null for none. */
export function boundsOfPoints(first: Point, ...rest: readonly Point[]): Rect
export function boundsOfPoints(...points: readonly Point[]): Rect | null
export function boundsOfPoints(...points: readonly Point[]): Rect | null {
  const first = points[0]
  if (first === undefined) return null
  let left = first.x
  let right = first.x
  let top = first.y
  let bottom = first.y
  for (const { x, y } of points) {
    if (x < left) left = x
    else if (x > right) right = x
    if (y < top) top = y
    else if (y > bottom) bottom = y
  }
  return { x: left, y: top, width: right - left, height: bottom - top }
}

/** The overlap; its width or height is zero or negative when the rects have none. */
export function intersectionOfRects(a: Rect, b: Rect): Rect {
  const x = Math.max(leftOf(a), leftOf(b))
  const y = Math.max(topOf(a), topOf(b))
  return {
    x,
    y,
    width: Math.min(rightOf(a), rightOf(b)) - x,
    height: Math.min(bottomOf(a), bottomOf(b)) - y,
  }
}

/** Whether the rects share some area; rects that only touch do not. */
export function doRectsIntersect(a: Rect, b: Rect): boolean {
  return (
    Math.min(rightOf(a), rightOf(b)) > Math.max(leftOf(a), leftOf(b)) &&
    Math.min(bottomOf(a), bottomOf(b)) > Math.max(topOf(a), topOf(b))
  )
}

/** Whether inner lies in outer, edges included. For rects of positive size. */
export function isRectInside(outer: Rect, inner: Rect): boolean {
  return (
    outer.x <= inner.x &&
    outer.y <= inner.y &&
    outer.x + outer.width >= inner.x + inner.width &&
    outer.y + outer.height >= inner.y + inner.height
  )
}

export function isPointInside(p: Point, rect: Rect, tolerance = DEFAULT_TOLERANCE): boolean {
  return (
    p.x >= leftOf(rect) - tolerance &&
    p.x <= rightOf(rect) + tolerance &&
    p.y >= topOf(rect) - tolerance &&
    p.y <= bottomOf(rect) + tolerance
  )
}
