/** One computation, and what it reads while it lasts. */
export interface Reading<Reader> {
  readonly reader: Reader
}

/** Something that is made anew when what it read has changed. */
interface ReaderOf<Reader> {
  /** Its latest computation: what earlier ones have read counts no longer. */
  reading: Reading<Reader> | null
}

/** What was read of a record: one member, by its name, or one of these. */
export type ReadPart = string | typeof WHOLE | typeof PRESENCE
export const WHOLE = Symbol('whole')
export const PRESENCE = Symbol('presence')

/** More than nearly all lists hold after a first run, which has nothing to weed out. */
const FIRST_WEEDING_SIZE = 48

interface Note<Reader extends ReaderOf<Reader>> {
  readonly reading: Reading<Reader>
  readonly part: ReadPart
  next: Note<Reader> | null
}

/**
 * Who has read a record, and which part of it. Notes of the same reading in a row are kept once.
 *
 * A linked list: a map has a hundred notes for each topic, in dozens of short lists, and arrays that grow set aside room
 * for many more.
 */
export class ReaderList<Reader extends ReaderOf<Reader>> {
  private latest: Note<Reader> | null = null
  private count = 0
  private weedingSize = FIRST_WEEDING_SIZE

  note(reading: Reading<Reader>, part: ReadPart): void {
    const { latest } = this
    if (latest !== null && latest.reading === reading && (latest.part === part || latest.part === WHOLE)) return
    if (this.count >= this.weedingSize) this.weed()
    this.latest = { reading, part, next: this.latest }
    this.count += 1
  }

  /** Takes out the readers that the change of a part concerns, and hands them on. */
  takeConcerned(isPartChanged: (part: ReadPart) => boolean, tell: (reader: Reader) => void): void {
    this.keep(({ reading, part }) => {
      if (!isPartChanged(part)) return true
      tell(reading.reader)
      return false
    })
  }

  /** Whether anybody still depends on the record. */
  hasReaders(): boolean {
    for (let note = this.latest; note !== null; note = note.next) if (isCurrent(note.reading)) return true
    return false
  }

  private weed(): void {
    let former: Note<Reader> | null = null
    // A walk notes the same reading again after each record that it sets.
    this.keep(note => {
      const isRepeated = former !== null && note.reading === former.reading && note.part === former.part
      former = note
      return !isRepeated
    })
    // Rarely, as a first run finds nothing to weed out.
    this.weedingSize = 8 * this.count + FIRST_WEEDING_SIZE
  }

  private keep(isKept: (note: Note<Reader>) => boolean): void {
    let lastKept: Note<Reader> | null = null
    let count = 0
    for (let note = this.latest; note !== null; note = note.next) {
      if (!isCurrent(note.reading) || !isKept(note)) continue
      if (lastKept === null) this.latest = note
      else lastKept.next = note
      lastKept = note
      count += 1
    }
    if (lastKept === null) this.latest = null
    else lastKept.next = null
    this.count = count
  }
}

function isCurrent<Reader extends ReaderOf<Reader>>(reading: Reading<Reader>): boolean {
  return reading.reader.reading === reading
}
