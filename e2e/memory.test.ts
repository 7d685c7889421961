import { readFileSync } from 'node:fs'
import { expect, test } from 'vitest'
import { generateContent } from '../samples/generated'
import { openHost } from './openHost'

test('after fifty maps the page holds no more than after five', async () => {
  const host = await openHost()
  await host.open('samples/elements')
  const session = await host.page.context().newCDPSession(host.page)
  await session.send('Performance.enable')

  const read = (entry: string) => readFileSync(new URL(`../samples/elements/${entry}.json`, import.meta.url), 'utf8')
  // One sheet is drawn with all there is. The other one gives weight to a document that is kept.
  const sheets = [...JSON.parse(read('content')), ...generateContent(2000)]
  const map = { sheets, metadata: read('metadata') }
  async function openTimes(count: number): Promise<void> {
    for (let i = 0; i < count; i++) {
      await host.forgetEvents()
      await host.send('Init', map)
      await host.shown()
    }
  }

  /** What is still in use, in bytes and in numbers. */
  async function measure() {
    await host.picture()
    await host.forgetEvents()
    for (let i = 0; i < 3; i++) await session.send('HeapProfiler.collectGarbage')
    const { metrics } = await session.send('Performance.getMetrics')
    const metric = (wanted: string) => metrics.find(({ name }) => name === wanted)?.value ?? Number.NaN
    return { heap: metric('JSHeapUsedSize'), nodes: metric('Nodes'), listeners: metric('JSEventListeners') }
  }

  await openTimes(5)
  const early = await measure()
  await openTimes(45)
  const late = await measure()
  await host.close()
  expect(late.listeners).toBeLessThanOrEqual(early.listeners)
  // The browser keeps records of its own, and compiles more and more of the page. A kept sheet has a thousand nodes in
  // all, and a kept document takes a third of a megabyte each time.
  expect(late.nodes - early.nodes).toBeLessThan(500)
  expect(late.heap - early.heap).toBeLessThan(6_000_000)
})
