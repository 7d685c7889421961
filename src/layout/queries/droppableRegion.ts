/*
 * Unites the rect of a topic's node with its drop targets and, recursively, with the regions of
 * its visible children, summary topics and callout. The recursion runs through the same cache as
 * the callers, so a topic is computed once for each sheet figure.
 */
import { type Point, translate } from '../../basics/geometry/point'
import { type Rect, rectOf, unionOfRects } from '../../basics/geometry/rect'
import type { SheetFigureView } from '../figures/sheetFigure'
import type { TopicFigure } from '../figures/topicFigure'

type DroppableSheet = Pick<SheetFigureView, 'topicFigureByTopicId' | 'summaryFigureBySummaryTopicId'>

/** A drag asks for them with every move of the pointer. */
const regionsBySheet = new WeakMap<DroppableSheet, Map<string, Rect>>()

/** The region in which a drop can reach the topic or anything below it, relative to the topic's anchor point. */
export function topicOverallDroppableRegion(figure: TopicFigure, sheetFigure: DroppableSheet): Rect {
  // The cache hangs on the identity of the sheet figure: a new figure starts empty, while one
  // changed in place would keep its old regions.
  let regions = regionsBySheet.get(sheetFigure)
  if (!regions) {
    regions = new Map()
    regionsBySheet.set(sheetFigure, regions)
  }
  const known = regions.get(figure.topicId)
  if (known) return known
  const region = computeRegion(figure, sheetFigure)
  regions.set(figure.topicId, region)
  return region
}

function computeRegion(
  { node, branch, viewAttributes, supplementaries }: TopicFigure,
  sheetFigure: DroppableSheet,
): Rect {
  let region = rectOf(node.nodeView)
  for (const target of supplementaries.dropTargets) region = unionOfRects(region, target.region)

  // A topic without an offset or a figure adds nothing. A region is relative to its own topic's
  // anchor, so it is moved first: one starting at x = -20 with an offset of 100 starts at 80 here.
  const include = (topicId: string, offset: Point | null | undefined): void => {
    const figure = offset && sheetFigure.topicFigureByTopicId.get(topicId)
    if (figure) region = unionOfRects(region, translate(topicOverallDroppableRegion(figure, sheetFigure), offset))
  }
  for (const id of viewAttributes.visibleChildrenTopics) include(id, branch.offsetForChildTopicById.get(id))
  for (const id of viewAttributes.visibleSummaryTopics) {
    include(id, sheetFigure.summaryFigureBySummaryTopicId.get(id)?.summaryTopicOffset)
  }
  if (viewAttributes.visibleCalloutId !== null) include(viewAttributes.visibleCalloutId, branch.calloutOffset)
  return region
}
