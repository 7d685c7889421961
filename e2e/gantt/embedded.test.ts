/*
 * Works the built chart on a bare page with mouse, keyboard and finger, and compares bar
 * positions, dates and events with the plan. The tests share one browser page, but each calls
 * openChart, which loads it anew with its own graph and its own record of events. Days are numbers
 * within 2024, so 298 is 24 October, and today is held at 299 to keep the axis the same whenever
 * the tests run. Results that may lag behind a gesture are polled, the others are read once.
 */
import { afterAll, afterEach, beforeAll, expect, test } from 'vitest'
import { datesOf, days, startOf, task, weekendsOff } from '../../src/tasks/graph/plans.fixture'
import type { TaskJson } from '../../src/tasks/graph/records/taskJson'
import { TaskGraph } from '../../src/tasks/graph/taskGraph'
import { fingerOf } from '../gestures/hands'
import { type OpenHost, openHost } from '../openHost'
import { type ChartWindow, chartIn, openChart, poll, setToday } from './chartPage'

declare const window: ChartWindow

let host: OpenHost
let chart: ReturnType<typeof chartIn>
beforeAll(async () => {
  // The clock is set by a script that runs as a page loads, so it has to be in place before the
  // first openChart.
  host = await openHost()
  // Locators look their elements up when used, so this one set serves every page the tests load.
  chart = chartIn(host.page)
  // A Friday; the clocks go back on the Sunday after it.
  await setToday(host.page, startOf(299))
})
afterEach(() => expect(host.errors).toEqual([]))
afterAll(() => host.close())

/**
 * With 60 pixels a day, the distances expected below are days times 60.
 */
const narrow = { initialConfig: { cellWidth: { month: 60, day: 60, hour: 60 } } }
/**
 * Far more rows than 500 pixels can show, for the tests that scroll or count what is drawn.
 */
const many = Array.from({ length: 300 }, (_, index) => task(`t${index}`, 298, 2))
const heard = (name: string) => host.page.evaluate(wanted => window.heard[wanted]!, name)
const count = (selector: string) => host.page.locator(selector).count()
/**
 * The graph cannot leave the page as an object, so it travels as JSON and is rebuilt here to be
 * written as text such as "a 302-304, b 305-305".
 */
const dates = async () => datesOf(TaskGraph.fromJson(await host.page.evaluate(() => window.graph.toJson())))

test('bars, shading and the today line agree over the long Sunday; a release with Shift ends a drag', async () => {
  const { page } = host
  await openChart(host, [task('a', 298, 3), task('b', 303, 1, 'a')], narrow, weekendsOff)
  const a = await chart.boxOf(chart.bar('a'))
  // Three working days from Thursday 298 are Thursday, Friday and Monday. With the weekend between
  // them the bar spans five days, 300 pixels, and b follows on Tuesday 303.
  expect([a.width, (await chart.boxOf(chart.bar('b'))).x - a.x]).toEqual([300, 300])
  const edgesOf = (selector: string) =>
    page
      .locator(`.gantt-chart-body ${selector}`)
      .evaluateAll(all => all.map(each => each.getBoundingClientRect().right))
  expect(await edgesOf('.gantt-today')).toEqual([a.x + 60])
  // The right edges of Saturday and Sunday. Sunday has 25 hours, yet its cell is 60 pixels wide
  // like the others.
  expect((await edgesOf('.gantt-non-working-day-cell')).filter(x => x > a.x && x < a.x + 400)).toEqual([
    a.x + 180,
    a.x + 240,
  ])

  // While held, the bar follows the pointer to the pixel. Once released, 125 pixels count as two
  // days, which gives Saturday 300, and the start moves on to Monday 302.
  await chart.hold(chart.bar('a'), 0.5, 125)
  await poll(async () => (await chart.boxOf(chart.bar('a'))).x).toBe(a.x + 125)
  await page.keyboard.down('Shift')
  await page.mouse.up()
  await page.keyboard.up('Shift')
  expect(await dates()).toBe('a 302-304, b 305-305')
  await poll(() => heard('onTaskChange')).toMatchObject([{ type: 'UPDATE_TASK_START_TIME' }, { type: 'SYSTEM_UPDATE' }])
})

