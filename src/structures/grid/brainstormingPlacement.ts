/*
 * Evens out the title heights of a brainstorming board and spaces its columns and notes. The
 * titles are compared row by row, the differences go into a map of insets by topic id, and the
 * grid code adds them to the title cells when it sizes the columns. Columns and notes get their
 * own room by growing the bounds of the layout that next() returns.
 */
import { insetsOf, zeroInsets } from '../../basics/geometry/insets'
import type { LayoutFactors } from '../../layout/figures/branch'
import type { RevisedLayoutContext, RevisedLayoutFactorsContext, TopicLayout } from '../../layout/figures/topicContext'
import { layoutWithGrownBounds, STICKY_NOTE_SPACING } from './gridPlacement'

const COLUMN_MIN_HEIGHT = 400
const COLUMN_MARGIN = 24
const NOTES_IN_ROW = 2

/** Gives the titles of all columns in one row of the board the same height, so that their notes begin side by side. */
export function coordinateBrainstormingLayoutFactors(
  { computedBranch, sheetFigure }: RevisedLayoutFactorsContext,
  next: () => LayoutFactors,
): LayoutFactors {
  const titles = Array.from(computedBranch().indicesOfCellForTopicById ?? [], ([topicId, { rowIndex }]) => ({
    topicId,
    rowIndex,
    height: sheetFigure.topicFigureByTopicId.get(topicId)?.node.nodeOuterBounds.height ?? 0,
  }))
  const heightsOfRows = new Map<number, number>()
  for (const { rowIndex, height } of titles) {
    heightsOfRows.set(rowIndex, Math.max(heightsOfRows.get(rowIndex) ?? 0, height))
  }
  // Each title gets what it lacks to the tallest one in its row: heights of 20 and 35 give bottom
  // insets of 15 and 0.
  return {
    ...next(),
    externalInsetsForBrainstormingLeafGridByTopicId: new Map(
      titles.map(({ topicId, rowIndex, height }) => [
        topicId,
        { ...zeroInsets, bottom: (heightsOfRows.get(rowIndex) ?? height) - height },
      ]),
    ),
  }
}

export function validateBrainstormingLayoutFactors(
  { computedLayoutFactors }: RevisedLayoutFactorsContext,
  next: () => LayoutFactors,
): LayoutFactors {
  const { externalInsetsForBrainstormingLeafGridByTopicId } = computedLayoutFactors()
  // The insets measured before are carried over and replace whatever next() holds under that key.
  return { ...next(), externalInsetsForBrainstormingLeafGridByTopicId }
}

export function layoutOfColumn({ topicFigure }: RevisedLayoutContext, next: () => TopicLayout): TopicLayout {
  const growth = insetsOf(topicFigure.viewAttributes.nodeBasePaddings.left + COLUMN_MARGIN)
  const layout = layoutWithGrownBounds(next(), growth)
  const { bounds } = layout.branch
  // The minimum includes the margin, as the bounds have already grown. A shorter column is
  // extended at its lower edge, because only the height changes.
  const height = Math.max(bounds.height, COLUMN_MIN_HEIGHT)
  return { ...layout, branch: { ...layout.branch, bounds: { ...bounds, height } } }
}

/** Nothing is added above the first notes of a column and below its last ones. */
export function layoutOfNote(
  { topicFigure, parentTopicFigure }: RevisedLayoutContext,
  next: () => TopicLayout,
): TopicLayout {
  const { topicIndex } = topicFigure.modelAttributes
  const countOfNotes = parentTopicFigure()?.viewAttributes.visibleChildrenTopics.length ?? 0
  // Of five notes, 0 and 1 get no room above and 3 and 4 none below: note 3 ends the second row
  // with an empty place under it.
  return layoutWithGrownBounds(next(), {
    ...zeroInsets,
    top: topicIndex < NOTES_IN_ROW ? 0 : STICKY_NOTE_SPACING,
    bottom: topicIndex >= countOfNotes - NOTES_IN_ROW ? 0 : STICKY_NOTE_SPACING,
  })
}
