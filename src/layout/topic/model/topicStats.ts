/*
 * Sums up a topic's branch from its own labels and markers and the finished stats of its
 * subtopics, so that no call has to go deeper than one level.
 */
import { requireValue } from '../../../basics/existence'
import { NONE, unique } from '../../../basics/lists'
import type { TopicContext } from '../../figures/topicContext'
import type { TopicStats } from '../../figures/topicFigure'

/**
 * One shared object for all topics with neither subtopics, labels nor markers.
 */
const OF_PLAIN_LEAF: TopicStats = {
  aggregatedCountOfTopics: 1,
  usedLabels: NONE,
  usedMarkers: NONE,
  maximumDepthLevel: 1,
}

/** The sums over a topic and its subtopics, whose own sums must be known already. */
export function computeTopicStats({ topicFigure, sheetFigure }: TopicContext): TopicStats {
  const { allSubtopics, labels, markers } = topicFigure.modelAttributes
  // A leaf with a label goes on, and the start values below still give it count 1 and depth 1.
  if ([allSubtopics, labels, markers].every(({ length }) => length === 0)) return OF_PLAIN_LEAF
  const stats = allSubtopics.map(topicId => requireValue(sheetFigure.topicFigureByTopicId.get(topicId)).stats)
  return {
    aggregatedCountOfTopics: stats.reduce((count, each) => count + each.aggregatedCountOfTopics, 1),
    usedLabels: unique([...labels, ...stats.flatMap(each => each.usedLabels)]),
    usedMarkers: unique([...markers, ...stats.flatMap(each => each.usedMarkers)]),
    maximumDepthLevel: 1 + stats.reduce((level, each) => Math.max(level, each.maximumDepthLevel), 0),
  }
}
