import type { LayoutExtensions } from '../extensions/layoutExtensions'
import type { SheetFigure } from '../figures/sheetFigure'
import { makeSheetLayout } from '../sheet/sheetLayout'
import type { ReusabilityHelper } from '../store/reusability'
import { type InstrumentSources, resolveLayoutInstruments } from './instruments'
import type { LayoutInput } from './layoutInput'

export interface LayoutEngine {
  /** Asks for a figure of this input. It is made after the current synchronous work; of several inputs the last counts. */
  readonly layout: (input: LayoutInput) => void
  /** Makes the run that is due at once, if there is one. */
  readonly flush: () => void
}

/**
 * Lays a sheet out again whenever it is asked to, and whenever something arrives that a run had to do without. Each
 * figure goes to the callback; a run that fails makes none. Where another engine shows the sheet already, maps keep the
 * sides that they have in its figure.
 */
export function makeLayoutEngine(
  layoutCallback: (figure: SheetFigure) => void,
  sources: InstrumentSources,
  extensions: LayoutExtensions = {},
  store: ReusabilityHelper,
  shownFigure: SheetFigure | null = null,
): LayoutEngine {
  let latestInput: LayoutInput | null = null
  let isScheduled = false
  let isRunning = false

  const requestRun = (): void => {
    // What arrives during a run is read by that very run.
    if (isScheduled || isRunning) return
    isScheduled = true
    instruments.defer(runOnce)
  }

  const runOnce = (): void => {
    if (!isScheduled) return
    isScheduled = false
    isRunning = true
    let figure: SheetFigure | null = null
    try {
      figure = instruments.guard(() => latestInput && runLayout(latestInput), null)
    } finally {
      isRunning = false
    }
    if (figure) layoutCallback(figure)
  }

  const instruments = resolveLayoutInstruments(sources, store, requestRun)
  const runLayout = makeSheetLayout(store, instruments, extensions, shownFigure)
  store.observeInvalidations(requestRun)

  return {
    flush: runOnce,
    layout(input) {
      latestInput = input
      instruments.refresh(input)
      requestRun()
    },
  }
}
