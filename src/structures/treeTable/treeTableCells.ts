import { requireValue } from '../../document/repository/access'
import type { Point } from '../../toolkit/geometry/point'
import { centerOf, type Rect } from '../../toolkit/geometry/rect'
import type { Size } from '../../toolkit/geometry/size'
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
 * The cell of a topic, and in it the cells of its children. Everything is told from the cell itself, so that a branch
 * that moves as a whole, because a title above it has grown, keeps its cells as they are.
 */
export interface TreeTableCell extends Size, CellSides {
  /** From the left edge of the cell to where the bars end that show a place among its children. */
  readonly distanceToEndOfBars: number
  readonly childCellById: ReadonlyMap<string, PlacedTreeTableCell>
}

/** The offset leads from the top left corner of the parent's cell to that of the child's. */
export interface PlacedTreeTableCell {
  readonly offset: Point
  readonly cell: TreeTableCell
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
  /** Both in the coordinates of the rect around which the table was laid. */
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
  const cellByTopicId = new Map(grid.cells.map(cell => [cell.topicId, cell]))
  const placedRoot = requireValue(cellByTopicId.get(root.topicId))
  const nodeCenter = centerOf(rootNodeRect)
  const cellCenter = centerOf(placedRoot)
  return {
    tableBounds: {
      x: nodeCenter.x - cellCenter.x,
      y: nodeCenter.y - cellCenter.y,
      width: grid.width,
      height: grid.height,
    },
    rootCell: nestCells(root, {
      grid,
      cellByTopicId,
      endColumnOfBars: sideOfChildren === 'left' ? placedRoot.columnIndex : grid.numberOfColumns,
    }),
  }
}

interface FlatTable {
  readonly grid: TableGrid<TopicCell>
  readonly cellByTopicId: ReadonlyMap<string, PlacedTableCell<TopicCell>>
  readonly endColumnOfBars: number
}

function nestCells({ topicId, children }: TreeTableTopic, table: FlatTable): TreeTableCell {
  const { lineWidth, rowHeights, columnWidths } = table.grid
  const cell = requireValue(table.cellByTopicId.get(topicId))
  const childCellById = new Map<string, PlacedTreeTableCell>()
  const firstChild = children[0] && requireValue(table.cellByTopicId.get(children[0].topicId))
  if (firstChild) {
    const x = signedDistance(columnWidths, lineWidth, cell.columnIndex, firstChild.columnIndex)
    let y = signedDistance(rowHeights, lineWidth, cell.rowIndex, firstChild.rowIndex)
    for (const child of children) {
      const childCell = nestCells(child, table)
      childCellById.set(child.topicId, { offset: { x, y }, cell: childCell })
      y += childCell.height + lineWidth
    }
  }
  return {
    width: cell.width,
    height: cell.height,
    isInFirstRow: cell.rowIndex === 0,
    isInFirstColumn: cell.columnIndex === 0,
    distanceToEndOfBars:
      distanceBetweenTracks(columnWidths, lineWidth, cell.columnIndex, table.endColumnOfBars) - lineWidth,
    childCellById,
  }
}

function signedDistance(lengths: readonly number[], lineWidth: number, from: number, to: number): number {
  return from <= to
    ? distanceBetweenTracks(lengths, lineWidth, from, to)
    : -distanceBetweenTracks(lengths, lineWidth, to, from)
}
