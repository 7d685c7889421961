import { type Path, pathForRect } from '../../basics/geometry/path'
import type { Rect } from '../../basics/geometry/rect'
import type { TopicContext } from '../../layout/figures/topicContext'
import { computeNodeBackground, computeNodeBorder, type NodeDrawingOverrides } from '../../layout/topic/node/shapeViews'
import type { Rgba } from '../../toolkit/color/rgba'
import type { ShapeView } from '../../toolkit/view/viewRecord'
import { shapeViewForLine } from '../../toolkit/view/viewTree'

// Cells are drawn like the node of a topic, so that patterns and hand-drawn lines work for them too.

/** Where the drawing of the topic's own node is taken away, the cells are let through, also those of a table in a table. */
const AS_CELL: NodeDrawingOverrides = {
  ignoresTopicNodeShapeForTreeTableCell: true,
  ignoresTopicNodeShapeForMatrixCell: true,
}

export interface CellViewOptions {
  readonly id: string
  /** Null draws nothing. */
  readonly color: Rgba | null
  readonly lineWidth: number
}

export function tableCellFillViews(
  context: TopicContext,
  cell: Rect,
  { id, color, lineWidth, fillPattern }: CellViewOptions & { readonly fillPattern?: string },
): readonly ShapeView[] {
  const pattern = fillPattern === undefined ? undefined : { nodeFillPattern: fillPattern }
  const drawing = color && computeNodeBackground(context, pathForRect(cell), { ...AS_CELL, ...pattern })
  return drawing ? [shapeViewForLine(id, drawing, color, lineWidth)] : []
}

export function tableCellBorderViews(
  context: TopicContext,
  borderPath: Path,
  { id, color, lineWidth, linePattern }: CellViewOptions & { readonly linePattern?: string },
): readonly ShapeView[] {
  const pattern = linePattern === undefined ? undefined : { nodeBorderLinePattern: linePattern }
  const overrides: NodeDrawingOverrides = { ...AS_CELL, ...pattern, nodeBorderLineWidth: lineWidth }
  const drawing = color && lineWidth > 0 ? computeNodeBorder(context, borderPath, overrides) : null
  return drawing ? [shapeViewForLine(id, drawing, color, lineWidth)] : []
}
