import { translate } from '../../basics/geometry/point'
import { doRectsIntersect, type Rect } from '../../basics/geometry/rect'
import type { SheetFigureView } from '../figures/sheetFigure'
import type { TopicFigure } from '../figures/topicFigure'
import { absoluteBranchBoundsOf } from './figureBounds'
import { topicFiguresIn } from './topicFigures'

// Rects are in sheet coordinates. Those that only touch don't intersect.

/** The shown topics whose nodes reach into the rect; with `scopeTopics`, only those in their branches. */
export function* topicNodesIntersectingWithRect(
  rect: Rect,
  sheetFigure: SheetFigureView,
  scopeTopics?: readonly string[],
): Generator<string, void, undefined> {
  for (const figure of topicFiguresIn(sheetFigure, { scopeTopics, prune: each => isBranchOutsideRect(rect, each) })) {
    if (!figure.viewAttributes.isOutOfScope && isNodeIntersectingRect(rect, figure)) yield figure.topicId
  }
}

export function isNodeIntersectingRect(rect: Rect, figure: TopicFigure): boolean {
  return doRectsIntersect(rect, absoluteHitRegionOfTopicNode(figure))
}

export function isBranchOutsideRect(rect: Rect, figure: TopicFigure): boolean {
  return !doRectsIntersect(rect, absoluteBranchBoundsOf(figure))
}

/** Where the pointer counts as being on the topic. */
export function absoluteHitRegionOfTopicNode({ node, anchorPoint }: TopicFigure): Rect {
  return translate(node.nodeHitTestRegion, anchorPoint)
}

/** What a selection outline goes around. */
export function absoluteOutlineBoundsOfTopicNode({ node, anchorPoint }: TopicFigure): Rect {
  return translate(node.nodeOutlineBounds, anchorPoint)
}
