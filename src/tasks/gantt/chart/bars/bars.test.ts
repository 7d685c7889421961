/*
 * Checks the arithmetic of bars without a page: real task graphs are built from fixtures, placed
 * by placeBar, and then dragged or asked for their progress. Dates are written as day numbers
 * counted from the first of January, and a cell is 10 pixels, so expected pixels can be worked out
 * by hand. Most cases turn on days off or on the change of the clocks.
 */
import { expect, test, vi } from 'vitest'
import { datesOf, days, graphOf, startOf, task, weekendsOff } from '../../../graph/plans.fixture'
import type { TaskGraph } from '../../../graph/taskGraph'
import { readRows } from '../../state/rows'
import { applyDrag, getTaskMoveMode, previewOfDrag } from './barEdits'
import { placeBar, progressAt, progressEdgeOf } from './barGeometry'

/** The first task's, on an axis from the first of January on with cells of 10 pixels. */
function barIn(graph: TaskGraph, minUnit: 'day' | 'hour' = 'day', lastDay = 400) {
  // The end is the start of the day after lastDay, so that both ends lie on a cell's beginning, as
  // TimeAxis asks.
  const axis = { minUnit, startScale: startOf(1), endScale: startOf(lastDay + 1) }
  return placeBar(readRows(graph).tasks[0]!, 0, axis, 10, 44)!
}

// Day 4 is a Thursday; the clocks go back on day 301, a Sunday.
test.each([
  ['moved onto a Saturday', 4, 2, 'move-bar', 2, 'a 8-9'],
  ['its start dragged onto a Saturday', 4, 2, 'resize-start', 2, 'a 8-8'],
  ["its Friday's finish dragged a day on", 4, 2, 'resize-end', 1, 'a 4-7'],
  ["its Monday's finish dragged a day back", 4, 3, 'resize-end', -1, 'a 4-5'],
  ['moved over the change of the clocks', 299, 1, 'move-bar', 3, 'a 302-302'],
  ['its finish dragged into that weekend', 298, 2, 'resize-end', 1, 'a 298-301'],
] as const)('a bar, %s', (_name, day, length, mode, units, dates) => {
  // Day 5 is a Friday. Its finish dragged a day on lands on Saturday, and the growing bar runs to
  // Sunday, day 7. A finish on Monday, day 8, dragged back lands on Sunday, and the shrinking bar
  // returns to day 5.
  const graph = graphOf([task('a', day, length)], weekendsOff)
  applyDrag(graph, barIn(graph), mode, units, 'day')
  expect(datesOf(graph)).toBe(dates)
  expect(new Date(graph.getTask('a')!.finish!).toTimeString()).toMatch(/^23:59:59/)
})

test.each(['move-bar', 'resize-start', 'resize-end'] as const)('%s does nothing where no working day follows', mode => {
  // Every day from Saturday the 6th on is closed, so both the start and the finish, dragged two
  // days on, look in vain for a working day.
  const effectiveRange = { start: '2024-01-06' }
  const closed = { id: 'closed', name: 'Closed', selectedDates: ['2024-01-06'], effectiveRange }
  const rules = [{ ...closed, type: 'NON_WORKING_DAY', frequency: 'DAILY' }] as const
  const graph = graphOf([task('a', 4, 2)], { ...weekendsOff, rules })
  applyDrag(graph, barIn(graph), mode, 2, 'day')
  expect(datesOf(graph)).toBe('a 4-5')
})

test('the edges of a bar are a fifth of it, 40 pixels at most; it stays on the axis, and a cell wide', () => {
  expect([19, 21, 79, 81].map(x => getTaskMoveMode(x, 100))).toEqual([
    'resize-start',
    'move-bar',
    'move-bar',
    'resize-end',
  ])
  expect([39, 41].map(x => getTaskMoveMode(x, 400))).toEqual(['resize-start', 'move-bar'])
  // The bar begins at 30 and is 20 wide: 10 pixels off its start leave just one cell, 11 leave 9,
  // and 31 to the left would put it at -1.
  const bar = barIn(graphOf([task('a', 4, 2)]))
  expect(previewOfDrag(bar, 'resize-start', 10, 10)).toEqual({ id: 'a', left: 40, width: 10 })
  expect(previewOfDrag(bar, 'resize-start', 11, 10)).toBeNull()
  expect(previewOfDrag(bar, 'move-bar', -31, 10)).toBeNull()
})

test.each([
  ['whole days end on a cell line, past the weekend', 4, 5, 60, 'day', { cellLine: 50 }],
  ['the rest ends inside a cell', 4, 5, 50, 'day', { share: expect.closeTo(4.5 / 7, 4) }],
  ['the long Sunday is one cell', 298, 5, 60, 'day', { cellLine: 50 }],
  ['with hours a day is 24 cells', 1, 2, 50, 'hour', { cellLine: 240 }],
] as const)('progress: %s', (_name, day, length, progress, unit, edge) => {
  // Five working days from day 4 span seven cells. At 60 percent three are worked, and with the
  // weekend skipped the edge is at cell 5; at 50 percent it is 2.5 + 2 = 4.5 of 7.
  const graph = graphOf([{ ...task('a', day, length), progress }], weekendsOff)
  expect(progressEdgeOf(barIn(graph, unit), graph, unit, 10)).toEqual(edge)
})

test('a marker on a day off reads the working time before it', () => {
  const graph = graphOf([task('a', 4, 5)], weekendsOff)
  // Offset 35 is three and a half days in, at noon on Sunday: two of five days are worked, hence
  // 40.
  expect([0, 35, 70].map(offset => progressAt(barIn(graph), offset, graph))).toEqual([0, 40, 100])
})

test.each([
  ['day', { cellLine: 10 }],
  ['hour', { share: expect.closeTo(0.5, 4) }],
] as const)(
  'by the %s, a task that starts at noon is half done in the middle of its bar, and done at its end',
  (unit, edge) => {
    const graph = graphOf([{ ...task('a', 1, 2), startDate: startOf(1) + days(0.5), progress: 50 }], weekendsOff)
    const bar = barIn(graph, unit)
    expect([0, 0.5, 1].map(share => progressAt(bar, share * bar.width, graph))).toEqual([0, 50, 100])
    // By the hour the bar begins at noon and not at its day's start, so the edge comes as a share
    // and not as a cell line.
    expect(progressEdgeOf(bar, graph, unit, 10)).toEqual(edge)
  },
)

test('a bar is cut where the axis ends, and its progress edge is found without walking there', () => {
  const graph = graphOf([{ ...task('a', 1, 7_000_000), progress: 50 }])
  const asked = vi.spyOn(graph, 'calculateWorkingDaysDuration')
  const bar = barIn(graph, 'day', 100)
  expect(bar).toMatchObject({ left: 0, width: 1000 })
  expect(progressEdgeOf(bar, graph, 'day', 10)).toEqual({ cellLine: 1000 })
  // Halving a range of 7,000,000 days takes about 23 steps; a walk over the days would take
  // millions.
  expect(asked.mock.calls.length).toBeLessThan(40)
})
