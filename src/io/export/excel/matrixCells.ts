// A matrix as a table: the root's title in the first row, heads in the second row and the first column. The main topics
// head one direction and the labels of their children the other.

import type { TopicView } from '../../../document/views/topicView'
import { joinTopicLabels, splitTopicLabels } from '../../../document/vocabulary/labels'
import { MatrixStructureClass } from '../../../toolkit/vocabulary/structureClasses'
import { type Branch, branchOf, heightOf, type PlacedCell, placeBranches, widthOf } from './treeCells'

interface Table {
  readonly rowHeads: readonly string[]
  readonly columnHeads: readonly string[]
  /**
   * Both indexes count from 0, unlike the rows and columns of placed cells. A place without topics
   * gives an empty list.
   */
  readonly branchesAt: (row: number, column: number) => readonly Branch[]
}

const HEAD_ROW = 2
const HEAD_COLUMN = 1

export const isMatrix = ({ structureClass }: TopicView): boolean =>
  structureClass === MatrixStructureClass.RowBased || structureClass === MatrixStructureClass.ColumnBased

export function matrixCellsOf(root: TopicView): PlacedCell[] {
  const table = tableOf(root)
  const { rowHeads, columnHeads, branchesAt } =
    root.structureClass === MatrixStructureClass.ColumnBased ? transposed(table) : table

  let nextColumn = HEAD_COLUMN + 1
  // Without row heads the column heads are dropped too, and the title stays one column wide. A
  // column is as wide as its widest branch: widths of 2 and 1 put the heads in columns 2 and 4,
  // and the title spans 4 columns.
  const columns = (rowHeads.length > 0 ? columnHeads : []).map((text, index) => {
    const width = Math.max(1, widthOf(rowHeads.flatMap((_, rowIndex) => branchesAt(rowIndex, index))))
    const column = nextColumn
    nextColumn += width
    return { row: HEAD_ROW, column, height: 1, width, text }
  })
  const cells: PlacedCell[] = [
    { row: 1, column: 1, height: 1, width: nextColumn - 1, text: root.title ?? '' },
    ...columns,
  ]
  const corner = joinTopicLabels(root.matrix?.leadingColumn.labels)
  if (corner) cells.push({ row: HEAD_ROW, column: HEAD_COLUMN, height: 1, width: 1, text: corner })

  let row = HEAD_ROW + 1
  for (const [rowIndex, text] of rowHeads.entries()) {
    // Branches in one place stand one below the other, so the place with the largest sum of
    // heights decides. A row without topics still gets a height of 1.
    const height = Math.max(1, ...columns.map((_, index) => heightOf(branchesAt(rowIndex, index))))
    cells.push({ row, column: HEAD_COLUMN, height, width: 1, text })
    for (const [index, { column, width }] of columns.entries()) {
      const branches = branchesAt(rowIndex, index)
      // An empty place becomes a single cell without text, as large as the place.
      if (branches.length > 0) placeBranches(branches, row, column, cells)
      else cells.push({ row, column, height, width })
    }
    row += height
  }
  return cells
}

/** A row for each main topic. The columns that the matrix declares come first. */
function tableOf(root: TopicView): Table {
  // Joined and split again, so that a declared "x, y" and a topic's labels x and y meet under the
  // key "x,y".
  const keyOf = (labels: readonly string[]) => splitTopicLabels(labels.join(',')).join(',')
  const keys = new Set(root.matrix?.secondaryColumns.map(({ labels }) => keyOf(labels)))
  const rows = root.children.map(({ children }) => {
    const branchesByKey = new Map<string | undefined, Branch[]>()
    for (const topic of children) {
      const key = keyOf(topic.labels)
      // A set keeps a key where it first came in, so undeclared keys follow the declared ones in
      // order of appearance.
      keys.add(key)
      const branches = branchesByKey.get(key) ?? []
      branches.push(branchOf(topic))
      branchesByKey.set(key, branches)
    }
    return branchesByKey
  })
  // Must come after the rows are built, because building them adds keys.
  const columnHeads = [...keys]
  return {
    rowHeads: root.children.map(({ title }) => title ?? ''),
    columnHeads,
    branchesAt: (row, column) => rows[row]?.get(columnHeads[column]) ?? [],
  }
}

const transposed = ({ rowHeads, columnHeads, branchesAt }: Table): Table => ({
  rowHeads: columnHeads,
  columnHeads: rowHeads,
  // Only the arguments change places; the branches themselves still grow to the right.
  branchesAt: (row, column) => branchesAt(column, row),
})
