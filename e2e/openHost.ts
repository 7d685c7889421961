import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { type Browser, chromium, type Frame, type Page } from 'playwright-core'
import { type HostServer, startHostServer } from '../host/server/server'
import { findChromium } from '../scripts/chromium'

const root = fileURLToPath(new URL('..', import.meta.url))

interface Message {
  readonly name: string
  readonly payload: Record<string, unknown>
}

/** The stand-in host in a browser, with the built pages, as a test speaks to it. */
export interface OpenHost {
  readonly url: string
  readonly page: Page
  /** The editor page in its frame. */
  readonly editor: () => Frame
  /** Opens the host's page; `map` is a sample or a saved map such as "samples/plain". */
  readonly open: (map: string) => Promise<void>
  /** Waits until a map that was opened after the last `forgetEvents` is drawn and has been sent to the host. */
  readonly shown: () => Promise<void>
  /** Where the text stands in the editor's window, or null while it is not drawn. */
  readonly placeOf: (text: string) => Promise<{ x: number; y: number; width: number } | null>
  /** What the editor shows, as the bytes of a picture, once it has stopped changing. */
  readonly picture: () => Promise<Buffer>
  /** Chooses an item of one of the bar's menus. */
  readonly menu: (menu: string, item: string) => Promise<void>
  /** Opens a file as a person does. */
  readonly openFile: (name: string, bytes: Uint8Array) => Promise<void>
  /** Saves the map by the menu, under the given name. */
  readonly save: (name: string, password?: string) => Promise<void>
  readonly send: (name: string, payload?: object) => Promise<void>
  /** The newest event of that name, waited for; only events after the last `forgetEvents` count. */
  readonly event: (name: string) => Promise<Message['payload']>
  /** The content of the map as the page has last sent it, waited for like its event. */
  readonly content: () => Promise<string>
  readonly eventNames: () => Promise<readonly string[]>
  readonly forgetEvents: () => Promise<void>
  /** Errors that the pages threw. */
  readonly errors: readonly string[]
  /** Only saved maps outlast it. */
  readonly restartServer: () => Promise<void>
  readonly close: () => Promise<void>
}

/** The host's server with the built pages; saved maps go when it is closed. */
export async function serveHost(firstInHead = ''): Promise<HostServer & { readonly restart: () => Promise<void> }> {
  const maps = mkdtempSync(join(tmpdir(), 'maps-'))
  const folders = { samples: join(root, 'samples'), maps }
  const start = (port: number) => startHostServer({ port, built: true, folders, firstInHead })
  let server = await start(0)
  return {
    url: server.url,
    async restart() {
      await server.close()
      server = await start(Number(new URL(server.url).port))
    },
    close: () => server.close().then(() => rmSync(maps, { recursive: true, force: true })),
  }
}

export async function openHost(): Promise<OpenHost> {
  const host = await serveHost()
  const browser: Browser = await chromium.launch({ executablePath: findChromium() })
  const page = await browser.newPage({ viewport: { width: 1200, height: 800 }, locale: 'en-US' })
  const errors: string[] = []
  page.on('pageerror', error => errors.push(error.message))
  // The question before unsaved changes are left; it is gone already if the page was closed meanwhile.
  page.on('dialog', dialog => dialog.accept().catch(() => {}))

  const editor = () => {
    const frame = page.frames().find(candidate => candidate.url().includes('/editor.html'))
    if (!frame) throw new Error('The editor page is not open.')
    return frame
  }
  /** Lines that were painted piece by piece differ from whole ones, if only by a shade that nobody sees. */
  const paintAnew = () =>
    editor().evaluate(async () => {
      const nextFrame = () => new Promise(resolve => requestAnimationFrame(resolve))
      const { style } = document.documentElement
      style.visibility = 'hidden'
      await nextFrame()
      await nextFrame()
      style.visibility = ''
      await nextFrame()
    })

  async function shown(): Promise<void> {
    await page.waitForFunction(() => {
      const isDrawn = window.receivedEvents.some(
        ({ name, payload }) => name === 'SheetFigurePending' && payload.pending === false,
      )
      return isDrawn && window.receivedEvents.some(({ name }) => name === 'UpdateMetadataJson')
    })
  }
  async function event(name: string): Promise<Message['payload']> {
    const found = await page.waitForFunction(
      wanted => window.receivedEvents.filter(message => message.name === wanted).at(-1),
      name,
    )
    return ((await found.jsonValue()) as Message).payload
  }
  async function menu(name: string, item: string): Promise<void> {
    await page.locator('#menus').getByRole('button', { name, exact: true }).click()
    await page.getByRole('menuitem', { name: item, exact: true }).click()
  }
  return {
    url: host.url,
    menu,
    async openFile(name, bytes) {
      const [chooser] = await Promise.all([page.waitForEvent('filechooser'), menu('File', 'Open file…')])
      await chooser.setFiles({ name, mimeType: 'application/octet-stream', buffer: Buffer.from(bytes) })
    },
    page,
    editor,
    errors,
    async open(map) {
      await page.goto(`${host.url}?map=${map}&actualSize`)
      await shown()
    },
    shown,
    placeOf: text =>
      editor().evaluate(wanted => {
        const texts = [...document.querySelectorAll('svg foreignObject')]
        const place = texts.find(element => element.textContent?.includes(wanted))?.getBoundingClientRect()
        return place ? { x: Math.round(place.x), y: Math.round(place.y), width: Math.round(place.width) } : null
      }, text),
    async picture() {
      let picture: Buffer
      let next = await page.locator('#page').screenshot()
      do {
        picture = next
        await page.waitForTimeout(200)
        next = await page.locator('#page').screenshot()
      } while (!next.equals(picture))
      await paintAnew()
      return page.locator('#page').screenshot()
    },
    async save(name, password = '') {
      await menu('File', 'Save as…')
      await page.getByLabel('Name', { exact: true }).fill(name)
      await page.getByLabel('Password', { exact: true }).fill(password)
      await page.click('dialog .primary')
      await page.waitForFunction(text => document.getElementById('status')?.textContent === text, `Saved as ${name}`)
    },
    send: (name, payload = {}) =>
      editor().evaluate(
        ([command, value]) =>
          (window as unknown as { toReedchime: (...args: unknown[]) => void }).toReedchime(command, value),
        [name, payload] as const,
      ),
    event,
    content: async () => String((await event('UpdateContentJson')).content),
    eventNames: () => page.evaluate(() => window.receivedEvents.map(({ name }) => name)),
    forgetEvents: () => page.evaluate(() => void window.receivedEvents.splice(0)),
    restartServer: host.restart,
    async close() {
      await browser.close()
      await host.close()
    },
  }
}
