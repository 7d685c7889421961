/*
 * Checks where paths meet lines and segments, the normals at those crossings, and the root finding
 * beneath them. A circle of radius 50 made of four cubic curves serves most of the path tests,
 * because its crossings and normals are known for any angle. The later tests go down to the single
 * segment and the polynomial, so a failure there can explain one further up.
 */
import { expect, test } from 'vitest'
import { parametersOfCubicAtValue, realRootsOfCubic, rootOfPolynomialByNewton } from './curves'
import { pathForOval, pathForRect } from './path'
import {
  intersectionsOfPathWithSegment,
  intersectionsWithNormalsOfPathAndLine,
  isPointOnPath,
} from './pathIntersections'
import { closestPointOnSegment, intersectionOfLines, isPointOnSegment } from './segment'

const origin = { x: 0, y: 0 }
const circle = pathForOval(origin, 50)

// Relationships are cut off where their line crosses the outline of a topic, and aim at points on that outline.
test.each([0, 30, 45, 90, 137, 180, 270, 300])(
  'a segment from the center that ends on a circle meets it, at %d°',
  degrees => {
    const angle = (degrees * Math.PI) / 180
    const onOutline = { x: 50 * Math.cos(angle), y: 50 * Math.sin(angle) }
    // With reach 1 the segment ends right on the outline, which must still count as a crossing;
    // the larger ones pass through it.
    for (const reach of [1, 1.5, 20]) {
      const target = { x: onOutline.x * reach, y: onOutline.y * reach }
      const [crossing, ...others] = intersectionsOfPathWithSegment(circle, origin, target, 0.05)
      // At multiples of 90 degrees the crossing lies where two curves join and may be found on
      // both, so further results are allowed if they nearly coincide with the first.
      expect(others.filter(other => Math.hypot(other.x - crossing!.x, other.y - crossing!.y) > 0.1)).toEqual([])
      expect(crossing!.x).toBeCloseTo(onOutline.x, 0)
      expect(crossing!.y).toBeCloseTo(onOutline.y, 0)
    }
  },
)

test('a segment that ends short of the outline does not meet it', () => {
  expect(intersectionsOfPathWithSegment(circle, origin, { x: 49, y: 0 }, 0.01)).toEqual([])
  // The infinite line through these points does cross the square's sides, at x 0 and 9, but both
  // crossings lie outside the segment.
  expect(
    intersectionsOfPathWithSegment(
      pathForRect({ x: 0, y: 0, width: 9, height: 9 }),
      { x: 1, y: 1 },
      { x: 2, y: 1 },
      0.01,
    ),
  ).toEqual([])
})

test('normals point to the left of the direction of travel', () => {
  const square = pathForRect({ x: -5, y: -5, width: 10, height: 10 })
  const crossings = intersectionsWithNormalsOfPathAndLine(square, { x: 1, y: 0 }, { x: 1, y: 1 })
  // The top side runs to the right, so its left is up, which is negative y; the bottom side runs
  // back and its normal points down. The vectors are as long as the sides, and the two sides
  // parallel to the line give nothing.
  expect(crossings).toEqual([
    { point: { x: 1, y: -5 }, vector: { x: 0, y: -10 } },
    { point: { x: 1, y: 5 }, vector: { x: 0, y: 10 } },
  ])
  for (const { point, vector } of intersectionsWithNormalsOfPathAndLine(circle, origin, { x: 1, y: 0.3 })) {
    const cosine = (point.x * vector.x + point.y * vector.y) / (50 * Math.hypot(vector.x, vector.y))
    // On a clockwise circle the left is outwards, so each normal must follow the radius, here to
    // within about 8 degrees.
    expect(cosine).toBeGreaterThan(0.99)
  }
})

test('points on and beside a path', () => {
  // The first point is about 50.2 from the center, the second about 42.4, too far inside for a
  // tolerance of 2.
  expect(isPointOnPath({ x: 36, y: 35 }, circle, 2)).toBe(true)
  expect(isPointOnPath({ x: 30, y: 30 }, circle, 2)).toBe(false)
  // The tolerance does not lengthen a segment: a point 1 past its end is not on it.
  expect(isPointOnSegment({ x: 11, y: 0 }, origin, { x: 10, y: 0 }, 2)).toBe(false)
  expect(isPointOnSegment(origin, origin, origin, 1)).toBe(false)
  expect(closestPointOnSegment({ x: 15, y: 5 }, origin, { x: 10, y: 0 })).toEqual({ x: 10, y: 0 })
  expect(intersectionOfLines(origin, { x: 1, y: 1 }, { x: 0, y: 2 }, { x: 1, y: 3 })).toBeNull()
})

// Coefficients run from the cube down to the constant. Roots are expected in the order they are
// returned, which is not sorted, and a double root counts once: (x - 1)²(x - 2) gives 2 and 1.
test.each([
  [[0, 0, 0, 5], []],
  [[0, 0, 2, -4], [2]],
  [[0, 1, 0, 1], []],
  [
    [0, 1, -3, 2],
    [2, 1],
  ],
  [
    [1, -6, 11, -6],
    [3, 1, 2],
  ],
  [
    [1, -4, 5, -2],
    [2, 1],
  ],
  [[1, 0, 0, -8], [2]],
] as const)('the real roots of %j', ([a, b, c, d], roots) => {
  const found = realRootsOfCubic(a, b, c, d)
  expect(found).toHaveLength(roots.length)
  for (const [i, root] of roots.entries()) expect(found[i]).toBeCloseTo(root, 9)
})

test.each([1e-6, 1e-4, 1e-2, 1])('a curve that is cubic by %d only is met where it has the value', a => {
  const [p0, p1, p2] = [10, 250, -80]
  // Chosen so that the coefficient of the cube, p3 - 3 p2 + 3 p1 - p0, comes out as a, tiny beside
  // the square's -1710.
  const p3 = a + p0 - 3 * p1 + 3 * p2
  const valueAt = (u: number) => p0 * (1 - u) ** 3 + 3 * p1 * (1 - u) ** 2 * u + 3 * p2 * (1 - u) * u ** 2 + p3 * u ** 3
  for (const u of [0.1, 0.5, 0.9]) {
    const parameters = parametersOfCubicAtValue(p0, p1, p2, p3, valueAt(u))
    // The curve may take the same value at other parameters too, so only the nearest one is
    // compared.
    expect(Math.min(...parameters.map(parameter => Math.abs(parameter - u)))).toBeLessThan(1e-9)
  }
})

test('a root by Newton', () => {
  // The polynomial is (x² + 2x)² - 1, which is zero where x² + 2x = 1.
  expect(rootOfPolynomialByNewton([1, 4, 4, 0, -1], 0.5)).toBeCloseTo(Math.SQRT2 - 1, 7)
  expect(() => rootOfPolynomialByNewton([5], 0)).toThrow('Expected at least 2 coefficients for a polynomial but got 1.')
})
