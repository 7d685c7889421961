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

const FIRST_WEEDING_SIZE = 16

/** Who has read a record, and which part of it. Notes of the same reading in a row are kept once. */
export class ReaderList<Reader extends ReaderOf<Reader>> {
  private readings: Reading<Reader>[] = []
  /** Null as long as everybody has read the whole. */
  private parts: ReadPart[] | null = null
  private weedingSize = FIRST_WEEDING_SIZE
  private lastReading: Reading<Reader> | null = null
  private lastPart: ReadPart = WHOLE

  note(reading: Reading<Reader>, part: ReadPart): void {
    if (this.lastReading === reading && (this.lastPart === part || this.lastPart === WHOLE)) return
    this.lastReading = reading
    this.lastPart = part
    if (this.readings.length >= this.weedingSize) this.weed()
    if (part !== WHOLE) this.parts ??= this.readings.map(() => WHOLE)
    this.readings.push(reading)
    this.parts?.push(part)
  }

  /** Takes out the readers that the change of a part concerns, and hands them on. */
  takeConcerned(isPartChanged: (part: ReadPart) => boolean, tell: (reader: Reader) => void): void {
    const { readings, parts } = this
    this.lastReading = null
    if (parts === null) {
      if (readings.length === 0 || !isPartChanged(WHOLE)) return
      this.readings = []
      for (const reading of readings) if (isCurrent(reading)) tell(reading.reader)
      return
    }
    this.keep((reading, part) => {
      if (!isPartChanged(part)) return true
      tell(reading.reader)
      return false
    })
  }

  /** Whether anybody still depends on the record. */
  hasReaders(): boolean {
    return this.readings.some(isCurrent)
  }

  private weed(): void {
    let former: Reading<Reader> | null = null
    let formerPart: ReadPart = WHOLE
    // A walk notes the same reading again after each record that it sets.
    this.keep((reading, part) => {
      const isRepeated = reading === former && part === formerPart
      former = reading
      formerPart = part
      return !isRepeated
    })
    // Rarely, as a first run finds nothing to weed out.
    this.weedingSize = 4 * this.readings.length + FIRST_WEEDING_SIZE
  }

  private keep(isKept: (reading: Reading<Reader>, part: ReadPart) => boolean): void {
    const { readings, parts } = this
    let count = 0
    readings.forEach((reading, index) => {
      const part = parts?.[index] ?? WHOLE
      if (!isCurrent(reading) || !isKept(reading, part)) return
      readings[count] = reading
      if (parts) parts[count] = part
      count += 1
    })
    readings.length = count
    if (parts) parts.length = count
  }
}

function isCurrent<Reader extends ReaderOf<Reader>>(reading: Reading<Reader>): boolean {
  return reading.reader.reading === reading
}
