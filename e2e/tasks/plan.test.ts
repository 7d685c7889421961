/*
 * Edits the tasks of a plan through messages to the editor and through the task panel, and checks
 * what is stored, told and drawn. `storedStarts` boils the stored tasks down to their start times
 * by id, `taskInfo` reads what the editor tells about the selected task, and `cards` reads the
 * text of the drawn map. An edit may show only after a while, so most checks poll. The tests share
 * one host and open their map first, and after each of them the host must have no errors.
 */
import { afterAll, afterEach, beforeAll, expect, test } from 'vitest'
import { type OpenHost, openHost } from '../openHost'
import { storedTasks } from './storedTasks'

let host: OpenHost
beforeAll(async () => {
  host = await openHost()
})
afterEach(() => expect(host.errors).toEqual([]))
afterAll(() => host.close())

const DAY = 86_400_000
const TASK = 'org.korva.ui.task'
/**
 * Local midnight, with months counted from zero. Days past the 31st run on, so `march(59)` is 28
 * April. `Date` also allows for a change of clocks on the way, which adding multiples of `DAY`
 * would not.
 */
const march = (day: number) => new Date(2027, 2, day).getTime()

/**
 * The ids of the sample plan are shorter here than in messages: `lease` is the topic `plan-lease`.
 */
const storedStarts = async () =>
  Object.fromEntries(Object.entries(await storedTasks(host)).map(([id, task]) => [id, task?.start]))

/** In one turn of the page, so that no timer runs between them. */
const sendAtOnce = (...commands: readonly (readonly [string, object])[]) =>
  host.editor().evaluate(all => {
    for (const [name, payload] of all) window.toReedchime(name, payload)
  }, commands)

/**
 * Taken as one text, which is enough to tell whether the drawing has changed.
 */
const cards = () => host.editor().evaluate(() => document.querySelector('.active svg')?.textContent)
const taskInfo = () => host.event('UpdateTaskInfo')

test('the first task moves by a week and all follow; one undo takes it back, and saving keeps it', async () => {
  await host.open('samples/plan')
  const before = await storedStarts()
  await host.send('ToggleTaskInfo', { isShowing: true })
  await host.send('SelectTopic', { id: 'plan-lease' })
  // Progress comes in two scales: 1 is a finished task in its own record, while a dependency gives
  // 100.
  expect(await taskInfo()).toMatchObject({
    id: 'plan-lease',
    durationDays: 2,
    progress: 1,
    rollup: false,
    assignees: [{ displayName: 'Ada Lindqvist' }],
    successorDependencies: [{ type: 'FS', fromTask: { progress: 100 }, toTask: { id: 'plan-survey', childIds: [] } }],
  })
  const cardsBefore = await cards()

  await host.send('UpdateTaskStart', { start: march(8) })
  // `lease` lasts two days, so with a start on the 8th the task that waits for it begins on the
  // 10th.
  await expect.poll(storedStarts).toMatchObject({ lease: march(8), survey: march(10), opening: march(59) })
  const after = await storedStarts()
  await expect.poll(cards).not.toBe(cardsBefore)
  await host.send('SelectTopic', { id: 'plan-build' })
  await expect.poll(taskInfo).toMatchObject({ id: 'plan-build', rollup: true, start: march(25) })

  await host.send('Undo')
  await expect.poll(storedStarts).toEqual(before)
  await host.send('Redo')
  await expect.poll(storedStarts).toEqual(after)
  // The accent takes a name beyond ASCII through saving and opening too.
  await host.save('Café')
  await host.open('maps/Café')
  expect(await storedStarts()).toEqual(after)
})

test('a tap on a card opens the panel, whose fields change the task', async () => {
  const { page } = host
  await page.setViewportSize({ width: 1400, height: 1000 })
  await host.open('samples/plan')
  // Texts take no pointer events: the page finds what lies at the place by itself.
  await host.editor().getByText('March 1, 2027 - March 2, 2027').click({ force: true })
  await page.getByLabel('Progress (%)').fill('35')
  await page.keyboard.press('Enter')
  // The panel counts progress in percent, the stored task from 0 to 1.
  await expect.poll(() => storedTasks(host)).toMatchObject({ lease: { progress: 0.35 } })
  const offered = await page.getByLabel('Waits for').locator('option').allTextContents()
  expect(offered).toEqual(expect.arrayContaining(['Measure the rooms', 'Opening day']))
  expect(offered, 'nothing can wait for a group').not.toContain('Build')
  await page.getByLabel('Start', { exact: true }).fill('2027-03-08')
  await expect.poll(storedStarts).toMatchObject({ lease: march(8), survey: march(10) })

  const start = page.getByLabel('Start', { exact: true })
  await start.focus()
  // The digits are month, day and year: 5 December 2027. The field passes through other valid
  // dates meanwhile, such as 2027-12-08 after the first two digits, and none of them may become a
  // step to undo.
  await page.keyboard.type('12052027', { delay: 60 })
  await page.keyboard.press('Tab')
  // Another task is chosen right after typing, yet the date has to reach the one it was typed for.
  await host.editor().getByText('Strip the old fittings').click({ force: true })
  await expect.poll(storedStarts).toMatchObject({ lease: new Date(2027, 11, 5).getTime() })
  await page.getByRole('heading', { name: 'Strip the old fittings' }).waitFor()
  await host.send('Undo')
  await expect.poll(storedStarts, { message: 'a typed date is one step' }).toMatchObject({ lease: march(8) })
})

