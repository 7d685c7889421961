import { type Point, translate } from '../../../toolkit/geometry/point'
import { type Rect, rectOf, unionOfRects } from '../../../toolkit/geometry/rect'
import type { DropTarget } from '../../figures/branch'
import type { TopicContext } from '../../figures/topicContext'

/** The region in which a drop can reach the topic or anything below it, relative to the topic's anchor point. */
export function topicOverallDroppableRegion(
  { topicFigure, sheetFigure }: Pick<TopicContext, 'topicFigure' | 'sheetFigure'>,
  dropTargets: readonly DropTarget[],
): Rect {
  const { node, branch, viewAttributes } = topicFigure
  let region = rectOf(node.nodeView)
  for (const target of dropTargets) region = unionOfRects(region, target.region)

  const include = (topicId: string, offset: Point | null | undefined): void => {
    const figure = offset && sheetFigure.topicFigureByTopicId.get(topicId)
    if (figure) region = unionOfRects(region, translate(figure.supplementaries.overallDroppableRegion, offset))
  }
  for (const id of viewAttributes.visibleChildrenTopics) include(id, branch.offsetForChildTopicById.get(id))
  for (const id of viewAttributes.visibleSummaryTopics) {
    include(id, sheetFigure.summaryFigureBySummaryTopicId.get(id)?.summaryTopicOffset)
  }
  if (viewAttributes.visibleCalloutId !== null) include(viewAttributes.visibleCalloutId, branch.calloutOffset)
  return region
}
