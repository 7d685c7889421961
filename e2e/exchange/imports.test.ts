/*
 * Feeds Markdown and password-protected archives to an editor that runs in a browser page, and
 * checks what the map shows and what the host hears. The tests share one host; before each, the
 * plain sample is opened and the events so far are dropped, so a wait cannot be met by an earlier
 * test's event. Page errors fail the test they occur in.
 */
import { readFileSync } from 'node:fs'
import { afterAll, afterEach, beforeAll, beforeEach, expect, test } from 'vitest'
import { DefaultMetadata } from '../../src/document/content/documentTexts'
import { topic } from '../../src/io/sheets.fixture'
import { type OpenHost, openHost } from '../openHost'

let host: OpenHost
beforeAll(async () => {
  host = await openHost()
})
beforeEach(async () => {
  await host.open('samples/plain')
  await host.forgetEvents()
})
afterEach(() => expect(host.errors).toEqual([]))
afterAll(() => host.close())

const workshop = readFileSync('samples/workshop.korva')
/**
 * Carries the archive in the address itself, so that a cut one needs no file of its own.
 */
const addressOf = (bytes: Buffer) => `data:application/zip;base64,${bytes.toString('base64')}`

async function shownMarkdown(): Promise<unknown> {
  await host.send('PrepareMarkdown')
  return (await host.event('OnMarkdownPrepared')).md
}

test('a Markdown file opens as a new map, in the themes of new maps', async () => {
  await host.openFile('garden.md', readFileSync('samples/garden.md'))
  await host.editor().getByText('Radishes').waitFor()
  await expect.poll(host.content).toContain('colorThemeId')
  expect(await host.event('UpdateContentJson')).toMatchObject({ rootTitle: 'A garden for next year' })
})

test('the themes leave the emphasis of titles, and a table at the root', async () => {
  const markdown = '# *Beds*\n\n|a|b|\n|-|-|\n|c **d**|e|'
  await host.send('ImportMarkdown', { markdown, themes: { skeleton: '', color: '' } })
  await expect.poll(host.content).toMatch(/skeletonThemeId/)
  // The table hangs at the root: the first cell of its row comes back as a second-level heading,
  // and the next cell as a third-level one below it.
  expect(JSON.parse(await host.content())[0].rootTopic.structureClass).toBe('org.korva.ui.spreadsheet')
  expect(await shownMarkdown()).toBe('# *Beds*\n\n## c **d**\n\n### e\n\n')
})

test('of Markdown that cannot be read the host hears, and the open map stays', async () => {
  const before = await shownMarkdown()
  // One request is aborted and the route is then used up, so later tests can load the importer
  // again.
  await host.page.route(/importMarkdown/, route => route.abort(), { times: 1 })
  await host.openFile('garden.md', readFileSync('samples/garden.md'))
  await host.event('OnUnarchiveKorvaDocumentFailed')
  await host.page.click('dialog >> text=Cancel')
  expect(await shownMarkdown()).toBe(before)
})

test('a legacy archive opens with its password, and its pictures show', async () => {
  await host.openFile('workshop.korva', workshop)
  await host.page.getByLabel("it is 'workshop'").fill('workshop')
  // The wait begins before the click that starts the import, or a quick response could be missed.
  const picture = host.page.waitForResponse(/zuq\/resources\/\w{64}\.svg/)
  await host.page.click('dialog .primary')
  await host.editor().getByText('Centre the clay').waitFor()
  expect((await picture).status()).toBe(200)
  // The order matters too: all three pictures must be with the host before it hears of the sheets.
  const names = (await host.eventNames()).filter(name => name === 'WriteKorva8Resource' || name === 'InitSheets')
  expect(names).toEqual(['WriteKorva8Resource', 'WriteKorva8Resource', 'WriteKorva8Resource', 'InitSheets'])
})

test('a wrong password, a cut file and a missing one fail, and the open map stays', async () => {
  const before = await shownMarkdown()
  const failing = [
    { url: addressOf(workshop), password: 'wrong' },
    { url: addressOf(workshop.subarray(0, 3000)), password: 'workshop' },
    { url: '/zuq/resources/missing.korva', password: null },
  ]
  for (const request of failing) {
    // Without this, the failure event of the previous round would satisfy the wait of this one.
    await host.forgetEvents()
    await host.send('ImportKorva8', request)
    await host.event('OnImportKorva8Failed')
    expect(await shownMarkdown()).toBe(before)
  }
  await host.page.getByText('This file cannot be imported').waitFor()
})

test('nothing is heard of imports that a newer load has overtaken', async () => {
  const newer = { sheets: [{ id: 'sheet', rootTopic: topic('Newer') }], metadata: DefaultMetadata }
  const good = { url: addressOf(workshop), password: 'workshop' }
  const failed = host.page.waitForEvent('console', message => message.text().startsWith('failed import'))
  // All four messages go out in one synchronous loop, so no import can finish before Init arrives.
  // Sent one by one, the first could be done by then, and its events would be rightful.
  await host.editor().evaluate(
    commands => {
      for (const [name, payload] of commands) window.toReedchime?.(name, payload)
    },
    [
      ['ImportMarkdown', { markdown: '# Older' }],
      ['ImportKorva8', good],
      ['ImportKorva8', { ...good, password: 'wrong' }],
      ['Init', newer],
    ] as const,
  )
  await failed
  // These two begin later and do the same work, so the first ones are over when these are.
  await host.send('ImportMarkdown', { markdown: '# Last but one' })
  await host.editor().getByText('Last but one').waitFor()
  await host.send('ImportKorva8', good)
  await host.editor().getByText('Centre the clay').waitFor()
  // The three InitSheets belong to Init and the last two imports, the three pictures to the last
  // archive. An overtaken import that still spoke would raise a count.
  const counts = ['InitSheets', 'WriteKorva8Resource', 'OnImportKorva8Failed']
  const names = await host.eventNames()
  expect(counts.map(wanted => names.filter(name => name === wanted).length)).toEqual([3, 3, 0])
})
