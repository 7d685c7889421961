/*
 * Checks transposers, affine transforms and vectors for the properties that layout code can lean
 * on: a mapping can be undone, insets follow their rect, and transforms apply in argument order.
 * The transposers share one set of sample data and one table-driven test, so a new one needs only
 * a row there.
 */
import { expect, test } from 'vitest'
import {
  applyTransformToPoint,
  concatTransforms,
  isIdentityTransform,
  rotationOf,
  scalingOf,
  translationOf,
} from './affineTransform'
import { inset } from './insets'
import {
  composeTransposers,
  halfTurnTransposer,
  identityTransposer,
  mirroringXTransposer,
  mirroringYTransposer,
  quarterTurnTransposer,
  reverseQuarterTurnTransposer,
  reverseTransposer,
  swappingXYTransposer,
} from './transposer'
import { angleBetweenVectors, rotateVector, vectorWithLength, zeroVector } from './vector'

/**
 * The id shows that extra fields survive, and the unequal numbers make a mixed-up axis or side
 * visible.
 */
const rect = { id: 'kept', x: 1, y: 2, width: 30, height: 40 }
const insets = { left: 1, top: 2, right: 3, bottom: 4 }

test.each([
  ['identity', identityTransposer],
  ['mirroring x', mirroringXTransposer],
  ['mirroring y', mirroringYTransposer],
  ['swapping', swappingXYTransposer],
  ['half turn', halfTurnTransposer],
  ['quarter turn', quarterTurnTransposer],
  ['reverse quarter turn', reverseQuarterTurnTransposer],
  ['reversed', reverseTransposer(quarterTurnTransposer)],
  ['composed', composeTransposers(quarterTurnTransposer, mirroringXTransposer, swappingXYTransposer)],
])('%s: what is mapped in comes back, and insets turn with their rect', (_name, transposer) => {
  const { tPoint, tRect, tInsets, rPoint, rRect, rInsets } = transposer
  expect(rRect(tRect(rect))).toEqual(rect)
  expect(rPoint(tPoint({ x: 3, y: 4 }))).toEqual({ x: 3, y: 4 })
  expect(rInsets(tInsets(insets))).toEqual(insets)
  // Insetting before or after the mapping must give the same rect, which fails if a transposer
  // turns its insets differently from its rects.
  expect(inset(tRect(rect), tInsets(insets))).toEqual(tRect(inset(rect, insets)))
})

test('the quarter turns make sideways growth point down', () => {
  // The sign of zero matters to toEqual, and negating y = 0 yields -0.
  expect(quarterTurnTransposer.tPoint({ x: 5, y: 0 })).toEqual({ x: -0, y: 5 })
  expect(reverseQuarterTurnTransposer.tPoint({ x: -5, y: 0 })).toEqual({ x: 0, y: 5 })
})

test('transforms apply in the order in which they are given', () => {
  const both = concatTransforms(translationOf({ x: 5, y: 0 }), scalingOf(2), rotationOf(Math.PI / 2))
  // The point goes from (1, 1) to (6, 1), then (12, 2), then (-2, 12); another order would end
  // elsewhere.
  const { x, y } = applyTransformToPoint({ x: 1, y: 1 }, both)
  expect(x).toBeCloseTo(-2)
  expect(y).toBeCloseTo(12)
  expect(isIdentityTransform(concatTransforms(rotationOf(1), rotationOf(-1)))).toBe(true)
  expect(translationOf(5)).toMatchObject({ tx: 5, ty: 5 })
  // Nothing to join gives null rather than an identity transform, so callers must allow for it.
  expect(concatTransforms()).toBeNull()
})

test('vectors turn clockwise on screen', () => {
  const { x, y } = rotateVector({ x: 1, y: 0 }, Math.PI / 2)
  expect([x, y].map(Math.round)).toEqual([0, 1])
  expect(angleBetweenVectors({ x: 1, y: 0 }, { x: 0, y: 2 })).toBeCloseTo(Math.PI / 2)
  // The cross product is -0 here, so this exact check guards the sign of the half turn.
  expect(angleBetweenVectors({ x: -1, y: 0 }, { x: 1, y: 0 })).toBe(Math.PI)
  expect(vectorWithLength({ x: 3, y: 4 }, length => length * 2)).toEqual({ x: 6, y: 8 })
  // A zero vector has no direction to stretch, and dividing by its length would give NaN.
  expect(vectorWithLength(zeroVector, 5)).toBe(zeroVector)
})
