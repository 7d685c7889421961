/*
 * Computes the rectangle that encloses a topic's node and what hangs on its branch, by starting
 * from the node and uniting one rectangle after the other with it. The general function takes the
 * ids of the members from its caller; the other one fills them in from the visible members of a
 * topic. The figures of the members must have their bounds before this runs.
 */
import { requireValue } from '../../../basics/existence'
import { translate } from '../../../basics/geometry/point'
import { type Rect, unionOfOptionalRects, unionOfRects } from '../../../basics/geometry/rect'
import type { Branch } from '../../figures/branch'
import type { SheetFigureView } from '../../figures/sheetFigure'
import type { TopicFigure } from '../../figures/topicFigure'
import type { TopicNode } from '../../figures/topicNode'

/** The ids of what hangs on a branch. */
export interface BranchMembers {
  readonly childrenTopics?: readonly string[]
  readonly normalBoundaries?: readonly string[]
  readonly summaryTopics?: readonly string[]
  readonly calloutId?: string | null
  readonly masterBoundaries?: readonly string[]
}

type BranchSheet = Pick<
  SheetFigureView,
  'topicFigureByTopicId' | 'boundaryFigureByBoundaryId' | 'summaryFigureBySummaryTopicId'
>

/** What a node covers together with all that hangs on it, relative to the topic's anchor point. */
export function topicBranchOuterBounds(
  sheetFigure: BranchSheet,
  node: Pick<TopicNode, 'nodeOuterBounds'>,
  branch: Pick<Branch, 'extendedBounds' | 'offsetForChildTopicById' | 'calloutOffset' | 'foldButtonMetrics'>,
  members: BranchMembers,
): Rect {
  // The node's own bounds are the least answer, also for a topic on which nothing hangs.
  let bounds = unionOfOptionalRects(node.nodeOuterBounds, branch.extendedBounds) ?? node.nodeOuterBounds
  const include = (rect: Rect | undefined): void => {
    if (rect) bounds = unionOfRects(bounds, rect)
  }
  const { topicFigureByTopicId: topics, boundaryFigureByBoundaryId: boundaries } = sheetFigure
  for (const id of members.childrenTopics ?? []) {
    const child = requireValue(topics.get(id))
    // A child's bounds are relative to its own anchor point, so its offset moves them into the
    // coordinates of this topic. Figure and offset are both required here, whereas a boundary or
    // summary without a figure is passed over.
    include(translate(child.branch.bounds, requireValue(branch.offsetForChildTopicById.get(id))))
  }
  // Added without an offset, so these bounds have to be relative to this topic's anchor point
  // already.
  for (const id of members.normalBoundaries ?? []) include(boundaries.get(id)?.bounds)
  for (const id of members.summaryTopics ?? []) include(sheetFigure.summaryFigureBySummaryTopicId.get(id)?.bounds)
  // A callout counts only once the branch has an offset for it, as it can't be placed without one.
  const callout = members.calloutId && branch.calloutOffset ? topics.get(members.calloutId) : undefined
  if (callout && branch.calloutOffset) include(translate(callout.branch.bounds, branch.calloutOffset))
  include(branch.foldButtonMetrics?.bounds)
  for (const id of members.masterBoundaries ?? []) include(boundaries.get(id)?.bounds)
  return bounds
}

/** The same for the layout of a topic that is being completed, with everything visible that hangs on the topic. */
export function topicBranchOuterBoundsOf(context: {
  readonly sheetFigure: BranchSheet
  readonly topicFigure: Pick<TopicFigure, 'viewAttributes'>
  /**
   * Node and branch come from the context and not from the figure, as the layout they belong to is
   * still being completed.
   */
  readonly node: TopicNode
  readonly branch: Branch
}): Rect {
  const { viewAttributes } = context.topicFigure
  return topicBranchOuterBounds(context.sheetFigure, context.node, context.branch, {
    childrenTopics: viewAttributes.visibleChildrenTopics,
    normalBoundaries: viewAttributes.visibleNormalBoundaries,
    summaryTopics: viewAttributes.visibleSummaryTopics,
    calloutId: viewAttributes.visibleCalloutId,
    masterBoundaries: viewAttributes.visibleMasterBoundaries,
  })
}
