import { requireValue } from '../../basics/existence'
import { concatInsets, type Insets, inset, insetsOf, invertInsets } from '../../basics/geometry/insets'
import { type Point, translate } from '../../basics/geometry/point'
import { centerOf, type Rect, rectCenteredAt, rectOf, unionOfRects, zeroRect } from '../../basics/geometry/rect'
import { type Size, sizeOf } from '../../basics/geometry/size'
import type { Branch, GrowthConstraints, LayoutFactors } from '../../layout/figures/branch'
import type {
  BranchContext,
  LayoutFactorsContext,
  NodeContext,
  RevisedBranchContext,
  RevisedLayoutContext,
  RevisedLayoutFactorsContext,
  TopicContext,
  TopicLayout,
} from '../../layout/figures/topicContext'
import type { TopicFigure } from '../../layout/figures/topicFigure'
import type { TopicNode } from '../../layout/figures/topicNode'
import { allowAllGrowthDirections, assertLinearGrowthDirection } from '../../layout/queries/growthDirections'
import { nodePaddingsFor } from '../../layout/topic/node/nodePaddings'
import type { LinearGrowthDirection } from '../../toolkit/vocabulary/growthDirection'
import { titleNodeOfTable } from '../tables/cellNode'
import { layoutTreeTable, type TreeTable, type TreeTableCell, type TreeTableTopic } from './treeTableCells'
import {
  isTreeTableRoot,
  isTreeTableTopic,
  PREFERRED_DIRECTIONS_IN_CELLS,
  sideOfChildrenForClass,
  treeTableClassOfRoot,
} from './treeTableTopics'

// A table converges over the three passes. First every node is as large as its title needs it, which gives the widths
// of the columns. Then every node is as wide as its cell, which gives the heights of the rows. At last every node fills
// its cell, and the cells can be put together.
//
// Sizes go up to the root, and cells come down from it, from one topic to the next: a topic that read the root's table
// itself would be computed anew with every change anywhere in the table.

declare module '../../layout/figures/branch' {
  interface LayoutFactors {
    readonly treeTableRootTopicId?: string
    readonly treeTableLineWidth?: number
    /** Whether the cells draw all lines around themselves, because not the whole table is shown. */
    readonly forceFullBorders?: boolean
    /** From the second pass on: the cell that the pass before has found. */
    readonly treeTableCell?: TreeTableCell
  }
  interface Branch {
    /** What a topic of the table, and all below it, need of their cells; absent for other branches. */
    readonly treeTableTopic?: TreeTableTopic
    /** Of the root. */
    readonly treeTable?: TreeTable
  }
}

const DIRECTIONS_IN_CELLS: GrowthConstraints = {
  ...allowAllGrowthDirections(),
  preferredGrowthDirections: PREFERRED_DIRECTIONS_IN_CELLS,
}

export function computeTreeTableLayoutFactors(context: LayoutFactorsContext): LayoutFactors {
  const { topicId, topicFigure } = context
  const effectiveStructureClass = treeTableClassOfRoot(topicFigure)
  return {
    ...directionsOfTableTopic(context, sideOfChildrenForClass(effectiveStructureClass)),
    effectiveStructureClass,
    treeTableRootTopicId: topicId,
    treeTableLineWidth: topicFigure.viewAttributes.nodeBorderLineWidth,
    forceFullBorders: false,
  }
}

export function computeSubtreeTableLayoutFactors(context: LayoutFactorsContext): LayoutFactors {
  const parentFactors = requireValue(context.parentTopicFigure()).layoutFactors
  return {
    ...directionsOfTableTopic(context, 'right'),
    effectiveStructureClass: parentFactors.effectiveStructureClass,
    treeTableRootTopicId: parentFactors.treeTableRootTopicId,
    treeTableLineWidth: parentFactors.treeTableLineWidth,
    forceFullBorders: parentFactors.forceFullBorders || context.input.scopeTopicId === context.topicId,
  }
}

function directionsOfTableTopic(
  { constraints, topicFigure }: LayoutFactorsContext,
  primaryGrowthDirection: LinearGrowthDirection,
): LayoutFactors {
  const { visibleChildrenTopics } = topicFigure.viewAttributes
  const forEachChild = <Value>(value: Value) => new Map(visibleChildrenTopics.map(id => [id, value]))
  return {
    ...constraints(),
    primaryGrowthDirection,
    passiveGrowthDirectionForChildTopicById: forEachChild('right'),
    rangeGrowthDirectionForChildTopicById: forEachChild('down'),
    constraintsForChildTopicById: forEachChild(DIRECTIONS_IN_CELLS),
  }
}

export function coordinateTreeTableLayoutFactors(context: RevisedLayoutFactorsContext): LayoutFactors {
  // In a map the topic may have come to the other side.
  const factors = { ...context.computedLayoutFactors(), ...context.constraints() }
  const cell = cellInTable(context)
  return { ...factors, treeTableCell: cell, nodeMinWidth: cell.width }
}

