/*
 * Derives from a topic's model attributes what of its branch is shown, as a table of rules that
 * each compute one view attribute. Rules read each other's results through `viewAttributes`, which
 * makes a chain: foldability decides folding, folding decides the visible children, and these
 * decide which normal boundaries and summaries remain and how they are allotted to the children. A
 * new dependency must not close that chain into a circle. The functions after the table turn ids
 * into child ranges, then filter and order them, and answer with shared constants when there are
 * no ranges.
 */
import { requireValue } from '../../../basics/existence'
import { NONE } from '../../../basics/lists'
import { TopicType } from '../../../document/vocabulary/topicType'
import { BranchState } from '../../../toolkit/vocabulary/folding'
import type { RangeAllocation } from '../../figures/branch'
import { type ChildRange, compareRangesForStacking, rangeMembershipByChild } from '../../ranges/childRanges'
import type { ViewContext, ViewRules } from './viewRules'

const BUTTON_FONT_FAMILY: readonly string[] = ['Helvetica', 'Arial', 'sans-serif']

/** What of a topic's branch is shown: scope, folding, children, and the boundaries, summaries and callout with them. */
export const branchViewRules = {
  // The order of the tests matters: a topic folded in a zone is out of scope even if it is the
  // scope topic itself.
  isOutOfScope: context => {
    const { scopeTopicId, hiddenFloatingTopics } = context.sheetFigure.modelAttributes
    if (context.topicFigure.modelAttributes.isFoldedInZone === true) return true
    if (scopeTopicId !== null && context.topicId === scopeTopicId) return false
    // A detached topic is judged by the list alone, whether or not a scope is set, and doesn't ask
    // its parent.
    if (typeOf(context) === TopicType.Detached) return hiddenFloatingTopics.includes(context.topicId)
    if (scopeTopicId === null) return false
    // The answer is inherited from the parent. With the scope on B in A > B > C, B is in scope by
    // the test above and C takes that over, while A, being the root, has no parent to ask and ends
    // up out of scope.
    return context.parentTopicFigure()?.viewAttributes.isOutOfScope ?? true
  },
  allVisibleSubtopics: ({ viewAttributes }) => {
    const { visibleChildrenTopics, visibleSummaryTopics, visibleCalloutId } = viewAttributes
    if (visibleSummaryTopics.length === 0 && visibleCalloutId === null) return visibleChildrenTopics
    // Walks through the branch follow this order: children, then summary topics, then the callout.
    return [...visibleChildrenTopics, ...visibleSummaryTopics, ...(visibleCalloutId === null ? [] : [visibleCalloutId])]
  },
  // Only children stored in the document count, so a topic with nothing but placeholders below it
  // can't be folded.
  isBranchFoldable: context =>
    typeOf(context) !== TopicType.Root && context.topicFigure.modelAttributes.childrenTopics.length > 0,
  // A stored folded state has no effect on the root or on a topic without children.
  isBranchFolded: ({ viewAttributes, topicFigure }) =>
    viewAttributes.isBranchFoldable && topicFigure.modelAttributes.branchState === BranchState.Folded,
  isBranchExportable: () => true,
  // This rule and the next exclude each other: a foldable topic has exactly one of the two
  // buttons, any other topic has none.
  isFoldButtonVisible: ({ viewAttributes }) => viewAttributes.isBranchFoldable && !viewAttributes.isBranchFolded,
  isUnfoldButtonVisible: ({ viewAttributes }) => viewAttributes.isBranchFoldable && viewAttributes.isBranchFolded,
  foldButtonRadius: () => 6,
  unfoldButtonRadius: () => 8,
  // The larger radius counts whichever button is shown, so folding doesn't shift the point. With
  // the radii above it is 4 + 8 = 12.
  foldingPointDistance: ({ viewAttributes }) =>
    4 + Math.max(viewAttributes.foldButtonRadius, viewAttributes.unfoldButtonRadius),
  unfoldButtonFontFamily: () => BUTTON_FONT_FAMILY,
  isConnectionLineVisibleForUnfoldButton: ({ viewAttributes }) => viewAttributes.isUnfoldButtonVisible,
  canHaveFloatingTopics: () => true,

  canHaveChildrenTopics: isNoCallout,
  visibleChildrenTopics: context => {
    const { childrenTopics, placeholderChildrenTopics } = context.topicFigure.modelAttributes
    if (context.viewAttributes.isBranchFolded || !isNoCallout(context)) return NONE
    // Placeholders go after the stored children, so the positions that `rangeStart` and `rangeEnd`
    // count in `childrenTopics` still hold in the combined list.
    return placeholderChildrenTopics.length === 0 ? childrenTopics : [...childrenTopics, ...placeholderChildrenTopics]
  },
  canHaveBoundaries: isNoCallout,
  visibleNormalBoundaries: context => {
    const ranges = boundaryRangesOf(context, context.topicFigure.modelAttributes.boundaries)
    // A normal boundary goes away with the children it covers, so a folded topic shows none.
    return idsInRangeOrder(ranges.filter(range => !range.isMaster && coversVisibleChild(context, range)))
  },
  boundaryAllocationStackForChildTopicById: context =>
    allocationsOf(context, boundaryRangesOf(context, context.viewAttributes.visibleBoundaries)),
  areBoundariesOverNode: () => false,
  canHaveMasterBoundaries: isNoCallout,
  visibleMasterBoundaries: context => {
    const ranges = boundaryRangesOf(context, context.topicFigure.modelAttributes.boundaries)
    // Master boundaries need no visible child and therefore stay when the topic is folded. They
    // keep the order of the model instead of being sorted by range.
    return idsOf(ranges.filter(range => range.isMaster))
  },
  visibleBoundaries: ({ viewAttributes: { visibleNormalBoundaries, visibleMasterBoundaries } }) =>
    visibleMasterBoundaries.length === 0
      ? visibleNormalBoundaries
      : [...visibleNormalBoundaries, ...visibleMasterBoundaries],
  canHaveSummaries: isNoCallout,
  summaryAllocationStackForChildTopicById: context =>
    allocationsOf(context, summaryRangesOf(context, context.viewAttributes.visibleSummaryTopics)),
  visibleSummaryTopics: context => {
    const taken = new Set<string>()
    const ranges = summaryRangesOf(context, context.topicFigure.modelAttributes.summaryTopics)
    // Of several summaries over the same children only the first in model order is shown. With s1
    // over 1..2, s2 over 1..2 and s3 over 0..3, s1 and s3 remain, provided a child of each is
    // visible.
    return idsInRangeOrder(
      ranges.filter(range => {
        const extent = `${range.rangeStart}..${range.rangeEnd}`
        if (taken.has(extent) || !coversVisibleChild(context, range)) return false
        taken.add(extent)
        return true
      }),
    )
  },
  // Turns false as soon as the topic has a callout, which keeps it to one.
  canHaveCallouts: context => isNoCallout(context) && context.topicFigure.modelAttributes.calloutId === null,
  visibleCalloutId: ({ topicFigure }) => topicFigure.modelAttributes.calloutId,
} satisfies Partial<ViewRules>

