import { type Point, translate } from '../../basics/geometry/point'
import { leftOf, type Rect, rightOf } from '../../basics/geometry/rect'
import { radiansFromDegrees } from '../../basics/geometry/vector'
import { isNearlyEqual } from '../../basics/numbers'
import type { ConnectionShapeContext } from '../../layout/figures/topicContext'
import { arePerpendicularDirections, transposerForGrowthDirection } from '../../layout/queries/growthDirections'
import {
  childConnectionEndPoint,
  connectionPointOnNode,
  expansionInDirection,
  foldButtonCenterBelow,
  offsetPointInDirection,
} from '../../layout/topic/connections/connectionPoints'
import type { LinearGrowthDirection } from '../../toolkit/vocabulary/growthDirection'

/** The fixed points of a branch line, relative to the parent's anchor point. */
export interface ConnectionEndpoints {
  readonly startPoint: Point
  /** Where the lines to several children part; null when each goes its own way from the start. */
  readonly divergencePoint: Point | null
  readonly endPoint: Point
}

type DivergencePointFunction<Direction> = (startPoint: Point, endPoint: Point, direction: Direction) => Point | null

/** Where a kind of line differs from the others. */
export interface EndpointOverrides {
  readonly computeStartPointForRadialConnection?: (endPoint: Point) => Point
  readonly computeDivergencePointForRadialConnectionWhenStartPointIsPreferred?: DivergencePointFunction<
    'left' | 'right'
  >
  /** For a child that lies beside its parent's direction of growth. */
  readonly computeDivergencePointForCrossConnection?: DivergencePointFunction<LinearGrowthDirection>
  readonly computeDivergencePointForNormalConnection?: DivergencePointFunction<LinearGrowthDirection>
}

export type EndpointsContext = Pick<
  ConnectionShapeContext,
  | 'topicFigure'
  | 'childOffset'
  | 'childNode'
  | 'childPassiveGrowthDirection'
  | 'arrowSpacing'
  | 'offsetForChildTopicById'
  | 'supplementaries'
>

export function branchConnectionEndpoints(
  context: EndpointsContext,
  overrides: EndpointOverrides = {},
): ConnectionEndpoints {
  const { topicFigure, childOffset, childNode, childPassiveGrowthDirection, arrowSpacing } = context
  const endPoint = childConnectionEndPoint(childOffset, childNode, childPassiveGrowthDirection, arrowSpacing)
  const { primaryGrowthDirection } = topicFigure.layoutFactors
  return primaryGrowthDirection === 'radial'
    ? radialEndpoints(context, endPoint, overrides)
    : endpointsFromSide(context, endPoint, primaryGrowthDirection, overrides)
}

function radialEndpoints(
  { topicFigure, childOffset }: EndpointsContext,
  endPoint: Point,
  overrides: EndpointOverrides,
): ConnectionEndpoints {
  const { node, viewAttributes } = topicFigure
  const side = childOffset.x < 0 ? 'left' : 'right'
  const preferredPoint = node.nodePreferredConnectionPoints?.[side]
  if (!preferredPoint) {
    const startPoint =
      overrides.computeStartPointForRadialConnection?.(endPoint) ??
      radialConnectionStartPoint(node.nodeView, endPoint, side === 'left')
    return { startPoint, divergencePoint: null, endPoint }
  }
  const startPoint = offsetPointInDirection(
    translate(preferredPoint, node.nodeConnectiveAnchorPoint),
    side,
    expansionInDirection(node.nodeConnectiveBoundingPathExpansion, side),
  )
  const computeDivergencePoint = overrides.computeDivergencePointForRadialConnectionWhenStartPointIsPreferred
  const divergencePoint = computeDivergencePoint
    ? computeDivergencePoint(startPoint, endPoint, side)
    : foldButtonCenterBelow(startPoint, node, side, viewAttributes.foldingPointDistance)
  return { startPoint, divergencePoint, endPoint }
}

