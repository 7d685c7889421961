/**
 * The next version of a value, made of the objects of the former one wherever the two are equal: the former value
 * itself when nothing differs. Neither of them is changed.
 *
 * Lists, plain records and maps are compared by what they hold; the order of a map counts. Everything else, functions
 * and class instances among them, is equal only to itself.
 */
export function reuseUnchanged<Value>(former: unknown, next: Value): Value {
  if (Object.is(former, next)) return next
  if (typeof former !== 'object' || typeof next !== 'object' || former === null || next === null) return next
  // Each branch below answers either `former`, after finding it equal to `next`, or a value of the form of `next`.
  if (Array.isArray(next)) return (Array.isArray(former) ? reuseItems(former, next) : next) as Value
  if (next instanceof Map) return (former instanceof Map ? reuseValues(former, next) : next) as Value
  if (!isPlainRecord(next) || !isPlainRecord(former)) return next
  return reuseMembers(former, next) as Value
}

export type Reuse = <Value>(former: unknown, next: Value) => Value

/** The same for plain records that are too large to be copied fast by spreading. */
export function reuseCopiedBy<Large>(copyRecord: (record: Large) => Large): Reuse {
  // Both values are such records, and so is the answer.
  const copy = copyRecord as unknown as (record: PlainRecord) => PlainRecord
  return <Value>(former: unknown, next: Value) =>
    reuseMembers(former as PlainRecord, next as PlainRecord, copy) as Value
}

/** The same for a record of records that are reused already: each of them is another object only where it differs. */
export function reuseUnlessMembersChanged<Value>(former: unknown, next: Value): Value {
  if (typeof former !== 'object' || former === null || typeof next !== 'object' || next === null) return next
  for (const name in next) if (next[name] !== Reflect.get(former, name)) return next
  // It has the members of `next`.
  return former as Value
}

/**
 * The same, for records that many elements share: two of them are compared once, although every element brings both.
 * It remembers a few of the latest answers.
 */
export function makeReuseMemory(): Reuse {
  const answers = Array.from({ length: 16 }, (): { former: unknown; next: unknown; reused: unknown } => ({
    former: null,
    next: null,
    reused: null,
  }))
  let oldest = 0
  return <Value>(former: unknown, next: Value): Value => {
    // What was answered for the very same record is of its type.
    for (const answer of answers) if (answer.next === next && answer.former === former) return answer.reused as Value
    const reused = reuseUnchanged(former, next)
    Object.assign(answers[oldest] ?? {}, { former, next, reused })
    oldest = (oldest + 1) % answers.length
    return reused
  }
}

type PlainRecord = Record<string, unknown>

function isPlainRecord(value: object): value is PlainRecord {
  const prototype = Object.getPrototypeOf(value)
  return prototype === Object.prototype || prototype === null
}

function reuseItems(former: readonly unknown[], next: readonly unknown[]): readonly unknown[] {
  let copy: unknown[] | null = null
  let isEqual = former.length === next.length
  for (let index = 0; index < next.length; index++) {
    const own = next[index]
    const item = reuseUnchanged(former[index], own)
    if (!Object.is(item, former[index])) isEqual = false
    if (Object.is(item, own)) continue
    copy ??= next.slice()
    copy[index] = item
  }
  return isEqual ? former : (copy ?? next)
}

// Runs over every record that a run computes anew, and so is written for speed.
function reuseMembers(former: PlainRecord, next: PlainRecord, copyRecord = copyOf): PlainRecord {
  let copy: PlainRecord | null = null
  let isEqual = true
  let countOfMembers = 0
  for (const name in next) {
    countOfMembers += 1
    const own = next[name]
    const known = former[name]
    if (own === known && own !== undefined) continue
    const member = typeof own === 'object' ? reuseUnchanged(known, own) : own
    if (!Object.is(member, known) || (own === undefined && !Object.hasOwn(former, name))) isEqual = false
    if (member === own || typeof own !== 'object') continue
    copy ??= copyRecord(next)
    copy[name] = member
  }
  return isEqual && countOfMembers === Object.keys(former).length ? former : (copy ?? next)
}

/** Without a prototype where the record has none: its names may be any texts. */
function copyOf(record: PlainRecord): PlainRecord {
  return Object.getPrototypeOf(record) === null ? Object.assign(Object.create(null), record) : { ...record }
}

function reuseValues(
  former: ReadonlyMap<unknown, unknown>,
  next: ReadonlyMap<unknown, unknown>,
): ReadonlyMap<unknown, unknown> {
  const formerKeys = former.keys()
  let isEqual = former.size === next.size
  let differsFromNext = false
  const values: [unknown, unknown][] = []
  for (const [key, own] of next) {
    const known = former.get(key)
    const value = reuseUnchanged(known, own)
    if (!Object.is(value, known) || !Object.is(formerKeys.next().value, key)) isEqual = false
    if (!Object.is(value, own)) differsFromNext = true
    values.push([key, value])
  }
  if (isEqual) return former
  return differsFromNext ? new Map(values) : next
}
