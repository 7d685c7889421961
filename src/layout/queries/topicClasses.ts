import { TopicClass } from '../../toolkit/vocabulary/topicClass'
import type { TopicFigure } from '../figures/topicFigure'

type ClassedFigure = Pick<TopicFigure, 'modelAttributes'>

export function isCentralTopicFigure({ modelAttributes }: ClassedFigure): boolean {
  return modelAttributes.primaryClass === TopicClass.CentralTopic
}

/** Whether the topic is a child of the central topic. */
export function isMainTopicFigure({ modelAttributes }: ClassedFigure): boolean {
  return modelAttributes.primaryClass === TopicClass.MainTopic
}
