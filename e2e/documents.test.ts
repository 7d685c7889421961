/*
 * Opens archives built in memory as a person would open files, and judges the result by the order
 * of the events sent, by what is drawn and by what a saved copy holds. Small maps are made of
 * topic objects, packed with chosen metadata and handed to the host's page, in some tests after
 * bytes were spoilt. All tests share that page, so most begin by opening a sample to leave the map
 * of the test before, and forget old events where new ones are awaited.
 */
import { readFile } from 'node:fs/promises'
import { strToU8, zipSync } from 'fflate'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { generateContent } from '../samples/generated'
import { type OpenHost, openHost } from './openHost'

let host: OpenHost
beforeAll(async () => {
  host = await openHost()
})
afterAll(() => host.close())

/**
 * The versions that open without a question. The table below departs from them: no versions count
 * as older, a structure of '4' as newer.
 */
const current = { dataStructureVersion: '3', layoutEngineVersion: '5' }

/** The id of the sheet is that of an element of the page. */
const contentOf = (...topics: readonly object[]) =>
  JSON.stringify([
    {
      id: 'container',
      class: 'sheet',
      title: 'Sheet',
      rootTopic: { id: 'root', class: 'topic', title: 'Opened map', children: { attached: topics } },
    },
  ])

/** An archive whose texts are not compressed. */
function packed(
  content: string,
  metadata: object,
  files: Readonly<Record<string, string | Uint8Array>> = {},
): Uint8Array {
  // Given files come last, so one with the path of a standard entry would replace it. An attached
  // map is passed as bytes and stays an archive within the archive.
  const entries = {
    'content.json': content,
    'metadata.json': JSON.stringify(metadata),
    'manifest.json': '{"file-entries":{"content.json":{},"metadata.json":{}}}',
    ...files,
  }
  const bytesOf = (file: string | Uint8Array) => (typeof file === 'string' ? strToU8(file) : file)
  return zipSync(Object.fromEntries(Object.entries(entries).map(([path, file]) => [path, bytesOf(file)])), { level: 0 })
}

/** Opens a file as a person does. */
const openFile = (content: string, metadata: object) => host.openFile('Opened.korva', packed(content, metadata))

const good = contentOf({ id: 'a', title: 'one' }, { id: 'b', title: 'two' })
/**
 * Two topics with one id make the content damaged, though it is valid JSON.
 */
const withDuplicate = contentOf({ id: 'same', title: 'one' }, { id: 'same', title: 'two' })
/**
 * The order counts, since the events are compared as a list.
 */
const shownAndPushed = ['UpdateContentJson', 'InitSheets', 'UpdateMetadataJson']

test.each<[name: string, content: string, metadata: object, answer: 'yes' | 'no' | null, events: readonly string[]]>([
  ['an older one with consent', good, {}, 'yes', ['OnArchivingIncompatibility', ...shownAndPushed]],
  ['an older one without consent', good, {}, 'no', ['OnArchivingIncompatibility']],
  ['one of a newer editor', good, { dataStructureVersion: '4' }, null, ['OnUnsupportedDataStructure']],
  [
    'one that other layout rules were made for',
    good,
    { ...current, layoutEngineVersion: '4' },
    null,
    ['OnLayoutEngineIncompatibility', ...shownAndPushed],
  ],
  [
    'a damaged one that is repaired',
    withDuplicate,
    current,
    'yes',
    ['OnUnarchiveKorvaDocumentFailed', 'OnContentRepaired', 'InitSheets'],
  ],
  ['a damaged one that stays so', withDuplicate, current, 'no', ['OnUnarchiveKorvaDocumentFailed']],
  ['one beyond repair', '[{', current, 'yes', ['OnUnarchiveKorvaDocumentFailed', 'OnContentRepairedFailed']],
])('a map is opened, or the one before stays whole: %s', async (name, content, metadata, answer, events) => {
  await host.open('samples/elements')
  await host.forgetEvents()
  await openFile(content, metadata)
  // Null stands for a case in which no dialog waits for an answer.
  if (answer) await host.page.click(answer === 'yes' ? 'dialog .primary' : 'dialog >> text=Cancel')
  const isOpened = events.includes('InitSheets')
  // Waiting for the last expected event ensures that the list read next is long enough.
  await host.event(events.at(-1) ?? '')
  const ofInterest = (await host.eventNames()).filter(each => /^(On|Init|UpdateContent|UpdateMeta)/.test(each))
  // Events after the expected ones are let pass, but one that slips in between them fails the
  // comparison.
  expect(ofInterest.slice(0, events.length)).toEqual(events)

  if (isOpened) {
    for (const text of ['Opened map', 'one', 'two']) await expect.poll(() => host.placeOf(text)).not.toBeNull()
    // The repaired map does not list this event, so it is awaited here for all, before the map is
    // saved.
    await host.event('UpdateMetadataJson')
  }
  // Saving shows which map the host really holds: the opened one, or the sample if opening was
  // refused. Reopened, it must no longer count as older.
  await host.save(name)
  await host.open(`maps/${name}`)
  expect(await host.eventNames()).not.toContain('OnArchivingIncompatibility')
  await expect.poll(() => host.placeOf(isOpened ? 'Opened map' : 'Everything in one map')).not.toBeNull()
  // The picture belongs to the sample. It has to be gone once another map has taken its place, and
  // still be served if none has.
  const picture = await host.page.evaluate(async () => (await fetch('/zuq/resources/landscape.svg')).status)
  expect(picture).toBe(isOpened ? 404 : 200)
  expect(host.errors).toEqual([])
})

