import { isNearlyEqual } from '../numbers'
import type { Point } from './point'
import type { Vector } from './vector'

/** Maps (x, y) to (a·x + c·y + tx, b·x + d·y + ty). */
export interface AffineTransform {
  readonly a: number
  readonly b: number
  readonly c: number
  readonly d: number
  readonly tx: number
  readonly ty: number
}

export const identityTransform: AffineTransform = Object.freeze({ a: 1, b: 0, c: 0, d: 1, tx: 0, ty: 0 })

export function isIdentityTransform(m: AffineTransform): boolean {
  return (
    isNearlyEqual(m.a, 1) &&
    isNearlyEqual(m.b, 0) &&
    isNearlyEqual(m.c, 0) &&
    isNearlyEqual(m.d, 1) &&
    isNearlyEqual(m.tx, 0) &&
    isNearlyEqual(m.ty, 0)
  )
}

/** Moves by a vector or by tx and ty. A single number moves along both axes. */
export function translationOf(by: Vector | number, ty?: number): AffineTransform {
  return typeof by === 'number'
    ? { a: 1, b: 0, c: 0, d: 1, tx: by, ty: ty ?? by }
    : { a: 1, b: 0, c: 0, d: 1, tx: by.x, ty: by.y }
}

export function scalingOf(sx: number, sy = sx): AffineTransform {
  return { a: sx, b: 0, c: 0, d: sy, tx: 0, ty: 0 }
}

export const verticalFlipTransform: AffineTransform = Object.freeze(scalingOf(1, -1))

export function rotationOf(angle: number): AffineTransform {
  const cos = Math.cos(angle)
  const sin = Math.sin(angle)
  return { a: cos, b: sin, c: -sin, d: cos, tx: 0, ty: 0 }
}

/** One transform that does what the given ones do in turn, the first one first; null for none. */
export function concatTransforms(first: AffineTransform, ...rest: readonly AffineTransform[]): AffineTransform
export function concatTransforms(...transforms: readonly AffineTransform[]): AffineTransform | null
export function concatTransforms(...transforms: readonly AffineTransform[]): AffineTransform | null {
  let result = transforms[0] ?? null
  for (let i = 1; result !== null && i < transforms.length; i++) {
    const m: AffineTransform = result
    const n = transforms[i]!
    result = {
      a: m.a * n.a + m.b * n.c,
      b: m.a * n.b + m.b * n.d,
      c: m.c * n.a + m.d * n.c,
      d: m.c * n.b + m.d * n.d,
      tx: m.tx * n.a + m.ty * n.c + n.tx,
      ty: m.tx * n.b + m.ty * n.d + n.ty,
    }
  }
  return result
}

export function applyTransformToPoint<T extends Point>(p: T, m: AffineTransform): T & Point {
  return { ...p, x: m.a * p.x + m.c * p.y + m.tx, y: m.b * p.x + m.d * p.y + m.ty }
}
