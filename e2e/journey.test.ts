/*
 * Follows one map through its whole life as a user would: made from a template, titled,
 * rearranged, styled, annotated, planned, edited together, exported, presented, saved with a
 * password and opened again. The steps share one host and build on each other, so their order is
 * fixed: each expects the map just as the step before has left it. The last step compares the
 * opened map with the saved one and repeats checks from earlier steps.
 */
import { readFileSync } from 'node:fs'
import { strFromU8 } from 'fflate'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { translate } from '../src/basics/geometry/point'
import { rightMiddleOf } from '../src/basics/geometry/rect'
import { openZip } from '../src/io/archive/zip'
import { type Tab, tabOf, untilJoined } from './coEditing/tabs'
import { chartIn, setToday } from './gantt/chartPage'
import { boundsOfView, collectErrors, mouseOf } from './gestures/hands'
import { type OpenHost, openHost } from './openHost'
import { seen } from './talk/openTalk'
import { storedTasks } from './tasks/storedTasks'
import { expectMap, middleOf } from './typing/typingHost'

let host: OpenHost
beforeAll(async () => {
  host = await openHost()
})
afterAll(() => host.close())

// Only keys and the mouse change anything here: the test sends no command.
test('a map goes from a template to a locked file, and nothing is lost', async () => {
  // The list goes on filling during the test. It has to be empty up to the save, and to hold just
  // one entry after the file was opened.
  const errors = collectErrors(host)
  await startFromTemplate()
  await typeTopics()
  await dragTopic()
  await styleTopic()
  await writeNote()
  await writeEquation()
  await planTasks()
  await moveTaskInChart()
  await coEdit()
  await exportAll()
  await playTalk()
  await host.save('Garden', password)
  expect(errors).toEqual([])
  await openAgain()
  // The browser's own line about the server's refusal to open the file without its password.
  expect(errors).toEqual([expect.stringContaining('status of 400')])
})

// The template's topics, by the titles that they get.
const garden = 'logic_chart-1'
/**
 * Ids stay while titles change, so views and tasks are looked up by them throughout.
 */
const dig = 'logic_chart-2'
const spade = 'logic_chart-3'
const sow = 'logic_chart-5'
const beans = 'logic_chart-6'
const peas = 'logic_chart-7'
const reap = 'logic_chart-8'

const [note, tex, password] = ['Borrow it from Ada', 'A=\\pi r^2', 'open sesame']
const finishedMap = 'Garden(Dig(Spade Fork) Sow(Beans Peas) Reap(Basket Jam))'
/**
 * Months count from zero, so 2 is March. The result is midnight in local time.
 */
const march = (day: number) => new Date(2027, 2, day).getTime()

/**
 * Without exact, a name would also match buttons that merely contain it.
 */
const press = (name: string) => host.page.getByRole('button', { name, exact: true }).click()

/** Styles and revisions get new ids whenever a map is written. */
const withoutPassingIds = (text: string) =>
  JSON.parse(text, (key, value) => (key === 'revisionId' ? null : value?.properties ? { ...value, id: null } : value))

/** Until the picture of the equation has taken the place of the sign that it is loading. */
async function expectEquation({ view }: Tab): Promise<void> {
  // The picture's address is a data URL, and what follows its comma is base64. While there is no
  // picture yet, the markup is empty and the poll goes on.
  const pictures = () => view(`topic-image:${beans}`).evaluateAll(all => all.map(each => each.getAttribute('href')))
  const markup = async () => Buffer.from((await pictures())[0]?.split(',')[1] ?? '', 'base64').toString()
  await expect.poll(markup).toContain('data-mml-node="msup"')
}

/**
 * Clicks 8 pixels inside the left edge at half height, then waits until this topic is the only one
 * selected. Keys pressed before that could go to another topic.
 */
async function select(id: string): Promise<void> {
  const { x, y, height } = await boundsOfView(host, `topic-node:${id}`)
  await host.page.mouse.click(x + 8, y + height / 2)
  await expect.poll(() => host.event('UpdateSelectedTopics')).toMatchObject({ ids: [id] })
}

async function startFromTemplate(): Promise<void> {
  await host.page.setViewportSize({ width: 1500, height: 900 })
  // The first planned task starts today, so a fixed day makes the dates expected further down hold
  // whenever the test runs.
  await setToday(host.page, march(1))
  await host.open('samples/plain')
  await host.menu('File', 'From a template…')
  await host.forgetEvents()
  await press('Logic Chart')
  await host.shown()
}

