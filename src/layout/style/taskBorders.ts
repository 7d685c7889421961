/*
 * Adds rules to the layout that show a planned task by a pale border where its style has none, and
 * that set the fill pattern by the fill color. One view attribute decides whether a topic is
 * emphasized, and those for pattern, width and color read it before they replace anything. Where a
 * rule doesn't apply, it hands over to `next`.
 */
import type { TopicStyleKey } from '../../toolkit/vocabulary/styleKeys'
import type { LayoutExtensions } from '../extensions/layoutExtensions'
import type { TopicFigure } from '../figures/topicFigure'

/**
 * Replaces the alpha of the border's color and isn't multiplied with it.
 */
const EMPHASIZED_BORDER_ALPHA = 0.2

/** Draws a pale border around planned tasks that would have none; and no fill where the fill's color is "none". */
export function makeTaskAndFillPatternExtensions(): LayoutExtensions {
  return {
    topicExtensions: {
      computedStyle: {
        fillPattern: ({ topicFigure }, next) => (topicFigure.styleCascade.fillColor.value === 'none' ? 'none' : next()),
      },
      viewAttributes: {
        // One missing part is enough, as either a pattern of "none" or a width of "0pt" makes the
        // border invisible.
        emphasizesBorderForTaskedTopic: ({ topicFigure }, next) =>
          topicFigure.modelAttributes.taskPresentation === 'planned-task' &&
          (hasUnchosenValue(topicFigure, 'borderLinePattern', 'none') ||
            hasUnchosenValue(topicFigure, 'borderLineWidth', '0pt'))
            ? true
            : next(),
        // Each part is replaced only if it is itself unchosen: a topic with the pattern "none"
        // from its class and a user width of "3pt" becomes solid and keeps its width.
        nodeBorderLinePattern: ({ topicFigure, viewAttributes }, next) =>
          viewAttributes.emphasizesBorderForTaskedTopic && hasUnchosenValue(topicFigure, 'borderLinePattern', 'none')
            ? 'solid'
            : next(),
        nodeBorderLineWidth: ({ topicFigure, viewAttributes }, next) =>
          viewAttributes.emphasizesBorderForTaskedTopic && hasUnchosenValue(topicFigure, 'borderLineWidth', '0pt')
            ? 1
            : next(),
        // A color that was chosen, or that a class has set, stays at full strength; only
        // "inherited" is made pale.
        nodeBorderLineColor: ({ topicFigure, viewAttributes }, next) =>
          viewAttributes.emphasizesBorderForTaskedTopic && hasUnchosenValue(topicFigure, 'borderLineColor', 'inherited')
            ? { ...next(), a: EMPHASIZED_BORDER_ALPHA }
            : next(),
      },
    },
  }
}

/** Whether the style has the value, and neither the user nor a structure has chosen it. */
function hasUnchosenValue({ styleCascade }: TopicFigure, key: TopicStyleKey, value: string): boolean {
  // Texts are compared exactly, so "0" doesn't count as "0pt".
  const levels = styleCascade[key]
  return levels.preUserValue === null && levels.userValue === null && levels.value === value
}
