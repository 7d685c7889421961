/*
 * Drives a presentation from the host's page by keys, clicks and touches: starting, stepping,
 * mirroring to a guest window, closing and failing. The slides run in a frame of that page or of
 * the guest's popup. `slidesIn` looks this frame up anew on each call, as it comes and goes with
 * the presentation, and `textsIn` runs `seen` in it to read what shows. The tests share one page
 * and open their map first, and the routes that they set up are removed after each.
 */
import type { Frame, Page, Route } from 'playwright-core'
import { afterAll, afterEach, beforeAll, expect, it } from 'vitest'
import { type OpenHost, openHost } from '../openHost'
import { seen } from './openTalk'

let host: OpenHost
beforeAll(async () => {
  host = await openHost()
})
afterEach(() => host.page.unrouteAll())
afterAll(() => host.close())

const press = (name: string) => host.page.getByRole('button', { name, exact: true }).click()
const slidesIn = (page: Page) => page.frames().find(frame => frame.url().includes('/presentation.html'))
/**
 * No frame, or one that goes away during the call, counts as showing nothing, so a poll tries
 * again instead of failing.
 */
const textsIn = async (frame: Frame | undefined) =>
  frame ? (await frame.evaluate(seen).catch(() => [])).map(({ what }) => what) : []

it('presents the map as it is now, by keys and clicks, with a guest that comes late', async () => {
  const { page } = host
  await host.open('samples/plain')
  // The new title is never saved, so finding it on the slides shows that they come from the open
  // map and not from its file.
  await host.send('RenameSheet', { id: (await host.event('UpdateSheetId')).id, title: 'Not saved' })
  await press('Present')
  // While the frame has no `slideshow` yet, the expression throws. `catch` turns that into null
  // and the poll goes on.
  const ask = (expression: string) =>
    expect.poll(() =>
      slidesIn(page)
        ?.evaluate(expression)
        .catch(() => null),
    )
  await ask('slideshow.currentSlide.type').toBe('topic')
  await ask('slideState.sheet.title').toBe('Not saved')
  await page.getByLabel('Animation').uncheck()
  await page.keyboard.press('Space')
  await ask('slideshow.currentSlide.aliases[0].index').toBe(1)
  await page.keyboard.press('PageUp')
  await ask('slideshow.currentSlide.type').toBe('topic')
  await page.keyboard.press('PageDown')
  await ask('slideshow.currentSlide.aliases[0].index').toBe(1)

  // Waiting for the popup begins before the click, or its event could be missed.
  const [guest] = await Promise.all([page.waitForEvent('popup'), press('Guest')])
  // The presenter's texts are read once and only the guest is polled, so the presenter must
  // already be on the slide that is meant. The `ask` before each call sees to that.
  const isMirrored = async () => expect.poll(() => textsIn(slidesIn(guest))).toEqual(await textsIn(slidesIn(page)))
  await isMirrored()
  await slidesIn(page)!.locator('.muffin-view-text-view.muffin-view-role-subtopic').first().click()
  await ask('slideshow.currentSlide.topicLevel').toBe('mainTopic')
  await isMirrored()

  await page.keyboard.press('Escape')
  await expect.poll(() => [slidesIn(page), guest.isClosed()]).toEqual([undefined, true])
  expect(host.errors).toEqual([])
})

it('begins at the selected topic and leaves the map as it is, whatever keys follow at once, which the map has again after a failure', async () => {
  const { page } = host
  await host.open('samples/plain')
  await host.editor().getByText('Reading list').first().click({ force: true })
  const content = await host.content()
  await press('Present')
  // These keys come without a wait, perhaps before any slide has loaded. In the map `Enter` would
  // change the content, as the end of this test shows, so equal content means that the map didn't
  // get them.
  for (const key of ['ArrowRight', 'Enter']) await page.keyboard.press(key)
  await expect.poll(() => textsIn(slidesIn(page))).toContain('Reading list')
  expect(await host.content()).toBe(content)
  await page.keyboard.press('Escape')

  await page.route('**/cache', route => route.abort())
  await press('Present')
  await page.getByText('cannot be reached').waitFor()
  await page.keyboard.press('Enter')
  await expect.poll(host.content).not.toBe(content)
})

