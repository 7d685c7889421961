import { isStructurallyEqual } from '../../basics/equality'
import type { Point } from '../../basics/geometry/point'

/** Items apply in the order of the list. */
export type TransformList = 'none' | readonly TransformItem[]

/** Angles are in degrees. */
export interface TransformItem {
  readonly translate?: Point
  readonly scale?: number | Point
  readonly rotate?: number
  readonly skew?: Skew
}

export interface Skew {
  readonly ax: number
  readonly ay: number
}

export interface TransformComponents {
  readonly translate: Point
  readonly scale: Point
  readonly rotate: number
  readonly skew: Skew
}

const IDENTITY: TransformComponents = {
  translate: { x: 0, y: 0 },
  scale: { x: 1, y: 1 },
  rotate: 0,
  skew: { ax: 0, ay: 0 },
}

/** Items are not multiplied: the last one that holds a component gives its value. */
export function decomposeTransformList(list: TransformList = 'none'): TransformComponents {
  if (list === 'none') return IDENTITY
  return list.reduce<TransformComponents>(
    (before, { translate, scale, rotate, skew }) => ({
      translate: translate ?? before.translate,
      scale: scale === undefined ? before.scale : scaleFactorsOf(scale),
      rotate: rotate ?? before.rotate,
      skew: skew ?? before.skew,
    }),
    IDENTITY,
  )
}

/** Only what differs, to get from one transform to the other. */
export function transformChanges(from: TransformComponents, to: TransformComponents): readonly TransformItem[] {
  const names = ['translate', 'scale', 'rotate', 'skew'] as const
  return names.filter(name => !isStructurallyEqual(from[name], to[name])).map(name => ({ [name]: to[name] }))
}

/** The list that undoes one whose items each hold a single component. */
export function invertTransformList(list: TransformList): TransformList {
  return list === 'none' ? list : list.map(invertItem).reverse()
}

function invertItem({ translate, scale, rotate, skew }: TransformItem): TransformItem {
  const factors = scale === undefined ? null : scaleFactorsOf(scale)
  // Subtracted from 0, not negated: -0 would not survive a trip through JSON.
  return {
    ...(translate && { translate: { x: 0 - translate.x, y: 0 - translate.y } }),
    ...(factors && { scale: { x: 1 / factors.x, y: 1 / factors.y } }),
    ...(rotate !== undefined && { rotate: 0 - rotate }),
    ...(skew && { skew: { ax: 0 - skew.ax, ay: 0 - skew.ay } }),
  }
}

function scaleFactorsOf(scale: number | Point): Point {
  return typeof scale === 'number' ? { x: scale, y: scale } : scale
}
