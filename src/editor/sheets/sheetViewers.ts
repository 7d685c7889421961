import { filter, lastValueFrom, type Observable, ReplaySubject, Subscription, take, takeUntil, takeWhile } from 'rxjs'
import type { SheetFigure } from '../../layout/figures/sheetFigure'
import { nonNullable } from '../../toolkit/streams/streams'
import type { SendEvent } from '../hostEvents'
import type { PagePreviews } from '../linkPreviews/pagePreviews'
import { figureHasRuntimeLinkPreviews } from '../viewer/layout/exportFigures'
import { loadingTimeLimit } from '../viewer/layout/formulaTurns'
import type { SheetViewer } from '../viewer/sheetViewer'
import type { SheetManager } from './sheetManager'
import type { SheetState } from './sheetState'

/** What a viewer needs of the page. */
export interface ViewerPage {
  readonly send: SendEvent
  readonly linkPreviews: PagePreviews
}

export type CreateViewer = (sheetState: SheetState, sheetManager: SheetManager, page: ViewerPage) => SheetViewer

/** The viewers of the sheets that were opened. They lie on top of each other in the page, and only one shows. */
export interface SheetViewers {
  /** Each sheet once, when it has been drawn for the first time; who comes late hears of the earlier ones too. */
  readonly $drawnSheets: Observable<SheetState>
  switchActiveSheet(state: SheetState): void
  /**
   * A complete picture of any sheet, also of one that was never shown; after the time-out, in milliseconds, the best
   * there is. Null when there is none.
   */
  figureForExport(state: SheetState, timeout?: number): Promise<SheetFigure | null>
  dispose(): void
}

const shownClass = 'active'

export function makeSheetViewers(createViewer: (state: SheetState) => SheetViewer): SheetViewers {
  const viewers = new Map<string, SheetViewer>()
  const $drawnSheets = new ReplaySubject<SheetState>()
  const subscriptions = new Subscription()

  function viewerOf(state: SheetState): SheetViewer {
    const known = viewers.get(state.id)
    if (known) return known
    const viewer = createViewer(state)
    viewers.set(state.id, viewer)
    subscriptions.add(viewer.$inited.pipe(filter(Boolean), take(1)).subscribe(() => $drawnSheets.next(state)))
    return viewer
  }

  return {
    $drawnSheets,

    switchActiveSheet(state) {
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
          takeUntil(loadingTimeLimit(timeout)),
        )
        const figure = lastValueFrom(settled, { defaultValue: null })
        await viewer.runLayoutOnce()
        const first = await figure
        return first && figureHasRuntimeLinkPreviews(first) ? await viewer.figureForExport(timeout) : first
      } catch (error) {
        console.error('Error when preparing the picture of a sheet', error)
        return null
      }
    },

    dispose() {
      subscriptions.unsubscribe()
      for (const viewer of viewers.values()) {
        viewer.dispose()
        viewer.viewport.remove()
      }
      viewers.clear()
    },
  }
}
