/** Indexes of characters or words from `start` to `end`, both included. */
export interface IndexRange {
  readonly start: number
  readonly end: number
}

export function indexRange(start: number, end: number): IndexRange {
  // An empty range cannot be expressed: callers must handle empty text before they get here.
  if (start > end) throw new Error(`Invalid range: End before start: ${start} ${end}`)
  return { start, end }
}

export function lengthOf({ start, end }: IndexRange): number {
  // Both ends count: 3 to 5 has length 3.
  return end - start + 1
}

export function contains({ start, end }: IndexRange, index: number): boolean {
  return start <= index && index <= end
}

export function shifted({ start, end }: IndexRange, by: number): IndexRange {
  return { start: start + by, end: end + by }
}

export function textIn(text: string, { start, end }: IndexRange): string {
  return text.slice(start, end + 1)
}

/** The indexes as ascending ranges that neither overlap nor touch. */
export function rangesOfIndexes(indexes: Iterable<number>): IndexRange[] {
  const ranges: IndexRange[] = []
  // Without the comparison function, numbers would sort as text, 10 before 9.
  for (const index of [...indexes].sort((a, b) => a - b)) {
    const last = ranges.at(-1)
    // Needs ascending order. A duplicate changes nothing: 1, 2, 2, 5 gives 1 to 2 and 5 to 5.
    if (last && index <= last.end + 1) ranges[ranges.length - 1] = indexRange(last.start, index)
    else ranges.push(indexRange(index, index))
  }
  return ranges
}
