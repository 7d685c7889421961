import type { CancelFunction } from '../../toolkit/async/callbackPromise'
import type { SheetFigure } from '../figures/sheetFigure'

/**
 * Hands a complete or an awaited figure on at once. While loads are pending, the newest figure is handed on at most
 * once per delay, so that pictures and fonts that arrive one by one don't redraw the sheet each.
 */
export function delayedSheetFigureObserver<Figure extends Pick<SheetFigure, 'pendingTasks'>>(
  publish: (figure: Figure) => void,
  runDelayed: (callback: () => void) => CancelFunction,
): (figure: Figure, isAwaited?: boolean) => void {
  let latest: Figure | null = null
  let cancelDelayed: CancelFunction | null = null

  return (figure, isAwaited = false) => {
    if (figure.pendingTasks === 0 || isAwaited) {
      cancelDelayed?.()
      cancelDelayed = null
      latest = null
      publish(figure)
      return
    }
    latest = figure
    cancelDelayed ??= runDelayed(() => {
      cancelDelayed = null
      const held = latest
      latest = null
      if (held) publish(held)
    })
  }
}
