/*
 * Drives link cards and embedded pages in a real browser and reads each one as a short text: a
 * bare name is a page that takes clicks, brackets stand for a mask over it, and otherwise the
 * texts of its cover appear. The tests share one host and one list of requested names, and each
 * puts up its own maps. The last test leaves the host's page for the bare editor page, so it has
 * to stay last.
 */
import { afterAll, beforeAll, expect, test } from 'vitest'
import { boundsOfView, collectErrors } from '../gestures/hands'
import type { OpenHost } from '../openHost'
import {
  clickInPage,
  clickView,
  embed,
  type FirstAnswers,
  initOf,
  itemsIn,
  linked,
  openLinkHost,
  servePages,
  showLinks,
} from './linkHost'

let host: OpenHost
let errors: readonly string[]
/** The names of the framed pages. */
const requested: string[] = []

beforeAll(async () => {
  host = await openLinkHost()
  errors = collectErrors(host)
  // Heard on the context, so requests from inside frames count too, and set before the map is
  // opened so that none is missed.
  host.page.context().on('request', request => {
    const { hostname } = new URL(request.url())
    if (hostname.endsWith('.test')) requested.push(hostname)
  })
  await host.open('samples/plain')
})
afterAll(() => host.close())

/**
 * The given answers count for attempt 0 only; a retry gets what the host itself answers.
 */
const show = (topics: readonly object[], firstAnswers?: FirstAnswers) => showLinks(host, topics, firstAnswers)
const items = () => itemsIn(host)
const click = (viewId: string, clickCount?: number) => clickView(host, viewId, clickCount)

test('embeds load, give way to a tapped one, and stop while their sheet is not seen', async () => {
  // There is room for two running pages, so a and b start, c waits for a tap, and the video does
  // not start by itself. Its button has no text, so its class name is read instead.
  await show([embed('a'), embed('b'), embed('c'), embed('film', { embedMediaKind: 'video' })])
  await expect.poll(items).toEqual(['(a)', '(b)', 'Tap to load', 'rlo-play'])
  await host.send('SetLinkPreviewConfig', { strings: { tapToLoad: 'Load' } })
  await expect.poll(items).toEqual(['(a)', '(b)', 'Load', 'rlo-play'])

  await host.forgetEvents()
  // The tap starts c without a mask, and a has to go, for two pages already run. The editor keeps
  // this tap to itself and sends no OnTapView.
  await click('topic-embed:c')
  await expect.poll(items).toEqual(['Load', '(b)', 'c', 'rlo-play'])
  expect(await host.eventNames()).not.toContain('OnTapView')
  const page = host.editor().frameLocator('iframe[src*="c.test"]').locator('body')
  await clickInPage(page)
  await expect.poll(() => page.textContent()).toBe('clicked')

  // The page goes on running through a zoom and an edit, and the keys come back to the map.
  await host.send('ZoomOut')
  await click('topic-node:r')
  await expect.poll(items).toEqual(['Load', '(b)', '(c)', 'rlo-play'])
  // With its mask back, c no longer holds the keys, so Tab reaches the editor and a title is
  // started.
  await host.page.keyboard.press('Tab')
  await host.event('StartEditingTitle')
  await host.send('FinishEditingTitle')
  const drawn = await boundsOfView(host, 'topic-embed:c')
  const framed = await host.editor().locator('.rlo-item').nth(2).boundingBox()
  // Precision 0 lets each side differ by less than half a pixel.
  for (const side of ['x', 'y', 'width', 'height'] as const) expect(framed?.[side]).toBeCloseTo(drawn[side], 0)
  // A page loaded anew would read c.test again, so the word left by the click proves that this is
  // still the same document.
  expect(await page.textContent()).toBe('clicked')

  const suspensions = [
    ['ToggleOutline', { isShowing: true }, { isShowing: false }],
    ['SwitchSheet', { id: 'other' }, { id: 'links' }],
  ] as const
  // Going away takes all frames out. Coming back loads only the two that ran before, so a stays at
  // its cover.
  for (const [command, away, back] of suspensions) {
    await host.send(command, away)
    await expect.poll(items).toEqual(['Load', 'Load', 'Load', 'rlo-play'])
    await host.send(command, back)
    await expect.poll(items).toEqual(['Load', '(b)', '(c)', 'rlo-play'])
  }
  expect(requested).not.toContain('film.test')
  await click('topic-embed:film')
  // Again no more than two run: film takes the place of b, while c, which was tapped after b had
  // started, stays.
  await expect.poll(items).toEqual(['Load', 'Load', '(c)', 'film'])
  await expect.poll(() => requested).toContain('film.test')
  expect(errors).toEqual([])
})