test('a picture and an attached file are found by names that mean something else in addresses, and keep their kind', async () => {
  // Percent sign, space, question mark and hash would each change or cut an address if they were
  // not escaped.
  const href = 'zuq:resources/100% plan? #1.svg'
  const content = contentOf({ id: 'a', title: 'Shown', image: { src: href } }, { id: 'b', title: 'Attached', href })
  const svg = '<svg xmlns="http://www.w3.org/2000/svg" width="60" height="40"/>'
  await host.open('samples/plain')
  // Without its first four characters the reference is the path within the archive,
  // "resources/100% plan? #1.svg".
  await host.openFile('Named.korva', packed(content, current, { [href.slice('zuq:'.length)]: svg }))
  const picture = host.editor().locator('image[href^="zuq/"]')
  expect(await picture.evaluate(async (image: SVGImageElement) => (await fetch(image.href.baseVal)).status)).toBe(200)
  await host.send('SelectTopic', { id: 'b' })
  // The download is awaited before the command is sent, as it may begin before the command has
  // returned.
  const [download] = await Promise.all([host.page.waitForEvent('download'), host.send('PreviewAttachment')])
  // The name offered joins the title of the topic with the ending of its file: "Attached" and
  // ".svg".
  expect([download.suggestedFilename(), await readFile(await download.path(), 'utf8')]).toEqual(['Attached.svg', svg])
})

test('an attached map opens under the whole title of its topic, though that looks like the name of a text file', async () => {
  const content = contentOf({ id: 'a', title: 'Minutes 1.txt', href: 'zuq:resources/a.korva' })
  await host.open('samples/plain')
  await host.openFile('Outer.korva', packed(content, current, { 'resources/a.korva': packed(good, current) }))
  await host.editor().getByText('Minutes 1.txt').waitFor()
  await host.send('SelectTopic', { id: 'a' })
  await host.send('PreviewAttachment')
  // Only the inner map has a topic "two", so its appearance means that the attached map is shown.
  await host.editor().getByText('two', { exact: true }).waitFor()
  expect(await host.page.title()).toBe('Minutes 1.txt')
})

test('a map shows and hands out its own files while another open map has some of the same names', async () => {
  const image = { src: 'zuq:resources/a.svg' }
  // One file serves both as picture and as attachment, so both ways of reading it are checked.
  const content = contentOf({ id: 'a', title: 'Shown', image }, { id: 'b', title: 'Attached', href: image.src })
  const svg = '<svg xmlns="http://www.w3.org/2000/svg" width="60" height="40"/>'
  await host.open('samples/plain')
  await host.openFile('Own.korva', packed(content, current, { 'resources/a.svg': svg }))
  const picture = host.editor().locator('image[href^="zuq/"]')
  await picture.waitFor()
  // The second map is made at the server behind the page's back and gets other bytes under the
  // same path. The picture is then fetched anew, not taken from what is already drawn.
  await host.page.evaluate(async () => {
    const { id } = await (await fetch('/new', { method: 'POST', body: '{}' })).json()
    await fetch(`/resource?id=${id}&path=resources/a.svg`, { method: 'POST', body: "another map's" })
  })
  expect(await picture.evaluate(async ({ href }: SVGImageElement) => (await fetch(href.baseVal)).text())).toBe(svg)
  await host.send('SelectTopic', { id: 'b' })
  const [download] = await Promise.all([host.page.waitForEvent('download'), host.send('PreviewAttachment')])
  expect(await readFile(await download.path(), 'utf8')).toBe(svg)
})

test('a file with a changed byte opens after a warning', async () => {
  await host.open('samples/plain')
  const file = Buffer.from(packed(good, current))
  // Overwrites the first letter of the first title, "one" to "tne". The length stays the same and
  // the archive can still be read, but the checksum of the entry no longer fits.
  file.write('t', file.indexOf('one'))
  await host.openFile('Damaged.korva', file)
  await host.page.getByText('This file is damaged.').waitFor()
  await host.page.click('dialog .primary')
  await expect.poll(() => host.placeOf('tne')).not.toBeNull()
})

