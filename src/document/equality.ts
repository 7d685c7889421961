/**
 * Compares numbers, texts and booleans by value, lists item by item, and records, maps and sets entry by entry.
 * A member that is undefined counts as absent. The values must not contain themselves.
 */
export function isStructurallyEqual(a: unknown, b: unknown): boolean {
  // Parts that both sides share are settled here without being walked.
  if (a === b) return true
  if (typeof a !== 'object' || typeof b !== 'object' || a === null || b === null)
    return Number.isNaN(a) && Number.isNaN(b)
  // One list is enough to enter, so that a list never equals a record with the same keys.
  if (Array.isArray(a) || Array.isArray(b)) return Array.isArray(a) && Array.isArray(b) && areListsEqual(a, b)
  if (a instanceof Map || b instanceof Map) return a instanceof Map && b instanceof Map && areMapsEqual(a, b)
  if (a instanceof Set || b instanceof Set) return a instanceof Set && b instanceof Set && areSetsEqual(a, b)
  if (a instanceof Date || b instanceof Date) {
    // `Object.is` makes two invalid dates equal, as their times are both NaN.
    return a instanceof Date && b instanceof Date && Object.is(a.getTime(), b.getTime())
  }
  return areRecordsEqual(a as Record<string, unknown>, b as Record<string, unknown>)
}

/** True when two values differ structurally. */
export function hasChanges(a: unknown, b: unknown): boolean {
  return !isStructurallyEqual(a, b)
}

function areListsEqual(a: readonly unknown[], b: readonly unknown[]): boolean {
  if (a.length !== b.length) return false
  for (let index = 0; index < a.length; index++) {
    if (!isStructurallyEqual(a[index], b[index])) return false
  }
  return true
}

function areMapsEqual(a: ReadonlyMap<unknown, unknown>, b: ReadonlyMap<unknown, unknown>): boolean {
  if (a.size !== b.size) return false
  for (const [key, value] of a) {
    // `has` tells a missing key from one that holds undefined, which counts as an entry in a map.
    if (!b.has(key) || !isStructurallyEqual(value, b.get(key))) return false
  }
  return true
}

function areSetsEqual(a: ReadonlySet<unknown>, b: ReadonlySet<unknown>): boolean {
  if (a.size !== b.size) return false
  for (const value of a) if (!b.has(value)) return false
  return true
}

function areRecordsEqual(a: Record<string, unknown>, b: Record<string, unknown>): boolean {
  // Counts the defined members of `a`, all matched in `b`, then takes off those of `b`. `{ x: 1 }`
  // against `{ x: 1, z: 2 }` ends at -1 and differs; against `{ x: 1, z: undefined }` it ends at
  // 0.
  let present = 0
  for (const key of Object.keys(a)) {
    const value = a[key]
    if (value === undefined) continue
    // The own-key test keeps a name such as `toString` from being found on the prototype.
    if (!Object.hasOwn(b, key) || !isStructurallyEqual(value, b[key])) return false
    present++
  }
  for (const key of Object.keys(b)) if (b[key] !== undefined) present--
  return present === 0
}
