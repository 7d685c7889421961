import { requireValue } from '../../document/requireValue'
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
 * The cell of a topic, and those of its children. Everything is told from the cell itself, so that a branch that moves
 * as a whole, because a title above it has grown, keeps its cells as they are.
 */
export interface TreeTableCell extends Size, CellSides {
  /** From the left edge of the cell to where the bars end that show a place among its children. */
  readonly distanceToEndOfBars: number
  readonly childCellById: ReadonlyMap<string, TreeTableChildCell>
}

/** The offset leads from the top left corner of the parent's cell to that of the child's. */
interface TreeTableChildCell extends Size, CellSides {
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
  readonly cellByTopicId: ReadonlyMap<string, TreeTableCell>
}

/** Lays the table out so that the root's cell has the same centre as the root's node. */
export function layoutTreeTable(
  root: TreeTableTopic,
  rootNodeRect: Rect,
  sideOfChildren: LinearGrowthDirection,
  lineWidth: number,
): TreeTable {
  const grid = layoutTableGrid({ rows: tableRowsFromTopics(root, sideOfChildren) }, { lineWidth })
  const placedCells = new Map(grid.cells.map(cell => [cell.topicId, cell]))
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
    cellByTopicId: cellsWithChildren(root, {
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

function cellsWithChildren(root: TreeTableTopic, table: PlacedTable): ReadonlyMap<string, TreeTableCell> {
  const { lineWidth, rowHeights, columnWidths } = table.grid
  const cells = new Map<string, TreeTableCell>()
  const addCellsOf = ({ topicId, children }: TreeTableTopic): void => {
    const cell = requireValue(table.placedCells.get(topicId))
    const childCells = children.map(child => requireValue(table.placedCells.get(child.topicId)))
    const [firstChild = cell] = childCells
    const x = signedDistance(columnWidths, lineWidth, cell.columnIndex, firstChild.columnIndex)
    let y = signedDistance(rowHeights, lineWidth, cell.rowIndex, firstChild.rowIndex)
    const childCellById = new Map<string, TreeTableChildCell>()
    for (const child of childCells) {
      childCellById.set(child.topicId, { ...sizeAndSidesOf(child), offset: { x, y } })
      y += child.height + lineWidth
    }
    cells.set(topicId, {
      ...sizeAndSidesOf(cell),
      distanceToEndOfBars:
        distanceBetweenTracks(columnWidths, lineWidth, cell.columnIndex, table.endColumnOfBars) - lineWidth,
      childCellById,
    })
    for (const child of children) addCellsOf(child)
  }
  addCellsOf(root)
  return cells
}

function sizeAndSidesOf({ width, height, rowIndex, columnIndex }: PlacedTableCell<TopicCell>): Size & CellSides {
  return { width, height, isInFirstRow: rowIndex === 0, isInFirstColumn: columnIndex === 0 }
}

function signedDistance(lengths: readonly number[], lineWidth: number, from: number, to: number): number {
  return from <= to
    ? distanceBetweenTracks(lengths, lineWidth, from, to)
    : -distanceBetweenTracks(lengths, lineWidth, to, from)
}
