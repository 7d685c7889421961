import type { Point } from '../../basics/geometry/point'
import { type Size, sizeOf } from '../../basics/geometry/size'
import type { TextEditSession } from '../../editing/context/textEditSession'
import type { LayoutInstruments } from '../../layout/engine/instruments'
import type { RunContext } from '../../layout/figures/runContext'
import type { SheetFigure } from '../../layout/figures/sheetFigure'
import { ensureVisibleTextContent } from '../../toolkit/text/textSpan'
import type { TextView, ViewRecord } from '../../toolkit/view/viewRecord'
import { mapViewTree } from '../../toolkit/view/viewTree'
import type { ComposerInput, SupportingViews } from '../handling/supportingViews'
import type { TextInputView } from '../text/textInputView'

// While a title is typed the sheet stays as it is. The drawn title is hidden, its surroundings are drawn anew above the
// map around the typed text, and the text itself is shown by the text input alone.

/** Places the text input over one kind of title; null while no such title is edited or selected. */
export type TextInputViewComposer = (input: TextInputComposerInput) => Partial<SupportingViews> | null

export type TextInputComposerInput = ComposerInput & {
  readonly sheetFigure: SheetFigure
  /** For laying out single views over the finished figure. */
  readonly context: RunContext
  /** By which outlines keep their size on the screen. */
  readonly outlineScale: number
}

/** The running session, if it edits that kind of title. */
export function titleSessionOf<Source extends TextEditSession['source']>(
  { editSession }: Pick<ComposerInput, 'editSession'>,
  source: Source,
): (TextEditSession & { readonly source: Source }) | null {
  const isOfSource = (session: TextEditSession): session is TextEditSession & { readonly source: Source } =>
    session.source === source
  return editSession?.kind === 'text-edit' && isOfSource(editSession) ? editSession : null
}

/** The unseen input over the title of a selected object. The first key lands in it, before there is a session. */
export function standbyInputOver(titleView: TextView & Size, { x, y }: Point): Partial<SupportingViews> {
  return { textInputView: { ...titleView, x, y, content: [{ text: '' }], active: false } }
}

/** Measures an edited text. It never gets smaller than the title that the edit started from. */
export function textInputViewFor(
  view: TextView,
  minimumSize: Size,
  minimumWidth: number,
  measure: LayoutInstruments['measureText'],
): Omit<TextInputView, 'x' | 'y' | 'active'> {
  const { width, height } = measure(ensureVisibleTextContent(view), sizeOf(minimumSize))
  return {
    ...view,
    id: `$input$:${view.id}`,
    width: Math.max(minimumSize.width, width, minimumWidth),
    height: Math.max(minimumSize.height, height),
    minimumWidth: 0,
    readonly: false,
  }
}

/** A copy that can be drawn while the view itself is. */
export function withIdPrefix(prefix: string, view: ViewRecord): ViewRecord {
  return mapViewTree(view, each => ({ ...each, id: prefix + each.id }))
}
