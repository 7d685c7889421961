import { requireValue } from '../../basics/existence'
import { type Point, translate, zeroPoint } from '../../basics/geometry/point'
import { leftOf, type Rect, rectOf, rightOf } from '../../basics/geometry/rect'
import { vectorFor } from '../../basics/geometry/vector'
import type { BranchContext } from '../../layout/figures/topicContext'
import type { TopicNode, TopicNodeContent } from '../../layout/figures/topicNode'
import { isHorizontalGrowthDirection } from '../../layout/queries/growthDirections'
import { type ClearanceObstacle, placeClearOfFigures } from '../../layout/topic/clearPlacement'
import { relativeRectOfSubview } from '../../toolkit/view/viewTree'
import type { GrowthDirection } from '../../toolkit/vocabulary/growthDirection'

type OffsetsByChildId = ReadonlyMap<string, Point>

export interface CalloutPlacementOptions {
  readonly secondaryGrowthDirection: GrowthDirection
  readonly passiveGrowthDirectionForEachChildTopic?: GrowthDirection
  /** Whether the branches of the topic's siblings may go on above or below it. */
  readonly isAmongOtherBranches?: boolean
}

/**
 * Where the topic's callout stands, relative to the topic: where the user has put it, else above the topic; and
 * always clear of the topics of its whole branch. One that nobody has put anywhere doesn't cover other callouts either.
 * Null without a visible callout.
 */
export function calloutOffsetForTopic(
  context: BranchContext,
  childOffsets: OffsetsByChildId,
  {
    secondaryGrowthDirection,
    passiveGrowthDirectionForEachChildTopic = 'radial',
    isAmongOtherBranches = false,
  }: CalloutPlacementOptions,
): Point | null {
  const { topicFigure, sheetFigure } = context
  const { visibleCalloutId } = topicFigure.viewAttributes
  if (visibleCalloutId === null) return null
  const { primaryGrowthDirection: primary } = topicFigure.layoutFactors
  const side = firstHorizontalDirection(primary, secondaryGrowthDirection, passiveGrowthDirectionForEachChildTopic)
  const callout = requireValue(sheetFigure.topicFigureByTopicId.get(visibleCalloutId))
  const { modelAttributes, branch, node } = callout
  const wanted = translate(
    branch.bounds,
    modelAttributes.position ?? { x: alignedOffset(node, context.node, side), y: 0 },
  )
  const obstacles = [
    ...calloutAvoidanceRects(context, childOffsets),
    ...(modelAttributes.position ? [] : furtherTextsAround(wanted, context, childOffsets, isAmongOtherBranches)),
  ]
  // No clock: every move leads further away, so that the search ends.
  const { x, y } = placeClearOfFigures(wanted, obstacles, { get: () => undefined })
  return { x: x - branch.bounds.x, y: y - branch.bounds.y }
}

export function firstHorizontalDirection(...directions: readonly GrowthDirection[]): 'left' | 'right' | null {
  return directions.find(isHorizontalGrowthDirection) ?? null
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

/** The other callouts of the branch, and the topics of other branches, as far as they stand above or below the rect. */
function furtherTextsAround(
  rect: Rect,
  { topicId, parentTopicFigure, sheetFigure, layoutIntent }: BranchContext,
  childOffsets: OffsetsByChildId,
  isAmongOtherBranches: boolean,
): readonly ClearanceObstacle[] {
  const obstacles: ClearanceObstacle[] = []
  const addBranch = (id: string, offset: Point, withNodes: boolean): void => {
    const { node, branch, viewAttributes } = requireValue(sheetFigure.topicFigureByTopicId.get(id))
    const bounds = translate(branch.bounds, offset)
    if (rightOf(bounds) <= leftOf(rect) || rightOf(rect) <= leftOf(bounds)) return
    if (withNodes) obstacles.push({ kind: 'bounds', targetBounds: translate(rectOf(node.nodeOuterBounds), offset) })
    const { visibleCalloutId } = viewAttributes
    if (visibleCalloutId && branch.calloutOffset) {
      addBranch(visibleCalloutId, translate(offset, branch.calloutOffset), true)
    }
    for (const [childId, childOffset] of branch.offsetForChildTopicById) {
      addBranch(childId, translate(offset, childOffset), withNodes)
    }
  }
  for (const [id, offset] of childOffsets) addBranch(id, offset, false)

  // The estimate pass has not placed the siblings yet.
  const siblings = isAmongOtherBranches && layoutIntent !== 'estimate' ? parentTopicFigure()?.branch : null
  const ownOffset = siblings?.offsetForChildTopicById.get(topicId)
  if (siblings && ownOffset) {
    for (const [id, offset] of siblings.offsetForChildTopicById) {
      if (id !== topicId) addBranch(id, vectorFor(offset, ownOffset), true)
    }
  }
  return obstacles
}

function contentRectIn({ nodeView }: TopicNode, { nodeContentView }: TopicNodeContent): Rect {
  const { x, y } = nodeView
  return translate(relativeRectOfSubview(nodeContentView.id, nodeView), { x, y })
}
