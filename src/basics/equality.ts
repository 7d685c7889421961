/**
 * Compares numbers, texts and booleans by value, lists item by item, and records, maps and sets entry by entry.
 * A member that is undefined counts as absent. The values must not contain themselves.
 */
export function isStructurallyEqual(a: unknown, b: unknown): boolean {
  // The objects that are still to be compared, two by two: values from files may be nested deeper than the call stack.
  const pairs: object[] = []
  if (!mayBeEqual(a, b, pairs)) return false
  for (let one = pairs.pop(), other = pairs.pop(); one && other; one = pairs.pop(), other = pairs.pop()) {
    if (!areMembersEqual(one, other, pairs)) return false
  }
  return true
}

export function hasChanges(a: unknown, b: unknown): boolean {
  return !isStructurallyEqual(a, b)
}

/** False for values that differ at first sight; two objects join the pairs. */
function mayBeEqual(a: unknown, b: unknown, pairs: object[]): boolean {
  if (a === b) return true
  if (typeof a !== 'object' || typeof b !== 'object' || a === null || b === null)
    return Number.isNaN(a) && Number.isNaN(b)
  pairs.push(a, b)
  return true
}

function areMembersEqual(a: object, b: object, pairs: object[]): boolean {
  if (Array.isArray(a) || Array.isArray(b)) return Array.isArray(a) && Array.isArray(b) && areListsEqual(a, b, pairs)
  if (a instanceof Map || b instanceof Map) return a instanceof Map && b instanceof Map && areMapsEqual(a, b, pairs)
  if (a instanceof Set || b instanceof Set) return a instanceof Set && b instanceof Set && areSetsEqual(a, b)
  if (a instanceof Date || b instanceof Date) {
    return a instanceof Date && b instanceof Date && Object.is(a.getTime(), b.getTime())
  }
  return areRecordsEqual(a as Record<string, unknown>, b as Record<string, unknown>, pairs)
}

function areListsEqual(a: readonly unknown[], b: readonly unknown[], pairs: object[]): boolean {
  if (a.length !== b.length) return false
  for (let index = 0; index < a.length; index++) {
    if (!mayBeEqual(a[index], b[index], pairs)) return false
  }
  return true
}

function areMapsEqual(a: ReadonlyMap<unknown, unknown>, b: ReadonlyMap<unknown, unknown>, pairs: object[]): boolean {
  if (a.size !== b.size) return false
  for (const [key, value] of a) {
    if (!b.has(key) || !mayBeEqual(value, b.get(key), pairs)) return false
  }
  return true
}

function areSetsEqual(a: ReadonlySet<unknown>, b: ReadonlySet<unknown>): boolean {
  if (a.size !== b.size) return false
  for (const value of a) if (!b.has(value)) return false
  return true
}

function areRecordsEqual(a: Record<string, unknown>, b: Record<string, unknown>, pairs: object[]): boolean {
  let present = 0
  for (const key of Object.keys(a)) {
    const value = a[key]
    if (value === undefined) continue
    if (!Object.hasOwn(b, key) || !mayBeEqual(value, b[key], pairs)) return false
    present++
  }
  for (const key of Object.keys(b)) if (b[key] !== undefined) present--
  return present === 0
}
