/*
 * Describes three six-sided shapes by the room they leave around the content and the lines they
 * draw in the resulting frame. Paddings come first and depend on the content; the outline then
 * derives its points or bulges from the finished frame. The two shapes with peaks above and below
 * share one padding rule and have a simpler border for drawing by hand.
 */
import { concatInsets, type Insets, insetsOf } from '../../basics/geometry/insets'
import { TopicShapeClass } from '../../toolkit/vocabulary/shapeIds'
import { closedOutlineFrom, cornerCutPoints, curveTo, lineTo, polygon, softPolygon } from './frame/outlines'
import type { ShapeSetting, TopicNodeShapeTable } from './frame/topicNodeShape'

/** Boxes with two sides that come to a point or bulge. */
export const hexagons: TopicNodeShapeTable = {
  // The points are at the left and at the right.
  [TopicShapeClass.HorizontalHexagon]: {
    // Content 70 wide gets 10 on each side, plus the border. The frame is then 90 wide without a
    // border, and the ninth taken as `depth` below is 10 again, so the slanted sides end where the
    // content begins.
    paddings: ({ contentSize, basePaddings, lineWidth }) => {
      // A few letters alone would touch the border.
      const beside = Math.max(contentSize.width / 7, 3) + lineWidth
      const { top, bottom } = basePaddings
      return { left: beside, top: lineWidth + 4 + top, right: beside, bottom: lineWidth + 4 + bottom }
    },
    outline: ({ left, top, right, bottom }) => {
      const middle = (top + bottom) / 2
      const depth = (right - left) / 9
      return {
        path: polygon(
          [left, middle],
          [left + depth, top],
          [right - depth, top],
          [right, middle],
          [right - depth, bottom],
          [left + depth, bottom],
        ),
      }
    },
    // Reverses the paddings: a node 92 wide with a border of 1 leaves 90 * 7 / 9 = 70. This is
    // exact from a content width of 21 on, where the minimum of 3 no longer counts.
    contentWidth: ({ targetNodeWidth, lineWidth }) => ((targetNodeWidth - 2 * lineWidth) * 7) / 9,
  },

  // The points are above and below.
  [TopicShapeClass.VerticalHexagon]: {
    paddings: setting => paddingsBelowPeaks(setting, 0.3),
    outline: ({ left, top, right, bottom, isBorderHandDrawn }) => {
      // The second limit keeps the sides flat: in a frame 100 wide, a peak rises at most 20 over
      // the 50 to the middle.
      const peak = Math.min((bottom - top) / 6, 0.2 * (right - left))
      // A pen makes the peaks flatter.
      const flattening = isBorderHandDrawn ? peak / 2 : 0
      const middle = (left + right) / 2
      const corners = [
        [left, top + peak],
        [middle, top + flattening],
        [right, top + peak],
        [right, bottom - peak],
        [middle, bottom - flattening],
        [left, bottom - peak],
      ] as const
      // `openJoints` counts the segments of the plain polygon; `softPolygon` would add a curve at
      // each corner and shift the numbers.
      return { path: isBorderHandDrawn ? polygon(...corners) : softPolygon(corners, 4) }
    },
    handDrawn: { openJoints: [0, 1, 2, 3] },
  },

  // The upper and the lower side bulge.
  [TopicShapeClass.RoundedHexagon]: {
    paddings: setting => paddingsBelowPeaks(setting, 0.25),
    outline: ({ left, top, right, bottom, isBorderHandDrawn }) => {
      // The corners lie half a bulge inside the frame and the control points half a bulge outside.
      // A quadratic curve between sharp corners then just touches the edge: with a bulge of 20 and
      // `top` at 0, its middle is at 10 / 4 - 10 / 2 + 10 / 4 = 0.
      const bulge = Math.min((bottom - top) / 3, 0.2 * (right - left))
      const topLeft = { x: left, y: top + bulge / 2 }
      const topRight = { x: right, y: top + bulge / 2 }
      const bottomRight = { x: right, y: bottom - bulge / 2 }
      const bottomLeft = { x: left, y: bottom - bulge / 2 }
      // The control points of the two curved sides.
      const above = { x: (left + right) / 2, y: top - bulge / 2 }
      const below = { x: above.x, y: bottom + bulge / 2 }

      const radius = 5
      // The corner is cut towards the control point, not towards the next corner, because the
      // curved side leaves in that direction; so the rounding runs into it without a kink.
      const [start, afterTopLeft] = cornerCutPoints(bottomLeft, topLeft, above, radius)
      const [beforeTopRight, afterTopRight] = cornerCutPoints(above, topRight, bottomRight, radius)
      const [beforeBottomRight, afterBottomRight] = cornerCutPoints(topRight, bottomRight, below, radius)
      // `end` lies on the left side, and closing the path draws the rest of that side up to
      // `start`.
      const [beforeBottomLeft, end] = cornerCutPoints(below, bottomLeft, topLeft, radius)
      return {
        path: closedOutlineFrom(
          [start.x, start.y],
          curveTo(topLeft, afterTopLeft),
          curveTo(above, beforeTopRight),
          curveTo(topRight, afterTopRight),
          lineTo(beforeBottomRight.x, beforeBottomRight.y),
          curveTo(bottomRight, afterBottomRight),
          curveTo(below, beforeBottomLeft),
          curveTo(bottomLeft, end),
        ),
        // With sharp corners.
        ...(isBorderHandDrawn && {
          borderPath: closedOutlineFrom(
            [topLeft.x, topLeft.y],
            curveTo(above, topRight),
            lineTo(bottomRight.x, bottomRight.y),
            curveTo(below, bottomLeft),
          ),
        }),
      }
    },
    handDrawn: { openJoints: [0, 1, 2, 3] },
  },
}

/** Room for peaks that are a part of the content's height, but not too steep. */
function paddingsBelowPeaks({ contentSize, basePaddings, lineWidth }: ShapeSetting, heightRatio: number): Insets {
  // Content of 100 by 40 with a ratio of 0.3 and a border of 1 gives 12 + 1 = 13; narrow content
  // of 10 by 100 is held to 2 + 1 = 3.
  const peak = Math.min(heightRatio * contentSize.height, 0.2 * contentSize.width) + lineWidth
  const { top, bottom } = basePaddings
  return concatInsets(basePaddings, insetsOf(lineWidth, Math.max(top, peak), lineWidth, Math.max(bottom, peak)))
}
