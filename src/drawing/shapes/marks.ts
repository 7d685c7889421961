/*
 * Builds shapes whose border is a set of separate marks beside the content instead of a closed
 * outline. Each entry hands `marksBeside` the room around the content, the margin outside the
 * marks and a function that draws them. The margins are added to the paddings and later taken off
 * the frame again, so `draw` gets a box that holds the content with the entry's own paddings.
 * Where an entry limits the height of its marks, `roomAbove` and `markHeight` must get the same
 * least height.
 */
import { concatInsets, type Insets, inset, insetsOf, zeroInsets } from '../../basics/geometry/insets'
import { type Path, pathForOval, pathForRect } from '../../basics/geometry/path'
import type { Point } from '../../basics/geometry/point'
import { bottomOf, centerOf, leftOf, type Rect, rightOf, topOf } from '../../basics/geometry/rect'
import { clamp } from '../../basics/numbers'
import { TopicShapeClass } from '../../toolkit/vocabulary/shapeIds'
import { curveTo, lineTo, outlineFrom, polyline } from './frame/outlines'
import { borderWithoutFill } from './frame/recommendedStyles'
import type { ShapeSetting, TopicNodeShape, TopicNodeShapeTable } from './frame/topicNodeShape'

/** Quotes and brackets beside the content. The background fills the whole frame. */
export const marks: TopicNodeShapeTable = {
  [TopicShapeClass.SingleBookQuote]: marksBeside({
    // The line width has no part in this, as the margins account for it. A base padding of 12
    // gives 6 + 34 = 40, of which the chevron takes 18.
    paddings: setting => insetsOf(setting.basePaddings.left / 2 + 34, roomAbove(setting, 30)),
    margins: lineWidth => insetsOf(4 + lineWidth / 2, lineWidth / 2),
    draw: box => {
      const height = markHeight(box, 30)
      return [...chevron(leftOf(box), 18, box, height), ...chevron(rightOf(box), -18, box, height)]
    },
  }),

  [TopicShapeClass.CurlyBracket]: {
    ...marksBeside({
      // With a line width of 2 a brace is 2 * 5 + 3.4 = 13.4 wide, so its ends stop where the base
      // padding begins.
      paddings: ({ basePaddings, lineWidth }) => concatInsets(basePaddings, insetsOf(braceWidth(lineWidth), lineWidth)),
      margins: lineWidth => insetsOf(4, 4 + lineWidth / 2),
      draw: (box, lineWidth) => [...brace(box, -1, lineWidth), ...brace(box, 1, lineWidth)],
    }),
    // Thick braces come on top of the width that is asked for.
    contentWidth: ({ targetNodeWidth, basePaddings, lineWidth }) =>
      targetNodeWidth - 2 * (10 + basePaddings.left + lineWidth / 2 + 4),
    handDrawn: { hasSmoothJoints: true },
  },

  [TopicShapeClass.DoubleQuote]: {
    ...marksBeside({
      paddings: ({ basePaddings, lineWidth }) => concatInsets(basePaddings, insetsOf(6 + 4 * lineWidth, 2 * lineWidth)),
      margins: lineWidth => insetsOf(2 * lineWidth + 4, 0),
      draw: (box, lineWidth) => {
        // The left pair sits one line width below the middle and the right pair one above it. With
        // the tails reversed too, each pair is the other one turned half around the centre of the
        // box.
        const { y } = centerOf(box)
        return [
          ...quoteMark({ x: leftOf(box), y: y + lineWidth }, 1, lineWidth),
          ...quoteMark({ x: leftOf(box) + 3 * lineWidth, y: y + lineWidth }, 1, lineWidth),
          ...quoteMark({ x: rightOf(box), y: y - lineWidth }, -1, lineWidth),
          ...quoteMark({ x: rightOf(box) - 3 * lineWidth, y: y - lineWidth }, -1, lineWidth),
        ]
      },
    }),
    handDrawn: { isDrawnOnce: true },
  },

  [TopicShapeClass.DoubleBookQuote]: marksBeside({
    paddings: setting => insetsOf(setting.basePaddings.left + 28 + 2 * setting.lineWidth, roomAbove(setting, 40)),
    margins: lineWidth => insetsOf(4 + lineWidth / 2, lineWidth / 2),
    draw: (box, lineWidth) => {
      const height = markHeight(box, 40)
      // Thicker lines also move the two chevrons apart. At a line width of 2 the inner one points
      // at 6 from the edge and opens until 14.
      const distance = lineWidth + 4
      return [
        ...chevron(leftOf(box), 8, box, height),
        ...chevron(leftOf(box) + distance, 8, box, height),
        ...chevron(rightOf(box), -8, box, height),
        ...chevron(rightOf(box) - distance, -8, box, height),
      ]
    },
  }),

  [TopicShapeClass.RoundBracket]: {
    ...marksBeside({
      paddings: setting => insetsOf(setting.basePaddings.left / 2 + 12, roomAbove(setting, 50)),
      margins: lineWidth => insetsOf(4 + lineWidth / 2, lineWidth / 2),
      draw: box => {
        const half = markHeight(box, 50) / 2
        const { y } = centerOf(box)
        // The control point lies as far outside the edge as the ends lie inside it. A quadratic
        // curve then has its middle exactly on the edge, so the bracket stays within the box.
        const bracket = (edge: number, inwards: number): Path =>
          outlineFrom([edge + inwards, y - half], curveTo({ x: edge - inwards, y }, { x: edge + inwards, y: y + half }))
        return [...bracket(leftOf(box), 6), ...bracket(rightOf(box), -6)]
      },
    }),
    handDrawn: { isDrawnOnce: true },
  },

  [TopicShapeClass.SquareBracket]: marksBeside({
    paddings: setting => insetsOf(setting.basePaddings.left + 10, roomAbove(setting, 40)),
    margins: lineWidth => insetsOf(4 + lineWidth / 2),
    draw: box => {
      const top = topOf(box)
      const bottom = bottomOf(box)
      // These span the whole box and keep growing with high content, unlike marks that go through
      // `markHeight`. The arms of 10 fill the 10 that the paddings add at each side.
      const bracket = (edge: number, arm: number): Path =>
        polyline([edge + arm, top], [edge, top], [edge, bottom], [edge + arm, bottom])
      return [...bracket(leftOf(box), 10), ...bracket(rightOf(box), -10)]
    },
  }),

  // Two opposite corners.
  [TopicShapeClass.SquareQuote]: marksBeside({
    paddings: ({ basePaddings }) => concatInsets(basePaddings, insetsOf(15.11, 11.54)),
    margins: lineWidth => insetsOf(4 + lineWidth / 2),
    draw: box => {
      // The sign turns both arms: right and down from the upper left corner, left and up from the
      // lower right one. The horizontal arm is as long as the extra side padding, so the two
      // numbers belong together.
      const corner = (x: number, y: number, inwards: 1 | -1): Path =>
        polyline([x + 15.11 * inwards, y], [x, y], [x, y + 28.85 * inwards])
      return [...corner(leftOf(box), topOf(box), 1), ...corner(rightOf(box), bottomOf(box), -1)]
    },
  }),
}

