import { vi } from 'vitest'
import { centerOf, type Rect } from '../../src/basics/geometry/rect'
import { serveHost } from '../openHost'
import { startWebKit } from './webKit'

/** Elements of the host's page or, with a `frame`, of the page in the frame of that title. */
export interface Query {
  readonly frame?: string
  readonly selector: string
  readonly text?: string
}

/** What `watchPage` adds to the host's window. */
declare const window: Window & { errors: string[]; elementsOf(query: Query): Element[]; rectOf(element: Element): Rect }

export type HostInWebKit = Awaited<ReturnType<typeof openHostInWebKit>>

const until = <Value>(read: () => Promise<Value>) => vi.waitUntil(read, { timeout: 60_000, interval: 50 })

/** The stand-in host with the built pages, as a test speaks to it in WebKit. */
export async function openHostInWebKit() {
  const browser = await startWebKit()
  const server = await serveHost(`<script>(${watchPage})()</script>`)

  /** In the host's window. */
  const rectsOf = (query: Query) => browser.run(wanted => window.elementsOf(wanted).map(window.rectOf), query)
  const find = (query: Query) =>
    until(async () => (await rectsOf(query)).find(({ width }) => width > 0)).catch(error => {
      throw new Error(`Nothing shows as ${JSON.stringify(query)}`, { cause: error })
    })
  const click = async (query: Query) => browser.click(centerOf(await find(query)))
  /** The payload of the editor's newest event of that name, waited for. */
  const event = (wanted: string) =>
    until(() => browser.run(name => window.receivedEvents?.filter(each => each.name === name).at(-1)?.payload, wanted))

  return {
    browser,
    rectsOf,
    find,
    click,
    event,
    async open(map: string) {
      await browser.go(`${server.url}?map=${map}`)
      await event('UpdateMetadataJson')
      await until(async () => (await event('SheetFigurePending')).pending === false)
    },
    async menu(name: string, item: string) {
      await click({ selector: '#menus > button', text: name })
      await click({ selector: `[role=menuitem][aria-label="${item}"]` })
    },
    send: (command: string, payload: object = {}) =>
      browser.run((...call) => document.querySelector('iframe')!.contentWindow!.toReedchime(...call), command, payload),
    /** What the pages have thrown or logged as errors since the last `open`. */
    errors: () => browser.run(() => window.errors),
    async close() {
      await browser.close()
      await server.close()
    },
  }
}

/** Runs first in every page: WebKit's driver has no console. */
function watchPage(): void {
  const errors = window === window.top ? [] : (window.top as typeof window).errors
  const note = (...parts: unknown[]) => void errors.push(`${location.pathname}: ${parts.join(' ')}`)
  console.error = note
  addEventListener('error', ({ message }) => note(message))
  addEventListener('unhandledrejection', ({ reason }) => note(reason))
  // The question before unsaved changes are left.
  addEventListener('beforeunload', event => event.stopImmediatePropagation())

  window.errors = errors
  window.elementsOf = ({ frame, selector, text }) => {
    const page = frame
      ? document.querySelector<HTMLIFrameElement>(`iframe[title="${frame}"]`)?.contentDocument
      : document
    return [...(page?.querySelectorAll(selector) ?? [])].filter(each => !text || each.textContent?.trim() === text)
  }
  window.rectOf = element => {
    const { x, y, width, height } = element.getBoundingClientRect()
    const frame = element.ownerDocument.defaultView?.frameElement?.getBoundingClientRect() ?? { x: 0, y: 0 }
    return { x: frame.x + x, y: frame.y + y, width, height }
  }
}
