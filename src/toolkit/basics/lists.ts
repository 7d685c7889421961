/** One list for all that have nothing, so that they are equal at once. */
export const NONE: readonly never[] = []

/** The values without later duplicates, first occurrences in order. */
export function unique<T>(values: Iterable<T>): T[] {
  return [...new Set(values)]
}

/** A map with one entry for each item; of several items with one key the last one counts. */
export function mapFromList<T, K, V>(
  items: Iterable<T>,
  keyOf: (item: T, index: number) => K,
  valueFor: (item: T, index: number) => V,
): Map<K, V> {
  const map = new Map<K, V>()
  let index = 0
  for (const item of items) {
    map.set(keyOf(item, index), valueFor(item, index))
    index++
  }
  return map
}