interface Marks {
  /** The room between the content and the margins. */
  readonly paddings: (setting: ShapeSetting) => Insets
  /** Between the frame and the box that the marks reach to. */
  readonly margins: (lineWidth: number) => Insets
  /**
   * The result is used as the border only, never as the background. Half a line reaches outside
   * the box wherever a path runs along its edge, which the margins have to hold.
   */
  readonly draw: (box: Rect, lineWidth: number) => Path
}

function marksBeside({ paddings, margins, draw }: Marks): TopicNodeShape {
  return {
    // `outline` takes off the same margins, so both places need the same function and line width.
    // Otherwise the marks would move against the content.
    paddings: setting => concatInsets(paddings(setting), margins(setting.lineWidth)),
    outline: ({ width, height, lineWidth }) => {
      const frame = { x: 0, y: 0, width, height }
      return {
        path: pathForRect(frame),
        borderPath: draw(inset(frame, margins(lineWidth)), lineWidth),
        boundingPathExpansion: zeroInsets,
      }
    },
    recommendedStyles: borderWithoutFill,
    extrudesConnectionLineStart: true,
  }
}

/** The base padding, or as much as it takes to reach the least height. */
function roomAbove({ contentSize: { height }, basePaddings: { top, bottom } }: ShapeSetting, least: number): number {
  // Content 10 high with 5 above and below makes 20, short of 30, so the result is (30 - 10) / 2 =
  // 10. With 20 + 6 + 6 = 32 the base padding of 6 stays. The callers use the result above and
  // below the content.
  return height + top + bottom > least ? top : (least - height) / 2
}

