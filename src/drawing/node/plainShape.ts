/*
 * Gives the fallback rectangle in two directions: from a content size to paddings and outline, and
 * from a preferred node width back to a content width. Both count the base paddings and the border
 * on each side, so a change to one must be made to the other.
 */
import { concatInsets, insetsOf } from '../../basics/geometry/insets'
import { pathForRect } from '../../basics/geometry/path'
import { expandSize } from '../../basics/geometry/size'
import type { NodeContentWidthContext, NodeShapeContext } from '../../layout/figures/topicContext'
import type { NodeShapeDescription } from '../../layout/figures/topicNode'
import { nodePaddingsForMinimumSize } from '../../layout/topic/node/nodePaddings'

// The rectangle of topics whose shape nobody knows, such as that of a newer version.

export function computePlainNodeShape({
  topicFigure: { viewAttributes, layoutFactors },
  nodeContentSize,
  nodeBasePaddings,
}: Pick<NodeShapeContext, 'topicFigure' | 'nodeContentSize' | 'nodeBasePaddings'>): NodeShapeDescription {
  const lineWidth = viewAttributes.nodeBorderLineWidth
  const paddings = nodePaddingsForMinimumSize(
    concatInsets(nodeBasePaddings, insetsOf(lineWidth)),
    nodeContentSize,
    layoutFactors,
  )
  const { width, height } = expandSize(nodeContentSize, paddings)
  // The line is centred on its path, so the path is moved in by half of it. With a line of 2, a
  // node 100 wide gets a path from 1 to 99, and the stroke reaches exactly 0 and 100.
  const borderRect = { x: lineWidth / 2, y: lineWidth / 2, width: width - lineWidth, height: height - lineWidth }
  return { paddings, path: pathForRect(borderRect) }
}

export function computePlainContentWidth({
  topicFigure: { viewAttributes },
  nodePreferredWidth,
}: Pick<NodeContentWidthContext, 'topicFigure' | 'nodePreferredWidth'>): number | null {
  // A width of 0 counts as no preference, like null.
  if (!nodePreferredWidth) return null
  const { nodeBasePaddings, nodeBorderLineWidth } = viewAttributes
  // 200 with paddings of 20 and a border of 2 leaves 156. The result stays at 1 or more even if
  // the paddings use up the whole width.
  return Math.max(1, nodePreferredWidth - nodeBasePaddings.left - nodeBasePaddings.right - 2 * nodeBorderLineWidth)
}