test('the first bar stays where it was dropped, although the axis begins elsewhere then', async () => {
  await openChart(host, [task('a', 298, 2), task('b', 302, 1)], narrow)
  const placeOf = async (id: string) => (await chart.boxOf(chart.bar(id))).x
  const [a, b] = [await placeOf('a'), await placeOf('b')]
  // The move takes a from 298 to 300, and with it the beginning of the axis. The scroll position
  // has to make up for that, or both bars would jump on the screen.
  await chart.drag(chart.bar('a'), 0.5, 120)
  expect(await dates()).toBe('a 300-301, b 302-302')
  await poll(() => Promise.all([placeOf('a'), placeOf('b')])).toEqual([a + 120, b])
})

test('another plan opens at its first bar; the same one, as a new graph, leaves the view where it is', async () => {
  const { page } = host
  const show = (...forest: TaskJson[]) =>
    page.evaluate(json => window.gantt.update({ taskGraph: window.module.TaskGraph.fromJson(json) }), forest)
  const placeOf = async (id: string) => (await chart.boxOf(chart.bar(id))).x
  await openChart(host, [task('a', 298, 2), task('b', 302, 1)], narrow)
  const [a, b] = [await placeOf('a'), await placeOf('b')]
  await show(task('a', 290, 2), task('b', 302, 1))
  // Eight days earlier is 480 pixels further left. That b has not moved shows that the view stood
  // still.
  await poll(() => placeOf('a')).toBe(a - 8 * 60)
  expect(await placeOf('b')).toBe(b)
  // This plan counts as another one, so its bar appears where the first bar stood on opening,
  // although it lies 198 days earlier.
  await show(task('a', 100, 2))
  await poll(() => placeOf('a')).toBe(a)
})

test('pulling a link marker leaves its task as it is', async () => {
  await openChart(host, [task('a', 298, 4)], narrow)
  // Three days to the left: if the bar or its end took the pull, the dates would change.
  await chart.drag(chart.bar('a').locator('.is-right'), 0.5, -180, 44)
  await chart.drag(chart.bar('a').locator('.is-left'), 0.5, -180)
  expect(await dates()).toBe('a 298-301')
})

test('a drag that was released above another frame is over', async () => {
  const { page } = host
  await openChart(host, [task('a', 298, 2)], narrow)
  await page.evaluate(() => document.body.append(document.createElement('iframe')))
  const { x, y } = await chart.boxOf(page.locator('iframe'))
  await chart.hold(chart.bar('a'), 0.5, 60)
  // The release happens above the frame, which has a document of its own. Neither the way there
  // nor the move afterwards may add to the one day that the 60 pixels made.
  await page.mouse.move(x + 100, y + 100)
  await page.mouse.up()
  await page.mouse.move(x + 900, y - 300)
  await poll(dates).toBe('a 299-300')
})

test('a bar goes back when the graph refuses, and a read-only chart takes no drag and no link', async () => {
  await openChart(host, [task('a', 298, 3), task('b', 298, 1)], narrow)
  const before = await chart.boxOf(chart.bar('a'))
  await host.page.evaluate(() => {
    // Replaces the method on this page's graph, so the drag below fails at the moment it would be
    // stored.
    window.graph.updateTaskTimes = () => {
      throw new Error('Refused')
    }
  })
  await chart.drag(chart.bar('a'), 0.95, 120)
  // The refusal surfaces as a page error. It is taken off the list again, because the check after
  // each test expects that list to be empty.
  await poll(async () => host.errors).toEqual(['Refused'])
  ;(host.errors as string[]).pop()
  expect(await chart.boxOf(chart.bar('a'))).toEqual(before)
  await host.page.evaluate(() => window.gantt.update({ readonly: true }))
  // The graph still refuses, so a drag that got through would also leave an error behind.
  await chart.drag(chart.bar('a'), 0.5, 120)
  await host.page.evaluate(() => {
    window.gantt.selectTask(['a', 'b'])
    window.gantt.linkTasks()
  })
  expect(await dates()).toBe('a 298-300, b 298-298')
})

