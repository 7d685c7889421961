/*
 * Computes where topics can be dropped in a grid and the view that marks the place. For a grid
 * with children, each row gets its own targets, and every target carries its bar with it. An empty
 * grid has a single target without a bar, for which makeGridDropIndicator draws a rounded box
 * below the title. Regions and bars are relative to the grid's topic and rely on the cell bounds
 * in its branch, so the branch must be computed first.
 */
import { compactMap, requireValue } from '../../basics/existence'
import { pathForRect, pathForRoundedRect } from '../../basics/geometry/path'
import type { Point } from '../../basics/geometry/point'
import {
  bottomLeftOf,
  bottomMiddleOf,
  bottomOf,
  bottomRightOf,
  boundsOfPoints,
  leftOf,
  type Rect,
  rightOf,
  topLeftOf,
  topMiddleOf,
  topOf,
} from '../../basics/geometry/rect'
import type { DropTarget } from '../../layout/figures/branch'
import type { DropIndicatorContext, TopicContext } from '../../layout/figures/topicContext'
import type { ShapeView, ViewRecord } from '../../toolkit/view/viewRecord'
import {
  DROP_INDICATOR_COLOR,
  DROP_INDICATOR_CORNER_RADIUS,
  DROP_INDICATOR_HEIGHT,
  DROP_INDICATOR_WIDTH,
} from '../dropping/dropIndicators'
import { gridCellAroundTopic, isLeafGridTopic } from './gridTopics'

/** How far below a grid without children its first child may be dropped. */
const GRID_EMPTY_DROP_DEPTH = 30
const GRID_DROP_BAR_WIDTH = 6

/** Before each child and behind the last one of every row, where a bar shows the place; below the title of an empty grid. */
export function computeGridDropTargets(context: TopicContext): readonly DropTarget[] {
  const { visibleChildrenTopics } = context.topicFigure.viewAttributes
  const { boundsOfCellForTopicById: cells, numberOfColumns = 0 } = context.topicFigure.branch
  // A child without a cell is left out, and so the positions below count only children that have
  // one.
  const children = compactMap(visibleChildrenTopics, id => cells?.get(id))
  // An empty grid has 0 columns and no rows, so the loop below would give it no target at all.
  if (children.length === 0) return [targetOfEmptyGrid(context)]
  const targets: DropTarget[] = []
  for (let start = 0; start < children.length; start += numberOfColumns) {
    const row = children.slice(start, start + numberOfColumns)
    const isLastRow = start + numberOfColumns >= children.length
    // A row of n children has n + 1 slots. Five children in three columns give 4 + 3 targets, and
    // index 3 is reached both behind the first row and before the second.
    for (let slot = 0; slot <= row.length; slot++) targets.push(targetInRow(context, row, { start, slot, isLastRow }))
  }
  return targets
}

export function makeGridDropIndicator({ topicFigure, dropTarget }: DropIndicatorContext): ViewRecord | null {
  // Targets in rows bring their own bar; what follows is for the target of an empty grid.
  if (dropTarget.indicatorView) return dropTarget.indicatorView
  const rect: Rect = {
    x: -DROP_INDICATOR_WIDTH / 2,
    y: bottomOf(topicFigure.node.nodeView) + GRID_EMPTY_DROP_DEPTH,
    width: DROP_INDICATOR_WIDTH,
    height: DROP_INDICATOR_HEIGHT,
  }
  return indicatorView(dropTarget.drop.id, pathForRoundedRect(rect, DROP_INDICATOR_CORNER_RADIUS))
}

function targetOfEmptyGrid(context: TopicContext): DropTarget {
  const { topicId, topicFigure } = context
  const { node, branch } = topicFigure
  // The table has a cell for the title even without children, so a missing one is an error.
  const titleCell = requireValue(branch.boundsOfCellForTopicById?.get(topicId))
  const { x, y } = bottomRightOf(titleCell)
  // The region covers all the given points, so the lower one of two limits counts: the fixed depth
  // below the title, or the bottom of the cell that this grid stands in.
  return {
    drop: { id: `${topicId}:0`, parentTopicId: topicId, insertionIndex: 0 },
    region: boundsOfPoints(
      bottomLeftOf(node.nodeView),
      { x, y: y + GRID_EMPTY_DROP_DEPTH },
      ...pointsAtBottomOfOwnCell(context),
    ),
  }
}

interface RowSlot {
  /** The place of the row's first child among all children. */
  readonly start: number
  /**
   * From 0, before the row's first child, up to the length of the row, behind its last one.
   */
  readonly slot: number
  readonly isLastRow: boolean
}

function targetInRow(context: TopicContext, row: readonly Rect[], { start, slot, isLastRow }: RowSlot): DropTarget {
  const { topicId, topicFigure } = context
  const { branch, layoutFactors } = topicFigure
  const id = `${topicId}${start}:${slot}`
  const previous = row[slot - 1]
  const next = row[slot]
  // At slot 0 there is no previous cell, and behind the last child no next one. A row is never
  // empty, so at least one of the two exists.
  const cell = next ?? requireValue(previous)
  const halfLine = (layoutFactors.gridCellBorderLineWidth ?? 0) / 2
  // Cells end where their lines begin, so half a line leads to its middle. With a left edge at 100
  // and a line of 4, the middle is at 98, and the bar reaches from 95 to 101.
  const middleOfLine = next ? leftOf(cell) - halfLine : rightOf(cell) + halfLine
  const bar: Rect = {
    x: middleOfLine - GRID_DROP_BAR_WIDTH / 2,
    y: topOf(cell),
    width: GRID_DROP_BAR_WIDTH,
    height: cell.height,
  }
  // Behind the last child, the region goes on to the right edge of the whole grid, so that the
  // empty places of a short row can be dropped on too.
  const end: Point = next ? bottomMiddleOf(next) : { x: rightOf(branch.extendedBounds ?? cell), y: bottomOf(cell) }
  // Below the last note of a column there may be free room down to the end of the column's cell,
  // and a drop there should still append a note.
  const isBehindLastNote = !next && isLastRow && isLeafGridTopic(topicFigure)
  return {
    drop: { id, parentTopicId: topicId, insertionIndex: start + slot },
    region: boundsOfPoints(
      previous ? topMiddleOf(previous) : topLeftOf(cell),
      end,
      ...(isBehindLastNote ? pointsAtBottomOfOwnCell(context) : []),
    ),
    indicatorView: indicatorView(id, pathForRect(bar)),
  }
}

/** A grid in the cell of another one can be dropped on down to the bottom of that cell, as far as its node is wide. */
function pointsAtBottomOfOwnCell({ topicId, topicFigure, parentTopicFigure }: TopicContext): readonly Point[] {
  const cell = gridCellAroundTopic(topicId, parentTopicFigure())
  // A grid that is not in another grid's cell adds no points, and its region stays as it is.
  if (!cell) return []
  const { nodeView } = topicFigure.node
  return [
    { x: leftOf(nodeView), y: bottomOf(cell) },
    { x: rightOf(nodeView), y: bottomOf(cell) },
  ]
}

function indicatorView(dropId: string, path: ShapeView['path']): ShapeView {
  return { id: `topic-drop-indicator-grid-cell:${dropId}`, type: 'shape', path, fillColor: DROP_INDICATOR_COLOR }
}
