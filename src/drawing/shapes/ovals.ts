import { rootOfPolynomialByNewton } from '../../basics/geometry/curves'
import { concatInsets, type Insets, inset, insetsOf } from '../../basics/geometry/insets'
import { clockwiseQuarterOvalTo, type Path, pathForEllipseInRect } from '../../basics/geometry/path'
import type { Point } from '../../basics/geometry/point'
import { centerOf, type Rect } from '../../basics/geometry/rect'
import { expandSize, type Size, scaleSize } from '../../basics/geometry/size'
import { TopicShapeClass } from '../../toolkit/vocabulary/shapeIds'
import { contentWidthByScale, contentWidthBySearch, contentWidthInsideBorder } from './frame/contentWidth'
import { arcTo, closedOutlineFrom, lineTo } from './frame/outlines'
import { visibleBorder } from './frame/recommendedStyles'
import {
  borderAndBasePaddings,
  borderRectOf,
  type ShapeFrame,
  type ShapeOutline,
  type ShapeSetting,
  type TopicNodeShape,
  type TopicNodeShapeTable,
} from './frame/topicNodeShape'

/** Circles and ellipses, and boxes with round ends. */
export const ovals: TopicNodeShapeTable = {
  [TopicShapeClass.Circle]: {
    paddings: circlePaddings,
    outline: circleOutline,
    contentWidth: contentWidthByScale({ contentScaleFactor: Math.SQRT2 }),
    isNodeShapeProportional: true,
  },

  // Runs closer to its content: through the corners of the padded content, whatever its proportions.
  [TopicShapeClass.CircleCompact]: {
    paddings: closeCirclePaddings,
    outline: circleOutline,
    contentWidth: contentWidthInsideBorder,
    isNodeShapeProportional: true,
  },

  [TopicShapeClass.DoubleCircle]: {
    paddings: setting => concatInsets(closeCirclePaddings(setting), insetsOf(ringDistance(setting.lineWidth))),
    outline: frame => {
      const ring = inset(borderRectOf(frame), insetsOf(ringDistance(frame.lineWidth)))
      return {
        ...circleOutline(frame),
        decorativeShapes: [{ kind: 'stroke', path: circleBorder(ring, frame), colorSource: 'borderLineColor' }],
      }
    },
    contentWidth: contentWidthInsideBorder,
    isNodeShapeProportional: true,
    recommendedStyles: visibleBorder,
  },

  // A circle with one square corner.
  [TopicShapeClass.Drop]: {
    paddings: circlePaddings,
    outline: ({ left, top, right, bottom }) => {
      const radius = (right - left) / 2
      return {
        path: closedOutlineFrom(
          [left, top + radius],
          arcTo(left + radius, top),
          lineTo(right, top),
          lineTo(right, top + radius),
          arcTo(right - radius, bottom),
          arcTo(left, bottom - radius),
        ),
      }
    },
    contentWidth: contentWidthByScale({ contentScaleFactor: Math.SQRT2 }),
    isNodeShapeProportional: true,
  },

  [TopicShapeClass.Ellipse]: {
    paddings: setting => concatInsets(borderAndBasePaddings(setting), insetsOf(marginOfEllipse(halfSizeOf(setting)))),
    outline: frame => ({
      path: pathForEllipseInRect(borderRectOf(frame)),
      ...(frame.isBorderHandDrawn && { borderPath: handDrawnEllipsePath(frame) }),
    }),
    contentWidth: contentWidthBySearch,
    suitsCallouts: true,
  },

  [TopicShapeClass.EllipseRect]: { ...boxWithRoundEnds(halfHeight => halfHeight), handDrawn: { openJoints: [0] } },
  // The ends of high ones are flatter.
  [TopicShapeClass.EllipseRectCompact]: boxWithRoundEnds(halfHeight => Math.min(halfHeight, 100)),
}

