/*
 * Checks which content width the search picks, and that it picks the same one when sizes arrive
 * piecemeal. Node width is simply width plus height, so narrower content that wraps higher can
 * make the node wider again.
 */
import { expect, it } from 'vitest'
import type { Size } from '../../../basics/geometry/size'
import { searchContentWidth } from './contentWidthSearch'

const nodeWidthAround = ({ width, height }: Size): number => width + height

/** Text that fills its width, and the same area at every width. */
const textOfArea =
  (area: number) =>
  (width: number): Size => ({ width, height: area / width })

/**
 * Height changes in jumps of 20, unlike the smooth curve above. A length of 900 at a width of 202
 * takes 5 lines, so the node is 302 wide, just within the search's tolerance of 2 for a target of
 * 300.
 */
const linesOf =
  (length: number) =>
  (width: number): Size => ({ width, height: 20 * Math.ceil(length / width) })

it.each<[name: string, target: number, measureContent: (width: number) => Size, contentWidth: number]>([
  // A column of 29 would make the node as wide.
  ['the widest content that fits', 200, textOfArea(5000), 173],
  ['the only width of a tiny node', 0.5, () => ({ width: 5, height: 15 }), 1],
  ['the nearer side of a jump', 130, width => ({ width, height: width < 100 ? 200 : 40 }), 100],
  ['what comes closest when nothing fits', 100, textOfArea(5000), 71],
  ['a text in few lines, with a little too much room', 300, linesOf(900), 202],
])('finds %s', (_name, targetNodeWidth, measureContent, contentWidth) => {
  const found = searchContentWidth({ targetNodeWidth, nodeWidthAround, measureContent })
  expect(Math.abs(found - contentWidth)).toBeLessThanOrEqual(1)
})

it('gets to the same width when texts are measured between the runs, in few of them', () => {
  const measureContent = linesOf(900)
  const known = new Map<number, Size>()
  const widths: number[] = []
  // Starting at -1 lets the first run happen; the loop ends after a run that adds no new size.
  for (let countBefore = -1; countBefore < known.size; ) {
    countBefore = known.size
    const asked: number[] = []
    widths.push(
      searchContentWidth({
        targetNodeWidth: 300,
        nodeWidthAround,
        measureContent: width => {
          if (!known.has(width)) asked.push(width)
          return known.get(width) ?? null
        },
      }),
    )
    // Sizes become known only after the run that asked for them, so each run starts over with more
    // answers.
    for (const width of asked) known.set(width, measureContent(width))
  }
  // The uninterrupted search sets the standard for the last run.
  expect(widths.at(-1)).toBe(searchContentWidth({ targetNodeWidth: 300, nodeWidthAround, measureContent }))
  expect(widths.length).toBeLessThan(10)
  expect(known.size).toBeLessThan(50)
})
