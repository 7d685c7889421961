/*
 * Spreads two touches over a phone-like page of its own and then reads the browser's zoom factor,
 * which has to stay 1.
 */
import { expect, test } from 'vitest'
import { openHost } from '../openHost'

test('two fingers beside the map do not enlarge the whole page, which no gesture on the map could undo', async () => {
  const host = await openHost()
  const viewport = { width: 820, height: 1180 }
  // The browser takes isMobile and hasTouch only when a context is made, so the host's own page
  // cannot serve here.
  const context = await host.page.context().browser()?.newContext({ viewport, isMobile: true, hasTouch: true })
  if (!context) throw new Error('The browser is closed.')
  const page = await context.newPage()
  await page.goto(host.url)
  const devTools = await context.newCDPSession(page)
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...fingers: number[]) =>
    devTools.send('Input.dispatchTouchEvent', { type, touchPoints: fingers.map((x, id) => ({ x, y: 18, id })) })
  await touch('touchStart', 410, 470)
  // The gap between the fingers grows from 60 to 174 pixels, nearly threefold.
  for (let step = 0; step < 60; step += 3) await touch('touchMove', 410 - step, 470 + step)
  await touch('touchEnd')
  await page.waitForTimeout(300)
  expect(await page.evaluate(() => visualViewport?.scale)).toBe(1)
  await host.close()
})
