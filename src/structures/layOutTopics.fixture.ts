import { requireValue } from '../basics/existence'
import { controlBoundsOfPath } from '../basics/geometry/pathWalk'
import type { Rect } from '../basics/geometry/rect'
import type { TopicBuilder } from '../document/commands/builders/topicBuilder'
import { documentOf, sheet, sheetOf } from '../document/commands/testDocument.fixture'
import type { SheetView } from '../document/views/sheetView'
import type { InstrumentSources } from '../layout/engine/instruments'
import { type LayoutExtensions, mergeLayoutExtensions } from '../layout/extensions/layoutExtensions'
import type { DropIndicatorContext } from '../layout/figures/topicContext'
import type { TopicFigure } from '../layout/figures/topicFigure'
import { makeTestLayout } from '../layout/sheet/layoutOnce.fixture'
import { makeBranchStructures } from './allStructures'
import { makeDefaultBranchExtensions } from './defaultBranch'
import { computeDropIndicatorView } from './dropping/dropIndicators'

export function sheetWith(rootTopic: TopicBuilder): SheetView {
  return sheetOf(documentOf(sheet('sheet', rootTopic)))
}

const structures: readonly LayoutExtensions[] = [...makeBranchStructures(), makeDefaultBranchExtensions()]

/**
 * Lays topics out with real structures around plain nodes: 20 high, and 10 wide for every character of the title. Those
 * with cells are among `moreExtensions`, together with nodes that fill them.
 */
export function layOutTopics(
  sheetView: SheetView,
  ...moreExtensions: readonly LayoutExtensions[]
): ReadonlyMap<string, TopicFigure> {
  return makeTopicLayout(...moreExtensions)(sheetView)
}

/** Lays out one version of a sheet after the other. */
export function makeTopicLayout(
  ...moreExtensions: readonly LayoutExtensions[]
): (sheetView: SheetView) => ReadonlyMap<string, TopicFigure> {
  const { layOut } = makeTestLayout([...moreExtensions, ...structures], { measureText: measureForNode })
  return sheet => layOut({ sheet }).topicFigureByTopicId
}

/** For each drop target of the topic, in order, the node that shows where dropped topics would land. */
export function dropIndicatorsOf(figures: ReadonlyMap<string, TopicFigure>, topicId: string): readonly Rect[] {
  const topicFigure = requireValue(figures.get(topicId))
  return topicFigure.supplementaries.dropTargets.map(dropTarget => {
    // Only as much of a finished figure as indicators read.
    const indicator = computeDropIndicatorView({
      topicId,
      topicFigure,
      sheetFigure: { topicFigureByTopicId: figures },
      extensions: mergeLayoutExtensions(structures),
      dropTarget,
    } as unknown as DropIndicatorContext)
    const node = indicator?.type === 'group' ? indicator.subviews.at(-1) : null
    return requireValue(node?.type === 'shape' ? controlBoundsOfPath(node.path) : null)
  })
}

/** Plain nodes are larger than their texts by 20 each way. */
const measureForNode: InstrumentSources['measureText'] =
  ({ content }) =>
  callback => {
    const length = content.reduce((sum, { text }) => sum + text.length, 0)
    callback({ width: 10 * length - 20, height: 0 })
  }
