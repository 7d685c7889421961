import type { TopicModelAttributes } from '../../../layout/figures/topicFigure'
import { selectedTopicFigures } from '../kit/collectors'
import { makeObjectBasedPropertyComputer, type PropertyComputer, readOnly } from '../kit/propertyComputer'

/** What the layout knows of the one selected topic, its task included. Callouts have no tasks, and don't count. */
export const computeTopicTaskModelAttributes: PropertyComputer<TopicModelAttributes> = makeObjectBasedPropertyComputer(
  (context, options) =>
    selectedTopicFigures(context, options).filter(({ modelAttributes }) => modelAttributes.topicType !== 'callout'),
  figures => (figures.length === 1 ? figures.map(({ modelAttributes }) => modelAttributes) : []),
  readOnly,
)