test('failures show as text and can be retried, and are not printed; only https is framed', async () => {
  // Emptied in place, because the listener goes on pushing into this same array.
  requested.length = 0
  const markup = '<img src=x onerror=alert(1)>'
  const plain = embed('plain', {}, 'http://plain.test/')
  // An answer with an http address leaves plain at "Loading…", while http, whose answer is not
  // replaced, gets the sentence about https.
  await show([linked('card', { mode: 'preview' }), embed('refused'), plain, embed('http', {}, 'http://http.test/')], {
    card: { status: 'failed', failureMessage: markup },
    refused: { status: 'failed', failureCode: 'unsupported-embed-domain' },
    plain: { embedUrl: 'http://plain.test/' },
  })
  const embeds = ['Load failed, please try again.', 'Loading…', 'Only pages with https can be embedded.']
  // The items are read by textContent, so the markup appears whole only if it was set as text.
  // Parsed as HTML it would be an image without any text.
  await expect.poll(items).toEqual([`${markup} | Retry`, ...embeds])

  await host.send('PreparePrinting')
  await host.event('OnPrintPrepared')
  const printed = await host.editor().locator('div.printing').textContent()
  // The stored card has the host name for its title; a failed one has no text of its own.
  expect(printed).toContain('card.test')
  await host.send('ClearPrinting')

  // Unlike the cover of a page that can start, this one lets the tap through as OnTapView and
  // stays as it is.
  await click('topic-embed:refused')
  await host.event('OnTapView')
  // This asks again with attempt 1, which showLinks does not replace. The host's own answer then
  // turns the item into a card drawn with the map, so it leaves the list.
  await click('topic-node:card')
  await expect.poll(items).toEqual(embeds)
  expect(await host.placeOf('card.test')).not.toBeNull()
  expect(requested).toEqual([])
  expect(errors).toEqual([])
})

test('a failure that is double-clicked is retried once', async () => {
  await show([linked('twice', { mode: 'preview' })], { twice: { status: 'failed' } })
  await expect.poll(items).toEqual(['Load failed, please try again. | Retry'])
  await host.forgetEvents()
  await click('topic-node:twice', 2)
  await expect.poll(items).toEqual([])
  // Gathers the attempt number of each link asked for since the events were forgotten. The first
  // request, attempt 0, came before that; a second retry would add another number to the list.
  const attempts = await host.page.evaluate(() =>
    window.receivedEvents
      .filter(({ name }) => name === 'ResolveLinkPreviews')
      .flatMap(({ payload }) => (payload.wanted as { attempt: number }[]).map(({ attempt }) => attempt)),
  )
  expect(attempts).toEqual([1])
  expect(await host.eventNames()).not.toContain('StartEditingTitle')
})

test('a page that leads to one of the own origin is dropped, for it could act as the editor', async () => {
  const file = `${host.url}zuq/resources/page.svg`
  // As a host would serve it that forgets the header.
  const ownPage = { contentType: 'image/svg+xml', body: '<svg xmlns="http://www.w3.org/2000/svg"/>' }
  const frame = `<iframe src="${file}"></iframe>`
  const pages = {
    leaving: `<script>location = '${file}'</script>`,
    framing: frame,
    waiting: `<body><script>setTimeout(() => { document.body.innerHTML = '${frame}' }, 1000)</script>`,
  }
  const context = host.page.context()
  await context.route(file, route => route.fulfill(ownPage))
  // Playwright asks the route added last first, so these bodies win over the page that
  // openLinkHost serves for each name.
  for (const [name, body] of Object.entries(pages)) await servePages(host, body, name)
  for (const name of Object.keys(pages)) {
    await show([embed(name)])
    // The page may run for a while before it is dropped, "waiting" for a second at least, so the
    // text is polled for.
    await expect.poll(items).toEqual(['Load failed, please try again.'])
  }
})

