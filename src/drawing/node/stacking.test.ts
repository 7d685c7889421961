/*
 * Pins down how views are stacked in both directions, how stacks are named, and where the main row
 * puts what surrounds the central group. The helpers reduce a stack to its sizes and to the places
 * of its subviews, so that one line can state a whole layout.
 */
import { expect, it } from 'vitest'
import type { SizedView } from '../../layout/figures/topicNode'
import { isGroupView } from '../../toolkit/view/viewTree'
import { layoutTopicMainRow } from './mainRow'
import { type StackView, stackViewsHorizontally, stackViewsVertically } from './stacking'

/**
 * The minimum width equals the width unless a test says otherwise.
 */
const view = (id: string, width: number, height: number, minimumWidth = width): SizedView => ({
  id,
  type: 'group',
  subviews: [],
  width,
  height,
  minimumWidth,
})

const sizesOf = (stack: StackView | null) => stack && [stack.width, stack.height, stack.minimumWidth]
/**
 * Views that a stack leaves out are missing from this list too.
 */
const placesOf = (stack: StackView | null) =>
  stack && isGroupView(stack) && stack.subviews.map(({ id, x, y }) => `${id} ${x},${y}`)

it('stacks views from top to bottom, without room for empty ones', () => {
  const items = [
    { view: view('a', 40, 10, 0), gap: 5 },
    { view: null, gap: 100 },
    { view: view('b', 90, 0), gap: 100 },
    { view: view('c', 20, 30), gap: 5 },
  ]
  const stack = stackViewsVertically(items, { align: 'center' })
  // The height is 10 + 5 + 30: neither the gap after the last view nor those of the empty ones
  // count. The flat 'b' still sets the width of 90, but not the minimum, which comes from 'c'.
  expect(sizesOf(stack)).toEqual([90, 45, 20])
  expect(placesOf(stack)).toEqual(['a 25,0', 'c 35,15'])
  expect(placesOf(stackViewsVertically(items, { align: 'right', preferredWidth: 100 }))).toEqual(['a 60,0', 'c 80,15'])
  // A preferred width below the widest view has no effect.
  expect(sizesOf(stackViewsVertically(items, { preferredWidth: 50 }))).toEqual([90, 45, 20])
  expect(stackViewsVertically([{ view: null }])).toBeNull()
})

it('stacks views from left to right, level with one another', () => {
  const stack = stackViewsHorizontally([
    { view: view('a', 40, 10, 0), gap: 5 },
    { view: view('b', 0, 60), gap: 100 },
    { view: view('c', 20, 30, 15), gap: 5, topOffset: 4 },
    { view: view('d', 10, 20), gap: 5 },
    { view: null },
  ])
  // The width is 40 + 5 + 20 + 5 + 10. The narrow 'b' adds neither width nor gap, yet sets the
  // height of 60. The minimum is 15 + 5 + 10, as 'a' can shrink to nothing and then needs no gap.
  expect(sizesOf(stack)).toEqual([80, 60, 30])
  // Views are centred on the height of 60. 'c' would be at 15, and its offset of 4 moves it to 19.
  expect(placesOf(stack)).toEqual(['a 0,25', 'c 45,19', 'd 70,20'])
  expect(stackViewsHorizontally([])).toBeNull()
})

it('names a stack after its views unless it has a name', () => {
  const items = [{ view: view('a', 1, 1) }, { view: null }, { view: view('b:1', 1, 1) }]
  // Later views come first in the name, each id followed by a colon. Missing views leave no trace.
  expect(stackViewsVertically(items)?.id).toBe('b:1:a:')
  expect(stackViewsHorizontally(items)?.id).toBe('b:1:a:')
  expect(stackViewsHorizontally(items, { id: 'row' })?.id).toBe('row')
})

it('sets what follows a title into its line where a link preview is as wide as the node', () => {
  const parts = {
    prefixGroupView: view('before', 20, 20),
    centralGroupView: view('central', 200, 100),
    suffixGroupView: view('after', 20, 20),
    sidesGroupLayoutTopInsert: 30,
  }
  const rowWith = (imageViewPlacement: string, linkPreviewView: SizedView | null) =>
    layoutTopicMainRow('t', { imageViewPlacement }, parts, { ...parts, linkPreviewView })
  const card = view('card', 200, 80)
  // Both sides are centred at 40 and pushed down by the insert of 30. The card is as wide as the
  // central group, so what follows stands at 210 instead of 20 + 10 + 200 + 10 = 240.
  expect(placesOf(rowWith('top', card))).toEqual(['before 0,70', 'central 30,0', 'after 210,70'])
  // An image at the left, or no card, leaves it at 240.
  expect(placesOf(rowWith('left', card))).toEqual(['before 0,70', 'central 30,0', 'after 240,70'])
  expect(placesOf(rowWith('top', null))).toEqual(['before 0,70', 'central 30,0', 'after 240,70'])
})
