/*
 * Gathers what editing reads about a matrix after its layout: the metadata and table of the topic
 * figure, joined by the places of all cells, drop targets, head backgrounds and two button places.
 * The other functions take such a record back from a topic's extended supplementaries and answer
 * with null or an empty list where there is none. Positions in the record are relative to the
 * topic, and matrixCellBoundsOf turns them into positions on the sheet.
 */
import { requireValue } from '../../basics/existence'
import { translate } from '../../basics/geometry/point'
import { bottomOf, type Rect, rightOf } from '../../basics/geometry/rect'
import type { SheetFigure } from '../../layout/figures/sheetFigure'
import type { TopicContext } from '../../layout/figures/topicContext'
import type { TopicFigure, TopicSupplementaries } from '../../layout/figures/topicFigure'
import type { GroupView } from '../../toolkit/view/viewRecord'
import { type SecondaryHeadDropTarget, secondaryHeadDropTargets } from './matrixDropping'
import type { MatrixMetadata } from './matrixMetadata'
import { type MatrixCellPlaces, type MatrixTable, placesOfMatrixCells } from './matrixTable'
import { isMatrix, type MatrixPaddings } from './matrixTopics'
import { type MatrixHeadBackground, matrixHeadBackgrounds } from './matrixViews'

/** All that editing needs to know about a matrix. Every position is relative to the matrix topic's anchor point. */
export interface MatrixSupplementaries
  extends MatrixMetadata,
    MatrixPaddings,
    MatrixCellPlaces,
    Omit<MatrixTable, 'boundsOfHeadById'> {
  readonly isColumnBased: boolean
  readonly lineWidth: number
  /** For secondary heads that are dragged to another place. */
  readonly secondaryHeadDropTargets: readonly SecondaryHeadDropTarget[]
  /** Of the leading head and the secondary heads. */
  readonly backgroundViewForCellById: ReadonlyMap<string, MatrixHeadBackground>
  /** Empty groups that show where the buttons go. */
  readonly addColumnButton: GroupView & Rect
  readonly addRowButton: GroupView & Rect
}

const BUTTON_SIZE = 32
const GAP_TO_BUTTON = 8

/**
 * Needs the finished layout factors and the table of the branch, so it can run only once the topic
 * is laid out.
 */
export function computeMatrixSupplementaries(context: TopicContext): MatrixSupplementaries {
  const { topicId, topicFigure } = context
  const { matrixMetadata, matrixPaddings, matrixLineWidth, isColumnBased = false } = topicFigure.layoutFactors
  const table = requireValue(topicFigure.branch.matrixTable)
  const metadata = requireValue(matrixMetadata)
  const leadingHead = requireValue(table.boundsOfHeadById.get(metadata.leadingHeadId))
  // The id joins the kind and the topic id, which keeps the two buttons of one matrix apart, and
  // those of different matrices too.
  const button = (kind: 'column' | 'row', x: number, y: number): GroupView & Rect => ({
    id: `matrix-plus-button:${kind}:${topicId}`,
    type: 'group',
    subviews: [],
    x,
    y,
    width: BUTTON_SIZE,
    height: BUTTON_SIZE,
  })
  // The buttons stand outside the table, in line with the leading head. With a table from (0, 0)
  // to (300, 120) and a leading head at (0, 30), the column button lies at (308, 30) and the row
  // button at (0, 128).
  return {
    ...metadata,
    ...requireValue(matrixPaddings),
    ...placesOfMatrixCells(metadata, table, isColumnBased),
    tableBounds: table.tableBounds,
    textViewForMatrixHeadById: table.textViewForMatrixHeadById,
    isColumnBased,
    lineWidth: requireValue(matrixLineWidth),
    secondaryHeadDropTargets: secondaryHeadDropTargets(context),
    backgroundViewForCellById: matrixHeadBackgrounds(context, metadata, table),
    addColumnButton: button('column', rightOf(table.tableBounds) + GAP_TO_BUTTON, leadingHead.y),
    addRowButton: button('row', leadingHead.x, bottomOf(table.tableBounds) + GAP_TO_BUTTON),
  }
}

/** Null for a topic that is no matrix. */
export function matrixSupplementariesFrom(topicFigure: TopicFigure | null | undefined): MatrixSupplementaries | null {
  return topicFigure && isMatrix(topicFigure) ? matrixRecordOf(topicFigure.supplementaries) : null
}

export function matrixRecordOf({
  extendedSupplementaries,
}: Pick<TopicSupplementaries, 'extendedSupplementaries'>): MatrixSupplementaries | null {
  return isMatrixSupplementaries(extendedSupplementaries) ? extendedSupplementaries : null
}

function isMatrixSupplementaries(value: unknown): value is MatrixSupplementaries {
  // The leading head's id comes with the metadata and serves as the mark of a matrix record. Null
  // has the type object as well and would make the in operator throw, so it is ruled out first.
  return typeof value === 'object' && value !== null && 'leadingHeadId' in value
}

/** Where the cells lie on the sheet, in the given order; unknown ones are left out. */
export function matrixCellBoundsOf(
  { topicFigureByTopicId }: Pick<SheetFigure, 'topicFigureByTopicId'>,
  matrixTopicId: string,
  cellIds: Iterable<string>,
): readonly { readonly cellId: string; readonly cellBounds: Rect }[] {
  const figure = topicFigureByTopicId.get(matrixTopicId)
  const matrix = matrixSupplementariesFrom(figure)
  if (!figure || !matrix) return []
  // An id without bounds adds an empty list, which flatMap drops, so the result can be shorter
  // than the input. Bounds at (10, 20) with the anchor at (100, 50) come out at (110, 70).
  return Array.from(cellIds).flatMap(cellId => {
    const bounds = matrix.boundsOfCellById.get(cellId)
    return bounds ? [{ cellId, cellBounds: translate(bounds, figure.anchorPoint) }] : []
  })
}
