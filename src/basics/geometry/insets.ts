import type { Rect } from './rect'

/** Distances inwards from the four sides of a rect; negative ones grow it. */
export interface Insets {
  readonly left: number
  readonly top: number
  readonly right: number
  readonly bottom: number
}

export const zeroInsets: Insets = Object.freeze({ left: 0, top: 0, right: 0, bottom: 0 })

/** One number sets all sides, two set left and right, then top and bottom; or a copy of an insets record. */
export function insetsOf(insets: Insets): Insets
export function insetsOf(left: number, top?: number, right?: number, bottom?: number): Insets
export function insetsOf(left: Insets | number, top?: number, right?: number, bottom?: number): Insets {
  if (typeof left !== 'number') return { left: left.left, top: left.top, right: left.right, bottom: left.bottom }
  const upper = top ?? left
  return { left, top: upper, right: right ?? left, bottom: bottom ?? upper }
}

/** The insets summed side by side; null for none. */
export function concatInsets(first: Insets, ...rest: readonly Insets[]): Insets
export function concatInsets(...insets: readonly Insets[]): Insets | null
export function concatInsets(...insets: readonly Insets[]): Insets | null {
  let sum = insets[0] ?? null
  for (let i = 1; sum !== null && i < insets.length; i++) {
    const next = insets[i]!
    sum = {
      left: sum.left + next.left,
      top: sum.top + next.top,
      right: sum.right + next.right,
      bottom: sum.bottom + next.bottom,
    }
  }
  return sum
}

export function invertInsets<T extends Insets>(insets: T): T & Insets {
  return { ...insets, left: -insets.left, top: -insets.top, right: -insets.right, bottom: -insets.bottom }
}

export function scaleInsets<T extends Insets>(insets: T, sx: number, sy = sx): T & Insets {
  return {
    ...insets,
    left: insets.left * sx,
    top: insets.top * sy,
    right: insets.right * sx,
    bottom: insets.bottom * sy,
  }
}

/** The rect shrunk by the insets. Takes x, y, width and height as they are, also where they are negative. */
export function inset<T extends Rect>(rect: T, insets: Insets): T & Rect {
  return {
    ...rect,
    x: rect.x + insets.left,
    y: rect.y + insets.top,
    width: rect.width - insets.left - insets.right,
    height: rect.height - insets.top - insets.bottom,
  }
}
