/*
 * Runs the sheet layout in tests as one direct call. A repository gives its first sheet, and a
 * store, instruments and extensions are joined into a function from input to figure. Text sizes
 * are computed from character counts, so expected numbers can be worked out by hand. The measuring
 * functions share one form, a view and then a callback, and differ in line breaking and in when
 * they answer.
 */
import type { Repository } from '../../document/repository/elements'
import { Document } from '../../document/views/document'
import type { SheetView } from '../../document/views/sheetView'
import type { TextView } from '../../toolkit/view/viewRecord'
import { type InstrumentSources, resolveLayoutInstruments } from '../engine/instruments'
import type { LayoutInput } from '../engine/layoutInput'
import { type LayoutExtensions, mergeLayoutExtensions } from '../extensions/layoutExtensions'
import type { SheetFigure } from '../figures/sheetFigure'
import { makeReusabilityHelper, type ReusabilityHelper } from '../store/reusability'
import { plainTopicExtensions } from './plainTopics.fixture'
import { makeSheetLayout } from './sheetLayout'

export function sheetOf(repository: Repository): SheetView {
  const [sheet] = new Document(repository).sheets
  if (!sheet) throw new Error('The document has no sheet')
  return sheet
}

/**
 * An engine without its scheduler: lays out at once, with texts of 6 by 12 units a character, and all the time it needs.
 */
export function makeTestLayout(
  extensions: readonly LayoutExtensions[] = [],
  sources: Partial<InstrumentSources> = {},
): { readonly store: ReusabilityHelper; readonly layOut: (input: LayoutInput) => SheetFigure } {
  // The instruments and the layout share this store, and repeated calls of layOut keep using it.
  const store = makeReusabilityHelper()
  // The given sources are spread last and replace the defaults. The default clock stays at 0, so
  // no time limit is reached by it.
  const instruments = resolveLayoutInstruments(
    { measureText: measureByLength, performanceNow: () => 0, ...sources },
    store,
    () => {},
  )
  const layOut = makeSheetLayout(store, instruments, mergeLayoutExtensions([...extensions, plainTopicExtensions]))
  return { store, layOut }
}

/**
 * "Draft" at size 12 measures 30 by 12, and at size 24 it measures 60 by 24. A missing size counts
 * as 12.
 */
export const measureByLength: InstrumentSources['measureText'] = (view: TextView) => callback => {
  const length = view.content.reduce((sum, { text }) => sum + text.length, 0)
  const scale = (view.fontSize ?? 12) / 12
  callback({ width: 6 * scale * length, height: 12 * scale })
}

/** Measures the same, with lines that are broken between words where the view has a maximum width. */
export const measureWrapped: InstrumentSources['measureText'] = view => callback => {
  const scale = (view.fontSize ?? 12) / 12
  // A maximum width of 0 means no limit, just as a missing one does.
  const lettersOfLine = (view.maxWidth || Number.POSITIVE_INFINITY) / (6 * scale)
  // Starting with one empty line gives an empty text the height of a line.
  const lengths = [0]
  for (const word of view.content.flatMap(({ text }) => text.split(' '))) {
    const length = lengths.at(-1)!
    // With a maximum width of 60 at size 12, a line holds 10 letters. "paper bridge" needs 5 + 1 +
    // 6 = 12, so it becomes two lines and measures 36 by 24. A word longer than the line is kept
    // whole.
    if (length > 0 && length + 1 + word.length > lettersOfLine) lengths.push(word.length)
    else lengths[lengths.length - 1] = length + (length > 0 ? 1 : 0) + word.length
  }
  callback({ width: 6 * scale * Math.max(...lengths), height: 12 * scale * lengths.length })
}

/** Measures the same, but only when it is told to. */
export function measureTogether(): Required<Pick<InstrumentSources, 'measureText' | 'finishMeasuring'>> {
  const queue: (() => void)[] = []
  return {
    measureText: view => callback => void queue.push(() => measureByLength(view)(callback)),
    finishMeasuring: () => {
      // The queue is emptied before the callbacks run, so measurements they ask for wait for the
      // next call.
      for (const measure of queue.splice(0)) measure()
    },
  }
}
