/** One list for all that have nothing, so that they are equal at once. */
export const NONE: readonly never[] = []

/** The values without later duplicates, first occurrences in order. */
export function unique<T>(values: Iterable<T>): T[] {
  return [...new Set(values)]
}
