import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { type Browser, chromium, type Frame, type Page } from 'playwright-core'
import { createServer } from 'vite'
import { startHostServer } from '../host/server'
import { findChromium } from '../scripts/chromium'

const root = fileURLToPath(new URL('..', import.meta.url))

type Message = { readonly name: string; readonly payload: Record<string, unknown> }

/** The stand-in host in a browser, with the built pages, as a test speaks to it. */
export type OpenHost = {
  readonly page: Page
  /** The editor page in its frame. */
  readonly editor: () => Frame
  /** Opens the host's page; `map` is a sample or a saved map such as "samples/plain". */
  readonly open: (map: string) => Promise<void>
  readonly send: (name: string, payload?: object) => Promise<void>
  /** The newest event of that name, waited for; only events after the last `forgetEvents` count. */
  readonly event: (name: string) => Promise<Message['payload']>
  readonly eventNames: () => Promise<readonly string[]>
  readonly forgetEvents: () => Promise<void>
  /** Errors that the pages threw. */
  readonly errors: readonly string[]
  readonly close: () => Promise<void>
}

export async function openHost(): Promise<OpenHost> {
  const maps = mkdtempSync(join(tmpdir(), 'maps-'))
  const vite = await createServer({
    root,
    configFile: false,
    appType: 'custom',
    publicDir: false,
    cacheDir: join(maps, '.vite'),
    server: { middlewareMode: true, hmr: false, ws: false, watch: null },
    logLevel: 'error',
  })
  const host = await startHostServer({ vite, port: 0, built: true, folders: { samples: join(root, 'samples'), maps } })
  const browser: Browser = await chromium.launch({ executablePath: findChromium() })
  const page = await browser.newPage({ viewport: { width: 1200, height: 800 }, locale: 'en-US' })
  const errors: string[] = []
  page.on('pageerror', error => errors.push(error.message))

  const editor = () => {
    const frame = page.frames().find(candidate => candidate.url().includes('/editor.html'))
    if (!frame) throw new Error('The editor page is not open.')
    return frame
  }
  return {
    page,
    editor,
    errors,
    async open(map) {
      await page.goto(`${host.url}?map=${map}`)
      await page.waitForFunction(() => window.receivedEvents.some(({ name }) => name === 'UpdateMetadataJson'))
    },
    send: (name, payload = {}) =>
      editor().evaluate(
        ([command, value]) =>
          (window as unknown as { toReedchime: (...args: unknown[]) => void }).toReedchime(command, value),
        [name, payload] as const,
      ),
    async event(name) {
      const found = await page.waitForFunction(
        wanted => window.receivedEvents.filter(message => message.name === wanted).at(-1),
        name,
      )
      return ((await found.jsonValue()) as Message).payload
    },
    eventNames: () => page.evaluate(() => window.receivedEvents.map(({ name }) => name)),
    forgetEvents: () => page.evaluate(() => void window.receivedEvents.splice(0)),
    async close() {
      await browser.close()
      await host.close()
      await vite.close()
      rmSync(maps, { recursive: true, force: true })
    },
  }
}
