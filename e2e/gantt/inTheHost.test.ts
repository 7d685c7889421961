/*
 * Drives the Gantt chart of a sample plan in a browser and checks that the chart, the map and the
 * stored tasks agree. The tests share one host, opened before the first and closed after the last,
 * and each opens the sample again. A test acts by mouse and keys in the page or by messages to the
 * editor, then polls what the chart shows, what the host was told or what is stored, since a
 * change reaches these at different moments. After each test the host's list of errors must be
 * empty.
 */
import { readFile } from 'node:fs/promises'
import { afterAll, afterEach, beforeAll, expect, test } from 'vitest'
import { type OpenHost, openHost } from '../openHost'
import { storedTasks, storedTasksIn } from '../tasks/storedTasks'
import { chartIn, poll, setToday } from './chartPage'

let host: OpenHost
beforeAll(async () => {
  host = await openHost()
})
afterEach(() => expect(host.errors).toEqual([]))
afterAll(() => host.close())

const DAY = 86_400_000
const CELL = 54
/**
 * Days outside 1 to 31 roll over into other months: -100 is November 20, 2026, 33 is April 2,
 * 2027, and 367 is March 1, 2028. Building local dates this way also keeps midnight right across
 * the change of clocks, which adding multiples of DAY would not.
 */
const march = (day: number) => new Date(2027, 2, day).getTime()
const endOfMarch = (day: number) => new Date(2027, 2, day, 23, 59, 59).getTime()

const stored = () => storedTasks(host)

test('a plan that lies months ahead shows its first bar at once, also after it was put off by a year', async () => {
  const { page } = host
  const { bar, cell, boxOf } = chartIn(page)
  const cellsBeforeFirstBar = async () => {
    const [first, view] = [await boxOf(bar('plan-lease')), await boxOf(page.locator('.gantt-chart-viewport'))]
    // The distance from the viewport's left edge to the bar, counted in cells of 126 pixels, the
    // width before any zooming. The result 1 means that one empty cell precedes the bar.
    return (first.x - view.x) / 126
  }
  await setToday(page, march(-100))
  await host.open('samples/plan')
  await page.getByRole('button', { name: 'Gantt' }).click()
  await poll(cellsBeforeFirstBar).toBe(1)

  await host.send('SelectTopic', { id: 'plan-lease' })
  await host.send('UpdateTaskStart', { start: march(367) })
  await poll(() => cell('plan-lease', 'start').textContent()).toBe('Mar 1, 2028')
  await poll(cellsBeforeFirstBar).toBe(1)
})

test('a chart is printed as far zoomed as it is, and never dark; nothing shines through its picture', async () => {
  const { page } = host
  await setToday(page, march(1))
  await host.open('samples/plan')
  await page.getByRole('button', { name: 'Gantt' }).click()
  await page.getByRole('button', { name: 'Dark' }).click()
  for (let step = 0; step < 4; step++) await page.getByLabel('Narrower days').click()
  // The wait for the download starts before the click, as the event could otherwise pass
  // unnoticed.
  const [download] = await Promise.all([
    page.waitForEvent('download'),
    page.getByRole('button', { name: 'PNG', exact: true }).click(),
  ])
  const picture = await readFile(await download.path(), 'base64')
  // The picture goes into the page as base64 text because arguments of evaluate must be
  // serializable. The canvas is one pixel large, so only the top left pixel is read; the fourth
  // byte is its alpha, and 255 means fully opaque.
  const opacity = await page.evaluate(async base64 => {
    const blob = await (await fetch(`data:image/png;base64,${base64}`)).blob()
    const context = new OffscreenCanvas(1, 1).getContext('2d')!
    context.drawImage(await createImageBitmap(blob), 0, 0)
    return context.getImageData(0, 0, 1, 1).data[3]
  }, picture)
  expect(opacity).toBe(255)
  await page.getByRole('button', { name: 'Print…' }).click()
  const bar = page.locator('.preview .gantt-task[data-id="plan-lease"]')
  // Four steps narrower make a day 20 pixels wide, and the lease takes two days. offsetWidth is
  // the layout width, which a CSS transform on the preview would not alter.
  expect(await bar.evaluate(({ offsetWidth }: HTMLElement) => offsetWidth)).toBe(2 * 20)
  expect(await page.locator('.preview .gantt-root').getAttribute('data-theme')).toBe('light')
})

