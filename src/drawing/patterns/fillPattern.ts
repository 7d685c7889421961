/*
 * Turns one fill pattern into layout extensions that answer for the backgrounds of topics,
 * boundaries and zones. Each background handler compares the pattern of its area with `id`: on a
 * match it draws with `fill`, otherwise it hands over to `next`, so the extensions of several
 * patterns can be merged and the matching one draws. Separate handlers narrow the lists of choices
 * for topics and boundaries, using the checks passed in the options.
 */
import type { Path } from '../../basics/geometry/path'
import type { LayoutExtensions } from '../../layout/extensions/layoutExtensions'
import type { BoundaryFigure } from '../../layout/figures/boundaryFigure'
import type { TopicFigure } from '../../layout/figures/topicFigure'
import type { LineDrawing } from '../../toolkit/view/viewRecord'
import type { FillPattern } from '../../toolkit/vocabulary/patterns'
import { type Availability, offering } from '../offeredChoices'

/**
 * A check left out means that the pattern suits that kind of element. The checks limit the offer
 * only: an area that already has the pattern is still filled.
 */
export interface FillPatternOptions {
  readonly isAvailableForTopicNodeBackground?: Availability<TopicFigure>
  readonly isAvailableForBoundaryBackground?: Availability<BoundaryFigure>
}

/** Fills all areas that have the pattern. `fill` answers null to draw nothing. */
export function defineFillPattern(
  id: FillPattern,
  fill: (path: Path) => LineDrawing | null,
  options: FillPatternOptions = {},
): LayoutExtensions {
  const isThis = (choice: string) => choice === id
  // A null from `fill` is a final answer and is not passed on to `next`; that is how a pattern can
  // draw nothing.
  const fillFor = (pattern: string, path: Path, next: () => LineDrawing | null) =>
    pattern === id ? fill(path) : next()

  return {
    registeredFillPatterns: [id],

    topicExtensions: {
      viewAttributes: {
        availableNodeFillPatterns: ({ topicFigure: { modelAttributes, styleCascade }, viewAttributes }, next) =>
          offering(next(), isThis, styleCascade.fillPattern, options.isAvailableForTopicNodeBackground, {
            modelAttributes,
            styleCascade,
            viewAttributes,
          }),
      },
      // A pattern in the context goes before the one in the topic's view attributes.
      nodeBackground: ({ topicFigure, nodeFillPattern, nodeBackgroundPath }, next) =>
        fillFor(nodeFillPattern ?? topicFigure.viewAttributes.nodeFillPattern, nodeBackgroundPath, next),
    },

    boundaryExtensions: {
      viewAttributes: {
        availableBodyBackgroundFillPatterns: (
          { boundaryFigure: { modelAttributes, styleCascade }, viewAttributes },
          next,
        ) =>
          offering(next(), isThis, styleCascade.fillPattern, options.isAvailableForBoundaryBackground, {
            modelAttributes,
            styleCascade,
            viewAttributes,
          }),
      },
      bodyBackground: ({ boundaryFigure, bodyBackgroundPath }, next) =>
        fillFor(boundaryFigure.viewAttributes.bodyBackgroundFillPattern, bodyBackgroundPath, next),
      titleBackground: ({ boundaryFigure, titleBackgroundPath }, next) =>
        fillFor(boundaryFigure.viewAttributes.titleTextBackgroundFillPattern, titleBackgroundPath, next),
    },

    zoneExtensions: {
      bodyBackground: ({ zoneFigure, bodyBackgroundPath }, next) =>
        fillFor(zoneFigure.viewAttributes.nodeFillPattern, bodyBackgroundPath, next),
      titleBackground: ({ zoneFigure, titleBackgroundPath }, next) =>
        fillFor(zoneFigure.viewAttributes.titleBackgroundFillPattern, titleBackgroundPath, next),
    },
  }
}
