import type { ReusabilityHelper } from '../../store/reusability'

const KIND = 'expectedHalf'
const MOST_DIVISIONS = 50

/**
 * The main topics of a map are laid out towards their side of it, but how high they turn out decides how the map divides
 * them. A run that comes to another division than the one that it expected begins anew with that one.
 */
export class ExpectedHalves {
  private readonly corrections = new Map<string, number>()
  private readonly correctedIds = new Set<string>()
  private readonly divisions = new Map<string, number>()

  constructor(private readonly store: Pick<ReusabilityHelper, 'track' | 'invalidate'>) {}

  /**
   * How many children of the topic this run has found to belong into the first half; null as long as it has found
   * nothing else than it expected. Makes the running computation depend on it.
   */
  correctionFor(topicId: string): number | null {
    this.store.track(KIND, topicId, { whileRead: true })
    return this.corrections.get(topicId) ?? null
  }

  correct(topicId: string, count: number): void {
    this.corrections.set(topicId, count)
    this.correctedIds.add(topicId)
  }

  /** Answers whether there are corrections that the run has not begun with. */
  takeCorrections(): boolean {
    const hasCorrections = this.correctedIds.size > 0
    for (const topicId of this.correctedIds) this.store.invalidate(KIND, topicId)
    this.correctedIds.clear()
    return hasCorrections
  }

  /** How the map has last divided these very main topics, as before an edit that is taken back. */
  lastDivisionOf(mainTopics: string): number | null {
    return this.divisions.get(mainTopics) ?? null
  }

  noteDivision(mainTopics: string, count: number): void {
    this.divisions.delete(mainTopics)
    this.divisions.set(mainTopics, count)
    const [oldest] = this.divisions.keys()
    if (this.divisions.size > MOST_DIVISIONS && oldest !== undefined) this.divisions.delete(oldest)
  }

  /** What the last run has computed stays as it is; the next one finds out by itself what it has to compute anew. */
  forget(): void {
    this.corrections.clear()
    this.correctedIds.clear()
  }
}
