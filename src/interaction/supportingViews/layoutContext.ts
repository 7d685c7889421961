import type { RunContext } from '../../layout/figures/runContext'
import type { RequestHandlingOptions } from '../handling/requestHandler'

type LayoutParts = Pick<
  RequestHandlingOptions,
  'sheetFigure' | 'layoutInput' | 'layoutInstruments' | 'layoutExtensions'
>

/** For running single steps of the layout over a finished figure; null where something that they need is missing. */
export function layoutContextOf({
  sheetFigure,
  layoutInput: input,
  layoutInstruments: instruments,
  layoutExtensions: extensions = {},
}: LayoutParts): RunContext | null {
  if (!sheetFigure || !input || !instruments) return null
  return { input, sheetFigure, instruments, extensions, outdatedSheetFigureRef: { current: sheetFigure } }
}
