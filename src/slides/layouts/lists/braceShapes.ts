/*
 * Draws the strokes of the brace list: the brace in several styles, the brush stroke under the
 * parent and the lines beside or between subtopics. The slide's style picks a function from a
 * table, which turns the measures into an upper and a lower half, and these become two shape boxes
 * in one group. Paths are written in the coordinates of their own box or viewport, so the caller
 * can move the finished boxes without touching them.
 */
import type { Size } from '../../../basics/geometry/size'
import { makeGroupBox, makeShapeBox } from '../../boxes/boxMakers'
import type { LayoutContext } from '../../boxes/layoutContext'
import type { GroupBox, ShapeBox } from '../../records/box'
import {
  bottomCurlyBraceBoxId,
  curlyBraceBoxId,
  indicatorBoxId,
  primaryIndicatorBoxId,
  topCurlyBraceBoxId,
} from '../../records/boxIds'
import { pathData } from '../../text/svgMarkup'

// A brace is two strokes that start at its tip, so that they can be drawn from there to both ends at once.

export interface BraceMeasures extends Size {
  /** Before the tip. */
  readonly leftPadding: number
  /** Above and below the ends. */
  readonly verticalPadding: number
  /**
   * Used by the styles that keep their stroke off the right edge; the default brace and the
   * clipped one don't read it.
   */
  readonly lineWidth: number
}

/**
 * What differs between styles. Ids and roles are left out, so that a style can't change the names
 * by which the presenting stage finds the halves.
 */
type Half = Pick<ShapeBox, 'bounds' | 'shapePath' | 'viewport' | 'clipPath' | 'rough'>
/**
 * The order matters: the first gets the id of the upper half, the second that of the lower.
 */
type Halves = readonly [top: Half, bottom: Half]

const BRACE_CURVE_SHAPES = {
  none: () => null,
  default: makeDefaultBraceShape,
  innocence: makeInnocenceBraceShape,
  'shape-for-you': makeShapeForYouBraceShape,
  'hubble-bubble': makeHubbleBubbleBraceShape,
  'hand-drawn': makeHandDrawnBraceShape,
}

export function makeBraceShapeGroup(context: LayoutContext, measures: BraceMeasures): GroupBox | null {
  const { topicId, braceCurveShapeStyle = 'default' } = context.slide
  const halves = BRACE_CURVE_SHAPES[braceCurveShapeStyle](measures)
  // The style 'none' ends here, and the caller has to lay out its row without a brace.
  if (!halves) return null
  return makeGroupBox(context, {
    id: curlyBraceBoxId(topicId),
    roles: ['curlyBraceGroup'],
    bounds: { width: measures.width, height: measures.height },
    children: [
      makeShapeBox(context, { id: topCurlyBraceBoxId(topicId), roles: ['curlyBrace'], ...halves[0] }),
      makeShapeBox(context, { id: bottomCurlyBraceBoxId(topicId), roles: ['curlyBrace'], ...halves[1] }),
    ],
    overflow: 'visible',
    opacity: 1,
  })
}

function halvesOf({ width, height }: Size, topPath: string, bottomPath: string): Halves {
  // Rounding up here and down below makes the boxes overlap and leaves no seam. At a height of 101
  // the upper one reaches 51 and the lower one starts at 50. The lower path counts from its own
  // top, so its tip is at y 0.
  return [
    { bounds: { x: 0, y: 0, width, height: Math.ceil(height / 2) }, shapePath: topPath },
    { bounds: { x: 0, y: Math.floor(height / 2), width, height: height / 2 }, shapePath: bottomPath },
  ]
}

function makeDefaultBraceShape(measures: BraceMeasures): Halves {
  const { width, height, leftPadding: x, verticalPadding } = measures
  // What is left of a half after the bends of 30 and 20 and the padding. At a height of 400 with a
  // padding of 30 it is 120: the upper stroke climbs from 200 to 170, 50 and finally 30, which is
  // the padding.
  const stem = height / 2 - 30 - 20 - verticalPadding
  // Too low for both bends. The brace becomes a dash as wide as the curve, 20 + 20 + 10, and both
  // halves are this same dash, so that both ids still have a box.
  if (stem <= 0) {
    const dash = { bounds: { x: 0, y: 0, width, height }, shapePath: pathData`M${x} ${height / 2}h50` }
    return [dash, dash]
  }
  return halvesOf(
    measures,
    pathData`M${x} ${height / 2}c10 0 20 -15 20 -30v${-stem}c0 -10 10 -20 20 -20h10`,
    pathData`M${x} 0c10 0 20 15 20 30v${stem}c0 10 10 20 20 20h10`,
  )
}

