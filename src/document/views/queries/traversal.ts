import type { TopicView } from '../topicView'

/**
 * Every topic reachable from the given ones, depth first: each topic, what is within its children and within its
 * summary topics, its callout, and what is within its floating children. What hangs on a callout is not visited.
 */
export function* allTopicsWithin(topics: Iterable<TopicView>): Generator<TopicView, void, undefined> {
  // A stack of its own instead of nested generators: a yielded topic would pass through every level above it.
  const pending = [...topics].reverse()
  const calloutsOnTheirOwn = new Set<TopicView>()
  for (let topic = pending.pop(); topic; topic = pending.pop()) {
    yield topic
    if (calloutsOnTheirOwn.delete(topic)) continue
    pushReversed(pending, topic.detachedChildren)
    const { callout } = topic
    if (callout) {
      calloutsOnTheirOwn.add(callout)
      pending.push(callout)
    }
    for (const summary of [...topic.summaries].reverse()) pending.push(summary.topic)
    pushReversed(pending, topic.children)
  }
}

function pushReversed(pending: TopicView[], topics: readonly TopicView[]): void {
  for (let i = topics.length - 1; i >= 0; i--) pending.push(topics[i]!)
}
