import { TopicType } from '../../../document/vocabulary/topicType'
import type { GrowthConstraints } from '../../figures/branch'
import type { TopicFigure } from '../../figures/topicFigure'
import { allowAllGrowthDirections } from '../../queries/growthDirections'

const ALL_ALLOWED: GrowthConstraints = allowAllGrowthDirections()
const PREFERRED_IN_ZONE: GrowthConstraints = { ...ALL_ALLOWED, preferredGrowthDirections: ['right', 'down'] }

/**
 * The directions in which a topic may grow. Floating topics prefer to grow away from the middle of the map; attached
 * ones do as their parent tells them.
 */
export function growthConstraintsForTopic(context: {
  readonly topicId: string
  readonly topicFigure: { readonly modelAttributes: TopicFigure['modelAttributes'] }
  readonly parentTopicFigure: () => Pick<TopicFigure, 'layoutFactors'> | null
}): GrowthConstraints {
  const { topicType, parentZoneId, position } = context.topicFigure.modelAttributes
  if (topicType === TopicType.Root) return ALL_ALLOWED
  if (topicType === TopicType.Detached) {
    if (parentZoneId !== null) return PREFERRED_IN_ZONE
    const { x, y } = position ?? { x: 0, y: 0 }
    return { ...ALL_ALLOWED, preferredGrowthDirections: [x < 0 ? 'left' : 'right', y < 0 ? 'up' : 'down'] }
  }
  return context.parentTopicFigure()?.layoutFactors.constraintsForChildTopicById.get(context.topicId) ?? ALL_ALLOWED
}
