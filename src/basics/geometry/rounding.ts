import type { Point } from './point'
import type { Rect } from './rect'

// To the nearest whole number, halves upward, as the host expects its coordinates.

export function roundPoint<T extends Point>(point: T): T & Point {
  return { ...point, x: Math.round(point.x), y: Math.round(point.y) }
}

export function roundRect<T extends Rect>(rect: T): T & Rect {
  return {
    ...rect,
    x: Math.round(rect.x),
    y: Math.round(rect.y),
    width: Math.round(rect.width),
    height: Math.round(rect.height),
  }
}
