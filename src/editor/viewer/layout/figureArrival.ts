import { delayedSheetFigureObserver } from '../../../layout/engine/figurePublisher'
import type { SheetFigure } from '../../../layout/figures/sheetFigure'
import type { CancelFunction } from '../../../toolkit/async/callbackPromise'
import { delayedRunner } from '../../../toolkit/async/runners'
import { throttle } from '../../../toolkit/async/throttle'
import { loadingTimeLimit } from './formulaTurns'

/** So many pending loads make a first figure too incomplete for anything but a look at it. */
const previewThreshold = 2
/** In milliseconds. */
const previewInterval = 200
const publishingDelay = 50
/** Loads that have told nothing for so long may never end, and until a figure is published nobody can edit the map. */
const openingPatience = previewInterval + 1000
/** However steadily the loads end. */
const longestOpening = 10_000

export interface FigureArrival<Figure> {
  /** To be told every figure that the layout makes. */
  arrive(figure: Figure): void
  /** Whether the last figure that was published, or will be, has all that it needs. */
  isAllLoaded(): boolean
  /** Counts only figures that arrive from now on as complete. */
  expectAnother(): void
  dispose(): void
}

/**
 * Decides which figures are shown. While a sheet opens with many loads, only a preview is drawn now and then; later,
 * figures that still wait for something are published at a slower pace than complete ones, which are published at once.
 */
export function makeFigureArrival<Figure extends Pick<SheetFigure, 'pendingTasks'>>({
  isAwaited,
  publish,
  preview,
}: {
  /** Whether the person can't go on without the next figure, however incomplete it is. */
  isAwaited?(): boolean
  publish(figure: Figure): void
  preview(figure: Figure): void
}): FigureArrival<Figure> {
  let isAllLoaded = false
  let isOpening = true
  let startOfOpening: number | null = null
  let cancelPublishing: CancelFunction = () => {}
  let cancelOpening: CancelFunction = () => {}
  const sendPreview = throttle(preview, previewInterval)
  const publishLater = delayedRunner(globalThis, publishingDelay)
  const observe = delayedSheetFigureObserver(publish, callback => {
    cancelPublishing = publishLater(callback)
    return cancelPublishing
  })

  function show(figure: Figure): void {
    isOpening = false
    // For good: no preview may cover a figure that was published.
    sendPreview.cancel()
    isAllLoaded = figure.pendingTasks === 0
    observe(figure, isAwaited?.())
  }

  return {
    arrive(figure) {
      cancelOpening()
      startOfOpening ??= performance.now()
      const isLate = performance.now() - startOfOpening > longestOpening
      if (isOpening && !isLate && figure.pendingTasks > previewThreshold) {
        sendPreview(figure)
        const waiting = loadingTimeLimit(openingPatience).subscribe(() => show(figure))
        cancelOpening = () => waiting.unsubscribe()
      } else show(figure)
    },
    isAllLoaded: () => isAllLoaded,
    expectAnother() {
      isAllLoaded = false
    },
    dispose() {
      sendPreview.cancel()
      cancelOpening()
      cancelPublishing()
    },
  }
}
