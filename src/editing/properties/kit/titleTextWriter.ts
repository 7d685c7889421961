import { isStructurallyEqual } from '../../../basics/equality'
import type { TitleSpan } from '../../../document/repository/elements'
import type { SheetView } from '../../../document/views/sheetView'
import {
  spansWithStyleAttributes,
  type TextStyle,
  textAttributesFromStyle,
  textAttributesFromTitleView,
  textSpansForTitle,
} from '../../../layout/style/text/textStyles'
import { applySpanAttributes } from '../../../toolkit/text/spanNormalizing'
import { isCollapsedTextRange, textSpansByApplyingAttributes } from '../../../toolkit/text/textRange'
import { plainTextOf, type TextAttributes } from '../../../toolkit/text/textSpan'
import { textSelectionOfEditSession } from '../../context/textEditSession'
import { type ElementKind, withAttributes } from './elementKinds'
import { type ChangeDescriber, makeCollectionChangeDescriber } from './propertyComputer'

export type TitleOwner = 'topic' | 'boundary' | 'relationship' | 'zone'

export type TitleAttributes = TextStyle & {
  readonly attributedTitle?: readonly TitleSpan[]
  readonly titleUnedited?: null
}

/** What a value makes of a text that has the given attributes of its own; null for a value that isn't accepted. */
export type TextStyleOf<Figure, Value> = (value: Value, figure: Figure, own: TextAttributes) => TextStyle | null

/**
 * Writes how a title looks: into the running edit of such a title if there is one, else into the element and all the
 * runs of its title.
 */
export function makeTitleTextAttributeWriter<Figure, Value>(
  owner: TitleOwner,
  kind: ElementKind<Figure, TitleAttributes>,
  styleOf: TextStyleOf<Figure, Value>,
  allowed: (figure: Figure) => boolean = () => true,
): ChangeDescriber<Figure, Value> {
  return makeCollectionChangeDescriber(figures => {
    if (!figures.every(allowed)) return null
    return (value, context, { typingAttributes, applyTextAttributes, isViewingTextSession }) => {
      const { sheet, editSession } = context
      const isEditing = editSession?.kind === 'text-edit' && editSession.source === `${owner}-title`
      // The figure may still show the title without the line under or through it that was set a moment ago.
      const decorationOf = (figure: Figure) => {
        const { textDecoration } = titledElementOf(sheet, kind.idOf(figure)) ?? {}
        return textDecoration ? textAttributesFromStyle({ textDecoration }) : {}
      }
      const changeOfRuns = (figure: Figure) => {
        const decoration = decorationOf(figure)
        return (run: TextAttributes) => textAttributesFromStyle(styleOf(value, figure, { ...decoration, ...run }) ?? {})
      }

      if (isEditing && applyTextAttributes) {
        for (const figure of figures) applyTextAttributes(changeOfRuns(figure))
        return context
      }

      const range = isEditing && isViewingTextSession ? textSelectionOfEditSession(editSession) : null
      if (range && !isCollapsedTextRange(range)) {
        const changed = withAttributes(context, kind, figures, figure => {
          const { runs } = storedTitleOf(sheet, kind.idOf(figure))
          const attributedTitle = spansWithStyleAttributes(
            textSpansByApplyingAttributes(runs, range, changeOfRuns(figure)),
          )
          if (isStructurallyEqual(attributedTitle, spansWithStyleAttributes(runs))) return null
          return { attributedTitle, ...(owner === 'topic' && { titleUnedited: null }) }
        })
        return changed === context ? context : { ...changed, editSession: null }
      }

      return withAttributes(context, kind, figures, figure => {
        const style = styleOf(value, figure, { ...decorationOf(figure), ...typingAttributes })
        if (!style) return null
        const { title, runs } = storedTitleOf(sheet, kind.idOf(figure))
        const changed = applySpanAttributes(runs, textAttributesFromStyle(style), changeOfRuns(figure))
        if (title === plainTextOf(changed)) return { ...style, attributedTitle: spansWithStyleAttributes(changed) }
        return Object.values(style).some(stored => stored !== null && stored !== undefined) ? style : null
      })
    }
  })
}

/** From the sheet: the figure may still show the title before the last edit. */
function storedTitleOf(sheet: SheetView, id: string) {
  const element = titledElementOf(sheet, id)
  const title = element?.title ?? null
  return { title, runs: textSpansForTitle(element?.attributedTitle ?? [], title).map(textAttributesFromTitleView) }
}

function titledElementOf(sheet: SheetView, id: string) {
  const found = sheet.query({ id })
  return found?.asTopic() ?? found?.asBoundary() ?? found?.asRelationship() ?? found?.asZone()
}
