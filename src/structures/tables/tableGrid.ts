import type { Rect } from '../../basics/geometry/rect'
import { type Size, zeroSize } from '../../basics/geometry/size'

/** A cell to be placed. The record may hold more, an id for example: its place names it as it is. */
export interface TableCell {
  /** How many rows and columns the cell covers, down and to the right from its own place; 1 by default. */
  readonly rowSpan?: number
  readonly columnSpan?: number
  readonly contentSize?: Partial<Size> | null
}

export interface Table<Cell extends TableCell = TableCell> {
  /** From top to bottom, the cells of each from left to right. */
  readonly rows: readonly { readonly cells: readonly Cell[] }[]
}

/** The rows and columns that a cell covers. */
export interface CellIndices {
  readonly rowIndex: number
  readonly columnIndex: number
  readonly rowSpan: number
  readonly columnSpan: number
}

/** The rect is the inside of the cell: without the lines around it, with those that its spans cross. */
export interface PlacedTableCell<Cell extends TableCell> extends CellIndices, Rect {
  readonly cell: Cell
}

/** All coordinates are relative to the outer corner of the table's frame. */
export interface TableGrid<Cell extends TableCell = TableCell> extends Size {
  readonly lineWidth: number
  readonly numberOfRows: number
  readonly numberOfColumns: number
  /** Lines excluded. */
  readonly rowHeights: readonly number[]
  readonly columnWidths: readonly number[]
  /** Row by row. */
  readonly cells: readonly PlacedTableCell<Cell>[]
}

export interface TableGridOptions {
  /** Of every line, the frame included. */
  readonly lineWidth?: number
  /** For rows and columns to which no cell of a single row or column gives a size. */
  readonly defaultCellContentSize?: Size
}

/**
 * Makes the rows and columns of a table as large as its cells need them:
 *
 *     ┌───┬───────┐
 *     │   │   B   │     A covers two rows,
 *     │ A ├───┬───┤     B two columns
 *     │   │ C │ D │
 *     └───┴───┴───┘
 */
export function layoutTableGrid<Cell extends TableCell>(
  table: Table<Cell>,
  { lineWidth = 1, defaultCellContentSize = zeroSize }: TableGridOptions = {},
): TableGrid<Cell> {
  const places: (CellIndices & { readonly cell: Cell })[] = []
  const rowNeeds: TrackNeed[] = []
  const columnNeeds: TrackNeed[] = []
  const { numberOfRows, numberOfColumns } = markTableOccupancy(table, (cell, rowIndex, columnIndex) => {
    const { rowSpan, columnSpan } = spansOf(cell)
    places.push({ cell, rowIndex, columnIndex, rowSpan, columnSpan })
    rowNeeds.push({ start: rowIndex, span: rowSpan, length: cell.contentSize?.height ?? 0 })
    columnNeeds.push({ start: columnIndex, span: columnSpan, length: cell.contentSize?.width ?? 0 })
  })
  const rowHeights = trackLengths(numberOfRows, rowNeeds, defaultCellContentSize.height, lineWidth)
  const columnWidths = trackLengths(numberOfColumns, columnNeeds, defaultCellContentSize.width, lineWidth)
  const rowStarts = trackStarts(rowHeights, lineWidth)
  const columnStarts = trackStarts(columnWidths, lineWidth)
  const lengthOf = (lengths: readonly number[], start: number, span: number) =>
    distanceBetweenTracks(lengths, lineWidth, start, start + span) - lineWidth
  return {
    lineWidth,
    numberOfRows,
    numberOfColumns,
    rowHeights,
    columnWidths,
    // A table may have thousands of cells: naming the members is much faster than spreading them.
    cells: places.map(({ cell, rowIndex, columnIndex, rowSpan, columnSpan }) => ({
      cell,
      rowIndex,
      columnIndex,
      rowSpan,
      columnSpan,
      x: columnStarts[columnIndex]!,
      y: rowStarts[rowIndex]!,
      width: lengthOf(columnWidths, columnIndex, columnSpan),
      height: lengthOf(rowHeights, rowIndex, rowSpan),
    })),
    width: columnStarts[numberOfColumns]!,
    height: rowStarts[numberOfRows]!,
  }
}

/**
 * Finds the place of every cell: the first one in its row that no cell before it covers. Spans may widen the table, but
 * must end at its last row.
 */
export function markTableOccupancy<Cell extends TableCell>(
  { rows }: Table<Cell>,
  visit: (cell: Cell, rowIndex: number, columnIndex: number) => void,
): Pick<TableGrid, 'numberOfRows' | 'numberOfColumns'> {
  /** Per column, the first row that is free from there on down. */
  const freeFrom: number[] = []
  rows.forEach(({ cells }, rowIndex) => {
    let columnIndex = 0
    for (const cell of cells) {
      while ((freeFrom[columnIndex] ?? 0) > rowIndex) columnIndex += 1
      const { rowSpan, columnSpan } = spansOf(cell)
      for (let column = columnIndex; column < columnIndex + columnSpan; column++) {
        freeFrom[column] = Math.max(freeFrom[column] ?? 0, rowIndex + rowSpan)
      }
      visit(cell, rowIndex, columnIndex)
    }
  })
  return { numberOfRows: rows.length, numberOfColumns: freeFrom.length }
}

function spansOf({ rowSpan = 1, columnSpan = 1 }: TableCell): Pick<CellIndices, 'rowSpan' | 'columnSpan'> {
  return { rowSpan, columnSpan }
}

/** What one cell asks of the rows, or of the columns, that it covers. */
interface TrackNeed {
  readonly start: number
  readonly span: number
  readonly length: number
}

function trackLengths(
  count: number,
  needs: readonly TrackNeed[],
  defaultLength: number,
  lineWidth: number,
): readonly number[] {
  const lengths = new Array<number>(count).fill(0)
  for (const { start, span, length } of needs) {
    if (span === 1) lengths[start] = Math.max(lengths[start]!, length)
  }
  for (let index = 0; index < count; index++) lengths[index] ||= defaultLength
  // Every cell over several tracks widens them evenly, and so makes room for those that follow it.
  for (const { start, span, length } of needs) {
    if (span === 1) continue
    let available = lineWidth * (span - 1)
    for (let index = start; index < start + span; index++) available += lengths[index]!
    const missing = length - available
    if (missing <= 0) continue
    for (let index = start; index < start + span; index++) lengths[index]! += missing / span
  }
  return lengths
}

/**
 * From where one row or column begins to where a later one does, given the lengths of all. It comes out the same to the
 * last digit whatever changes before them.
 */
export function distanceBetweenTracks(lengths: readonly number[], lineWidth: number, from: number, to: number): number {
  let distance = 0
  for (let index = from; index < to; index++) distance += lengths[index]! + lineWidth
  return distance
}

/** Where each track begins, and behind them the end of the table. */
function trackStarts(lengths: readonly number[], lineWidth: number): readonly number[] {
  const starts = [lineWidth]
  for (const length of lengths) starts.push(starts.at(-1)! + length + lineWidth)
  return starts
}
