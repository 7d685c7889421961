import { requireValue } from '../../basics/existence'
import type { Point } from '../../basics/geometry/point'
import { centerOf, type Rect } from '../../basics/geometry/rect'
import type { Size } from '../../basics/geometry/size'
import type { LinearGrowthDirection } from '../../toolkit/vocabulary/growthDirection'
import type { CellSides } from '../tables/cellBorder'
import { distanceBetweenTracks, layoutTableGrid, type PlacedTableCell, type TableGrid } from '../tables/tableGrid'

/** A topic with the topics that have cells beside its own. */
export interface TreeTableTopic {
  readonly topicId: string
  readonly contentSize: Size
  readonly children: readonly TreeTableTopic[]
}

/**
 * The cell of a topic, and all cells below it. Everything is told from the cell itself, so that a branch that moves
 * as a whole, because a title above it has grown, keeps its cells as they are.
 */
export interface TreeTableCell extends Size, CellSides {
  /** From the left edge of the cell to where the bars end that show a place among its children. */
  readonly distanceToEndOfBars: number
  readonly childCellById: ReadonlyMap<string, TreeTableChildCell>
}

interface TreeTableChildCell {
  readonly cell: TreeTableCell
  /** From the top left corner of the parent's cell to that of the child's. */
  readonly offset: Point
}

interface TopicCell {
  readonly topicId: string
  readonly rowSpan: number
  readonly columnSpan: number
  readonly contentSize: Size
}

type Row = TopicCell[]

/**
 * The table of a root with everything below it. Only the root's title may stand on any side: every other topic stands
 * left of its children.
 *
 *     ┌──────────────┐
 *     │     root     │
 *     ├───┬──────────┤
 *     │ A │    A1    │
 *     │   ├──────────┤
 *     │   │    A2    │
 *     ├───┴──────────┤
 *     │      B       │
 *     └──────────────┘
 */
export function tableRowsFromTopics(
  root: TreeTableTopic,
  sideOfChildren: LinearGrowthDirection,
): readonly { readonly cells: readonly TopicCell[] }[] {
  const columnCount = Math.max(0, ...root.children.map(countOfColumns))
  const rows = root.children.flatMap(child => rowsOfBranch(child, columnCount))
  const { topicId, contentSize } = root
  if (sideOfChildren === 'down' || sideOfChildren === 'up') {
    const title = [{ topicId, contentSize, rowSpan: 1, columnSpan: Math.max(1, columnCount) }]
    if (sideOfChildren === 'down') rows.unshift(title)
    else rows.push(title)
  } else {
    if (rows.length === 0) rows.push([])
    const title = { topicId, contentSize, rowSpan: rows.length, columnSpan: 1 }
    if (sideOfChildren === 'right') rows[0]!.unshift(title)
    else rows[0]!.push(title)
  }
  return rows.map(cells => ({ cells }))
}

function countOfColumns({ children }: TreeTableTopic): number {
  return 1 + Math.max(0, ...children.map(countOfColumns))
}

/** Every row ends in a leaf, which reaches to the last column. */
function rowsOfBranch({ topicId, contentSize, children }: TreeTableTopic, columnCount: number): Row[] {
  if (children.length === 0) return [[{ topicId, contentSize, rowSpan: 1, columnSpan: columnCount }]]
  const rows = children.flatMap(child => rowsOfBranch(child, columnCount - 1))
  rows[0]!.unshift({ topicId, contentSize, rowSpan: rows.length, columnSpan: 1 })
  return rows
}

export interface TreeTable {
  /** In the coordinates of the rect around which the table was laid. */
  readonly tableBounds: Rect
  readonly rootCell: TreeTableCell
}

/** Lays the table out so that the root's cell has the same centre as the root's node. */
export function layoutTreeTable(
  root: TreeTableTopic,
  rootNodeRect: Rect,
  sideOfChildren: LinearGrowthDirection,
  lineWidth: number,
): TreeTable {
  const grid = layoutTableGrid({ rows: tableRowsFromTopics(root, sideOfChildren) }, { lineWidth })
  const placedCells = new Map(grid.cells.map(placed => [placed.cell.topicId, placed]))
  const placedRoot = requireValue(placedCells.get(root.topicId))
  const nodeCenter = centerOf(rootNodeRect)
  const cellCenter = centerOf(placedRoot)
  return {
    tableBounds: {
      x: nodeCenter.x - cellCenter.x,
      y: nodeCenter.y - cellCenter.y,
      width: grid.width,
      height: grid.height,
    },
    rootCell: cellOfBranch(root, {
      grid,
      placedCells,
      endColumnOfBars: sideOfChildren === 'left' ? placedRoot.columnIndex : grid.numberOfColumns,
    }),
  }
}

interface PlacedTable {
  readonly grid: TableGrid<TopicCell>
  readonly placedCells: ReadonlyMap<string, PlacedTableCell<TopicCell>>
  readonly endColumnOfBars: number
}

function cellOfBranch({ topicId, children }: TreeTableTopic, table: PlacedTable): TreeTableCell {
  const { lineWidth, rowHeights, columnWidths } = table.grid
  const { width, height, rowIndex, columnIndex } = requireValue(table.placedCells.get(topicId))
  return {
    width,
    height,
    isInFirstRow: rowIndex === 0,
    isInFirstColumn: columnIndex === 0,
    distanceToEndOfBars: distanceBetweenTracks(columnWidths, lineWidth, columnIndex, table.endColumnOfBars) - lineWidth,
    childCellById: children[0] ? cellsOfChildren(children[0]) : NO_CELLS,
  }

  function cellsOfChildren(firstChild: TreeTableTopic): TreeTableCell['childCellById'] {
    const first = requireValue(table.placedCells.get(firstChild.topicId))
    const x = signedDistance(columnWidths, lineWidth, columnIndex, first.columnIndex)
    let y = signedDistance(rowHeights, lineWidth, rowIndex, first.rowIndex)
    const cells = new Map<string, TreeTableChildCell>()
    for (const child of children) {
      const cell = cellOfBranch(child, table)
      cells.set(child.topicId, { cell, offset: { x, y } })
      y += cell.height + lineWidth
    }
    return cells
  }
}

const NO_CELLS: TreeTableCell['childCellById'] = new Map()

function signedDistance(lengths: readonly number[], lineWidth: number, from: number, to: number): number {
  return from <= to
    ? distanceBetweenTracks(lengths, lineWidth, from, to)
    : -distanceBetweenTracks(lengths, lineWidth, to, from)
}
