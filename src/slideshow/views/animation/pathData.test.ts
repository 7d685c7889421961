/*
 * Checks blended path data as exact text, which also pins its spacing and rounding.
 */
import { expect, it } from 'vitest'
import { blendPathData } from './pathData'

// A quarter of the way from 10 to .5 is 7.625; 1.2e-14 vanishes in rounding to three decimals.
it.each([
  ['coordinates, however they are written', 'M0,0l10-20', 'M 1e2 1.2e-14 l .5.5', 'M 25 0 l 7.625 -14.875'],
  ['arcs but not their flags', 'M0 0a4 4 0 014 4', 'M0 0a8 8 0 0 1 8 8', 'M 0 0 a 5 5 0 0 1 5 5'],
])('blends %s', (_, from, to, atAQuarter) => {
  expect(blendPathData(from, to)(0.25)).toBe(atAQuarter)
})

it.each([
  ['commands', 'M0 0L1 1', 'M0 0Q1 1 2 2'],
  ['flags', 'M0 0A1 1 0 0 0 2 2', 'M0 0A1 1 0 0 1 2 2'],
])('switches at half time where %s differ', (_, from, to) => {
  expect([0.49, 0.5].map(blendPathData(from, to))).toEqual([from, to])
})
