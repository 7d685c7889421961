/*
 * Tests the equation page on its own, opened by its address, and holds back or blocks the
 * typesetter to see what works without it. Text enters through `resetEquation` or the input, and
 * the messages that the page sends are read back through the helpers that `keepEvents` prepares.
 */
import { afterAll, beforeAll, expect, test } from 'vitest'
import { type OpenHost, openHost } from '../openHost'
import { envelopesOf, keepEvents, payloadsOf, type SideWindow } from './openSidePage'

let host: OpenHost
beforeAll(async () => {
  host = await openHost()
  await keepEvents(host)
})
afterAll(() => host.close())

const reset = (tex: string) => host.page.evaluate(text => (window as SideWindow).resetEquation(text), tex)

test('a formula is sent at once, and previewed as soon as the typesetter is there', async () => {
  const { page } = host
  // The request for the typesetter hangs on this promise until the test calls the function, so the
  // state before loading can be checked without a race.
  let letTypesetterLoad = () => {}
  const isAllowed = new Promise<void>(resolve => {
    letTypesetterLoad = resolve
  })
  await page.route(/Typesetter/, route => isAllowed.then(() => route.continue()))
  await page.goto(`${host.url}equation.html?lang=de&bridgeToken=secret&theme=dark`, { waitUntil: 'domcontentloaded' })
  expect([await page.isVisible('#input'), await page.getAttribute('html', 'data-theme')]).toEqual([false, 'dark'])

  await reset('x')
  await reset(' y^2 ')
  // The two resets are expected to leave one message, with the text trimmed, while the input keeps
  // its spaces.
  expect(await envelopesOf(page)).toEqual([{ name: 'EquationContent', param: '{"text":"y^2"}', token: 'secret' }])
  expect([await page.inputValue('#input'), await page.innerHTML('#previewer')]).toEqual([' y^2 ', ''])
  letTypesetterLoad()
  await page.waitForSelector('#previewer [data-mml-node="msup"]')

  await page.fill('#input', '\\frac{')
  expect(await page.textContent('#previewer')).toBe('Ungültige Gleichung')
  await page.fill('#input', ' ')
  expect(await page.textContent('#previewer')).toBe('Gleichungsvorschau')
  // Text that cannot be typeset is sent as well, and a lone space is sent as an empty text.
  expect(await payloadsOf(page, 'EquationContent')).toEqual(['y^2', '\\frac{', ''].map(text => ({ text })))
  expect(host.errors).toEqual([])
})

test('above an on-screen keyboard, the preview still has room for the equation', async () => {
  const { page } = host
  await page.goto(`${host.url}equation.html`)
  // So low a window stands for the room that a keyboard leaves.
  await page.setViewportSize({ width: 366, height: 107 })
  await reset('\\frac{a}{b}')
  const equation = await page.locator('#previewer svg').boundingBox()
  expect(equation?.height).toBeGreaterThan(20)
})

test('without a typesetter, the preview shows the placeholder and the text is still sent', async () => {
  const { page } = host
  await page.route(/Typesetter/, route => route.abort())
  await page.goto(`${host.url}equation.html`)
  await reset('')
  await page.fill('#input', 'x')
  await expect.poll(() => page.textContent('#previewer')).toBe('Invalid Equation')
  expect(await payloadsOf(page, 'EquationContent')).toEqual([{ text: 'x' }])
})
