/*
 * Turns the selection into a list of steps, each a function from one sheet to the next, and runs
 * them in a row as one change. A step exists only if it would change something in the current
 * sheet; with none left, the executor answers null.
 */
import type { SheetView } from '../../document/views/sheetView'
import type { SheetFigure } from '../../layout/figures/sheetFigure'
import { SHEET_STYLE_KEYS, type SheetStyleKey } from '../../toolkit/vocabulary/styleKeys'
import type { EditContext } from '../context/editContext'
import type { ExecutorFactory } from '../context/executor'
import { changingSheet } from '../titles/inPlaceEditing'
import { type StyledKind, styledSelectionOf } from './styledElements'
import { hasAnythingToReset, resetElements, type StyleReset } from './styleResets'

/** Takes their own style from the selected things, or from the sheet while nothing is selected. */
export const makeExecutorForResettingStyle: ExecutorFactory = (context, options) => {
  if (context.editSession || !options.sheetFigure) return null
  const steps = stepsFor(context, options.sheetFigure).filter(step => step !== null)
  if (steps.length === 0) return null
  // Each step gets the sheet that the one before it made, so that no earlier result is lost.
  return changingSheet(context, options, before => steps.reduce((sheet, step) => step(sheet), before))
}

/** Null where there is nothing to reset. */
type Step = ((sheet: SheetView) => SheetView) | null

function stepsFor({ sheet, selection }: EditContext, { topicFigureByTopicId }: SheetFigure): readonly Step[] {
  // The test looks at the sheet of the context, while the reset itself works on the sheet handed
  // to it later.
  const resetting = (kind: StyledKind, ids: readonly string[], ...names: readonly StyleReset[]): Step =>
    hasAnythingToReset(sheet, kind, ids, ...names) ? latest => resetElements(latest, kind, ids, ...names) : null

  if (!selection) return SHEET_STYLE_KEYS.map(key => clearingOfSheet(sheet, key))
  if (selection.kind === 'images') {
    // Images that are still loading or have failed are passed over, as are topics without a
    // figure.
    const loaded = selection.topics.filter(id => {
      const image = topicFigureByTopicId.get(id)?.viewAttributes
      return image && !image.isImageLoadingInProgress && !image.hasImageLoadingFailed
    })
    return [resetting('topic', loaded, 'imageStyle')]
  }
  const styled = styledSelectionOf(selection)
  if (!styled) return []
  const { kind, ids } = styled
  // Extended style and structure class are resets for topics, so the other kinds get the two
  // general ones.
  if (kind !== 'topic') return [resetting(kind, ids, 'style', 'titleSpans')]
  return [
    resetting('topic', ids, 'style', 'titleSpans', 'extendedStyle', 'structureClass'),
    resetting('summary', ids, 'style'),
    // The taper of the main lines looks like a style of the central topic.
    ids.includes(sheet.rootTopic.id) ? clearingOfSheet(sheet, 'lineTapered') : null,
  ]
}

/**
 * A value that is already null needs no step, which keeps an untouched sheet from counting as
 * resettable.
 */
function clearingOfSheet(sheet: SheetView, key: SheetStyleKey): Step {
  if (sheet[key] === null) return null
  return latest =>
    latest
      .asMutable()
      .attrs({ [key]: null })
      .commit()
}