test('a page that scrolls to something of its own leaves the map where it is', async () => {
  const body = `<p id="end">chat</p><script>setInterval(() => document.getElementById('end').scrollIntoView(), 100)</script>`
  await servePages(host, body, 'chat')
  const topics = Array.from({ length: 9 }, (_, index) => ({ id: `t${index}`, title: `t${index}` }))
  await show([...topics, embed('chat')])
  await expect.poll(items).toEqual(['(chat)'])
  const page = host.editor().frameLocator('iframe[src*="chat.test"]').locator('body')
  await expect.poll(() => page.textContent()).toContain('chat')
  // As painted: between two frames the map may be elsewhere.
  const height = () =>
    host
      .editor()
      .locator('.sheet.active')
      .evaluate(sheet => new Promise<number>(resolve => requestAnimationFrame(() => resolve(sheet.scrollTop))))
  const before = await height()
  // The wheel turns what lies under the pointer, which therefore has to be over the map and not
  // over the page.
  await host.page.mouse.move(100, 300)
  await host.page.mouse.wheel(0, -200)
  // Longer than the page needs.
  await host.page.waitForTimeout(500)
  // From 500 the map must stand at 300, although the page has called scrollIntoView several times
  // meanwhile. It needs 200 to scroll at the start, or it would stop at 0.
  expect(await height()).toBe(before - 200)
})

test('a page is started by one click, though that ends a title and so moves the page away', async () => {
  await show([embed('moved')])
  await expect.poll(items).toEqual(['(moved)'])
  await click('topic-node:r', 2)
  await host.event('StartEditingTitle')
  await host.page.keyboard.type('a longer title')
  // Measured after the typing but before the title ends, so the click goes to where the page is
  // now, not to where it moves.
  const { x, y } = await boundsOfView(host, 'topic-embed:moved')
  await host.page.mouse.click(x + 20, y + 20)
  await expect.poll(items).toEqual(['moved'])
})

test('a double click on a card opens its link in a new tab, and does not fit the map', async () => {
  await show([linked('card', { mode: 'preview', title: 'Stored title' })])
  await host.send('SetNetworkReadOnly', { readOnly: true })
  await host.send('ZoomOut')
  const before = await boundsOfView(host, 'topic-node:card')
  // The wait begins before the click, or a tab that opens quickly would be missed.
  const [tab] = await Promise.all([host.page.context().waitForEvent('page'), click('topic-node:card', 2)])
  await tab.waitForURL('https://card.test/')
  await tab.close()
  expect(await boundsOfView(host, 'topic-node:card')).toEqual(before)
})

test('a page without a bridge token frames nothing, by itself or at a tap', async () => {
  const { page } = host
  // Runs at each later load before the page's own scripts, so the editor finds this Native from
  // the start.
  await page.addInitScript(() => {
    const toNative = (envelope: string) => {
      // The envelope is JSON whose param is JSON text again, so it is parsed twice.
      const { name, param } = JSON.parse(envelope)
      if (name !== 'ResolveLinkPreviews') return
      const { pageSession, wanted } = JSON.parse(param)
      const results = wanted.map((link: { href: string }) => ({ ...link, pageSession, info: { embedUrl: link.href } }))
      // Answers only after toNative has returned, as a reply from outside would.
      setTimeout(() => window.toReedchime('ApplyLinkPreviewResults', { results }))
    }
    Object.assign(window, { Native: { toNative } })
  })
  // The editor is now the main frame, so host.send still finds it, but the host's record of events
  // is gone. That is why Init is sent directly and not by showLinks.
  await page.goto(`${host.url}editor.html`)
  await host.send('Init', initOf(embed('a'), embed('b', {}, 'http://b.test/')))
  await expect.poll(items).toEqual(['', 'Loading…'])
  // A click elsewhere ends the wait for a second one at once.
  await click('topic-embed:a')
  await click('topic-node:r')
  expect(await items()).toEqual(['', 'Loading…'])
})
