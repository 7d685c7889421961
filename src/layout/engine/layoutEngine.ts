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
  /** Whether a run has been asked for and not made yet. It may have been put off until fonts have come. */
  let isDue = false
  let isScheduled = false
  let isRunning = false

  const requestRun = (): void => {
    // What arrives during a run is read by that very run.
    if (isRunning) return
    isDue = true
    if (isScheduled) return
    isScheduled = true
    instruments.defer(() => {
      isScheduled = false
      runOnce(true)
    })
  }

  const runOnce = (mayWaitForFonts: boolean): void => {
    if (!isDue) return
    isDue = false
    isRunning = true
    let figure: SheetFigure | null = null
    try {
      figure = instruments.guard(() => {
        if (!latestInput) return null
        const made = runLayout(latestInput, mayWaitForFonts)
        isDue = made === null
        return made
      }, null)
    } finally {
      isRunning = false
    }
    if (figure) layoutCallback(figure)
  }

  const instruments = resolveLayoutInstruments(sources, store, requestRun)
  const runLayout = makeSheetLayout(store, instruments, extensions, shownFigure)
  store.observeInvalidations(requestRun)

  return {
    flush: () => runOnce(false),
    layout(input) {
      latestInput = input
      instruments.refresh(input)
      requestRun()
    },
  }
}