function markHeight(box: Rect, least: number): number {
  // A box 60 high gets marks of 60, one of 200 gets marks of 90 around its middle.
  return clamp(box.height, least, 90)
}

/** An angle that points at `x` and opens over `depth`, to the left when that is negative. */
function chevron(x: number, depth: number, box: Rect, height: number): Path {
  const { y } = centerOf(box)
  return polyline([x + depth, y - height / 2], [x, y], [x + depth, y + height / 2])
}

/** Of the bends of a brace, and of the straight pieces at its ends. */
const bendOfBrace = (lineWidth: number): number => 4 + lineWidth / 2
const endOfBrace = (lineWidth: number): number => 2.4 + lineWidth / 2

function braceWidth(lineWidth: number): number {
  return 2 * bendOfBrace(lineWidth) + endOfBrace(lineWidth)
}

/**
 * The brace on the left (-1) or on the right (1) side of the box. Each half runs from its end to the tip in the middle:
 *
 *     ──╮  end
 *       │
 *       ╰─ tip
 */
function brace(box: Rect, side: -1 | 1, lineWidth: number): Path {
  const bend = bendOfBrace(lineWidth)
  const tip = { x: side < 0 ? leftOf(box) : rightOf(box), y: centerOf(box).y }
  // For a left brace with its tip at 5 and a line width of 2, the end is at 18.4, the straight
  // piece runs to 15 and the stem stands at 10.
  const end = tip.x - side * braceWidth(lineWidth)
  const stem = tip.x - side * bend
  const half = (y: number, towardsTip: -1 | 1): Path =>
    outlineFrom(
      [end, y],
      lineTo(end + side * endOfBrace(lineWidth), y),
      curveTo({ x: stem, y }, { x: stem, y: y + towardsTip * bend }),
      lineTo(stem, tip.y - towardsTip * bend),
      curveTo({ x: stem, y: tip.y }, tip),
    )
  return [...half(topOf(box), 1), ...half(bottomOf(box), -1)]
}

/** A dot with a tail that swings upwards, or turned half around (-1). */
function quoteMark(center: Point, turn: -1 | 1, lineWidth: number): Path {
  const start = { x: center.x - turn * 0.8 * lineWidth, y: center.y }
  // Offsets count in line widths and flip on both axes with `turn`, which makes the half turn.
  const fromStart = (x: number, y: number): Point => ({
    x: start.x + turn * x * lineWidth,
    y: start.y + turn * y * lineWidth,
  })
  // Stroked, the outer ring covers 0.3 to 1.3 line widths from the centre and the inner one 0 to
  // 1. Together they make a solid dot without needing a fill.
  return [
    ...pathForOval(center, 0.8 * lineWidth),
    ...pathForOval(center, lineWidth / 2),
    ...outlineFrom([start.x, start.y], curveTo(fromStart(-0.2, -2.4), fromStart(2, -3.4))),
  ]
}
