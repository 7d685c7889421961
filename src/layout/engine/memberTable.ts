/**
 * Keeps one object for each pair of kind and key, made on first request. A key leads to a row and
 * a kind to a column number shared by all rows, so a lookup ends in an array access. The last row
 * used is remembered to spare the map when the same key comes again.
 */
interface Member {
  readonly kind: string
  readonly key: string
}

export interface MemberTable<Kept extends Member> {
  /** Makes what isn't there yet. */
  readonly at: (kind: string, key: string) => Kept
  readonly find: (kind: string, key: string) => Kept | null
  readonly ofKind: (kind: string) => Iterable<Kept>
  readonly delete: (member: Kept) => void
}

/** One row for each key, which holds the members of all kinds: a run asks for one kind after the other of one element. */
export function makeMemberTable<Kept extends Member>(make: (kind: string, key: string) => Kept): MemberTable<Kept> {
  const columns = new Map<string, number>()
  const rows = new Map<string, (Kept | undefined)[]>()
  let lastKey: string | null = null
  let lastRow: (Kept | undefined)[] = []

  const rowOf = (key: string): (Kept | undefined)[] => {
    if (key === lastKey) return lastRow
    let row = rows.get(key)
    if (!row) {
      row = []
      rows.set(key, row)
    }
    lastKey = key
    lastRow = row
    return row
  }
  const columnOf = (kind: string): number => {
    let column = columns.get(kind)
    if (column === undefined) {
      // Numbers are handed out in order, 0, 1, 2, and never taken back, so they stay valid in
      // every row.
      column = columns.size
      columns.set(kind, column)
    }
    return column
  }

  return {
    at(kind, key) {
      const row = rowOf(key)
      const column = columnOf(kind)
      let member = row[column]
      if (!member) {
        member = make(kind, key)
        row[column] = member
      }
      return member
    },
    find: (kind, key) => rows.get(key)?.[columnOf(kind)] ?? null,
    *ofKind(kind) {
      const column = columnOf(kind)
      for (const row of rows.values()) {
        const member = row[column]
        if (member) yield member
      }
    },
    delete(member) {
      const { kind, key } = member
      const row = rows.get(key)
      const column = columnOf(kind)
      // Another one may have taken its place already.
      if (row?.[column] !== member) return
      row[column] = undefined
      if (row.some(member => member !== undefined)) return
      rows.delete(key)
      // Otherwise `at` with this key would fill the removed row, where `find` and `ofKind` never
      // look.
      lastKey = null
    },
  }
}
