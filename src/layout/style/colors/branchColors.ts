import type { Rgba } from '../../../toolkit/color/rgba'
import type { LayoutExtensions } from '../../extensions/layoutExtensions'
import type { RelationshipContext } from '../../figures/elementContexts'
import { isMainTopicFigure } from '../../queries/topicClasses'
import { hexColorOf } from '../styleValues'

/** Gives the branches of the central topic the sheet's branch colors, one after the other. */
export function makeBranchColorExtensions(): LayoutExtensions {
  return {
    topicExtensions: {
      styleCascade: {
        lineColor: {
          preDefaultClassValue: ({ topicFigure, sheetFigure }, next) => {
            if (!isMainTopicFigure(topicFigure)) return next()
            const { multiBranchColors } = sheetFigure.viewAttributes
            return colorInTurn(multiBranchColors, topicFigure.modelAttributes.topicIndex) ?? next()
          },
        },
      },
    },
  }
}

/** Colors floating topics like branches, and relationships like what they point to, where the sheet says so. */
export function makeFloatingAutoColorExtensions(): LayoutExtensions {
  return {
    topicExtensions: {
      styleCascade: {
        fillColor: {
          preDefaultClassValue: (context, next) => {
            const value = next()
            const { viewAttributes, modelAttributes } = context.sheetFigure
            if (value !== null || !viewAttributes.floatingTopicAutoColorEnabled) return value
            const index = modelAttributes.floatingTopics.indexOf(context.topicId)
            return colorInTurn(viewAttributes.multiBranchColors, index)
          },
        },
      },
    },
    relationshipExtensions: {
      styleCascade: {
        lineColor: {
          preDefaultClassValue: (context, next) =>
            context.sheetFigure.viewAttributes.relationshipAutoColorEnabled
              ? (hexColorOf(colorOfTargetEnd(context)) ?? next())
              : next(),
        },
      },
    },
  }
}

function colorInTurn(colors: readonly Rgba[], index: number): string | null {
  return index < 0 ? null : hexColorOf(colors[index % colors.length])
}

/** The border's color, or that of the fill or the text where the former is not to be seen; null for a zone. */
function colorOfTargetEnd({ sheetFigure, relationshipFigure }: RelationshipContext): Rgba | null {
  const { targetId } = relationshipFigure.modelAttributes
  const topic = sheetFigure.topicFigureByTopicId.get(targetId)?.viewAttributes
  if (topic) {
    if (topic.nodeBorderLinePattern !== 'none' && topic.nodeBorderLineWidth !== 0) return topic.nodeBorderLineColor
    return topic.nodeFillPattern === 'none' ? topic.titleTextColor : topic.nodeFillColor
  }
  const boundary = sheetFigure.boundaryFigureByBoundaryId.get(targetId)?.viewAttributes
  if (!boundary) return null
  if (boundary.bodyBorderLinePattern !== 'none' && boundary.bodyBorderLineWidth !== 0) {
    return boundary.bodyBorderLineColor
  }
  return boundary.bodyBackgroundFillPattern === 'none' ? boundary.titleTextColor : boundary.bodyBackgroundFillColor
}