test('what is being typed in the panel is saved by the key that saves, and taken back by the one for the last step', async () => {
  const { page } = host
  await host.open('samples/plan')
  await host.save('Plan')
  await host.editor().getByText('March 1, 2027 - March 2, 2027').click({ force: true })
  const progress = page.getByLabel('Progress (%)')
  await progress.selectText()
  await page.keyboard.type('35')
  // The field still has the focus, so the saved content can hold 0.35 only if the key takes the
  // typed text over first.
  const [request] = await Promise.all([page.waitForRequest('**/save'), page.keyboard.press('Control+s')])
  expect(JSON.parse(request.postData() ?? '').content).toContain('"progress":0.35')

  const start = page.getByLabel('Start', { exact: true })
  await start.focus()
  // Only month and day are typed, and the year stays as it was.
  await page.keyboard.type('0403')
  expect(await start.inputValue()).toBe('2027-04-03')
  // Takes back the date alone: the progress typed before it was an earlier step and remains.
  await page.keyboard.press('Control+z')
  await expect.poll(() => start.inputValue()).toBe('2027-03-01')
  expect(await progress.inputValue()).toBe('35')
})

test('what is being typed in the panel outlasts changes by others, which show once it is given up', async () => {
  const { page } = host
  await host.open('samples/plan')
  await host.send('SelectTopic', { id: 'plan-lease' })
  await host.menu('Map', 'Task')
  const days = page.getByRole('spinbutton', { name: 'Days' })
  // Changes the selected task past the panel, as somebody else would. Earlier events are forgotten
  // so that they can't satisfy the poll. The one number sets both values: 5 means a start on 5
  // March and a duration of five days.
  async function moveTask(day: number): Promise<void> {
    await host.forgetEvents()
    await host.send('ChangeTopicsTaskInfo', { start: march(day), duration: day * DAY })
    await expect.poll(taskInfo).toMatchObject({ start: march(day), durationDays: day })
  }
  // One digit is typed after each outside change. The field reads 12 only if neither change
  // overwrote it or selected its text anew, which would leave just the 2.
  for (const field of [days, page.getByLabel('Progress (%)')]) {
    await field.selectText()
    await moveTask(5)
    await page.keyboard.type('1')
    await moveTask(7)
    await page.keyboard.type('2')
    await page.keyboard.press('Tab')
    await expect.poll(() => field.inputValue()).toBe('12')
  }
  // The 12 days typed in the first round were replaced by `moveTask` in the second, so 7 days
  // remain, while 12 percent is stored as 0.12.
  await expect.poll(() => storedTasks(host)).toMatchObject({ lease: { duration: 7 * DAY, progress: 0.12 } })

  const start = page.getByLabel('Start', { exact: true })
  await start.focus()
  // This date, 1 January 1950, doesn't stay: once the focus moves on, the field shows the start
  // from the last outside change.
  await page.keyboard.type('01011950')
  await moveTask(9)
  await days.focus()
  await expect.poll(() => start.inputValue()).toBe('2027-03-09')
})

