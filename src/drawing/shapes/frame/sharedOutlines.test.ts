/*
 * Changes one member of a setting at a time and checks that `sharedOutlinesOf` then draws anew,
 * but reuses the description for an equal setting. The type of `values` requires a pair for every
 * member, so a new one in `ShapeSetting` doesn't compile until it is tested too.
 */
import { expect, it } from 'vitest'
import { insetsOf } from '../../../basics/geometry/insets'
import type { RunContext } from '../../../layout/figures/runContext'
import { sharedOutlinesOf } from './sharedOutlines'
import type { ShapeSetting, TopicNodeShape } from './topicNodeShape'

/** Each member with its usual value, and with another one. */
const values: { readonly [Name in keyof ShapeSetting]-?: readonly [ShapeSetting[Name], ShapeSetting[Name]] } = {
  contentSize: [
    { width: 80, height: 20 },
    { width: 80, height: 40 },
  ],
  basePaddings: [insetsOf(6), insetsOf(8)],
  lineWidth: [1, 2],
  isBorderHandDrawn: [false, true],
  primaryClass: ['subTopic', 'centralTopic'],
  hasCustomWidth: [false, true],
  nodeMinWidth: [undefined, 200],
  nodeMinHeight: [undefined, 100],
  nodeFillPattern: ['solid', 'none'],
  nodeBorderLinePattern: ['solid', 'none'],
  borderOpacity: [1, 0],
}
/**
 * Takes the first value of each pair.
 */
const usual = Object.fromEntries(
  Object.entries(values).map(([name, [value]]) => [name, value]),
) as unknown as ShapeSetting
const shape: TopicNodeShape = { paddings: ({ basePaddings }) => basePaddings, outline: () => ({ path: [] }) }

it.each(Object.entries(values))('topics share their outline unless their %s differs', (name, [, other]) => {
  const outlineOf = sharedOutlinesOf({ sheetFigure: {} } as RunContext)
  const outline = outlineOf(shape, usual)
  expect(outlineOf(shape, { ...usual, [name]: other })).not.toBe(outline)
  // Shapes are compared by identity, so even an exact copy counts as another shape.
  expect(outlineOf({ ...shape }, usual)).not.toBe(outline)
  // The clone has new objects for size and paddings, which must match by value.
  expect(outlineOf(shape, structuredClone(usual))).toBe(outline)
})
