/*
 * Turns a range of child positions into topic ids, then narrows those to the visible ones. The
 * second rule starts from the first one's result in viewAttributes and doesn't look at the range
 * again.
 */
import type { TopicFigure } from '../figures/topicFigure'
import type { ChildRange } from './childRanges'

interface RangeContext {
  readonly parentTopicFigure: () => TopicFigure
}

/** The view attributes that say which children a boundary or a summary covers, and which of those show. */
export function rangeViewRules<Context extends RangeContext>(rangeOf: (context: Context) => Omit<ChildRange, 'id'>) {
  return {
    coveredChildrenTopics(context: Context): readonly string[] {
      const { rangeStart, rangeEnd } = rangeOf(context)
      // Both ends of the range count, while slice leaves its end out: 1 to 2 of a, b, c, d gives b
      // and c.
      return context.parentTopicFigure().modelAttributes.childrenTopics.slice(rangeStart, rangeEnd + 1)
    },
    visibleChildrenTopics({
      viewAttributes,
      parentTopicFigure,
    }: RangeContext & {
      readonly viewAttributes: { readonly coveredChildrenTopics: readonly string[] }
    }): readonly string[] {
      const visible = new Set(parentTopicFigure().viewAttributes.visibleChildrenTopics)
      return viewAttributes.coveredChildrenTopics.filter(id => visible.has(id))
    },
  }
}
