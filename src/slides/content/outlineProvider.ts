import type { TopicAttributes, TopicContentProvider } from './topicContentProvider'

/** A topic written out with all that hangs on it. Without a title it is titled by its id. */
export interface OutlineTopic extends Partial<TopicAttributes> {
  readonly id: string
  readonly children?: readonly OutlineTopic[]
  /** The topics that its `summaries` and its `calloutTopicId` name. */
  readonly summaryTopics?: readonly OutlineTopic[]
}

/** A provider without a document, for tests, measurements and the gallery. */
export function providerOf(root: OutlineTopic, floating: readonly OutlineTopic[] = []): TopicContentProvider {
  const topics = new Map<string, { attributes: TopicAttributes; subtopicIds: string[]; parentId: string | null }>()
  const add = ({ children = [], summaryTopics = [], ...topic }: OutlineTopic, parentId: string | null) => {
    const attributes = { title: topic.id, ...topic }
    topics.set(topic.id, { attributes, subtopicIds: children.map(child => child.id), parentId })
    for (const child of [...children, ...summaryTopics]) add(child, topic.id)
  }
  for (const topic of [root, ...floating]) add(topic, null)
  return {
    getStartingTopicId: () => root.id,
    getFloatingTopics: () => floating.map(topic => topic.id),
    getTopicAttributes: id => topics.get(id)?.attributes ?? null,
    getSubtopics: id => topics.get(id)?.subtopicIds ?? [],
    getParentTopicId: id => topics.get(id)?.parentId ?? null,
  }
}