it('outlasts a second tap where "Close" is, which closes it also while the map is still being sent', async () => {
  const { page } = host
  await host.open('samples/plain')
  const close = page.locator('#talk').getByText('Close')
  // From here, the second tap could come too late on a busy machine.
  const isSecondTapOnClose = await page.evaluate(() => {
    const buttonOf = (text: string) => [...document.querySelectorAll('button')].find(each => each.textContent === text)!
    buttonOf('Present').click()
    const { x, y, width, height } = buttonOf('Close').getBoundingClientRect()
    // Pressing and measuring happen in one turn of the page, so this asks what lies there right
    // after the first tap, before any timer can run.
    return document.elementFromPoint(x + width / 2, y + height / 2) === buttonOf('Close')
  })
  expect(isSecondTapOnClose).toBe(false)
  await expect.poll(() => textsIn(slidesIn(page))).not.toEqual([])
  await close.click()

  // This request is never answered, so the sending never ends and `Close` has to work before there
  // is a slide.
  await page.route('**/cache', () => {})
  await press('Present')
  await close.click()
  await close.waitFor({ state: 'detached' })
})

it('keeps its buttons in view when two fingers spread on a slide', async () => {
  const { page } = host
  await host.open('samples/plain')
  await press('Present')
  await expect.poll(() => textsIn(slidesIn(page))).not.toEqual([])
  const devTools = await page.context().newCDPSession(page)
  // Playwright's own touchscreen can only tap, so the spread goes through the DevTools protocol,
  // with one finger for each x.
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...places: readonly number[]) =>
    devTools.send('Input.dispatchTouchEvent', { type, touchPoints: places.map((x, id) => ({ x, y: 400, id })) })
  await touch('touchStart', 560, 640)
  // The fingers begin 80 pixels apart and end at 360 and 840, which is 480 apart. A page that can
  // be zoomed would grow visibly.
  for (let step = 1; step <= 20; step++) await touch('touchMove', 560 - 10 * step, 640 + 10 * step)
  await touch('touchEnd')
  // Nothing announces a zoom that stays away, so it is given some time to show up.
  await page.waitForTimeout(200)
  expect(await page.evaluate(() => visualViewport?.scale)).toBe(1)
})

it('says so when the map cannot be presented', async () => {
  await host.open('samples/plain')
  await host.page.route('**/document_cache/content.json', route => route.fulfill({ body: 'rubbish' }))
  await press('Present')
  await expect.poll(() => host.page.locator('#status').textContent()).toMatch(/cannot start.*JSON/)
})

it('plays the preview, or closes, without a word about the slides that were still loading', async () => {
  const { page } = host
  await host.open('samples/plain')
  let count = 0
  // Only the second request, which the first press of `Preview` causes, goes through. The first
  // and the third hang, so slides are still loading both when `Preview` takes over and when
  // `Close` is pressed.
  const nothingLoads = (route: Route) => (++count === 2 ? route.continue() : undefined)
  await page.route('**/document_cache/content.json', nothingLoads)
  await press('Present')
  await expect.poll(() => count).toBe(1)
  await press('Preview')
  await expect.poll(() => textsIn(slidesIn(page))).not.toEqual([])
  await press('Preview')
  await expect.poll(() => count).toBe(3)
  await press('Close')
  await expect.poll(() => slidesIn(page)).toBeUndefined()
  expect(await page.locator('#status').textContent()).toBe('')
})

it('opens once for two taps, and heeds what is chosen while it is loading', async () => {
  const { page } = host
  const logged: string[] = []
  page.on('console', message => logged.push(message.text()))
  // Holds back the requests to an address until the returned function is called. Later requests
  // then pass at once, as the promise stays resolved.
  async function hold(address: string): Promise<() => void> {
    let release = () => {}
    const released = new Promise<void>(resolve => {
      release = resolve
    })
    await page.route(address, route => released.then(() => route.continue()))
    return release
  }
  await host.open('samples/plain')
  const letPageLoad = await hold('**/presentation.html*')
  const letFontsLoad = await hold('**/*semi-serif*')
  await page.getByRole('button', { name: 'Present', exact: true }).dblclick()
  const appearance = page.getByLabel('Appearance')
  await appearance.selectOption('innocence')
  // Once this request is made, the page has loaded in the first appearance and got as far as its
  // fonts. `Back` and the second choice therefore come while those are held back.
  const fonts = page.waitForRequest(/semi-serif/)
  letPageLoad()
  await fonts
  await press('Back')
  await appearance.selectOption('default')
  letFontsLoad()
  await expect.poll(() => textsIn(slidesIn(page))).not.toEqual([])
  await expect.poll(() => slidesIn(page)?.evaluate('slideshow.slideAppearanceId')).toBe('default')
  // A command that came before the page had its `slideshow` would be logged as an error with that
  // name in it.
  expect(logged.filter(text => text.includes('slideshow'))).toEqual([])
})
