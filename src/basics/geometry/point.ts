import { DEFAULT_TOLERANCE } from '../numbers'
import type { Vector } from './vector'

/** A location in view units; y grows downwards. */
export interface Point {
  readonly x: number
  readonly y: number
}

export const zeroPoint: Point = Object.freeze({ x: 0, y: 0 })

export function isPoint(value: unknown): value is Point {
  return (
    typeof value === 'object' &&
    value !== null &&
    !Array.isArray(value) &&
    'x' in value &&
    'y' in value &&
    typeof value.x === 'number' &&
    typeof value.y === 'number'
  )
}

export function pointOf(p: Point): Point {
  return { x: p.x, y: p.y }
}

export function combinePoints(a: Point, b: Point, combine: (a: number, b: number) => number): Point {
  return { x: combine(a.x, b.x), y: combine(a.y, b.y) }
}

/** Moves a point, a rect or a view record by a vector, or by dx and dy; every other field stays. */
export function translate<T extends Partial<Point>>(value: T, by: Vector | number, dy = 0): T & Point {
  const x = value.x ?? 0
  const y = value.y ?? 0
  return typeof by === 'number' ? { ...value, x: x + by, y: y + dy } : { ...value, x: x + by.x, y: y + by.y }
}

export function rectWithDefaultOrigin<T extends Partial<Point>>(record: T): T & Point {
  return { ...record, x: record.x ?? 0, y: record.y ?? 0 }
}

export function distanceBetween(a: Point, b: Point): number {
  const dx = b.x - a.x
  const dy = b.y - a.y
  return Math.sqrt(dx * dx + dy * dy)
}

export function isPointNear(a: Point, b: Point, tolerance = DEFAULT_TOLERANCE): boolean {
  return Math.abs(a.x - b.x) <= tolerance && Math.abs(a.y - b.y) <= tolerance
}

/** The candidate nearest to the reference, the earliest among equals; null when there are none. */
export function nearestPointTo<T extends Point>(reference: Point, candidates: readonly T[]): T | null {
  let nearest = candidates[0] ?? null
  if (candidates.length < 2) return nearest
  let shortest = Number.POSITIVE_INFINITY
  for (const candidate of candidates) {
    const distance = distanceBetween(reference, candidate)
    if (distance < shortest) {
      shortest = distance
      nearest = candidate
    }
  }
  return nearest
}
