/*
 * Checks in a browser that equations shown as SVG pictures stay readable side by side, whether
 * there are few or many.
 */
import { expect, it } from 'vitest'
import { rightOf } from '../../../basics/geometry/rect'
import { boxIn, slidesOf, subtopics } from '../slides.fixture'

it.each([2, 20])('keeps %i equations further apart than their letters and signs are, and large', count => {
  // As wide as "a=b", in units of which the space beside its sign takes 0.6.
  const size = { width: 5.5, height: 1.6 }
  const image = { source: '<svg xmlns="http://www.w3.org/2000/svg"/>', size }
  const { template } = slidesOf('list', { id: 't', children: subtopics(count, { title: '', image }) })
  const [first, second] = ['s0', 's1'].map(id => boxIn(template, `image:${id}`, 'image').absBounds)
  // Scales the 0.6 to the drawn size: an equation drawn 550 wide needs a gap of more than 60.
  expect(second!.x - rightOf(first!)).toBeGreaterThan((0.6 * first!.width) / size.width)
  expect(first!.height).toBeGreaterThan(60)
})
