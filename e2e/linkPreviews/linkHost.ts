import type { Locator } from 'playwright-core'
import { centerOf } from '../../src/basics/geometry/rect'
import { DefaultMetadata } from '../../src/document/content/documentTexts'
import { ExtensionProviders } from '../../src/document/vocabulary/extensionIds'
import type { LinkPreviewResult } from '../../src/editor/linkPreviews/runtime'
import { boundsOfView } from '../gestures/hands'
import { type OpenHost, openHost } from '../openHost'

/** The host on a device with room for two running pages. Every address such as "https://name.test/" has a page. */
export async function openLinkHost(): Promise<OpenHost> {
  const host = await openHost()
  // In GiB.
  await host.page.addInitScript(() => Object.defineProperty(navigator, 'deviceMemory', { value: 6 }))
  await host.page.context().route(/\/\/\w+\.test\//, route => {
    const { hostname } = new URL(route.request().url())
    const body = `<body style="height: 100vh; margin: 0; background: gold" onclick="this.textContent = 'clicked'">${hostname}`
    return route.fulfill({ contentType: 'text/html', body })
  })
  return host
}

/** Gives pages of those names another content. */
export async function servePages(host: OpenHost, body: string, ...names: readonly string[]): Promise<void> {
  for (const name of names) {
    await host.page.context().route(`https://${name}.test/`, route => route.fulfill({ contentType: 'text/html', body }))
  }
}

/** Clicks into an embedded page. A busy browser gives the first clicks on a new one to the map. */
export async function clickInPage(element: Locator): Promise<void> {
  do await element.click()
  while (!(await element.evaluate(() => performance.eventCounts.get('pointerdown'))))
}

/** Lets the page in one of the map's frames do what it does at a message. */
export const callPage = (host: OpenHost, index = 0): Promise<void> =>
  host.editor().evaluate(at => document.querySelectorAll('iframe')[at]?.contentWindow?.postMessage('call', '*'), index)

/** A topic with a link, whose card or page has that content. */
export const linked = (id: string, content: object, href = `https://${id}.test/`) => ({
  id,
  title: id,
  href,
  extensions: [{ provider: ExtensionProviders.LinkPreview, content }],
})

/** A topic whose link is an embedded page. */
export const embed = (id: string, content = {}, href?: string) =>
  linked(id, { mode: 'embed', embedWidth: 260, embedHeight: 110, ...content }, href)

/** What opens a map with these topics, and a second sheet. */
export function initOf(...attached: readonly object[]) {
  const rootTopic = { id: 'r', title: 'r', structureClass: 'org.korva.ui.logic.right', children: { attached } }
  const sheets = [
    { id: 'links', rootTopic },
    { id: 'other', rootTopic: { id: 'o', title: 'o' } },
  ]
  return { sheets: JSON.stringify(sheets), metadata: DefaultMetadata }
}

export type FirstAnswers = Readonly<Record<string, LinkPreviewResult['info']>>

/** `firstAnswers`, by topic id, take the place of what the host answers at the first attempt. */
export async function showLinks(
  host: OpenHost,
  topics: readonly object[],
  firstAnswers: FirstAnswers = {},
): Promise<void> {
  await host.editor().evaluate(answers => {
    const run = window.toReedchime
    const replaced = (result: LinkPreviewResult) => {
      const id = /\/\/(\w+)/.exec(result.key)?.[1] ?? ''
      return result.attempt === 0 ? { ...result, info: answers[id] ?? result.info } : result
    }
    window.toReedchime = (name, payload) => {
      const { results } = payload as { results?: LinkPreviewResult[] }
      run(name, results ? { results: results.map(replaced) } : payload)
    }
  }, firstAnswers)
  await host.forgetEvents()
  await host.send('Init', initOf(...topics))
  await host.shown()
}

/** What each item shows: the name of its page once it can be clicked, in brackets under a mask, or its cover's texts. */
export const itemsIn = (host: OpenHost) =>
  host.editor().evaluate(() =>
    [...document.querySelectorAll('.rlo-item')].map(item => {
      const frame = item.querySelector('iframe')
      const name = frame?.src.replace(/^https:..|\.test.$/g, '')
      if (frame?.matches('.rlo-opening')) return 'opening'
      if (frame) return item.querySelector('.rlo-mask') ? `(${name})` : name
      return [...item.querySelectorAll('.rlo-cover > *')].map(part => part.textContent || part.className).join(' | ')
    }),
  )

export async function clickView(host: OpenHost, viewId: string, clickCount = 1): Promise<void> {
  const { x, y } = centerOf(await boundsOfView(host, viewId))
  await host.page.mouse.click(x, y, { clickCount })
}