export function validateTreeTableLayoutFactors(context: RevisedLayoutFactorsContext): LayoutFactors {
  return { ...coordinateTreeTableLayoutFactors(context), nodeMinHeight: cellInTable(context).height }
}

/**
 * The cell of a topic, or of a branch of another structure. Within a pass it is that of the pass before, as the root is
 * laid out last.
 */
export function cellInTable({ topicId, topicFigure, parentTopicFigure }: TopicContext): TreeTableCell {
  if (isTreeTableRoot(topicFigure)) return requireValue(topicFigure.branch.treeTable).rootCell
  const { childCellById } = requireValue(parentTopicFigure()?.layoutFactors.treeTableCell)
  return requireValue(childCellById.get(topicId)).cell
}

export function cellPaddingsOf({
  topicFigure,
  sheetFigure,
}: Pick<TopicContext, 'topicFigure' | 'sheetFigure'>): Insets {
  const { isCompactLayoutEnabled } = sheetFigure.viewAttributes
  return concatInsets(nodePaddingsFor(topicFigure.modelAttributes.primaryClass, isCompactLayoutEnabled), insetsOf(10))
}

function withCellPaddings(rect: Rect, context: Pick<TopicContext, 'topicFigure' | 'sheetFigure'>): Rect {
  return inset(rect, invertInsets(cellPaddingsOf(context)))
}

/** Branches of another structure get room around them in the first pass, and have it with them ever after. */
interface CellContentOptions {
  readonly padsForeignBranches: boolean
}

export function estimateTreeTableBranch(context: BranchContext): Branch {
  return { ...BARE_BRANCH, ...branchOfRoot(context, { padsForeignBranches: true }) }
}

export function estimateSubtreeTableBranch(context: BranchContext): Branch {
  return { ...BARE_BRANCH, ...branchOfTableTopic(context, { padsForeignBranches: true }) }
}

// These two don't read the estimate, which changes with every letter that is typed into a cell below.

export function coordinateTreeTableBranch(context: BranchContext): Branch {
  return { ...BARE_BRANCH, ...branchOfRoot(context, { padsForeignBranches: false }) }
}

export function coordinateSubtreeTableBranch(context: BranchContext): Branch {
  return { ...BARE_BRANCH, ...branchOfTableTopic(context, { padsForeignBranches: false }) }
}

export function validateTreeTableBranch(context: RevisedBranchContext): Branch {
  const branch = context.computedBranch()
  return {
    ...branch,
    offsetForChildTopicById: offsetsInCells(context),
    extendedBounds: requireValue(branch.treeTable).tableBounds,
  }
}

export function validateSubtreeTableBranch(context: RevisedBranchContext): Branch {
  return { ...context.computedBranch(), offsetForChildTopicById: offsetsInCells(context) }
}

const BARE_BRANCH: Branch = {
  majorSpacing: 0,
  minorSpacing: 0,
  arrowSpacing: 0,
  offsetForChildTopicById: new Map(),
  calloutOffset: null,
  foldButtonMetrics: null,
  bounds: zeroRect,
}

type NodeAndFigures = Pick<BranchContext, 'topicFigure' | 'sheetFigure' | 'node'>
type PlacedChildren = Pick<Branch, 'offsetForChildTopicById' | 'extendedBounds'>

function branchOfRoot(context: NodeAndFigures, options: CellContentOptions): Partial<Branch> {
  const { primaryGrowthDirection, treeTableLineWidth } = context.topicFigure.layoutFactors
  const branch = branchOfTableTopic(context, options)
  return {
    ...branch,
    treeTable: layoutTreeTable(
      requireValue(branch.treeTableTopic),
      context.node.nodeView,
      assertLinearGrowthDirection(primaryGrowthDirection),
      requireValue(treeTableLineWidth),
    ),
  }
}

function branchOfTableTopic(context: NodeAndFigures, options: CellContentOptions): Partial<Branch> {
  return { ...stackBesideNode(context, options), treeTableTopic: tableTopicOf(context, options) }
}

function tableTopicOf(context: NodeAndFigures, options: CellContentOptions): TreeTableTopic {
  const { topicFigure, sheetFigure, node } = context
  const children = topicFigure.viewAttributes.visibleChildrenTopics.map(topicId => {
    const child = requireValue(sheetFigure.topicFigureByTopicId.get(topicId))
    const { treeTableTopic } = child.branch
    return treeTableTopic ?? { topicId, contentSize: sizeOf(boxOfBranch(context, child, options)), children: [] }
  })
  return { topicId: topicFigure.topicId, contentSize: sizeOf(node.nodeView), children }
}

function boxOfBranch(
  { sheetFigure }: Pick<NodeAndFigures, 'sheetFigure'>,
  figure: TopicFigure,
  { padsForeignBranches }: CellContentOptions,
): Rect {
  const bounds = rectOf(figure.branch.bounds)
  return padsForeignBranches && !isTreeTableTopic(figure)
    ? withCellPaddings(bounds, { topicFigure: figure, sheetFigure })
    : bounds
}

