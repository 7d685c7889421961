/*
 * Turns the cell that the layout has stored for a table topic into drop targets, each with a
 * region to hit and a bar that shows the insertion place. The cell and line width are read from
 * the layout factors, so targets can only be computed once a pass has put them there. Child
 * offsets are relative to the topic's own cell, whose rect therefore anchors everything.
 */
import { requireValue } from '../../basics/existence'
import { pathForRect } from '../../basics/geometry/path'
import { type Point, translate } from '../../basics/geometry/point'
import {
  bottomLeftOf,
  bottomOf,
  bottomRightOf,
  boundsOfPoints,
  leftOf,
  type Rect,
  topLeftOf,
  topOf,
  unionOfRects,
} from '../../basics/geometry/rect'
import { sizeOf } from '../../basics/geometry/size'
import type { DropTarget } from '../../layout/figures/branch'
import type { TopicContext } from '../../layout/figures/topicContext'
import { transposerForGrowthDirection } from '../../layout/queries/growthDirections'
import type { ShapeView } from '../../toolkit/view/viewRecord'
import { DROP_INDICATOR_COLOR } from '../dropping/dropIndicators'
import { primaryDirectionOf } from '../dropping/dropTargets'
import { rectOfTreeTableCell } from './treeTableViews'

/** Across the edge at which a first child would get its cell. */
const DEPTH_OF_EDGE_REGION = 60
const BAR_WIDTH = 6

/** Where topics can be dropped among the children of a table topic: a place between two cells, or beside its own. */
export function computeTreeTableDropTargets(context: TopicContext): readonly DropTarget[] {
  const { topicId, topicFigure } = context
  const cell = requireValue(topicFigure.layoutFactors.treeTableCell)
  const ownRect = rectOfTreeTableCell(topicFigure, cell)
  const target = (insertionIndex: number, region: Rect, barStart: Point, barEnd: Point): DropTarget => {
    const id = `${topicId}:${insertionIndex}`
    return {
      drop: { id, parentTopicId: topicId, insertionIndex },
      region,
      indicatorView: treeTableDropIndicatorBar(`topic-drop-indicator-tree-table-cell:${id}`, barStart, barEnd),
    }
  }

  // The map keeps the order in which the children were laid out, so an index here is also an
  // insertion index.
  const childRects = Array.from(cell.childCellById.values(), child => ({
    ...translate(ownRect, child.offset),
    ...sizeOf(child.cell),
  }))
  // Without children, the band straddles the edge towards which children would grow. In the turned
  // frame that edge is the bottom: at 100, the band reaches from 70 to 130.
  if (childRects.length === 0) {
    const frame = transposerForGrowthDirection(primaryDirectionOf(context))
    const rect = frame.tRect(ownRect)
    const band = { ...rect, y: bottomOf(rect) - DEPTH_OF_EDGE_REGION / 2, height: DEPTH_OF_EDGE_REGION }
    return [target(0, frame.rRect(band), frame.rPoint(bottomLeftOf(rect)), frame.rPoint(bottomRightOf(rect)))]
  }

  const halfLine = requireValue(topicFigure.layoutFactors.treeTableLineWidth) / 2
  const endOfBars = leftOf(ownRect) + cell.distanceToEndOfBars
  return Array.from({ length: childRects.length + 1 }, (_, index) => {
    const previous = childRects[index - 1]
    const next = childRects[index]
    // The next cell decides where the bar stands. Only the place after the last child has none,
    // and there a previous cell must exist, as the list isn't empty.
    const start = next ? translate(topLeftOf(next), -halfLine) : translate(bottomLeftOf(previous!), halfLine)
    return target(index, regionBetween(previous, next), start, { x: endOfBars, y: start.y })
  })
}

/** From the middle of one cell to the middle of the next; at the ends, half a cell. */
function regionBetween(previous: Rect | undefined, next: Rect | undefined): Rect {
  // At least one neighbour must be given. Cells from 0 to 40 and from 42 to 82 give a region from
  // 20 to 62, so the line between them is covered too.
  const lowerHalf = previous && { ...previous, y: topOf(previous) + previous.height / 2, height: previous.height / 2 }
  const upperHalf = next && { ...next, height: next.height / 2 }
  return lowerHalf && upperHalf ? unionOfRects(lowerHalf, upperHalf) : (lowerHalf ?? upperHalf)!
}

export function treeTableDropIndicatorBar(id: string, start: Point, end: Point): ShapeView {
  const line = boundsOfPoints(start, end)
  // The bounds have no thickness across the line, so the bar is widened evenly: a level line at
  // 100 fills 97 to 103.
  const bar =
    start.x === end.x
      ? { ...line, x: line.x - BAR_WIDTH / 2, width: BAR_WIDTH }
      : { ...line, y: line.y - BAR_WIDTH / 2, height: BAR_WIDTH }
  return { id, type: 'shape', path: pathForRect(bar), fillColor: DROP_INDICATOR_COLOR, strokeColor: null }
}