// The clocks go forward on Sunday the 28th, between two days off for Easter.
test('a person plans in the chart, the map follows, and one undo takes one gesture back', async () => {
  const { page } = host
  const { bar, cell, boxOf, drag, selectedRows } = chartIn(page)
  await page.setViewportSize({ width: 1500, height: 1200 })
  await setToday(page, march(9))
  await host.open('samples/plan')
  await page.getByRole('button', { name: 'Gantt' }).click()
  await bar('plan-lease').waitFor()
  for (let step = 0; step < 3; step++) await page.getByLabel('Narrower days').click()
  // The drags below are measured in CELL, so they must not start before the chart has reached this
  // zoom.
  await poll(async () => (await boxOf(bar('plan-lease'))).width).toBe(2 * CELL)
  const cards = () => host.editor().evaluate(() => document.querySelector('.active svg')?.textContent)
  const [before, cardsBefore] = [await stored(), await cards()]

  const selectedInMap = async () => (await host.event('UpdateSelectedTopics')).ids
  await cell('plan-strip', 'name').click()
  await poll(selectedInMap).toEqual(['plan-strip'])
  await host.send('SelectTopic', { id: 'plan-survey' })
  await poll(selectedRows).toEqual(['plan-survey'])
  // Three days on from Tuesday the 23rd is Friday the 26th, a day off. The next working day is
  // Tuesday the 30th, after the weekend and Easter Monday, so the task starts there.
  await drag(bar('plan-plumbing'), 0.5, 3 * CELL)
  await poll(stored).toMatchObject({
    plumbing: { start: march(30) + DAY / 2, due: endOfMarch(33) },
    wiring: { start: march(31) },
  })
  await poll(cards).not.toBe(cardsBefore)
  await page.keyboard.press('Control+z')
  // Compares all stored tasks, so the one undo must also take back what the drag changed in tasks
  // other than the dragged one.
  await poll(stored).toEqual(before)
  await poll(selectedInMap).toEqual(['plan-plumbing'])
  await poll(() => cell('plan-plumbing', 'start').textContent()).toBe('Mar 23, 2027')

  // Taken near its right end, the bar is stretched instead of moved. The due date may fall on a
  // day off, Monday the 29th, while the duration counts working days only; plumbing then starts on
  // the 30th.
  await drag(bar('plan-strip'), 0.97, 4 * CELL)
  await poll(stored).toMatchObject({
    strip: { due: endOfMarch(29), duration: 6 * DAY },
    plumbing: { start: march(30) },
  })
  // The marker crosses a weekend, which adds nothing to the progress: three of six days are 0.5,
  // and the bit beyond makes it 0.51.
  await drag(bar('plan-strip').locator('.gantt-task-progress-marker'), 0.5, 5 * CELL)
  // From Thursday to just past Monday: three of its six working days.
  await poll(stored).toMatchObject({ strip: { progress: 0.51 } })

  await cell('plan-budget', 'name').click()
  // Clicking the left ends of two bars links start to start, and the bar clicked second stores the
  // dependency. The list must match in length and order, so the link to the drawings has to
  // survive in front of the new one.
  await bar('plan-order').locator('.is-left').click()
  await bar('plan-permit').locator('.is-left').click()
  const dependencies = [{ id: 'plan-drawings' }, { id: 'plan-order', type: 'SS', lag: 0 }]
  await poll(stored).toMatchObject({ permit: { dependencies } })

  await cell('plan-order', 'start').dblclick()
  // The calendar stays open while the map changes elsewhere, which the chart hears a moment after the host.
  await host.send('RenameSheet', { id: 'plan-sheet', title: 'Renamed' })
  await poll(host.content).toContain('Renamed')
  await page.waitForTimeout(300)
  // This also proves that the calendar outlived the renaming: with the calendar gone, the locator
  // would find no button and time out.
  expect(await page.locator('[data-vc-date="2027-03-10"] button').isDisabled()).toBe(true)
  await page.locator('[data-vc-date="2027-03-12"] button').click()
  // The permit moves along to the 12th because it was just linked to the start of the order with
  // no lag.
  await poll(stored).toMatchObject({ order: { start: march(12) }, permit: { start: march(12) } })

  // The keys go from the start of the order one row up and one column right, to the duration of
  // the permit. This works only if the grid has the focus again once the calendar has closed.
  for (const key of ['ArrowUp', 'ArrowRight', 'Enter']) await page.keyboard.press(key)
  await page.getByRole('textbox', { name: 'Duration' }).fill('2')
  await page.keyboard.press('Enter')
  await poll(stored).toMatchObject({ permit: { duration: 2 * DAY } })
  // With all topics in view, the map doesn't scroll to the changed one while another is clicked.
  await page.getByRole('button', { name: 'Fit', exact: true }).click()
  await cell('plan-permit', 'duration').dblclick()
  await page.getByRole('textbox', { name: 'Duration' }).fill('3')
  // One click has to do two things: take the typed 3 as the duration and select the clicked topic
  // in the map.
  await host.editor().getByText('Prepare', { exact: true }).click({ force: true })
  await poll(stored).toMatchObject({ permit: { duration: 3 * DAY } })
  await poll(selectedInMap).toEqual(['plan-prepare'])

  // A drag straight down from a name selects the rows it passes instead of moving a task.
  await drag(cell('plan-lease', 'name'), 0.5, 0, 88)
  await poll(selectedRows).toEqual(['plan-lease', 'plan-survey', 'plan-drawings'])
  await cell('plan-survey', 'name').click()
  await cell('plan-budget', 'name').click({ modifiers: ['ControlOrMeta'] })
  // The right click falls on one of two selected tasks and must keep both selected, since the menu
  // item links the pair. The new dependency is added behind the one that the budget already has.
  await bar('plan-survey').click({ button: 'right' })
  await page.getByRole('menuitem', { name: 'Link Tasks' }).click()
  await poll(stored).toMatchObject({ budget: { dependencies: [{ type: 'FF' }, { id: 'plan-survey', type: 'FS' }] } })

  await cell('plan-prepare', 'name').getByRole('button').click()
  await poll(() => bar('plan-lease').count()).toBe(0)
  // The rows selected before give way to the folded task alone.
  expect(await selectedRows()).toEqual(['plan-prepare'])
})

