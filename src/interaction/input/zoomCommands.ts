/*
 * Answers events of the window with viewport requests. A zoom event derives the new scale from the
 * current one and keeps the center of the visible area; the fitting event asks for the content
 * with a margin of 16. The function returned at the end removes the listeners again.
 */
import { insetsOf } from '../../basics/geometry/insets'
import { centerOf } from '../../basics/geometry/rect'
import { type ViewportMetrics, visibleAreaOf } from '../../toolkit/viewport/viewportMetrics'
import type { EventInterpreter } from './eventInterpretation'
import { scaleForZoomingIn, scaleForZoomingOut } from './zoomSteps'

const zoomEvents = [
  { name: 'zoomIn', scaleFrom: scaleForZoomingIn },
  { name: 'zoomOut', scaleFrom: scaleForZoomingOut },
  { name: 'zoomInit', scaleFrom: () => 1 },
] as const

/** The window's events "zoomIn", "zoomOut", "zoomInit" and "fitMapToViewport" act on the sheet that is shown. */
export function makeScaleScrollChangeInterpreter(
  isActiveSheet: () => boolean,
  currentMetrics: () => ViewportMetrics,
): EventInterpreter {
  return ({ window, observeEvents, onViewportRequest }) => {
    const stops = zoomEvents.map(({ name, scaleFrom }) =>
      observeEvents(window, [name], () => {
        // Asked at each event, not when listening starts, so the answer follows the sheet as it is
        // shown or hidden.
        if (!isActiveSheet()) return
        const metrics = currentMetrics()
        onViewportRequest({
          kind: 'centerOn',
          preferredVisibleAreaCenter: centerOf(visibleAreaOf(metrics)),
          preferredZoomScale: scaleFrom(metrics.zoomScale),
        })
      }),
    )
    const stopFitting = observeEvents(window, ['fitMapToViewport'], () => {
      if (isActiveSheet()) onViewportRequest({ kind: 'fitContent', margins: insetsOf(16) })
    })
    return () => {
      for (const stop of [...stops, stopFitting]) stop()
    }
  }
}
