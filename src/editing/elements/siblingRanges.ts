import type { SheetView } from '../../document/views/sheetView'
import type { TopicView } from '../../document/views/topicView'
import { TopicType } from '../../document/vocabulary/topicType'
import { hasAncestorAmong } from '../../toolkit/vocabulary/topicTraversal'
import { topicsOf } from '../context/sheetChanges'

/** Children of one parent that follow each other; both ends are inside. */
export interface SiblingRange {
  readonly parentTopicId: string
  readonly rangeStart: number
  readonly rangeEnd: number
}

/**
 * The runs that the outermost attached ones of the topics form, parent by parent. They are read from the sheet: the
 * figure may still show the topics where they were a moment ago.
 */
export function siblingRangesOfTopics(topicIds: readonly string[], sheet: SheetView): readonly SiblingRange[] {
  const given = new Set(topicIds)
  const parents = new Map<string, TopicView>()
  for (const { topicType, parentTopic } of topicsOf(sheet, topicIds)) {
    if (topicType === TopicType.Attached && parentTopic) parents.set(parentTopic.id, parentTopic)
  }
  const isInsideGiven = (topic: TopicView) => given.has(topic.id) || hasAncestorAmong(topic, given)
  return [...parents.values()].filter(parent => !isInsideGiven(parent)).flatMap(parent => runsOf(parent, given))
}

function runsOf(parent: TopicView, given: ReadonlySet<string>): readonly SiblingRange[] {
  const runs: { parentTopicId: string; rangeStart: number; rangeEnd: number }[] = []
  for (const [index, id] of (parent.internalElement.children ?? []).entries()) {
    if (!given.has(id)) continue
    const last = runs.at(-1)
    if (last?.rangeEnd === index - 1) last.rangeEnd = index
    else runs.push({ parentTopicId: parent.id, rangeStart: index, rangeEnd: index })
  }
  return runs
}
