import type { Observable } from 'rxjs'
import type { SheetFigure } from '../../layout/figures/sheetFigure'
import { publisher } from '../../toolkit/streams/streams'
import type { SendEvent } from '../hostEvents'
import type { FigureArrival } from './layout/figureArrival'

/** How far a sheet has come on its way to the screen. */
export interface DrawingProgress {
  /** True from the frame on in which the sheet was first seen. */
  readonly $inited: Observable<boolean>
  isInited(): boolean
  /** Calls back once, after the next drawing of a figure that has all it needs. Answers what cancels that. */
  startLastRenderedCallback(callback: () => void): () => void
}

/** `noteDrawing` is to be called in the frame after each drawing; the first call ends the host's waiting. */
export function makeDrawingProgress(
  figureArrival: Pick<FigureArrival<SheetFigure>, 'isAllLoaded' | 'expectAnother'>,
  send: SendEvent,
): DrawingProgress & { noteDrawing(): void } {
  const $inited = publisher(false)
  const lastRenderedCallbacks = new Set<() => void>()

  return {
    $inited,
    isInited: () => $inited.value,
    startLastRenderedCallback(callback) {
      figureArrival.expectAnother()
      lastRenderedCallbacks.add(callback)
      return () => void lastRenderedCallbacks.delete(callback)
    },
    noteDrawing() {
      if (figureArrival.isAllLoaded()) {
        const callbacks = [...lastRenderedCallbacks]
        lastRenderedCallbacks.clear()
        for (const callback of callbacks) callback()
      }
      if ($inited.value) return
      $inited.next(true)
      send('SheetFigurePending', { pending: false })
    },
  }
}
