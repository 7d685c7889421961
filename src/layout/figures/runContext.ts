import type { LayoutInstruments } from '../engine/instruments'
import type { LayoutInput } from '../engine/layoutInput'
import type { LayoutExtensions } from '../extensions/layoutExtensions'
import type { SheetFigure, SheetFigureView } from './sheetFigure'

/** What every computation of a run is given. Outside of runs, editing makes the same record over a finished figure. */
export interface RunContext {
  /** Reading a member makes the computation depend on that member alone. */
  readonly input: LayoutInput
  readonly sheetFigure: SheetFigureView
  readonly instruments: LayoutInstruments
  readonly extensions: LayoutExtensions
  /**
   * The figure of the previous run, for layouts that stay where they were; null outside of runs. Reading it makes
   * nothing depend on it. `complete` is the newest one that waited for nothing: null while the sheet opens, so that what
   * arrives late doesn't decide how it looks.
   */
  readonly outdatedSheetFigureRef: { readonly current: SheetFigure | null; readonly complete?: SheetFigure | null }
}

/** The context as the computations of one record see it: the record under construction is readable under its name. */
export type ContextWithRecord<Context, Key extends string, Values> = Context & { readonly [Name in Key]: Values }

/** Something of which each run has its own, made when it is first asked for and gone with the run. */
export function oneForEachRun<Value>(make: () => Value): (context: Pick<RunContext, 'sheetFigure'>) => Value {
  const values = new WeakMap<SheetFigureView, Value>()
  return ({ sheetFigure }) => {
    let value = values.get(sheetFigure)
    if (value === undefined) {
      value = make()
      values.set(sheetFigure, value)
    }
    return value
  }
}
