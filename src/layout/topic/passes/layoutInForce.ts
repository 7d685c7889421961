import type { ReusabilityHelper } from '../../store/reusability'

const PASSES = ['topicEstimatePass', 'topicCoordinatePass', 'topicValidatePass'] as const

/**
 * Which record holds the latest layout of an element that hangs on a topic, such as a summary. The passes lay it out
 * together with the topic; one that skips the topic's branch, because nothing in it changed, doesn't touch the element.
 */
export class LayoutInForce<Kind extends string> {
  private countOfPasses = 0

  constructor(
    private readonly store: ReusabilityHelper,
    /** Null as long as the element has no model attributes. */
    private readonly parentTopicId: () => string | null,
    private kind: Kind,
    private readonly kindsOfPasses: readonly [estimated: Kind, coordinated: Kind, validated: Kind],
  ) {}

  get current(): Kind {
    for (;;) {
      const pass = PASSES[this.countOfPasses]
      const kind = this.kindsOfPasses[this.countOfPasses]
      if (pass === undefined || kind === undefined) return this.kind
      const topicId = this.parentTopicId()
      if (topicId === null || !this.store.isPassed(pass, topicId)) return this.kind
      this.kind = kind
      this.countOfPasses += 1
    }
  }
  set current(kind: Kind) {
    // What was passed before counts no more, also when nobody has asked since.
    void this.current
    this.kind = kind
  }
}
