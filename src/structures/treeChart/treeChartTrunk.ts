import { walkPath } from '../../basics/geometry/pathWalk'
import { isPointNear, type Point, translate } from '../../basics/geometry/point'
import { invertVector } from '../../basics/geometry/vector'
import type { BranchContext, NodeContext } from '../../layout/figures/topicContext'
import type { TopicNode } from '../../layout/figures/topicNode'
import {
  connectionPointOnNode,
  expansionInDirection,
  offsetPointInDirection,
} from '../../layout/topic/connections/connectionPoints'
import { TreeChartStructureClass } from '../../toolkit/vocabulary/structureClasses'
import type { Side } from '../sideChoice'

// In a branch-aligned tree chart, the line to the children goes on from one side edge of the node:
//
//     ┌───────┐
//     │ topic │
//     └───────┘
//     │
//     ├── first
//     └── second

/** The edge of the node that the class names; the children stand on the other side of the line. */
const EDGE_BY_CLASS: ReadonlyMap<string | undefined, Side> = new Map([
  [TreeChartStructureClass.BranchAlignedLeft, 'left'],
  [TreeChartStructureClass.BranchAlignedLeftBTT, 'left'],
  [TreeChartStructureClass.BranchAlignedRight, 'right'],
  [TreeChartStructureClass.BranchAlignedRightBTT, 'right'],
])

/** Lets the line start at the end of the edge; nodes of charts that are not branch-aligned stay as they are. */
export function treeChartNodeConnectionPoints(context: NodeContext, node: TopicNode): TopicNode {
  const { effectiveStructureClass, primaryGrowthDirection } = context.topicFigure.layoutFactors
  const edge = EDGE_BY_CLASS.get(effectiveStructureClass)
  if (edge === undefined) return node
  const vertical = primaryGrowthDirection === 'up' ? 'up' : 'down'
  const start = startOfTrunk(context, node, edge, vertical)
  // Who connects there adds the anchor point and the expansion of the outline itself.
  const expansion = expansionInDirection(node.nodeConnectiveBoundingPathExpansion, vertical)
  const point = offsetPointInDirection(
    translate(start, invertVector(node.nodeConnectiveAnchorPoint)),
    vertical,
    -expansion,
  )
  return { ...node, nodePreferredConnectionPoints: { ...node.nodePreferredConnectionPoints, [vertical]: point } }
}

const TOLERANCE = 0.01

/** Relative to the topic's anchor point. */
function startOfTrunk(
  { topicFigure, parentTopicFigure }: NodeContext,
  node: TopicNode,
  edge: Side,
  vertical: 'up' | 'down',
): Point {
  const { nodeBorderLineWidth, extrudesConnectionLineStart, connectionLineWidth } = topicFigure.viewAttributes
  const middleOfEdge = connectionPointOnNode(node, edge, -nodeBorderLineWidth / 2)
  const corner = endOfEdge(node, middleOfEdge, edge, vertical)
  const outwards = (nodeBorderLineWidth + (extrudesConnectionLineStart ? 1 : -1) * connectionLineWidth) / 2
  // Where the line from the parent arrives, the trunk begins level with the upper side of that line.
  const meetsLineFromParent = extrudesConnectionLineStart || isPointNear(corner, middleOfEdge, TOLERANCE)
  const lineWidthOfParent = parentTopicFigure()?.viewAttributes.connectionLineWidth ?? 0
  return translate(offsetPointInDirection(corner, edge, outwards), {
    x: 0,
    y: meetsLineFromParent ? -lineWidthOfParent / 2 : 0,
  })
}

/** Follows the border from the middle of an edge for as long as it doesn't turn inwards. */
function endOfEdge(
  { nodeShape, nodeView }: TopicNode,
  middleOfEdge: Point,
  edge: Side,
  vertical: 'up' | 'down',
): Point {
  const outwards = edge === 'left' ? -1 : 1
  const along = vertical === 'up' ? -1 : 1
  let end = middleOfEdge
  const visit = (...points: readonly Point[]): void => {
    for (const { x, y } of points) {
      const point = { x: x + nodeView.x, y: y + nodeView.y }
      const isFurther = (point.y - end.y) * along > 0 && (point.x - end.x) * outwards > -TOLERANCE
      if (isFurther) end = point
    }
  }
  walkPath(nodeShape.borderPath ?? nodeShape.path, {
    line: (from, to) => visit(from, to),
    cubic: (from, to) => visit(from, to),
  })
  return end
}

/** How far the trunk lies from the topic's anchor point towards the children: they are indented from there. */
export function treeChartBaseIndent({ topicFigure, node }: BranchContext): number {
  const { layoutFactors, viewAttributes } = topicFigure
  const edge = EDGE_BY_CLASS.get(layoutFactors.effectiveStructureClass)
  const point = node.nodePreferredConnectionPoints?.[layoutFactors.primaryGrowthDirection === 'up' ? 'up' : 'down']
  if (edge === undefined || point === undefined) return 0
  const towardsChildren = edge === 'left' ? point.x : -point.x
  return towardsChildren + (viewAttributes.extrudesConnectionLineStart ? viewAttributes.connectionLineWidth / 2 : 0)
}
