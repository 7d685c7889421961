/*
 * Builds flowchart boxes whose outline needs extra room on some sides, for a slanted top, side
 * panels, a lid or a round end. `paddings` reserves that room from the content's size, and
 * `outline` later finds its measures again from the frame. The panel and lid helpers read only
 * values that both steps share, so the drawing matches the reserved room. Shapes with inner lines
 * draw them as part of a visible border, and otherwise split the background into parts with gaps.
 */
import { concatInsets, insetsOf } from '../../basics/geometry/insets'
import { pathForOval, pathForRect } from '../../basics/geometry/path'
import { radiansFromDegrees } from '../../basics/geometry/vector'
import { TopicShapeClass } from '../../toolkit/vocabulary/shapeIds'
import { contentWidthInsideBorder } from './frame/contentWidth'
import {
  arcTo,
  closedOutlineFrom,
  counterArcTo,
  lineTo,
  outlineFrom,
  polyline,
  softeningOf,
  softPolygon,
} from './frame/outlines'
import { distinctBorder } from './frame/recommendedStyles'
import {
  borderAndBasePaddings,
  borderRectOf,
  isBorderVisible,
  type ShapeSetting,
  type TopicNodeShapeTable,
} from './frame/topicNodeShape'

/** Boxes that stand for the steps of a flowchart. */
export const processes: TopicNodeShapeTable = {
  // The upper side rises to the right.
  [TopicShapeClass.ManualInput]: {
    paddings: setting => {
      // The slope is fixed at 10 degrees, so wide content needs more room: a width of 100 gives a
      // rise of about 17.6.
      const rise = Math.tan(radiansFromDegrees(10)) * setting.contentSize.width
      return concatInsets(borderAndBasePaddings(setting), insetsOf(0, rise, 0, 0))
    },
    outline: frame => {
      const { left, top, right, bottom, paddings, basePaddings } = frame
      // Reads the rise back from the paddings instead of computing it again. Without the base
      // padding, what is left of the top padding is the rise and the border's share.
      const upperLeft = top + paddings.top - basePaddings.top
      return {
        path: softPolygon(
          [
            [left, upperLeft],
            [right, top],
            [right, bottom],
            [left, bottom],
          ],
          softeningOf(frame),
        ),
      }
    },
    reachesMinimumSize: true,
    suitsCallouts: true,
    preferredBranchConnectionTarget: 'border-path',
  },

  // A narrow panel at each side.
  [TopicShapeClass.PredefinedProcess]: {
    paddings: setting => concatInsets(borderAndBasePaddings(setting), insetsOf(panelWidth(setting), 0)),
    outline: frame => {
      const { left, top, right, bottom, lineWidth } = frame
      const rect = borderRectOf(frame)
      const panel = panelWidth(frame)
      if (isBorderVisible(frame)) {
        // The dividers go into the border path only, so the background stays one plain rectangle.
        const divider = (x: number) => polyline([x, top], [x, bottom])
        const path = pathForRect(rect)
        return { path, borderPath: [...path, ...divider(left + panel), ...divider(right - panel)] }
      }
      // Without a border, gaps divide the panels from the middle.
      const part = (x: number, end: number) => pathForRect({ ...rect, x, width: end - x })
      // The gap is one line width, centred where the divider would be. From 0 to 100 with a line
      // width of 2 and panels of 18, the parts are 0 to 17, 19 to 81 and 83 to 100.
      const halfGap = lineWidth / 2
      return {
        path: [
          ...part(left, left + panel - halfGap),
          ...part(left + panel + halfGap, right - panel - halfGap),
          ...part(right - panel + halfGap, right),
        ],
      }
    },
    contentWidth: contentWidthInsideBorder,
    suitsCallouts: true,
    recommendedStyles: distinctBorder,
  },

  // A cylinder.
  [TopicShapeClass.Database]: {
    paddings: setting => {
      // Content 160 wide gives a lid radius of 20. The front of the lid dips to twice that, so 40
      // and half a line go above the content, and 20 below for the curved bottom.
      const lid = lidRadius(setting)
      return concatInsets(borderAndBasePaddings(setting), insetsOf(0, 2 * lid + setting.lineWidth / 2, 0, lid))
    },
    outline: frame => {
      const lid = lidRadius(frame)
      const { left, top, right, bottom, lineWidth } = frame
      const middle = (left + right) / 2
      if (isBorderVisible(frame)) {
        const path = closedOutlineFrom(
          [left, top + lid],
          arcTo(middle, top),
          arcTo(right, top + lid),
          lineTo(right, bottom - lid),
          arcTo(middle, bottom),
          arcTo(left, bottom - lid),
        )
        // The lower half of the lid's ellipse. It lies inside the body, so it belongs to the
        // border but not to the filled path.
        const frontOfLid = outlineFrom(
          [left, top + lid],
          counterArcTo(middle, top + 2 * lid),
          counterArcTo(right, top + lid),
        )
        return { path, borderPath: [...path, ...frontOfLid] }
      }
      // Without a border, a gap divides the lid from the body, and both fill the frame.
      const { width, height } = frame
      // The body's upper edge has the same curve as the lid's front, only lower. With a top of 1,
      // a line width of 2 and a lid radius of 20 it starts at 22, which is 2 below the lid's
      // middle at 20.
      const bodyTop = top + lid + lineWidth / 2
      return {
        path: [
          ...pathForOval({ x: middle, y: lid }, width / 2, lid),
          ...closedOutlineFrom(
            [0, bodyTop],
            counterArcTo(middle, bodyTop + lid),
            counterArcTo(width, bodyTop),
            lineTo(width, height - lid),
            arcTo(middle, height),
            arcTo(0, height - lid),
          ),
        ],
      }
    },
    reachesMinimumSize: true,
    suitsCallouts: true,
    recommendedStyles: distinctBorder,
  },

  // The right end is round.
  [TopicShapeClass.Delay]: {
    paddings: setting => {
      const radius = setting.contentSize.height / 2
      // How far the half circle has opened at the content's upper corner. A radius of 25 and a top
      // padding of 5 give √(625 - 400) = 15, so 10 more are needed at the right. The 0 guards the
      // root when the padding exceeds the content's height.
      const besideCorner = Math.sqrt(Math.max(0, radius ** 2 - (radius - setting.basePaddings.top) ** 2))
      return concatInsets(borderAndBasePaddings(setting), insetsOf(0, 0, radius - besideCorner, 0))
    },
    outline: ({ left, top, right, bottom }) => {
      const halfHeight = (bottom - top) / 2
      // In a frame narrower than half its height the end becomes a flatter half ellipse instead of
      // crossing the left side.
      const end = Math.min(halfHeight, right - left)
      // The corners get only what the round end leaves: 35 wide and 60 high means an end of 30 and
      // corners of 5.
      const corner = Math.min(8, halfHeight, right - left - end)
      return {
        path: closedOutlineFrom(
          [left, top + corner],
          arcTo(left + corner, top),
          lineTo(right - end, top),
          arcTo(right, top + halfHeight),
          arcTo(right - end, bottom),
          lineTo(left + corner, bottom),
          arcTo(left, bottom - corner),
        ),
      }
    },
    reachesMinimumSize: true,
    suitsCallouts: true,
  },
}

function panelWidth({ lineWidth }: ShapeSetting): number {
  return 16 + lineWidth
}

/** Half the height of the ellipse that closes a cylinder. */
function lidRadius({ contentSize }: ShapeSetting): number {
  return contentSize.width / 8
}
