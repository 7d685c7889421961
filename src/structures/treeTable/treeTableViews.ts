import { requireValue } from '../../basics/existence'
import { centerOf, type Rect, rectCenteredAt } from '../../basics/geometry/rect'
import { type Size, sizeOf } from '../../basics/geometry/size'
import { type TopicContext, topicFigureContext } from '../../layout/figures/topicContext'
import type { TopicFigure } from '../../layout/figures/topicFigure'
import type { ViewRecord } from '../../toolkit/view/viewRecord'
import { type CellSides, tableCellBorderPath } from '../tables/cellBorder'
import { tableCellBorderViews, tableCellFillViews } from '../tables/cellViews'
import { cellInTable } from './treeTableLayout'
import { isTreeTableTopic } from './treeTableTopics'

/** The topic's cell in the topic's own coordinates. */
export function rectOfTreeTableCell(figure: TopicFigure, cell: Size): Rect {
  return rectCenteredAt(centerOf(isTreeTableTopic(figure) ? figure.node.nodeView : figure.branch.bounds), sizeOf(cell))
}

/** The lines around the title of the root. */
export function treeTableRootBackgroundViews(context: TopicContext): readonly ViewRecord[] {
  const { treeTableCell } = context.topicFigure.layoutFactors
  return cellBorderViews(context, context, requireValue(treeTableCell), false)
}

/** The lines around the cell of a topic below the root, in the root's style. */
export function treeTableBackgroundViews(context: TopicContext): readonly ViewRecord[] {
  const { treeTableCell, forceFullBorders } = context.topicFigure.layoutFactors
  return cellBorderViews(
    context,
    rootContextOf(context, context.topicFigure),
    requireValue(treeTableCell),
    forceFullBorders,
  )
}

/** The same for a cell that holds a branch of another structure. */
export function treeTableCellBorderViews(context: TopicContext): readonly ViewRecord[] {
  const parent = requireValue(context.parentTopicFigure())
  const isClosed = parent.layoutFactors.forceFullBorders || context.input.scopeTopicId === context.topicId
  return cellBorderViews(context, rootContextOf(context, parent), cellInTable(context), isClosed)
}

/** Such a cell is filled as a whole, in place of the topic's node. */
export function treeTableCellFillViews(context: TopicContext): readonly ViewRecord[] {
  const { topicId, topicFigure } = context
  const { nodeFillColor, nodeFillPattern } = topicFigure.viewAttributes
  const rootContext = rootContextOf(context, requireValue(context.parentTopicFigure()))
  return tableCellFillViews(rootContext, rectOfTreeTableCell(topicFigure, cellInTable(context)), {
    id: `topic-tree-table-cell-background:${topicId}`,
    color: nodeFillPattern === 'none' ? null : nodeFillColor,
    lineWidth: rootContext.topicFigure.viewAttributes.nodeBorderLineWidth,
    // The text is made to be read on the topic's own fill.
    fillPattern: nodeFillPattern,
  })
}

function rootContextOf(context: TopicContext, tableTopic: TopicFigure): TopicContext {
  return topicFigureContext(context, requireValue(tableTopic.layoutFactors.treeTableRootTopicId))
}

function cellBorderViews(
  { topicId, topicFigure }: TopicContext,
  rootContext: TopicContext,
  cell: Size & CellSides,
  isClosed = false,
): readonly ViewRecord[] {
  const { nodeBorderLineColor, nodeBorderLinePattern, nodeBorderLineWidth } = rootContext.topicFigure.viewAttributes
  const path = tableCellBorderPath(rectOfTreeTableCell(topicFigure, cell), nodeBorderLineWidth, cell, { isClosed })
  return tableCellBorderViews(rootContext, path, {
    id: `topic-tree-table-cell-border-line:${topicId}`,
    color: nodeBorderLinePattern === 'none' ? null : nodeBorderLineColor,
    lineWidth: nodeBorderLineWidth,
  })
}
