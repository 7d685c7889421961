/*
 * Arranges four pictures of known sizes in a nested column and row, and checks the edges, gaps and
 * proportions of the places that come back.
 */
import { expect, test } from 'vitest'
import { bottomOf, rightOf } from '../../src/basics/geometry/rect'
import { arrangePictures } from './arrangement'

test('rows and columns end flush, however they are nested, and no picture is distorted', () => {
  const sizes = new Map([
    ['wide', { width: 300, height: 100 }],
    ['tall', { width: 100, height: 250 }],
    ['square', { width: 80, height: 80 }],
    ['banner', { width: 900, height: 90 }],
  ])
  const arrangement = { column: [{ row: ['tall', { column: ['wide', 'square'] }] }, 'banner'] }
  const places = arrangePictures(arrangement, sizes, { width: 600, gap: 10, captionHeight: 20 })

  for (const [name, { width, height }] of sizes) {
    const place = places.get(name)!
    expect(place.width / place.height).toBeCloseTo(width / height)
  }
  const [wide, tall, square, banner] = [...sizes.keys()].map(name => places.get(name)!)
  expect(rightOf(wide!)).toBeCloseTo(600)
  expect(rightOf(square!)).toBeCloseTo(600)
  expect(wide!.x).toBeCloseTo(rightOf(tall!) + 10)
  expect(square!.y).toBeCloseTo(bottomOf(wide!) + 20 + 10)
  // The row comes out about 552.6 high, captions included, and both pictures end 20 above that, at
  // about 532.6.
  expect(bottomOf(square!)).toBeCloseTo(bottomOf(tall!))
  // The column hands its full width down unchanged, so this can be compared exactly.
  expect(banner).toMatchObject({ x: 0, width: 600 })
  expect(banner!.y).toBeCloseTo(bottomOf(tall!) + 20 + 10)
})
