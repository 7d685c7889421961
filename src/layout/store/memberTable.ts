import { Entry, Kind, type Member, type Readings, type Row, Walk } from './storeMembers'

/** Room for the kinds of a map of topics alone: a row that grows is copied again and again. */
const USUAL_COUNT_OF_COLUMNS = 56

/**
 * The members of a store by kind and key, and by their numbers. One row for each key holds the members of all kinds: a
 * run asks for one kind after the other of one element.
 */
export class MemberTable {
  private readonly kindsOfEntries = new Map<string, Kind>()
  private readonly kindsOfWalks = new Map<string, Kind>()
  private readonly rows = new Map<string, Row>()
  private readonly members: (Member | null)[] = []
  private readonly freeIds: number[] = []
  private lastKey: string | null = null
  private lastRow: Row = []

  constructor(private readonly readings: Readings) {}

  kindOfEntries(name: string): Kind {
    return this.kindsOfEntries.get(name) ?? this.addKind(this.kindsOfEntries, name)
  }

  /** Makes what isn't there yet, as `walkAt` does. */
  entryAt(kindName: string, key: string): Entry {
    const kind = this.kindOfEntries(kindName)
    const row = this.rowOf(key)
    // A column holds either entries or walks.
    return (row[kind.column] as Entry | undefined) ?? this.add(new Entry(kind, key, row, this.nextId()))
  }

  walkAt(kindName: string, key: string): Walk {
    const kind = this.kindsOfWalks.get(kindName) ?? this.addKind(this.kindsOfWalks, kindName)
    const row = this.rowOf(key)
    return (row[kind.column] as Walk | undefined) ?? this.add(new Walk(kind, key, row, this.nextId()))
  }

  findWalk(kindName: string, key: string): Walk | null {
    const kind = this.kindsOfWalks.get(kindName)
    const member = kind && (key === this.lastKey ? this.lastRow : this.rows.get(key))?.[kind.column]
    return member instanceof Walk ? member : null
  }

  memberById(id: number): Member | null {
    return this.members[id] ?? null
  }

  *entries(): Generator<Entry> {
    for (const member of this.members) if (member instanceof Entry) yield member
  }

  entriesOf({ column }: Kind): readonly Entry[] {
    const entries: Entry[] = []
    for (const row of this.rows.values()) {
      const member = row[column]
      if (member instanceof Entry) entries.push(member)
    }
    return entries
  }

  delete(member: Member): void {
    const { row } = member
    if (row[member.kind.column] !== member) return
    row[member.kind.column] = undefined
    this.members[member.id] = null
    this.freeIds.push(member.id)
    if (row.some(each => each !== undefined)) return
    this.rows.delete(member.key)
    this.lastKey = null
  }

  private rowOf(key: string): Row {
    if (key === this.lastKey) return this.lastRow
    let row = this.rows.get(key)
    if (!row) {
      row = new Array(USUAL_COUNT_OF_COLUMNS)
      this.rows.set(key, row)
    }
    this.lastKey = key
    this.lastRow = row
    return row
  }

  private addKind(kinds: Map<string, Kind>, name: string): Kind {
    const kind = new Kind(name, this.kindsOfEntries.size + this.kindsOfWalks.size, this.readings)
    kinds.set(name, kind)
    return kind
  }

  private nextId(): number {
    return this.freeIds.pop() ?? this.members.length
  }

  private add<Added extends Member>(member: Added): Added {
    member.row[member.kind.column] = member
    this.members[member.id] = member
    return member
  }
}
