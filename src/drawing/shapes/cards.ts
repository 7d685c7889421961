/*
 * Describes two kinds of card: how much padding each needs and which outlines it is drawn with.
 * Each outline consists of an open border line, a closed path for the box and an extra area filled
 * in the border's color. That area stands in for the border on the edges which the open line
 * leaves out. The paddings and the outlines use the same functions for the width of the strip and
 * the depth of the shadow, so a change there moves the content along with the drawing.
 */
import { concatInsets, insetsOf } from '../../basics/geometry/insets'
import type { Path } from '../../basics/geometry/path'
import type { DecorativeShape } from '../../layout/figures/topicNode'
import { LinePattern } from '../../toolkit/vocabulary/patterns'
import { TopicShapeClass } from '../../toolkit/vocabulary/shapeIds'
import { TopicClass } from '../../toolkit/vocabulary/topicClass'
import { contentWidthInsideBorder } from './frame/contentWidth'
import { arcTo, closedOutlineFrom, counterArcTo, lineTo, outlineFrom } from './frame/outlines'
import { distinctBorder } from './frame/recommendedStyles'
import {
  borderAndBasePaddings,
  type ShapeFrame,
  type ShapeSetting,
  type TopicNodeShapeTable,
} from './frame/topicNodeShape'
import { CORNER_RADIUS } from './rectangles'

/** Rounded boxes with an area in the color of their border. Without a border they have none. */
export const cards: TopicNodeShapeTable = {
  // A strip down the left side.
  [TopicShapeClass.Card]: {
    // The first inset is the left one, so only that side gets room for the strip.
    paddings: setting => concatInsets(borderAndBasePaddings(setting), insetsOf(stripWidth(setting), 0, 0, 0)),
    outline: frame => {
      const { left, top, right, bottom, lineWidth } = frame
      // Here the rounding of the left corners ends and the border line begins; stripPath has to
      // end at the same place for the two to join.
      const start = left + stripWidth(frame) + CORNER_RADIUS
      const upper = top + CORNER_RADIUS
      const lower = bottom - CORNER_RADIUS
      const besideStrip = [
        lineTo(right - CORNER_RADIUS, top),
        arcTo(right, upper),
        lineTo(right, lower),
        arcTo(right - CORNER_RADIUS, bottom),
        lineTo(start, bottom),
      ]
      // The border stays open on the left, where the strip takes its place. The closed path goes
      // on to the left edge, with its corners starting at the same heights as the outer corners of
      // the strip.
      return {
        borderPath: outlineFrom([start, top], ...besideStrip),
        path: closedOutlineFrom(
          [left, upper + lineWidth / 2],
          arcTo(start, top),
          ...besideStrip,
          arcTo(left, lower - lineWidth / 2),
        ),
        decorativeShapes: areaInBorderColor(frame, stripPath(frame)),
      }
    },
    reachesMinimumSize: true,
    contentWidth: contentWidthInsideBorder,
    allowedLinePatterns: [LinePattern.None, LinePattern.Solid],
    suitsCallouts: true,
    recommendedStyles: distinctBorder,
  },

  // A shadow below and to the right.
  [TopicShapeClass.ShadowCard]: {
    paddings: setting => {
      // With a line width of 2, this is 3 + 1 = 4 for a central topic and 2 + 1 = 3 for others,
      // added on the right and at the bottom.
      const room = shadowDepth(setting) + setting.lineWidth / 2
      return concatInsets(borderAndBasePaddings(setting), insetsOf(0, 0, room, room))
    },
    outline: frame => {
      const { left, top, right, bottom, lineWidth } = frame
      const depth = shadowDepth(frame)
      const lower = bottom - CORNER_RADIUS - depth
      const end = right - CORNER_RADIUS - depth
      // The border line stops half a line width before the corner, at the two places where the
      // band of shadowPath starts. If one is moved, the other must follow, or a gap or an overlap
      // appears.
      const borderEnd = end - lineWidth / 2
      const borderStart = lower - lineWidth / 2
      return {
        borderPath: outlineFrom(
          [left, borderStart],
          lineTo(left, top + CORNER_RADIUS),
          arcTo(left + CORNER_RADIUS, top),
          lineTo(borderEnd, top),
        ),
        path: closedOutlineFrom(
          [left, top + CORNER_RADIUS],
          arcTo(left + CORNER_RADIUS, top),
          lineTo(borderEnd, top),
          arcTo(right, top + CORNER_RADIUS),
          lineTo(right, lower),
          arcTo(end, bottom),
          lineTo(left + CORNER_RADIUS, bottom),
          arcTo(left, borderStart),
        ),
        decorativeShapes: areaInBorderColor(frame, shadowPath(frame)),
      }
    },
    reachesMinimumSize: true,
    contentWidth: contentWidthInsideBorder,
    allowedLinePatterns: [LinePattern.None, LinePattern.Solid],
    suitsCallouts: true,
    recommendedStyles: distinctBorder,
  },
}

