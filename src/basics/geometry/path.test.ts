/*
 * Checks how paths are built, written as text, walked, measured, flattened and cut, on figures
 * whose results can be worked out by hand. Each test makes its own paths; they share just the
 * origin and a helper that joins the commands' texts. Exact results are compared as they are,
 * while lengths and points on curves get a margin, since curves are measured by straight steps.
 */
import { expect, test } from 'vitest'
import { scalingOf } from './affineTransform'
import { lengthOfCubic } from './curves'
import { type Path, pathForOval, pathForRect, pathForRoundedRect, svgPathDataOf, transformPath } from './path'
import { stretchesOfPath } from './pathStretches'
import {
  controlBoundsOfPath,
  lengthOfPath,
  midpointOfPath,
  pointAtLengthOfPath,
  polylinesOfPath,
  walkPath,
} from './pathWalk'
import { distanceBetween } from './point'

const origin = { x: 0, y: 0 }
const dataOf = (path: Path) => path.map(svgPathDataOf).join(' ')

test('rects, ovals and rounded corners as path data', () => {
  // A negative width is turned round first: from x 0 and width -10 the outline starts at the left
  // side, -10.
  expect(dataOf(pathForRect({ x: 0, y: 0, width: -10, height: 5 }))).toBe('M -10 0 L 0 0 L 0 5 L -10 5 Z')
  expect(pathForOval(origin, 1)[1]).toEqual({
    cubicTo: { x: 0, y: -1 },
    cp1: { x: -1, y: -0.5522847498307936 },
    cp2: { x: -0.5522847498307936, y: -1 },
  })
  // Negative zero must come out as 0 and 1e-3 as 0.001, with the control point before the end.
  expect(dataOf([{ quadTo: { x: 0.5, y: -2 }, cp: { x: -0, y: 1e-3 } }])).toBe('Q 0 0.001, 0.5 -2')
})

test('the corners of a rounded rect are quarter circles that bulge outwards', () => {
  const rounded = pathForRoundedRect({ x: 0, y: 0, width: 40, height: 30 }, 10)
  expect(controlBoundsOfPath(rounded)).toEqual({ x: 0, y: 0, width: 40, height: 30 })
  const [outline] = polylinesOfPath(rounded, 1e-7, 1)
  const corners = [
    { x: 10, y: 10 },
    { x: 30, y: 10 },
    { x: 30, y: 20 },
    { x: 10, y: 20 },
  ]
  const nearestCorner = (x: number, y: number) => Math.min(...corners.map(c => Math.hypot(c.x - x, c.y - y)))
  // The bounds above would also hold for corners that bend inwards, so distances decide: the
  // middle of such an arc is only about 4.1 from its corner's center, a proper one 10.
  for (const { x, y } of outline!) expect(nearestCorner(x, y)).toBeGreaterThan(9.99)
})

test('a walk closes open subpaths, raises quadratic curves and marks first segments', () => {
  // The last point differs from the first, so "close" yields a third line, from (10, 10) back to
  // the origin.
  const open: Path = [{ moveTo: origin }, { lineTo: { x: 10, y: 0 } }, { lineTo: { x: 10, y: 10 } }, 'close']
  const segments = walkPath(open, { line: (start, end, isFirst) => [start.x, start.y, end.x, end.y, isFirst] })
  expect(segments).toEqual([
    [0, 0, 10, 0, true],
    [10, 0, 10, 10, false],
    [10, 10, 0, 0, false],
  ])
  // Here the last line already returns to the start, and "close" must not add a line of no length.
  const closed: Path = [{ moveTo: origin }, { lineTo: { x: 10, y: 0 } }, { lineTo: origin }, 'close']
  expect(walkPath(closed, { line: () => 1 })).toHaveLength(2)
  const curve: Path = [{ quadTo: { x: 6, y: 0 }, cp: { x: 3, y: 9 } }]
  expect(walkPath(curve, { cubic: (_start, _end, cp1, cp2) => [cp1, cp2] })).toEqual([
    [
      { x: 2, y: 6 },
      { x: 4, y: 6 },
    ],
  ])
})

