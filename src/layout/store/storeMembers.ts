import { NONE } from '../../basics/lists'
import { makeReuseFor } from './layoutRecords'
import {
  FIRST_MEMBER,
  NO_NOTE,
  NO_READING,
  PRESENCE,
  type Readable,
  type Reader,
  ReaderNotes,
  WHOLE,
} from './readerNotes'
import type { Reuse } from './unchangedParts'

// What the store of reusable records is made of. Classes, because a map has tens of thousands of them.

/** The members that have one key, each in the column of its kind. */
export type Row = (Member | undefined)[]

/** As many as the engines keep in a number without a box around it. */
const MOST_BITS = 30

/**
 * Who has read what. Half of all that is read are records of the reader's own key: for these it keeps a bit for each
 * kind. All else is in the notes.
 */
export class Readings {
  readonly notes = new ReaderNotes()
  /** The running computation, or else the running walk. */
  reader: Member | null = null
  private countOfBits = 0

  start(reader: Member): void {
    this.forget(reader)
    this.resume(reader)
  }

  resume(reader: Member | null): void {
    this.reader = reader
    this.notes.noteFor(reader)
  }

  /** What the member has read so far counts no longer. */
  forget(member: Member): void {
    member.kindsReadInRow = 0
    this.notes.forget(member)
  }

  /** 0 when none is left. */
  takeBit(): number {
    return this.countOfBits < MOST_BITS ? 1 << this.countOfBits++ : 0
  }
}

/** What all records, or all walks, of one name have in common. */
export class Kind {
  readonly reuse: Reuse
  /** Stands for the kind in `kindsReadInRow`; null until it is first needed. */
  bit: number | null = null
  /** The records of the kind by their keys, once somebody collects them, and the copy of them that was handed out. */
  collected: Map<string, unknown> | null = null
  collectedCopy: ReadonlyMap<string, unknown> | null = null
  private readonly partByMember = new Map<string, number>()
  private readonly members: string[] = []

  constructor(
    readonly name: string,
    readonly column: number,
    readonly readings: Readings,
  ) {
    this.reuse = makeReuseFor(name)
  }

  /** The number under which readings of a member are noted. */
  partOf(member: string): number {
    let part = this.partByMember.get(member)
    if (part === undefined) {
      part = FIRST_MEMBER + this.members.length
      this.partByMember.set(member, part)
      this.members.push(member)
    }
    return part
  }

  memberOf(record: unknown, part: number): unknown {
    const name = this.members[part - FIRST_MEMBER]
    return typeof record === 'object' && record !== null && name !== undefined ? Reflect.get(record, name) : undefined
  }
}

/** A record that may be computed only when somebody looks at it. It stays as it is when later runs make another one. */
export interface LateRecord<Value> {
  readonly value: Value
}

/** One that is still to be computed. */
export class OwedRecord<Value = unknown> implements LateRecord<Value> {
  private known: Value | undefined = undefined

  constructor(private compute: (() => Value) | null) {}

  get value(): Value {
    if (this.compute !== null) {
      this.known = this.compute()
      // It holds on to the whole run.
      this.compute = null
    }
    return this.known as Value
  }
}

/** The place of one record, for who reads it again and again. */
export interface RecordSlot<Value> {
  /** To look at it is no reading: nobody comes to depend on it. */
  readonly value: Value | undefined
  /** Whether a computation or walk of another key than the record's is running. */
  readonly isReadByOther: boolean
  /** The record, which must exist. */
  read(): Value
  /** Like `read`, for who may never look at the record. */
  readLate(): LateRecord<Value>
  /** The reader depends on that member alone. */
  readMember<Name extends keyof Value & string>(name: Name): Value[Name]
  /** The reader depends on nothing else. */
  exists(): boolean
}

/** A record or a walk as a part of the runs. */
export type Member = Entry | Walk

