/*
 * Makes the server drop a map that the browser still shows, and checks that the page recovers by
 * itself when it next needs the server. Both tests share one host and get their map through a
 * helper whose returned function posts the map's id to `/close`. They call that function right
 * before each action under test, so the order of forgetting and acting matters.
 */
import { afterAll, beforeAll, expect, test } from 'vitest'
import { type OpenHost, openHost } from './openHost'

let host: OpenHost
beforeAll(async () => {
  host = await openHost()
})
afterAll(() => host.close())

/** Opens a map, and answers a function by which the server forgets it, as after a restart. */
async function openForgettable(map: string): Promise<() => Promise<void>> {
  // Listening starts before the map is opened, because a response that came earlier would be
  // missed.
  const opened = host.page.waitForResponse('**/open')
  await host.open(map)
  const { id } = await (await opened).json()
  return () => host.page.evaluate(async body => void (await fetch('/close', { method: 'POST', body })), id)
}

test('a map that the server has forgotten is exported and saved with its pictures and with new ones', async () => {
  const { page } = host
  const forget = await openForgettable('samples/elements')
  const pictures = async () =>
    [...(await host.content()).matchAll(/"zuq:(resources\/\w+\.svg)"/g)].map(([, path]) => path)

  await host.menu('Insert', 'Stickers')
  const before = await pictures()
  for (const [index, topicId] of ['all-19', 'all-20'].entries()) {
    await host.send('SelectTopic', { id: topicId })
    await forget()
    await page.locator('#panel .tiles button').nth(index).click()
    // Waiting for each picture keeps the next forgetting from overtaking it: round 0 expects one
    // more than before, round 1 two more.
    await expect.poll(async () => (await pictures()).length).toBe(before.length + index + 1)
  }
  await forget()
  const exported = page.waitForResponse('**/zuq/resources/landscape.svg')
  await Promise.all([page.waitForEvent('download'), host.menu('Export', 'Word')])
  expect((await exported).status()).toBe(200)
  await forget()
  await host.save('After a restart')
  await host.open('maps/After a restart')
  const paths = await pictures()
  const load = (all: typeof paths) =>
    page.evaluate(each => Promise.all(each.map(async path => (await fetch(`/zuq/${path}`)).status)), all)
  // The two strings only lengthen the list, so that one 200 is expected for each picture.
  expect(await load(paths)).toEqual([...before, 'first sticker', 'second sticker'].map(() => 200))
})

test('a map that the server has forgotten asks for its password once, and is never saved without it', async () => {
  const { page } = host
  const forget = await openForgettable('samples/plain')
  await host.save('Locked', 'secret')
  await host.menu('Insert', 'Stickers')
  await host.send('SelectTopic', { id: 'plain-2' })
  await forget()
  const stickers = page.locator('#panel .tiles button')
  // Both clicks go out without waiting for each other, so two requests meet the missing map, yet
  // one password must answer for both.
  await Promise.all([0, 1].map(index => stickers.nth(index).dispatchEvent('click')))
  await page.getByLabel('This map needs its password').fill('secret')
  await page.keyboard.press('Enter')
  await expect.poll(host.content).toContain('zuq:resources/')
  expect(await page.locator('dialog').count()).toBe(0)

  // Another window puts a map without a password in its place.
  const map = JSON.stringify({ id: null, name: 'Locked', content: await host.content(), metadata: '{}' })
  await page.evaluate(async body => void (await fetch('/save', { method: 'POST', body })), map)
  await forget()
  await host.menu('File', 'Save')
  await page.getByText('has lost the files of this map').waitFor()
})
