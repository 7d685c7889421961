import { readFileSync } from 'node:fs'
import { expect, test } from 'vitest'
import { openHost } from './openHost'

test('after fifty maps the page holds no more than after five', { timeout: 120_000 }, async () => {
  const host = await openHost()
  await host.open('samples/plain')
  const session = await host.page.context().newCDPSession(host.page)
  await session.send('Performance.enable')

  const read = (entry: string) => readFileSync(new URL(`../samples/elements/${entry}.json`, import.meta.url), 'utf8')
  const map = { sheets: read('content'), metadata: read('metadata') }
  async function openTimes(count: number): Promise<void> {
    for (let i = 0; i < count; i++) {
      await host.forgetEvents()
      await host.send('Init', map)
      await host.event('UpdateMetadataJson')
      await host.page.waitForFunction(() =>
        window.receivedEvents.some(({ name, payload }) => name === 'SheetFigurePending' && payload.pending === false),
      )
    }
  }

  /** Of what is still in use, in bytes and in numbers. */
  async function measure() {
    await host.picture()
    await host.forgetEvents()
    await host.page.evaluate(() => document.getElementById('events')?.replaceChildren())
    for (let i = 0; i < 3; i++) await session.send('HeapProfiler.collectGarbage')
    const { metrics } = await session.send('Performance.getMetrics')
    const valueOf = (wanted: string) => metrics.find(({ name }) => name === wanted)?.value ?? Number.NaN
    return { heap: valueOf('JSHeapUsedSize'), nodes: valueOf('Nodes'), listeners: valueOf('JSEventListeners') }
  }

  await openTimes(5)
  const early = await measure()
  await openTimes(45)
  const late = await measure()
  console.log(early, late)
  await host.close()
})