test('lengths end at the first close, and points are found along them', () => {
  const path: Path = [{ moveTo: origin }, { lineTo: { x: 3, y: 4 } }, 'close', { lineTo: { x: 100, y: 100 } }]
  // The run is the 3-4-5 line alone: neither the way back nor the line after "close" counts, so 6
  // lies beyond its end.
  expect(lengthOfPath(path, origin)).toBe(5)
  expect(pointAtLengthOfPath(path, 6, origin)).toBeNull()
  expect(midpointOfPath(path)).toEqual({ x: 1.5, y: 2 })
  expect(midpointOfPath([{ moveTo: { x: 7, y: 7 } }])).toEqual({ x: 7, y: 7 })
  // The quarter from the leftmost point to the top has its middle at 45 degrees, about (-7.07,
  // -7.07).
  const [, arc] = pathForOval(origin, 10)
  const middle = midpointOfPath([{ moveTo: { x: -10, y: 0 } }, arc!])
  expect(middle.x).toBeCloseTo(-Math.SQRT1_2 * 10, 2)
  expect(middle.y).toBeCloseTo(-Math.SQRT1_2 * 10, 2)
})

test('the length of a quarter circle', () => {
  const k = 0.5522847498307936
  const length = lengthOfCubic({ x: 0, y: 1 }, { x: 1, y: 0 }, { x: k, y: 1 }, { x: 1, y: k })
  expect(length).toBeCloseTo(Math.PI / 2, 3)
  // Control points at the thirds of a straight line give that line, 15 long.
  expect(lengthOfCubic(origin, { x: 9, y: 12 }, { x: 3, y: 4 }, { x: 6, y: 8 })).toBeCloseTo(15, 12)
})

test('flattened subpaths', () => {
  const path: Path = [
    ...pathForRect({ x: 0, y: 0, width: 2, height: 1 }),
    { moveTo: { x: 9, y: 9 } },
    { moveTo: { x: 5, y: 5 } },
    { lineTo: { x: 6, y: 5 } },
    { lineTo: { x: 6, y: 5 } },
  ]
  const lists = polylinesOfPath(path, 0.01, 1)
  // The rect gives its four corners and the first one again. The lone move to (9, 9) gives no
  // list, and the repeated (6, 5) drops out of the last.
  expect(lists.map(list => list.length)).toEqual([5, 2])
  expect(lists[0]![4]).toEqual(lists[0]![0])
  expect(polylinesOfPath(transformPath(path, scalingOf(2)), 0.01, 1)[1]![0]).toEqual({ x: 10, y: 10 })
})

test('stretches of one length follow the path without a gap', () => {
  const curve: Path = [{ moveTo: origin }, { cubicTo: { x: 900, y: 0 }, cp1: { x: 0, y: 700 }, cp2: { x: 100, y: 0 } }]
  const stretches = stretchesOfPath([...curve, { lineTo: { x: 900, y: 250 } }, 'close'], 100)
  const startOf = ([first]: Path) => (first && first !== 'close' && 'moveTo' in first ? first.moveTo : origin)
  // The last stretch is left out, as it holds only what remains.
  for (const [index, stretch] of stretches.slice(0, -1).entries()) {
    const start = startOf(stretch)
    expect(Math.abs(lengthOfPath(stretch, start) - 100)).toBeLessThan(0.2)
    // A length beyond the run would give null, so the point is taken a hair before the end.
    const end = pointAtLengthOfPath(stretch, lengthOfPath(stretch, start) - 1e-9, start)!
    expect(distanceBetween(end, startOf(stretches[index + 1]!))).toBeLessThan(0.001)
  }
  const whole = lengthOfPath(curve, origin) + 250 + Math.hypot(900, 250)
  // All belongs to one subpath, so only its last stretch can be short and the count is the whole
  // length over 100, rounded up.
  expect(stretches).toHaveLength(Math.ceil(whole / 100))
})