test('a press on a name commits a typed duration; Escape, and scrolling its cell away, do not', async () => {
  const { page } = host
  await openChart(host, many)
  // Leaves the editor open with the text in it; how it is closed decides whether the text counts.
  const type = async (text: string) => {
    await chart.cell('t1', 'duration').dblclick()
    await page.getByRole('textbox').fill(text)
  }
  await type('4')
  await chart.cell('t3', 'name').click()
  await type('5')
  // As an input method confirms a number in Apple's web views.
  await page.getByRole('textbox').dispatchEvent('keydown', { key: 'Enter', keyCode: 229 })
  await page.keyboard.press('Escape')
  await type('6')
  // 4,400 pixels are 100 rows of 44, so the cell being edited is far outside the rows that are
  // drawn.
  await page.mouse.wheel(0, 4400)
  // The cell cursor outlives its cell: editing is still offered although t1 is out of view.
  await poll(async () => (await heard('onContextsChange')).at(-1)).toMatchObject({
    canSelectAll: true,
    canEditCell: true,
  })
  await chart.bar('t105').waitFor()
  // The grid and the chart body must have scrolled by the same amount, so the two halves of a row
  // are level.
  await poll(
    async () => (await chart.boxOf(chart.bar('t105'))).y - (await chart.boxOf(chart.cell('t105', 'name'))).y,
  ).toBe(0)
  await page.evaluate(() => window.gantt.editCell())
  // Moving down starts from t1, which is not on the screen, and so ends at t2.
  await page.evaluate(() => window.gantt.navigateCellSelection('down'))
  await poll(() => chart.cell('t2', 'duration').getAttribute('class')).toContain('is-selected')
  // The 4 was committed by the press on a name; neither the 5 nor the 6 got through.
  expect(await chart.cell('t1', 'duration').textContent()).toBe('4')
})

test('a double tap at the edge of a selected duration edits that one, and no neighbour', async () => {
  await openChart(host, [task('a', 298, 2), task('b', 299, 2), task('c', 300, 2)])
  const cell = chart.cell('b', 'duration')
  const finger = await fingerOf(host)
  const { x, y, width, height } = await chart.boxOf(cell)
  await cell.click()
  // Four pixels inside the left, upper and lower edges, where a fingertip also covers the
  // neighbours. The text box is looked for inside this cell, so an editor opened next door fails
  // the test.
  for (const point of [
    { x: x + 4, y: y + height / 2 },
    { x: x + width / 2, y: y + 4 },
    { x: x + width / 2, y: y + height - 4 },
  ]) {
    await finger.tap(point)
    await finger.tap(point)
    await cell.getByRole('textbox').fill('0')
    await host.page.keyboard.press('Enter')
  }
})

test('clicks select, extend and edit; zooming keeps the time under the pointer', async () => {
  const { page } = host
  await openChart(host, many)
  await chart.bar('t3').dblclick()
  await chart.cell('t1', 'name').click({ modifiers: ['Shift'] })
  await chart.bar('t2').click({ modifiers: ['ControlOrMeta'] })
  await page.mouse.click(1100, 300)
  // Shift extends from t3 up to t1, Ctrl or Cmd takes t2 out again, and the click on empty ground
  // clears the rest.
  expect((await heard('onSelectedTaskChange')).slice(-3)).toEqual([['t1', 't2', 't3'], ['t1', 't3'], []])
  expect(await heard('onTaskEdit')).toEqual(['t3'])

  const { x, y } = await chart.boxOf(chart.bar('t0'))
  await page.mouse.move(x, y)
  await page.keyboard.down('Control')
  await page.mouse.wheel(0, -100)
  await page.keyboard.up('Control')
  // The two-day bar goes from 126 to 136 pixels a day. The pointer was at its left edge, which
  // therefore has to stay put, give or take a pixel of rounding.
  await poll(async () => (await chart.boxOf(chart.bar('t0'))).width).toBe(2 * 136)
  expect(Math.abs((await chart.boxOf(chart.bar('t0'))).x - x)).toBeLessThanOrEqual(1)
  // 500 is held to 100, and the second call reports nothing as the level is the same. 0 is held to
  // 1, from where zooming in leads to 20.
  for (const level of [500, 500, 0]) await page.evaluate(wanted => window.gantt.setZoom(wanted), level)
  await page.evaluate(() => window.gantt.zoomIn())
  expect(await heard('onZoomChange')).toEqual([59, 65, 100, 1, 20])
})

test('with Ctrl, a click that slips selects its task, and one quick drag over all selected names deselects them', async () => {
  const { mouse, keyboard } = host.page
  await openChart(host, many)
  await keyboard.down('Control')
  await chart.drag(chart.cell('t1', 'name'), 0.5, 8)
  await poll(chart.selectedRows).toEqual(['t1'])
  await chart.drag(chart.cell('t2', 'name'), 0.5, 8, 44)
  await poll(chart.selectedRows).toEqual(['t1', 't2', 't3'])
  // One single move from the middle of t1 to the middle of t3, 88 pixels below. No event ever lies
  // on t2, so the rows in between must be filled in.
  const { x, y } = await chart.boxOf(chart.cell('t1', 'name'))
  await mouse.move(x + 50, y + 22)
  await mouse.down()
  await mouse.move(x + 50, y + 110)
  await mouse.up()
  await keyboard.up('Control')
  await poll(chart.selectedRows).toEqual([])
})

