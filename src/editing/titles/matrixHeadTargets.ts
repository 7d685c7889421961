/*
 * Lets the heads of a matrix be edited through the same steps as other titles. Opening joins a
 * head's labels into one line, and committing splits and sorts that line into labels again. Both
 * targets look the matrix up in the sheet figure, at the start and again at the commit. Renaming a
 * secondary head changes topics, columns and selection together, while the leading head changes
 * only its own column.
 */
import { joinTopicLabels, LabelSortOrder, sortTopicLabels, splitTopicLabels } from '../../document/vocabulary/labels'
import { identifierOfMatrixSecondaryHead } from '../../structures/matrix/matrixMetadata'
import { isMatrixHeadLocked } from '../context/lockedObjects'
import { updateTopics } from '../context/sheetChanges'
import type { TextEditSession } from '../context/textEditSession'
import { updateMatrixColumns } from '../matrix/matrixColumns'
import { labelsOfHead, type ShownMatrix, shownMatrixOf, topicsUnderHead } from '../matrix/shownMatrix'
import type { TitleEditTarget } from './titleEditTarget'

// The heads of a matrix are no objects of their own but sets of labels, edited as one line of plain text.

interface HeadKey {
  readonly matrixTopicId: string
  readonly id: string
}
type Head = HeadKey & { readonly labels: readonly string[]; readonly matrix: ShownMatrix }

const common = {
  checkEditPermission: ({ matrixTopicId, id }, _, lockedObjects) =>
    !isMatrixHeadLocked(matrixTopicId, id, lockedObjects),
  // Compares the text itself instead of the `edited` flag, so a head typed back to what it was
  // isn't written. Any other difference, even one of spacing, counts as an edit.
  checkTargetEdited: ({ labels }, { text }) => joinTopicLabels(labels) !== text,
} satisfies Partial<TitleEditTarget<HeadKey, Head>>

/** Renaming a head relabels every topic under it, and gives the head a new id. */
export const matrixHeadTitleEditTarget: TitleEditTarget<HeadKey, Head> = {
  ...common,
  editSessionSource: 'matrix-head',
  getTargetIdFromEditTarget: target =>
    target.kind === 'matrix-head' ? { matrixTopicId: target.matrixTopicId, id: target.secondaryHeadId } : null,
  getTargetIdFromEditSession: session =>
    session.source === 'matrix-head' ? { matrixTopicId: session.matrixTopicId, id: session.secondaryHeadId } : null,
  getSelectionTargets: selection =>
    selection.kind === 'matrix-heads'
      ? selection.secondaryHeads.map(id => ({ matrixTopicId: selection.matrixTopicId, id }))
      : [],
  // From the figure: the topic stores only those columns that were once moved, added or renamed.
  getTargetModel(key, { sheet }, { sheetFigure }) {
    const matrix = shownMatrixOf(sheet, sheetFigure, key.matrixTopicId)
    // If the head has disappeared from the matrix while it was being edited, there is no model,
    // and the commit ends the session without writing.
    return matrix?.secondaryHeads.includes(key.id) ? { ...key, matrix, labels: labelsOfHead(matrix, key.id) } : null
  },
  createStartingInPlaceEditingEditSession: ({ matrixTopicId, id, labels }) => ({
    kind: 'text-edit',
    source: 'matrix-head',
    matrixTopicId,
    secondaryHeadId: id,
    text: joinTopicLabels(labels),
  }),
  createEditSelection: ({ matrixTopicId, id }) => ({ kind: 'matrix-heads', matrixTopicId, secondaryHeads: [id] }),
  updateTargetModel({ matrixTopicId, id, matrix }, session, context, { language }) {
    const labels = typedLabels(session, language)
    // The topics are looked up under the old id in the matrix as it was before the change. Each
    // gets the whole typed list in place of its labels.
    const relabeled = updateTopics(context.sheet, topicsUnderHead(matrix, id), { labels })
    // Writes every shown column in the order shown, not just the renamed one, as the topic may not
    // have stored them all. Renaming the first of [old] and [other] to "x, 2" stores [2, x] and
    // [other].
    const secondaryColumns = matrix.secondaryHeads.map(head => ({
      labels: head === id ? labels : labelsOfHead(matrix, head),
    }))
    // The id is derived from the labels, so the selection has to move to the new one; the old id
    // no longer names a shown column.
    const secondaryHeads = [identifierOfMatrixSecondaryHead(matrixTopicId, labels)]
    return {
      ...context,
      sheet: updateMatrixColumns(relabeled, matrixTopicId, { secondaryColumns }),
      selection: { kind: 'matrix-heads', matrixTopicId, secondaryHeads },
    }
  },
}

export const matrixLeadingHeadTitleEditTarget: TitleEditTarget<HeadKey, Head> = {
  ...common,
  editSessionSource: 'matrix-leading-head',
  // A pointer target never leads to this head; it is opened from the selection.
  getTargetIdFromEditTarget: () => null,
  getTargetIdFromEditSession: session =>
    session.source === 'matrix-leading-head'
      ? { matrixTopicId: session.matrixTopicId, id: session.leadingHeadId }
      : null,
  getSelectionTargets: selection =>
    selection.kind === 'matrix-leading-head'
      ? [{ matrixTopicId: selection.matrixTopicId, id: selection.leadingHeadId }]
      : [],
  getTargetModel(key, { sheet }, { sheetFigure }) {
    const matrix = shownMatrixOf(sheet, sheetFigure, key.matrixTopicId)
    // A matrix that has stored no leading column yet opens with an empty text.
    return matrix && { ...key, matrix, labels: matrix.topic.matrix?.leadingColumn.labels ?? [] }
  },
  createStartingInPlaceEditingEditSession: ({ matrixTopicId, id, labels }) => ({
    kind: 'text-edit',
    source: 'matrix-leading-head',
    matrixTopicId,
    leadingHeadId: id,
    text: joinTopicLabels(labels),
  }),
  createEditSelection: ({ matrixTopicId, id }) => ({ kind: 'matrix-leading-head', matrixTopicId, leadingHeadId: id }),
  updateTargetModel({ matrixTopicId }, session, context, { language }) {
    const leadingColumn = { labels: typedLabels(session, language) }
    // No topic is relabeled here, and the head keeps its id, so the selection can stay as it is.
    return { ...context, sheet: updateMatrixColumns(context.sheet, matrixTopicId, { leadingColumn }) }
  },
}

/** In the order in which the layout puts a topic's labels, or the topics would not be found under their head. */
function typedLabels({ text }: TextEditSession, language: string | undefined): readonly string[] {
  // The language decides the order: "ä, z" becomes z, ä in Swedish but stays ä, z in German.
  return sortTopicLabels(splitTopicLabels(text), { sortOrder: LabelSortOrder.Auto, locales: language })
}
