import { centerOf, cornersOf } from '../../../basics/geometry/rect'
import type { TopicSnapPoint } from '../../figures/branch'
import type { TopicFigure } from '../../figures/topicFigure'
import { absoluteBoundsOfTopicNode } from '../../queries/figureBounds'

/** The corners and the centre of a topic's node, with which dragged topics line up; in sheet coordinates. */
export function topicSnapPoints(
  figure: Pick<TopicFigure, 'topicId' | 'anchorPoint' | 'node'>,
): readonly TopicSnapPoint[] {
  const targetBounds = absoluteBoundsOfTopicNode(figure)
  const { topLeft, topRight, bottomLeft, bottomRight } = cornersOf(targetBounds)
  return [topLeft, topRight, bottomLeft, bottomRight, centerOf(targetBounds)].map(({ x, y }) => ({
    x,
    y,
    targetTopicId: figure.topicId,
    targetBounds,
  }))
}
