/** The absolute tolerance of geometric comparisons, in view units. */
export const DEFAULT_TOLERANCE = 1e-7

export function isNearlyEqual(a: number, b: number, tolerance = DEFAULT_TOLERANCE): boolean {
  return Math.abs(a - b) <= tolerance
}

/** Whether the value lies between a and b (in either order), the range widened by the tolerance on both sides. */
export function isBetweenWithin(value: number, a: number, b: number, tolerance: number): boolean {
  return a < b ? value >= a - tolerance && value <= b + tolerance : value >= b - tolerance && value <= a + tolerance
}

/** Interpolates between two numbers for t from 0 to 1, and extrapolates beyond. */
export function interpolateAt(t: number): (a: number, b: number) => number {
  return (a, b) => a + (b - a) * t
}

/** The upper bound wins where the two contradict each other. */
export function clamp(value: number, lower: number, upper: number): number {
  return Math.min(Math.max(value, lower), upper)
}
