/*
 * Checks the rect functions, along with the point, inset and size helpers, on small literal
 * records whose results can be worked out by hand. Each test builds its own data, so no order
 * between them matters. Plain results are compared by value, while the nearest point is compared
 * by identity.
 */
import { expect, test } from 'vitest'
import { concatInsets, insetsOf } from './insets'
import { isPointNear, nearestPointTo, translate } from './point'
import {
  bottomOf,
  boundsOfPoints,
  boundsOfRects,
  centerOf,
  doRectsIntersect,
  intersectionOfRects,
  isPointInside,
  leftOf,
  rectCenteredAt,
  rightOf,
  topOf,
  unionOfRects,
} from './rect'
import { expandSize, stackedLengthOf } from './size'

test('a rect of negative size has its edges in the right order', () => {
  const rect = { x: 10, y: 20, width: -4, height: -6 }
  expect([leftOf(rect), rightOf(rect), topOf(rect), bottomOf(rect)]).toEqual([6, 10, 14, 20])
  // The signed half cancels out without sorting the edges: 10 + -4 / 2 = 8 and 20 + -6 / 2 = 17.
  expect(centerOf(rect)).toEqual({ x: 8, y: 17 })
  expect(unionOfRects(rect, { x: 0, y: 0, width: 1, height: 1 })).toEqual({ x: 0, y: 0, width: 10, height: 20 })
  // This is the top left corner as the sorted edges give it, so it also shows that the border
  // counts as inside.
  expect(isPointInside({ x: 6, y: 14 }, rect)).toBe(true)
})

test('moving keeps the other fields and leaves the argument alone', () => {
  const view = { id: 'a', x: 1, width: 5 }
  // A bare number moves x alone, as dy defaults to 0; the missing y is read as 0 and appears in
  // the result.
  expect(translate(view, 3)).toEqual({ id: 'a', x: 4, y: 0, width: 5 })
  expect(translate(view, { x: 1, y: 2 })).toEqual({ id: 'a', x: 2, y: 2, width: 5 })
  expect(view).toEqual({ id: 'a', x: 1, width: 5 })
})

test('rects that only touch do not intersect', () => {
  const left = { x: 0, y: 0, width: 10, height: 10 }
  const right = { x: 10, y: 0, width: 10, height: 10 }
  expect(doRectsIntersect(left, right)).toBe(false)
  // The overlap runs from max(0, 10) to min(10, 20), which leaves a width of 0.
  expect(intersectionOfRects(left, right).width).toBe(0)
  expect(doRectsIntersect(left, translate(right, -1))).toBe(true)
})

test('bounds skip what is missing and take in every point', () => {
  const rect = { x: 5, y: 5, width: 5, height: 5 }
  expect(boundsOfRects(null, [])).toBeNull()
  // Across, the spans 5 to 10 and 0 to 1 join to 0 to 10; down, 8 to 9 already lies within 5 to
  // 10.
  expect(boundsOfRects(null, [rect, null], { x: 0, y: 8, width: 1, height: 1 })).toEqual({
    x: 0,
    y: 5,
    width: 10,
    height: 5,
  })
  expect(boundsOfPoints({ x: 3, y: 3 }, { x: -1, y: 9 }, { x: 2, y: -4 })).toEqual({
    x: -1,
    y: -4,
    width: 4,
    height: 13,
  })
})

test.each([
  [[4], { left: 4, top: 4, right: 4, bottom: 4 }],
  [[4, 2], { left: 4, top: 2, right: 4, bottom: 2 }],
  [[1, 2, 3], { left: 1, top: 2, right: 3, bottom: 2 }],
] as const)('insets from the numbers %j', (numbers, insets) => {
  // The rows differ in length, so the cast gives them one shape in which an absent number is
  // undefined.
  const [left, top, right] = numbers as readonly [number, number?, number?]
  expect(insetsOf(left, top, right)).toEqual(insets)
})

test('sizes', () => {
  expect(concatInsets()).toBeNull()
  expect(expandSize({ width: 10, height: 10 }, insetsOf(1, 2))).toEqual({ width: 12, height: 14 })
  expect(rectCenteredAt({ x: 10, y: 10 }, { width: 4, height: 6 })).toEqual({ x: 8, y: 7, width: 4, height: 6 })
  const spans = [
    { length: 10, margin: 5 },
    { length: 0, margin: 7 },
    { length: 20, margin: 3 },
  ]
  // 10 + 5 + 20: the empty span takes its margin of 7 with it, and the last margin counts for
  // nothing because no span follows.
  expect(stackedLengthOf(spans)).toBe(35)
})

test('the nearest point is the first among equals', () => {
  const candidates = [
    { x: 9, y: 0 },
    { x: 2, y: 0 },
    { x: -2, y: 0 },
  ]
  // Both later candidates are 2 away; only a strictly shorter distance replaces the one found, so
  // the earlier object itself comes back.
  expect(nearestPointTo({ x: 0, y: 0 }, candidates)).toBe(candidates[1])
  expect(nearestPointTo({ x: 0, y: 0 }, [])).toBeNull()
  // The tolerance holds for each axis by itself: the points are about 4.24 apart, yet near.
  expect(isPointNear({ x: 0, y: 0 }, { x: 3, y: 3 }, 3)).toBe(true)
})
