/*
 * Pastes text into titles of boundaries, relationships, matrix heads and legend items. While such
 * a title is being edited, the text goes to the open editor through insertText and the context is
 * returned as it was. Otherwise the selected object gets a title edit, and the text is put into
 * that session instead of into the sheet. A clipboard without a title text leaves the context
 * alone.
 */
import type { EditContext } from '../../../editing/context/editContext'
import type { AsyncExecutorFactory } from '../../../editing/context/executor'
import { interrupted } from '../../../editing/titles/inPlaceEditing'
import { matrixHeadTitleEditTarget } from '../../../editing/titles/matrixHeadTargets'
import { boundaryTitleEditTarget, relationshipTitleEditTarget } from '../../../editing/titles/richTitleTargets'
import { isTextEditSessionOf, type TitleEditTarget } from '../../../editing/titles/titleEditTarget'
import { makeExecutorForStartingTitleEditingOnSelectedObject } from '../../../editing/titles/titleSteps'
import { spansWithStyleAttributes } from '../../../layout/style/text/textStyles'
import { getTitleText } from '../formats/clipboardItems'
import { richTextSpansFromClipboard } from '../formats/richTextFragments'
import type { PasteContext } from './pasteStrategy'

// These things have nothing but a title. Pasted text opens it, and replaces it when the edit is committed.

export const makeExecutorForPastingIntoBoundaries = pastingIntoTitle(boundaryTitleEditTarget, true)
export const makeExecutorForPastingIntoRelationships = pastingIntoTitle(relationshipTitleEditTarget, true)
/**
 * With false, the clipboard isn't asked for styles and the session gets no attributedText from the
 * paste.
 */
export const makeExecutorForPastingIntoMatrixHeads = pastingIntoTitle(matrixHeadTitleEditTarget, false)

/** Only by typing: an item of the legend can't be selected. */
export const makeExecutorForPastingIntoLegendItem: AsyncExecutorFactory<PasteContext> = context => {
  if (!isTextEditSessionOf(context.editSession, { editSessionSource: 'legend-item' })) return null
  return async ({ items, insertText }) => {
    const text = getTitleText(items)
    if (text !== undefined) insertText?.([{ text }])
    return context
  }
}

function pastingIntoTitle<Key, Model>(
  target: TitleEditTarget<Key, Model>,
  hasStyles: boolean,
): AsyncExecutorFactory<PasteContext> {
  // Made once for each kind of object and shared by the executors of that kind.
  const startEditing = makeExecutorForStartingTitleEditingOnSelectedObject(target)
  return (context, options) => {
    const isSelected = context.selection && target.getSelectionTargets(context.selection).length > 0
    if (!isSelected && !isTextEditSessionOf(context.editSession, target)) return null
    return async ({ items, insertText }): Promise<EditContext> => {
      const text = getTitleText(items)
      if (text === undefined) return context
      const spans = hasStyles ? richTextSpansFromClipboard(text, items) : [{ text }]
      if (insertText) {
        insertText(spans)
        return context
      }
      // An edit of something else is interrupted and its session cleared before the new one
      // starts. Starting can fail, so both the missing executor and a session of another kind end
      // in the unchanged context.
      const opened = startEditing({ ...interrupted(context, options), editSession: null }, options)?.()
      if (opened?.editSession?.kind !== 'text-edit') return context
      const runs = hasStyles && { attributedText: spansWithStyleAttributes(spans) }
      // Spreading false adds no key, so a title without styles keeps what startEditing had set.
      // The edited flag marks the session as changed although nobody has typed in it.
      return { ...opened, editSession: { ...opened.editSession, text, ...runs, edited: true } }
    }
  }
}
