import { translationOf } from '../../basics/geometry/affineTransform'
import { type Path, pathForRect, transformPath } from '../../basics/geometry/path'
import { zeroPoint } from '../../basics/geometry/point'
import type { Rect } from '../../basics/geometry/rect'
import { runExtensionChain } from '../../layout/extensions/extensionChain'
import type { BranchConnectionShape } from '../../layout/figures/branch'
import type {
  ChildDirectionContext,
  ConnectedChild,
  ConnectionArrowContext,
  ConnectionLineContext,
  ConnectionShapeContext,
  TopicContext,
} from '../../layout/figures/topicContext'
import type { TopicSupplementaries } from '../../layout/figures/topicFigure'
import type { TopicNode } from '../../layout/figures/topicNode'
import type { Rgba } from '../../toolkit/color/rgba'
import type { LineDrawing, ShapeView } from '../../toolkit/view/viewRecord'
import { shapeViewForLine } from '../../toolkit/view/viewTree'
import type { LinearGrowthDirection } from '../../toolkit/vocabulary/growthDirection'

/** The context for the lines from a topic to its children, without the child. */
export function connectionContextOf(
  context: TopicContext,
  supplementaries: TopicSupplementaries,
): Omit<ConnectionShapeContext, keyof ConnectedChild | 'childPassiveGrowthDirection'> {
  const { branch } = context.topicFigure
  return { ...context, ...branch, branch, supplementaries }
}

/** The course of the line to one child; a straight one where no shape answers. */
export function computeConnectionShape(context: ConnectionShapeContext): BranchConnectionShape {
  const straightLine = (): BranchConnectionShape => ({ path: [{ moveTo: zeroPoint }, { lineTo: context.childOffset }] })
  return runExtensionChain(context, straightLine, context.extensions.topicExtensions?.connectionShape)
}

/** What is drawn along the course; null draws neither the line nor its arrows. */
export function computeConnectionLine(context: ConnectionLineContext): LineDrawing | null {
  const plainStroke = (): LineDrawing => ({ kind: 'stroke', path: context.connectionPath })
  return runExtensionChain(context, plainStroke, context.extensions.topicExtensions?.connectionLine)
}

export function computeConnectionSourceArrow(context: ConnectionArrowContext): LineDrawing | null {
  return runExtensionChain(context, noDrawing, context.extensions.topicExtensions?.connectionSourceArrow)
}

export function computeConnectionTargetArrow(context: ConnectionArrowContext): LineDrawing | null {
  return runExtensionChain(context, noDrawing, context.extensions.topicExtensions?.connectionTargetArrow)
}

const noDrawing = (): LineDrawing | null => null

/** In which direction to draw the line to a child that is shown elsewhere than it was laid out, as while it is dragged. */
export function computeSingleChildPassiveGrowthDirection(
  context: ChildDirectionContext,
  laidOutDirection: LinearGrowthDirection,
): LinearGrowthDirection {
  const extension = context.extensions.topicExtensions?.singleChildPassiveGrowthDirection
  return runExtensionChain(context, () => laidOutDirection, extension)
}

export interface ConnectionViewIds {
  readonly line: string
  readonly sourceArrow: string
  readonly targetArrow: string
}

/** The line, then its arrows, in one color; no views for a connection without a line. */
export function connectionViews(
  context: TopicContext,
  { path: connectionPath, fillPath: connectionFillPath = null }: BranchConnectionShape,
  ids: ConnectionViewIds,
  color: Rgba,
): readonly ShapeView[] {
  const { connectionLineWidth } = context.topicFigure.viewAttributes
  const line = computeConnectionLine({ ...context, connectionPath, connectionFillPath })
  if (line === null) return []
  const views = [shapeViewForLine(ids.line, line, color, connectionLineWidth)]
  const arrowContext = { ...context, connectionPath }
  const sourceArrow = computeConnectionSourceArrow(arrowContext)
  if (sourceArrow) views.push(shapeViewForLine(ids.sourceArrow, sourceArrow, color, connectionLineWidth))
  const targetArrow = computeConnectionTargetArrow(arrowContext)
  if (targetArrow) views.push(shapeViewForLine(ids.targetArrow, targetArrow, color, connectionLineWidth))
  return views
}

/** Cuts the node out of what is drawn within the bounds: lines on all sides of a topic begin inside of it. */
export function clipPathAroundNode(bounds: Rect, node: TopicNode): Path {
  const { x, y } = node.nodeConnectiveAnchorPoint
  return [...pathForRect(bounds), ...transformPath(node.nodeConnectiveBoundingPath, translationOf(x, y))]
}
