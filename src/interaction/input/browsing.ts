import { hasChanges } from '../../basics/equality'
import type { Size } from '../../basics/geometry/size'
import type { EventInterpreter } from './eventInterpretation'
import { makeWheelEventInterpreter } from './wheel'

/** Scrolls and zooms by the wheel, and keeps the web view from doing so by itself where it can be kept from it. */
export function makeBrowsingInterpreter(): EventInterpreter {
  return context => {
    const { window, viewport, observeEvents, textInputManager, scrollingManager } = context
    const stops = [
      observeEvents(viewport, ['wheel'], makeWheelEventInterpreter(context), { passive: false }),
      observeEvents(viewport, ['scroll'], scrollingManager.followScroll, { passive: true }),
    ]
    // Only WebKit zooms and scrolls pages by touches in spite of the touch-action style, and only it has this event.
    if ('GestureEvent' in window) {
      const keepFromScrolling = (event: TouchEvent) => {
        if (!textInputManager?.isActive()) event.preventDefault()
      }
      stops.push(observeEvents(viewport, ['touchstart', 'touchmove'], keepFromScrolling, { passive: false }))
    }
    return () => {
      for (const stop of stops) stop()
    }
  }
}

/** The same for a viewport whose maker doesn't watch its size: that is reported too, as the window changes it. */
export function makeViewportBrowsingInterpreter(): EventInterpreter {
  return context => {
    const { window, viewport, observeEvents, onViewportRequest } = context
    let size = sizeOfElement(viewport)
    const reportSize = () => {
      const former = size
      size = sizeOfElement(viewport)
      if (hasChanges(size, former)) onViewportRequest({ kind: 'adaptToViewportSizeChange', viewportSize: size })
    }
    const stops = [makeBrowsingInterpreter()(context), observeEvents(window, ['resize'], reportSize, { passive: true })]
    return () => {
      for (const stop of stops) stop()
    }
  }
}

export function sizeOfElement(element: Element): Size {
  const { width, height } = element.getBoundingClientRect()
  return { width, height }
}
