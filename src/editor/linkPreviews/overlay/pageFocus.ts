import { filter, fromEvent, merge, type Subscription } from 'rxjs'
import { nonNullable } from '../../../toolkit/streams/streams'
import { $contiguousEditSession, $sheetCommand } from '../../pageState'
import type { FrameGuard } from './frameWatch'
import type { ItemView } from './itemView'
import { watchPagePresses } from './pagePresses'

/** The embedded pages of a sheet, each told by its item's key. */
export interface EmbeddedPages {
  isVideo(key: string): boolean
  isActive(key: string): boolean
  activeView(): ItemView | undefined
  /** Null for none. */
  activate(key: string | null): void
}

export interface PageFocus {
  guardOf(key: string): Omit<FrameGuard, 'onMisuse'>
  readonly watching: Subscription
}

/**
 * Sees to it that the right one has the keyboard: the page that was tapped last, the "active" one, until anything reaches
 * the map; then the map. A page that takes the focus all the same loses it again.
 */
export function watchPageFocus(sheetElement: HTMLElement, pages: EmbeddedPages, focusMap: () => void): PageFocus {
  const { isVideo, isActive, activeView, activate } = pages
  const presses = watchPagePresses(sheetElement)
  let nextWish: ReturnType<typeof setTimeout> | undefined
  /** Whether a page got the keys when the map lost them, and not the host or another program. */
  let isPageFocused = false

  /** What reaches the map was not meant for an embedded page, or that page would have got it. */
  function endUse(): void {
    presses.noteMapInput()
    if (document.activeElement?.matches('iframe') || activeView()) activate(null)
  }

  /**
   * The page in use can give the keys to the map by itself, where the next Backspace would delete its topic. After a
   * press in the map or a command it is no longer in use, and after Tab the browser moves the focus on.
   */
  function keepFocusInPage(): void {
    if (!activeView() || !isPageFocused) return
    // The browser is still moving the focus, and may only seem to heed the wish.
    clearTimeout(nextWish)
    nextWish = setTimeout(() => {
      if (document.activeElement?.matches('iframe')) activeView()?.focus()
      else endUse()
    })
    activeView()?.focus()
  }

  const watching = merge(
    // After the map, which may only now learn that the press before was a tap on an embed.
    fromEvent(sheetElement, 'pointerdown').pipe(filter(isForMap)),
    fromEvent(sheetElement, 'keydown', { capture: true }).pipe(filter(isForMap)),
    $sheetCommand,
    // What the host changes by a text or a slider of its own.
    $contiguousEditSession.pipe(nonNullable()),
  ).subscribe(endUse)
  watching.add(fromEvent(window, 'focus').subscribe(keepFocusInPage))
  // A page that has got the focus would lose it to the next wish, and so on without end.
  watching.add(
    fromEvent(window, 'blur').subscribe(() => {
      clearTimeout(nextWish)
      // The browser is still moving the focus.
      setTimeout(() => {
        isPageFocused = document.activeElement?.matches('iframe') === true
      })
    }),
  )

  return {
    watching,
    guardOf: key => ({
      canBePressed: () => isVideo(key),
      mayKeepFocus() {
        if (isActive(key)) return true
        // A video can be pressed at any time, and becomes the active page by that.
        if (!isVideo(key) || !presses.isLikely()) return false
        activate(key)
        return true
      },
      returnFocus() {
        const view = activeView()
        if (view) view.focus()
        else focusMap()
        // A video that was pressed without our knowing mustn't count as a thief.
        return !view || isVideo(key)
      },
    }),
  }
}

/**
 * The map also gets what is meant for a page: in Chromium the touches after a zoom by two fingers, and any key that comes
 * just when the page has given the focus away.
 */
const isForMap = ({ target }: Event) => !(target instanceof HTMLIFrameElement)
