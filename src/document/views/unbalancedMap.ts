/** Where a map whose sides the user has fixed keeps how many main topics stand on the right. */
export const UNBALANCED_MAP_EXTENSION = 'org.korva.ui.map.unbalanced'

/** How many main topics stand on the right, at most `cap` when it is 0 or more; null when the map decides itself. */
export function readUnbalancedRightCount(
  topic: { extensionBy(provider: string): { readonly content?: unknown } | null },
  cap?: number | null,
): number | null {
  const content = topic.extensionBy(UNBALANCED_MAP_EXTENSION)?.content
  const first = Array.isArray(content) ? content[0] : null
  if (typeof first !== 'object' || first === null || Array.isArray(first)) return null
  const count = typeof first.content === 'string' ? Number.parseInt(first.content, 10) : Number.NaN
  // Legacy files say -1 of a map whose sides nobody has fixed.
  if (Number.isNaN(count) || count < 0) return null
  return typeof cap === 'number' && cap >= 0 ? Math.min(count, cap) : count
}

export function unbalancedMapExtensionFor(count: number): {
  readonly content: readonly Readonly<Record<string, string>>[]
} {
  return { content: [{ name: 'right-number', content: String(count) }] }
}

/**
 * With how many of its main topics on the right a map moves the fewest of them to the other side. `isOnTheRight` answers
 * undefined for a new one. Where new ones between the two sides leave a choice, the number is the one next to the preferred.
 */
export function countKeepingSides(
  mainTopicIds: readonly string[],
  isOnTheRight: (id: string) => boolean | undefined,
  preferredCount: number,
): number {
  let countOfChanges = mainTopicIds.filter(isOnTheRight).length
  let best = { count: 0, countOfChanges }
  for (const [index, id] of mainTopicIds.entries()) {
    const side = isOnTheRight(id)
    if (side !== undefined) countOfChanges += side ? -1 : 1
    const count = index + 1
    const isNearer = Math.abs(count - preferredCount) < Math.abs(best.count - preferredCount)
    if (countOfChanges < best.countOfChanges || (countOfChanges === best.countOfChanges && isNearer)) {
      best = { count, countOfChanges }
    }
  }
  return best.count
}
