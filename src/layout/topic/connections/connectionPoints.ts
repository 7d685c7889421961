import type { Insets } from '../../../basics/geometry/insets'
import { intersectionsOfPathWithSegment } from '../../../basics/geometry/pathIntersections'
import { controlBoundsOfPath } from '../../../basics/geometry/pathWalk'
import { nearestPointTo, type Point, translate, zeroPoint } from '../../../basics/geometry/point'
import { bottomOf, leftOf, type Rect, rightOf, topOf } from '../../../basics/geometry/rect'
import type { LinearGrowthDirection } from '../../../toolkit/vocabulary/growthDirection'
import type { TopicNode } from '../../figures/topicNode'
import { oppositeGrowthDirection, transposerForGrowthDirection } from '../../queries/growthDirections'

/** What a connection point depends on. */
export type ConnectableNode = Pick<
  TopicNode,
  | 'nodeConnectiveAnchorPoint'
  | 'nodeConnectiveBoundingPath'
  | 'nodeConnectiveBoundingPathExpansion'
  | 'nodePreferredConnectionPoints'
>

const CROSSING_TOLERANCE = 0.01

/**
 * Where a line that leaves a node in a direction begins, relative to the topic's anchor point: the outermost crossing
 * with the node's outline, or the point that its shape prefers.
 */
export function connectionPointOnNode(
  node: ConnectableNode,
  direction: LinearGrowthDirection,
  extraDistance = 0,
): Point {
  const point = node.nodePreferredConnectionPoints?.[direction] ?? outermostCrossing(node, direction)
  const distance = expansionInDirection(node.nodeConnectiveBoundingPathExpansion, direction) + extraDistance
  return offsetPointInDirection(translate(point, node.nodeConnectiveAnchorPoint), direction, distance)
}

function outermostCrossing(
  { nodeConnectiveBoundingPath: outline }: ConnectableNode,
  direction: LinearGrowthDirection,
): Point {
  const bounds = controlBoundsOfPath(outline)
  if (bounds !== null) {
    // The search must leave the outline, however wide the node is.
    const reach = Math.max(0, distanceToEdge(bounds, direction)) + 1
    const end = offsetPointInDirection(zeroPoint, direction, reach)
    const crossing = nearestPointTo(end, intersectionsOfPathWithSegment(outline, zeroPoint, end, CROSSING_TOLERANCE))
    if (crossing !== null) return crossing
  }
  throw new Error('Layout: Failed to find connection point for topic')
}

function distanceToEdge(bounds: Rect, direction: LinearGrowthDirection): number {
  switch (direction) {
    case 'left':
      return -leftOf(bounds)
    case 'right':
      return rightOf(bounds)
    case 'up':
      return -topOf(bounds)
    case 'down':
      return bottomOf(bounds)
  }
}

/** The inset on the side that faces the direction. */
export function expansionInDirection(insets: Insets, direction: LinearGrowthDirection): number {
  switch (direction) {
    case 'left':
      return insets.left
    case 'right':
      return insets.right
    case 'up':
      return insets.top
    case 'down':
      return insets.bottom
  }
}

export function offsetPointInDirection(point: Point, direction: LinearGrowthDirection, distance: number): Point {
  switch (direction) {
    case 'left':
      return { x: point.x - distance, y: point.y }
    case 'right':
      return { x: point.x + distance, y: point.y }
    case 'up':
      return { x: point.x, y: point.y - distance }
    case 'down':
      return { x: point.x, y: point.y + distance }
  }
}

/** The point at a distance past the node, or past the line's start where that lies further out, level with the start. */
export function foldButtonCenterBelow(
  connectionStartPoint: Point,
  node: Pick<TopicNode, 'nodeOuterBounds'>,
  direction: LinearGrowthDirection,
  distance: number,
): Point {
  const frame = transposerForGrowthDirection(direction)
  const start = frame.tPoint(connectionStartPoint)
  const farEdge = bottomOf(frame.tRect(node.nodeOuterBounds))
  return frame.rPoint({ x: start.x, y: Math.max(start.y, farEdge) + distance })
}

/**
 * Where a branch line ends at a child, relative to the parent's anchor point. It stops short of the child by the room
 * for an arrow; without one it runs one unit into the child's outline, so that no gap shows.
 */
export function childConnectionEndPoint(
  childOffset: Point,
  childNode: ConnectableNode,
  childPassiveGrowthDirection: LinearGrowthDirection,
  arrowSpacing: number,
): Point {
  const sideOfParent = oppositeGrowthDirection(childPassiveGrowthDirection)
  return translate(connectionPointOnNode(childNode, sideOfParent, arrowSpacing > 0 ? arrowSpacing : -1), childOffset)
}