function boxWithRoundEnds(lengthOfEnd: (halfHeight: number) => number): TopicNodeShape {
  const endOf = (setting: ShapeSetting) => lengthOfEnd(halfSizeOf(setting).height)
  return {
    paddings: setting => {
      const end = endOf(setting)
      return concatInsets({ ...setting.basePaddings, left: end, right: end }, insetsOf(setting.lineWidth))
    },
    outline: frame => {
      const { left, top, right, bottom } = frame
      const end = endOf(frame) + frame.lineWidth / 2
      const middle = (top + bottom) / 2
      return {
        path: closedOutlineFrom(
          [left + end, bottom],
          arcTo(left, middle),
          arcTo(left + end, top),
          lineTo(right - end, top),
          arcTo(right, middle),
          arcTo(right - end, bottom),
        ),
      }
    },
    contentWidth: contentWidthBySearch,
  }
}

/** Half the width and height of the content with its base paddings. */
function halfSizeOf({ contentSize, basePaddings }: Pick<ShapeSetting, 'contentSize' | 'basePaddings'>): Size {
  return scaleSize(expandSize(contentSize, basePaddings), 0.5)
}

function circleOutline(frame: ShapeFrame): ShapeOutline {
  const rect = borderRectOf(frame)
  return { path: pathForEllipseInRect(rect), ...(frame.isBorderHandDrawn && { borderPath: circleBorder(rect, frame) }) }
}

function circleBorder(rect: Rect, { isBorderHandDrawn, lineWidth }: ShapeSetting): Path {
  return isBorderHandDrawn ? handDrawnCirclePath(centerOf(rect), rect.width / 2, lineWidth) : pathForEllipseInRect(rect)
}

/** Around the square that holds the padded content. */
function circlePaddings(setting: ShapeSetting): Insets {
  const { width, height } = halfSizeOf(setting)
  const radius = Math.SQRT2 * Math.max(width, height)
  return concatInsets(borderAndBasePaddings(setting), insetsOf(radius - width, radius - height))
}

function closeCirclePaddings(setting: ShapeSetting): Insets {
  const { width, height } = halfSizeOf(setting)
  const radius = Math.hypot(width, height)
  return concatInsets(borderAndBasePaddings(setting), insetsOf(radius - width, radius - height))
}

/** From the middle of the inner ring's line to that of the outer one. */
function ringDistance(lineWidth: number): number {
  return 4 + 2 * lineWidth
}

/**
 * How far the ellipse around a box reaches beyond each of its sides, when that is equally far on all sides: the u for
 * which the corner (a, b) lies on the ellipse with the semi-axes a + u and b + u.
 */
function marginOfEllipse({ width: a, height: b }: Size): number {
  return rootOfPolynomialByNewton([1, 2 * (a + b), 4 * a * b, 0, -a * a * b * b], a / 2)
}

/** A circle as a pen draws it: two strokes that miss each other at the upper right. */
function handDrawnCirclePath({ x, y }: Point, radius: number, lineWidth: number): Path {
  const meeting = { x: x + radius * Math.SQRT1_2, y: y - radius * Math.SQRT1_2 }
  return [
    { moveTo: { x: x - radius, y } },
    ...clockwiseQuarterOvalTo({ x, y: y - radius }, radius, -radius),
    ...clockwiseQuarterOvalTo(meeting, radius, radius / Math.PI),
    { moveTo: { x: meeting.x + 1.2 * lineWidth, y: meeting.y - 2 * lineWidth } },
    ...clockwiseQuarterOvalTo({ x: x + radius, y }, radius, radius),
    ...clockwiseQuarterOvalTo({ x, y: y + radius }, -radius, radius),
    ...clockwiseQuarterOvalTo({ x: x - radius, y }, -radius, -radius),
  ]
}

/** One stroke around, whose ends pass each other at the upper right. */
function handDrawnEllipsePath({ left, top, width, height }: ShapeFrame): Path {
  const x = left + 0.8 * width
  const y = top + 0.05 * height
  const overshoot = 0.03 * height
  return [
    { moveTo: { x, y: y + overshoot } },
    {
      cubicTo: { x: left + width / 2, y: top + height },
      cp1: { x: left - width / 7, y: top - height / 4 },
      cp2: { x: left - width / 4, y: top + height },
    },
    {
      cubicTo: { x, y: y - overshoot },
      cp1: { x: left + 1.1 * width, y: top + height },
      cp2: { x: left + 1.1 * width, y: top + height / 6 },
    },
  ]
}
