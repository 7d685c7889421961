import type { MatrixColumns } from '../../document/views/matrixColumns'
import type { SheetView } from '../../document/views/sheetView'
import { ExtensionProviders } from '../../document/vocabulary/extensionIds'
import type { SheetFigure } from '../../layout/figures/sheetFigure'
import { isMatrixContentCell, labelsOfMatrixCell } from '../../structures/matrix/matrixMetadata'
import { matrixSupplementariesFrom } from '../../structures/matrix/matrixSupplementaries'
import { isMatrixHead } from '../../structures/matrix/matrixTopics'
import { matrixColumnsExtensionFor } from '../../toolkit/vocabulary/topicContent/extensionContents'

const NO_COLUMNS: MatrixColumns = { secondaryColumns: [], leadingColumn: { labels: [] } }

/** Stores the secondary heads of a matrix in their order, or the labels of its leading head; what isn't given stays. */
export function updateMatrixColumns(
  sheet: SheetView,
  matrixTopicId: string,
  changes: Partial<MatrixColumns>,
): SheetView {
  const topic = sheet.query({ id: matrixTopicId })?.asTopic()
  if (!topic) return sheet
  const former = topic.matrix ?? NO_COLUMNS
  const columns: MatrixColumns = {
    secondaryColumns: changes.secondaryColumns ?? former.secondaryColumns,
    leadingColumn: changes.leadingColumn ?? former.leadingColumn,
  }
  return topic.asMutable().extensionBy(ExtensionProviders.Matrix, matrixColumnsExtensionFor(columns)).commit()
    .ownerSheet
}

/**
 * Gives topics that have joined a primary head beside another topic the labels of that topic's cell, so that they stand
 * in the same one. To be called with the figure of the sheet from before.
 */
export function inheritMatrixCellLabels(
  sheet: SheetView,
  parentTopicId: string,
  topicIds: readonly string[],
  previousFigure: Pick<SheetFigure, 'topicFigureByTopicId'> | null,
  { before, after }: { readonly before?: string | null; readonly after?: string | null } = {},
): SheetView {
  const labels = labelsOfCellWith(before ?? after ?? null, parentTopicId, previousFigure)
  if (!labels) return sheet
  const topics = sheet.queryList(topicIds.map(id => ({ id }))).asTopics()
  return topics?.asMutable().attrs({ labels }).commit().primaryOwnerSheet ?? sheet
}

function labelsOfCellWith(
  siblingId: string | null,
  parentTopicId: string,
  figure: Pick<SheetFigure, 'topicFigureByTopicId'> | null,
): readonly string[] | null {
  const head = figure?.topicFigureByTopicId.get(parentTopicId)
  if (siblingId === null || !head || !isMatrixHead(head)) return null
  const { parentTopicId: matrixTopicId } = head.modelAttributes
  const matrix = matrixSupplementariesFrom(
    matrixTopicId === null ? null : figure?.topicFigureByTopicId.get(matrixTopicId),
  )
  const cell = matrix?.cellById.get(matrix.ownerCellIdForTopicById.get(siblingId) ?? '')
  const secondaryHead = cell && isMatrixContentCell(cell) ? matrix?.cellById.get(cell.secondaryHeadId) : undefined
  return secondaryHead ? labelsOfMatrixCell(secondaryHead) : null
}
