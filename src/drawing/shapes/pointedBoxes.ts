/*
 * Builds boxes that have a point, a notch or an arrow head at one end. `paddings` reserves room
 * for that end beside the content, and `outline` draws it into the resulting frame. Neither hands
 * its measures to the other: both call the same helpers, so a formula changed in only one of them
 * would let the content run into the border. The compact shapes take the length from the content's
 * height and cap it, while the plain bookmark keeps a fixed notch angle.
 */
import { concatInsets, type Insets, insetsOf } from '../../basics/geometry/insets'
import type { Path } from '../../basics/geometry/path'
import { radiansFromDegrees } from '../../basics/geometry/vector'
import { TopicShapeClass } from '../../toolkit/vocabulary/shapeIds'
import { patchContentToAspectRatio } from './frame/aspectFitting'
import { contentWidthBySearch } from './frame/contentWidth'
import { polygon } from './frame/outlines'
import {
  borderAndBasePaddings,
  type ShapeFrame,
  type ShapeOutline,
  type ShapeSetting,
  type TopicNodeShape,
  type TopicNodeShapeTable,
} from './frame/topicNodeShape'

/** Ribbons, flags and arrows. */
export const pointedBoxes: TopicNodeShapeTable = {
  // A ribbon with a notch at its left end.
  [TopicShapeClass.Bookmark]: {
    paddings: ({ contentSize, basePaddings, lineWidth }) => {
      const { insets, height } = patchContentToAspectRatio(contentSize, basePaddings, 1.5)
      // The slanted border reaches further sideways than half a line. For a height of 48 and a
      // line width of 2, the notch is 25 / tan 40° ≈ 29.8 deep and the border adds 1 / sin 40° ≈
      // 1.6.
      const notch = notchDepth(height + lineWidth) + lineWidth / 2 / Math.sin(NOTCH_ANGLE)
      return concatInsets(insets, insetsOf(notch + cornerLength(lineWidth), lineWidth, lineWidth, lineWidth))
    },
    outline: frame => {
      // Replaces the frame's own left, because the border's sharp tips stick out further than half
      // a line: about 2.7 at a line width of 2. Starting there keeps them inside the node.
      const left = cornerLength(frame.lineWidth)
      return { path: notchedBox({ ...frame, left }, notchDepth(frame.bottom - frame.top)) }
    },
    contentWidth: contentWidthBySearch,
  },

  [TopicShapeClass.BookmarkCompact]: compactBox('left', frame => {
    const { left, right, top, bottom, width, height } = frame
    // Also the place where lines from the left connect, since the outline has no edge at the
    // middle of its left side, only the inner corner of the notch.
    const notch = pointLength(frame)
    return {
      path: notchedBox(frame, notch),
      preferredConnectionPoints: {
        left: { x: left + notch, y: height / 2 },
        right: { x: right, y: height / 2 },
        up: { x: width / 2, y: top },
        down: { x: width / 2, y: bottom },
      },
    }
  }),

  [TopicShapeClass.Flag]: compactBox('left', frame => ({ path: pointedBox(frame, 'left') })),
  [TopicShapeClass.LabelCompact]: compactBox('right', frame => ({ path: pointedBox(frame, 'right') })),
  [TopicShapeClass.LeftArrowCompact]: compactArrow('left'),
  [TopicShapeClass.RightArrowCompact]: compactArrow('right'),
}

type Side = 'left' | 'right'

const atSide = (side: Side, room: number): Insets =>
  side === 'left' ? insetsOf(room, 0, 0, 0) : insetsOf(0, 0, room, 0)

/** A box whose point or notch stops growing with very high content. */
function compactBox(side: Side, outline: (frame: ShapeFrame) => ShapeOutline): TopicNodeShape {
  return {
    paddings: setting => concatInsets(borderAndBasePaddings(setting), atSide(side, pointLength(setting))),
    // The shape's own outline is spread last, so it can replace the anchor points set before it.
    outline: frame => ({ ...aimingAtMiddle(frame), ...outline(frame) }),
    contentWidth: contentWidthBySearch,
    isNodeShapeProportional: true,
  }
}

