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
