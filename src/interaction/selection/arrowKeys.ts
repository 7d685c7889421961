/*
 * Moves the topic selection one way for each of four move requests. Any other kind has no
 * direction and gets its context back unchanged, as does a move for which the navigation yields no
 * executor or no result.
 */
import type { EditRequest } from '../../editing/context/editRequest'
import { makeExecutorForNavigatingBetweenTopics } from '../../editing/selection/navigation'
import type { LinearGrowthDirection } from '../../toolkit/vocabulary/growthDirection'
import type { RequestHandler } from '../handling/requestHandler'

const DIRECTIONS: Readonly<Partial<Record<EditRequest['kind'], LinearGrowthDirection>>> = {
  moveUp: 'up',
  moveDown: 'down',
  moveLeft: 'left',
  moveRight: 'right',
}

export function makeRequestHandlerForNavigatingBetweenTopicsByArrowKey(): RequestHandler {
  return ({ kind }, context, options) => {
    const direction = DIRECTIONS[kind]
    return (direction && makeExecutorForNavigatingBetweenTopics(context, { ...options, direction })?.()) ?? context
  }
}