async function typeTopics(): Promise<void> {
  const { keyboard } = host.page
  await select(garden)
  // Typing on a selected topic replaces its title, and the line break ends the editing. The topic
  // stays selected, so the arrows below walk on from it.
  await keyboard.type('Garden\n')
  // The arrows go from the topic titled last. From Basket, Left leads to its parent Dig and Down
  // to the next branch, which becomes Sow.
  for (const [arrows, title] of [
    ['Right', 'Dig'],
    ['Right', 'Spade'],
    ['Down', 'Basket'],
    ['Left Down', 'Sow'],
    ['Right', 'Beans'],
    ['Down', 'Peas'],
    ['Left Down', 'Reap'],
  ] as const) {
    for (const arrow of arrows.split(' ')) await keyboard.press(`Arrow${arrow}`)
    await keyboard.type(`${title}\n`)
  }
  await select(spade)
  // Enter adds a topic right after Spade, so Fork comes before Basket in the expected map.
  await keyboard.press('Enter')
  await keyboard.type('Fork\n')
  await expectMap(host, 'Garden(Dig(Spade Fork Basket) Sow(Beans Peas) Reap)')
}

async function dragTopic(): Promise<void> {
  const mouse = mouseOf(host)
  // Aims 20 pixels to the right of Reap, where a child of it would hang.
  const to = translate(rightMiddleOf(await boundsOfView(host, `topic-node:${reap}`)), 20, 0)
  const from = await middleOf(host, 'Basket')
  await mouse.press(from)
  // A short move comes first, so that the drag is under way before the long one to its target.
  await mouse.move(translate(from, 12, 12))
  await mouse.move(to)
  await mouse.release()
  await expectMap(host, 'Garden(Dig(Spade Fork) Sow(Beans Peas) Reap(Basket))')
}

async function styleTopic(): Promise<void> {
  await select(peas)
  await host.menu('View', 'Format')
  await host.page.getByLabel('Topic font italic').click()
  await host.page.getByLabel('Topic font size').fill('24')
  await host.page.keyboard.press('Enter')
  await expectStyledTopic()
}

async function expectStyledTopic(): Promise<void> {
  const title = tabOf(host.page).text('Peas')
  // The computed font begins with the style and has the size before the slash. It is polled
  // because this also runs right after the map was opened again.
  await expect.poll(() => title.evaluate(each => getComputedStyle(each).font)).toMatch(/^italic .*24px/)
}

async function writeNote(): Promise<void> {
  await select(spade)
  await host.menu('Insert', 'Note')
  await host.event('UpdateNotes')
  await host.page.frameLocator('iframe[title=Note]').getByRole('textbox').click()
  await host.page.keyboard.type(note)
  // What is written in the panel's frame reaches the map's content a little later.
  await expect.poll(host.content).toContain(note)
}

async function writeEquation(): Promise<void> {
  await select(beans)
  await host.menu('Insert', 'Equation')
  await host.event('UpdateEquation')
  const panel = host.page.frameLocator('iframe[title=Equation]')
  await panel.locator('#input').click()
  await host.page.keyboard.type(tex)
  // The formula is typed letter by letter. Its raised 2 comes last, so once the preview has a
  // superscript, Apply gets the whole formula.
  await panel.locator('#previewer [data-mml-node=msup]').waitFor()
  await press('Apply')
  await expectEquation(tabOf(host.page))
}

async function planTasks(): Promise<void> {
  await host.menu('Map', 'Task')
  for (const id of [dig, sow]) {
    await select(id)
    await press('Plan')
    // Both tasks start on March 1 at first, as nothing links them yet.
    await expect.poll(() => storedTasks(host)).toMatchObject({ [id]: { start: march(1) } })
  }
  // Dig fills March 1, so a task that waits for it moves to March 2. The state before the link is
  // kept, because one Undo has to bring back the start and the missing link together.
  const [apart, follower] = [await storedTasks(host), { start: march(2), dependencies: [{ id: dig }] }]
  await host.page.getByLabel('Waits for').selectOption('Dig')
  await expect.poll(() => storedTasks(host)).toMatchObject({ [sow]: follower })
  await press('Undo')
  await expect.poll(() => storedTasks(host)).toEqual(apart)
  await press('Redo')
  await expect.poll(() => storedTasks(host)).toMatchObject({ [sow]: follower })
  await press('Close')
}

async function moveTaskInChart(): Promise<void> {
  const { bar, boxOf, cell, drag } = chartIn(host.page)
  await press('Gantt')
  // Dig lasts one day, so the width of its bar is the width of a day. Two widths move it from
  // March 1 to March 3, and Sow, which waits for it, follows to March 4.
  const oneDay = (await boxOf(bar(dig))).width
  await drag(bar(dig), 0.5, 2 * oneDay)
  await expect.poll(() => storedTasks(host)).toMatchObject({ [dig]: { start: march(3) }, [sow]: { start: march(4) } })
  await expect.poll(() => cell(sow, 'start').textContent()).toBe('Mar 4, 2027')
  await press('Gantt')
}

