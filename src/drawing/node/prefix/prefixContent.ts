/*
 * Builds the parts that stand before a title and sets them in one row. Each maker returns null for
 * a part the topic lacks, and the row is stacked from what remains. The parts are also returned
 * singly, so that they can be found without searching the group.
 */
import { insetsOf } from '../../../basics/geometry/insets'
import type { TopicContext } from '../../../layout/figures/topicContext'
import type { NodePrefixContent } from '../../../layout/figures/topicNode'
import { HORIZONTAL_GAP } from '../gaps'
import { stackViewsHorizontally } from '../stacking'
import { makeTopicMarkerBadges, makeTopicMarkerGroupView } from './markers'
import { topicNumberingTextView } from './numbering'
import { makeTaskPriorityBadgeView, makeTopicTaskButtonView } from './taskViews'

/** How much larger the button is for a finger. */
const TOUCH_EXPANSION = insetsOf(5)

/**
 * One object shared by all topics without a prefix, including its empty map, so nobody may write
 * to it.
 */
const NO_PREFIX: NodePrefixContent = {
  prefixGroupView: null,
  numberingView: null,
  measuredNumberingView: null,
  taskButtonView: null,
  taskButtonViewTouchHitRegionExpansion: null,
  taskPriorityView: null,
  markerGroupView: null,
  markerViews: new Map(),
}

/** What stands before the title: the number, the task button, the markers and the priority. */
export function composeTopicPrefixContent({ topicId, topicFigure, instruments }: TopicContext): NodePrefixContent {
  const { modelAttributes, viewAttributes } = topicFigure
  const numberingView = topicNumberingTextView(topicId, viewAttributes.nodeNumberingText, viewAttributes)
  const numberingSize = numberingView && instruments.measureText(numberingView)
  // A stack needs sized views, so the measured copy goes into the row. Its minimum width is its
  // full width, since the number doesn't wrap.
  const measuredNumberingView = numberingView &&
    numberingSize && { ...numberingView, ...numberingSize, minimumWidth: numberingSize.width }
  const taskButtonView = makeTopicTaskButtonView(topicId, modelAttributes, { viewAttributes, instruments })
  const markerViews = makeTopicMarkerBadges(topicId, viewAttributes)
  // The map keeps the order of insertion, so the badges stand in the order of the sorted markers.
  const markerGroupView = makeTopicMarkerGroupView(topicId, [...markerViews.values()], viewAttributes.markerSpacing)
  const taskPriorityView = makeTaskPriorityBadgeView(topicId, { modelAttributes, viewAttributes, instruments })
  // Views are objects, so the chain ends in null only if all four parts are missing. Markers
  // without pictures leave the map empty and the group null, and so don't count.
  if (!(measuredNumberingView ?? taskButtonView ?? markerGroupView ?? taskPriorityView)) return NO_PREFIX
  return {
    prefixGroupView: stackViewsHorizontally(
      [measuredNumberingView, taskButtonView, markerGroupView, taskPriorityView].map(view => ({
        view,
        gap: HORIZONTAL_GAP,
      })),
      { id: `topic-main-node-prefix-group-view:${topicId}` },
    ),
    numberingView,
    measuredNumberingView,
    taskButtonView,
    taskButtonViewTouchHitRegionExpansion: taskButtonView && TOUCH_EXPANSION,
    taskPriorityView,
    markerGroupView,
    markerViews,
  }
}
