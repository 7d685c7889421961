/*
 * Checks how a grid is made from rows of cells, with sizes small enough to add up by hand. One
 * test compares the place and rect of cells that span; the parameterized one compares the lengths
 * of rows and columns, then derives the outer size from them. Both go through one helper, so that
 * a case is written as bare rows of cells.
 */
import { expect, it } from 'vitest'
import { layoutTableGrid, type TableCell, type TableGridOptions } from './tableGrid'

interface NamedCell extends TableCell {
  readonly name: string
}

const cell = (name: string, width: number, height: number, spans: Partial<TableCell> = {}): NamedCell => ({
  name,
  contentSize: { width, height },
  ...spans,
})

const layOut = (rows: readonly (readonly NamedCell[])[], options?: TableGridOptions) =>
  layoutTableGrid({ rows: rows.map(cells => ({ cells })) }, options)

it('places cells beside and below those that span', () => {
  // Row 0 needs 10 for B and row 1 needs 12 for D. With the line of 1 between them A finds 23 of
  // its 50, so both rows grow by 13.5, to 23.5 and 25.5.
  const grid = layOut([
    [cell('A', 20, 50, { rowSpan: 2 }), cell('B', 30, 10)],
    [cell('C', 5, 10), cell('D', 7, 12)],
  ])
  expect(
    grid.cells.map(({ cell: { name }, rowIndex, columnIndex, x, y, width, height }) => [
      name,
      [rowIndex, columnIndex],
      [x, y, width, height],
    ]),
  ).toEqual([
    // The 27 that A lacks are shared by its rows.
    ['A', [0, 0], [1, 1, 20, 50]],
    ['B', [0, 1], [22, 1, 30, 23.5]],
    ['C', [1, 1], [22, 25.5, 30, 25.5]],
    ['D', [1, 2], [53, 25.5, 7, 25.5]],
  ])
  expect([grid.width, grid.height]).toEqual([61, 52])
})

// Columns of 30 and 50 offer 81 with the line between them, so a cell of 101 adds 10 to each; a
// following cell of 100 then fits as it is.
it.each<
  [string, readonly (readonly NamedCell[])[], TableGridOptions | undefined, readonly number[], readonly number[]]
>([
  ['no rows', [], undefined, [], []],
  ['an empty row', [[cell('A', 10, 10)], []], { defaultCellContentSize: { width: 3, height: 4 } }, [10], [10, 4]],
  ['cells without content', [[cell('A', 0, 0)]], { defaultCellContentSize: { width: 3, height: 4 } }, [3], [4]],
  [
    'a cell that is wider than the columns below it',
    [[cell('A', 101, 1, { columnSpan: 2 })], [cell('B', 30, 1), cell('C', 50, 1)]],
    undefined,
    [40, 60],
    [1, 1],
  ],
  [
    'two such cells, the first of which makes room for the second',
    [
      [cell('A', 101, 1, { columnSpan: 2 })],
      [cell('B', 100, 1, { columnSpan: 2 })],
      [cell('C', 30, 1), cell('D', 50, 1)],
    ],
    undefined,
    [40, 60],
    [1, 1, 1],
  ],
  [
    'rows of different lengths',
    [[cell('A', 5, 1)], [cell('B', 4, 1), cell('C', 9, 1)]],
    { lineWidth: 0 },
    [5, 9],
    [1, 1],
  ],
])('sizes the rows and columns of %s', (_name, rows, options, columnWidths, rowHeights) => {
  const grid = layOut(rows, options)
  expect([grid.columnWidths, grid.rowHeights]).toEqual([columnWidths, rowHeights])
  // There is one line more than there are tracks, so even a table without rows measures 1 by 1.
  const sum = (lengths: readonly number[]) =>
    lengths.reduce((total, length) => total + length, grid.lineWidth * (lengths.length + 1))
  expect([grid.width, grid.height]).toEqual([sum(columnWidths), sum(rowHeights)])
})
