import { requireValue } from '../../basics/existence'
import type { Insets } from '../../basics/geometry/insets'
import { type Point, translate } from '../../basics/geometry/point'
import { centerOf, type Rect, rectOf } from '../../basics/geometry/rect'
import { expandSize, type Size, sizeOf } from '../../basics/geometry/size'
import type { TopicContext } from '../../layout/figures/topicContext'
import { TextAlignment } from '../../toolkit/text/textEnums'
import type { TextView } from '../../toolkit/view/viewRecord'
import { TopicClass } from '../../toolkit/vocabulary/topicClass'
import type { CellSides } from '../tables/cellBorder'
import { type CellIndices, layoutTableGrid } from '../tables/tableGrid'
import { isMatrixPrimaryHead, labelsOfMatrixCell, type MatrixMetadata } from './matrixMetadata'

/** The text of a head that is no topic, in its place. */
export type MatrixHeadTextView = TextView & Rect

/**
 * The title and the heads of a matrix, in the coordinates of the matrix topic. The content cells, of which there may be
 * thousands, follow from them: each lies where two heads cross.
 */
export interface MatrixTable {
  readonly tableBounds: Rect
  /** Of the title's cell too. */
  readonly boundsOfHeadById: ReadonlyMap<string, Rect>
  readonly textViewForMatrixHeadById: ReadonlyMap<string, MatrixHeadTextView>
}

/** Every cell of a matrix, row by row. */
export interface MatrixCellPlaces {
  readonly boundsOfCellById: ReadonlyMap<string, Rect>
  readonly indicesOfCellById: ReadonlyMap<string, CellIndices>
}

/**
 * The row, or column, of one primary head. Everything is told from the head's own cell, so that it stays as it is where
 * the whole row moves.
 */
export interface MatrixHeadCells {
  readonly headCell: Size & CellSides
  /** By their ids, in the order of the secondary heads; the offsets lead from corner to corner. */
  readonly contentCells: ReadonlyMap<string, MatrixHeadContentCell>
}

type MatrixHeadContentCell = Size & CellSides & { readonly offset: Point }

export interface MatrixContentSizes {
  readonly titleSize: Size
  /** Of a primary head, its node. */
  readonly sizeOfHeadTopic: (topicId: string) => Size
  /** What the topics in each of its cells need, by the id of the secondary head. */
  readonly contentSizesOfHeadTopic: (topicId: string) => ReadonlyMap<string, Size>
}

export interface MatrixTableOptions {
  readonly isColumnBased: boolean
  readonly lineWidth: number
  readonly headPaddings: Insets
  /** The title's cell gets the same centre. */
  readonly titleRect: Rect
}

export function layoutMatrixTable(
  metadata: MatrixMetadata,
  headTexts: ReadonlyMap<string, TextView & Size>,
  sizes: MatrixContentSizes,
  { isColumnBased, lineWidth, headPaddings, titleRect }: MatrixTableOptions,
): MatrixTable {
  const { titleCellId, leadingHeadId } = metadata
  const { columnHeads, rowHeads } = headsBySide(metadata, isColumnBased)
  const textSizes = new Map(Array.from(headTexts, ([id, view]) => [id, expandSize(sizeOf(view), headPaddings)]))
  const headSizes = headSizesWithContents(metadata, textSizes, sizes, isColumnBased)
  const headCell = (id: string) => ({ id, contentSize: requireValue(headSizes.get(id)) })
  const rows = [
    [{ id: titleCellId, columnSpan: 1 + columnHeads.length, contentSize: sizes.titleSize }],
    [leadingHeadId, ...columnHeads].map(headCell),
    ...rowHeads.map(id => [headCell(id)]),
  ]
  const grid = layoutTableGrid({ rows: rows.map(cells => ({ cells })) }, { lineWidth })

  const titleCell = requireValue(grid.cells[0])
  const titleCenter = centerOf(titleRect)
  const cellCenter = centerOf(titleCell)
  const origin = { x: titleCenter.x - cellCenter.x, y: titleCenter.y - cellCenter.y }
  const boundsOfHeadById = new Map(grid.cells.map(placed => [placed.cell.id, translate(rectOf(placed), origin)]))
  return {
    tableBounds: { ...origin, width: grid.width, height: grid.height },
    boundsOfHeadById,
    textViewForMatrixHeadById: new Map(
      Array.from(headTexts, ([id, view]) => [
        id,
        { ...view, ...placeOfHeadText(view, requireValue(boundsOfHeadById.get(id)), headPaddings) },
      ]),
    ),
  }
}

/** Below the title stands a row of heads, which begins with the leading head; every further row begins with its own. */
function headsBySide({ primaryHeads, secondaryHeads }: MatrixMetadata, isColumnBased: boolean) {
  return isColumnBased
    ? { columnHeads: primaryHeads, rowHeads: secondaryHeads }
    : { columnHeads: secondaryHeads, rowHeads: primaryHeads }
}

