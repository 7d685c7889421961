import { DEFAULT_TOLERANCE, isBetweenWithin, isNearlyEqual } from '../numbers'
import type { Point } from './point'

// Curves are given as start, end and then the control points.

/** The point of a cubic curve at parameter u, from 0 at the start to 1 at the end. */
export function pointOnCubicAt(start: Point, end: Point, cp1: Point, cp2: Point, u: number): Point {
  const v = 1 - u
  const ofStart = v * v * v
  const of1 = 3 * v * v * u
  const of2 = 3 * v * u * u
  const ofEnd = u * u * u
  return {
    x: ofStart * start.x + of1 * cp1.x + of2 * cp2.x + ofEnd * end.x,
    y: ofStart * start.y + of1 * cp1.y + of2 * cp2.y + ofEnd * end.y,
  }
}

/** The control points of that part of a cubic curve which lies between two of its parameters. */
export function controlsOfCubicPart(
  start: Point,
  end: Point,
  cp1: Point,
  cp2: Point,
  from: number,
  to: number,
): readonly [cp1: Point, cp2: Point] {
  const controlAt = (u: number, reach: number): Point => {
    const { x, y } = pointOnCubicAt(start, end, cp1, cp2, u)
    const v = 1 - u
    const slopeOf = (p0: number, p1: number, p2: number, p3: number) =>
      v * v * (p1 - p0) + 2 * v * u * (p2 - p1) + u * u * (p3 - p2)
    return {
      x: x + reach * slopeOf(start.x, cp1.x, cp2.x, end.x),
      y: y + reach * slopeOf(start.y, cp1.y, cp2.y, end.y),
    }
  }
  return [controlAt(from, to - from), controlAt(to, from - to)]
}

/** Abscissa and weight of the 24-point Gauss–Legendre rule, for one of each ± pair. */
const GAUSS_LEGENDRE_24: readonly (readonly [abscissa: number, weight: number])[] = [
  [0.06405689286260563, 0.12793819534675216],
  [0.1911188674736163, 0.1258374563468283],
  [0.3150426796961634, 0.12167047292780339],
  [0.4337935076260451, 0.1155056680537256],
  [0.5454214713888396, 0.10744427011596563],
  [0.6480936519369755, 0.09761865210411388],
  [0.7401241915785544, 0.08619016153195327],
  [0.8200019859739029, 0.07334648141108031],
  [0.8864155270044011, 0.05929858491543678],
  [0.9382745520027328, 0.04427743881741981],
  [0.9747285559713095, 0.02853138862893366],
  [0.9951872199970213, 0.0123412297999872],
]

export function lengthOfCubic(start: Point, end: Point, cp1: Point, cp2: Point): number {
  // The derivative of each coordinate as c0 + c1·u + c2·u².
  const x0 = 3 * (cp1.x - start.x)
  const x1 = 2 * (3 * start.x - 6 * cp1.x + 3 * cp2.x)
  const x2 = 3 * (-start.x + 3 * cp1.x - 3 * cp2.x + end.x)
  const y0 = 3 * (cp1.y - start.y)
  const y1 = 2 * (3 * start.y - 6 * cp1.y + 3 * cp2.y)
  const y2 = 3 * (-start.y + 3 * cp1.y - 3 * cp2.y + end.y)
  const speedAt = (u: number): number => {
    const dx = x0 + (x1 + x2 * u) * u
    const dy = y0 + (y1 + y2 * u) * u
    return Math.sqrt(dx * dx + dy * dy)
  }
  let sum = 0
  for (const [abscissa, weight] of GAUSS_LEGENDRE_24) {
    sum += weight * (speedAt(0.5 - 0.5 * abscissa) + speedAt(0.5 + 0.5 * abscissa))
  }
  return 0.5 * sum
}

/** The parameters at which one coordinate of a cubic curve (start p0, controls p1 and p2, end p3) has a value. */
export function parametersOfCubicAtValue(
  p0: number,
  p1: number,
  p2: number,
  p3: number,
  value: number,
  tolerance = DEFAULT_TOLERANCE,
): number[] {
  // A curve stays between its points, and strays only so far from them within the tolerance beyond its ends. Most curves
  // of an outline are told apart by this alone.
  const low = Math.min(p0, p1, p2, p3)
  const high = Math.max(p0, p1, p2, p3)
  const stray = 3 * tolerance * (1 + 2 * tolerance) ** 2 * (high - low)
  if (value < low - stray || value > high + stray) return []
  const roots = realRootsOfCubic(-p0 + 3 * p1 - 3 * p2 + p3, 3 * p0 - 6 * p1 + 3 * p2, -3 * p0 + 3 * p1, p0 - value)
  return roots.filter(u => isBetweenWithin(u, 0, 1, tolerance))
}

