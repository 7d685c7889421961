/*
 * Drives several browser pages against one host. A page is wrapped in functions that send commands
 * into the frame of the editor and read the events that its window has gathered, while the server
 * is also reached directly to share a document without a page. What a page does is seen only with
 * a delay, so assertions on it are polled.
 */
import type { Frame, Page } from 'playwright-core'
import { expect } from 'vitest'
import { serializeDocumentContent } from '../../src/document/content/writing/contentWriter'
import type { Document } from '../../src/document/views/document'
import type { OpenHost } from '../openHost'

/**
 * The answer has to be awaited with its matcher, or the test runs on before the condition holds.
 */
export const soon = <Value>(read: () => Value) => expect.poll(read, { timeout: 20_000, interval: 50 })

/** One more person at the stand-in host. */
export function tabOf(page: Page) {
  // Looked up at each call, since a reload detaches the old frame and a stored one would be of no
  // use.
  const editor = (): Frame => page.frames().find(frame => frame.url().includes('/editor.html'))!
  const payloadsOf = (wanted: string) =>
    page.evaluate(name => window.receivedEvents.filter(each => each.name === name).map(each => each.payload), wanted)
  return {
    page,
    editor,
    payloadsOf,
    /** All in one turn, so that no colleague comes between them. */
    send: (...commands: readonly (readonly [name: string, payload?: object])[]) =>
      editor().evaluate(all => {
        for (const [name, payload = {}] of all) window.toReedchime(name, payload)
      }, commands),
    async menu(name: string, item: string) {
      await page.locator('#menus').getByRole('button', { name, exact: true }).click()
      await page.locator('[role^=menuitem]', { hasText: item }).click()
    },
    /** What the page has last sent to its host. */
    content: async (): Promise<unknown> =>
      JSON.parse(String((await payloadsOf('UpdateContentJson')).at(-1)?.content ?? '[]')),
    view: (idStart: string) => editor().locator(`[data-view-id^="${idStart}"]`),
    text: (text: string) => editor().locator('svg foreignObject').getByText(text, { exact: true }),
  }
}

export type Tab = ReturnType<typeof tabOf>

export async function openTab(host: OpenHost, address: string): Promise<Tab> {
  // A page made by the browser itself gets a context of its own, so it shares no cookies or
  // storage with the host's page.
  const page = await host.page
    .context()
    .browser()!
    .newPage({ viewport: { width: 1200, height: 800 }, locale: 'en-US' })
  page.setDefaultTimeout(90_000)
  await page.goto(`${address}&actualSize`)
  return tabOf(page)
}

export async function untilJoined({ page }: Tab): Promise<void> {
  await page.getByText('Others join at').waitFor()
}

/** Keeps the page from the server for co-editing until the function that it answers is called. */
export async function holdConnection(page: Page): Promise<() => void> {
  // The function given to a promise runs at once, so the placeholder is replaced before it is
  // answered.
  let letThrough = () => {}
  const isOpen = new Promise<void>(resolve => {
    letThrough = resolve
  })
  // Sockets that are already open are not held: call this before co-editing starts.
  await page.routeWebSocket(/\/connection\//, socket => isOpen.then(() => void socket.connectToServer()))
  return letThrough
}

/** Answers the id of the file. */
export async function share(host: OpenHost, document: Document): Promise<string> {
  const { content, metadata } = serializeDocumentContent(document)
  const body = { name: 'Shared', content: JSON.stringify(content), metadata: JSON.stringify(metadata) }
  const answer = await fetch(`${host.url}co-editing/share`, { method: 'POST', body: JSON.stringify(body) })
  return (await answer.json()).fileId
}