test('in a tangled plan an edit is stored at once and in its own sheet, whose settings alone are told', async () => {
  const planned = (id: string, ...awaited: readonly string[]) => {
    const content = { progress: 0, start: march(1), duration: DAY, dependencies: awaited.map(other => ({ id: other })) }
    return { id, title: id, extensions: [{ provider: TASK, content }] }
  }
  // Each of the twelve waits for all twelve, itself included. From one of them there are 11!,
  // almost 40 million, orders in which to pass through the rest, so following each path by itself
  // would take far too long.
  const knot = Array.from({ length: 12 }, (_, index) => `knot-${index}`)
  const attached = [planned('a'), planned('b', 'a'), ...knot.map(id => planned(id, ...knot))]
  const sheets = [
    { id: 'plan', topicTasksDisplay: 'block', rootTopic: { id: 'root', title: 'Plan', children: { attached } } },
    { id: 'other', topicTasksDisplay: 'none', rootTopic: { id: 'other-root', title: 'Other' } },
  ]
  await host.open('samples/plain')
  await host.send('ToggleTaskInfo', { isShowing: true })
  await host.forgetEvents()
  await host.send('Init', { sheets, metadata: { dataStructureVersion: '3', layoutEngineVersion: '5' } })
  await host.shown()
  await host.send('SelectTopic', { id: 'knot-3' })
  await expect.poll(taskInfo).toMatchObject({ id: 'knot-3', hasConflict: true })

  // The graph has had it on the second day all along.
  await host.send('SelectTopic', { id: 'b' })
  // `a` fills the 1st, so the earliest start for `b` is the 2nd, though its stored start is still
  // the 1st.
  await expect.poll(taskInfo).toMatchObject({ id: 'b', start: march(1), minStartTime: march(2), hasConflict: false })
  // The edit names the day that the graph reckons with already, and must reach the stored task all
  // the same.
  await host.send('UpdateTaskStart', { start: march(2) })
  await expect.poll(storedStarts).toMatchObject({ a: march(1), b: march(2) })

  // The sheet changes in the same turn as the edit, so storing it any later would meet the wrong
  // sheet. The start of `b`, which moves along to the 11th, belongs to `plan` as well.
  await sendAtOnce(
    ['SelectTopic', { id: 'a' }],
    ['UpdateTaskStart', { start: march(10) }],
    ['SwitchSheet', { id: 'other' }],
  )
  await expect.poll(storedStarts).toMatchObject({ a: march(10), b: march(11) })

  const settings = () => host.event('UpdateTaskGlobalSettings')
  await expect.poll(settings).toMatchObject({ topicTasksDisplay: 'none' })
  await host.send('SwitchSheet', { id: 'plan' })
  await expect.poll(settings).toMatchObject({ topicTasksDisplay: 'block' })
  await host.send('RenameSheet', { id: 'plan', title: 'Renamed' })
  expect(await settings()).toMatchObject({ topicTasksDisplay: 'block' })
})

test('what waits for a task follows it, also over days off, and each change is one step', async () => {
  const { page } = host
  // All three tasks begin on Friday the 5th and last a day, and at first only `hang` waits for
  // another.
  const planned = (id: string, ...awaited: readonly string[]) => {
    const content = { progress: 0, start: march(5), duration: DAY, dependencies: awaited.map(other => ({ id: other })) }
    return { id, title: id, extensions: [{ provider: TASK, content }] }
  }
  const attached = [planned('paint'), planned('dry'), planned('hang', 'dry')]
  const sheets = [{ id: 'plan', rootTopic: { id: 'root', title: 'Plan', children: { attached } } }]
  await host.open('samples/plain')
  await host.forgetEvents()
  await host.send('Init', { sheets, metadata: { dataStructureVersion: '3', layoutEngineVersion: '5' } })
  await host.shown()
  await host.send('SelectTopic', { id: 'dry' })
  await host.menu('Map', 'Task')

  await page.getByLabel('Waits for').selectOption('paint')
  // `paint` takes the 5th, which moves `dry` to the 6th, and that in turn pushes `hang` to the
  // 7th.
  const follows = { paint: march(5), dry: march(6), hang: march(7) }
  await expect.poll(storedStarts).toMatchObject(follows)
  // The 6th is a Saturday: what begins then ends on Monday.
  await page.getByLabel('Skip days off').check()
  // `dry` keeps its start and is done on Monday the 8th, so `hang` can begin on Tuesday the 9th.
  await expect.poll(storedStarts).toMatchObject({ paint: march(5), dry: march(6), hang: march(9) })
  await host.send('Undo')
  await expect.poll(storedStarts).toMatchObject(follows)
  // The first undo took back the days off with all that they had moved. This one takes back the
  // dependency, and `dry` returns to the 5th.
  await host.send('Undo')
  await expect.poll(storedStarts).toMatchObject({ paint: march(5), dry: march(5) })
})

test('who changes a task by keys alone always has them in the panel', async () => {
  const { page } = host
  const press = async (...keys: readonly string[]) => {
    for (const key of keys) await page.keyboard.press(key)
  }
  await host.open('samples/plan')
  await host.send('SelectTopic', { id: 'plan-lease' })
  await host.menu('Map', 'Task')
  const drop = page.getByRole('button', { name: 'Stop waiting' })
  await page.getByLabel('Waits for').focus()
  await press('ArrowDown')
  await drop.waitFor()
  await press('Tab', 'Tab', 'Enter')
  // The button that had the focus is gone now. The next keys work only if the focus has stayed in
  // the panel instead of falling back to the document.
  await drop.waitFor({ state: 'detached' })
  await press('Tab', 'Enter')
  await page.getByRole('button', { name: 'Plan', exact: true }).waitFor()
  // Nothing is focused by the test here: `Space` counts on the panel having moved the focus itself
  // when its contents changed.
  await press('Space')
  await page.locator('[type=date]:focus').first().waitFor()
})
