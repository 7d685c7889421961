/*
 * Turns one line pattern into layout extensions for the borders and lines of topics, boundaries,
 * summaries, relationships and zones. A drawing handler whose element has another pattern calls
 * `next`; on a match it gathers path, width, tapered outline and hand-drawn options into a
 * `PlainLine` and leaves the rest to `draw`. That way a pattern is written once, without knowing
 * which element it draws. The handlers under `viewAttributes` trim the lists of patterns on offer
 * and tell whether a node border is hand-drawn.
 */
import type { Path } from '../../basics/geometry/path'
import type { LayoutExtensions } from '../../layout/extensions/layoutExtensions'
import type { BoundaryFigure } from '../../layout/figures/boundaryFigure'
import type { RelationshipFigure } from '../../layout/figures/relationshipFigure'
import type { SummaryFigure } from '../../layout/figures/summaryFigure'
import type { TopicFigure } from '../../layout/figures/topicFigure'
import type { ConnectionLinePatternChoice } from '../../layout/figures/topicViewAttributes'
import type { LineDrawing } from '../../toolkit/view/viewRecord'
import type { LinePattern } from '../../toolkit/vocabulary/patterns'
import { type HandDrawnOptions, handDrawnBaseOptions } from '../handDrawn/handDrawnOptions'
import { type Availability, offering } from '../offeredChoices'

/** A line that waits for its pattern. */
export interface PlainLine {
  /**
   * Given even when there is a `taperedOutline`, so that a pattern can stroke the path and leave
   * the outline aside.
   */
  readonly path: Path
  readonly lineWidth: number
  /** The area of a line that tapers off; null for one of even width. */
  readonly taperedOutline: Path | null
  /** How the element wants its hand-drawn lines; without members for an element whose own pattern is not hand-drawn. */
  readonly handDrawnConfig: HandDrawnOptions
}

/**
 * Each availability check narrows the offer for one kind of line; one left out suits that kind.
 * There is none for zones, whose choices are not touched here.
 */
export interface LinePatternOptions {
  /**
   * Left out, the question goes on to the next extension; false would be an answer of its own and
   * end the chain.
   */
  readonly isHandDrawn?: boolean
  /** The pattern to take instead where lines are tapered. */
  readonly taperedFallback?: LinePattern
  readonly isAvailableForTopicNodeBorder?: Availability<TopicFigure>
  readonly isAvailableForTopicConnection?: Availability<TopicFigure>
  readonly isAvailableForBoundaryBorder?: Availability<BoundaryFigure>
  readonly isAvailableForSummaryLine?: Availability<SummaryFigure>
  readonly isAvailableForRelationshipConnection?: Availability<RelationshipFigure>
}

