/*
 * Computes the widths on which the trees in a grid agree and hands them down through the layout
 * factors. Measuring goes upwards: each branch joins the bounds of its node with those of its
 * children, and the grid collects the widest values by level and by column. Applying goes
 * downwards: the tree reads the factors of the grid, its descendants those of their parent, and
 * each copies what the next level needs. A topic that failed to copy them would cut off all topics
 * below it.
 */
import { requireValue } from '../../basics/existence'
import { inset, invertInsets } from '../../basics/geometry/insets'
import { translate } from '../../basics/geometry/point'
import { boundsOfRects, leftOf, type Rect, rectOf, rightOf } from '../../basics/geometry/rect'
import type { Branch, LayoutFactors } from '../../layout/figures/branch'
import type {
  BranchContext,
  RevisedLayoutContext,
  RevisedLayoutFactorsContext,
  TopicContext,
  TopicLayout,
} from '../../layout/figures/topicContext'
import type { TopicFigure } from '../../layout/figures/topicFigure'
import { walkTreeDepthFirst } from '../../layout/queries/topicFigures'
import { topicBranchOuterBoundsOf } from '../../layout/topic/passes/branchBounds'
import { StructureFamily } from '../../toolkit/vocabulary/structureClasses'
import { GRID_CELL_PADDINGS } from './gridPlacement'

// The trees in the cells of a grid agree on their widths over the passes: first all nodes are as wide as they need to
// be; then those of one level become as wide as the widest of them, and the top ones as wide as their columns; in the
// end the last topics of each row fill what is left of it. Maps of widths have depth levels or column indices, written
// as texts, for keys.

type Widths = ReadonlyMap<string, number>

/**
 * All of these fields are optional, as topics outside such grids never get them; code that reads
 * them has to cope with undefined.
 */
declare module '../../layout/figures/branch' {
  interface LayoutFactors {
    readonly justifiedNodeWidthByDepthLevel?: Widths
    /** Of a grid. */
    readonly justifiedBranchWidthByColumn?: Widths
    /** Of a tree in a cell, as the next one: how wide its widest branch of each level is. */
    readonly justifiedBranchWidthByDepthLevel?: Widths
    /** What its branches leave free on the right. */
    readonly remainingGridCellWidth?: number
  }
  interface Branch {
    /** What nodes alone cover, without the boundaries, summaries, callouts and buttons around them. */
    readonly justifiedBounds?: Rect
  }
}

/**
 * The children need their own bounds and offsets first, so this works from the leaves upwards. A
 * leaf is covered by its node alone.
 */
export function branchWithJustifiedBounds(context: BranchContext, next: () => Branch): Branch {
  const branch = next()
  const boundsOfChildren = childFiguresOf(context, context.topicFigure).map(child => boundsInParent(child, branch))
  return { ...branch, justifiedBounds: requireValue(boundsOfRects(context.node.nodeOuterBounds, boundsOfChildren)) }
}

/** The fold button hangs on the edge of the node. Trees with and without one line up only if it takes no width. */
export function layoutWithoutWidthOfButton(
  { topicFigure, sheetFigure }: RevisedLayoutContext,
  next: () => TopicLayout,
): TopicLayout {
  // The bounds are measured again as if there were no button, but only x and width are taken over.
  // Height and the metrics of the button itself stay, so it is still there to be drawn.
  const layout = next()
  const { node, branch } = layout
  const branchWithoutButton: Branch = { ...branch, foldButtonMetrics: null }
  const bounds = topicBranchOuterBoundsOf({ sheetFigure, topicFigure, node, branch: branchWithoutButton })
  // Inverted insets enlarge the rect, which adds the paddings of the cell around the measured
  // bounds.
  const { x, width } = inset(bounds, invertInsets(GRID_CELL_PADDINGS))
  return { ...layout, branch: { ...branch, bounds: { ...branch.bounds, x, width } } }
}

function childFiguresOf(
  { sheetFigure }: Pick<TopicContext, 'sheetFigure'>,
  parent: TopicFigure,
): readonly TopicFigure[] {
  return parent.viewAttributes.visibleChildrenTopics.map(id => requireValue(sheetFigure.topicFigureByTopicId.get(id)))
}

