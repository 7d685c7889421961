/*
 * Checks how a title is styled, folded, measured again and wrapped. Small fakes stand in for text
 * measuring, so heights follow from line counts and calls can be counted without any font. The
 * tables pair inputs with results close to the limits where the outcome changes.
 */
import { describe, expect, it } from 'vitest'
import type { Size } from '../../basics/geometry/size'
import { rgba } from '../../toolkit/color/rgba'
import type { TextView } from '../../toolkit/view/viewRecord'
import { makeTopicTitleTextView, maximumTitleWidth, measureFoldableTopicTitleView, measurerAfter } from './title'

const style = {
  titleTextFontFamily: ['Sans'],
  titleTextFontSize: 14,
  titleTextFontWeight: 400,
  titleTextFontItalic: false,
  titleTextColor: rgba(0, 0, 0),
  titleTextDecoration: 'none',
  titleTextAlign: 'left',
  titleTextLineWrap: 'wrap',
  titleTextLineHeight: 'normal',
} as const

it('draws the runs of a title only as long as they spell it', () => {
  const runs = [{ text: 'paper ', titleTextFontWeight: 700 }, { text: 'bridge' }]
  // The maximum width of 0 means no limit of its own, which is why 300, the default, is expected
  // below.
  const titleView = (text: string) => makeTopicTitleTextView('t', text, runs, style, 0)
  expect(titleView('paper bridge').content).toEqual([{ text: 'paper ', fontWeight: 700 }, { text: 'bridge' }])
  expect(titleView('paper boat').content).toEqual([{ text: 'paper boat' }])
  expect(titleView('paper boat').maxWidth).toBe(300)
})

describe('long titles', () => {
  // Lines of 20.
  const measureText = ({ content, clampedLines }: TextView): Size => {
    // Clamping lowers the height only: 4 lines clamped to 2 are 40 high, and the text itself stays
    // whole.
    const lines = content[0]?.text.split('\n').length ?? 0
    return { width: 50, height: 20 * Math.min(lines, clampedLines ?? lines) }
  }

  // A setting of [0, 0] falls back to the defaults: 3 lines, 60 high, are enough to fold and are
  // cut to one line of 20, while 2 lines of 40 stay whole. With [70, 2], 4 lines reach 80 and fold
  // to 40, but 3 lines of 60 stay below 70.
  it.each<
    [lines: number, folding: [number, number] | null, choice: string | undefined, foldable: boolean, height: number]
  >([
    [4, null, undefined, false, 80],
    [2, [0, 0], undefined, false, 40],
    [3, [0, 0], undefined, true, 20],
    [4, [70, 2], 'folded', true, 40],
    [4, [70, 2], 'unfolded', true, 80],
    [3, [70, 2], undefined, false, 60],
  ])('%d lines with the setting %j, %s by the user', (lines, folding, choice, isFoldable, height) => {
    const text = Array(lines).fill('line').join('\n')
    const titleTextFolding = folding && { maxHeight: folding[0], clampedLines: folding[1] }
    const title = measureFoldableTopicTitleView(
      makeTopicTitleTextView('t', text, [], style, 0),
      { titleTextFolding },
      choice === undefined ? {} : { 'topic-title-folding': choice },
      measureText,
    )
    expect(title.isTitleTextFoldable).toBe(isFoldable)
    expect(title.isTitleTextFolded).toBe(isFoldable && choice !== 'unfolded')
    expect(title.measuredTitleTextView).toMatchObject({ height, minimumWidth: 0, content: [{ text }] })
  })
})

// 80 by 17 is one line, as 17 is less than twice the font size of 14, so it holds at any width
// from 80 up. 280 by 34 counts as several lines and holds only between 280 and the former limit of
// 300: 290 reuses it, 270 and 310 don't.
it.each<[former: [maxWidth: number, width: number, height: number], maxWidth: number, isMeasured: boolean]>([
  [[300, 80, 17], 80, false],
  [[300, 80, 17], 79, true],
  [[300, 80, 17], 900, false],
  [[300, 280, 34], 290, false],
  [[300, 280, 34], 270, true],
  [[300, 280, 34], 310, true],
])('a title that was %j before is measured again at a width of %d: %s', (former, maxWidth, isMeasured) => {
  const [formerMaxWidth, width, height] = former
  const view = makeTopicTitleTextView('t', 'paper bridge', [], style, maxWidth)
  let countOfMeasurements = 0
  // The estimate defaults to the former size, so both ways return the same size and only the count
  // tells them apart.
  const measure = measurerAfter({ ...view, maxWidth: formerMaxWidth, width, height }, (_view, estimate) => {
    countOfMeasurements += 1
    return estimate!
  })
  expect([measure(view), countOfMeasurements]).toEqual([{ width, height }, isMeasured ? 1 : 0])
})

// Beside a picture the title gets what is left after a gap of 10: 400 - 120 - 10 = 270. Where
// nothing is left, as in 100 - 200 - 10, the result is 1 and not 0, because 0 stands for the usual
// width.
it.each<[preferred: number | null, picture: number, isAboveOrBelow: boolean, width: number]>([
  [null, 0, true, 0],
  [null, 360, true, 360],
  [null, 200, true, 0],
  [null, 360, false, 0],
  [150, 200, true, 200],
  [400, 120, false, 270],
  [400, 0, false, 400],
  [100, 200, false, 1],
  [0, 0, true, 1],
])(
  'a title in a group %j wide with a picture %d wide (above or below: %s) wraps at %d',
  (preferred, picture, isAboveOrBelow, width) => {
    expect(maximumTitleWidth(preferred, picture, isAboveOrBelow)).toBe(width)
  },
)
