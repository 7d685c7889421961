/*
 * Draws what lies behind a topic in a grid: the fill of its cell and the lines around it. Both
 * helpers look up the cell through the parent's figure and give no views if there is none. The
 * fill's color and pattern come from the topic in the cell, whereas the lines take theirs from the
 * grid, so that they look the same in all its cells.
 */
import { type SupplementariesContext, type TopicContext, topicFigureContext } from '../../layout/figures/topicContext'
import { colorOf } from '../../layout/style/styleValues'
import type { ViewRecord } from '../../toolkit/view/viewRecord'
import { tableCellBorderPath } from '../tables/cellBorder'
import { tableCellBorderViews, tableCellFillViews } from '../tables/cellViews'
import { gridStyleValueOf } from './gridStyle'
import { gridCellAroundTopic } from './gridTopics'

/** The fill and the lines of a topic's cell, with whatever else lies behind the topic in between. */
export function gridCellBackgroundViews(
  context: SupplementariesContext,
  next: () => readonly ViewRecord[],
): readonly ViewRecord[] {
  // Later views lie above earlier ones, so the fill has to come first, or it would cover the
  // others.
  return [...fillViews(context), ...next(), ...borderViews(context)]
}

function fillViews(context: TopicContext): readonly ViewRecord[] {
  const { topicId, topicFigure, parentTopicFigure } = context
  const parent = parentTopicFigure()
  const cell = gridCellAroundTopic(topicId, parent)
  if (!parent || !cell) return []
  return tableCellFillViews(context, cell, {
    id: `topic-grid-cell-background:${topicId}`,
    color: colorOf(gridStyleValueOf(topicFigure, 'grid-cell-fill-color')),
    lineWidth: parent.viewAttributes.connectionLineWidth,
    fillPattern: gridStyleValueOf(topicFigure, 'grid-cell-fill-pattern'),
  })
}

function borderViews(context: TopicContext): readonly ViewRecord[] {
  const { topicId, input, parentTopicFigure } = context
  const parent = parentTopicFigure()
  const cell = gridCellAroundTopic(topicId, parent)
  const indices = parent?.branch.indicesOfCellForTopicById?.get(topicId)
  if (!parent || !cell || !indices) return []
  // The same width was used to space the cells in the table, so the lines fit the gaps between
  // them.
  const lineWidth = parent.layoutFactors.gridCellBorderLineWidth ?? 0
  // The first row is that of the title, whose cell has no lines.
  const sides = { isInFirstRow: indices.rowIndex === 1, isInFirstColumn: indices.columnIndex === 0 }
  // In a grid with two columns, the third child has row 2 and column 0: it is in the first column,
  // but not in the first row. The path is closed only for the topic that is itself the scope of
  // the input.
  const path = tableCellBorderPath(cell, lineWidth, sides, { isClosed: input.scopeTopicId === topicId })
  // The context is switched to the grid's topic, since the style of the lines belongs to it.
  return tableCellBorderViews(topicFigureContext(context, parent.topicId), path, {
    id: `topic-grid-cell-border-line:${topicId}`,
    color: colorOf(gridStyleValueOf(parent, 'grid-cell-border-line-color')),
    lineWidth,
    linePattern: gridStyleValueOf(parent, 'grid-cell-border-line-pattern'),
  })
}
