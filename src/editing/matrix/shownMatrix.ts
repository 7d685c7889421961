import type { SheetView } from '../../document/views/sheetView'
import type { TopicView } from '../../document/views/topicView'
import type { SheetFigure } from '../../layout/figures/sheetFigure'
import { isMatrixContentCell, labelsOfMatrixCell } from '../../structures/matrix/matrixMetadata'
import { type MatrixSupplementaries, matrixSupplementariesFrom } from '../../structures/matrix/matrixSupplementaries'
import { topicOf } from '../context/sheetChanges'

/** A matrix as it was laid out, with its topic as it is in the sheet. */
export type ShownMatrix = MatrixSupplementaries & { readonly topic: TopicView }

/** Null when the topic is gone or shows as no matrix. */
export function shownMatrixOf(
  sheet: SheetView,
  sheetFigure: SheetFigure | null | undefined,
  matrixTopicId: string,
): ShownMatrix | null {
  const topic = topicOf(sheet, matrixTopicId)
  const matrix = matrixSupplementariesFrom(sheetFigure?.topicFigureByTopicId.get(matrixTopicId))
  return topic && matrix && { ...matrix, topic }
}

export function labelsOfHead(matrix: MatrixSupplementaries, headId: string): readonly string[] {
  const cell = matrix.cellById.get(headId)
  return cell ? labelsOfMatrixCell(cell) : []
}

/** The topics in the cells of a head's row or column. */
export function topicsUnderHead(matrix: MatrixSupplementaries, headId: string): readonly string[] {
  return (matrix.contentCellsForHeadById.get(headId) ?? []).flatMap(cellId => {
    const cell = matrix.cellById.get(cellId)
    return cell && isMatrixContentCell(cell) ? cell.topics : []
  })
}