function pointLength({ contentSize }: ShapeSetting): number {
  // Content 60 high gives 30, and from 200 on the result stays at 100. Base paddings don't count,
  // so `paddings` and `outline` get the same value.
  return Math.min(contentSize.height / 2, 100)
}

/** Lines aim at the middle of the whole node, not at that of its content. */
function aimingAtMiddle({ width, height }: ShapeFrame): Partial<ShapeOutline> {
  const middle = { x: width / 2, y: height / 2 }
  return { preferredAnchorPoint: middle, preferredConnectiveAnchorPoint: middle }
}

/** Of the edges of a notch, against the horizontal. */
const NOTCH_ANGLE = radiansFromDegrees(40)

function notchDepth(height: number): number {
  return height / 2 / Math.tan(NOTCH_ANGLE)
}

/** How far the border reaches beyond the sharp corners beside a notch. */
function cornerLength(lineWidth: number): number {
  return lineWidth / 2 / Math.tan(NOTCH_ANGLE / 2)
}

type Box = Pick<ShapeFrame, 'left' | 'top' | 'right' | 'bottom'>

function notchedBox({ left, top, right, bottom }: Box, notch: number): Path {
  return polygon([left, top], [right, top], [right, bottom], [left, bottom], [left + notch, (top + bottom) / 2])
}

/** The end of a box at its point, the other one, and the direction from the point to there. */
function endsOf(
  { left, right }: Box,
  side: Side,
): { readonly tip: number; readonly back: number; readonly inwards: number } {
  return side === 'left' ? { tip: left, back: right, inwards: 1 } : { tip: right, back: left, inwards: -1 }
}

function pointedBox(frame: ShapeFrame, side: Side): Path {
  const { top, bottom } = frame
  const { tip, back, inwards } = endsOf(frame, side)
  // The sign lets one formula serve both sides: a length of 30 puts the neck at left + 30 or at
  // right - 30. The corners below run clockwise for a left point and the other way for a right
  // one.
  const neck = tip + inwards * pointLength(frame)
  return polygon([tip, (top + bottom) / 2], [neck, top], [back, top], [back, bottom], [neck, bottom])
}

/** A shaft around the content, with a head that is higher. */
function compactArrow(side: Side): TopicNodeShape {
  // Content 40 high gives a ledge of 10 and a head 60 high and 30 long. At 240 both caps apply,
  // with a ledge of 50 and a length of 100.
  const measuresOf = ({ contentSize: { height } }: ShapeSetting) => {
    const ledge = Math.min(height / 4, 50)
    const headHeight = height + 2 * ledge
    return { ledge, headHeight, headLength: Math.min(headHeight / 2, 100) }
  }
  return {
    paddings: setting => {
      const { ledge, headHeight, headLength } = measuresOf(setting)
      // The content reaches into the head, up to its sloping edges.
      const besideContent = headLength * (1 - (ledge + setting.basePaddings.top) / (headHeight / 2))
      return concatInsets(borderAndBasePaddings(setting), insetsOf(0, ledge), atSide(side, besideContent))
    },
    outline: frame => {
      const { top, bottom } = frame
      const { ledge, headLength } = measuresOf(frame)
      const { tip, back, inwards } = endsOf(frame, side)
      const neck = tip + inwards * headLength
      return {
        path: polygon(
          [tip, (top + bottom) / 2],
          [neck, top],
          [neck, top + ledge],
          [back, top + ledge],
          [back, bottom - ledge],
          [neck, bottom - ledge],
          [neck, bottom],
        ),
        ...aimingAtMiddle(frame),
      }
    },
    contentWidth: contentWidthBySearch,
    isNodeShapeProportional: true,
  }
}
