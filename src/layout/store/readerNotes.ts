/** Something that is made anew when what it read has changed. */
export interface Reader {
  /** Its number among all readers. */
  readonly id: number
}

/** Something that can be read. Its members belong to the notes alone. */
export interface Readable {
  latestNote: number
  /** The latest reading that was noted, with a bit for each of the first parts that it has read. */
  notedReading: number
  notedParts: number
}

/** What was read of a record: one of these, or the number of a member. */
export const WHOLE = 0
export const PRESENCE = 1
export const FIRST_MEMBER = 2

/** The end of a list of notes, and the reading of who reads nothing. */
export const NO_NOTE = 0
export const NO_READING = 0

// A note is two numbers, and its own number tells where they stand:
//
//   │ reader (24 bits)      │ its edition (8) │    │ next note of the list (25 bits) │ part (7) │
const EDITION_BITS = 8
const PART_BITS = 7
/** Members from this number on count as the whole record. */
const PART_LIMIT = 1 << PART_BITS

// Notes stand in pages, so that more of them never means to copy those that are there.
const PAGE_BITS = 12
const NOTES_IN_PAGE = 1 << PAGE_BITS

const PARTS_WITH_A_BIT = 30
const NOTES_TOO_FEW_TO_WEED = 4096

/**
 * Who has read which part of which record. Every computation of a reader is a new edition of it, and the notes of its
 * earlier editions count no longer. Editions start again from 0 after a while: a note that has lain there for so long has
 * its reader computed once without need.
 *
 * A map has a hundred notes for each topic. As linked lists within arrays of numbers they are no work for the garbage
 * collector, which would otherwise take longer over them than the layout itself.
 */
export class ReaderNotes {
  /** Stands for the computation that is going on; what it reads is noted under `signature`. */
  private reading = NO_READING
  private signature = 0
  private countOfReadings = 0
  private editions = new Uint8Array(1024)

  private readonly pages: Uint32Array[] = []
  private lastNote = NO_NOTE
  private firstFreeNote = NO_NOTE
  private count = 0
  private countAfterWeeding: number | null = null

  /** What is read from now on is noted for this reader; without one it isn't noted. */
  noteFor(reader: Reader | null): void {
    this.countOfReadings += 1
    this.reading = reader ? this.countOfReadings : NO_READING
    if (reader) this.signature = this.signatureOf(reader.id)
  }

  /** What the reader has read so far counts no longer. */
  forget({ id }: Reader): void {
    if (id >= this.editions.length) {
      const known = this.editions
      this.editions = new Uint8Array(2 * id)
      this.editions.set(known)
    }
    this.editions[id] = this.editions[id]! + 1
  }

  /** What a computation reads again is nearly always noted once. */
  note(record: Readable, part: number): void {
    const bit = part < PARTS_WITH_A_BIT ? 1 << part : 0
    const isNoted = record.notedReading === this.reading && (record.notedParts & (bit | (1 << WHOLE))) !== 0
    if (!isNoted && this.reading !== NO_READING) this.add(record, part < PART_LIMIT ? part : WHOLE, bit)
  }

  /** Takes out the notes that `isConcerned` picks, and hands on the numbers of their readers. */
  take(record: Readable, isConcerned: (part: number, id: number) => boolean, tell: (id: number) => void): void {
    let next = record.latestNote
    record.latestNote = NO_NOTE
    record.notedReading = NO_READING
    for (let note = next; note !== NO_NOTE; note = next) {
      const id = this.currentReaderOf(note)
      const part = this.linkOf(note) & (PART_LIMIT - 1)
      next = this.linkOf(note) >>> PART_BITS
      if (id !== null && !isConcerned(part, id)) {
        this.link(note, record.latestNote, part)
        record.latestNote = note
        continue
      }
      if (id !== null) tell(id)
      this.link(note, this.firstFreeNote, WHOLE)
      this.firstFreeNote = note
      this.count -= 1
    }
  }

  /** Whether anybody, or anybody of a kind, still depends on the record. */
  hasReaders({ latestNote }: Readable, isConcerned: (id: number) => boolean = always): boolean {
    for (let note = latestNote; note !== NO_NOTE; note = this.linkOf(note) >>> PART_BITS) {
      const id = this.currentReaderOf(note)
      if (id !== null && isConcerned(id)) return true
    }
    return false
  }

  /** Frees the notes of a record that count no longer. */
  weed(record: Readable): void {
    this.take(record, never, never)
  }

  /** Does so for all records, whenever the notes have doubled since the last time. */
  weedInTime(records: () => Iterable<Readable>): void {
    this.countAfterWeeding ??= this.count
    if (this.count < 2 * this.countAfterWeeding + NOTES_TOO_FEW_TO_WEED) return
    for (const record of records()) this.weed(record)
    this.countAfterWeeding = this.count
  }

  private add(record: Readable, part: number, bit: number): void {
    record.notedParts = record.notedReading === this.reading ? record.notedParts | bit : bit
    record.notedReading = this.reading
    let note = this.firstFreeNote
    if (note !== NO_NOTE) this.firstFreeNote = this.linkOf(note) >>> PART_BITS
    else {
      this.lastNote += 1
      note = this.lastNote
      if (note >> PAGE_BITS === this.pages.length) this.pages.push(new Uint32Array(2 * NOTES_IN_PAGE))
    }
    this.pages[note >> PAGE_BITS]![placeInPage(note)] = this.signature
    this.link(note, record.latestNote, part)
    record.latestNote = note
    this.count += 1
  }

  private signatureOf(id: number): number {
    return (id << EDITION_BITS) | this.editions[id]!
  }

  /** Null for a note that counts no longer. */
  private currentReaderOf(note: number): number | null {
    const signature = this.pages[note >> PAGE_BITS]![placeInPage(note)]!
    const id = signature >>> EDITION_BITS
    return (signature & ((1 << EDITION_BITS) - 1)) === this.editions[id] ? id : null
  }

  private linkOf(note: number): number {
    return this.pages[note >> PAGE_BITS]![placeInPage(note) + 1]!
  }

  private link(note: number, next: number, part: number): void {
    this.pages[note >> PAGE_BITS]![placeInPage(note) + 1] = (next << PART_BITS) | part
  }
}

const never = (): boolean => false
const always = (): boolean => true

function placeInPage(note: number): number {
  return 2 * (note & (NOTES_IN_PAGE - 1))
}
