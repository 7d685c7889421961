/*
 * Sets web links, topic links and labels, by command or through the dialogs of the Insert menu,
 * and checks them in the saved content, in the status line and by where they lead. One host serves
 * all tests, but each loads a map first, so none builds on the edits of another. Edits show up in
 * the content with a delay, which is why most checks poll.
 */
import { afterAll, beforeAll, expect, test } from 'vitest'
import { type OpenHost, openHost } from '../openHost'
import { showMap, topic } from '../typing/typingHost'

let host: OpenHost
beforeAll(async () => {
  host = await openHost()
})
afterAll(() => host.close())

test('an address for mails that is typed as a link writes a mail, and another one opens a page', async () => {
  await host.open('samples/plain')
  await host.send('SelectTopic', { id: 'plain-2' })
  // All four go to the same topic, each in place of the last. An @ after a slash makes no mail
  // address, and the colon in `localhost:8080` comes before a port and not after a scheme, so both
  // get https. `tel:` is a scheme and stays as typed.
  for (const [typed, href] of [
    ['anna@example.org', 'mailto:anna@example.org'],
    ['example.org/@anna', 'https://example.org/@anna'],
    ['localhost:8080/plan', 'https://localhost:8080/plan'],
    ['tel:112', 'tel:112'],
  ] as const) {
    await host.menu('Insert', 'Web link…')
    await host.page.getByLabel('Address').fill(typed)
    await host.page.keyboard.press('Enter')
    await expect.poll(host.content).toContain(`"href":"${href}"`)
  }
})

test('a link to a phone number opens, and one that must not says so', async () => {
  await host.open('samples/plain')
  await host.send('SelectTopic', { id: 'plain-2' })
  const follow = async (href: string) => {
    await host.send('ChangeHyperlink', { href })
    await host.send('GotoHyperlink')
  }
  // Not awaited here: the promise resolves only once a link is opened, which `follow` does further
  // down.
  const opened = host.page.evaluate(
    () =>
      new Promise(resolve => {
        // Takes the place of the browser's function, so that the address comes back to the test
        // and no window opens.
        window.open = address => {
          resolve(address)
          return null
        }
      }),
  )
  await follow('tel:112')
  expect(await opened).toBe('tel:112')
  await follow('notes:12345')
  await expect.poll(() => host.page.locator('#status').textContent()).toMatch(/^Only links to/)
})

test('links that are only to be shown in another way keep their addresses', async () => {
  await host.open('samples/plain')
  // Lists the addresses in the order in which the content holds their topics.
  const links = async () => [...(await host.content()).matchAll(/"href":"([^"]*)"/g)].map(([, href]) => href)
  const addresses = ['notes:12345', 'https://example.org']
  // Goes upwards, so that `plain-3` is selected last and the selection can be extended down to
  // `plain-4`. `at(-1)` gives `plain-4` the second address and `at(-2)` gives `plain-3` the first,
  // which makes the order in the content that of `addresses`.
  for (const [index, id] of ['plain-4', 'plain-3'].entries()) {
    await host.send('SelectTopic', { id })
    await host.send('ChangeHyperlink', { href: addresses.at(-1 - index), displayMode: 'icon' })
  }
  await host.send('MultiSelectingTopicsByDirection', { direction: 'down' })
  await expect.poll(links).toEqual(addresses)
  // The addresses are the same before and after, so only a difference in the whole content tells
  // that the dialog has done its work.
  const before = await host.content()
  await host.menu('Insert', 'Web link…')
  await host.page.getByLabel('Shown as').selectOption('Card')
  await host.page.locator('dialog .primary').click()
  await expect.poll(host.content).not.toBe(before)
  expect(await links()).toEqual(addresses)
  expect((await host.content()).match(/"preview"/g)).toHaveLength(2)
  // One undo takes the new look from both topics.
  await host.send('Undo')
  await expect.poll(host.content).not.toContain('"preview"')
})

