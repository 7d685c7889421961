import { requireValue } from '../../basics/existence'
import { translate } from '../../basics/geometry/point'
import { centerOf, type Rect, rectCenteredAt } from '../../basics/geometry/rect'
import { sizeOf } from '../../basics/geometry/size'
import type { TopicContext } from '../../layout/figures/topicContext'
import { hsbToRgba, rgbToHsb } from '../../toolkit/color/colorMath'
import type { Rgba } from '../../toolkit/color/rgba'
import type { ViewRecord } from '../../toolkit/view/viewRecord'
import { type CellSides, tableCellBorderPath } from '../tables/cellBorder'
import { tableCellBorderViews, tableCellFillViews } from '../tables/cellViews'
import { boxOfMatrixTopic } from './matrixHeadLayout'
import { identifierOfMatrixPrimaryHead, type MatrixMetadata } from './matrixMetadata'
import type { MatrixSupplementaries } from './matrixSupplementaries'
import type { MatrixTable } from './matrixTable'

/** The background of a head that is no topic. */
export interface MatrixHeadBackground {
  /** Null for a matrix without fill. */
  readonly view: ViewRecord | null
  readonly fillColor: Rgba | null
  readonly lineWidth: number
}

/** The fills of the leading head and of the secondary heads: those of the primary heads are their nodes. */
export function matrixHeadBackgrounds(
  context: TopicContext,
  { leadingHeadId, secondaryHeads }: MatrixMetadata,
  { boundsOfHeadById }: MatrixTable,
): ReadonlyMap<string, MatrixHeadBackground> {
  const { nodeFillColor, nodeFillPattern } = context.topicFigure.viewAttributes
  const fillColor = nodeFillPattern === 'none' ? null : lightenedForHeads(nodeFillColor)
  const lineWidth = requireValue(context.topicFigure.layoutFactors.matrixLineWidth)
  return new Map(
    [leadingHeadId, ...secondaryHeads].map(id => {
      const view = makeMatrixCellBackgroundView(
        context,
        id,
        requireValue(boundsOfHeadById.get(id)),
        fillColor,
        lineWidth,
      )
      return [id, { view, fillColor, lineWidth }]
    }),
  )
}

/** Whole numbers all the way, as the color travels through a text. */
export function lightenedForHeads(color: Rgba): Rgba {
  const { h, s, b } = rgbToHsb(color)
  return { ...hsbToRgba({ h, s, b: Math.min(99, b + 10) }), a: color.a }
}

/** Null for a cell without fill. */
export function makeMatrixCellBackgroundView(...cell: Parameters<typeof fillViewsOfCell>): ViewRecord | null {
  return fillViewsOfCell(...cell)[0] ?? null
}

function fillViewsOfCell(
  context: TopicContext,
  cellId: string,
  rect: Rect,
  color: Rgba | null,
  lineWidth: number,
): readonly ViewRecord[] {
  return tableCellFillViews(context, rect, { id: `matrix-cell-background:${cellId}`, color, lineWidth })
}

function borderViewsOfCell(
  context: TopicContext,
  cellId: string,
  rect: Rect,
  sides: CellSides,
  lineWidth: number,
): readonly ViewRecord[] {
  return tableCellBorderViews(context, tableCellBorderPath(rect, lineWidth, sides), {
    id: `matrix-cell-border:${cellId}`,
    color: context.topicFigure.viewAttributes.nodeBorderLineColor,
    lineWidth,
  })
}

/** What a matrix topic draws of its table: the heads that are no topics, and the lines around them and the title. */
export function matrixBackgroundViews(context: TopicContext, matrix: MatrixSupplementaries): readonly ViewRecord[] {
  const { titleCellId, leadingHeadId, secondaryHeads, boundsOfCellById, indicesOfCellById, lineWidth } = matrix
  const fills = Array.from(matrix.backgroundViewForCellById.values(), ({ view }) => view).filter(view => view !== null)
  const borders = [titleCellId, leadingHeadId, ...secondaryHeads].flatMap(id => {
    const { rowIndex, columnIndex } = requireValue(indicesOfCellById.get(id))
    const sides = { isInFirstRow: rowIndex === 0, isInFirstColumn: columnIndex === 0 }
    return borderViewsOfCell(context, id, requireValue(boundsOfCellById.get(id)), sides, lineWidth)
  })
  return [...fills, ...borders]
}

/** The lines around a primary head and its content cells. */
export function matrixContentCellBackgroundViews(context: TopicContext): readonly ViewRecord[] {
  const { topicId, topicFigure } = context
  const { headCell } = requireValue(topicFigure.layoutFactors.matrixHeadCells)
  const lineWidth = topicFigure.viewAttributes.nodeBorderLineWidth
  return [
    ...borderViewsOfCell(
      context,
      identifierOfMatrixPrimaryHead(topicId),
      rectOfMatrixHead(context),
      headCell,
      lineWidth,
    ),
    ...contentCellRectsOf(context).flatMap(({ cellId, rect, sides }) =>
      borderViewsOfCell(context, cellId, rect, sides, lineWidth),
    ),
  ]
}

/** The cell of a primary head in the head's own coordinates. */
function rectOfMatrixHead({ topicFigure }: TopicContext): Rect {
  const { headCell } = requireValue(topicFigure.layoutFactors.matrixHeadCells)
  return rectCenteredAt(centerOf(topicFigure.node.nodeView), sizeOf(headCell))
}

export interface ContentCellRect {
  readonly cellId: string
  readonly rect: Rect
  readonly sides: CellSides
}

/** The content cells of a primary head in the head's own coordinates, in the order of the secondary heads. */
export function contentCellRectsOf(context: TopicContext): readonly ContentCellRect[] {
  const { contentCells } = requireValue(context.topicFigure.layoutFactors.matrixHeadCells)
  const headRect = rectOfMatrixHead(context)
  return Array.from(contentCells, ([cellId, cell]) => ({
    cellId,
    rect: { ...translate(headRect, cell.offset), ...sizeOf(cell) },
    sides: cell,
  }))
}

/** The fill and the outline of the box that a topic has of its own in a matrix whose cells aren't shared. */
export function matrixTopicBoxViews(context: TopicContext): {
  readonly fill: readonly ViewRecord[]
  readonly border: readonly ViewRecord[]
} {
  const { topicId, topicFigure } = context
  const box = boxOfMatrixTopic(context, topicFigure.branch.bounds)
  if (!box) return { fill: [], border: [] }
  const { nodeFillColor, nodeBorderLineWidth } = topicFigure.viewAttributes
  const cellId = `matrix-cell-topic:${topicId}`
  return {
    fill: fillViewsOfCell(context, cellId, box, nodeFillColor, nodeBorderLineWidth),
    border: borderViewsOfCell(context, cellId, box, { isInFirstRow: true, isInFirstColumn: true }, nodeBorderLineWidth),
  }
}
