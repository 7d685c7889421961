import { insetsOf } from '../../basics/geometry/insets'
import type { Rect } from '../../basics/geometry/rect'
import type { LayoutExtensions } from '../../layout/extensions/layoutExtensions'
import type { BoundaryBodyShape, BoundaryFigure } from '../../layout/figures/boundaryFigure'
import type { BoundaryContentContext } from '../../layout/figures/elementContexts'
import type { BoundaryShapeClass } from '../../toolkit/vocabulary/shapeIds'
import { type Availability, offering } from '../offeredChoices'

/** Between what a boundary covers and its border. */
export const BOUNDARY_MARGIN = 9

/** The body of a boundary, whose origin is its top-left corner. */
export interface BoundaryBodyFrame {
  /** On which the border is centred, so that its outer edge is that of the body. */
  readonly borderRect: Rect
  readonly lineWidth: number
  readonly context: BoundaryContentContext
}

export interface BoundaryBodyShapeOptions {
  readonly isAvailableForBoundary?: Availability<BoundaryFigure>
  /** For outlines without a straight upper side on which the title could stand. */
  readonly hidesTitle?: boolean
  readonly keepsTitleFromEditing?: boolean
}

/** Draws all boundaries of the shape class. */
export function defineBoundaryBodyShape(
  shapeClass: BoundaryShapeClass,
  describe: (frame: BoundaryBodyFrame) => Omit<BoundaryBodyShape, 'paddings'>,
  { isAvailableForBoundary, hidesTitle, keepsTitleFromEditing }: BoundaryBodyShapeOptions = {},
): LayoutExtensions {
  const isShapeOf = ({ viewAttributes }: Pick<BoundaryFigure, 'viewAttributes'>) =>
    viewAttributes.bodyShapeClass === shapeClass

  return {
    registeredBoundaryBodyShapeClasses: [shapeClass],
    boundaryExtensions: {
      viewAttributes: {
        availableBodyShapeClasses: ({ boundaryFigure: { modelAttributes, styleCascade }, viewAttributes }, next) =>
          offering(next(), each => each === shapeClass, styleCascade.shapeClass, isAvailableForBoundary, {
            modelAttributes,
            styleCascade,
            viewAttributes,
          }),
        ...(hidesTitle && { prefersHiddenTitle: (context, next) => isShapeOf(context) || next() }),
        ...(keepsTitleFromEditing && { titleTextEditable: (context, next) => !isShapeOf(context) && next() }),
      },
      bodyShape(context, next) {
        if (!isShapeOf(context.boundaryFigure)) return next()
        const lineWidth = context.boundaryFigure.viewAttributes.bodyBorderLineWidth
        const { width, height } = context.content.contentBounds
        const growth = 2 * BOUNDARY_MARGIN + lineWidth
        const borderRect = { x: lineWidth / 2, y: lineWidth / 2, width: width + growth, height: height + growth }
        return { paddings: insetsOf(BOUNDARY_MARGIN + lineWidth), ...describe({ borderRect, lineWidth, context }) }
      },
    },
  }
}
