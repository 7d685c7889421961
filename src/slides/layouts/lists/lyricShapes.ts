/*
 * Draws the two shapes that go with a lyric list, the arrow in one of three styles and the line
 * under the parent's title. Both are made at the origin, and the layout moves them into place. The
 * default arrow is computed from the size that the metrics give, while the other two are fixed
 * drawings with a viewport of their own.
 */
import type { Size } from '../../../basics/geometry/size'
import { makeShapeBox } from '../../boxes/boxMakers'
import type { LayoutContext } from '../../boxes/layoutContext'
import type { ShapeBox } from '../../records/box'
import { arrowBoxId, primaryIndicatorBoxId } from '../../records/boxIds'
import { pathData } from '../../text/svgMarkup'

type ArrowDrawing = Pick<ShapeBox, 'shapePath' | 'clipPath' | 'viewport' | 'preserveAspectRatio'>

const LYRIC_ARROW_SHAPES = {
  default: makeDefaultLyricArrowShape,
  innocence: makeInnocenceLyricArrowShape,
  'hand-drawn': makeHandDrawnLyricArrowShape,
}

export function makeLyricArrowShape(context: LayoutContext): ShapeBox {
  const { slide, metrics } = context
  const bounds = { width: metrics.lyricListSlideArrowWidth, height: metrics.lyricListSlideArrowHeight }
  // Every style is called with the size and the radius, though the fixed drawings ignore them. A
  // slide without a style gets the default.
  const drawing = LYRIC_ARROW_SHAPES[slide.lyricArrowShapeStyle ?? 'default'](
    bounds,
    metrics.lyricListSlideArrowCornerRadius,
  )
  return makeShapeBox(context, { id: arrowBoxId(slide.topicId), roles: ['arrow'], bounds, ...drawing })
}

/** A triangle with a round tip. */
function makeDefaultLyricArrowShape({ width: w, height: h }: Size, r: number): ArrowDrawing {
  // The point on the slanted edge at r above the middle, where the curve takes over. With w and h
  // of 40 and r of 4 it is 40 × (1 - 8 / 40) = 32, at a height of 16. A radius above h / 2 would
  // make it negative.
  const neck = w * (1 - (2 * r) / h)
  return {
    shapePath: pathData`M0 0L${neck} ${h / 2 - r}C${w - r} ${(h - r) / 2} ${w - r} ${(h + r) / 2} ${neck} ${h / 2 + r}L0 ${h}Z`,
  }
}

function makeInnocenceLyricArrowShape(): ArrowDrawing {
  return {
    shapePath:
      'M34.8116 12.3787C38.9332 14.0811 38.9332 19.9189 34.8116 21.6213L6.90881 33.1464C3.61727 34.5059 -1.48996e-06 32.0863 -1.33429e-06 28.5251L-3.2674e-07 5.47494C-1.71072e-07 1.91367 3.61726 -0.505916 6.9088 0.853634L34.8116 12.3787Z',
    viewport: { x: 0, y: 0, width: 38, height: 34 },
  }
}

/** A broad stroke, clipped to an arrow, so that it can be drawn from its tail to its tip. */
function makeHandDrawnLyricArrowShape(): ArrowDrawing {
  // The line runs at half the viewport's height and from 0 to 86, while the clip spans 2 to 84, so
  // both ends of the stroke lie outside the arrow.
  return {
    shapePath: 'M0 31L86 31',
    clipPath: 'M33.5123 45.6122V58L84 28.7658L33.5123 3V18.8555H2L2.21006 45.6122H33.5123Z',
    viewport: { x: 0, y: 0, width: 86, height: 62 },
    preserveAspectRatio: 'xMidYMid slice',
  }
}

export function makeLyricListUnderline(context: LayoutContext, width: number): ShapeBox {
  // The box is as high as the line is wide and the path runs through its middle, at 2 for a line
  // of 4, so the stroke fills the box exactly.
  const height = context.metrics.lyricListSlideParentTopicIndicatorLineWidth
  return makeShapeBox(context, {
    id: primaryIndicatorBoxId(context.slide.topicId),
    roles: ['primaryIndicator'],
    bounds: { width, height },
    shapePath: pathData`M0 ${height / 2}L${width} ${height / 2}Z`,
  })
}
