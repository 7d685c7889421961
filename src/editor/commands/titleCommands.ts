import { requireValue } from '../../basics/existence'
import type { TextStyleFields, TitleSpan } from '../../document/repository/elements'
import type { SheetView } from '../../document/views/sheetView'
import { matrixHeadTitleEditTarget } from '../../editing/titles/matrixHeadTargets'
import { makeExecutorForCommittingTitleEditing } from '../../editing/titles/titleSteps'
import { plainTextOf } from '../../toolkit/text/textSpan'
import { execAction } from '../actions/actionTable'
import { execActionFrom } from '../actions/runOperations'
import { requireEditor } from '../pageState'
import { type HostRichText, type HostTextStyle, toRichText, toTopicTextStyle } from '../panels/richTexts'
import type { CommandHandlers } from './commandTable'

/** A title that was typed in the host's own interface. */
export interface HostTitle {
  /** The kind of selection that the thing makes. For "matrix-heads" the running edit is committed, and the rest unused. */
  readonly kind: 'topics' | 'relationships' | 'boundaries' | 'matrix-heads'
  readonly id: string
  /** Counts only without `richTexts`. */
  readonly title?: string
  readonly richTexts?: readonly HostRichText[] | null
  readonly defaultStyle?: HostTextStyle | null
}

export const titleCommands = {
  FinishEditingTitle() {
    execAction('FinishEditingTitle')
    // A host sends it before it saves: changes that go on, as in a note or by colleagues, must not hold back the former.
    requireEditor().flushContent()
  },
  ChangeTitle(change) {
    execActionFrom((value, options) => {
      if (!value.sheetFigure || !value.selection) return null
      if (change.kind === 'matrix-heads') {
        return makeExecutorForCommittingTitleEditing(matrixHeadTitleEditTarget)(value, options)
      }
      return () => ({ ...value, sheet: withTitle(value.sheet, change) ?? value.sheet })
    })
  },
} satisfies Partial<CommandHandlers>

/** Undefined where the sheet has no such thing. */
function withTitle(sheet: SheetView, change: HostTitle): SheetView | undefined {
  const found = sheet.query({ id: change.id })
  const attributes = titleAttributesOf(change)
  switch (change.kind) {
    case 'topics':
      return found
        ?.asTopic()
        ?.asMutable()
        .attrs({ ...attributes, titleUnedited: null })
        .commit().ownerSheet
    case 'relationships':
      return found?.asRelationship()?.asMutable().attrs(attributes).commit().ownerSheet
    case 'boundaries':
      return found?.asBoundary()?.asMutable().attrs(attributes).commit().ownerSheet
  }
}

function titleAttributesOf({
  title,
  richTexts,
  defaultStyle,
}: HostTitle): TextStyleFields & { readonly title: string; readonly attributedTitle: readonly TitleSpan[] } {
  const attributedTitle = (richTexts ?? []).map(toRichText)
  return {
    ...toTopicTextStyle(defaultStyle ?? {}),
    title: attributedTitle.length > 0 ? plainTextOf(attributedTitle) : requireValue(title),
    attributedTitle,
  }
}
