import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest'
import { type OpenHost, openHost } from './openHost'

let host: OpenHost
beforeAll(async () => {
  host = await openHost()
})
afterAll(() => host.close())
beforeEach(() => host.open('samples/travel'))

/** Where the text stands in the editor's window, or null while it is not drawn. */
const placeOf = (text: string) =>
  host.editor().evaluate(wanted => {
    const texts = [...document.querySelectorAll('svg foreignObject')]
    const place = texts.find(element => element.textContent?.includes(wanted))?.getBoundingClientRect()
    return place ? { x: Math.round(place.x), y: Math.round(place.y), width: Math.round(place.width) } : null
  }, text)

const titles = async () => JSON.parse(String((await host.event('UpdateContentJson')).content))

test('a map opens, and what is changed by command can be undone, redone, saved and reopened', async () => {
  const place = await placeOf('Two weeks in Portugal')
  expect(place).not.toBeNull()

  await host.forgetEvents()
  await host.send('RenameSheet', { id: 'trip-sheet', title: 'Next summer' })
  expect((await titles())[0].title).toBe('Next summer')
  await host.forgetEvents()
  await host.send('Undo')
  expect((await titles())[0].title).toBe('Portugal')
  await host.forgetEvents()
  await host.send('Redo')
  const saved = await titles()
  expect(saved[0].title).toBe('Next summer')

  host.page.once('dialog', dialog => dialog.accept('Our trip'))
  await host.page.click('#save')
  await host.page.waitForFunction(() => document.getElementById('status')?.textContent === 'Saved as Our trip')
  await host.open('maps/Our trip')
  const reopened = await titles()
  const withoutRevisions = (content: unknown) =>
    JSON.parse(JSON.stringify(content, (key, value) => (key === 'revisionId' ? undefined : value)))
  expect(withoutRevisions(reopened)).toEqual(withoutRevisions(saved))
  expect(await placeOf('Two weeks in Portugal')).toEqual(place)
  expect(host.errors).toEqual([])
})

test('the wheel pans and zooms the map, the bar switches sheets', async () => {
  const before = (await placeOf('Two weeks in Portugal'))!
  const frame = (await host.page.locator('#page').boundingBox())!
  await host.page.mouse.move(frame.x + 600, frame.y + 300)
  await host.page.mouse.wheel(0, 100)
  await expect.poll(async () => (await placeOf('Two weeks in Portugal'))?.y).toBe(before.y - 100)
  await host.page.click('[data-command=ZoomIn]')
  await expect.poll(async () => (await placeOf('Two weeks in Portugal'))?.width).toBeGreaterThan(before.width)

  await host.page.selectOption('#sheets', { label: 'Kitchen' })
  await expect.poll(() => placeOf('A new kitchen')).not.toBeNull()
  expect(host.errors).toEqual([])
})