test('the keys of the map copy, delete and select tasks in the chart, but not while a date is chosen', async () => {
  const { page } = host
  const { cell } = chartIn(page)
  await host.open('samples/plan')
  await page.getByRole('button', { name: 'Gantt' }).click()
  // With a cell selected, the map's selected topic is out of mind.
  await host.send('SelectTopic', { id: 'plan-root' })
  await cell('plan-lease', 'duration').click()
  await page.keyboard.press('Control+c')
  await cell('plan-lease', 'name').click()
  await page.keyboard.press('Control+c')
  expect((await host.event('UpdateClipboard')).plainText).toContain('Sign the lease')
  // Copying with the duration cell selected must not reach the map. The count is taken after the
  // second copy has arrived, so an event from the first would be in the list by now.
  expect((await host.eventNames()).filter(name => name === 'UpdateClipboard')).toHaveLength(1)

  await cell('plan-budget', 'start').dblclick()
  await page.locator('[data-vc-date]').first().waitFor()
  // While the calendar is open, this key must not delete the budget. That is checked only after
  // the survey's deletion has shown, when a wrong one would have shown too.
  await page.keyboard.press('Delete')
  await page.keyboard.press('Escape')
  await cell('plan-survey', 'name').click()
  await page.keyboard.press('Delete')
  await poll(() => cell('plan-survey', 'name').count()).toBe(0)
  expect(await cell('plan-budget', 'name').count()).toBe(1)

  await page.keyboard.press('Control+a')
  await poll(async () => (await host.event('UpdateSelectedTopics')).ids).toContain('plan-root')
  expect(await page.evaluate(() => String(getSelection()))).toBe('')
})

