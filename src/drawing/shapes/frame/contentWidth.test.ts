import { expect, it } from 'vitest'
import { searchContentWidth } from './contentWidth'

it.each<[name: string, target: number, nodeWidthAt: (width: number) => number, nodeWidth: number]>([
  ['the widest of those that come close enough', 100, width => width + 20, 102],
  ['the only one for a tiny node', 0.5, width => width + 20, 21],
  // The text jumps from 60 to 90 where its long word fits.
  ['the nearer side of a jump', 80, width => (width < 47 ? 60 : 90), 90],
  // Shreds of text would fill a diamond of any width.
  ['no column of single letters', 180, width => (width < 40 ? 5000 / width : width + (width < 60 ? 90 : 170)), 150],
])('finds %s', (_name, targetNodeWidth, nodeWidthAt, nodeWidth) => {
  const tried: number[] = []
  const width = searchContentWidth({
    targetNodeWidth,
    nodeWidthAt: width => {
      tried.push(width)
      return nodeWidthAt(width)
    },
  })
  expect(nodeWidthAt(width)).toBeCloseTo(nodeWidth, 0)
  expect(new Set(tried).size).toBe(tried.length)
})