test('who gives several topics a link or labels hears what one of them has lost, and can take that back', async () => {
  const { page } = host
  await host.open('samples/plain')
  await host.send('SelectTopic', { id: 'plain-4' })
  await host.send('ChangeTopicLink', { topicId: 'plain-9' })
  await host.send('ChangeLabel', { topicIds: ['plain-4'], labels: 'lent', shouldAutoSort: false })
  await host.send('SelectTopic', { id: 'plain-3' })
  await host.send('MultiSelectingTopicsByDirection', { direction: 'down' })
  // Both topics are selected, but only `plain-4` has something to lose: its link to a topic in the
  // first round, its label in the second. Each round ends with an undo, so the next one finds the
  // old state.
  for (const [item, field, lost] of [
    ['Web link…', 'Address', '"korva:#plain-9"'],
    ['Labels…', 'Labels, separated by commas', '"lent"'],
  ] as const) {
    await expect.poll(host.content).toContain(lost)
    await host.menu('Insert', item)
    await page.getByLabel(field).fill('example.org')
    await page.keyboard.press('Enter')
    await page.getByText('This has taken another link or other labels away.').waitFor()
    expect(await host.content()).not.toContain(lost)
    await page.locator('#status').getByRole('button', { name: 'Undo' }).click()
    await expect.poll(host.content).toContain(lost)
  }
})

test('who gives a topic other labels hears of no loss where a file had them in one text', async () => {
  const { page } = host
  await host.open('samples/plain')
  // One entry with a comma in it and one with spaces around it, as a file may hold them.
  await showMap(host, topic('Plan', { ...topic('Oven'), labels: ['lent, broken', ' old '] }))
  await host.send('SelectTopic', { id: 'Oven' })
  await host.menu('Insert', 'Labels…')
  await page.getByLabel('Labels, separated by commas').fill('sold')
  await page.keyboard.press('Enter')
  await expect.poll(host.content).toContain('"labels":["sold"]')
  // A message that must not come can't be polled for: the empty status line would pass at once,
  // before a late message.
  await page.waitForTimeout(500)
  expect(await page.locator('#status').textContent()).toBe('')
})

test('who sets a link in the middle of a title goes on typing it', async () => {
  const { page } = host
  await host.open('samples/plain')
  await host.send('SelectTopic', { id: 'plain-2' })
  await page.keyboard.press('F2')
  await page.keyboard.type(' and')
  await host.menu('Insert', 'Web link…')
  await page.getByLabel('Address').fill('example.org')
  await page.keyboard.press('Enter')
  // The part typed so far is saved along with the link. The rest then has to land behind it, which
  // shows that the cursor is back in the title.
  await expect.poll(host.content).toContain('"title":"Now and"')
  await page.keyboard.type(' then')
  await page.keyboard.press('Enter')
  await expect.poll(host.content).toContain('"title":"Now and then"')
})

test('who gives a link to the topic of a file hears that it can have none', async () => {
  await host.open('samples/plain')
  await host.send('SelectTopic', { id: 'plain-2' })
  await host.send('ChangeAttachment', { files: [{ fileName: 'Offer.pdf', resourcePath: 'resources/offer.pdf' }] })
  // The topic has taken the name of the file, so from here on it counts as one that holds a file.
  await expect.poll(async () => (await host.event('UpdateSelectedTopics')).titles).toEqual(['Offer.pdf'])
  await host.menu('Insert', 'Web link…')
  await host.page.getByLabel('Address').fill('example.org')
  await host.page.keyboard.press('Enter')
  await host.page.getByText('No link was set: the topic holds a file').waitFor()
})

test('a link into a large sheet that was never shown leads to its topic', async () => {
  const { page } = host
  await page.goto(`${host.url}?map=samples/plain`)
  await host.shown()
  // With 200 topics, number 180 lies far down, so it comes into view only if the map is moved to
  // it.
  const topics = Array.from({ length: 200 }, (_, index) => topic(`Topic ${index}`))
  const large = { id: 'large', title: 'Large', rootTopic: topic('Large', ...topics) }
  await showMap(host, topic('Start'), {}, large)
  await host.send('SelectTopic', { id: 'Start' })
  await host.send('ChangeTopicLink', { topicId: 'Topic 180' })
  await host.send('GotoTopicLink')
  const isInView = async () => {
    // Null as long as the topic is not found on the page, which the poll takes as not yet in view.
    const place = await host.placeOf('Topic 180')
    return place !== null && place.y > 0 && place.y < 700
  }
  await expect.poll(isInView).toBe(true)
})
