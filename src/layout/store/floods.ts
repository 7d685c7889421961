import type { LayoutRecords } from './layoutRecords'
import type { Entry } from './storeMembers'

/** All that is drawn of a topic reads this record. */
const LEADING_KIND: keyof LayoutRecords = 'topicViewAttributes'
const CHANGES_IN_A_FLOOD = 200
const RECORDS_PER_SAMPLE = 32

/**
 * Where topic after topic turns out to look different, as under another theme, all their records are computed anew
 * anyway: to compare them with the former ones would take half as long again, and spare nothing. Only samples are
 * compared then, until one of them is unchanged.
 */
export class Floods {
  private changesInARow = 0
  private readonly floodedKeys = new Set<string>()

  /** The value to keep in place of the entry's present one. */
  valueAfter({ kind, key, value: former }: Entry, next: unknown): unknown {
    if (kind.name !== LEADING_KIND) return this.floodedKeys.has(key) ? next : kind.reuse(former, next)
    const isFlood = this.changesInARow >= CHANGES_IN_A_FLOOD
    const kept = isFlood && this.changesInARow % RECORDS_PER_SAMPLE !== 0 ? next : kind.reuse(former, next)
    this.changesInARow = kept === former ? 0 : this.changesInARow + 1
    if (isFlood && kept !== former) this.floodedKeys.add(key)
    return kept
  }

  /** For records that are computed after the run. */
  isFlooded({ key }: Entry): boolean {
    return this.floodedKeys.has(key)
  }

  endRun(): void {
    this.changesInARow = 0
    this.floodedKeys.clear()
  }
}
