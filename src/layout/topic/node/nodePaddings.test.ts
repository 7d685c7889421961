/*
 * Checks the paddings that a topic class gets from the spacing tables, and how a least node size
 * widens them.
 */
import { expect, it } from 'vitest'
import { insetsOf } from '../../../basics/geometry/insets'
import { nodePaddingsFor, nodePaddingsForMinimumSize } from './nodePaddings'

it('pads a node by the class of its topic, less in a compact layout', () => {
  expect(nodePaddingsFor('centralTopic', false)).toEqual({ left: 29, top: 15, right: 29, bottom: 15 })
  expect(nodePaddingsFor('summaryTopic', true)).toEqual({ left: 8, top: 4, right: 8, bottom: 4 })
})

// In the first case 40 of content and twice 10 of padding make 60, so 40 are missing and each side
// grows from 10 to 30.
it.each([
  ['widens both sides evenly', { width: 40, height: 20 }, { nodeMinWidth: 100 }, insetsOf(30, 10)],
  ['widens in both directions', { width: 40, height: 20 }, { nodeMinWidth: 80, nodeMinHeight: 60 }, insetsOf(20, 20)],
  ['leaves a larger content alone', { width: 90, height: 20 }, { nodeMinWidth: 100, nodeMinHeight: 0 }, insetsOf(10)],
])('%s to reach the least size of a node', (_name, contentSize, minimum, expected) => {
  expect(nodePaddingsForMinimumSize(insetsOf(10), contentSize, minimum)).toEqual(expected)
})
