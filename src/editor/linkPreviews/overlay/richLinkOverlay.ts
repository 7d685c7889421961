import {
  combineLatest,
  defer,
  distinctUntilChanged,
  fromEvent,
  map,
  type Observable,
  Subscription,
  startWith,
} from 'rxjs'
import type { Point } from '../../../basics/geometry/point'
import { bottomOf } from '../../../basics/geometry/rect'
import type { SheetFigure } from '../../../layout/figures/sheetFigure'
import { isBridgeIsolated } from '../../../toolkit/bridge/hostBridge'
import { type ViewportMetrics, visibleAreaOf } from '../../../toolkit/viewport/viewportMetrics'
import { $outlineVisible } from '../../pageState'
import { coverOf } from './covers'
import { embedCapacityForMemory, makeEmbedSlots } from './embedSlots'
import { type ItemView, makeItemView } from './itemView'
import { $richLinkOverlayConfig } from './overlayConfig'
import { computeOverlayItems, hitsItem, isRetryable, type OverlayItem } from './overlayItems'
import type { RichLinkOverlayLayer } from './overlayLayer'
import { type OverlayTaps, registerRichLinkOverlay } from './overlayTaps'
import { watchPageFocus } from './pageFocus'

export type RichLinkOverlay = OverlayTaps & { dispose(): void }

export interface RichLinkOverlayOptions {
  readonly sheetId: string
  readonly sheetElement: HTMLElement
  readonly layer: RichLinkOverlayLayer
  readonly $sheetFigure: Observable<SheetFigure>
  readonly $viewportMetrics: Observable<ViewportMetrics>
  readonly $isActiveSheet: Observable<boolean>
  /** Gives the keys to the map, or to the title that is edited there. */
  focusMap(): void
  retry(topicId: string): void
}

const $pageVisible = defer(() =>
  fromEvent(document, 'visibilitychange').pipe(
    startWith(null),
    map(() => document.visibilityState === 'visible'),
  ),
)