async function coEdit(): Promise<void> {
  await host.menu('File', 'Co-edit…')
  await press('Start')
  // The wait for the new tab begins before the press, or the tab could open unnoticed.
  const [page] = await Promise.all([host.page.waitForEvent('popup'), press('Open in a new tab')])
  const errors = collectErrors({ page })
  const colleague = tabOf(page)
  await untilJoined(colleague)
  // The picture of the equation has to reach the second tab as well, not just the text of the map.
  await expectEquation(colleague)
  await colleague.text('Reap').click({ force: true })
  // The first tab marks the topic that the colleague has selected. Seeing the mark shows that the
  // two tabs are in touch before anything is typed.
  await host.editor().locator('[data-view-id^="topic-collaborative-decorator:"]').waitFor()
  // Tab adds a child to the selected Reap, after Basket. The first tab has to show it too.
  await page.keyboard.press('Tab')
  await page.keyboard.type('Jam\n')
  await expectMap(host, finishedMap)
  await page.close()
  await host.menu('File', 'Stop co-editing')
  await host.page.getByText('Co-editing has ended.').waitFor()
  expect(errors).toEqual([])
}

async function exportAll(): Promise<void> {
  // Latin-1 turns each byte into one character, so a pattern can look at the bytes of a binary
  // file.
  const asText = (file: Buffer) => file.toString('latin1')
  // Word and Excel files are zip archives, so the titles are searched in the joined text of all
  // their entries.
  const unpacked = (file: Buffer) => [...openZip(file)].map(([, bytes]) => strFromU8(bytes)).join()
  // The titles have to come in the order of the map. The s flag lets the dots run across line
  // breaks.
  const allTitles = /Garden.*Dig.*Spade.*Fork.*Sow.*Beans.*Peas.*Reap.*Basket.*Jam/s
  // For pictures and PDF the pattern asks for the format's opening bytes and at least 9999 more,
  // which an empty or broken off file would not have.
  for (const [format, read, expected] of [
    ['PNG', asText, /^.PNG.{9999}/s],
    ['JPEG', asText, /^.{6}JFIF.{9999}/s],
    ['PDF', asText, /^%PDF.{9999}/s],
    ['Markdown', asText, allTitles],
    ['OPML', asText, allTitles],
    ['Word', unpacked, allTitles],
    ['Excel', unpacked, allTitles],
  ] as const) {
    const [download] = await Promise.all([host.page.waitForEvent('download'), host.menu('Export', format)])
    expect(read(readFileSync(await download.path())), format).toMatch(expected)
  }
}

async function playTalk(): Promise<void> {
  const { page } = host
  await select(garden)
  await press('Present')
  await page.frameLocator('iframe[title=Slides]').getByText('Garden').first().waitFor()
  await page.getByLabel('Animation').uncheck()
  // A frame object is needed here, since a frame locator cannot tell whether its frame is gone.
  const slides = page.frames().find(frame => frame.url().includes('/presentation.html'))!
  const shown = new Set<string>()
  // The talk's end closes the frame, whatever is being asked of it.
  async function unlessEnded() {
    // An error is forgiven only if the frame really goes away; otherwise this poll fails and the
    // test with it. The empty list then gives the loop nothing to add.
    await expect.poll(() => slides.isDetached()).toBe(true)
    return []
  }
  // ArrowRight leads through the slides and at last out of the talk, which removes the frame and
  // so ends the loop.
  while (!slides.isDetached()) {
    // A slide is read only once the slideshow has finished with the last key, or its titles could
    // be missed.
    await slides.waitForFunction('!slideshow.isHandlingRequest').catch(unlessEnded)
    for (const { what } of await slides.evaluate(seen).catch(unlessEnded)) shown.add(what)
    await page.keyboard.press('ArrowRight')
  }
  // The words of the finished map are its ten titles. Each has to have been seen on some slide,
  // and other texts may have been seen as well.
  expect([...shown]).toEqual(expect.arrayContaining(finishedMap.match(/\w+/g)!))
}

async function openAgain(): Promise<void> {
  const saved = await host.content()
  // Another map is opened in between, so that what is compared below can only come from the file.
  await host.open('samples/plain')
  await host.menu('File', 'Open…')
  // The first try goes without a password and is refused with 400, upon which the host asks for
  // one.
  const [refusal] = await Promise.all([host.page.waitForResponse('**/open'), press('Garden')])
  expect(refusal.status()).toBe(400)
  await host.forgetEvents()
  await host.page.locator('dialog input[type=password]').fill(password)
  await host.page.keyboard.press('Enter')
  await host.shown()

  // Both texts lose their revision ids and the ids of objects with properties first, since these
  // differ each time. All else has to be equal.
  expect(withoutPassingIds(await host.content())).toEqual(withoutPassingIds(saved))
  await expectMap(host, finishedMap)
  await expectStyledTopic()
  await expectEquation(tabOf(host.page))
  expect(saved).toContain(note)
  expect(await storedTasks(host)).toMatchObject({ [sow]: { start: march(4), dependencies: [{ id: dig }] } })
  // Takes the first address of this kind from the saved text: from "zuq:resources/a.png" it keeps
  // resources/a.png, which the server then has to deliver under /zuq/.
  const [, fallbackPicture] = /"zuq:(resources\/\w+\.png)"/.exec(saved) ?? []
  expect(await host.page.evaluate(async path => (await fetch(`/zuq/${path}`)).status, fallbackPicture)).toBe(200)
}