/** The children in one column beside their topic: roughly the shape of the table, until the cells have their sizes. */
function stackBesideNode(context: NodeAndFigures, options: CellContentOptions): PlacedChildren {
  const { topicFigure, sheetFigure, node } = context
  const { primaryGrowthDirection: side, treeTableLineWidth = 0 } = topicFigure.layoutFactors
  const boxes = topicFigure.viewAttributes.visibleChildrenTopics.map(id => ({
    id,
    box: boxOfBranch(context, requireValue(sheetFigure.topicFigureByTopicId.get(id)), options),
  }))
  const nodeRect = rectOf(node.nodeView)
  const height = boxes.reduce((sum, { box }) => sum + box.height + treeTableLineWidth, -treeTableLineWidth)
  let extendedBounds = nodeRect
  const offsets = new Map<string, Point>()
  let y = startOfStack(nodeRect, side, height, treeTableLineWidth)
  for (const { id, box } of boxes) {
    const x = leftOfBox(nodeRect, side, box, treeTableLineWidth)
    offsets.set(id, { x: x - box.x, y: y - box.y })
    extendedBounds = unionOfRects(extendedBounds, { x, y, width: box.width, height: box.height })
    y += box.height + treeTableLineWidth
  }
  return { offsetForChildTopicById: offsets, extendedBounds }
}

function startOfStack(node: Rect, side: string, height: number, lineWidth: number): number {
  if (side === 'down') return node.y + node.height + lineWidth
  if (side === 'up') return node.y - lineWidth - height
  return centerOf(node).y - height / 2
}

function leftOfBox(node: Rect, side: string, box: Size, lineWidth: number): number {
  if (side === 'right') return node.x + node.width + lineWidth
  if (side === 'left') return node.x - lineWidth - box.width
  return node.x
}

/** Every child in its cell: the nodes of the table fill theirs, other branches stand in the middle. */
function offsetsInCells({ topicFigure, sheetFigure, node }: NodeAndFigures): ReadonlyMap<string, Point> {
  const cell = requireValue(topicFigure.layoutFactors.treeTableCell)
  const ownRect = rectCenteredAt(centerOf(node.nodeView), sizeOf(cell))
  return new Map(
    topicFigure.viewAttributes.visibleChildrenTopics.map(id => {
      const placed = requireValue(cell.childCellById.get(id))
      const child = requireValue(sheetFigure.topicFigureByTopicId.get(id))
      const target = centerOf({ ...translate(ownRect, placed.offset), ...sizeOf(placed.cell) })
      const own = centerOf(isTreeTableTopic(child) ? child.node.nodeView : child.branch.bounds)
      return [id, { x: target.x - own.x, y: target.y - own.y }]
    }),
  )
}

export function validateTreeTableLayout({ topicFigure }: TopicContext, layout: TopicLayout): TopicLayout {
  const { tableBounds } = requireValue(layout.branch.treeTable)
  const lineWidth = requireValue(topicFigure.layoutFactors.treeTableLineWidth)
  return { ...layout, node: titleNodeOfTable(layout.node, tableBounds, lineWidth) }
}

/** The layout of a topic whose whole branch has one cell: the topic can be hit everywhere in it. */
export function treeTableCellTopicLayout(context: RevisedLayoutContext, layout: TopicLayout): TopicLayout {
  const bounds = rectOf(layout.branch.bounds)
  // A branch that has outgrown its first cell, as grids do, keeps the room around it.
  const needed = context.layoutIntent === 'coordinate' ? withCellPaddings(bounds, context) : bounds
  const cell = unionOfRects(rectCenteredAt(centerOf(bounds), sizeOf(cellInTable(context))), needed)
  return {
    ...layout,
    node: { ...layout.node, nodeHitTestRegion: cell, nodeOutlineBounds: cell },
    branch: { ...layout.branch, bounds: cell },
  }
}

/** The same for a node that is drawn between two runs, as while its title is edited. */
export function treeTableCellNode(context: NodeContext, node: TopicNode): TopicNode {
  const { topicId, sheetFigure, outdatedSheetFigureRef } = context
  const { topicFigureByTopicId } = outdatedSheetFigureRef.current ?? sheetFigure
  const former = topicFigureByTopicId.get(topicId)
  const parentId = former?.modelAttributes.parentTopicId ?? null
  const placed =
    parentId === null
      ? undefined
      : topicFigureByTopicId.get(parentId)?.layoutFactors.treeTableCell?.childCellById.get(topicId)
  if (!former || !placed) return node
  const cell = rectCenteredAt(centerOf(former.branch.bounds), sizeOf(placed.cell))
  const region = unionOfRects(
    translate(cell, node.nodeView.x - former.node.nodeView.x),
    withCellPaddings(rectOf(node.nodeView), context),
  )
  return { ...node, nodeHitTestRegion: region, nodeOutlineBounds: region }
}
