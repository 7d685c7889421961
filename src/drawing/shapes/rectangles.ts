/*
 * Builds the plain rectangular shapes, the underlined ones, a sheet with a folded corner and a
 * pair of stacked sheets. `paddings` makes room for the lines or folds, and `outline` places them
 * with the same small helpers, which depend on the line width and, for the fold, on the content.
 * Coordinates such as `left` and `bottom` are used for the border's centre line, while 0, `width`
 * and `height` span the whole node. Mixing them up shifts a line by half its width.
 */
import { concatInsets, type Insets, insetsOf } from '../../basics/geometry/insets'
import { pathForRect, pathForRoundedRect } from '../../basics/geometry/path'
import { TopicShapeClass } from '../../toolkit/vocabulary/shapeIds'
import { polygon, polyline } from './frame/outlines'
import { borderWithoutFill, visibleBorder } from './frame/recommendedStyles'
import {
  borderAndBasePaddings,
  borderRectOf,
  type ShapeSetting,
  type TopicNodeShapeTable,
} from './frame/topicNodeShape'

export const CORNER_RADIUS = 8

/** Boxes and lines with straight sides. */
export const rectangles: TopicNodeShapeTable = {
  [TopicShapeClass.Rect]: {
    paddings: borderAndBasePaddings,
    outline: frame => ({ path: pathForRect(borderRectOf(frame)) }),
    suitsCallouts: true,
  },

  [TopicShapeClass.RoundedRect]: {
    paddings: borderAndBasePaddings,
    outline: frame => ({ path: pathForRoundedRect(borderRectOf(frame), CORNER_RADIUS) }),
    reachesMinimumSize: true,
    suitsCallouts: true,
    handDrawn: { openJoints: [6], hasSmoothJoints: true },
  },

  [TopicShapeClass.Underline]: {
    paddings: ({ basePaddings, lineWidth }) => concatInsets(basePaddings, below(lineWidth)),
    // The background ends above the strip for the line, and the bounding expansion adds that strip
    // again. Lines connect at the ends of the underline rather than at half height.
    outline: ({ width, height, bottom, lineWidth, paddings, contentSize }) => ({
      path: pathForRect({ x: 0, y: 0, width, height: height - lineWidth }),
      borderPath: polyline([0, bottom], [width, bottom]),
      preferredAnchorPoint: { x: paddings.left + contentSize.width / 2, y: bottom },
      preferredConnectionPoints: { left: { x: 0, y: bottom }, right: { x: width, y: bottom } },
      boundingPathExpansion: below(lineWidth),
    }),
    recommendedStyles: borderWithoutFill,
  },

  [TopicShapeClass.DoubleUnderline]: {
    paddings: ({ basePaddings, lineWidth }) =>
      concatInsets(basePaddings, below(2 * lineWidth + gapBetweenLines(lineWidth))),
    outline: ({ width, bottom, lineWidth }) => {
      // One line width plus the gap separates the centres of the lines, which leaves the gap
      // itself clear. With a line width of 2 that is 2 + 3 = 5.
      const upper = bottom - gapBetweenLines(lineWidth) - lineWidth
      return {
        path: pathForRect({ x: 0, y: 0, width, height: bottom }),
        borderPath: [...polyline([0, bottom], [width, bottom]), ...polyline([0, upper], [width, upper])],
        preferredAnchorPoint: { x: width / 2, y: bottom },
        preferredConnectionPoints: { left: { x: 0, y: bottom }, right: { x: width, y: bottom } },
        boundingPathExpansion: below(2 * lineWidth + gapBetweenLines(lineWidth)),
      }
    },
    recommendedStyles: borderWithoutFill,
  },

  // The top right corner is folded over.
  [TopicShapeClass.SingleBreakAngle]: {
    paddings: setting => concatInsets(borderAndBasePaddings(setting), insetsOf(0, roomAboveFold(setting), 0, 0)),
    outline: ({ left, top, right, bottom, ...setting }) => {
      // The remaining properties still hold the content size, base paddings and line width that
      // the fold is measured from. `paddings` measures it from the same values.
      const fold = foldSize(setting)
      return {
        path: [
          ...polygon([left, top], [right - fold, top], [right, top + fold], [right, bottom], [left, bottom]),
          ...polyline([right - fold, top], [right - fold, top + fold], [right, top + fold]),
        ],
      }
    },
    recommendedStyles: visibleBorder,
  },

  // A second sheet shows below and to the right of the first.
  [TopicShapeClass.Stack]: {
    paddings: ({ basePaddings, lineWidth }) =>
      concatInsets(basePaddings, insetsOf(lineWidth, lineWidth, sheetOffset(lineWidth), sheetOffset(lineWidth))),
    outline: ({ left, top, right, bottom, width, height, lineWidth }) => {
      // From the node's edge to the centre of the front border, hence half a line less than the
      // padding. At a line width of 2 and a width of 100, the padding is 7.5 and the front sheet
      // ends at 93.5.
      const offset = sheetOffset(lineWidth) - lineWidth / 2
      const frontRight = width - offset
      const frontBottom = height - offset
      const front = polygon([left, top], [frontRight, top], [frontRight, frontBottom], [left, frontBottom])
      // Only the strip that shows beside the front sheet, shaped like an L. Its inner edges run
      // along the front's border, so no line crosses the content.
      const back = polygon(
        [frontRight, offset],
        [right, offset],
        [right, bottom],
        [offset, bottom],
        [offset, frontBottom],
        [frontRight, frontBottom],
      )
      return {
        path: front,
        borderPath: [...front, ...back],
        decorativeShapes: [{ kind: 'stroke', path: back, colorSource: 'borderLineColor' }],
        connectiveBoundingPath: polygon(
          [left, top],
          [frontRight, top],
          [frontRight, offset],
          [right, offset],
          [right, bottom],
          [offset, bottom],
          [offset, frontBottom],
          [left, frontBottom],
        ),
      }
    },
    recommendedStyles: visibleBorder,
  },
}

const below = (bottom: number): Insets => insetsOf(0, 0, 0, bottom)

/** Thin lines stand further apart. */
function gapBetweenLines(lineWidth: number): number {
  // Widths of 1, 2 and 4 give gaps of 4, 3 and 2.5. Zero needs its own case because of the
  // division.
  return lineWidth === 0 ? 2 : 2 + 2 / lineWidth
}

/** From the inner edge of the front sheet's border to the outer edge of the back sheet's. */
function sheetOffset(lineWidth: number): number {
  // At a line width of 2 this is 4 for the two borders plus a gap of 3.5.
  return 2 * lineWidth + (lineWidth === 0 ? 2 : 2 + 3 / lineWidth)
}

function foldSize({ contentSize, basePaddings, lineWidth }: ShapeSetting): number {
  // Measured between the centres of opposite borders, hence one line width. The room above the
  // fold is left out, as it depends on the fold's size in turn.
  const width = contentSize.width + basePaddings.left + basePaddings.right + lineWidth
  const height = contentSize.height + basePaddings.top + basePaddings.bottom + lineWidth
  return Math.min(20, width / 5, height / 5)
}

/** A part of the fold, but enough to keep the text below it. */
function roomAboveFold(setting: ShapeSetting): number {
  const fold = foldSize(setting)
  // Together with the base padding this is never less than the fold. For a fold of 20, a top
  // padding of 6 gets 14 more, while one of 12 still gets 12.
  return Math.max(0.6 * fold, fold - setting.basePaddings.top)
}