function areaInBorderColor(
  { nodeBorderLinePattern, lineWidth }: ShapeFrame,
  path: Path,
): readonly DecorativeShape[] | undefined {
  // Without a border there is no area at all, while a border of width 0 still yields a shape, but
  // with an empty path.
  if (nodeBorderLinePattern === LinePattern.None) return undefined
  return [{ kind: 'fill', path: lineWidth === 0 ? [] : path, colorSource: 'borderLineColor' }]
}

function stripWidth({ lineWidth }: ShapeSetting): number {
  return 2 + lineWidth / 2
}

function stripPath(frame: ShapeFrame): Path {
  const { left, top, bottom, lineWidth, borderOpacity } = frame
  // The border line is centered on the edges of the frame, so half its width to either side gives
  // its outer and inner edge.
  const half = lineWidth / 2
  // Reaches into the border, so that no gap shows between the two; where they are translucent, the overlap would.
  const overlap = borderOpacity === 1 ? 0.1 : 0
  const end = left + stripWidth(frame) + CORNER_RADIUS + overlap
  // With a line width of 2 and a translucent border, the strip reaches from left - 1 to left + 4.
  const inner = left + 2 + lineWidth + overlap
  const outer = left - half
  const upper = top + CORNER_RADIUS
  const lower = bottom - CORNER_RADIUS
  // Runs up along the inner edge and back down along the outer one, which is why the outer corners
  // are arcs in the opposite sense.
  return closedOutlineFrom(
    [end, bottom - half],
    arcTo(inner, lower),
    lineTo(inner, upper),
    arcTo(end, top + half),
    lineTo(end, top - half),
    counterArcTo(outer, upper + half),
    lineTo(outer, lower - half),
    counterArcTo(end, bottom + half),
  )
}

function shadowDepth({ primaryClass }: ShapeSetting): number {
  return primaryClass === TopicClass.CentralTopic ? 3 : 2
}

/** A band along the right and the lower edge, which widens from the border's line to the whole shadow. */
function shadowPath(frame: ShapeFrame): Path {
  const { left, top, right, bottom, lineWidth } = frame
  const half = lineWidth / 2
  const depth = shadowDepth(frame)
  const upper = top + CORNER_RADIUS
  const lower = bottom - CORNER_RADIUS - depth
  const start = left + CORNER_RADIUS
  const end = right - CORNER_RADIUS - depth
  // With a depth of 2 and a line width of 2, the band reaches from right - 4 to right + 1 here,
  // but is only 2 wide where it meets the border line.
  const innerRight = right - depth - lineWidth
  const innerBottom = bottom - depth - lineWidth
  // Follows the inner edge from the upper right to the lower left, then returns along the outer
  // edge with the arcs reversed.
  return closedOutlineFrom(
    [end - half, top + half],
    arcTo(innerRight, upper),
    lineTo(innerRight, lower - half),
    arcTo(end - half, innerBottom),
    lineTo(start, innerBottom),
    arcTo(left + half, lower - half),
    lineTo(left - half, lower - half),
    counterArcTo(start, bottom + half),
    lineTo(end, bottom + half),
    counterArcTo(right + half, lower),
    lineTo(right + half, upper),
    counterArcTo(end - half, top - half),
  )
}