interface RunMember extends Reader {
  readonly kind: Kind
  readonly key: string
  readonly row: Row
  /** Told of a change; for a walk, also that something within it was told. */
  isStale: boolean
  /** The walk that made it part of a run; null at the top level and for what is no part of any run. */
  owner: Walk | null
  /** The last run that made it part of itself. */
  run: number
  /** The last run that computed it, or went through it. */
  readIn: number
  /** The bits of the kinds whose records of its own key it has read as a whole. */
  kindsReadInRow: number
}

export class Entry<Value = unknown> implements RunMember, Readable, RecordSlot<Value> {
  value: Value | undefined = undefined
  hasValue = false
  notedReading = NO_READING
  notedParts = 0
  latestNote = NO_NOTE
  isStale = true
  owner: Walk | null = null
  run = 0
  readIn = 0
  kindsReadInRow = 0
  /** How many runs had ended when it got its first value. */
  madeAfter = -1
  /** The value that it is still to get. */
  owed: OwedRecord<Value> | null = null

  constructor(
    readonly kind: Kind,
    readonly key: string,
    readonly row: Row,
    readonly id: number,
  ) {}

  /** Whether a run has made it, be it only to be computed later. */
  get isMade(): boolean {
    return this.hasValue || this.owed !== null
  }

  get isReadByOther(): boolean {
    const { reader } = this.kind.readings
    return reader !== null && reader.row !== this.row
  }

  read(): Value {
    const { kind, value } = this
    const { readings } = kind
    const { reader } = readings
    if (value !== undefined && reader !== null && reader.row === this.row) {
      kind.bit ??= readings.takeBit()
      reader.kindsReadInRow |= kind.bit
      if (kind.bit !== 0) return value
    }
    readings.notes.note(this, WHOLE)
    return this.requiredValue()
  }

  readLate(): LateRecord<Value> {
    const { owed } = this
    if (owed === null) return { value: this.read() }
    this.kind.readings.notes.note(this, WHOLE)
    return owed
  }

  readMember<Name extends keyof Value & string>(name: Name): Value[Name] {
    this.kind.readings.notes.note(this, this.kind.partOf(name))
    return this.requiredValue()[name]
  }

  exists(): boolean {
    this.kind.readings.notes.note(this, PRESENCE)
    return this.isMade
  }

  /** Whether one of its own key has read it, which no note names. */
  isReadInRow(isConcerned: (reader: Member) => boolean): boolean {
    const { bit } = this.kind
    return !!bit && this.row.some(member => member && (member.kindsReadInRow & bit) !== 0 && isConcerned(member))
  }

  /** Tells those of its own key that have read it, which no note names. */
  tellReadersInRow(isConcerned: (reader: Member) => boolean): void {
    const { bit } = this.kind
    if (!bit) return
    for (const member of this.row) {
      if (member === undefined || (member.kindsReadInRow & bit) === 0 || !isConcerned(member)) continue
      member.kindsReadInRow &= ~bit
      tell(member)
    }
  }

  private requiredValue(): Value {
    const value = this.value ?? this.owed?.value
    if (value === undefined) throw new Error(`There is no ${this.kind.name} of ${this.key}`)
    return value
  }
}

export class Walk implements RunMember {
  isStale = true
  owner: Walk | null = null
  run = 0
  readIn = 0
  kindsReadInRow = 0
  owned: readonly Member[] = NONE
  /** Told that something which the walk itself has read has changed. */
  isTold = false
  /** The last runs that skipped it, and that ran it to its end. */
  skippedIn = 0
  finishedIn = 0

  constructor(
    readonly kind: Kind,
    readonly key: string,
    readonly row: Row,
    readonly id: number,
  ) {}
}

/** Has the member made anew, and every walk around it run. */
export function tell(member: Member): void {
  if (member instanceof Walk) member.isTold = true
  member.isStale = true
  for (let walk = member.owner; walk !== null && !walk.isStale; walk = walk.owner) walk.isStale = true
}
