import { TopicType } from '../../document/vocabulary/topicType'
import type { TopicContext } from '../../layout/figures/topicContext'
import type { Rgba } from '../../toolkit/color/rgba'

/**
 * The color of the one line along which all children stand. On a map whose branches have a color each, the line from
 * the central topic ends in that of the last branch.
 */
export function colorOfAxisLine({ topicFigure, sheetFigure }: TopicContext): Rgba {
  const { modelAttributes, viewAttributes } = topicFigure
  const lastChildId = viewAttributes.visibleChildrenTopics.at(-1)
  const hasColoredBranches =
    modelAttributes.topicType === TopicType.Root && sheetFigure.viewAttributes.multiBranchColors.length > 0
  const lastChild =
    hasColoredBranches && lastChildId !== undefined ? sheetFigure.topicFigureByTopicId.get(lastChildId) : undefined
  return (lastChild ?? topicFigure).viewAttributes.connectionLineColor
}
