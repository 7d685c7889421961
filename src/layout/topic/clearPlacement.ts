import { type Point, translate } from '../../basics/geometry/point'
import { bottomOf, doRectsIntersect, type Rect, topOf } from '../../basics/geometry/rect'
import type { TopicFigure } from '../figures/topicFigure'

/** The room that is left between a moved rect and what it had to clear, in view units. */
export const FLOATING_TOPIC_OVERLAP_GAP = 5

type BranchFigure = Pick<TopicFigure, 'node' | 'branch'>

/** Something that a rect may not cover: a topic with its whole branch, or a plain rect. */
export type ClearanceObstacle =
  | { readonly kind: 'topic'; readonly topicFigure: BranchFigure; readonly anchorPoint: Point }
  | { readonly kind: 'bounds'; readonly targetBounds: Rect }

export interface ClearPlacementOptions {
  /** A clock in milliseconds; with `fastFailTimeout` it limits the search, which may then leave an overlap. */
  readonly performanceNow?: () => number
  readonly fastFailTimeout?: number
}

/**
 * Moves a rect up or down until it covers no topic node and no obstacle, and answers its new origin. A rect that
 * starts above the origin of the coordinates moves up, any other down.
 */
export function placeClearOfFigures(
  rect: Rect,
  obstacles: readonly ClearanceObstacle[],
  topicFigureByTopicId: { get(topicId: string): BranchFigure | undefined },
  { performanceNow, fastFailTimeout }: ClearPlacementOptions = {},
): Point {
  const deadline =
    performanceNow !== undefined && fastFailTimeout !== undefined
      ? performanceNow() + fastFailTimeout
      : Number.POSITIVE_INFINITY
  let { x, y, width, height } = rect
  for (;;) {
    const moved = { x, y, width, height }
    const covered = firstCoveredRect(moved, obstacles, topicFigureByTopicId)
    if (covered === null || (performanceNow !== undefined && performanceNow() >= deadline)) return { x, y }
    y = y < 0 ? topOf(covered) - height - FLOATING_TOPIC_OVERLAP_GAP : bottomOf(covered) + FLOATING_TOPIC_OVERLAP_GAP
  }
}

function firstCoveredRect(
  rect: Rect,
  obstacles: readonly ClearanceObstacle[],
  figures: { get(topicId: string): BranchFigure | undefined },
): Rect | null {
  for (const obstacle of obstacles) {
    if (obstacle.kind === 'bounds') {
      if (doRectsIntersect(rect, obstacle.targetBounds)) return obstacle.targetBounds
    } else {
      const covered = coveredNodeInBranch(rect, obstacle.topicFigure, obstacle.anchorPoint, figures)
      if (covered !== null) return covered
    }
  }
  return null
}

// The bounds of a branch hold all its nodes, so that whole branches are passed over at once.
function coveredNodeInBranch(
  rect: Rect,
  { node, branch }: BranchFigure,
  anchorPoint: Point,
  figures: { get(topicId: string): BranchFigure | undefined },
): Rect | null {
  if (!doRectsIntersect(rect, translate(branch.bounds, anchorPoint))) return null
  const { x, y, width, height } = node.nodeView
  const nodeRect = { x: x + anchorPoint.x, y: y + anchorPoint.y, width, height }
  if (doRectsIntersect(rect, nodeRect)) return nodeRect
  for (const [childId, offset] of branch.offsetForChildTopicById) {
    const child = figures.get(childId)
    if (child === undefined) continue
    const covered = coveredNodeInBranch(rect, child, translate(anchorPoint, offset), figures)
    if (covered !== null) return covered
  }
  return null
}
