import { isPointNear, type Point, translate } from '../../basics/geometry/point'
import { doRectsIntersect, isRectInside, rectOf } from '../../basics/geometry/rect'
import type { ViewportRequest } from '../../editing/context/editRequest'
import { rectOfLetterAtCaret } from '../text/textInputElement'

export interface ScrollingManager {
  /** Replaces a scroll that is under way. The duration is in milliseconds. */
  scrollTo(location: Point, options?: { readonly smooth?: boolean; readonly duration?: number }): void
  /**
   * To be called where somebody begins to move the view. Stops where the element is, and tells so: the metrics know only
   * where a smooth scroll was to end.
   */
  suspend(): void
  /**
   * To be called at each scroll of the element. Tells of those that the browser made by itself, as for a key, and takes
   * back those that a framed page asked for.
   */
  followScroll(): void
}

export function makeElementScrollingManager(
  element: Element,
  onViewportRequest: (request: ViewportRequest) => void,
): ScrollingManager {
  /** Where the metrics take the element to be; null before the first scroll. */
  let target: Point | null = null
  let latestScroll = 0
  let isGliding = false
  /** What had the focus when somebody last moved the view: from there he looks elsewhere. */
  let leftFocus: Element | null = null

  function scrollSmoothly(to: Point, duration: number, scroll: number): void {
    const window = element.ownerDocument.defaultView
    window?.requestAnimationFrame(start => {
      const from = scrollPositionOf(element)
      const step = (time: number) => {
        if (scroll !== latestScroll) return
        const progress = Math.min((time - start) / duration, 1)
        scrollElementTo(element, { x: from.x + (to.x - from.x) * progress, y: from.y + (to.y - from.y) * progress })
        if (progress < 1) window.requestAnimationFrame(step)
        else isGliding = false
      }
      window.requestAnimationFrame(step)
    })
  }

  function tellPosition(): void {
    if (!target) return
    const position = scrollPositionOf(element)
    // Elements scroll by whole pixels. Reporting the difference would add it up over the steps of a gesture.
    if (isPointNear(position, target, 1)) return
    target = position
    onViewportRequest({ kind: 'adaptToViewportLocationChange', viewportLocation: position })
  }

  function followScroll(): void {
    if (isGliding || !target) return
    if (isScrolledByFrame(element, target, leftFocus)) scrollElementTo(element, target)
    tellPosition()
  }

  return {
    scrollTo(location, { smooth = false, duration = 200 } = {}) {
      target = location
      latestScroll++
      isGliding = smooth
      if (smooth) scrollSmoothly(location, duration, latestScroll)
      else scrollElementTo(element, location)
    },
    suspend() {
      latestScroll++
      if (isGliding) tellPosition()
      // The browser tells of a scroll only with the next frame.
      else followScroll()
      isGliding = false
      leftFocus = element.ownerDocument.activeElement
    },
    followScroll,
  }
}

/**
 * Where a framed page shows something of its own, as the newest line of a chat, Chromium scrolls all around the frame as
 * well. For the person at the keys it scrolls only if the caret, or the page that has the focus, wasn't wholly in view.
 */
function isScrolledByFrame(element: Element, from: Point, leftFocus: Element | null): boolean {
  const position = scrollPositionOf(element)
  if (isPointNear(position, from, 1) || !element.querySelector('iframe')) return false
  const { activeElement } = element.ownerDocument
  if (!activeElement || activeElement === element || !element.contains(activeElement)) return true
  // A page that the pointer can't reach has taken the focus by itself, and loses it in a moment.
  const isOutOfReach = activeElement.matches('iframe') && getComputedStyle(activeElement).pointerEvents === 'none'
  if (activeElement === leftFocus || isOutOfReach) return true
  const view = element.getBoundingClientRect()
  const focused = rectOfLetterAtCaret(activeElement) ?? rectOf(activeElement.getBoundingClientRect())
  const former = translate(focused, position.x - from.x, position.y - from.y)
  return isRectInside(view, former) || !doRectsIntersect(view, focused)
}

export function scrollElementTo(element: Element, location: Point): void {
  element.scrollLeft = Math.round(location.x)
  element.scrollTop = Math.round(location.y)
}

export function scrollPositionOf(element: Element): Point {
  return { x: element.scrollLeft, y: element.scrollTop }
}