test('with hours a start is picked with its time of day, in a picker that stays inside a low chart', async () => {
  const { page } = host
  await openChart(host, [task('a', 298, 2)], { supportHour: true })
  await page.locator('#chart').evaluate(element => element.style.setProperty('height', '320px'))
  await chart.cell('a', 'start').dblclick()
  // The time is entered before the day is picked: the pick must keep the 14:30 and not fall back
  // to midnight.
  await page.locator('[data-vc-time-input="hour"] input').fill('14')
  await page.locator('[data-vc-time-input="minute"] input').fill('30')
  await page.keyboard.press('Tab')
  // The picker has no room below its cell in 320 pixels, so it is moved up until its top meets
  // that of the chart.
  expect((await chart.boxOf(page.locator('.gantt-popover'))).y).toBe((await chart.boxOf(page.locator('#chart'))).y)
  await page.locator('[data-vc-date="2024-10-24"] button').click()
  await poll(() => page.evaluate(() => window.graph.getTask('a')?.start)).toBe(new Date(2024, 9, 24, 14, 30).getTime())
})

test('a double click opens the picker of a selected cell; one in the picker does nothing to the bar below', async () => {
  const { page } = host
  await openChart(host, [task('a', 298, 20), task('b', 298, 20), task('c', 298, 20)])
  // Brings the long bars under the place where the picker will open, so that a click falling
  // through would hit one.
  await page.locator('.gantt-chart-viewport').evaluate(viewport => viewport.scrollBy(300, 0))
  await chart.cell('a', 'start').click()
  // Later than a double click can follow.
  await page.waitForTimeout(600)
  await chart.cell('a', 'start').dblclick()
  // The first click picks 5 October, day 279. The second must not reach a bar as a click or as
  // half of a double click.
  await page.locator('[data-vc-date="2024-10-05"] button').dblclick()
  await poll(() => page.evaluate(() => window.graph.getTask('a')?.start)).toBe(startOf(279))
  expect([await heard('onTaskEdit'), await chart.selectedRows()]).toEqual([[], []])
  // The counter-check: a double click on a bar does report an edit, so the empty list above means
  // something.
  await chart.bar('b').dblclick()
  expect(await heard('onTaskEdit')).toEqual(['b'])
})

test('in a narrow chart the handle of the grid follows the pointer', async () => {
  const { page } = host
  await openChart(host, [task('a', 298, 2)])
  await page.locator('#chart').evaluate(element => element.style.setProperty('width', '700px'))
  const gridWidth = async () => (await chart.boxOf(page.locator('.gantt-grid'))).width
  // Waits until the chart has taken in its new width. The pull of 50 has to be reckoned from these
  // 344 pixels, which gives 294.
  await poll(gridWidth).toBe(344)
  await chart.drag(page.locator('.gantt-resizer'), 0.5, -50)
  // Pointers know halves of a pixel, and mice don't.
  await poll(async () => Math.abs((await gridWidth()) - 294)).toBeLessThan(1)
})

test('a fold toggle selects its task and never edits it; a press in another chart takes the cell cursor away', async () => {
  const { page } = host
  await openChart(host, [{ id: 'phase', children: [task('a', 298)] }, task('b', 298)])
  const toggle = chart.cell('phase', 'name').getByRole('button')
  await toggle.dblclick()
  // With Ctrl, a second click on a row would deselect it; on the toggle it must not. The double
  // click and these two make four folds, so the phase ends open and the cell of a exists.
  for (let fold = 0; fold < 2; fold++) {
    await toggle.click({ modifiers: ['ControlOrMeta'] })
    await poll(chart.selectedRows).toEqual(['phase'])
  }
  await chart.cell('a', 'start').click()
  expect(await heard('onTaskEdit')).toEqual([])
  await page.evaluate(() => {
    const { createGantt, TaskGraph } = window.module
    const element = document.body.appendChild(document.createElement('div'))
    element.style.height = '250px'
    createGantt(element, { taskGraph: TaskGraph.fromJson({ id: 'other' }) })
  })
  await chart.cell('other', 'start').click()
  await poll(() =>
    page.locator('.gantt-grid-cell.is-selected').evaluateAll(cells => cells.map(cell => cell.dataset.rowId)),
  ).toEqual(['other'])
})