function endpointsFromSide(
  { topicFigure, childPassiveGrowthDirection, supplementaries }: EndpointsContext,
  endPoint: Point,
  primaryGrowthDirection: LinearGrowthDirection,
  overrides: EndpointOverrides,
): ConnectionEndpoints {
  const { node, viewAttributes } = topicFigure
  const foldButtonGroup = supplementaries?.foldButtonGroup
  const startPoint =
    foldButtonGroup?.foldButtonConnectionStartPoint ?? connectionPointOnNode(node, primaryGrowthDirection)
  if (arePerpendicularDirections(primaryGrowthDirection, childPassiveGrowthDirection)) {
    const computeDivergencePoint = overrides.computeDivergencePointForCrossConnection ?? crossConnectionDivergencePoint
    return {
      startPoint,
      divergencePoint: computeDivergencePoint(startPoint, endPoint, primaryGrowthDirection),
      endPoint,
    }
  }
  const computeDivergencePoint = overrides.computeDivergencePointForNormalConnection
  const divergencePoint = computeDivergencePoint
    ? computeDivergencePoint(startPoint, endPoint, primaryGrowthDirection)
    : (foldButtonGroup?.foldButtonConnectionEndPoint ??
      foldButtonCenterBelow(startPoint, node, primaryGrowthDirection, viewAttributes.foldingPointDistance))
  return { startPoint, divergencePoint, endPoint }
}

/**
 * Where a line to a child on the left or right leaves a topic in the middle of the map. It lies inside the node, which
 * hides the line's beginning: the further up or down the child, the nearer to the middle.
 */
export function radialConnectionStartPoint(nodeRect: Rect, endPoint: Point, isLeft: boolean): Point {
  const reach = Math.abs((2 / 3) * (isLeft ? leftOf(nodeRect) : rightOf(nodeRect)))
  const sign = isLeft ? -1 : 1
  const height = Math.abs(endPoint.y)
  if (height < 100) return { x: sign * reach, y: 0 }
  // A hyperbola: the whole reach at a height of 100, about a tenth of it at 600, and 0.1 in the end.
  const shift = (64 - 40 * reach) / (0.9 * reach - 0.19)
  return { x: sign * (((reach - 0.1) * (100 + shift)) / (height + shift) + 0.1), y: 0 }
}

const LARGEST_GAP_BETWEEN_LINES = 3
/** Heights that were computed in different ways differ in their last digits. */
const COARSE_TOLERANCE = 0.01

/**
 * Where a line leaves the side of the node when the lines to all children on that side stand apart from each other. The
 * end point tells the child by its height.
 */
export function spreadRadialStartPoint(
  nodeRect: Rect,
  endPoint: Point,
  offsetForChildTopicById: ReadonlyMap<string, Point>,
): Point {
  const isLeft = endPoint.x < 0
  const heights = Array.from(offsetForChildTopicById.values())
    .filter(({ x }) => (isLeft ? x < 0 : x > 0))
    .map(({ y }) => y)
    .sort((a, b) => a - b)
  const index = heights.findIndex(height => isNearlyEqual(height, endPoint.y, COARSE_TOLERANCE))
  const gap = Math.min((nodeRect.height - 5) / (heights.length + 1), LARGEST_GAP_BETWEEN_LINES)
  return {
    x: isLeft ? leftOf(nodeRect) : rightOf(nodeRect),
    y: (index - (heights.length - 1) / 2) * gap,
  }
}

const SLOPE_OF_CROSS_CONNECTIONS = Math.tan(radiansFromDegrees(30))

/** Straight on from the start, until the rest of the way to the child rises by 30 degrees. */
export function crossConnectionDivergencePoint(
  startPoint: Point,
  endPoint: Point,
  primaryGrowthDirection: LinearGrowthDirection,
): Point {
  const { tPoint, rPoint } = transposerForGrowthDirection(primaryGrowthDirection)
  const start = tPoint(startPoint)
  const end = tPoint(endPoint)
  const y = Math.max(start.y, end.y - Math.abs(end.x - start.x) * SLOPE_OF_CROSS_CONNECTIONS)
  return rPoint({ x: start.x, y })
}
