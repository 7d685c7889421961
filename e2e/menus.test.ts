/*
 * Tries the menus and buttons of the host's page with mouse, finger and keys. A menu for a topic
 * hangs directly in the body, one of the bar in #menus, and counting both tells which is open. The
 * tests share one page and run in order: some go on with the map that an earlier one has shown,
 * and those that leave a menu open press Escape at their end.
 */
import { afterAll, beforeAll, expect, test } from 'vitest'
import { centerOf } from '../src/basics/geometry/rect'
import { boundsOfView, fingerOf } from './gestures/hands'
import { type OpenHost, openHost } from './openHost'
import { click, expectMap, middleOf, showMap, topic } from './typing/typingHost'

let host: OpenHost
beforeAll(async () => {
  host = await openHost()
  await host.open('samples/plain')
  await showMap(host, topic('root', topic('a')))
})
afterAll(() => host.close())

test('the menu of a right click does not come any more once Escape was pressed or another was opened', async () => {
  const { page } = host
  const { x, y } = await middleOf(host, 'a')
  const openEdit = () => page.getByRole('button', { name: 'Edit', exact: true }).click()
  for (const goOn of [openEdit, () => page.keyboard.press('Escape')]) {
    await page.mouse.click(x, y, { button: 'right' })
    await goOn()
    // The menu of a right click comes with a delay. Polling for a count of 0 would pass at once,
    // before it could appear.
    await page.waitForTimeout(400)
    expect(await page.locator('body > .menu').count()).toBe(0)
    // Edit leaves its own menu open, which the next round closes with Escape.
    expect(await page.locator('#menus .menu').count()).toBe(goOn === openEdit ? 1 : 0)
  }
})

test('the menu of a finger’s tap does not take the place of one that was opened meanwhile', async () => {
  const finger = await fingerOf(host)
  // Both places are measured beforehand, so that nothing comes between the two taps.
  const insert = await host.page.getByRole('button', { name: 'Insert', exact: true }).boundingBox()
  const topicPlace = await middleOf(host, 'a')
  await host.forgetEvents()
  await finger.tap(topicPlace)
  await finger.tap(centerOf(insert!))
  // Once this has come, the first tap has been taken for one on the topic, and only then does it
  // mean something that its menu is missing.
  await host.event('OnTapView')
  expect(await host.page.locator('body > .menu').count()).toBe(0)
  expect(await host.page.locator('#menus .menu').count()).toBe(1)
  await host.page.keyboard.press('Escape')
})

test('who taps a topic and at once the one below gets the menu of that, and chooses nothing in the other’s', async () => {
  await showMap(host, topic('root', topic('a'), topic('b')))
  const finger = await fingerOf(host)
  const [first, second] = [await middleOf(host, 'a'), await middleOf(host, 'b')]
  await finger.tap(first)
  await finger.tap(second)
  const menu = host.page.locator('body > .menu')
  await menu.waitFor()
  // The menu has to begin below the middle of b, the lower topic, which shows that it belongs to
  // the second tap.
  expect((await menu.boundingBox())!.y).toBeGreaterThan(second.y)
  await host.page.keyboard.press('Escape')
})

test('who taps a topic again on a phone that is held sideways chooses nothing in its menu', async () => {
  const before = host.page.viewportSize()!
  await host.page.setViewportSize({ width: 740, height: 330 })
  await showMap(host, topic('root', topic('a'), topic('b')))
  const place = await middleOf(host, 'root')
  await (await fingerOf(host)).tap(place)
  const menu = host.page.locator('body > .menu')
  await menu.waitFor()
  const { y, height } = (await menu.boundingBox())!
  // The tapped point must lie outside the menu's height. With a menu from 100 to 250, a point at
  // 165 would fail, for a second tap there would choose an item.
  expect(place.y > y && place.y < y + height).toBe(false)
  await host.page.keyboard.press('Escape')
  await host.page.setViewportSize(before)
})

test('who taps the icon of a topic that has a note and a link, and at once the blank map below, opens neither', async () => {
  const notes = { plain: { content: 'Noted' } }
  await showMap(host, topic('root', { ...topic('a'), href: 'https://example.org', notes }))
  const finger = await fingerOf(host)
  const icon = centerOf(await boundsOfView(host, 'topic-info-button:a'))
  await finger.tap(icon)
  await finger.tap({ x: icon.x, y: icon.y + 40 })
  // This event proves that the second tap was handled, so a link or a note from the first would
  // not be overlooked by checking too early.
  await host.event('OnTapBlankArea')
  expect(await host.eventNames()).not.toContain('OnGotoHyperlink')
  expect(await host.page.locator('#panel iframe').count()).toBe(0)
  await host.page.keyboard.press('Escape')
})

test('a menu that is opened right after a selection offers what can be done with that', async () => {
  await host.forgetEvents()
  await host.send('DeselectAll')
  // Waits until Duplicate is known to be disabled, so the menu can offer it only if it heeds the
  // selection that follows.
  expect(await host.event('UpdateDisabledActions')).toContain('Duplicate')
  await host.send('SelectTopic', { id: 'a' })
  await host.menu('Edit', 'Duplicate')
  // The newest event may still be the one for a itself, so this polls until the copy is selected
  // instead.
  await expect.poll(async () => (await host.event('UpdateSelectedTopics')).ids).not.toEqual(['a'])
})

test('who presses a greyed-out button goes on typing in the map', async () => {
  await showMap(host, topic('root'))
  await host.send('SelectTopic', { id: 'root' })
  // Playwright's own click would wait for the button to be enabled, so the mouse is sent to its
  // place, 5 pixels inside the corner.
  const { x, y } = (await host.page.getByRole('button', { name: 'Undo', disabled: true }).boundingBox())!
  await host.page.mouse.click(x + 5, y + 5)
  await host.page.keyboard.type('typed')
  await host.page.keyboard.press('Enter')
  await expect.poll(() => host.placeOf('typed')).not.toBeNull()
})

test('who presses a greyed-out button of a panel still has the keys in the map', async () => {
  const { page } = host
  await showMap(host, topic('root', topic('a'), topic('b')))
  await host.menu('Insert', 'Note')
  // The panel has to be ready first, or it could take the keys later than the click on a.
  await page.frameLocator('iframe[title="Note"]').getByRole('textbox').waitFor()
  await click(host, 'a')
  await page.keyboard.press('Control+a')
  // Three are root, a and b. Delete then leaves the root alone, which it can do only if the keys
  // still go to the map.
  await expect.poll(async () => (await host.event('UpdateSelectedTopics')).ids).toHaveLength(3)
  const { x, y } = (await page.getByRole('button', { name: 'Bold', disabled: true }).boundingBox())!
  await page.mouse.click(x + 5, y + 5)
  await page.keyboard.press('Delete')
  await expectMap(host, 'root')
})
