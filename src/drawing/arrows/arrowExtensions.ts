/*
 * Turns a table of arrow shapes into layout extensions for branch lines and for relationships.
 * Both go through the same helpers: `offered` filters the choices, `lengthOf` gives the room that
 * an arrow takes, and `draw` places its unit path at one end of a line. An id that the table lacks
 * is passed on to `next`, so that other extensions can answer for it. The table is in line widths,
 * so lengths and paths are scaled by the width of the line in question.
 */
import { type Path, transformPath } from '../../basics/geometry/path'
import type { LayoutExtensions } from '../../layout/extensions/layoutExtensions'
import type { ConnectionArrowContext } from '../../layout/figures/topicContext'
import type { StyleLevels } from '../../layout/style/styleCascade'
import type { LineDrawing } from '../../toolkit/view/viewRecord'
import { ArrowPaddingLevel } from '../../toolkit/vocabulary/spacingLevels'
import { arrowPlacementAt, arrowTransform, type LineEnd } from './arrowPlacement'
import type { ArrowShape } from './arrowShapes'

/** Draws the arrows in the table, by the ids that documents store, and offers them in the order of the table. */
export function defineConnectionArrows(table: Readonly<Record<string, ArrowShape>>): LayoutExtensions {
  // A Map finds the table's own ids and nothing else; a plain object would also answer to
  // inherited names such as "toString".
  const shapes: ReadonlyMap<string, ArrowShape> = new Map(Object.entries(table))

  /** Where a structure sets the arrow, there is no choice. */
  const offered = (choices: readonly string[], { preUserValue }: StyleLevels) =>
    preUserValue === null ? choices : choices.filter(shapeClass => !shapes.has(shapeClass))

  // An arrow of length 4.5 on a line of width 2 takes 9. A known arrow of length 0 yields 0 and
  // doesn't ask `next`.
  const lengthOf = (shapeClass: string, lineWidth: number, next: () => number): number => {
    const shape = shapes.get(shapeClass)
    return shape ? shape.length * lineWidth : next()
  }

  const draw = (
    end: LineEnd,
    shapeClass: string,
    path: Path,
    lineWidth: number,
    next: () => LineDrawing | null,
  ): LineDrawing | null => {
    const shape = shapes.get(shapeClass)
    if (!shape) return next()
    // From here on the id is known, so null is a final answer and `next` isn't asked: either the
    // shape has no drawing, or the line has no extent and thus no direction.
    const placement = shape.drawing && arrowPlacementAt(end, path)
    if (!placement) return null
    const { kind, path: unitPath } = shape.drawing
    return { kind, path: transformPath(unitPath, arrowTransform(end, placement, lineWidth)) }
  }

  // The line's own width comes first, and a width of 0 counts as given; the topic's width steps in
  // only where the context has none.
  const drawOnBranch = (
    end: LineEnd,
    shapeClass: string,
    { topicFigure, connectionPath, connectionLineWidth }: ConnectionArrowContext,
    next: () => LineDrawing | null,
  ) =>
    draw(end, shapeClass, connectionPath, connectionLineWidth ?? topicFigure.viewAttributes.connectionLineWidth, next)

  return {
    registeredConnectionArrowShapeClasses: [...shapes.keys()],

    topicExtensions: {
      viewAttributes: {
        availableConnectionTargetArrowShapeClasses: ({ topicFigure }, next) =>
          offered(next(), topicFigure.styleCascade.arrowEndClass),
        connectionArrowPaddingLevel({ viewAttributes }, next) {
          const level = next()
          // A level that is already set wins over the table. Only "None" gives way to the level of
          // the arrow, and it stays where the table lacks the id.
          if (level !== ArrowPaddingLevel.None) return level
          return shapes.get(viewAttributes.connectionTargetArrowShapeClass)?.paddingLevel ?? level
        },
        connectionArrowLength: ({ viewAttributes }, next) =>
          lengthOf(viewAttributes.connectionTargetArrowShapeClass, viewAttributes.connectionLineWidth, next),
      },
      connectionSourceArrow(context, next) {
        const { connectionSourceArrowShapeClass } = context.topicFigure.viewAttributes
        // The context may name an arrow for this one line; otherwise the topic's attribute
        // decides. The target end below follows the same rule.
        return drawOnBranch('start', context.arrowShapeClass ?? connectionSourceArrowShapeClass, context, next)
      },
      connectionTargetArrow(context, next) {
        const { connectionTargetArrowShapeClass } = context.topicFigure.viewAttributes
        return drawOnBranch('end', context.arrowShapeClass ?? connectionTargetArrowShapeClass, context, next)
      },
    },

    relationshipExtensions: {
      viewAttributes: {
        availableSourceArrowShapeClasses: ({ relationshipFigure }, next) =>
          offered(next(), relationshipFigure.styleCascade.arrowBeginClass),
        availableTargetArrowShapeClasses: ({ relationshipFigure }, next) =>
          offered(next(), relationshipFigure.styleCascade.arrowEndClass),
        // Has to use the same shape and line width as the drawing of the source arrow below, or
        // the room left for the arrow wouldn't match its size.
        sourceArrowSpacing: ({ viewAttributes }, next) =>
          lengthOf(viewAttributes.sourceArrowShapeClass, viewAttributes.connectionLineWidth, next),
        targetArrowSpacing: ({ viewAttributes }, next) =>
          lengthOf(viewAttributes.targetArrowShapeClass, viewAttributes.connectionLineWidth, next),
      },
      connectionSourceArrow({ relationshipFigure: { viewAttributes, route } }, next) {
        const { sourceArrowShapeClass, connectionLineWidth } = viewAttributes
        return draw('start', sourceArrowShapeClass, route.path, connectionLineWidth, next)
      },
      connectionTargetArrow({ relationshipFigure: { viewAttributes, route } }, next) {
        const { targetArrowShapeClass, connectionLineWidth } = viewAttributes
        return draw('end', targetArrowShapeClass, route.path, connectionLineWidth, next)
      },
    },
  }
}
