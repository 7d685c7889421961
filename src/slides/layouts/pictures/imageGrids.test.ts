/*
 * Tests the row packer with plain numbers, and then the laid-out picture grids through whole
 * slides, for containment, proportions and the width of a shrunk grid.
 */
import { expect, it } from 'vitest'
import { inset, insetsOf } from '../../../basics/geometry/insets'
import { isRectInside, rightOf } from '../../../basics/geometry/rect'
import { boxIn, picture, slidesOf, subtopics } from '../slides.fixture'
import { packImagesIntoRows } from './imageRowPacker'

const squares = Array.from({ length: 3 }, () => ({ width: 10, height: 10 }))

// At 5000, three rows of 1400 and two gaps of 60 make 4320, which fits. At 600, one row gives
// (1400 - 120) / 3 = 426.67. The tie arises at a common height of 670: two squares and then one
// miss the width by 730, and so do three in a row, 2130 wide.
it.each([
  ['the tallest grid that fits', 5000, [[0], [1], [2]], 1400],
  ['one row, since a tie extends a row', 600, [[0, 1, 2]], 426.67],
  ['the lowest grid, shrunk, when none fits', 400, [[0, 1, 2]], 400],
])('packs three squares into %s', (_name, maxHeight, rows, side) => {
  const { packing, commonHeight } = packImagesIntoRows(squares, { maxWidth: 1400, maxHeight, subtopicsSpacing: 60 })
  expect(packing.map(({ row }) => row)).toEqual(rows)
  expect(commonHeight * (packing[0]?.scale ?? 0)).toBeCloseTo(side)
})

it.each([2, 7, 100])('shows %i pictures undistorted, inside their grid and their slide', count => {
  const children = subtopics(count).map((topic, index) => ({
    ...topic,
    title: '',
    image: picture(300 + ((index * 370) % 900), 600),
  }))
  const { template } = slidesOf('list', { id: 't', children })
  // Grown by 0.01 on each side, so that rounding does not fail the containment checks.
  const grid = inset(boxIn(template, 'subtopic-list-group:t', 'group').absBounds, insetsOf(-0.01))
  expect(isRectInside({ x: 0, y: 0, ...template }, grid)).toBe(true)
  for (const { id, image } of children) {
    const { absBounds } = boxIn(template, `image:${id}`, 'image')
    expect(absBounds.height).toBeGreaterThan(20)
    expect(absBounds.width / absBounds.height).toBeCloseTo(image.size.width / image.size.height)
    expect(isRectInside(grid, absBounds)).toBe(true)
  }
})

it('makes a shrunk grid as wide as its widest row, also when that is not the first', () => {
  const { template } = slidesOf('list', { id: 't', children: subtopics(67, { title: '', image: picture(10, 3000) }) })
  const { bounds, children } = boxIn(template, 'subtopic-list-group:t', 'group')
  const widest = children.reduce((a, b) => (rightOf(b.bounds) > rightOf(a.bounds) ? b : a)).bounds
  // Makes sure that the widest row is not the first, without which the width check would prove
  // nothing.
  expect(widest.y).toBeGreaterThan(0)
  expect(bounds.width).toBeCloseTo(rightOf(widest))
})
