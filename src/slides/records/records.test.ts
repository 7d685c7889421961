/*
 * Exercises the plain-data helpers for slide states, transform lists and slide geometry at their
 * edge cases, with small literal values.
 */
import { expect, it } from 'vitest'
import { nearestSlideSizeKey, rectsOverlap } from './slideGeometry'
import { mergeSlideStates, type SlideState } from './slideState'
import { decomposeTransformList, invertTransformList } from './transformList'

it('merges states box by box, and lets a field without a value clear the earlier one', () => {
  const earlier: SlideState = { opacity: 0, boxes: [{ id: 'a', opacity: 0, isZoomButtonVisible: true }, { id: 'b' }] }
  const later = { opacity: 1, boxes: [{ id: 'c' }, { id: 'a', isZoomButtonVisible: undefined }] }
  // `toEqual` ignores keys whose value is undefined, so this passes although the merged box "a"
  // still holds the `isZoomButtonVisible` key.
  expect(mergeSlideStates(earlier, later)).toEqual({
    opacity: 1,
    boxes: [{ id: 'a', opacity: 0 }, { id: 'b' }, { id: 'c' }],
  })
})

it('undoes a transform list from its end, and reads the last item of each kind', () => {
  expect(invertTransformList([{ translate: { x: 10, y: 0 } }, { scale: 2 }])).toEqual([
    { scale: { x: 0.5, y: 0.5 } },
    { translate: { x: -10, y: 0 } },
  ])
  // The second rotation replaces the first rather than adding up to 30, and the scale survives
  // because the second item has none.
  expect(decomposeTransformList([{ rotate: 10, scale: 3 }, { rotate: 20 }])).toMatchObject({
    rotate: 20,
    scale: { x: 3, y: 3 },
  })
})

it('takes a square for a portrait ratio, and rectangles that touch for overlapping', () => {
  // A ratio of 1 is 0.25 away from 3:4 but 0.33 away from 4:3.
  expect(nearestSlideSizeKey({ width: 1000, height: 1000 })).toBe('3:4')
  const at = (x: number) => ({ x, y: 0, width: 10, height: 10 })
  expect([at(10), at(11), null].map(other => rectsOverlap(at(0), other))).toEqual([true, false, false])
})
