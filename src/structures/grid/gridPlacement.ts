import { requireValue } from '../../basics/existence'
import { concatInsets, type Insets, inset, insetsOf, invertInsets, zeroInsets } from '../../basics/geometry/insets'
import { type Point, translate } from '../../basics/geometry/point'
import { bottomOf, centerOf, leftOf, type Rect, rectOf, rightOf, topOf, zeroRect } from '../../basics/geometry/rect'
import type { Size } from '../../basics/geometry/size'
import type { Vector } from '../../basics/geometry/vector'
import type { Branch, GrowthConstraints, LayoutFactors } from '../../layout/figures/branch'
import type {
  BranchContext,
  LayoutFactorsContext,
  RevisedLayoutContext,
  RevisedLayoutFactorsContext,
  TopicLayout,
} from '../../layout/figures/topicContext'
import type { TopicFigure } from '../../layout/figures/topicFigure'
import { allowAllGrowthDirections } from '../../layout/queries/growthDirections'
import { GridStructureClass } from '../../toolkit/vocabulary/structureClasses'
import { calloutOffsetForTopic } from '../placement/calloutPlacement'
import { type CellIndices, layoutTableGrid, type Table, type TableCell } from '../tables/tableGrid'
import { GridCellContentAlign, gridStyleValueOf } from './gridStyle'
import { isLeafGridChild, isLeafGridTopic } from './gridTopics'

declare module '../../layout/figures/branch' {
  interface LayoutFactors {
    readonly gridCellBorderLineWidth?: number
    /** Whether a grid makes room around the branches in its cells, because they don't bring it with them. */
    readonly shouldAddCellPaddingsForChildOfGrid?: boolean
    /** Of a brainstorming board: by how much the title cell of each column grows. */
    readonly externalInsetsForBrainstormingLeafGridByTopicId?: InsetsByTopicId
  }
  interface Branch {
    /** Of a grid: the insides of all cells, that of the title included, relative to the grid's topic. */
    readonly boundsOfCellForTopicById?: ReadonlyMap<string, Rect>
    readonly indicesOfCellForTopicById?: ReadonlyMap<string, CellIndices>
    /** 0 for a grid without children. */
    readonly numberOfColumns?: number
  }
}

export const GRID_CELL_PADDINGS = insetsOf(22, 16)

/** On every side where a note has a neighbor, so that notes are twice as far from each other. */
export const STICKY_NOTE_SPACING = 12
const BESIDE_STICKY_NOTE: Insets = { ...zeroInsets, right: STICKY_NOTE_SPACING }

const IN_CELL: GrowthConstraints = { ...allowAllGrowthDirections(), preferredGrowthDirections: ['right', 'down'] }

const CLASSES: readonly (string | null)[] = Object.values(GridStructureClass)

export function computeGridLayoutFactors({ constraints, topicFigure }: LayoutFactorsContext): LayoutFactors {
  const { visibleChildrenTopics } = topicFigure.viewAttributes
  const { desiredStructureClass } = topicFigure.extendedAttributes
  const forEachChild = <Value>(value: Value) => new Map(visibleChildrenTopics.map(id => [id, value]))
  return {
    ...constraints(),
    primaryGrowthDirection: 'down',
    passiveGrowthDirectionForChildTopicById: forEachChild('right'),
    rangeGrowthDirectionForChildTopicById: forEachChild('down'),
    constraintsForChildTopicById: forEachChild(IN_CELL),
    effectiveStructureClass:
      desiredStructureClass !== null && CLASSES.includes(desiredStructureClass)
        ? desiredStructureClass
        : GridStructureClass.TopTitle,
    gridCellBorderLineWidth: Number(gridStyleValueOf(topicFigure, 'grid-cell-border-line-width')),
    shouldAddCellPaddingsForChildOfGrid: false,
  }
}

export function coordinateGridLayoutFactors(
  _context: RevisedLayoutFactorsContext,
  next: () => LayoutFactors,
): LayoutFactors {
  return { ...next(), shouldAddCellPaddingsForChildOfGrid: true }
}

/** In the last pass, branches bring the room around them with them, so that alignment and hit tests know of it. */
export function layoutWithCellPaddings(_context: RevisedLayoutContext, next: () => TopicLayout): TopicLayout {
  return layoutWithGrownBounds(next(), GRID_CELL_PADDINGS)
}

export function layoutWithGrownBounds(layout: TopicLayout, growth: Insets): TopicLayout {
  const bounds = inset(rectOf(layout.branch.bounds), invertInsets(growth))
  return { ...layout, branch: { ...layout.branch, bounds } }
}

/**
 * The title above all columns, and the children below it in rows:
 *
 *     ┌─────────────────┐
 *     │      title      │
 *     ├────────┬────────┤
 *     │ first  │ second │
 *     ├────────┼────────┘
 *     │ third  │
 *     └────────┘
 */
