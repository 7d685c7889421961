import type { TaskPatch } from '../../src/editing/content/tasks'
import type { OpenHost } from '../openHost'

interface Topic {
  id: string
  extensions?: { content: TaskPatch }[]
  children?: { attached?: Topic[] }
}

type StoredTasks = Record<string, TaskPatch | undefined>

/** In the content that the page sent last. */
export const storedTasks = async (host: OpenHost): Promise<StoredTasks> => storedTasksIn(await host.content())

/** By the topic's id, without the "plan-" of the sample's. */
export function storedTasksIn(content: string): StoredTasks {
  const sheets: { rootTopic: Topic }[] = JSON.parse(content)
  const topics = sheets.map(({ rootTopic }) => rootTopic)
  for (const topic of topics) topics.push(...(topic.children?.attached ?? []))
  return Object.fromEntries(topics.map(({ id, extensions }) => [id.replace('plan-', ''), extensions?.[0]?.content]))
}
