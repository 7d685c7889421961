import type { TaskPatch } from '../../src/editing/content/tasks'
import type { OpenHost } from '../openHost'

interface Topic {
  id: string
  extensions?: { content: TaskPatch }[]
  children?: { attached?: Topic[] }
}

/** By the topic's id, without the "plan-" of the sample's, in the content that the page sent last. */
export async function storedTasks(host: OpenHost): Promise<Record<string, TaskPatch | undefined>> {
  const sheets: { rootTopic: Topic }[] = JSON.parse(await host.content())
  const topics = sheets.map(({ rootTopic }) => rootTopic)
  for (const topic of topics) topics.push(...(topic.children?.attached ?? []))
  return Object.fromEntries(topics.map(({ id, extensions }) => [id.replace('plan-', ''), extensions?.[0]?.content]))
}
