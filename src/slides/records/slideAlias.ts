/**
 * Names a point of the deck. "start" and "end" are a topic's own first and last slide; "intro" and "outro" are the
 * slides just before and after them, which mostly belong to the parent.
 */
export interface SlideAlias {
  readonly kind: SlideAliasKind
  readonly topicId: string
  /** Only of "listOfTopic": which of the topic's list slides, from 0. */
  readonly index?: number
}

export type SlideAliasKind =
  | 'introOfTopic'
  | 'startOfTopic'
  | 'listOfTopic'
  | 'endOfTopic'
  | 'outroOfTopic'
  | 'introOfSummary'
  | 'startOfSummary'
  | 'endOfSummary'
  | 'outroOfSummary'

export function slideAliasKey({ kind, index, topicId }: SlideAlias): string {
  return `${kind}:${index ?? 'x'}:${topicId}`
}

/** Indexes are not compared: all list slides of a topic have an alias in common. */
export function haveCommonAlias(a: readonly SlideAlias[] = [], b: readonly SlideAlias[] = []): boolean {
  return a.some(({ kind, topicId }) => b.some(other => other.kind === kind && other.topicId === topicId))
}

/** How far the list of a list slide has been revealed. Absent fields count as 0, 0 and false. */
export interface LayoutOptions {
  /** Below the number of subtopics: the index of the one being presented, after which all are pending. */
  readonly numberOfVisibleTopics?: number
  /** The index of the subtopic being presented once all of them show. */
  readonly numberOfVisitedTopics?: number
  /** Whether this one slide scrolls through its subtopics before it is left. */
  readonly inSlideScroll?: boolean
}