export function computeGridBranch(context: BranchContext): Branch {
  const { topicId, topicFigure, sheetFigure, node } = context
  const { gridCellBorderLineWidth = 0, shouldAddCellPaddingsForChildOfGrid = false } = topicFigure.layoutFactors
  const children = topicFigure.viewAttributes.visibleChildrenTopics.map(id =>
    requireValue(sheetFigure.topicFigureByTopicId.get(id)),
  )
  const numberOfColumns = Math.min(children.length, columnsOf(topicFigure))
  const table = gridTableFor(
    { topicId, contentSize: sizeOfTitle(context, children.length > 0) },
    children.map(child => ({
      topicId: child.topicId,
      contentSize: grownSize(child.branch.bounds, roomAround(child, shouldAddCellPaddingsForChildOfGrid)),
    })),
    numberOfColumns,
  )
  const { cells, width, height } = layoutTableGrid(table, {
    lineWidth: children.length > 0 ? gridCellBorderLineWidth : 0,
  })
  const origin = alignInGridCell(requireValue(cells[0]), node.nodeView)
  const boundsOfCells = new Map(cells.map(placed => [placed.cell.topicId, translate(rectOf(placed), origin)]))
  const offsets = new Map(
    children.map(child => [
      child.topicId,
      offsetInCell(context, child, requireValue(boundsOfCells.get(child.topicId))),
    ]),
  )
  return {
    majorSpacing: 0,
    minorSpacing: 0,
    arrowSpacing: 0,
    foldButtonMetrics: null,
    bounds: zeroRect,
    extendedBounds: { x: origin.x, y: origin.y, width, height },
    offsetForChildTopicById: offsets,
    calloutOffset: calloutOffsetForTopic(context, offsets, { secondaryGrowthDirection: 'down' }),
    numberOfColumns,
    boundsOfCellForTopicById: boundsOfCells,
    indicesOfCellForTopicById: new Map(
      cells.map(({ cell, rowIndex, columnIndex, rowSpan, columnSpan }) => [
        cell.topicId,
        { rowIndex, columnIndex, rowSpan, columnSpan },
      ]),
    ),
  }
}

function columnsOf(topicFigure: TopicFigure): number {
  return Math.trunc(Number(gridStyleValueOf(topicFigure, 'grid-number-of-columns')))
}

function sizeOfTitle({ topicId, topicFigure, parentTopicFigure, node }: BranchContext, hasChildren: boolean): Size {
  if (!hasChildren) return node.nodeOuterBounds
  const { left, right, bottom } = GRID_CELL_PADDINGS
  const belowTitle: Insets = { ...zeroInsets, bottom }
  if (!isLeafGridTopic(topicFigure)) return grownSize(node.nodeOuterBounds, { ...belowTitle, left, right })
  const insetsFromBoard = parentTopicFigure()?.layoutFactors.externalInsetsForBrainstormingLeafGridByTopicId
  return grownSize(node.nodeOuterBounds, concatInsets(belowTitle, insetsFromBoard?.get(topicId) ?? zeroInsets))
}

/** What a cell needs besides the branch in it. */
function roomAround(child: TopicFigure, shouldAddCellPaddings: boolean): Insets {
  // Two notes of the usual width are kept apart by the title above them. A task or a picture may make one wider, and so
  // may the children that a topic had before it became a note.
  if (isLeafGridChild(child)) return BESIDE_STICKY_NOTE
  return shouldAddCellPaddings && !isLeafGridTopic(child) ? GRID_CELL_PADDINGS : zeroInsets
}

function grownSize(rect: Rect, growth: Insets): Size {
  return inset(rectOf(rect), invertInsets(growth))
}

export interface GridCell extends TableCell {
  readonly topicId: string
}

/** The title in a row of its own, over as many columns as the children fill. */
export function gridTableFor(title: GridCell, children: readonly GridCell[], numberOfColumns: number): Table<GridCell> {
  const columnSpan = Math.max(1, Math.min(numberOfColumns, children.length))
  const rows = [{ cells: [{ ...title, columnSpan }] }]
  for (let index = 0; index < children.length; index += columnSpan) {
    rows.push({ cells: children.slice(index, index + columnSpan).map(cell => ({ ...cell, columnSpan: 1 })) })
  }
  return { rows }
}

/** Until the cells have their final sizes, their upper left corners will do. */
function offsetInCell({ layoutIntent }: BranchContext, child: TopicFigure, cell: Rect): Point {
  const align =
    layoutIntent === 'validate' ? gridStyleValueOf(child, 'grid-cell-content-align') : GridCellContentAlign.TopLeft
  const { x, y } = alignInGridCell(cell, child.branch.bounds, align)
  return { x: -x, y: -y }
}

/** How the cell must move to hold the content at one of its sides or corners, or else in its middle. */
export function alignInGridCell(cell: Rect, content: Rect, align: string = GridCellContentAlign.Top): Vector {
  const centerOfCell = centerOf(cell)
  const centerOfContent = centerOf(content)
  return {
    x: align.endsWith('left')
      ? leftOf(content) - leftOf(cell)
      : align.endsWith('right')
        ? rightOf(content) - rightOf(cell)
        : centerOfContent.x - centerOfCell.x,
    y: align.startsWith('top')
      ? topOf(content) - topOf(cell)
      : align.startsWith('bottom')
        ? bottomOf(content) - bottomOf(cell)
        : centerOfContent.y - centerOfCell.y,
  }
}
