import type { TopicBuilder } from '../document/commands/builders/topicBuilder'
import { documentOf, sheet, sheetOf } from '../document/commands/testDocument'
import type { SheetView } from '../document/views/sheetView'
import { type LayoutExtensions, mergeLayoutExtensions } from '../layout/extensions/layoutExtensions'
import type { TopicFigure } from '../layout/figures/topicFigure'
import { makeTopicLayout, plainLayoutExtensions } from '../layout/topic/testLayout'
import { makeDefaultBranchExtensions } from './defaultBranch'
import { makeLogicChartStructureExtensions } from './logicChart'
import { makeMapStructureExtensions } from './map'

export function sheetWith(rootTopic: TopicBuilder): SheetView {
  return sheetOf(documentOf(sheet('sheet', rootTopic)))
}

/** Lays topics out with real structures around plain nodes: 20 high, and 10 wide for every character of the title. */
export function layOutTopics(
  sheetView: SheetView,
  ...moreExtensions: readonly LayoutExtensions[]
): ReadonlyMap<string, TopicFigure> {
  const { nodeContent, node } = plainLayoutExtensions.topicExtensions ?? {}
  const extensions = mergeLayoutExtensions([
    ...moreExtensions,
    makeMapStructureExtensions(),
    makeLogicChartStructureExtensions(),
    makeDefaultBranchExtensions(),
    { topicExtensions: { nodeContent, node } },
  ])
  return makeTopicLayout(extensions)(sheetView)
}