/**
 * Topics of other families, such as an ordinary branch in a neighboring cell, have no justified
 * bounds and count with their whole branch.
 */
function justifiedBoundsOf({ branch }: TopicFigure): Rect {
  return branch.justifiedBounds ?? rectOf(branch.bounds)
}

/**
 * Bounds are relative to the topic they belong to; the offset moves them into the coordinates of
 * its parent. Each visible child must therefore have an offset.
 */
function boundsInParent(child: TopicFigure, { offsetForChildTopicById }: Branch): Rect {
  return translate(justifiedBoundsOf(child), requireValue(offsetForChildTopicById.get(child.topicId)))
}

/**
 * Levels are compared among justified trees only, while columns are measured over all children. A
 * grid without such trees gets no maps at all, which tells the later steps to leave everything
 * alone.
 */
export function coordinateWidthsInGrid(context: RevisedLayoutFactorsContext, next: () => LayoutFactors): LayoutFactors {
  const children = childFiguresOf(context, context.topicFigure)
  const trees = children.filter(isJustifiedTree)
  if (trees.length === 0) return next()
  const nodeWidths = trees.flatMap(tree =>
    branchFiguresOf(context, tree).map(figure => [levelOf(figure), figure.node.nodeView.width] as const),
  )
  return {
    ...next(),
    justifiedNodeWidthByDepthLevel: widestOf(nodeWidths),
    justifiedBranchWidthByColumn: branchWidthsByColumn(context),
  }
}

/**
 * The widths of the levels are kept as agreed before, but columns are measured again, because
 * branches have grown with their nodes in the meantime.
 */
export function validateWidthsInGrid(context: RevisedLayoutFactorsContext, next: () => LayoutFactors): LayoutFactors {
  const { justifiedNodeWidthByDepthLevel } = context.computedLayoutFactors()
  return justifiedNodeWidthByDepthLevel
    ? { ...next(), justifiedNodeWidthByDepthLevel, justifiedBranchWidthByColumn: branchWidthsByColumn(context) }
    : next()
}

function isJustifiedTree({ extendedAttributes }: TopicFigure): boolean {
  return extendedAttributes.structureFamily === StructureFamily.JustifiedTreeChartOfGrid
}

/** A topic and its visible descendants, without summary topics and callouts. */
function branchFiguresOf(context: TopicContext, topicFigure: TopicFigure): readonly TopicFigure[] {
  return [...walkTreeDepthFirst(topicFigure, figure => childFiguresOf(context, figure))]
}

function levelOf({ modelAttributes }: TopicFigure): string {
  return `${modelAttributes.depthLevel}`
}

/**
 * An ordinary branch counts as well, so a wide one also widens the trees above and below it.
 * Children without a cell are left out.
 */
function branchWidthsByColumn(context: RevisedLayoutFactorsContext): Widths {
  const grid = context.computedBranch()
  return widestOf(
    childFiguresOf(context, context.topicFigure).flatMap(child => {
      const column = columnIn(grid, child.topicId)
      return column === null ? [] : [[column, justifiedBoundsOf(child).width] as const]
    }),
  )
}

function columnIn({ indicesOfCellForTopicById }: Branch, topicId: string): string | null {
  const indices = indicesOfCellForTopicById?.get(topicId)
  return indices ? `${indices.columnIndex}` : null
}

/**
 * Keeps the largest width for each key: 120 and 150 for column "0" and 80 for column "1" give 150
 * and 80.
 */
function widestOf(entries: readonly (readonly [string, number])[]): Widths {
  const widths = new Map<string, number>()
  for (const [key, width] of entries) widths.set(key, Math.max(widths.get(key) ?? 0, width))
  return widths
}

/**
 * The topic in the cell takes the width of its column instead of that of its level. It keeps the
 * map of levels only to pass it on to its children.
 */
