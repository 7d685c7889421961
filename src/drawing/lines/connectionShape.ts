import { mapPathPoints, type Path } from '../../basics/geometry/path'
import type { Point } from '../../basics/geometry/point'
import type { LayoutExtensions } from '../../layout/extensions/layoutExtensions'
import type { BranchConnectionShape } from '../../layout/figures/branch'
import type { ConnectionShapeContext } from '../../layout/figures/topicContext'
import type { TopicFigure } from '../../layout/figures/topicFigure'
import { transposerForGrowthDirection } from '../../layout/queries/growthDirections'
import type { BranchConnectionClass } from '../../toolkit/vocabulary/shapeIds'
import type { ConnectionSpacingLevel } from '../../toolkit/vocabulary/spacingLevels'
import { type Availability, offering } from '../offeredChoices'
import { branchConnectionEndpoints, type EndpointOverrides } from './connectionEndpoints'
import type { TaperedLine } from './taperedOutlines'

export interface TopicConnectionShapeOptions {
  readonly describeShape: (context: ConnectionShapeContext) => BranchConnectionShape
  /** The room that the lines need between a topic and its children; absent for no opinion. */
  readonly spacingLevel?: ConnectionSpacingLevel
  /** Whether the children of a crowded branch may move further out; true by default. */
  readonly enableOutwardOffset?: boolean
  readonly isAvailableForTopicConnection?: Availability<TopicFigure>
}

/** Draws the lines from all topics of the connection class to their children. */
export function defineTopicConnectionShape(
  connectionClass: BranchConnectionClass,
  {
    describeShape,
    spacingLevel,
    enableOutwardOffset = true,
    isAvailableForTopicConnection,
  }: TopicConnectionShapeOptions,
): LayoutExtensions {
  return {
    registeredTopicConnectionShapeClasses: [connectionClass],
    topicExtensions: {
      viewAttributes: {
        availableConnectionShapeClasses: ({ topicFigure: { modelAttributes, styleCascade }, viewAttributes }, next) =>
          offering(next(), each => each === connectionClass, styleCascade.lineClass, isAvailableForTopicConnection, {
            modelAttributes,
            styleCascade,
            viewAttributes,
          }),
        majorSpacingLevel: ({ viewAttributes }, next) =>
          viewAttributes.connectionShapeClass === connectionClass ? (spacingLevel ?? next()) : next(),
        enableOutwardOffset: ({ viewAttributes }, next) =>
          viewAttributes.connectionShapeClass === connectionClass ? enableOutwardOffset && next() : next(),
      },
      connectionShape: (context, next) =>
        context.topicFigure.viewAttributes.connectionShapeClass === connectionClass ? describeShape(context) : next(),
    },
  }
}

/** A branch line in the frame in which the child lies below its parent. */
export interface BranchLine extends TaperedLine {
  /** Where the line's own course begins: the divergence point, or the start of a line without one. */
  readonly from: Point
  /** The line up to there. */
  readonly stem: Path
}

export interface BranchLineCourse {
  readonly path: Path
  readonly taperedOutline: () => Path
}

/** Draws a line whose course is described in the frame in which the child lies below its parent. */
export function connectionShapeAlong(
  context: ConnectionShapeContext,
  describeCourse: (line: BranchLine) => BranchLineCourse,
  overrides?: EndpointOverrides,
): BranchConnectionShape {
  const { connectionLineWidth: lineWidth, isConnectionLineTapered } = context.topicFigure.viewAttributes
  const { tPoint, rPoint } = transposerForGrowthDirection(context.childPassiveGrowthDirection)
  const { startPoint, divergencePoint, endPoint } = branchConnectionEndpoints(context, overrides)
  const start = tPoint(startPoint)
  const divergence = divergencePoint && tPoint(divergencePoint)
  const { path, taperedOutline } = describeCourse({
    start,
    divergence,
    from: divergence ?? start,
    end: tPoint(endPoint),
    stem: divergence ? [{ moveTo: start }, { lineTo: divergence }] : [{ moveTo: start }],
    lineWidth,
  })
  const intoSheet = mapPathPoints(rPoint)
  return { path: intoSheet(path), fillPath: isConnectionLineTapered ? intoSheet(taperedOutline()) : null }
}