/** Draws all lines and borders that have the pattern. `draw` answers null to draw nothing. */
export function defineLinePattern(
  id: LinePattern,
  draw: (line: PlainLine) => LineDrawing | null,
  options: LinePatternOptions = {},
): LayoutExtensions {
  const { isHandDrawn, taperedFallback } = options
  const isThis = (choice: string) => choice === id
  // Connection choices are objects with an `id`, unlike the plain strings of the other lists, so
  // they need a comparison of their own.
  const isThisChoice = (choice: ConnectionLinePatternChoice) => choice.id === id

  return {
    registeredLinePatterns: [id],

    topicExtensions: {
      viewAttributes: {
        isNodeBorderLineHandDrawn: ({ viewAttributes }, next) =>
          viewAttributes.nodeBorderLinePattern === id ? (isHandDrawn ?? next()) : next(),
        availableNodeBorderLinePatterns: ({ topicFigure: { modelAttributes, styleCascade }, viewAttributes }, next) =>
          offering(next(), isThis, styleCascade.borderLinePattern, options.isAvailableForTopicNodeBorder, {
            modelAttributes,
            styleCascade,
            viewAttributes,
          }),
        // Connection choices can also carry the pattern to take where the line tapers. The list
        // from `next()` is the starting point, and this pattern changes no entry but its own.
        availableConnectionLinePatterns({ topicFigure: { modelAttributes, styleCascade }, viewAttributes }, next) {
          const choices = offering(
            next(),
            isThisChoice,
            styleCascade.linePattern,
            options.isAvailableForTopicConnection,
            {
              modelAttributes,
              styleCascade,
              viewAttributes,
            },
          )
          if (taperedFallback === undefined) return choices
          // The entry is copied, not changed in place: `{ id: 'dash' }` becomes `{ id: 'dash',
          // taperedFallback: 'solid' }`. If `offering` has removed it, nothing matches and the
          // list keeps its content.
          return choices.map(choice => (isThisChoice(choice) ? { ...choice, taperedFallback } : choice))
        },
      },
      nodeBorder(context, next) {
        const { viewAttributes } = context.topicFigure
        // The context may override the pattern and, separately, the width; whichever is null or
        // undefined falls back to the view attributes. An override of the pattern alone keeps the
        // topic's own width.
        if ((context.nodeBorderLinePattern ?? viewAttributes.nodeBorderLinePattern) !== id) return next()
        return draw({
          path: context.nodeBorderPath,
          lineWidth: context.nodeBorderLineWidth ?? viewAttributes.nodeBorderLineWidth,
          taperedOutline: null,
          handDrawnConfig: viewAttributes.nodeBorderHandDrawnConfig,
        })
      },
      // Same precedence as for the node border, but a connection can taper: `connectionFillPath`
      // is then its area, and `draw` decides whether to use it or the path.
      connectionLine(context, next) {
        const { viewAttributes } = context.topicFigure
        if ((context.connectionLinePattern ?? viewAttributes.connectionLinePattern) !== id) return next()
        return draw({
          path: context.connectionPath,
          lineWidth: context.connectionLineWidth ?? viewAttributes.connectionLineWidth,
          taperedOutline: context.connectionFillPath,
          handDrawnConfig: viewAttributes.connectionLineHandDrawnConfig,
        })
      },
    },

    boundaryExtensions: {
      viewAttributes: {
        availableBodyBorderLinePatterns: (
          { boundaryFigure: { modelAttributes, styleCascade }, viewAttributes },
          next,
        ) =>
          offering(next(), isThis, styleCascade.linePattern, options.isAvailableForBoundaryBorder, {
            modelAttributes,
            styleCascade,
            viewAttributes,
          }),
      },
      bodyBorder({ boundaryFigure: { viewAttributes }, bodyBorderPath }, next) {
        if (viewAttributes.bodyBorderLinePattern !== id) return next()
        return draw({
          path: bodyBorderPath,
          lineWidth: viewAttributes.bodyBorderLineWidth,
          taperedOutline: null,
          handDrawnConfig: viewAttributes.bodyBorderHandDrawnConfig,
        })
      },
    },

    summaryExtensions: {
      viewAttributes: {
        availableBodyLinePatterns: ({ summaryFigure: { modelAttributes, styleCascade }, viewAttributes }, next) =>
          offering(next(), isThis, styleCascade.linePattern, options.isAvailableForSummaryLine, {
            modelAttributes,
            styleCascade,
            viewAttributes,
          }),
      },
      // Like the connection of a topic, a summary line can bring a tapered outline.
      bodyLine({ summaryFigure: { viewAttributes }, linePath, fillPath }, next) {
        if (viewAttributes.bodyLinePattern !== id) return next()
        return draw({
          path: linePath,
          lineWidth: viewAttributes.bodyLineWidth,
          taperedOutline: fillPath,
          handDrawnConfig: viewAttributes.bodyLineHandDrawnConfig,
        })
      },
    },

    relationshipExtensions: {
      viewAttributes: {
        availableConnectionLinePatterns: (
          { relationshipFigure: { modelAttributes, styleCascade }, viewAttributes },
          next,
        ) =>
          offering(next(), isThis, styleCascade.linePattern, options.isAvailableForRelationshipConnection, {
            modelAttributes,
            styleCascade,
            viewAttributes,
          }),
      },
      connectionLine({ relationshipFigure: { viewAttributes, route } }, next) {
        if (viewAttributes.connectionLinePattern !== id) return next()
        return draw({
          path: route.path,
          lineWidth: viewAttributes.connectionLineWidth,
          taperedOutline: null,
          handDrawnConfig: viewAttributes.connectionLineHandDrawnConfig,
        })
      },
    },

    zoneExtensions: {
      // The style of a zone's border is read from its `nodeBorder` attributes. The hand-drawn
      // options are the base ones, as no config is read from the zone.
      bodyBorder({ zoneFigure: { viewAttributes }, bodyBorderPath }, next) {
        if (viewAttributes.nodeBorderLinePattern !== id) return next()
        return draw({
          path: bodyBorderPath,
          lineWidth: viewAttributes.nodeBorderLineWidth,
          taperedOutline: null,
          handDrawnConfig: handDrawnBaseOptions(),
        })
      },
    },
  }
}