export function coordinateJustifiedTree(context: RevisedLayoutFactorsContext): LayoutFactors {
  const factors = context.computedLayoutFactors()
  const grid = context.parentTopicFigure()
  const { justifiedNodeWidthByDepthLevel } = grid?.layoutFactors ?? {}
  return grid && justifiedNodeWidthByDepthLevel
    ? { ...factors, justifiedNodeWidthByDepthLevel, nodeMinWidth: widthOfColumn(context, grid) }
    : factors
}

export function validateJustifiedTree(context: RevisedLayoutFactorsContext): LayoutFactors {
  const factors = context.computedLayoutFactors()
  const grid = context.parentTopicFigure()
  if (!grid) return factors
  const branch = context.computedBranch()
  const { topicFigure } = context
  const branchWidths = branchFiguresOf(context, topicFigure).map(
    figure => [levelOf(figure), justifiedBoundsOf(figure).width] as const,
  )
  // Null when the tree has no visible children; then there is no row to fill and the remaining
  // width is 0.
  const boundsOfChildren = boundsOfRects(
    childFiguresOf(context, topicFigure).map(child => boundsInParent(child, branch)),
  )
  const width = widthOfColumn(context, grid)
  // With a left edge at -100 and a column of 300 the right edge is at 200; children that end at
  // 150 leave 50 free. Children reaching beyond the edge leave 0, never a negative width.
  const rightEdge = leftOf(justifiedBoundsOf(topicFigure)) + width
  return {
    ...factors,
    nodeMinWidth: width,
    justifiedBranchWidthByDepthLevel: widestOf(branchWidths),
    remainingGridCellWidth: boundsOfChildren ? Math.max(0, rightEdge - rightOf(boundsOfChildren)) : 0,
  }
}

/**
 * A topic without a column, or in a grid without measured columns, keeps its own width.
 */
function widthOfColumn({ topicId, topicFigure }: TopicContext, grid: TopicFigure): number {
  const column = columnIn(grid.branch, topicId)
  const widthOfColumn = column === null ? undefined : grid.layoutFactors.justifiedBranchWidthByColumn?.get(column)
  return widthOfColumn ?? justifiedBoundsOf(topicFigure).width
}

/**
 * The map is copied into the factors of this topic because its children look only at their parent,
 * not at the grid.
 */
export function coordinateJustifiedLogicChart(context: RevisedLayoutFactorsContext): LayoutFactors {
  const factors = context.computedLayoutFactors()
  const { justifiedNodeWidthByDepthLevel } = context.parentTopicFigure()?.layoutFactors ?? {}
  return justifiedNodeWidthByDepthLevel
    ? {
        ...factors,
        justifiedNodeWidthByDepthLevel,
        nodeMinWidth: justifiedNodeWidthByDepthLevel.get(levelOf(context.topicFigure)),
      }
    : factors
}

/**
 * Only leaves are stretched; topics with children pass both values on. Say the widest branch of a
 * level is 200, made of a node of 80, a gap of 10 and a leaf of 110, with 50 left free. A leaf on
 * that level becomes 250 wide and the deeper one 160, so both rows end at the same edge: 80 + 10 +
 * 160 = 250.
 */
export function validateJustifiedLogicChart(context: RevisedLayoutFactorsContext): LayoutFactors {
  const factors = context.computedLayoutFactors()
  const { topicFigure } = context
  const { justifiedBranchWidthByDepthLevel, remainingGridCellWidth } = context.parentTopicFigure()?.layoutFactors ?? {}
  // Without widths from the parent this topic has nothing to align with and keeps the factors it
  // has.
  if (!justifiedBranchWidthByDepthLevel) return factors
  const branchWidth = justifiedBranchWidthByDepthLevel.get(levelOf(topicFigure))
  const isLeaf = topicFigure.viewAttributes.visibleChildrenTopics.length === 0
  return isLeaf && branchWidth !== undefined && remainingGridCellWidth !== undefined
    ? { ...factors, justifiedBranchWidthByDepthLevel, nodeMinWidth: branchWidth + remainingGridCellWidth }
    : { ...factors, justifiedBranchWidthByDepthLevel, remainingGridCellWidth }
}
