// Walks and repairs of content that is still JSON, as importers have it before the document reads it.

import { isRawObject, listOf } from '../../basics/rawJson'

/** A topic as a file has it: nothing is known of its members. */
export type TopicJson = Record<string, unknown>

export interface TopicInTree {
  readonly topic: TopicJson
  readonly parentTopic: TopicJson | undefined
  readonly isAttached: boolean
}

/** The topics and all below them but callouts, parents first. What is changed in a topic holds for the rest of the walk. */
export function* allTopicsWithin(
  topics: readonly unknown[],
  parentTopic?: TopicJson,
  isAttached = false,
): Generator<TopicInTree, void, undefined> {
  const waiting: TopicInTree[] = []
  const putFirst = (members: readonly unknown[], parentTopic: TopicJson | undefined, isAttached: boolean) => {
    for (const topic of members.filter(isRawObject).reverse()) waiting.push({ topic, parentTopic, isAttached })
  }
  putFirst(topics, parentTopic, isAttached)
  for (let next = waiting.pop(); next; next = waiting.pop()) {
    yield next
    const { children } = next.topic
    if (!isRawObject(children)) continue
    for (const type of ['summary', 'detached', 'attached']) {
      putFirst(listOf(children[type]), next.topic, type === 'attached')
    }
  }
}

/** Deletes every reference to a file of the archive that is not among `references`. A list keeps a hole for it. */
export function fixZuqResourceUrls(object: unknown, references: readonly string[]): void {
  const known = new Set(references)
  const isDangling = (text: string) => /^zuq:(resources|attachments)/.test(text) && !known.has(text)
  const containers = [object]
  for (const container of containers) {
    if (typeof container !== 'object' || container === null) continue
    for (const [key, value] of Object.entries(container)) {
      if (typeof value === 'object') containers.push(value)
      else if (typeof value === 'string' && isDangling(value)) Reflect.deleteProperty(container, key)
    }
  }
}

/** Of a record the member; of a list the first item of the member. */
export function getFirstItem(container: object, key: string | number): unknown {
  const member: unknown = Reflect.get(container, key)
  return Array.isArray(container) ? listOf(member)[0] : member
}
