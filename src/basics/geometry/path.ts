import type { AffineTransform } from './affineTransform'
import type { Point } from './point'
import { bottomOf, centerOf, leftOf, type Rect, rightOf, topOf } from './rect'

/** One step of a path, told apart by the field it has; control points come in the order of travel. */
export type PathCommand =
  | { readonly moveTo: Point }
  | { readonly lineTo: Point }
  | { readonly quadTo: Point; readonly cp: Point }
  | { readonly cubicTo: Point; readonly cp1: Point; readonly cp2: Point }
  | 'close'

/** An outline or a line, possibly in several subpaths. A path without a leading move starts at the origin. */
export type Path = readonly PathCommand[]

/** A quarter circle as a cubic curve: how far the control points reach, in radii. */
const QUARTER_ARC = (4 * (Math.SQRT2 - 1)) / 3

/** Clockwise from the top-left corner. */
export function pathForRect(rect: Rect): Path {
  const left = leftOf(rect)
  const top = topOf(rect)
  const right = rightOf(rect)
  const bottom = bottomOf(rect)
  return [
    { moveTo: { x: left, y: top } },
    { lineTo: { x: right, y: top } },
    { lineTo: { x: right, y: bottom } },
    { lineTo: { x: left, y: bottom } },
    'close',
  ]
}

/** Clockwise from the left side's upper end. The radius is taken as it is, also when it exceeds half a side. */
export function pathForRoundedRect(rect: Rect, radius: number): Path {
  const left = leftOf(rect)
  const top = topOf(rect)
  const right = rightOf(rect)
  const bottom = bottomOf(rect)
  return [
    { moveTo: { x: left, y: top + radius } },
    ...clockwiseQuarterOvalTo({ x: left + radius, y: top }, radius, -radius),
    { lineTo: { x: right - radius, y: top } },
    ...clockwiseQuarterOvalTo({ x: right, y: top + radius }, radius, radius),
    { lineTo: { x: right, y: bottom - radius } },
    ...clockwiseQuarterOvalTo({ x: right - radius, y: bottom }, -radius, radius),
    { lineTo: { x: left + radius, y: bottom } },
    ...clockwiseQuarterOvalTo({ x: left, y: bottom - radius }, -radius, -radius),
    'close',
  ]
}

/** Clockwise from the leftmost point. */
export function pathForOval(center: Point, rx: number, ry = rx): Path {
  const { x, y } = center
  return [
    { moveTo: { x: x - rx, y } },
    ...clockwiseQuarterOvalTo({ x, y: y - ry }, rx, -ry),
    ...clockwiseQuarterOvalTo({ x: x + rx, y }, rx, ry),
    ...clockwiseQuarterOvalTo({ x, y: y + ry }, -rx, ry),
    ...clockwiseQuarterOvalTo({ x: x - rx, y }, -rx, -ry),
    'close',
  ]
}

export function pathForEllipseInRect(rect: Rect): Path {
  return pathForOval(centerOf(rect), rect.width / 2, rect.height / 2)
}

/** A quarter of an ellipse that turns clockwise on screen. The current point must be the end minus (rx, ry). */
export function clockwiseQuarterOvalTo(end: Point, rx: number, ry: number): Path {
  return [rx * ry < 0 ? verticalStartArc(end, rx, ry) : horizontalStartArc(end, rx, ry)]
}

/** The same turning the other way. */
export function counterClockwiseQuarterOvalTo(end: Point, rx: number, ry: number): Path {
  return [rx * ry < 0 ? horizontalStartArc(end, rx, ry) : verticalStartArc(end, rx, ry)]
}

function verticalStartArc(end: Point, rx: number, ry: number): PathCommand {
  return {
    cubicTo: end,
    cp1: { x: end.x - rx, y: end.y - ry + ry * QUARTER_ARC },
    cp2: { x: end.x - rx * QUARTER_ARC, y: end.y },
  }
}

function horizontalStartArc(end: Point, rx: number, ry: number): PathCommand {
  return {
    cubicTo: end,
    cp1: { x: end.x - rx + rx * QUARTER_ARC, y: end.y - ry },
    cp2: { x: end.x, y: end.y - ry * QUARTER_ARC },
  }
}

export function transformPath(path: Path, { a, b, c, d, tx, ty }: AffineTransform): Path {
  // Not by way of applyTransformToPoint: points of paths have no other fields to keep, and copying costs half the time.
  const transformed = ({ x, y }: Point): Point => ({ x: a * x + c * y + tx, y: b * x + d * y + ty })
  return path.map(command => mapCommandPoints(command, transformed))
}

export function mapPathPoints(pointFunction: (point: Point) => Point): (path: Path) => Path {
  return path => path.map(command => mapCommandPoints(command, pointFunction))
}

function mapCommandPoints(command: PathCommand, map: (point: Point) => Point): PathCommand {
  if (command === 'close') return command
  if ('lineTo' in command) return { lineTo: map(command.lineTo) }
  if ('cubicTo' in command) {
    return { cubicTo: map(command.cubicTo), cp1: map(command.cp1), cp2: map(command.cp2) }
  }
  if ('moveTo' in command) return { moveTo: map(command.moveTo) }
  if ('quadTo' in command) return { quadTo: map(command.quadTo), cp: map(command.cp) }
  return command
}

/** The command as SVG path data; the data of a path is its commands' texts joined by blanks. */
export function svgPathDataOf(command: PathCommand): string {
  if (command === 'close') return 'Z'
  if ('lineTo' in command) return `L ${pairOf(command.lineTo)}`
  if ('cubicTo' in command) return `C ${pairOf(command.cp1)}, ${pairOf(command.cp2)}, ${pairOf(command.cubicTo)}`
  if ('moveTo' in command) return `M ${pairOf(command.moveTo)}`
  if ('quadTo' in command) return `Q ${pairOf(command.cp)}, ${pairOf(command.quadTo)}`
  return ''
}

// Text of a number is its shortest form that reads back the same, and that of negative zero is 0.
function pairOf(point: Point): string {
  return `${point.x} ${point.y}`
}
