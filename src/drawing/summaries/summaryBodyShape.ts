import { mapPathPoints } from '../../basics/geometry/path'
import type { Point } from '../../basics/geometry/point'
import { bottomOf, type Rect, rightOf, topOf } from '../../basics/geometry/rect'
import type { LayoutExtensions } from '../../layout/extensions/layoutExtensions'
import type { SummaryContentContext } from '../../layout/figures/elementContexts'
import type { SummaryBodyShape, SummaryFigure } from '../../layout/figures/summaryFigure'
import { transposerForSide } from '../../layout/queries/growthDirections'
import type { SummaryShapeClass } from '../../toolkit/vocabulary/shapeIds'
import { type Availability, offering } from '../offeredChoices'

/** What a summary shape is drawn around, in the frame in which the summary stands to the right of what it covers. */
export interface SummaryShapeFrame {
  readonly contentBounds: Rect
  readonly lineWidth: number
  readonly context: SummaryContentContext
}

export interface SummaryBodyShapeOptions {
  readonly isAvailableForSummaryConnection?: Availability<SummaryFigure>
}

/** Draws the lines of all summaries of the shape class. `describe` answers in the frame that it is given. */
export function defineSummaryBodyShape(
  shapeClass: SummaryShapeClass,
  describe: (frame: SummaryShapeFrame) => SummaryBodyShape,
  { isAvailableForSummaryConnection }: SummaryBodyShapeOptions = {},
): LayoutExtensions {
  return {
    registeredSummaryBodyShapeClasses: [shapeClass],
    summaryExtensions: {
      viewAttributes: {
        availableBodyShapeClasses: ({ summaryFigure: { modelAttributes, styleCascade }, viewAttributes }, next) =>
          offering(next(), each => each === shapeClass, styleCascade.shapeClass, isAvailableForSummaryConnection, {
            modelAttributes,
            styleCascade,
            viewAttributes,
          }),
      },
      bodyShape(context, next) {
        const { viewAttributes } = context.summaryFigure
        if (viewAttributes.bodyShapeClass !== shapeClass) return next()
        const { tRect, rRect, rPoint } = transposerForSide(context.content.contentGrowthDirection)
        const contentBounds = tRect(context.content.contentBounds)
        const shape = describe({ contentBounds, lineWidth: viewAttributes.bodyLineWidth, context })
        const intoSheet = mapPathPoints(rPoint)
        return {
          bounds: rRect(shape.bounds),
          topicRefPoint: rPoint(shape.topicRefPoint),
          path: intoSheet(shape.path),
          ...(shape.fillPath && { fillPath: intoSheet(shape.fillPath) }),
        }
      },
    },
  }
}

interface SummaryMeasures {
  /** From the open ends of the bracket to its tip. */
  readonly bodyWidth: number
  /** Between the covered topics and the bracket. */
  readonly sourceSpacing: number
  /** Between the bracket and the summary topic. */
  readonly targetSpacing: number
  /** How far the bracket reaches beyond the covered topics. */
  readonly sidePadding: number
}

const USUAL_MEASURES: SummaryMeasures = { bodyWidth: 22, sourceSpacing: 9, targetSpacing: 9, sidePadding: 2 }

export interface SummaryBodyGeometry extends Pick<SummaryBodyShape, 'bounds' | 'topicRefPoint'> {
  readonly pathStartPoint: Point
  readonly pathEndPoint: Point
  /** The tip, which points to the summary topic. */
  readonly pathMiddlePoint: Point
}

/** Where a bracket stands, in the frame in which the summary is to the right. */
export function summaryBodyGeometry(
  contentBounds: Rect,
  lineWidth: number,
  measures: Partial<SummaryMeasures> = {},
): SummaryBodyGeometry {
  const { bodyWidth, sourceSpacing, targetSpacing, sidePadding } = { ...USUAL_MEASURES, ...measures }
  const halfLine = lineWidth / 2
  const left = rightOf(contentBounds)
  const openEnds = left + sourceSpacing + halfLine
  const tip = openEnds + lineWidth + bodyWidth + lineWidth
  const right = tip + halfLine + targetSpacing
  const startY = topOf(contentBounds) - sidePadding - halfLine
  const endY = bottomOf(contentBounds) + sidePadding + halfLine
  const middleY = (startY + endY) / 2
  return {
    bounds: { x: left, y: startY - halfLine, width: right - left, height: endY - startY + lineWidth },
    topicRefPoint: { x: right, y: middleY },
    pathStartPoint: { x: openEnds, y: startY },
    pathEndPoint: { x: openEnds, y: endY },
    pathMiddlePoint: { x: tip, y: middleY },
  }
}
