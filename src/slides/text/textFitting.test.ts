/*
 * Checks the bisecting search, the cutting of text and the choice of font sizes, with simple
 * arithmetic standing in for measured text, so no page is needed.
 */
import { expect, it } from 'vitest'
import { findLargestPassing, makeBinaryProber } from './probing'
import { fitTitleFontSize, lineHeightForFontSize, truncateWithEllipsis } from './textFitting'

// The fourth entry lists the values tried, in order. In the first row 100 fails, which leaves 99
// to 50, and the middle, 74.5, rounds towards the start to 75.
it.each<[number, number, (value: number) => boolean, number[], number | null]>([
  [100, 50, value => value <= 73, [100, 75, 62, 69, 72, 74, 73], 73],
  [1, 20, value => value >= 4, [1, 11, 6, 3, 4], 4],
  [9, 5, () => true, [9], 9],
  [7, 7, () => false, [7], null],
  [8, 5, () => false, [8, 6, 5], null],
])('bisects from %i to %i', (start, end, passes, expectedTrials, best) => {
  const trials: number[] = []
  // `push` returns the new length, which is above 0, so each trial is recorded and then judged by
  // `passes`.
  const found = findLargestPassing(makeBinaryProber(start, end), value => trials.push(value) > 0 && passes(value))
  expect([trials, found]).toEqual([expectedTrials, best])
})

// Lengths count UTF-16 units: the moon takes two, so cutting 'a🌙b' at 2 would split it. A first
// character that is too long stays whole.
it.each([
  ['hello', 5, 'hello'],
  ['hello', 2, 'he...'],
  ['a🌙b', 2, 'a...'],
  ['ab🌙c', 3, 'ab...'],
  ['a🌙b', 3, 'a🌙...'],
  ['🌙🌙', 1, '🌙...'],
  ['🌙', 1, '🌙'],
  ['ab👩‍🚀c', 6, 'ab...'],
  ['🇫🇷🇯🇵', 6, '🇫🇷...'],
  ['👩‍🚀c', 2, '👩‍🚀...'],
])('cuts %s at %i', (text, length, cut) => {
  expect(truncateWithEllipsis(text, length)).toBe(cut)
})

it('has a line height for the sizes between whole numbers too', () => {
  expect([49, 50, 89.6, 90].map(lineHeightForFontSize)).toEqual(['1.5em', '1.4em', '1.4em', '1.3em'])
})

// A title is as long as so many letters of its size, in lines of 1000; each line is as high as the size.
it.each([
  ['in one line', 11, undefined, 90],
  ['in two lines', 28, undefined, 71],
  ['in the height', 100, undefined, 50],
  ['in the compact height', 100, 200, 40],
  ['in the smallest size when only the full height holds it', 160, 200, 40],
  ['in the scrollable size', 400, undefined, 55],
])('fits a title %s', (_name, letters, compactMaxHeight, expected) => {
  const linesAt = (size: number) => Math.ceil((letters * size) / 1000)
  const ranges = {
    singleLine: [100, 60],
    doubleLine: [80, 60],
    multiline: [60, 40],
    scrollable: 55,
    maxHeight: 290,
  } as const
  const heightAt = (size: number) => linesAt(size) * size
  // With 100 letters, size 50 gives 5 lines, 250 high, while 51 gives 6 lines, 306 high, over the
  // limit of 290.
  expect(fitTitleFontSize(size => size, linesAt, heightAt, { ...ranges, compactMaxHeight })).toBe(expected)
})
