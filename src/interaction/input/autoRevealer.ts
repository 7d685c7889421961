import type { Point } from '../../basics/geometry/point'
import type { ViewportRequest } from '../../editing/context/editRequest'

/** Keeps what is dragged in sight: the view goes on moving while the pointer is near its edge or beyond. */
export interface AutoRevealer {
  startReveal(viewportPoint: Point): void
  stopReveal(): void
}

export function makeAutoRevealer(window: Window, onViewportRequest: (request: ViewportRequest) => void): AutoRevealer {
  let latestStart = 0
  let isRevealing = false
  return {
    startReveal({ x, y }) {
      const request: ViewportRequest = {
        kind: 'reveal',
        viewportArea: { x, y, width: 0, height: 0 },
        constraintRatio: 0.12,
      }
      const start = ++latestStart
      isRevealing = true
      const step = () => {
        onViewportRequest(request)
        if (isRevealing && start === latestStart) window.requestAnimationFrame(step)
      }
      step()
    },
    stopReveal() {
      isRevealing = false
    },
  }
}
