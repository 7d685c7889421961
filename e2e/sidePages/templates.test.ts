/*
 * Checks which templates the templates page posts to its host, and that a map can be started from
 * one of them. The tests share one host, whose page gets a listener before it loads anything, so
 * that `window.posted` holds the message that came last. `postedFor` serves a made-up list in
 * place of `templates.json`, loads the page in a language and reads that message back.
 */
import { afterAll, beforeAll, expect, test } from 'vitest'
import type { TemplatesInitMessage } from '../../src/pages/templates/templateList'
import { builtinTemplateGroups } from '../../src/themes/templates/templates'
import { type OpenHost, openHost } from '../openHost'

let host: OpenHost
beforeAll(async () => {
  host = await openHost()
  await host.page.addInitScript(() =>
    addEventListener('message', ({ data }) => Object.assign(window, { posted: data })),
  )
})
afterAll(() => host.close())

async function postedFor(language: string, list: string): Promise<TemplatesInitMessage> {
  // Answers a single request, so the list of one test doesn't linger for the next page load.
  await host.page.route('**/templates.json', route => route.fulfill({ body: list }), { times: 1 })
  await host.page.goto(`${host.url}templates.html?lang=${language}`)
  return JSON.parse(await (await host.page.waitForFunction(() => Reflect.get(window, 'posted'))).jsonValue())
}

test('served groups get the built-in templates before their own, named in English where the language has no name', async () => {
  const items = [
    { id: 'dropped', host: 'local' },
    { id: 'fetched', groupId: 'basic', host: 'server', hash: 'old', path: 'a.korva', thumbnailFillColor: '#123456' },
  ]
  const { event, data } = await postedFor('kk', JSON.stringify([{ id: 'basic', items }]))
  const listed = data.flatMap(group => group.items)
  // The served `basic` group joins the built-in one, so there is still one group. Of its two items
  // the one with host `local` is left out, hence the built-in count plus one.
  expect([event, data.length, listed.length]).toEqual(['init', 1, (builtinTemplateGroups[0]?.items.length ?? 0) + 1])
  expect(listed[0]).toMatchObject({
    name: 'Mind Map',
    hash: 'basic-mind_map-kk',
    packaged: true,
    path: 'templates/files/basic/mind_map.korva',
    thumbnail: 'templates/previews/basic/kk/mind_map.png',
  })
  // The served item has no name of its own, so its id becomes the name.
  expect(listed.at(-1)).toMatchObject({ name: 'fetched', packaged: false, path: 'a.korva', thumbnail: '' })
})

test.each(['no JSON', '{}', '[null]'])('a served list %s gives way to the built-in one', async list => {
  // Listening starts before the page loads, or the message could pass unheard.
  const logged = host.page.waitForEvent('console', log => log.text().startsWith('Failed to fetch templates content: '))
  const { data } = await postedFor('zh-CN', list)
  await logged
  expect([data.length, data[0]?.items[0]?.name]).toEqual([builtinTemplateGroups.length, '思维导图'])
})

test('the stand-in host starts a map from a template', async () => {
  await host.open('samples/plain')
  await host.menu('File', 'From a template…')
  await host.forgetEvents()
  await host.page.getByRole('button', { name: 'Logic Chart', exact: true }).click()
  await host.shown()
  expect(await host.page.title()).toBe('Logic Chart')
  expect(host.errors).toEqual([])
})
