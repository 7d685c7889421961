import type { SheetFigureView } from '../../figures/sheetFigure'
import type { TopicFigure } from '../../figures/topicFigure'
import type { TopicNodeJustification } from '../../figures/topicNode'

/** The widest nodes of one depth level; -1 where there are none. */
export interface LevelWidths {
  /** Of the nodes whose width the user has set. */
  readonly hard: number
  readonly soft: number
}

/**
 * The widest nodes of a topic's branch, the topic's own level first. Each topic builds on the answers for its visible
 * children, so that one changed node costs only its ancestors.
 */
export function estimatedNodeWidthsOfBranch(
  figure: Pick<TopicFigure, 'nodeContent' | 'node'>,
  widthsOfChildren: readonly (readonly LevelWidths[])[],
): readonly LevelWidths[] {
  const { width } = figure.node.nodeView
  const isHard = figure.nodeContent.isNodePreferredWidthHardLimit
  const levels: LevelWidths[] = [{ hard: isHard ? width : -1, soft: isHard ? -1 : width }]
  for (const widths of widthsOfChildren) {
    widths.forEach(({ hard, soft }, index) => {
      const present = levels[index + 1]
      levels[index + 1] = present
        ? { hard: Math.max(present.hard, hard), soft: Math.max(present.soft, soft) }
        : { hard, soft }
    })
  }
  return levels
}

/**
 * The width that the nodes of each depth level share: that of the widest node whose width the user has set, or of the
 * widest node where the user has set none. `widths` are those of the central topic's branch.
 */
export function computeTopicNodeJustifiedWidthByDepthLevel(
  depthLevelOfCentralTopic: number,
  widths: readonly LevelWidths[],
): ReadonlyMap<string, number> {
  return new Map(widths.map(({ hard, soft }, index) => [`${depthLevelOfCentralTopic + index}`, hard > 0 ? hard : soft]))
}

/** The width that a topic shares with its depth level, read once the estimate pass has laid out all topics. */
export function computeTopicNodeJustification({
  topicFigure,
  sheetFigure,
}: {
  readonly topicFigure: Pick<TopicFigure, 'modelAttributes' | 'viewAttributes' | 'node'>
  readonly sheetFigure: Pick<SheetFigureView, 'topicNodeJustifiedWidthByDepthLevel'>
}): TopicNodeJustification {
  const levelWidth = topicFigure.viewAttributes.requiresNodeWidthJustification
    ? (sheetFigure.topicNodeJustifiedWidthByDepthLevel.get(`${topicFigure.modelAttributes.depthLevel}`) ?? 0)
    : 0
  return {
    justifiedNodeWidth: levelWidth > 0 ? levelWidth : null,
    estimatedNodeWidth: topicFigure.node.nodeView.width,
  }
}
