import { requireValue } from '../../document/requireValue'
import type { TopicContext } from '../../layout/figures/topicContext'
import type { Insets } from '../../toolkit/geometry/insets'
import { type Point, translate } from '../../toolkit/geometry/point'
import { centerOf, type Rect, rectOf } from '../../toolkit/geometry/rect'
import { expandSize, type Size, sizeOf } from '../../toolkit/geometry/size'
import { TextAlignment } from '../../toolkit/text/textEnums'
import type { TextView } from '../../toolkit/view/viewRecord'
import { TopicClass } from '../../toolkit/vocabulary/topicClass'
import type { CellSides } from '../tables/cellBorder'
import { type CellIndices, layoutTableGrid, type TableGrid } from '../tables/tableGrid'
import {
  isMatrixContentCell,
  isMatrixPrimaryHead,
  labelsOfMatrixCell,
  type MatrixContentCell,
  type MatrixMetadata,
} from './matrixMetadata'

/** The text of a head that is no topic, in its place. */
export type MatrixHeadTextView = TextView & Rect

/** A matrix with all its cells, in the coordinates of the matrix topic. */
export interface MatrixTable {
  readonly tableBounds: Rect
  readonly boundsOfCellById: ReadonlyMap<string, Rect>
  readonly indicesOfCellById: ReadonlyMap<string, CellIndices>
  readonly textViewForMatrixHeadById: ReadonlyMap<string, MatrixHeadTextView>
  /** By the id of the primary head. */
  readonly headCellsById: ReadonlyMap<string, MatrixHeadCells>
}

/**
 * The row, or column, of one primary head. Everything is told from the head's own cell, so that it stays as it is where
 * the whole row moves.
 */
export interface MatrixHeadCells {
  readonly headCell: Size & CellSides
  /** By their ids, in the order of the secondary heads; the offsets lead from corner to corner. */
  readonly contentCells: ReadonlyMap<string, Size & CellSides & { readonly offset: Point }>
}

type SizedCell = { readonly id: string; readonly columnSpan?: number; readonly contentSize: Size }

export interface MatrixContentSizes {
  readonly titleSize: Size
  /** Of a primary head, its node. */
  readonly sizeOfHeadTopic: (topicId: string) => Size
  /** What the topics in the cell need. */
  readonly sizeOfContent: (cell: MatrixContentCell) => Size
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
  const sizeOfHeadText = (id: string) => expandSize(sizeOf(requireValue(headTexts.get(id))), headPaddings)
  const rows = matrixTableCells(metadata, isColumnBased, { ...sizes, sizeOfHeadText })
  const grid = layoutTableGrid({ rows: rows.map(cells => ({ cells })) }, { lineWidth })

  const titleCell = requireValue(grid.cells[0])
  const titleCenter = centerOf(titleRect)
  const cellCenter = centerOf(titleCell)
  const origin = { x: titleCenter.x - cellCenter.x, y: titleCenter.y - cellCenter.y }
  const boundsOfCellById = new Map(grid.cells.map(cell => [cell.id, translate(rectOf(cell), origin)]))
  return {
    tableBounds: { ...origin, width: grid.width, height: grid.height },
    boundsOfCellById,
    indicesOfCellById: new Map(
      grid.cells.map(({ id, rowIndex, columnIndex, rowSpan, columnSpan }) => [
        id,
        { rowIndex, columnIndex, rowSpan, columnSpan },
      ]),
    ),
    textViewForMatrixHeadById: new Map(
      Array.from(headTexts, ([id, view]) => [
        id,
        { ...view, ...placeOfHeadText(view, requireValue(boundsOfCellById.get(id)), headPaddings) },
      ]),
    ),
    headCellsById: headCellsOf(metadata, grid, isColumnBased),
  }
}

/** The cells row by row. Below the title stands a row of heads, which begins with the leading head. */
function matrixTableCells(
  { titleCellId, leadingHeadId, primaryHeads, secondaryHeads, cellById, contentCellsForHeadById }: MatrixMetadata,
  isColumnBased: boolean,
  sizes: MatrixContentSizes & { readonly sizeOfHeadText: (headId: string) => Size },
): readonly (readonly SizedCell[])[] {
  const sizedCell = (id: string): SizedCell => {
    const cell = requireValue(cellById.get(id))
    if (isMatrixPrimaryHead(cell)) return { id, contentSize: sizes.sizeOfHeadTopic(cell.topicId) }
    if (isMatrixContentCell(cell)) return { id, contentSize: sizes.sizeOfContent(cell) }
    return { id, contentSize: sizes.sizeOfHeadText(id) }
  }
  const [columnHeads, rowHeads] = isColumnBased ? [primaryHeads, secondaryHeads] : [secondaryHeads, primaryHeads]
  return [
    [{ id: titleCellId, columnSpan: 1 + columnHeads.length, contentSize: sizes.titleSize }],
    [leadingHeadId, ...columnHeads].map(sizedCell),
    ...rowHeads.map(id => [id, ...requireValue(contentCellsForHeadById.get(id))].map(sizedCell)),
  ]
}

function headCellsOf(
  { primaryHeads, contentCellsForHeadById }: MatrixMetadata,
  { cells, lineWidth }: TableGrid<SizedCell>,
  isColumnBased: boolean,
): ReadonlyMap<string, MatrixHeadCells> {
  const placedCells = new Map(
    cells.map(({ id, width, height, rowIndex, columnIndex }) => [
      id,
      { width, height, isInFirstRow: rowIndex === 0, isInFirstColumn: columnIndex === 0 },
    ]),
  )
  return new Map(
    primaryHeads.map(headId => {
      const headCell = requireValue(placedCells.get(headId))
      let previous = headCell
      let distance = 0
      const contentCells = new Map(
        requireValue(contentCellsForHeadById.get(headId)).map(id => {
          distance += (isColumnBased ? previous.height : previous.width) + lineWidth
          const cell = requireValue(placedCells.get(id))
          previous = cell
          return [id, { ...cell, offset: isColumnBased ? { x: 0, y: distance } : { x: distance, y: 0 } }]
        }),
      )
      return [headId, { headCell, contentCells }]
    }),
  )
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
