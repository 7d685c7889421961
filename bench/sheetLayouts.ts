import type { Document } from '../src/document/views/document'
import type { SheetView } from '../src/document/views/sheetView'
import { makeInstrumentSources } from '../src/editor/viewer/layout/instrumentSources'
import type { LayoutTools } from '../src/editor/viewer/layout/layoutTools'
import { resolveLayoutInstruments } from '../src/layout/engine/instruments'
import type { SheetFigure } from '../src/layout/figures/sheetFigure'
import { makeSheetLayout } from '../src/layout/sheet/sheetLayout'
import { makeReusabilityHelper, type ReusabilityHelper } from '../src/layout/store/reusability'
import { makeDefaultLayoutExtensions } from '../src/plugins/defaultLayoutExtensions'
import { sheetOf, withTitle } from './maps'
import { median, medianTime } from './row'

/** Lays out the versions of one sheet at once, with all that the editor lends to it. */
export interface SheetLayout {
  readonly layOut: (sheet: SheetView) => SheetFigure
  /** How many records the latest run has computed. */
  readonly countOfComputations: () => number
  /** What the page does in its spare time after a run. */
  readonly settle: () => void
  readonly tools: LayoutTools
}

const extensions = makeDefaultLayoutExtensions()

export function makeLayout(): SheetLayout {
  let count = 0
  const store = makeReusabilityHelper()
  const countingStore: ReusabilityHelper = {
    ...store,
    set(kind, key, valueOrCompute) {
      if (typeof valueOrCompute !== 'function') return store.set(kind, key, valueOrCompute)
      return store.set(kind, key, () => {
        count += 1
        return valueOrCompute()
      })
    },
  }
  const sources = makeInstrumentSources(document.body, { getSheets: () => [] })
  const instruments = resolveLayoutInstruments(sources, countingStore, () => {})
  const run = makeSheetLayout(countingStore, instruments, extensions)
  return {
    layOut(sheet) {
      count = 0
      return run({ sheet, language: 'en-US' })
    },
    countOfComputations: () => count,
    settle: () => void store.settle(),
    tools: { layoutInstruments: instruments, layoutExtensions: extensions },
  }
}

/** Fonts that load while a map is laid out for the first time would have it laid out again. */
export async function withFontsLoaded(layout: SheetLayout, sheet: SheetView): Promise<void> {
  while (layout.layOut(sheet).pendingTasks > 0) await new Promise(resolve => setTimeout(resolve, 10))
}

/** Each run with an engine of its own, which knows nothing of the map. */
export async function timeOfFirstFigure(map: Document): Promise<number> {
  const sheet = sheetOf(map)
  await withFontsLoaded(makeLayout(), sheet)
  return medianTime(makeLayout, layout => layout.layOut(sheet), { runs: 7 })
}

/** The time, and the number of computations, that a figure takes after each change of a map that was laid out before. */
export async function costOfChange(
  map: Document,
  change: (map: Document, step: number) => Document,
): Promise<{ readonly time: number; readonly computations: number }> {
  const layout = makeLayout()
  await withFontsLoaded(layout, sheetOf(map))
  let changed = map
  const counts: number[] = []
  const time = await medianTime(
    step => {
      layout.settle()
      changed = change(changed, step)
      return sheetOf(changed)
    },
    sheet => {
      layout.layOut(sheet)
      counts.push(layout.countOfComputations())
    },
    { runs: 21, warmUps: 10 },
  )
  return { time, computations: median(counts) }
}

/** Each step types another letter, as a person does. */
export const typeInto =
  (topicId: string) =>
  (map: Document, step: number): Document =>
    withTitle(map, topicId, `typed ${'letter by letter '.repeat(3).slice(0, step + 1)}`)
