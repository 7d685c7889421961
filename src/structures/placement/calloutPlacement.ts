import { requireValue } from '../../document/requireValue'
import type { BranchContext } from '../../layout/figures/topicContext'
import type { TopicFigure } from '../../layout/figures/topicFigure'
import type { TopicNode, TopicNodeContent } from '../../layout/figures/topicNode'
import { isHorizontalGrowthDirection } from '../../layout/queries/growthDirections'
import { type ClearanceObstacle, placeClearOfFigures } from '../../layout/topic/clearPlacement'
import { type Point, translate, zeroPoint } from '../../toolkit/geometry/point'
import { type Rect, rectOf } from '../../toolkit/geometry/rect'
import { relativeRectOfSubview } from '../../toolkit/view/viewTree'
import type { GrowthDirection } from '../../toolkit/vocabulary/growthDirection'

type OffsetsByChildId = ReadonlyMap<string, Point>

export interface CalloutPlacementOptions {
  readonly secondaryGrowthDirection: GrowthDirection
  readonly passiveGrowthDirectionForEachChildTopic?: GrowthDirection
}

/**
 * Where the topic's callout stands, relative to the topic: where the user has put it, else above the topic; and
 * always clear of the topic and of its whole branch. Null without a visible callout.
 */
export function calloutOffsetForTopic(
  context: BranchContext,
  childOffsets: OffsetsByChildId,
  { secondaryGrowthDirection, passiveGrowthDirectionForEachChildTopic = 'radial' }: CalloutPlacementOptions,
): Point | null {
  const { topicFigure, sheetFigure } = context
  const { visibleCalloutId } = topicFigure.viewAttributes
  if (visibleCalloutId === null) return null
  const { primaryGrowthDirection: primary } = topicFigure.layoutFactors
  const side = firstHorizontalDirection(primary, secondaryGrowthDirection, passiveGrowthDirectionForEachChildTopic)
  const callout = requireValue(sheetFigure.topicFigureByTopicId.get(visibleCalloutId))
  return placeCalloutTopic(callout, context.node, side, calloutAvoidanceRects(context, childOffsets))
}

export function firstHorizontalDirection(...directions: readonly GrowthDirection[]): 'left' | 'right' | null {
  return directions.find(isHorizontalGrowthDirection) ?? null
}

export function placeCalloutTopic(
  { modelAttributes, node, branch }: Pick<TopicFigure, 'modelAttributes' | 'node' | 'branch'>,
  targetNode: TopicNode,
  side: 'left' | 'right' | null,
  obstacles: readonly ClearanceObstacle[],
): Point {
  const bounds = rectOf(branch.bounds)
  const wanted = modelAttributes.position ?? { x: alignedOffset(node, targetNode, side), y: 0 }
  // No clock: every move leads further away, so that the search ends.
  const { x, y } = placeClearOfFigures(translate(bounds, wanted), obstacles, { get: () => undefined })
  return { x: x - bounds.x, y: y - bounds.y }
}

/** A callout that is wider than its topic begins where the topic begins, and reaches over the children. */
function alignedOffset({ nodeView: callout }: TopicNode, { nodeView: target }: TopicNode, side: string | null): number {
  if (side === null || callout.width <= target.width) return 0
  const left = side === 'right' ? -target.width / 2 : target.width / 2 - callout.width
  return left - callout.x
}

/** What a callout must not cover, relative to the topic: the topic, then its visible descendants, depth first. */
export function calloutAvoidanceRects(
  { topicFigure, sheetFigure, node, nodeContent }: BranchContext,
  childOffsets: OffsetsByChildId,
): readonly ClearanceObstacle[] {
  const { usesNodeContentAsCalloutTargetBounds } = topicFigure.viewAttributes
  const obstacles: ClearanceObstacle[] = []
  const add = (node: TopicNode, content: TopicNodeContent, offset: Point): void => {
    const rect = usesNodeContentAsCalloutTargetBounds ? contentRectIn(node, content) : rectOf(node.nodeOuterBounds)
    obstacles.push({ kind: 'bounds', targetBounds: translate(rect, offset) })
  }
  const addChildren = (offsets: OffsetsByChildId, origin: Point): void => {
    for (const [id, offsetFromParent] of offsets) {
      const child = requireValue(sheetFigure.topicFigureByTopicId.get(id))
      const offset = translate(origin, offsetFromParent)
      add(child.node, child.nodeContent, offset)
      addChildren(child.branch.offsetForChildTopicById, offset)
    }
  }
  add(node, nodeContent, zeroPoint)
  addChildren(childOffsets, zeroPoint)
  return obstacles
}

function contentRectIn({ nodeView }: TopicNode, { nodeContentView }: TopicNodeContent): Rect {
  const { x, y } = nodeView
  return translate(relativeRectOfSubview(nodeContentView.id, nodeView), { x, y })
}
