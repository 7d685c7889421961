/*
 * Checks flowBoxes on three boxes of different sizes, writing each result as one string of
 * positions and total size.
 */
import { expect, it } from 'vitest'
import type { ShapeBox } from '../records/box'
import { type FlowOptions, flowBoxes } from './flow'

const boxes = [
  [40, 10],
  [30, 20],
  [50, 10],
].map(([width = 0, height = 0]): ShapeBox => {
  const bounds = { x: 0, y: 0, width, height }
  return { id: '', roles: [], contentType: 'shape', bounds, absBounds: bounds }
})
const paddings = { left: 1, top: 2, right: 3, bottom: 4 }

// In the wrapping case the first two boxes take 40 + 5 + 30 = 75, exactly the limit, and still
// share a row; the third is centred at (75 - 50) / 2 = 12.5.
it.each<[string, FlowOptions, string]>([
  ['a row', { spacings: [5, 6], paddings, alignItems: 'end' }, '1,12 46,2 82,12 in 135×26'],
  [
    'rows that wrap',
    { wrap: 'wrap', maxWidth: 75, spacings: [5, 5], lineSpacing: 7, justifyContent: 'center' },
    '0,0 45,0 12.5,27 in 75×37',
  ],
  ['a column', { direction: 'column', spacings: [5], paddings, alignItems: 'center' }, '6,2 11,17 1,37 in 54×51'],
])('places %s', (_name, options, expected) => {
  const { boxes: placed, width, height } = flowBoxes(boxes, options)
  expect(`${placed.map(({ bounds }) => `${bounds.x},${bounds.y}`).join(' ')} in ${width}×${height}`).toBe(expected)
})
