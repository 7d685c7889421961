/*
 * Checks that sketches are found again by content and dropped by age; the sketch functions here
 * return a fresh array on each call, so toBe tells a remembered answer from a new one.
 */
import { expect, it } from 'vitest'
import type { Path } from '../../basics/geometry/path'
import { rememberSketches } from './sketchMemory'

const lineTo = (x: number): Path => [{ moveTo: { x: 0, y: 0 } }, { lineTo: { x, y: 0 } }]

it('sketches again only what has changed', () => {
  const sketched: unknown[] = []
  const sketch = rememberSketches((path, options) => {
    sketched.push([path, options])
    return [...path]
  })
  const first = sketch(lineTo(1), { roughness: 1 })
  expect(sketch(lineTo(1), { roughness: 1 })).toBe(first)
  expect(sketch(lineTo(2), { roughness: 1 })).not.toBe(first)
  expect(sketch(lineTo(1), { roughness: 2 })).not.toBe(first)
  expect(sketched).toHaveLength(3)
})

it('keeps what is in use and forgets the rest', () => {
  const long = Array.from({ length: 10_000 }, (): Path => lineTo(0)).flat()
  const sketch = rememberSketches(() => [...long])
  const inUse = sketch(lineTo(-1), {})
  const unused = sketch(lineTo(-2), {})
  for (let x = 0; x < 30; x++) {
    // Each answer has 20,000 commands, so five fill a generation of 100,000. The path asked for in
    // every round is carried over; the unused one is gone after the second change, at x = 7.
    sketch(lineTo(x), {})
    expect(sketch(lineTo(-1), {})).toBe(inUse)
  }
  expect(sketch(lineTo(-2), {})).not.toBe(unused)
})
