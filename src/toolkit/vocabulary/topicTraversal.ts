/** What the traversals read of a document's topics, so that they serve whatever has parents and children. */
interface TreeTopic<T> {
  readonly children: readonly T[]
}

/**
 * The topics with everything below them down to a depth, each followed by its own subtree. The given topics have depth
 * 0, or one more than the depth level that is passed.
 */
export function* topicsWithDepthUpTo<T extends TreeTopic<T>>(
  topics: Iterable<T>,
  maximumDepth: number,
  depthLevel = -1,
): Generator<{ readonly topic: T; readonly depthLevel: number }, void, undefined> {
  const depth = depthLevel + 1
  if (depth > maximumDepth) return
  for (const topic of topics) {
    yield { topic, depthLevel: depth }
    yield* topicsWithDepthUpTo(topic.children, maximumDepth, depth)
  }
}

/** The parent, the parent's parent, and so on up to the root. */
export function* ancestorTopicsOf<T extends { readonly parentTopic: T | null }>(
  topic: T,
): Generator<T, void, undefined> {
  for (let ancestor = topic.parentTopic; ancestor !== null; ancestor = ancestor.parentTopic) yield ancestor
}

export function hasAncestorAmong<T extends { readonly id: string; readonly parentTopic: T | null }>(
  topic: T,
  ids: ReadonlySet<string>,
): boolean {
  for (const { id } of ancestorTopicsOf(topic)) if (ids.has(id)) return true
  return false
}

interface Revised {
  readonly id: string
  readonly revisionId: string
}

/** Whether two views of a sheet show the same state of it, so that nothing was changed; two absent ones do. */
export function isSameDocumentRevision(a: Revised | null | undefined, b: Revised | null | undefined): boolean {
  return a === b || (!a && !b) || (!!a && !!b && a.id === b.id && a.revisionId === b.revisionId)
}
