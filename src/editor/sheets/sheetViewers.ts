import { lastValueFrom, takeUntil, takeWhile, timer } from 'rxjs'
import type { SheetFigure } from '../../layout/figures/sheetFigure'
import { nonNullable } from '../../toolkit/streams/streams'
import type { SheetViewer } from '../viewer/sheetViewer'
import type { SheetManager } from './sheetManager'
import type { SheetState } from './sheetState'

export type CreateViewer = (sheetState: SheetState, sheetManager: SheetManager) => SheetViewer

/** The viewers of the sheets that were opened. They lie on top of each other in the page, and only one shows. */
export type SheetViewers = {
  show(state: SheetState): void
  /**
   * A complete picture of any sheet, also of one that was never shown; after the time-out, in milliseconds, the best
   * there is. Null when there is none.
   */
  figureForExport(state: SheetState, timeout?: number): Promise<SheetFigure | null>
  dispose(): void
}

const shownClass = 'active'

export function makeSheetViewers(sheetManager: SheetManager, createViewer: CreateViewer): SheetViewers {
  const viewers = new Map<string, SheetViewer>()

  function viewerOf(state: SheetState): SheetViewer {
    const viewer = viewers.get(state.id) ?? createViewer(state, sheetManager)
    viewers.set(state.id, viewer)
    return viewer
  }

  return {
    show(state) {
      const shown = viewerOf(state)
      for (const { viewport } of viewers.values()) viewport.classList.toggle(shownClass, viewport === shown.viewport)
      shown.viewport.focus()
    },

    async figureForExport(state, timeout = 5000) {
      try {
        const viewer = viewerOf(state)
        if (state.$sheetFigure.value) return await viewer.figureForExport(timeout)
        const settled = state.$sheetFigure.pipe(
          nonNullable(),
          takeWhile(({ pendingTasks }) => pendingTasks > 0, true),
          takeUntil(timer(timeout)),
        )
        const figure = lastValueFrom(settled, { defaultValue: null })
        await viewer.runLayoutOnce()
        return await figure
      } catch (error) {
        console.error('Error when preparing the picture of a sheet', error)
        return null
      }
    },

    dispose() {
      for (const viewer of viewers.values()) {
        viewer.dispose()
        viewer.viewport.remove()
      }
      viewers.clear()
    },
  }
}
