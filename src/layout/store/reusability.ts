import { Floods } from './floods'
import type { LayoutRecords } from './layoutRecords'
import { MemberTable } from './memberTable'
import { NO_NOTE, NO_READING, PRESENCE, type Readable, WHOLE } from './readerNotes'
import { type Entry, type Member, OwedRecord, Readings, type RecordSlot, tell, Walk } from './storeMembers'

/**
 * The memory that makes runs incremental: a record that a run computed is kept for the next runs for as long as
 * nothing that its computation read has changed.
 *
 * Readers are told of a change, instead of looking for one, so that what didn't change costs nothing.
 */
export interface ReusabilityHelper<Records = LayoutRecords> {
  /**
   * Makes a record part of the run: its kept value, or what `compute` answers now. A value that equals the former one
   * stays the same object, and so do the parts of a changed one that are equal, except in a run that changes the
   * look of hundreds of topics. Never to be called by a computation.
   */
  readonly set: <Kind extends keyof Records & string>(
    kind: Kind,
    key: string,
    valueOrCompute: Records[Kind] | (() => Records[Kind]),
  ) => Records[Kind]
  /**
   * Like `set`, for what hardly anybody looks at: unless somebody waits to hear whether the record has changed, it is
   * computed when it is first looked at, or by `settle`. The next run begins with that, so that the record always tells
   * of the run that has made it. It is never collected.
   */
  readonly setLate: <Kind extends keyof Records & string>(kind: Kind, key: string, compute: () => Records[Kind]) => void
  /** Computes what was put off, as long as it may go on. Answers whether anything is left. */
  readonly settle: (mayGoOn?: () => boolean) => boolean
  /** Absent for a record that no run has made. Makes the running computation, or walk, depend on it. */
  readonly get: <Kind extends keyof Records & string>(
    kind: Kind,
    key: string,
    options?: { readonly noTrack?: boolean },
  ) => Records[Kind] | undefined
  /** Like `get` for one member: the reader depends on that member alone. The record must exist. */
  readonly getMember: <Kind extends keyof Records & string, Name extends keyof Records[Kind] & string>(
    kind: Kind,
    key: string,
    name: Name,
  ) => Records[Kind][Name]
  /** Finds a record once, for who reads it again and again. Good until the run has ended. */
  readonly slotOf: <Kind extends keyof Records & string>(kind: Kind, key: string) => RecordSlot<Records[Kind]>
  /** Whether the record exists; the reader depends on nothing else. */
  readonly has: <Kind extends keyof Records & string>(kind: Kind, key: string) => boolean
  /**
   * For records that thousands of computations read alike. Who calls the answer depends on all that `read` reads, at the
   * price of one reading. The key must tell what that is. Good until one of the records changes.
   */
  readonly bundleReadings: (key: string, read: () => void) => () => void
  /**
   * A place for what comes from outside of runs, such as a loaded image. The caller reads and writes `value`, and
   * calls `invalidate` when it changes between two runs. With `whileRead` the place is dropped, sooner or later, once
   * no computation depends on it any more.
   */
  readonly track: (kind: string, key: string, options?: { readonly whileRead?: boolean }) => ExternalEntry
  /** Has everything that read the entry computed anew by the next run. */
  readonly invalidate: (kind: string, key: string) => void
  /** The listener is called whenever an invalidated entry had readers, so that there is something to compute anew. */
  readonly observeInvalidations: (listener: () => void) => void
  /**
   * Runs a stretch of `set` calls that belong together, such as those of one branch, or skips it: when nothing that
   * the stretch itself read has changed, and none of its records has to be computed anew. Answers whether it ran.
   */
  readonly visit: (kind: string, key: string, walk: () => void) => boolean
  /** Says that the walk is no part of this run: the records that it has made in former ones are dropped at once. */
  readonly leaveOut: (kind: string, key: string) => void
  /** Has those who read the record in former runs computed anew, because they may be given another one in its place. */
  readonly supersede: (kind: keyof Records & string, key: string) => void
  /** Whether the current run has passed the walk, by running it or by skipping it or one around it. */
  readonly isPassed: (kind: string, key: string) => boolean
  /**
   * Starts a run, as the first `set` or `visit` after a `flush` does by itself. Without a `flush` before it, the former
   * run counts as failed, and this one takes up where that one stopped.
   */
  readonly begin: () => void
  /** Goes back to the beginning of the run: its walks and records take their turns once more. */
  readonly restart: () => void
  /**
   * Drops the records that the walks so far should have made again but did not, and tells their readers. To be called
   * where a stage of the run is complete, so that later stages of the same run see what is gone. What no walk has made
   * stays until `flush`.
   */
  readonly sweep: () => void
  /** Ends a successful run. */
  readonly flush: () => void
  /**
   * All records of one kind that the last run holds, by their keys, in no particular order. As long as none of them
   * changes, it is the same map.
   */
  readonly collect: <Kind extends keyof Records & string>(kind: Kind) => ReadonlyMap<string, Records[Kind]>
}

