import type { Page } from 'playwright-core'
import type { PresentationGlobals } from '../../src/slideshow/page/pageGlobals'
import type { HostProxy } from '../../src/slideshow/page/relay'
import { FONT_PATIENCE } from '../../src/slideshow/page/themeFonts'
import type { OpenHost } from '../openHost'

export type RelayedCall = readonly [name: keyof HostProxy, ...texts: string[]]

/** The presentation page's globals, and those that `openTalk` adds. */
export type TestedPage = Required<PresentationGlobals> & {
  relayedCalls: RelayedCall[]
  isPrepared: boolean
  seen: typeof seen
  /** Timers and animation frames that are waited for. */
  pendingCount(): number
  /** From now on the page's time passes so many times faster, and nothing is painted, which would take most of it. */
  hurry(speed: number): void
}

export interface TalkOptions {
  readonly mode?: 'presenter' | 'guest' | 'preview'
  readonly appearance?: string
  readonly isAnimated?: boolean
  readonly isRelayed?: boolean
  readonly hasFrames?: boolean
  /** Whether the page gives its fonts up at once. Otherwise it outwaits any busy machine, so that all pages look alike. */
  readonly isImpatient?: boolean
  /** Runs before the page loads. */
  readonly prepare?: (page: Page) => Promise<unknown>
}

export interface OpenTalk {
  readonly page: Page
  /** What the page threw, or logged as an error. */
  readonly errors: readonly string[]
  run<Result, Argument>(
    action: (page: TestedPage, argument: Argument) => Result,
    argument?: Argument,
  ): Promise<Awaited<Result>>
  /** Waits until the page is prepared and at rest. */
  started(): Promise<void>
}

/** Lets the host's server serve a sample, without an editor. */
export async function serveSample({ url }: OpenHost, name: string): Promise<void> {
  const response = await fetch(`${url}open`, { method: 'POST', body: JSON.stringify({ folder: 'samples', name }) })
  if (!response.ok) throw new Error(`The host can't open ${name}: ${await response.text()}`)
}

/** The built page by itself, with the map that the host's server opened last. */
export async function openTalk(host: OpenHost, { prepare, ...options }: TalkOptions = {}): Promise<OpenTalk> {
  const page = await host.page
    .context()
    .browser()!
    .newPage({ viewport: { width: 800, height: 450 } })
  // The test's own limit is the only one.
  page.setDefaultTimeout(0)
  const errors: string[] = []
  page.on('pageerror', error => errors.push(error.message))
  page.on('console', message => {
    if (message.type() === 'error' && !message.text().startsWith('Failed to load resource')) errors.push(message.text())
  })
  await page.addInitScript(actAsHost, options)
  await page.addInitScript(watchTime, { ...options, fontPatience: FONT_PATIENCE })
  await page.addInitScript(`window.seen = ${seen}`)
  await prepare?.(page)
  await page.goto(`${host.url}presentation.html`, { waitUntil: 'domcontentloaded' })
  return {
    page,
    errors,
    run: (action, argument) => page.evaluate(`(${action})(window, ${JSON.stringify(argument)})`),
    started: async () => void (await page.waitForFunction('isPrepared', null, { polling: 20 })),
  }
}

function actAsHost({
  mode = 'presenter',
  appearance = 'default',
  isAnimated = true,
  isRelayed = true,
}: TalkOptions): void {
  const page = window as unknown as TestedPage
  const relay =
    (name: keyof HostProxy) =>
    (...texts: string[]) =>
      void page.relayedCalls.push([name, ...texts])
  const slideActions: TestedPage['slideActions'] = {
    presenterType: () => mode,
    currentSheetId: () => '',
    currentTopic: () => null,
    getSlideAspectRatio: () => '16:9',
    getSlideAppearance: () => appearance,
    isShowAnimation: () => String(isAnimated),
    isShowWatermark: () => 'true',
    getSlidesHiddenHint: () => 'Nothing to see',
    onPresenterPrepared: () => Object.assign(page, { isPrepared: mode === 'preview' }),
    onPresentingEnd() {},
    onTransitionEnd: () => Object.assign(page, { isPrepared: true }),
  }
  const names = ['performTransition', 'preloadTransition', 'performStateChange'] as const
  const presenterProxy = isRelayed ? Object.fromEntries(names.map(name => [name, relay(name)])) : undefined
  Object.assign(page, { slideActions, presenterProxy, relayedCalls: [], isPrepared: mode === 'guest' })
  // The themes deal their shapes out anew in each page.
  Math.random = () => 0.5
}

