/*
 * Picks the spacings of a topic from one of two tables, by its class and by whether the layout is
 * compact, and widens node paddings to reach a least node size. The two steps are independent: the
 * widening takes whatever paddings the caller passes in. Nothing here keeps state, and the table
 * entries are shared objects that are handed out as they are.
 */
import { type Insets, insetsOf } from '../../../basics/geometry/insets'
import type { Size } from '../../../basics/geometry/size'
import type { TopicClass } from '../../../toolkit/vocabulary/topicClass'

/** The distances that belong to a class of topics, in view units. */
export interface ClassSpacings {
  /** From a topic to its children. */
  readonly majorSpacing: number
  /** Between the branches of two children. */
  readonly minorSpacing: number
  /** Between a topic's content and its shape. */
  readonly nodePaddings: Insets
}

/**
 * Partial, as a class may have no entry; lookups have to go through the fallback in
 * classSpacingsFor.
 */
type SpacingTable = Readonly<Partial<Record<TopicClass, ClassSpacings>>>

export const SPACINGS_BY_TOPIC_CLASS: SpacingTable = {
  centralTopic: { majorSpacing: 50, minorSpacing: 35, nodePaddings: insetsOf(29, 15) },
  mainTopic: { majorSpacing: 26, minorSpacing: 6, nodePaddings: insetsOf(18, 10) },
  subTopic: { majorSpacing: 26, minorSpacing: 8, nodePaddings: insetsOf(6, 6) },
  floatingTopic: { majorSpacing: 26, minorSpacing: 8, nodePaddings: insetsOf(11, 11) },
  calloutTopic: { majorSpacing: 26, minorSpacing: 8, nodePaddings: insetsOf(6, 6) },
  summaryTopic: { majorSpacing: 26, minorSpacing: 8, nodePaddings: insetsOf(12, 6) },
}

export const COMPACT_SPACINGS_BY_TOPIC_CLASS: SpacingTable = {
  centralTopic: { majorSpacing: 28, minorSpacing: 10, nodePaddings: insetsOf(22, 12) },
  mainTopic: { majorSpacing: 22, minorSpacing: 5, nodePaddings: insetsOf(12, 6) },
  subTopic: { majorSpacing: 22, minorSpacing: 5, nodePaddings: insetsOf(4, 4) },
  floatingTopic: { majorSpacing: 24, minorSpacing: 5, nodePaddings: insetsOf(9, 9) },
  calloutTopic: { majorSpacing: 22, minorSpacing: 5, nodePaddings: insetsOf(4, 4) },
  summaryTopic: { majorSpacing: 22, minorSpacing: 5, nodePaddings: insetsOf(8, 4) },
}

/**
 * Used in compact layouts too, so a class without an entry doesn't shrink there.
 */
const SPACINGS_OF_OTHER_CLASSES: ClassSpacings = { majorSpacing: 26, minorSpacing: 8, nodePaddings: insetsOf(18, 10) }

export function classSpacingsFor(topicClass: TopicClass, isCompactLayoutEnabled: boolean): ClassSpacings {
  const table = isCompactLayoutEnabled ? COMPACT_SPACINGS_BY_TOPIC_CLASS : SPACINGS_BY_TOPIC_CLASS
  return table[topicClass] ?? SPACINGS_OF_OTHER_CLASSES
}

export function nodePaddingsFor(topicClass: TopicClass, isCompactLayoutEnabled: boolean): Insets {
  return classSpacingsFor(topicClass, isCompactLayoutEnabled).nodePaddings
}

/** The paddings, widened evenly where content and paddings together fall short of the node's least size. */
export function nodePaddingsForMinimumSize(
  paddings: Insets,
  contentSize: Size,
  { nodeMinWidth, nodeMinHeight }: { readonly nodeMinWidth?: number; readonly nodeMinHeight?: number },
): Insets {
  const { left, top, right, bottom } = paddings
  // With 40 of content, paddings of 10 and a least width of 100, this is 100 - 60 = 40, of which
  // each side gets 20.
  const extraWidth = missingLength(nodeMinWidth, contentSize.width + left + right)
  const extraHeight = missingLength(nodeMinHeight, contentSize.height + top + bottom)
  // Hands back the very object that came in, so nothing new is made when the node is large enough.
  if (extraWidth === 0 && extraHeight === 0) return paddings
  return {
    left: left + extraWidth / 2,
    top: top + extraHeight / 2,
    right: right + extraWidth / 2,
    bottom: bottom + extraHeight / 2,
  }
}

/**
 * Never negative, so a larger node isn't narrowed; a minimum that is undefined, zero or below asks
 * for nothing.
 */
function missingLength(minimum: number | undefined, length: number): number {
  return minimum !== undefined && minimum > 0 ? Math.max(0, minimum - length) : 0
}