export interface ExternalEntry {
  value: unknown
}

interface TrackedEntry extends ExternalEntry, Readable {
  readonly isKeptWhileRead: boolean
}

const NESTED_COMPUTATION =
  'Could NOT compute a resuable value when another one is being computed. This may cause consistency issues.'

const always = (): boolean => true
const isUpToDate = (reader: Member | null): boolean => reader !== null && !reader.isStale

export function makeReusabilityHelper<Records = LayoutRecords>(): ReusabilityHelper<Records> {
  const readings = new Readings()
  const { notes } = readings
  const members = new MemberTable(readings)
  const bundles = members.kindOfEntries('bundleOfReadings')
  const floods = new Floods()
  const externalEntries = new Map<string, Map<string, TrackedEntry>>()
  const listeners: (() => void)[] = []
  /** What was part of a run and may be gone: dropped by the next sweep unless the run meets it again. */
  let doubtful: Member[] = []
  /** Those that `setLate` has put off. */
  const owedRecords: OwedRecord[] = []
  /** Where run follows run, as when a slider is dragged, nothing is gained by it. */
  let putsOff = true
  /** They stay in the table until the run has ended, as their slots do. */
  let dropped: Entry[] = []
  /** The members of all running walks, those of the innermost last. Lists of their own would take twice the room. */
  const joined: Member[] = []
  let topLevel: Member[] = []
  let formerTopLevel: Member[] = []
  let run = 1
  let isFlushed = false
  let countOfEndedRuns = 0
  /** A run gets another number each time that it starts again. */
  let firstNumberOfRun = run
  let walkInProgress: Walk | null = null
  let countOfKeptWhileRead = 0
  let maximumKeptWhileRead = 256

  const tellById = (id: number): void => {
    const member = members.memberById(id)
    if (!member) return
    tell(member)
    if (member.kind === bundles && !(member instanceof Walk)) notes.take(member, always, tellById)
  }

  const restart = (): void => {
    // What the run has met may be in a walk that the next one skips.
    doubtful = doubtful.filter(member => member.run !== run)
    run += 1
    formerTopLevel = isFlushed ? topLevel : [...formerTopLevel, ...topLevel]
    topLevel = []
    isFlushed = false
  }

  const begin = (): void => {
    putsOff &&= owedRecords.length === 0
    computeOwed()
    restart()
    firstNumberOfRun = run
  }

  const join = (member: Member): void => {
    if (readings.reader !== walkInProgress) throw new Error(NESTED_COMPUTATION)
    if (isFlushed) begin()
    if (member.run === run && member.owner === walkInProgress) return
    member.run = run
    member.owner = walkInProgress
    if (walkInProgress) joined.push(member)
    else topLevel.push(member)
  }

  const store = (entry: Entry, value: unknown): void => {
    const { kind, value: former, hasValue: hadValue, owed } = entry
    if (!hadValue) entry.madeAfter = countOfEndedRuns
    entry.owed = null
    // What this very run has made, and no other element has read, is not worth comparing.
    const isUnknown = !hadValue || (entry.madeAfter === countOfEndedRuns && !notes.hasReaders(entry))
    const next = isUnknown ? value : floods.valueAfter(entry, value)
    if (hadValue && next === former) return
    entry.value = next
    entry.hasValue = true
    if (kind.collected) {
      kind.collected.set(entry.key, next)
      kind.collectedCopy = null
    }
    if (hadValue) entry.tellReadersInRow(always)
    // Who has read a record that was owed has read this one.
    if (entry.latestNote === NO_NOTE || owed !== null) return
    notes.take(entry, hadValue ? changedPartsOf(entry, former) : always, tellById)
  }

  const clear = (entry: Entry): void => {
    entry.value = undefined
    entry.hasValue = false
    entry.owed = null
    entry.isStale = true
    if (entry.kind.collected?.delete(entry.key)) entry.kind.collectedCopy = null
    entry.tellReadersInRow(always)
    notes.take(entry, always, tellById)
  }

  const compute = (entry: Entry, computation: () => unknown): void => {
    const { reader } = readings
    readings.start(entry)
    entry.readIn = run
    entry.isStale = false
    let value: unknown
    try {
      value = computation()
    } catch (error) {
      clear(entry)
      throw error
    } finally {
      readings.resume(reader)
    }
    store(entry, value)
  }

  const computeOwed = (mayGoOn = always): void => {
    for (let record = owedRecords.pop(); record; record = owedRecords.pop()) {
      try {
        void record.value
      } catch {
        // The next run makes it anew, and is the one that fails.
      }
      if (!mayGoOn()) return
    }
  }

  const drop = (member: Member): void => {
    readings.forget(member)
    member.owner = null
    if (member instanceof Walk) {
      members.delete(member)
      for (const each of member.owned) if (each.owner === member) drop(each)
    } else {
      clear(member)
      dropped.push(member)
    }
  }

  const sweep = (): void => {
    const candidates = doubtful
    doubtful = []
    // The number of a walk that is dropped already may be another member's by now.
    for (const member of candidates) if (member.run !== run && members.memberById(member.id) === member) drop(member)
  }

  const dropUnread = (): void => {
    countOfKeptWhileRead = 0
    for (const ofKind of externalEntries.values()) {
      for (const [key, entry] of ofKind) {
        if (!entry.isKeptWhileRead) continue
        notes.weed(entry)
        if (notes.hasReaders(entry)) countOfKeptWhileRead += 1
        else ofKind.delete(key)
      }
    }
    maximumKeptWhileRead = 2 * countOfKeptWhileRead + 256
  }

  function* allRecords(): Generator<Readable> {
    yield* members.entries()
    for (const ofKind of externalEntries.values()) yield* ofKind.values()
  }

  // The value of an entry is of the type of its kind.
  const slotOf = <Kind extends keyof Records & string>(kind: Kind, key: string) =>
    members.entryAt(kind, key) as Entry<Records[Kind]>

  return {
    set(kind, key, valueOrCompute) {
      const entry = members.entryAt(kind, key)
      join(entry)
      if (typeof valueOrCompute !== 'function') {
        readings.forget(entry)
        entry.isStale = false
        store(entry, valueOrCompute)
      } else if (entry.isStale) compute(entry, valueOrCompute as () => unknown)
      return entry.value as Records[typeof kind]
    },

    setLate(kind, key, computation) {
      const entry = members.entryAt(kind, key)
      join(entry)
      if (!entry.isStale) return
      if (
        !putsOff ||
        entry.isReadInRow(isUpToDate) ||
        notes.hasReaders(entry, id => isUpToDate(members.memberById(id)))
      ) {
        compute(entry, computation)
        return
      }
      const former = floods.isFlooded(entry) ? undefined : entry.value
      entry.value = undefined
      entry.hasValue = false
      entry.isStale = false
      entry.owed = new OwedRecord(() => {
        compute(entry, () => entry.kind.reuse(former, computation()))
        return entry.value
      })
      owedRecords.push(entry.owed)
    },

    settle(mayGoOn) {
      computeOwed(mayGoOn)
      putsOff = owedRecords.length === 0
      return !putsOff
    },

    get(kind, key, options) {
      const entry = slotOf(kind, key)
      if (!options?.noTrack) notes.note(entry, WHOLE)
      return entry.value ?? entry.owed?.value
    },

    getMember: (kind, key, name) => slotOf(kind, key).readMember(name),
    has: (kind, key) => slotOf(kind, key).exists(),
    slotOf,

    bundleReadings(key, read) {
      const bundle = members.entryAt(bundles.name, key)
      if (bundle.isStale) {
        const { reader } = readings
        readings.start(bundle)
        try {
          read()
        } finally {
          readings.resume(reader)
        }
        bundle.isStale = false
      }
      return () => notes.note(bundle, WHOLE)
    },

    track(kind, key, options) {
      let ofKind = externalEntries.get(kind)
      if (!ofKind) {
        ofKind = new Map()
        externalEntries.set(kind, ofKind)
      }
      let entry = ofKind.get(key)
      if (!entry) {
        const isKeptWhileRead = options?.whileRead === true
        entry = { value: undefined, isKeptWhileRead, latestNote: NO_NOTE, notedReading: NO_READING, notedParts: 0 }
        ofKind.set(key, entry)
        if (isKeptWhileRead) countOfKeptWhileRead += 1
      }
      notes.note(entry, WHOLE)
      return entry
    },

    invalidate(kind, key) {
      const entry = externalEntries.get(kind)?.get(key)
      if (!entry || !notes.hasReaders(entry)) return
      notes.take(entry, always, tellById)
      for (const listener of listeners) listener()
    },

    observeInvalidations(listener) {
      listeners.push(listener)
    },

    visit(kind, key, body) {
      const walk = members.walkAt(kind, key)
      join(walk)
      if (!walk.isStale) {
        walk.skippedIn = run
        return false
      }

      const outerWalk: Walk | null = walkInProgress
      const former = walk.owned
      const countBefore = joined.length
      walk.isTold = false
      walkInProgress = walk
      readings.start(walk)
      walk.readIn = run
      try {
        body()
      } catch (error) {
        for (const member of former) joined.push(member)
        throw error
      } finally {
        walk.owned = joined.splice(countBefore)
        walkInProgress = outerWalk
        readings.resume(outerWalk)
      }
      for (const member of former) if (member.owner === walk && member.run !== run) doubtful.push(member)
      // Whatever its own records told each other is settled by now, unless one was told after its turn.
      walk.isStale = walk.isTold || hasStaleMember(walk)
      walk.finishedIn = run
      return true
    },

    leaveOut(kind, key) {
      const walk = members.findWalk(kind, key)
      if (walk) drop(walk)
    },

    supersede(kind, key) {
      const entry = members.entryAt(kind, key)
      const isOfFormerRun = (reader: Member | null): boolean => reader !== null && reader.readIn < firstNumberOfRun
      entry.tellReadersInRow(isOfFormerRun)
      notes.take(entry, (_part, id) => isOfFormerRun(members.memberById(id)), tellById)
    },

    isPassed(kind, key) {
      let walk = members.findWalk(kind, key)
      if (walk?.run === run) return walk.skippedIn === run || walk.finishedIn === run
      while (walk && walk.run !== run) walk = walk.owner
      return walk !== null && walk.skippedIn === run
    },

    begin,
    restart,
    sweep,

    flush() {
      for (const member of formerTopLevel) if (member.run !== run && member.owner === null) doubtful.push(member)
      formerTopLevel = []
      sweep()
      for (const entry of dropped) {
        notes.weed(entry)
        // Who has found no value wants to be told when there is one again.
        if (!entry.isMade && !notes.hasReaders(entry)) members.delete(entry)
      }
      dropped = []
      // What the first run has asked for is nearly all still read.
      if (countOfEndedRuns === 0) maximumKeptWhileRead += 2 * countOfKeptWhileRead
      else if (countOfKeptWhileRead > maximumKeptWhileRead) dropUnread()
      notes.weedInTime(allRecords)
      floods.endRun()
      isFlushed = true
      countOfEndedRuns += 1
    },

    collect(kindName) {
      const kind = members.kindOfEntries(kindName)
      if (!kind.collected) {
        kind.collected = new Map()
        for (const { key, hasValue, value } of members.entriesOf(kind)) if (hasValue) kind.collected.set(key, value)
      }
      kind.collectedCopy ??= new Map(kind.collected)
      return kind.collectedCopy as ReadonlyMap<string, Records[typeof kindName]>
    },
  }
}

function changedPartsOf({ kind, value }: Entry, former: unknown): (part: number) => boolean {
  return part => part === WHOLE || (part !== PRESENCE && kind.memberOf(former, part) !== kind.memberOf(value, part))
}

function hasStaleMember(walk: Walk): boolean {
  for (const member of walk.owned) if (member.isStale && member.owner === walk) return true
  return false
}