function typeOf({ topicFigure }: ViewContext): TopicType {
  return topicFigure.modelAttributes.topicType
}

function isNoCallout(context: ViewContext): boolean {
  return typeOf(context) !== TopicType.Callout
}

interface BoundaryRange extends ChildRange {
  /** Around the whole branch, not around children. */
  readonly isMaster: boolean
}

function boundaryRangesOf({ sheetFigure }: ViewContext, boundaryIds: readonly string[]): readonly BoundaryRange[] {
  if (boundaryIds.length === 0) return NONE
  // The figures of the boundaries have to be registered by now, since the ranges are read from
  // their model attributes.
  return boundaryIds.map(id => {
    const { rangeType, rangeStart, rangeEnd } = requireValue(
      sheetFigure.boundaryFigureByBoundaryId.get(id),
    ).modelAttributes
    return { id, rangeStart, rangeEnd, isMaster: rangeType === 'parent' }
  })
}

function summaryRangesOf({ sheetFigure }: ViewContext, summaryTopicIds: readonly string[]): readonly ChildRange[] {
  if (summaryTopicIds.length === 0) return NONE
  return summaryTopicIds.map(id => {
    const { rangeStart, rangeEnd } = requireValue(sheetFigure.summaryFigureBySummaryTopicId.get(id)).modelAttributes
    return { id, rangeStart, rangeEnd }
  })
}

function coversVisibleChild(
  { topicFigure, viewAttributes }: ViewContext,
  { rangeStart, rangeEnd }: ChildRange,
): boolean {
  // `rangeEnd` is inclusive, hence the + 1: 1..2 of [a, b, c, d] covers b and c. A range that
  // starts past the last child covers nothing and so isn't shown.
  const covered = topicFigure.modelAttributes.childrenTopics.slice(rangeStart, rangeEnd + 1)
  return covered.some(topicId => viewAttributes.visibleChildrenTopics.includes(topicId))
}

function idsOf(ranges: readonly ChildRange[]): readonly string[] {
  return ranges.length === 0 ? NONE : ranges.map(({ id }) => id)
}

function idsInRangeOrder(ranges: readonly ChildRange[]): readonly string[] {
  // Sorting works in place, so it is done on a copy to leave the caller's array as it is.
  return idsOf(ranges.length > 1 ? [...ranges].sort(compareRangesForStacking) : ranges)
}

const NO_ALLOCATIONS: ReadonlyMap<string, readonly RangeAllocation[]> = new Map()

function allocationsOf(
  { viewAttributes }: ViewContext,
  ranges: readonly ChildRange[],
): ReadonlyMap<string, readonly RangeAllocation[]> {
  return ranges.length === 0 ? NO_ALLOCATIONS : rangeMembershipByChild(ranges, viewAttributes.visibleChildrenTopics)
}