/** The head of a column is as wide as the widest content in it, that of a row as high as the highest. */
function headSizesWithContents(
  { primaryHeads, cellById }: MatrixMetadata,
  textSizes: ReadonlyMap<string, Size>,
  { sizeOfHeadTopic, contentSizesOfHeadTopic }: MatrixContentSizes,
  isColumnBased: boolean,
): ReadonlyMap<string, Size> {
  const sizes = new Map(Array.from(textSizes, ([id, size]) => [id, { ...size }]))
  for (const id of primaryHeads) {
    const head = requireValue(cellById.get(id))
    if (!isMatrixPrimaryHead(head)) throw new Error(`${id} is no primary head`)
    const primary = { ...sizeOfHeadTopic(head.topicId) }
    sizes.set(id, primary)
    for (const [secondaryHeadId, content] of contentSizesOfHeadTopic(head.topicId)) {
      const secondary = requireValue(sizes.get(secondaryHeadId))
      const column = isColumnBased ? primary : secondary
      const row = isColumnBased ? secondary : primary
      column.width = Math.max(column.width, content.width)
      row.height = Math.max(row.height, content.height)
    }
  }
  return sizes
}

export function placesOfMatrixCells(
  metadata: MatrixMetadata,
  { boundsOfHeadById }: MatrixTable,
  isColumnBased: boolean,
): MatrixCellPlaces {
  const { titleCellId, leadingHeadId, contentCellsForHeadById } = metadata
  const { columnHeads, rowHeads } = headsBySide(metadata, isColumnBased)
  const boundsOfHead = (id: string) => requireValue(boundsOfHeadById.get(id))
  const columns = [leadingHeadId, ...columnHeads].map(boundsOfHead)
  const boundsOfCellById = new Map([[titleCellId, boundsOfHead(titleCellId)]])
  const indicesOfCellById = new Map([
    [titleCellId, { rowIndex: 0, columnIndex: 0, rowSpan: 1, columnSpan: columns.length }],
  ])
  const addRow = (rowIndex: number, headId: string, cellIds: readonly string[]): void => {
    const { y, height } = boundsOfHead(headId)
    for (const [columnIndex, id] of [headId, ...cellIds].entries()) {
      const { x, width } = requireValue(columns[columnIndex])
      boundsOfCellById.set(id, { x, y, width, height })
      indicesOfCellById.set(id, { rowIndex, columnIndex, rowSpan: 1, columnSpan: 1 })
    }
  }
  addRow(1, leadingHeadId, columnHeads)
  for (const [index, id] of rowHeads.entries()) addRow(2 + index, id, requireValue(contentCellsForHeadById.get(id)))
  return { boundsOfCellById, indicesOfCellById }
}

export function cellsOfMatrixHead(
  headId: string,
  contents: readonly { readonly cellId: string; readonly secondaryHeadId: string }[],
  { boundsOfHeadById }: MatrixTable,
  { isColumnBased, lineWidth }: Pick<MatrixTableOptions, 'isColumnBased' | 'lineWidth'>,
): MatrixHeadCells {
  const head = sizeOf(requireValue(boundsOfHeadById.get(headId)))
  const contentCells = new Map<string, MatrixHeadContentCell>()
  let previous = head
  let distance = 0
  for (const { cellId, secondaryHeadId } of contents) {
    distance += (isColumnBased ? previous.height : previous.width) + lineWidth
    const secondary = requireValue(boundsOfHeadById.get(secondaryHeadId))
    const cell = {
      width: isColumnBased ? head.width : secondary.width,
      height: isColumnBased ? secondary.height : head.height,
      isInFirstRow: false,
      isInFirstColumn: false,
      offset: isColumnBased ? { x: 0, y: distance } : { x: distance, y: 0 },
    }
    contentCells.set(cellId, cell)
    previous = cell
  }
  return { headCell: { ...head, isInFirstRow: false, isInFirstColumn: !isColumnBased }, contentCells }
}

function placeOfHeadText({ height }: Size, cell: Rect, { left, top, right, bottom }: Insets): Rect {
  const room = cell.height - top - bottom
  return { x: cell.x + left, y: cell.y + top + (room - height) / 2, width: cell.width - left - right, height }
}

const HEAD_FONT_FAMILY: readonly string[] = ['Lumenhand', 'Helvetica', 'Arial', 'sans-serif']
const HEAD_FONT_SIZE_OF_CENTRAL_MATRIX = 18
const HEAD_FONT_SIZE = 14

/** The texts of the leading head and of the secondary heads, each with its own size. */
export function measureMatrixHeadTexts(
  { topicId, topicFigure, instruments }: TopicContext,
  { leadingHeadId, secondaryHeads, cellById }: MatrixMetadata,
): ReadonlyMap<string, TextView & Size> {
  const isCentral = topicFigure.modelAttributes.primaryClass === TopicClass.CentralTopic
  return new Map(
    [leadingHeadId, ...secondaryHeads].map(headId => {
      const labels = labelsOfMatrixCell(requireValue(cellById.get(headId)))
      const view: TextView = {
        id: `matrix-head:${topicId}:${headId}`,
        type: 'text',
        // An empty head is as high as one line.
        content: [{ text: labels.join(', ') || ' ' }],
        fontFamily: HEAD_FONT_FAMILY,
        fontSize: isCentral ? HEAD_FONT_SIZE_OF_CENTRAL_MATRIX : HEAD_FONT_SIZE,
        textAlignment: TextAlignment.Center,
        textColor: topicFigure.viewAttributes.titleTextColor,
      }
      return [headId, { ...view, ...instruments.measureText(view) }]
    }),
  )
}
