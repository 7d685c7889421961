import type { EventInterpreter } from './eventInterpretation'
import { makeWheelEventInterpreter } from './wheel'

/** Scrolls and zooms by the wheel, and keeps the web view from doing so by itself. */
export function makeBrowsingInterpreter(): EventInterpreter {
  return context => {
    const { window, viewport, observeEvents, textInputManager } = context
    const stopWheel = observeEvents(viewport, ['wheel'], makeWheelEventInterpreter(context), { passive: false })
    // Only WebKit zooms and scrolls pages by touches in spite of the touch-action style, and only it has this event.
    if (!('GestureEvent' in window)) return stopWheel
    const stopTouches = observeEvents(
      viewport,
      ['touchstart', 'touchmove'],
      event => {
        if (!textInputManager?.isActive()) event.preventDefault()
      },
      { passive: false },
    )
    return () => {
      stopWheel()
      stopTouches()
    }
  }
}
