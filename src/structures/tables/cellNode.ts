import { type Insets, inset, insetsOf } from '../../basics/geometry/insets'
import { pathForRect } from '../../basics/geometry/path'
import { translate } from '../../basics/geometry/point'
import { bottomOf, cornersOf, leftOf, type Rect, rightOf, topOf } from '../../basics/geometry/rect'
import { expandSize, type Size } from '../../basics/geometry/size'
import type { LayoutFactors, TopicSnapPoint } from '../../layout/figures/branch'
import type { TopicFigure } from '../../layout/figures/topicFigure'
import type { NodeShapeDescription, TopicNode } from '../../layout/figures/topicNode'
import { absoluteBranchBoundsOf } from '../../layout/queries/figureBounds'
import { nodePaddingsForMinimumSize } from '../../layout/topic/node/nodePaddings'

/** The plain rectangle of a node that fills the cell of a table; the layout factors know how large that is. */
export function cellNodeShape(
  paddings: Insets,
  contentSize: Size,
  layoutFactors: Pick<LayoutFactors, 'nodeMinWidth' | 'nodeMinHeight'>,
): NodeShapeDescription {
  const paddingsInCell = nodePaddingsForMinimumSize(paddings, contentSize, layoutFactors)
  const { width, height } = expandSize(contentSize, paddingsInCell)
  return { paddings: paddingsInCell, path: pathForRect({ x: 0, y: 0, width, height }) }
}

/**
 * The title of a table, with the points where lines from elsewhere end: at the edge of the table, level with the title,
 * instead of running through the cells to the title itself.
 */
export function titleNodeOfTable(node: TopicNode, tableBounds: Rect, lineWidth: number): TopicNode {
  const { x, y } = node.nodeConnectiveAnchorPoint
  const inside = translate(inset(tableBounds, insetsOf(lineWidth)), -x, -y)
  return {
    ...node,
    nodePreferredConnectionPoints: {
      left: { x: leftOf(inside), y: 0 },
      right: { x: rightOf(inside), y: 0 },
      up: { x: 0, y: topOf(inside) },
      down: { x: 0, y: bottomOf(inside) },
    },
  }
}

/** The corners of a whole table, with which dragged topics line up; in sheet coordinates. */
export function tableSnapPoints(topicFigure: TopicFigure): readonly TopicSnapPoint[] {
  const targetBounds = absoluteBranchBoundsOf(topicFigure)
  const { topLeft, topRight, bottomLeft, bottomRight } = cornersOf(targetBounds)
  return [topLeft, topRight, bottomLeft, bottomRight].map(point => ({
    ...point,
    targetTopicId: topicFigure.topicId,
    targetBounds,
  }))
}
