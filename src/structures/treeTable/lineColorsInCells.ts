import { requireValue } from '../../basics/existence'
import type { ContextWithRecord } from '../../layout/figures/runContext'
import type { TopicContext } from '../../layout/figures/topicContext'
import type { TopicComputedStyle } from '../../layout/figures/topicFigure'
import { colorOf } from '../../layout/style/styleValues'
import { type ColorInput, contrastRatioBetween, MIN_MULTI_LINE_CONTRAST } from '../../toolkit/color/colorMath'
import type { Rgba } from '../../toolkit/color/rgba'
import { isForeignCellTopic } from './treeTableTopics'

// A topic's lines often have the color in which it is filled. In a table that fills the whole cell of a branch, so that
// its lines would disappear. A color that the user has chosen stays all the same.

/** For the topic at the top of the branch: the color of the table's lines, or that of its own text. */
export function borderLineColorInCell(
  { computedStyle, topicFigure }: ContextWithRecord<TopicContext, 'computedStyle', TopicComputedStyle>,
  next: () => string,
): string {
  const lineColor = next()
  if (topicFigure.styleCascade.borderLineColor.userValue) return lineColor
  const { blendedFillColor, backdropColor, textColor } = computedStyle
  return blendedFillColor === backdropColor || isSeenOn(lineColor, blendedFillColor) ? lineColor : textColor
}

export function connectionLineColorInCell(
  { topicFigure, parentTopicFigure, sheetFigure }: TopicContext,
  next: () => Rgba,
): Rgba {
  const lineColor = next()
  if (topicFigure.styleCascade.lineColor.userValue) return lineColor
  const { backdropColor, blendedFillColor, borderLineColor } = topicFigure.computedStyle
  const isTopOfBranch = isForeignCellTopic(topicFigure)
  const background = isTopOfBranch ? blendedFillColor : backdropColor
  const isInFilledCell = background !== sheetFigure.computedStyle.blendedFillColor
  if (!isInFilledCell || isSeenOn(lineColor, background)) return lineColor
  return isTopOfBranch
    ? (colorOf(borderLineColor) ?? lineColor)
    : requireValue(parentTopicFigure()).viewAttributes.connectionLineColor
}

function isSeenOn(lineColor: ColorInput, background: string): boolean {
  return contrastRatioBetween(lineColor, background) >= MIN_MULTI_LINE_CONTRAST
}
