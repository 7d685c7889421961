/*
 * Checks the pure calculations and the observable state of the chart without rendering anything:
 * rows, selection, scrolling, lookups, typed durations and popover places. Graphs come from the
 * shared fixture, and the expected numbers are literal.
 */
import { expect, test } from 'vitest'
import { days, graphOf, task } from '../../graph/plans.fixture'
import { parseDuration } from '../grid/columns'
import { calculatePopoverStyle } from '../popover/placement'
import { useGanttConfig, useGanttStore } from './lookups'
import { watch } from './observable'
import { readRows } from './rows'
import { scrollTopShowing, virtualRangeOf } from './sizes'
import { createGanttStore } from './store'

// The digit after each id is its level. Folding B hides D but keeps the link, since one visible
// end is enough; folding A hides both ends. The unknown id "gone" has no effect.
test.each([
  [[], 'A0 B1 D2 C1', 1],
  [['B', 'gone'], 'A0 B1 C1', 1],
  [['A'], 'A0', 0],
])('the rows with %j folded', (folded, rows, linkCount) => {
  const graph = graphOf([{ id: 'A', children: [{ id: 'B', children: [task('D', 1)] }, task('C', 2, 1, 'D')] }])
  const { tasks, dependencies } = readRows(graph, folded)
  expect(tasks.map(({ id, level }) => id + level).join(' ')).toBe(rows)
  expect(dependencies).toHaveLength(linkCount)
})

test('selections are told once a turn, with the latest, also when the ids stay the same', async () => {
  const store = createGanttStore()
  const told: (readonly string[])[] = []
  const stop = watch(
    () => store.selectedTaskIds,
    ids => told.push(ids),
  )
  store.setSelect({ taskIds: ['a'], selectBy: 'grid' })
  store.setSelect({ taskIds: ['b'] })
  await Promise.resolve()
  // `setSelect` copies the array, so equal ids still arrive as a new value and are told again.
  store.setSelect({ taskIds: store.selectedTaskIds })
  await Promise.resolve()
  store.setSelect({ taskIds: ['c'] })
  // Stopping also silences the report already queued for "c".
  stop()
  await Promise.resolve()
  expect(told).toEqual([['b'], ['b']])
})

test('which rows are drawn, and where one is scrolled to', () => {
  // 410 / 44 rounds up to 10, plus 1 is 11 rows in view; one spare row below gives the end 12.
  expect(virtualRangeOf(0, 410, 44, 99)).toEqual({ start: 0, end: 12, from: 0 })
  expect(virtualRangeOf(440, 410, 44, 99)).toEqual({ start: 9, end: 22, from: 396 })
  // The row is put 4 rows below the top: 30 * 44 - 176 = 1144. Row 1 is held at 0, and row 98 at
  // 4356 - 440 = 3916.
  expect([1, 30, 98].map(row => scrollTopShowing(row * 44, 440, 44, 99 * 44))).toEqual([0, 1144, 3916])
})

test.each([useGanttConfig, useGanttStore])('a lookup outside a component says so', lookUp => {
  expect(lookUp).toThrow(`[Gantt] ${lookUp.name}() was called in an invalid injection context.`)
})

test('typed durations', () => {
  // 2.5 comes out as 3 days, and 36500 is the largest number accepted here.
  expect(['2.5', ' 4 ', '1e1', '36500'].map(parseDuration)).toEqual([3, 4, 10, 36_500].map(days))
  for (const text of ['0', '-1', '', 'abc', '1,5', '36501', 'Infinity']) expect(parseDuration(text), text).toBeNull()
})

test.each([
  ['bottom-center', { top: '64px', left: '140px', transform: 'translateX(-50%)' }],
  ['right-top', { top: '40px', left: '194px' }],
  ['right-bottom', { top: '60px', left: '194px', transform: 'translateY(-100%)' }],
  ['left-center', { top: '50px', left: '86px', transform: 'translate(-100%, -50%)' }],
  ['top-right', { top: '36px', left: '190px', transform: 'translate(-100%, -100%)' }],
] as const)('a popover at %s', (placement, style) => {
  const [anchor, layer] = [
    { left: 100, top: 50, width: 100, height: 20 },
    { left: 10, top: 10, width: 900, height: 900 },
  ]
  // Places are relative to the layer: for "right-top", left is 100 + 100 + 4 - 10 = 194 and top is
  // 50 - 10 = 40.
  expect(calculatePopoverStyle(anchor, placement, 4, layer)).toEqual(style)
})
