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

export function unbalancedMapExtensionFor(count: number): { readonly content: readonly object[] } {
  return { content: [{ name: 'right-number', content: String(count) }] }
}
