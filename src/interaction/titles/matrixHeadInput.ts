/*
 * Places the text input over a head cell of a matrix, either waiting over a selected head or
 * active over an edited one. Both composers find the head from the session or the selection and
 * hand it to inputOverHead, where a null text stands for waiting. For an edited head the cell is
 * measured and drawn anew above the matrix, and the drawn title and background are hidden beneath
 * it.
 */
import { filterNonNullable } from '../../basics/existence'
import { inset, invertInsets } from '../../basics/geometry/insets'
import { translate } from '../../basics/geometry/point'
import { unionOfRects } from '../../basics/geometry/rect'
import { topicFigureContext } from '../../layout/figures/topicContext'
import { matrixSupplementariesFrom } from '../../structures/matrix/matrixSupplementaries'
import { makeMatrixCellBackgroundView } from '../../structures/matrix/matrixViews'
import type { SupportingViews } from '../handling/supportingViews'
import { defaultOutlineViewConfiguration, makeOutlineViewFactory } from '../supportingViews/outlines'
import { opacityPatchOf } from '../supportingViews/previews'
import {
  standbyInputOver,
  type TextInputComposerInput,
  type TextInputViewComposer,
  textInputViewFor,
  titleSessionOf,
  withIdPrefix,
} from './editingViews'

export function makeTextInputViewComposerForMatrixHead(): TextInputViewComposer {
  return input => {
    const session = titleSessionOf(input, 'matrix-head')
    // The session goes before the selection, so the input stays with the edited head whatever is
    // selected.
    if (session) return inputOverHead(input, session.matrixTopicId, session.secondaryHeadId, session.text)
    const { selection } = input
    // Of several selected heads the first gets the input; an empty list gives none.
    if (selection?.kind !== 'matrix-heads' || selection.secondaryHeads[0] === undefined) return null
    return inputOverHead(input, selection.matrixTopicId, selection.secondaryHeads[0], null)
  }
}

export function makeTextInputViewComposerForMatrixLeadingHead(): TextInputViewComposer {
  return input => {
    const session = titleSessionOf(input, 'matrix-leading-head')
    const head = session ?? (input.selection?.kind === 'matrix-leading-head' ? input.selection : null)
    // Just a missing session gives null here. A session with an emptied text still counts as
    // editing, as inputOverHead compares with null.
    return head && inputOverHead(input, head.matrixTopicId, head.leadingHeadId, session?.text ?? null)
  }
}

/** Without a text the input only waits. With one, the head's cell grows over its neighbors to hold it. */
function inputOverHead(
  { sheetFigure, context, outlineScale }: TextInputComposerInput,
  matrixTopicId: string,
  headId: string,
  text: string | null,
): Partial<SupportingViews> | null {
  const figure = sheetFigure.topicFigureByTopicId.get(matrixTopicId)
  const matrix = matrixSupplementariesFrom(figure)
  const textView = matrix?.textViewForMatrixHeadById.get(headId)
  const cellBounds = matrix?.boundsOfCellById.get(headId)
  if (!figure || !matrix || !textView || !cellBounds) return null
  // Text view and cell bounds are relative to the topic figure; its anchor point brings them to
  // the place on the sheet.
  const { x, y } = translate(textView, figure.anchorPoint)
  if (text === null) return standbyInputOver(textView, { x, y })

  const typed = { ...textView, content: [{ text }] }
  const { width, height } = textInputViewFor(typed, textView, 0, context.instruments.measureText)
  const textRect = { x, y, width, height }
  // The cell never shrinks below its drawn bounds. If it spans 0 to 100 and the text starts at 20,
  // is 90 wide and has a right padding of 5, the cell ends at 115.
  const cellRect = unionOfRects(
    translate(cellBounds, figure.anchorPoint),
    inset(textRect, invertInsets(matrix.headPaddings)),
  )
  const background = matrix.backgroundViewForCellById.get(headId)
  const matrixContext = topicFigureContext(context, matrixTopicId)
  const grownBackground =
    background &&
    makeMatrixCellBackgroundView(matrixContext, headId, cellRect, background.fillColor, background.lineWidth)
  const outlineOf = makeOutlineViewFactory(defaultOutlineViewConfiguration(), outlineScale)
  // The new background gets an id of its own, so that the patch on the old one doesn't hide it
  // too. A cell without a background just gets the outline.
  return {
    views: filterNonNullable([
      grownBackground && withIdPrefix('preview_', grownBackground),
      outlineOf(`matrix-head-selection:${headId}`, cellRect),
    ]),
    patches: filterNonNullable([textView, background?.view]).map(view => opacityPatchOf(view, 0)),
    textInputView: { ...typed, ...textRect, id: `editing_${textView.id}`, maxWidth: null, active: true },
  }
}
