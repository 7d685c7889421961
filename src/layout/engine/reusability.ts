import { KINDS_MADE_OF_RECORDS, type LayoutRecords } from './layoutRecords'
import { makeMemberTable } from './memberTable'
import { PRESENCE, ReaderList, type Reading, type ReadPart, WHOLE } from './readerList'
import { makeReuseMemory, reuseUnlessMembersChanged } from './unchangedParts'

/**
 * The memory that makes runs incremental: a record that a run computed is kept for the next runs for as long as
 * nothing that its computation read has changed.
 *
 * Readers are told of a change, instead of looking for one, so that what didn't change costs nothing.
 */
export interface ReusabilityHelper<Records = LayoutRecords> {
  /**
   * Makes a record part of the run: its kept value, or what `compute` answers now. A value that equals the former one
   * stays the same object, and so do the parts of a changed one that are equal. Never to be called by a computation.
   */
  readonly set: <Kind extends keyof Records & string>(
    kind: Kind,
    key: string,
    valueOrCompute: Records[Kind] | (() => Records[Kind]),
  ) => Records[Kind]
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
  /** The key of the record that is being computed, or else of the walk that is running; null outside of both. */
  readonly readerKey: () => string | null
  /** Stands for the running computation, for as long as it runs: no record changes meanwhile. Null outside of one. */
  readonly runningComputation: () => object | null
  /** Whether the record exists; the reader depends on nothing else. */
  readonly has: <Kind extends keyof Records & string>(kind: Kind, key: string) => boolean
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
  /** Whether the current run has passed the walk, by running it or by skipping it or one around it. */
  readonly isPassed: (kind: string, key: string) => boolean
  /**
   * Starts a run, as the first `set` or `visit` after a `flush` does by itself. Without a `flush` before it, the former
   * run counts as failed, and this one takes up where that one stopped.
   */
  readonly begin: () => void
  /**
   * Drops the records that the run so far should have made again but did not, and tells their readers. To be called
   * where a stage of the run is complete, so that later stages of the same run see what is gone.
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

/** A record or a walk as a part of the runs. */
interface Member {
  readonly kind: string
  readonly key: string
  reading: Reading<Member> | null
  /** Told that something it read has changed. */
  isTold: boolean
  /** For a record, the same as `isTold`; for a walk, also that something within it was told. */
  isStale: boolean
  /** The walk that made it part of a run; null at the top level and for what is no part of any run. */
  owner: Walk | null
  /** The last run that made it part of itself. */
  run: number
}

interface Entry extends Member, ExternalEntry {
  hasValue: boolean
  isKeptWhileRead: boolean
  /** How many runs had ended when it got its first value. */
  madeAfter: number
  readers: ReaderList<Member> | null
}

interface Walk extends Member {
  owned: (Entry | Walk)[]
  /** The last runs that skipped it, and that ran it to its end. */
  skippedIn: number
  finishedIn: number
}

const NESTED_COMPUTATION =
  'Could NOT compute a resuable value when another one is being computed. This may cause consistency issues.'

export function makeReusabilityHelper<Records = LayoutRecords>(): ReusabilityHelper<Records> {
  const entries = makeMemberTable(makeEntry)
  const walks = makeMemberTable(makeWalk)
  const externalEntries = new Map<string, Map<string, Entry>>()
  /** The kinds that somebody collects, kept up to date with every change. */
  const collections = new Map<string, Collection>()
  const listeners: (() => void)[] = []
  const reuseByKind = new Map<string, ReturnType<typeof makeReuseMemory>>()
  /** What was part of a run and may be gone: dropped by the next sweep unless the run meets it again. */
  let doubtful: (Entry | Walk)[] = []
  let topLevel: (Entry | Walk)[] = []
  let formerTopLevel: (Entry | Walk)[] = []
  let run = 1
  let isFlushed = false
  let countOfEndedRuns = 0
  let walkInProgress: Walk | null = null
  let computationInProgress: Entry | null = null
  let countOfKeptWhileRead = 0
  let maximumKeptWhileRead = 256

  const noteReading = (entry: Entry, part: ReadPart): void => {
    const reading = (computationInProgress ?? walkInProgress)?.reading
    if (!reading) return
    entry.readers ??= new ReaderList()
    entry.readers.note(reading, part)
  }

  const tellReaders = (entry: Entry, isPartChanged: (part: ReadPart) => boolean): boolean => {
    let hasTold = false
    entry.readers?.takeConcerned(isPartChanged, reader => {
      hasTold = true
      tell(reader)
    })
    return hasTold
  }

  const begin = (): void => {
    run += 1
    formerTopLevel = isFlushed ? topLevel : [...formerTopLevel, ...topLevel]
    topLevel = []
    isFlushed = false
  }

  const join = (member: Entry | Walk): void => {
    if (isFlushed) begin()
    if (member.run === run && member.owner === walkInProgress) return
    member.run = run
    member.owner = walkInProgress
    if (walkInProgress) walkInProgress.owned.push(member)
    else topLevel.push(member)
  }

  const reuseFor = (kind: string): ReturnType<typeof makeReuseMemory> => {
    let reuse = reuseByKind.get(kind)
    if (!reuse) {
      reuse = KINDS_MADE_OF_RECORDS.has(kind) ? reuseUnlessMembersChanged : makeReuseMemory()
      reuseByKind.set(kind, reuse)
    }
    return reuse
  }

  const store = (entry: Entry, value: unknown): void => {
    const former = entry.value
    const hadValue = entry.hasValue
    if (!hadValue) entry.madeAfter = countOfEndedRuns
    // Nobody knows what this very run has made and nothing has read.
    const isUnknown = !hadValue || (entry.madeAfter === countOfEndedRuns && !entry.readers?.hasReaders())
    const next = isUnknown ? value : reuseFor(entry.kind)(former, value)
    entry.value = next
    entry.hasValue = true
    if (!hadValue || next !== former) collections.get(entry.kind)?.set(entry.key, next)
    if (!hadValue) tellReaders(entry, () => true)
    else if (next !== former) {
      tellReaders(entry, part => {
        if (typeof part === 'string') return memberOf(former, part) !== memberOf(next, part)
        return part === WHOLE
      })
    }
  }

  const clear = (entry: Entry): void => {
    entry.value = undefined
    entry.hasValue = false
    collections.get(entry.kind)?.delete(entry.key)
    // Also those who found no value: a dropped entry will not tell them when there is one again.
    tellReaders(entry, () => true)
  }

  const compute = (entry: Entry, computation: () => unknown): void => {
    startReading(entry)
    computationInProgress = entry
    let value: unknown
    try {
      value = computation()
    } catch (error) {
      clear(entry)
      entry.isStale = true
      throw error
    } finally {
      computationInProgress = null
    }
    store(entry, value)
  }

  const drop = (member: Entry | Walk): void => {
    startReading(member)
    if ('owned' in member) {
      walks.delete(member)
      for (const each of member.owned) if (each.owner === member) drop(each)
      return
    }
    member.owner = null
    member.isStale = true
    clear(member)
    entries.delete(member)
  }

  const sweep = (): void => {
    const candidates = doubtful
    doubtful = []
    for (const member of candidates) if (member.run !== run) drop(member)
  }

  const dropUnread = (): void => {
    countOfKeptWhileRead = 0
    for (const ofKind of externalEntries.values()) {
      for (const entry of ofKind.values()) {
        if (!entry.isKeptWhileRead) continue
        if (entry.readers?.hasReaders()) countOfKeptWhileRead += 1
        else ofKind.delete(entry.key)
      }
    }
    maximumKeptWhileRead = 2 * countOfKeptWhileRead + 256
  }

  return {
    set(kind, key, valueOrCompute) {
      if (computationInProgress) throw new Error(NESTED_COMPUTATION)
      const entry = entries.at(kind, key)
      join(entry)
      if (typeof valueOrCompute !== 'function') {
        startReading(entry)
        store(entry, valueOrCompute)
      } else if (!entry.hasValue || entry.isStale) compute(entry, valueOrCompute as () => unknown)
      return entry.value as Records[typeof kind]
    },

    get(kind, key, options) {
      const entry = entries.at(kind, key)
      if (!options?.noTrack) noteReading(entry, WHOLE)
      return entry.value as Records[typeof kind] | undefined
    },

    getMember(kind, key, name) {
      const entry = entries.at(kind, key)
      noteReading(entry, name)
      if (!entry.hasValue) throw new Error(`There is no ${kind} of ${key}`)
      return (entry.value as Records[typeof kind])[name]
    },

    readerKey() {
      return (computationInProgress ?? walkInProgress)?.key ?? null
    },

    runningComputation() {
      return computationInProgress?.reading ?? null
    },

    has(kind, key) {
      const entry = entries.at(kind, key)
      noteReading(entry, PRESENCE)
      return entry.hasValue
    },

    track(kind, key, options) {
      let ofKind = externalEntries.get(kind)
      if (!ofKind) {
        ofKind = new Map()
        externalEntries.set(kind, ofKind)
      }
      let entry = ofKind.get(key)
      if (!entry) {
        entry = makeEntry(kind, key)
        ofKind.set(key, entry)
        if (options?.whileRead) {
          entry.isKeptWhileRead = true
          countOfKeptWhileRead += 1
        }
      }
      noteReading(entry, WHOLE)
      return entry
    },

    invalidate(kind, key) {
      const entry = externalEntries.get(kind)?.get(key)
      if (entry && tellReaders(entry, () => true)) for (const listener of listeners) listener()
    },

    observeInvalidations(listener) {
      listeners.push(listener)
    },

    visit(kind, key, body) {
      if (computationInProgress) throw new Error(NESTED_COMPUTATION)
      const walk = walks.at(kind, key)
      join(walk)
      if (!walk.isStale) {
        walk.skippedIn = run
        return false
      }

      const outerWalk: Walk | null = walkInProgress
      const former = walk.owned
      walk.owned = []
      walk.reading = { reader: walk }
      walk.isTold = false
      walkInProgress = walk
      try {
        body()
      } catch (error) {
        walk.owned.push(...former)
        throw error
      } finally {
        walkInProgress = outerWalk
      }
      for (const member of former) if (member.owner === walk && member.run !== run) doubtful.push(member)
      // Whatever its own records told each other is settled by now, unless one was told after its turn.
      walk.isStale = walk.isTold || walk.owned.some(each => each.owner === walk && each.isStale)
      walk.finishedIn = run
      return true
    },

    isPassed(kind, key) {
      let walk: Walk | null = walks.find(kind, key)
      if (walk?.run === run) return walk.skippedIn === run || walk.finishedIn === run
      while (walk && walk.run !== run) walk = walk.owner
      return walk !== null && walk.skippedIn === run
    },

    begin,
    sweep,

    flush() {
      for (const member of formerTopLevel) if (member.run !== run && member.owner === null) doubtful.push(member)
      formerTopLevel = []
      sweep()
      if (countOfKeptWhileRead > maximumKeptWhileRead) dropUnread()
      isFlushed = true
      countOfEndedRuns += 1
    },

    collect(kind) {
      let collection = collections.get(kind)
      if (!collection) {
        collection = makeCollection()
        for (const { key, hasValue, value } of entries.ofKind(kind)) if (hasValue) collection.set(key, value)
        collections.set(kind, collection)
      }
      return collection.current() as ReadonlyMap<string, Records[typeof kind]>
    },
  }
}

interface Collection {
  readonly set: (key: string, value: unknown) => void
  readonly delete: (key: string) => void
  readonly current: () => ReadonlyMap<string, unknown>
}

function makeCollection(): Collection {
  const live = new Map<string, unknown>()
  let copy: ReadonlyMap<string, unknown> | null = null
  return {
    set(key, value) {
      live.set(key, value)
      copy = null
    },
    delete(key) {
      if (live.delete(key)) copy = null
    },
    current() {
      copy ??= new Map(live)
      return copy
    },
  }
}

/** Has the member made anew, and every walk around it run. */
function tell(member: Member): void {
  member.isTold = true
  member.isStale = true
  for (let walk = member.owner; walk !== null && !walk.isStale; walk = walk.owner) walk.isStale = true
}

/** What the member has read so far counts no longer. */
function startReading(member: Member): void {
  member.reading = { reader: member }
  member.isTold = false
  member.isStale = false
}

function memberOf(record: unknown, name: string): unknown {
  return typeof record === 'object' && record !== null ? Reflect.get(record, name) : undefined
}

function makeEntry(kind: string, key: string): Entry {
  return {
    kind,
    key,
    reading: null,
    isTold: false,
    isStale: true,
    owner: null,
    run: 0,
    value: undefined,
    hasValue: false,
    isKeptWhileRead: false,
    madeAfter: -1,
    readers: null,
  }
}

function makeWalk(kind: string, key: string): Walk {
  return {
    kind,
    key,
    reading: null,
    isTold: false,
    isStale: true,
    owner: null,
    run: 0,
    owned: [],
    skippedIn: 0,
    finishedIn: 0,
  }
}