test('what takes the keys from a typed duration, as embedded web pages can, does not give them to the map', async () => {
  const { page } = host
  await host.open('samples/plan')
  await page.getByRole('button', { name: 'Gantt' }).click()
  await chartIn(page).cell('plan-lease', 'duration').dblclick()
  await page.locator('.gantt-grid-cell-input').waitFor()
  // Moves the focus by script, without any press that the chart could notice.
  await host.editor().evaluate(() => document.querySelector<HTMLElement>('.sheet.active')?.focus())
  await page.locator('.gantt-grid-cell-input').waitFor({ state: 'detached' })
  // Asked in the host's page, where the focus must be back on a section instead of staying in the
  // map.
  await poll(() => page.evaluate(() => document.activeElement?.tagName)).toBe('SECTION')
})

test('a duration that is being typed is taken at a press elsewhere and by the key that saves; the chart keeps the keys', async () => {
  const { page } = host
  await host.open('samples/plan')
  await host.save('Typed duration')
  await page.getByRole('button', { name: 'Gantt' }).click()
  const cell = chartIn(page).cell('plan-lease', 'duration')
  const type = async (days: string) => {
    await cell.dblclick()
    await page.getByRole('textbox', { name: 'Duration' }).fill(days)
  }
  await host.menu('View', 'Outline')
  // Object.entries yields whole-number keys in ascending order and as strings, so 4 comes first
  // and both fit the text field.
  const pressed = { 4: 'Zoom in', 6: 'Close' }
  for (const [days, name] of Object.entries(pressed)) {
    await type(days)
    await page.getByRole('button', { name, exact: true }).click()
    // A probe for where keys go after the press: the cell must keep the value just taken, and the
    // map must not begin a title with the 5, which the last check of this test makes sure of.
    await page.keyboard.press('5')
    await poll(() => cell.textContent()).toBe(days)
  }
  await host.menu('Insert', 'Equation')
  await type('8')
  await page.frameLocator('iframe[title=Equation]').locator('#input').click()
  await poll(() => cell.textContent()).toBe('8')
  await type('3')
  const [request] = await Promise.all([page.waitForRequest('**/save'), page.keyboard.press('Control+s')])
  const { content } = JSON.parse(request.postData() ?? '')
  // Read from the body of the save request itself, so the typed 3 must have been taken before the
  // content was put together.
  expect(storedTasksIn(content)).toMatchObject({ lease: { duration: 3 * DAY } })
  expect(await host.eventNames()).not.toContain('StartEditingTitle')
})

test('who closes a panel or the chart goes on where he was last, of what is still open', async () => {
  const { page } = host
  const { cell } = chartIn(page)
  const gantt = page.getByRole('button', { name: 'Gantt' })
  const closeChart = async () => {
    await gantt.click()
    // Waits until the chart is gone, so that the keys typed next meet the focus as closing has
    // left it.
    await page.locator('#gantt').waitFor({ state: 'detached' })
  }
  await host.open('samples/plan')
  await host.menu('View', 'Outline')
  await gantt.click()
  await cell('plan-lease', 'duration').click()
  await page.getByRole('button', { name: 'Close' }).press('Enter')
  // Closing the outline must return the focus to the duration cell; only then does Enter open its
  // text field.
  await page.keyboard.press('Enter')
  await page.getByRole('textbox', { name: 'Duration' }).waitFor()

  await host.send('SelectTopic', { id: 'plan-lease' })
  await host.menu('Insert', 'Note')
  const note = page.frameLocator('iframe[title=Note]').getByRole('textbox')
  await note.click()
  await page.keyboard.type('Ask')
  await cell('plan-lease', 'name').click()
  await closeChart()
  // The chart was used last but is closed, so typing goes on in the note, behind the word already
  // there.
  await page.keyboard.type(' the bank')
  await poll(() => note.textContent()).toBe('Ask the bank')

  // Makes the map the place used last before the chart. After closing, the typed title must
  // therefore end up in the map and not in the note.
  await host.editor().getByText('Prepare', { exact: true }).click({ force: true })
  await gantt.click()
  await cell('plan-lease', 'name').click()
  await closeChart()
  await page.keyboard.type('Signed\n')
  await poll(() => host.placeOf('Signed')).not.toBeNull()
})
