/*
 * Pins down the time axis and the shape of dependency links with exact numbers. Axis cases name
 * their dates by day number, and cell cases are written as text with position and width in pixels.
 * Link cases hand two bars to the geometry and compare the finished coordinate strings, so a shift
 * of a single pixel fails.
 */
import { describe, expect, test } from 'vitest'
import { days, endOf, startOf } from '../../graph/plans.fixture'
import { axisAround, cellCountOf, scaleRowOf, timeScalesOf } from './axis/timeAxis'
import { getDependencyPoints } from './links/linkGeometry'

describe('the axis', () => {
  const now = startOf(10) + days(0.5)

  // Today is day 10, the margin is 30 days, and the end is exclusive: without tasks that gives 10
  // - 30 = -20 and 10 + 30 + 1 = 41. A start on day 110 alone would begin the axis at 80 and leave
  // today out, so it begins at -20.
  test.each([
    ['no tasks', [], -20, 41],
    ['a start 10 days ahead', [{ start: startOf(20), finish: endOf(21) }], -10, 52],
    ['a start 100 days ahead', [{ start: startOf(110), finish: endOf(110) }], -20, 141],
    ['a plan long past', [{ start: startOf(-100), finish: endOf(-100) }], -130, 41],
    ['dates beyond all reach', [{ start: -1e300, finish: 1e300 }], 10 - 40_000, 11 + 40_000],
  ])('with %s', (_name, tasks, first, end) => {
    expect(axisAround(tasks, 'day', 30, now)).toEqual({
      minUnit: 'day',
      startScale: startOf(first),
      endScale: startOf(end),
    })
  })

  // The clocks go back on the 27th.
  const october = (day: number) => new Date(2024, 9, day).getTime()
  const cellsOf = (minUnit: 'day' | 'hour', row: number, from: number, to: number) => {
    const axis = { minUnit, startScale: october(26), endScale: october(34) }
    const { items } = scaleRowOf(timeScalesOf('en-US', true)[row]!, axis, 10, { from, to }, october(32))
    return items.map(({ value, left, width, precedesToday }) => `${value}:${left}+${width}${precedesToday ? '|' : ''}`)
  }

  test('every day is one cell, months end with the axis, and hours stay real hours', () => {
    expect(cellsOf('day', 1, 0, 30)).toEqual(['26:0+10', '27:10+10', '28:20+10'])
    expect(cellsOf('day', 0, 45, 999)).toEqual(['Oct 2024:0+60|', 'Nov 2024:60+20'])
    // At ten pixels an hour the 27th, with its 25 hours, is 250 wide, and its two o'clock cell
    // comes twice.
    expect(cellsOf('hour', 1, 240, 500)).toEqual(['27:240+250', '28:490+240'])
    expect(cellsOf('hour', 2, 260, 290)).toEqual(['2:260+10', '2:270+10', '3:280+10'])
    expect(cellCountOf({ minUnit: 'day', startScale: october(26), endScale: october(34) })).toBe(8)
  })
})

test.each([
  ['FS', 400, '298,21,318,21,318,65,380,65,380,65,400,65', '392,60,392,70,402,65'],
  ['FS', 150, '298,21,318,21,318,43,130,43,130,65,150,65', '142,60,142,70,152,65'],
  ['SS', 400, '102,21,82,21,82,65,380,65,380,65,400,65', '392,60,392,70,402,65'],
  ['SF', 400, '102,21,82,21,82,43,520,43,520,65,500,65', '508,70,508,60,498,65'],
  ['FF', 400, '298,21,318,21,520,21,520,65,520,65,500,65', '508,70,508,60,498,65'],
] as const)('a link %s to a bar at %i', (type, left, lineCoords, arrowCoords) => {
  // In the second case the entry, 150 - 20 = 130, lies left of the exit at 318, so the line
  // crosses between the rows at 65 - 22 = 43.
  const points = getDependencyPoints({ type }, { left: 100, width: 200, top: 0 }, { left, width: 100, top: 44 }, 44)
  expect(points).toEqual({ lineCoords, arrowCoords })
})

test('a link back to the first row stays in sight below the header', () => {
  const points = getDependencyPoints(
    { type: 'FS' },
    { left: 100, width: 200, top: 44 },
    { left: 302, width: 9, top: 0 },
    44,
  )
  // Half a row above 21 would be -1, so the crossing is held at 1.
  expect(points?.lineCoords).toBe('298,65,318,65,318,1,282,1,282,21,302,21')
})