/**
 * The real roots of a·x³ + b·x² + c·x + d: the largest, the smallest and the middle one, or the only one. A double root
 * of a cubic is listed once, that of a quadratic twice.
 */
export function realRootsOfCubic(a: number, b: number, c: number, d: number): number[] {
  if (isNearlyEqual(a, 0)) return realRootsOfQuadratic(b, c, d)
  const { root, b1, c1 } = outermostRootOfCubic(a, b, c, d)
  // The others are the roots of what is left when the first one is divided out: a·x² + b1·x + c1.
  const half = -b1 / 2
  const discriminant = half * half - a * c1
  if (discriminant < 0) return [root]
  if (discriminant === 0) return [root, half / a]
  const sum = half + (half < 0 ? -1 : 1) * Math.sqrt(discriminant)
  const lower = Math.min(sum / a, c1 / sum)
  const upper = Math.max(sum / a, c1 / sum)
  return root > lower ? [Math.max(root, upper), lower, Math.min(root, upper)] : [upper, root, lower]
}

/**
 * A root searched by Newton's steps from outside, where they cannot overshoot it. The textbook formula by cosines loses
 * all digits where a is small beside b, as it is for curves that are nearly quadratic, and lines would then miss them.
 * After W. Kahan, "To Solve a Real Cubic Equation".
 */
function outermostRootOfCubic(a: number, b: number, c: number, d: number): { root: number; b1: number; c1: number } {
  let x = -b / a / 3
  let b1 = a * x + b
  let c1 = b1 * x + c
  const height = (c1 * x + d) / a
  const descent = -((a * x + b1) * x + c1) / a
  const side = Math.sign(height)
  const reach = Math.cbrt(Math.abs(height))
  let next = x - side * (descent > 0 ? 1.324718 * Math.max(reach, Math.sqrt(descent)) : reach)
  if (next === x) return { root: x, b1, c1 }
  do {
    x = next
    b1 = a * x + b
    c1 = b1 * x + c
    const slope = (a * x + b1) * x + c1
    // A hair short of the full step, so that rounding cannot carry it past the root.
    next = slope === 0 ? x : x - (c1 * x + d) / slope / 1.000000000000001
  } while (side * next > side * x)
  // Divided out from the end at which less is lost.
  if (Math.abs(a) * x * x > Math.abs(d / x)) {
    c1 = -d / x
    b1 = (c1 - c) / x
  }
  return { root: x, b1, c1 }
}

function realRootsOfQuadratic(b: number, c: number, d: number): number[] {
  if (isNearlyEqual(b, 0)) return isNearlyEqual(c, 0) ? [] : [-d / c]
  const discriminant = c * c - 4 * b * d
  if (discriminant < 0) return []
  const root = Math.sqrt(discriminant)
  return [(root - c) / (2 * b), (-c - root) / (2 * b)]
}

export interface NewtonOptions {
  readonly maximumIterationCount?: number
  /** A step as short as this ends the search. */
  readonly tolerance?: number
  /** So does a slope as flat as this. */
  readonly epsilon?: number
}

/** One root of a polynomial, near the start value. Coefficients run from the highest degree down to the constant. */
export function rootOfPolynomialByNewton(
  coefficients: readonly number[],
  start: number,
  { maximumIterationCount = 10000, tolerance = 1e-7, epsilon = 1e-10 }: NewtonOptions = {},
): number {
  if (coefficients.length < 2) {
    throw new Error(`Expected at least 2 coefficients for a polynomial but got ${coefficients.length}.`)
  }
  let x = start
  for (let k = 0; k <= maximumIterationCount; k++) {
    let value = 0
    let slope = 0
    for (const coefficient of coefficients) {
      slope = slope * x + value
      value = value * x + coefficient
    }
    if (Math.abs(slope) < epsilon) return x
    const next = x - value / slope
    if (Math.abs(next - x) <= tolerance) return next
    x = next
  }
  return x
}
