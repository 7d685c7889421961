/*
 * Checks that a map in read-only mode resists keys, menus and panels, and that an open title
 * survives the mode being switched on and off. The menu entry "Read-only" is a toggle, so the same
 * call enters and leaves the mode, and the number of calls matters.
 */
import { afterAll, beforeAll, expect, test } from 'vitest'
import { type OpenHost, openHost } from '../openHost'

let host: OpenHost
beforeAll(async () => {
  host = await openHost()
})
afterAll(() => host.close())

const titles = () => host.editor().evaluate(() => document.querySelector('.active svg')?.textContent)

test('no key, menu or panel changes a map that may only be read', async () => {
  const { page } = host
  await host.open('samples/plain')
  await host.send('SelectTopic', { id: 'plain-2' })
  await host.menu('View', 'Format')
  const bold = page.getByLabel('Topic font bold')
  await bold.waitFor()
  const before = await titles()

  await host.menu('View', 'Read-only')
  const sheet = host.editor().locator('.sheet.active')
  // Tab comes last because it should move the focus out of the map, which is checked next: with
  // the focus in the map, the host's active element would be `page`.
  for (const keys of ['Enter', 'Delete', 'Control+d', 'Control+v', 'Control+x', 'x', 'Tab']) {
    await sheet.press(keys)
  }
  expect(await page.evaluate(() => document.activeElement?.id)).not.toBe('page')
  const [insert, map] = ['Insert', 'Map'].map(name => page.locator('#menus').getByRole('button', { name, exact: true }))
  expect([await insert?.isEnabled(), await map?.isEnabled()]).toEqual([false, false])
  expect(await bold.evaluate(control => control.closest('[inert]') !== null)).toBe(true)
  expect(await titles()).toBe(before)

  // With the mode off, the same panel and the same key must work again, which proves that the
  // checks above could have failed.
  await host.menu('View', 'Read-only')
  await bold.check()
  await sheet.press('Delete')
  await expect.poll(titles).not.toBe(before)
  expect(host.errors).toEqual([])
})

test('a title that is open when the map can only be read for a time stays so, also when somebody saves, and keeps what was typed if it is left', async () => {
  const { page } = host
  await host.open('samples/plain')
  await host.send('SelectTopic', { id: 'plain-2' })
  await host.editor().locator('.sheet.active').press('F2')
  await page.keyboard.type('Monay')
  // Two steps back put the caret between "Mon" and "ay", so the "d" typed later gives "Monday"
  // only if text and caret were both kept.
  for (const _ of 'ay') await page.keyboard.press('ArrowLeft')
  await host.menu('View', 'Read-only')
  await page.keyboard.press('Control+z')
  await page.keyboard.press('Control+s')
  await page.getByRole('button', { name: 'Cancel', exact: true }).click()
  await host.menu('View', 'Read-only')
  await page.keyboard.type('d')
  await host.menu('View', 'Read-only')
  // The click leaves the title while the map is read-only once more.
  await page.mouse.click(100, 700)
  await expect.poll(titles).toContain('Monday')
})