/** Covers the cards and embeds of a sheet that aren't ready, and runs a few embedded pages while the sheet is seen. */
export function createRichLinkOverlay(options: RichLinkOverlayOptions): RichLinkOverlay {
  const { sheetId, sheetElement, layer, $sheetFigure, $viewportMetrics, $isActiveSheet, focusMap, retry } = options
  // Without a token the host couldn't tell the messages of a framed page from those of the editor.
  const mayFrame = isBridgeIsolated()
  const slots = makeEmbedSlots()
  const views = new Map<string, ItemView>()
  /** Addresses of pages that have tried to act as the editor. */
  const barredUrls = new Set<string>()
  let items: readonly OverlayItem[] = []
  let metrics: ViewportMetrics | null = null
  let isSuspended = true

  function refresh(): void {
    const keys = new Set(items.map(({ key }) => key))
    // Before loading: the slot of an embed that is gone is free for the next one.
    slots.retain(keys)
    if (isSuspended) slots.releaseAll()
    else if (mayFrame && metrics) slots.autoLoad(keysOfNearbyPages(items, metrics))
    for (const [key, view] of views) {
      if (keys.has(key)) continue
      view.remove()
      views.delete(key)
    }
    for (const item of items) render(item)
  }

  function render(item: OverlayItem): void {
    const { key } = item
    const view =
      views.get(key) ??
      makeItemView(layer.contentElement, item.mode, url => ({
        ...pageFocus.guardOf(key),
        onMisuse: misuse => (misuse === 'escape' ? bar(url) : stop(key)),
      }))
    views.set(key, view)
    const frameUrl = slots.isLive(key) ? item.embedUrl : null
    view.render(item, {
      frameUrl,
      takesInput: item.media === 'video' || slots.isActive(key),
      takesKeys: slots.isActive(key),
      cover: coverOf(item, $richLinkOverlayConfig.value.strings, mayFrame && !frameUrl),
    })
  }

  const pageFocus = watchPageFocus(
    sheetElement,
    {
      isVideo: key => items.some(item => item.key === key && item.media === 'video'),
      isActive: slots.isActive,
      activeView: () => [...views].find(([key]) => slots.isActive(key))?.[1],
      activate(key) {
        slots.activate(key)
        refresh()
      },
    },
    focusMap,
  )

  const withoutBarredPage = (item: OverlayItem): OverlayItem =>
    item.embedUrl && barredUrls.has(item.embedUrl)
      ? { ...item, status: 'failed', failureCode: 'unsupported-embed-domain', embedUrl: null }
      : item

  function bar(url: string): void {
    barredUrls.add(url)
    items = items.map(withoutBarredPage)
    refresh()
  }

  function stop(key: string): void {
    slots.defer(key)
    refresh()
  }

  const itemAt = (point: Point) => items.filter(item => hitsItem(item, point)).at(-1)

  let pressedKey: string | null = null
  /** Awaits the browser's click, which ends a tap: a touch would go on into a page that has the pointer before. */
  let atClick: (() => void) | null = null
  /** The single tap that is told later doesn't start the page again: the person may be elsewhere by then. */
  let isStartedByClick = false
  const pressedItem = () => items.find(({ key }) => key === pressedKey)

  function startPressedPage(): boolean {
    const item = pressedItem()
    if (!item?.embedUrl || isSuspended || !mayFrame) return false
    slots.userLoad(item.key)
    slots.activate(item.key)
    refresh()
    return true
  }

  function enterPressedPage(): void {
    if (pressedKey !== null && startPressedPage()) views.get(pressedKey)?.focus()
  }

  const taps: OverlayTaps = {
    press(point) {
      pressedKey = itemAt(point)?.key ?? null
      atClick = null
      isStartedByClick = false
    },
    noteTap() {
      // The second click of two is to reach a page that runs, and not one that the first has only just started.
      atClick = () => {
        isStartedByClick = pressedKey !== null && slots.isLive(pressedKey) && startPressedPage()
      }
    },
    handleTap() {
      if (isStartedByClick) return true
      const item = pressedItem()
      if (!item || !isRetryable(item)) return startPressedPage()
      retry(item.topicId)
      return true
    },
    handleDoubleTap() {
      atClick = enterPressedPage
      return taps.handleTap() || Boolean(pressedItem()?.embedUrl)
    },
  }

  const subscriptions = new Subscription(registerRichLinkOverlay(sheetId, taps))
  subscriptions.add(pageFocus.watching)
  subscriptions.add(
    fromEvent(sheetElement, 'click').subscribe(() => {
      atClick?.()
      atClick = null
    }),
  )
  subscriptions.add(
    $sheetFigure.pipe(distinctUntilChanged()).subscribe(figure => {
      items = computeOverlayItems(figure, location.origin).map(withoutBarredPage)
      refresh()
    }),
  )
  subscriptions.add(
    $viewportMetrics.subscribe(next => {
      metrics = next
      layer.updateForMetricsChange(next)
      if (!isSuspended) refresh()
    }),
  )
  subscriptions.add(
    combineLatest([$isActiveSheet, $outlineVisible, $pageVisible])
      .pipe(
        map(([isActive, isOutlineVisible, isPageVisible]) => !isActive || isOutlineVisible || !isPageVisible),
        distinctUntilChanged(),
      )
      .subscribe(isUnseen => {
        isSuspended = isUnseen
        refresh()
      }),
  )
  subscriptions.add(
    $richLinkOverlayConfig.subscribe(({ totalMemoryBytes }) => {
      slots.setCapacity(embedCapacityForMemory(totalMemoryBytes))
      refresh()
    }),
  )

  return {
    ...taps,
    dispose() {
      subscriptions.unsubscribe()
      items = []
      refresh()
    },
  }
}

/** Pages within a screen's height above or below what is seen. A video never starts by itself. */
function keysOfNearbyPages(items: readonly OverlayItem[], metrics: ViewportMetrics): readonly string[] {
  const area = visibleAreaOf(metrics)
  const [top, bottom] = [area.y - area.height, bottomOf(area) + area.height]
  return items
    .filter(({ embedUrl, media, bounds }) => embedUrl && media === 'web' && bounds.y < bottom && bottomOf(bounds) > top)
    .map(({ key }) => key)
}
