/*
 * Checks the width search against made-up content, taking width plus height as the width of the
 * node. One test answers every measurement at once, the other only between runs, as when texts are
 * measured later.
 */
import { expect, it } from 'vitest'
import type { Size } from '../../../toolkit/geometry/size'
import { searchContentWidth } from './contentWidth'

/** Text that fills its width and the same area at every width. */
const textOfArea =
  (area: number) =>
  (width: number): Size => ({ width, height: area / width })

// The last column is the node width to expect, which differs from the target where no content
// fits. For an area of 5000, width plus height is least near 71 by 71, hence 142 for a target of
// 100.
it.each<[name: string, target: number, measureContent: (width: number) => Size, nodeWidth: number]>([
  ['the width that is asked for', 200, textOfArea(5000), 200],
  ['the only width of a tiny node', 0.5, () => ({ width: 5, height: 15 }), 20],
  ['the width of a picture that is wider', 50, width => ({ width: Math.max(60, width), height: 10 }), 70],
  ['the nearer side of a jump', 130, width => ({ width, height: width < 100 ? 200 : 40 }), 140],
  ['no column of single letters', 100, textOfArea(5000), 142],
])('finds %s', (_name, targetNodeWidth, measureContent, nodeWidth) => {
  const tried: number[] = []
  const nodeWidthAround = ({ width, height }: Size): number => width + height
  const contentWidth = searchContentWidth({
    targetNodeWidth,
    nodeWidthAround,
    measureContent: width => {
      tried.push(width)
      return measureContent(width)
    },
  })
  expect(Math.abs(nodeWidthAround(measureContent(contentWidth)) - nodeWidth)).toBeLessThanOrEqual(2)
  // Measuring is costly, so the number of calls is bounded as well as the result.
  expect(tried.length).toBeLessThanOrEqual(8)
})

it('asks for one measurement at a time', () => {
  const known = new Map<number, Size>()
  const widths = Array.from({ length: 5 }, () => {
    const asked: number[] = []
    const width = searchContentWidth({
      targetNodeWidth: 300,
      nodeWidthAround: ({ width, height }) => width + height,
      measureContent: width => {
        // An unknown width is noted and answered with null, so a run can't go on as if it had a
        // size.
        if (!known.has(width)) asked.push(width)
        return known.get(width) ?? null
      },
    })
    expect(asked.length).toBeLessThanOrEqual(1)
    // At 300, the text takes 3 lines and is 60 high.
    for (const width of asked) known.set(width, { width, height: Math.ceil(900 / width) * 20 })
    return width
  })
  expect(widths[0]).toBe(300)
  // Two equal widths at the end show that the search has settled.
  expect(widths.at(-1)).toBe(widths.at(-2))
  expect(known.size).toBeLessThan(5)
})