function watchTime({ hasFrames = true, isImpatient, fontPatience }: TalkOptions & { fontPatience: number }): void {
  const real = { setTimeout, setInterval, clearTimeout, requestAnimationFrame, now: performance.now.bind(performance) }
  const pending = new Set<unknown>()
  let [speed, since] = [1, 0]
  const pageTime = (time: number) => since + (time - since) * speed
  const schedule =
    (start: 'setTimeout' | 'setInterval') =>
    (callback: () => void, delay = 0) => {
      const fire = () => {
        if (start === 'setTimeout') pending.delete(timer)
        callback()
      }
      const realDelay = delay === fontPatience ? (isImpatient ? 0 : 100_000) : delay / speed
      const timer: unknown = Reflect.apply(real[start], window, [fire, realDelay])
      pending.add(timer)
      return timer
    }
  const cancel = (timer: number) => {
    pending.delete(timer)
    real.clearTimeout.call(window, timer)
  }
  performance.now = () => pageTime(real.now())
  Object.assign(window, {
    setTimeout: schedule('setTimeout'),
    setInterval: schedule('setInterval'),
    clearTimeout: cancel,
    clearInterval: cancel,
    requestAnimationFrame(callback: FrameRequestCallback) {
      if (!hasFrames) return 1
      pending.add(callback)
      return real.requestAnimationFrame.call(window, time => {
        pending.delete(callback)
        callback(pageTime(time))
      })
    },
    pendingCount: () => pending.size,
    hurry(factor: number) {
      ;[since, speed] = [real.now(), factor]
      document.documentElement.style.opacity = '0'
    },
  })
}

/** One thing that an audience sees. The rectangle is in slide units. */
export interface Seen {
  readonly what: string
  readonly look: string
  readonly rect: readonly number[]
  readonly overflows: boolean
}

/** The texts, pictures and shapes that show on the slide, by what the browser has laid out. Runs in the page. */
export function seen(): Seen[] {
  const stage = document.querySelector<HTMLElement>('#preview-view-container > div > div')!
  const frame = stage.getBoundingClientRect()
  const scale = frame.width / stage.offsetWidth
  const drawn =
    '.muffin-view-text-view > div, .muffin-view-image > :first-child, svg, .muffin-view-background-color-brick'
  return [...stage.querySelectorAll(drawn)].flatMap(element => {
    const { color, fill, stroke, font, backgroundColor, visibility } = getComputedStyle(element)
    let [opacity, isScrolled] = [1, false]
    for (let each: Element | null = element; each && each !== stage; each = each.parentElement) {
      opacity *= Number(getComputedStyle(each).opacity)
      isScrolled ||= each.matches('.muffin-view-group-clip') && getComputedStyle(each).overflow !== 'visible'
    }
    if (opacity === 0 || visibility === 'hidden') return []
    const range = document.createRange()
    range.selectNodeContents(element)
    const isText = element.textContent?.trim() !== '' && element instanceof HTMLElement
    const { x, y, width, height, right, bottom } = (isText ? range : element).getBoundingClientRect()
    const undrawn = Number.parseFloat(element.querySelector('path')?.style.strokeDashoffset || '0')
    const path = element.querySelector('path')?.getAttribute('d')
    return {
      what: isText
        ? String(element.textContent)
        : `${element.localName} ${element.getAttribute('src')?.slice(0, 60) ?? path}`,
      look: [opacity.toFixed(2), undrawn, color, fill, stroke, font, backgroundColor].join(' '),
      rect: [x - frame.x, y - frame.y, width, height].map(length => length / scale),
      overflows: isText && !isScrolled && (x < frame.x || y < frame.y || right > frame.right || bottom > frame.bottom),
    }
  })
}
