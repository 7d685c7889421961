import { afterAll, beforeAll, expect, test } from 'vitest'
import { type OpenHost, openHost } from '../openHost'

let host: OpenHost
beforeAll(async () => {
  host = await openHost()
})
afterAll(() => host.close())

test('an address for mails that is typed as a link writes a mail, and another one opens a page', async () => {
  await host.open('samples/plain')
  await host.send('SelectTopic', { id: 'plain-2' })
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

test('a link that is only to be shown in another way keeps its address', async () => {
  await host.open('samples/plain')
  await host.send('SelectTopic', { id: 'plain-2' })
  await host.send('ChangeHyperlink', { href: 'notes:12345', displayMode: 'icon' })
  await expect.poll(host.content).toContain('notes:12345')
  const before = await host.content()
  await host.menu('Insert', 'Web link…')
  await host.page.getByLabel('Shown as').selectOption('Card')
  await host.page.locator('dialog .primary').click()
  await expect.poll(host.content).not.toBe(before)
  expect(await host.content()).toContain('"href":"notes:12345"')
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
  await expect.poll(host.content).toContain('"title":"Now and"')
  await page.keyboard.type(' then')
  await page.keyboard.press('Enter')
  await expect.poll(host.content).toContain('"title":"Now and then"')
})

test('who gives a link to the topic of a file hears that it can have none', async () => {
  await host.open('samples/plain')
  await host.send('SelectTopic', { id: 'plain-2' })
  await host.send('ChangeAttachment', { files: [{ fileName: 'Offer.pdf', resourcePath: 'resources/offer.pdf' }] })
  await expect.poll(async () => (await host.event('UpdateSelectedTopics')).titles).toEqual(['Offer.pdf'])
  await host.menu('Insert', 'Web link…')
  await host.page.getByLabel('Address').fill('example.org')
  await host.page.keyboard.press('Enter')
  await host.page.getByText('No link was set: the topic holds a file').waitFor()
})