test('after a fold that leaves nothing to scroll, the first row is in reach', async () => {
  const { page } = host
  // 31 rows are 1,364 pixels high and scroll; folded, 9 rows of 396 pixels are left, which fit. A
  // scroll offset kept from before would hold the first rows above the view.
  await openChart(host, [...many.slice(0, 8), { id: 'phase', children: many.slice(8, 30) }])
  await chart.cell('t1', 'name').hover()
  await page.mouse.wheel(0, 300)
  await poll(() => chart.cell('t0', 'name').count()).toBe(0)
  await chart.cell('phase', 'name').getByRole('button').click()
  const body = await chart.boxOf(page.locator('.gantt-grid-body'))
  await poll(async () => (await chart.boxOf(chart.bar('t0'))).y).toBe(body.y)
  expect((await chart.boxOf(chart.cell('t0', 'name'))).y).toBe(body.y)
})

test('odd plans draw at once, with elements only near the view', async () => {
  // Were this name ever parsed as markup, it would add an image to the count below and throw an
  // error in the page.
  const name = '<img src=x onerror="throw 1">'
  const assignees = [{ id: 'x', name: 'X', avatarUrl: '/missing.png' }]
  const far = { ...task('far', 298, 70_000_000), progress: 40, assignees }
  const cycle = [task('a', 298, 1, 'b'), task('b', 299, 1, 'a')]
  const beyond = { id: 'beyond', startDate: new Date(200_000, 0, 1).getTime(), duration: days(1) }
  const odd = [{ ...far, name }, ...cycle, task('undated', null), beyond]
  await openChart(host, [...odd, ...many, task('last', 300, 1, 't0')], { gridRenderMode: 'svg' })
  expect(await chart.bar('far').locator('.gantt-task-text').textContent()).toBe(name)
  expect((await chart.boxOf(chart.bar('far'))).width).toBeGreaterThan(40_000 * 126)
  // The plan has three links: a and b on each other, and last on t0. That third line is drawn
  // although the bar of last, far below the view, is not.
  const drawn = ['.is-disabled', '-link-line', '[data-id="last"]'].map(part => `.gantt-task${part}`)
  await poll(() => Promise.all(['img', '.gantt-assignee-avatar', ...drawn].map(count))).toEqual([0, 1, 2, 3, 0])
  expect(await count('.gantt-root *')).toBeLessThan(500)
  await chart.cell('beyond', 'start').dblclick()
  await host.page.locator('[data-vc-date]').first().waitFor()

  // The picker is still open here, and has to go along with the task it belongs to.
  await host.page.evaluate(() => window.gantt.update({ taskGraph: new window.module.TaskGraph() }))
  await host.page.getByText('No Task').waitFor()
  await poll(() => count('.gantt-popover')).toBe(0)
  await host.page.evaluate(() => window.gantt.update({ available: false }))
  await host.page.getByText('Gantt Chart Unavailable').waitFor()
  expect(await host.page.evaluate(() => window.gantt.exportChart().catch(reason => reason))).toBe('No tasks to export')
})

test('fifty mounts leave no listener and no element behind', async () => {
  const { page } = host
  await openChart(host, many)
  await page.evaluate(() => window.gantt.unmount())
  // Before the first count: a locator brings listeners of its own.
  expect(await count('#chart *')).toBe(0)
  const session = await page.context().newCDPSession(page)
  const counts = async () => {
    // Nodes that were removed still count until they are collected, so a reading without this
    // would be too high.
    await session.send('HeapProfiler.collectGarbage')
    const { nodes, jsEventListeners } = await session.send('Memory.getDOMCounters')
    return { nodes, jsEventListeners }
  }
  const before = await counts()
  await page.evaluate(async () => {
    const element = document.getElementById('chart')!
    for (let round = 0; round < 50; round++) {
      const unmount = await window.module.mountGantt(element, { taskGraph: window.graph })
      // Lets work that the mount has put off begin, so that unmounting has something to clear
      // away.
      await new Promise(resolve => setTimeout(resolve))
      unmount()
    }
  })
  await poll(async () => (await counts()).jsEventListeners).toBeLessThanOrEqual(before.jsEventListeners)
  await poll(async () => (await counts()).nodes).toBeLessThanOrEqual(before.nodes)
})