test('a map whose metadata cannot be read is repaired with its topics', async () => {
  const { page } = host
  await host.open('samples/plain')
  const file = Buffer.from(packed(good, current))
  // The metadata now begins with a closing brace and is no JSON, while the content is untouched.
  file.write('}', file.indexOf('{"dataStructureVersion"'))
  await host.openFile('Damaged.korva', file)
  // Three dialogs follow one another: the warning of damage, the offer to repair, and the result.
  for (const answer of ['Open', 'Repair', 'Open']) await page.getByRole('button', { name: answer, exact: true }).click()
  await expect.poll(() => host.placeOf('Opened map')).not.toBeNull()
})

test('a recovery copy is checked without being shown', async () => {
  await host.open('samples/plain')
  // An older and a newer structure get the same answer, and neither leads to a dialog.
  for (const [content, dataStructureVersion, result] of [
    [good, '3', 'Readable'],
    [good, '2', 'Compatibility'],
    [good, '4', 'Compatibility'],
    [withDuplicate, '3', 'Invalid'],
  ]) {
    await host.forgetEvents()
    await host.send('ValidateRecovery', { id: 'copy', content, metadata: JSON.stringify({ dataStructureVersion }) })
    expect(await host.event('OnRecoveryValidated')).toEqual({ id: 'copy', result })
    const names = await host.eventNames()
    // A single event may remain, so the copy was neither opened nor drawn in place of the shown
    // map.
    expect(names.filter(name => /^(On|Init|UpdateContentJson|SheetFigure)/.test(name))).toEqual(['OnRecoveryValidated'])
  }
})

// Topics lie at these distances from the central one at 0. With 7500 and 15000 a topic sits in the
// middle of the map; with 15000 alone the middle is empty, and the central topic has to be shown
// instead.
test.each([
  ['its middle', 'far 7500', [7500, 15_000]],
  ['its central topic if the middle is blank', 'Opened map', [15_000]],
])('a map that is too large for the window is fitted to it around %s', async (_, title, places) => {
  const { page } = host
  await host.open('samples/plain')
  await host.forgetEvents()
  // Parsing gives a new object, so the shared text stays as it is for other tests.
  const [sheet] = JSON.parse(good)
  sheet.rootTopic.children.detached = places.map(x => ({ id: `${x}`, title: `far ${x}`, position: { x, y: 0 } }))
  await openFile(JSON.stringify([sheet]), current)
  await host.shown()
  await page.getByRole('button', { name: 'Fit', exact: true }).click()
  const { width = 0 } = page.viewportSize() ?? {}
  // Half the window's width is the goal, with 100 pixels of tolerance. A topic not drawn counts as
  // lying at 0.
  await expect.poll(async () => Math.abs(((await host.placeOf(title))?.x ?? 0) - width / 2)).toBeLessThan(100)
})

test('a huge map is drawn, changed and taken back', async () => {
  await host.open('samples/plain')
  // Stays in force for the shared page in the tests that follow.
  host.page.setDefaultTimeout(60_000)
  await host.forgetEvents()
  await openFile(JSON.stringify(generateContent(5000)), current)
  expect(await host.event('UpdateContentJson')).toMatchObject({ topicCount: 5000 })
  await expect.poll(() => host.placeOf('chair'), { timeout: 60_000 }).not.toBeNull()
  for (const [command, payload, title] of [
    ['RenameSheet', { id: 'sheet-1', title: 'Renamed' }, 'Renamed'],
    ['Undo', {}, 'Generated map'],
  ] as const) {
    // Without this, the event of the step before could be taken for the answer to this command.
    await host.forgetEvents()
    await host.send(command, payload)
    expect(await host.event('UpdateContentJson')).toMatchObject({ topicCount: 5000, sheets: [{ title }] })
  }
  expect(host.errors).toEqual([])
})

test('the buttons of a dialog stay above a soft keyboard', async () => {
  const { page } = host
  // Nothing restores the size, so a test added below would start in this small window.
  await page.setViewportSize({ width: 360, height: 640 })
  await host.open('samples/plain')
  await host.menu('File', 'Save as…')
  await page.locator('dialog .primary').waitFor()
  // A desktop browser has no such keyboard: it reports what one would leave.
  const bottom = await page.evaluate(() => {
    // A property on the object itself hides the browser's own value. The position is read in the
    // same turn as the event, so the page has to move the dialog at once. Of 640 pixels, 340
    // remain.
    Object.defineProperty(visualViewport, 'height', { value: 340 })
    visualViewport?.dispatchEvent(new Event('resize'))
    return document.querySelector('dialog .primary')?.getBoundingClientRect().bottom
  })
  expect(bottom).toBeLessThan(340)
})
