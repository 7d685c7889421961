/*
 * Turns viewport requests into new states. Gesture requests are dealt with first, because they
 * alone read or replace the gesture session; the others go to `metricsAfter`, which picks the
 * matching function for the metrics and leaves the session as it was. A gesture has to be started
 * before its changes count, and its end keeps the metrics it reached. States are replaced, not
 * modified, so identity tells whether something changed.
 */
import type { ViewportRequest } from '../../../editing/context/editRequest'
import {
  transformFromViewport,
  type ViewportMetrics,
  viewportMetricsToCenterOn,
} from '../../../toolkit/viewport/viewportMetrics'
import {
  constrainZoomScale,
  makeViewportGestureSession,
  mutateViewportMetricsForGestureChange,
  type ViewportGestureSession,
  viewportMetricsToFitContent,
  viewportMetricsToRevealArea,
  viewportMetricsWithChangedContentBounds,
  viewportMetricsWithChangedViewportInsets,
  viewportMetricsWithChangedViewportLocation,
  viewportMetricsWithChangedViewportSize,
  type ZoomLimits,
} from './viewportChanges'

export interface ViewportState {
  readonly metrics: ViewportMetrics
  /** Null while nobody pans or pinches. */
  readonly gestureSession: ViewportGestureSession | null
}

/** Answers the state after a request; the very same state when the request changes nothing. */
export function makeViewportRequestHandler(
  limits: ZoomLimits,
): (state: ViewportState, request: ViewportRequest) => ViewportState {
  // Gesture requests are caught by the caller before they get here. A kind without a case of its
  // own gets its metrics back unchanged.
  function metricsAfter({ metrics }: ViewportState, request: ViewportRequest): ViewportMetrics {
    switch (request.kind) {
      case 'centerOn': {
        const { preferredVisibleAreaCenter, preferredZoomScale } = request
        // A missing scale, and also 0, means to keep the current one, which isn't limited again. A
        // given scale is: with limits of 0.2 to 5, 10 becomes 5.
        const scale = preferredZoomScale ? constrainZoomScale(preferredZoomScale, limits) : metrics.zoomScale
        return viewportMetricsToCenterOn(metrics, preferredVisibleAreaCenter, scale)
      }
      case 'adaptToContentBoundsChange':
        return viewportMetricsWithChangedContentBounds(metrics, request.contentBounds)
      case 'adaptToViewportSizeChange':
        return viewportMetricsWithChangedViewportSize(metrics, request.viewportSize)
      case 'adaptToViewportInsetsChange':
        // Unlike the two changes above, this one doesn't center again: the viewport stays where it
        // is, and a `reveal` has to follow if something got covered.
        return viewportMetricsWithChangedViewportInsets(metrics, request.viewportInsets)
      case 'adaptToViewportLocationChange':
        return viewportMetricsWithChangedViewportLocation(metrics, request.viewportLocation)
      case 'fitContent':
        return viewportMetricsToFitContent(metrics, request.margins, limits)
      case 'reveal': {
        // A reveal is computed in content coordinates. An area given in viewport coordinates is
        // converted with the metrics from before the move.
        const area = 'area' in request ? request.area : transformFromViewport(request.viewportArea, metrics)
        return viewportMetricsToRevealArea(metrics, area, request.constraintRatio)
      }
      default:
        return metrics
    }
  }

  return (state, request) => {
    const { metrics, gestureSession } = state
    switch (request.kind) {
      case 'startViewportGesture':
        // Starting again during a gesture replaces the session, with the content point now under
        // the pointer as the new anchor.
        return { metrics, gestureSession: makeViewportGestureSession(metrics, request.pointerLocation) }
      case 'changeViewportGesture': {
        if (!gestureSession) return state
        const { pointerLocation, magnifyingScale } = request
        // The content point and the scale from the start are kept, and `magnifyingScale` is
        // relative to them, not to the previous change. A gesture begun at scale 2 that reports
        // 1.5 and then 2 goes to 3 and then 4, not 6.
        const session = { ...gestureSession, pointerLocation, magnifyingScale }
        return {
          metrics: mutateViewportMetricsForGestureChange(metrics, limits, session),
          gestureSession: session,
        }
      }
      case 'endViewportGesture':
        return { metrics, gestureSession: null }
      default: {
        const changed = metricsAfter(state, request)
        // Compared by identity: a function that has nothing to change must hand back the metrics
        // it got, as a reveal beyond the reachable area does. A running gesture goes on when other
        // requests arrive in between.
        return changed === metrics ? state : { metrics: changed, gestureSession }
      }
    }
  }
}
