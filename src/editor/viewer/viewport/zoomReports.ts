import { concat, delay, distinctUntilChanged, EMPTY, map, type Observable, of, switchMap } from 'rxjs'
import type { ViewportMetrics } from '../../../toolkit/viewport/viewportMetrics'
import type { HostEvents } from '../../hostEvents'

/** How long a zoom scale must stay for the zooming to count as ended, in milliseconds. */
const settlingTime = 400

/** What to tell the host: every change of the scale, and once more each scale at which the zooming ended. */
export function zoomReportsOf(
  $viewportMetrics: Observable<ViewportMetrics>,
): Observable<HostEvents['UpdateZoomScale']> {
  return $viewportMetrics.pipe(
    map(({ zoomScale }) => zoomScale),
    distinctUntilChanged(),
    switchMap((scale, index) =>
      concat(
        index === 0 ? EMPTY : of({ isZooming: true, scale }),
        of({ isZooming: false, scale }).pipe(delay(settlingTime)),
      ),
    ),
  )
}
