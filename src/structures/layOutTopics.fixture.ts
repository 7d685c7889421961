import type { TopicBuilder } from '../document/commands/builders/topicBuilder'
import { documentOf, sheet, sheetOf } from '../document/commands/testDocument'
import type { SheetView } from '../document/views/sheetView'
import type { InstrumentSources } from '../layout/engine/instruments'
import type { LayoutExtensions } from '../layout/extensions/layoutExtensions'
import type { TopicFigure } from '../layout/figures/topicFigure'
import { makeTestLayout } from '../layout/sheet/layoutOnce.fixture'
import { makeBraceMapStructureExtensions } from './braceMap'
import { makeCalloutStructureExtensions } from './callout'
import { makeDefaultBranchExtensions } from './defaultBranch'
import { makeLogicChartStructureExtensions } from './logicChart'
import { makeMapStructureExtensions } from './map'
import { makeOrgChartStructureExtensions } from './orgChart'
import { makeSummaryStructureExtensions } from './summary'
import { makeTreeChartStructureExtensions } from './treeChart'

export function sheetWith(rootTopic: TopicBuilder): SheetView {
  return sheetOf(documentOf(sheet('sheet', rootTopic)))
}

/** Lays topics out with real structures around plain nodes: 20 high, and 10 wide for every character of the title. */
export function layOutTopics(
  sheetView: SheetView,
  ...moreExtensions: readonly LayoutExtensions[]
): ReadonlyMap<string, TopicFigure> {
  const extensions = [
    ...moreExtensions,
    makeOrgChartStructureExtensions(),
    makeTreeChartStructureExtensions(),
    makeBraceMapStructureExtensions(),
    makeMapStructureExtensions(),
    makeLogicChartStructureExtensions(),
    makeSummaryStructureExtensions(),
    makeCalloutStructureExtensions(),
    makeDefaultBranchExtensions(),
  ]
  const { layOut } = makeTestLayout(extensions, { measureText: measureForNode })
  return layOut({ sheet: sheetView }).topicFigureByTopicId
}

/** Plain nodes are larger than their texts by 20 each way. */
const measureForNode: InstrumentSources['measureText'] =
  ({ content }) =>
  callback => {
    const length = content.reduce((sum, { text }) => sum + text.length, 0)
    callback({ width: 10 * length - 20, height: 0 })
  }