/** A thick stroke, clipped to the swelling line of a broad nib. */
function makeInnocenceBraceShape({ width, height }: BraceMeasures): Halves {
  // Moves the halves towards each other so that their tips cross. At a height of 640 it is 13: the
  // upper tip lies at 13 + 310.5 = 323.5 and the lower at 320 - 13 + 9 = 316. Unmoved they would
  // be at 310.5 and 329, with a gap between them.
  const overlap = (13 * height) / 640
  return [
    {
      bounds: { x: 0, y: overlap, width, height: Math.ceil(height / 2) },
      viewport: { x: 0, y: 0, width: 67, height: 320 },
      shapePath: 'M6.5 310.5C23.3333 298.667 56.8 262.6 56 213C55 151 18 109.5 56 4',
      clipPath:
        'M34.2206 109.294C26.8755 57.4886 44.4007 22.3347 54.7096 10C37.6999 63.2859 46.6438 113.067 52.39 146.915C57.4156 176.519 58.962 207.972 58.962 207.972C60.1217 261.628 34.4783 299.043 20.3036 308.5H6C51.7358 271.77 51.398 218.661 49.5237 199.328C49.0387 194.325 48.1018 189.497 47.2573 184.617L34.2206 109.294Z',
    },
    {
      bounds: { x: 0, y: Math.floor(height / 2) - overlap, width, height: height / 2 },
      viewport: { x: 0, y: 0, width: 68, height: 320 },
      shapePath: 'M7 9C23.8333 20.8333 57.3 56.9 56.5 106.5C55.5 168.5 18.5 210 56.5 315.5',
      clipPath:
        'M35.2206 214.206C27.8755 266.011 45.4007 301.165 55.7096 313.5C38.6999 260.214 47.6438 210.433 53.39 176.585C58.4156 146.981 59.962 115.528 59.962 115.528C61.1217 61.8719 35.4783 24.4566 21.3036 15H7C52.7358 51.7305 52.398 104.839 50.5237 124.172C50.0387 129.175 49.1018 134.003 48.2573 138.883L35.2206 214.206Z',
    },
  ]
}

function makeShapeForYouBraceShape(measures: BraceMeasures): Halves {
  const { width, height, lineWidth } = measures
  // A stroke lies half on either side of its path, so the upright stays one line width inside the
  // right edge, and its ends stay as far from the top and bottom.
  const [x, middle] = [width - lineWidth, height / 2]
  return halvesOf(
    measures,
    pathData`M0 ${middle}L${x} ${middle}L${x} ${lineWidth}`,
    pathData`M0 0L${x} 0L${x} ${middle - lineWidth}`,
  )
}

function makeHubbleBubbleBraceShape(measures: BraceMeasures): Halves {
  const { width, height, leftPadding, verticalPadding, lineWidth } = measures
  const half = (y: number, sweep: number, endY: number) =>
    pathData`M${leftPadding} ${y}L${width / 2} ${y}A${width} ${height / 2} 0 0 ${sweep} ${width - lineWidth} ${endY}`
  // The halves mirror each other, so the sweep flag is turned round as well; with equal flags one
  // of the arcs would bulge the other way.
  return halvesOf(measures, half(Math.ceil(height / 2), 1, verticalPadding), half(0, 0, height / 2 - verticalPadding))
}

/** One loose S each way. Both boxes take the whole height, so that the pen may stray across the middle. */
function makeHandDrawnBraceShape({ width, height, leftPadding, verticalPadding, lineWidth }: BraceMeasures): Halves {
  const [middle, right] = [height / 2, width - 2 * lineWidth]
  // The reach is signed: negative goes up. The control points lie near opposite sides, the first
  // far right and the second far left, which bends the stroke into an S.
  const half = (reach: number) => ({
    bounds: { x: 0, y: 0, width, height },
    shapePath: pathData`M${leftPadding} ${middle}C${right + 10} ${middle + 0.12 * reach} ${leftPadding - 12} ${middle + 0.96 * reach} ${right} ${middle + reach}`,
    rough: true,
  })
  // At a height of 400 with a padding of 30 the reaches are -170 and 170, so the ends lie at 30
  // and 370.
  return [half(verticalPadding - middle), half(middle - verticalPadding)]
}

/** A stroke of a brush. */
export function makeBraceParentUnderline(context: LayoutContext, bounds: Size): ShapeBox {
  // The fixed drawing is scaled to cover the bounds and cropped, so the brush keeps its
  // proportions. For 300 by 21.6 the scale is 21.6 / 34, about 0.635, which makes the drawing some
  // 328 wide and cuts about 14 off each end. The bounds are a bare size; the caller moves the box
  // into place.
  return makeShapeBox(context, {
    id: primaryIndicatorBoxId(context.slide.topicId),
    roles: ['primaryIndicator'],
    bounds,
    preserveAspectRatio: 'xMidYMid slice',
    viewport: { x: 0, y: 0, width: 517, height: 34 },
    shapePath: 'M1 19.5L516.5 15',
    clipPath:
      'M498.5 10.9755C486.1 3.77549 174 7.97549 19.5 10.9755L25.5 24.9746C175.333 25.6413 478.1 26.5746 490.5 24.9746C502.9 23.3746 501 14.9752 498.5 10.9755Z',
  })
}

/** A stroke across the middle of the bounds. */
export function makeSubtopicIndicator(
  context: LayoutContext,
  subtopicId: string,
  bounds: ShapeBox['bounds'],
): ShapeBox {
  // The caller steers the line by the bounds: a title's height puts it beside the title's middle,
  // a gap's height in the middle of the gap.
  const y = bounds.height / 2
  const shapePath = pathData`M0 ${y}L${bounds.width} ${y}`
  return makeShapeBox(context, { id: indicatorBoxId(subtopicId), roles: ['indicator'], bounds, shapePath })
}
