import type { TopicView } from '../../../document/views/topicView'
import { ancestorTopicsOf } from '../../../toolkit/vocabulary/topicTraversal'

/** Whether the topic, or one that it lies below, has the id. */
export function isTopicOrAncestor(topic: TopicView, id: string): boolean {
  if (topic.id === id) return true
  for (const ancestor of ancestorTopicsOf(topic)) if (ancestor.id === id) return true
  return false
}
