import type { Path, PathCommand } from '../../basics/geometry/path'
import { isPointNear, type Point, translate } from '../../basics/geometry/point'
import { intersectionOfLines } from '../../basics/geometry/segment'
import { lengthOfVector, type Vector, vectorFor, vectorWithLength, zeroVector } from '../../basics/geometry/vector'
import { clamp } from '../../basics/numbers'

// The outlines of lines that are wide at the parent and as wide as the line at the child, in the frame in which the
// child lies below its parent. An outline runs down the edge on side +1, across the end, and back up on side −1:
//
//     +1 \  start  / −1
//         \       /
//          \_end_/

/** The line whose outline is asked for. */
export interface TaperedLine {
  readonly start: Point
  /** Where the lines to several children part; null without such a point. */
  readonly divergence: Point | null
  readonly end: Point
  readonly lineWidth: number
}

/** One of the two edges of an outline, from the start of the line to its end. */
interface Edge {
  readonly from: Point
  readonly pieces: readonly EdgePiece[]
}

type EdgePiece = Exclude<PathCommand, 'close' | { readonly moveTo: Point }>

/** +1 or −1: to which side of the line an edge lies. */
type Side = 1 | -1

export function taperedStraightOutline({ start, divergence, end, lineWidth }: TaperedLine): Path {
  const halfWidth = 1.5 * lineWidth
  return outlineBetween(side => {
    const cap = endCap(end, lineWidth, side)
    const leg = besideLeg(start, divergence ?? end, side * halfWidth)
    if (!divergence) return { from: leg.from, pieces: [{ lineTo: cap }] }
    const next = besideLeg(divergence, end, side * halfWidth)
    const joint = intersectionOfLines(leg.from, leg.to, next.from, cap) ?? leg.to
    return { from: leg.from, pieces: [{ lineTo: joint }, { lineTo: cap }] }
  })
}

/** For lines with one sharp corner. Only their last leg gets narrower. */
export function taperedElbowOutline(line: TaperedLine, cornerPoint: Point): Path {
  const { start, end, lineWidth } = line
  const halfWidth = 1.2 * lineWidth
  const divergence = divergenceApartFrom(line, cornerPoint)
  const corner = isNear(cornerPoint, start) || isNear(cornerPoint, end) ? null : cornerPoint
  return outlineBetween(side => {
    const cap = endCap(end, lineWidth, side)
    const leg = besideLeg(start, divergence ?? corner ?? end, side * halfWidth)
    const pieces: EdgePiece[] = []
    const legToCorner = corner && divergence ? besideLeg(divergence, corner, side * halfWidth) : leg
    if (divergence) {
      const joint = corner && intersectionOfLines(leg.from, leg.to, legToCorner.from, legToCorner.to)
      pieces.push({ lineTo: joint ?? leg.to })
    }
    if (corner) {
      const lastLeg = besideLeg(corner, end, side * halfWidth)
      const joint = intersectionOfLines(legToCorner.from, legToCorner.to, lastLeg.from, cap)
      pieces.push({ lineTo: joint ?? legToCorner.to })
    }
    return { from: leg.from, pieces: [...pieces, { lineTo: cap }] }
  })
}

/** The two ends of a rounded corner. */
export interface RoundedCorner {
  readonly start: Point
  readonly end: Point
}

export function taperedRoundedElbowOutline(line: TaperedLine, corner: RoundedCorner): Path {
  return roundedOutline(line, corner, 1.2 * line.lineWidth, 1.2 * line.lineWidth)
}

export function taperedRoundedFoldOutline(line: TaperedLine, knee: RoundedCorner): Path {
  return roundedOutline(line, knee, 1.5 * line.lineWidth, line.lineWidth)
}

/** `halfWidth` counts up to the divergence point, `cornerHalfWidth` around the corner. */
function roundedOutline(line: TaperedLine, corner: RoundedCorner, halfWidth: number, cornerHalfWidth: number): Path {
  const { start, end, lineWidth } = line
  const divergence = divergenceApartFrom(line, corner.start)
  return outlineBetween(side => {
    const cap = endCap(end, lineWidth, side)
    const leg = besideLeg(start, divergence ?? corner.start, side * halfWidth)
    const cornerStart = besideLeg(divergence ?? start, corner.start, side * cornerHalfWidth).to
    const cornerEnd = besideLeg(corner.end, end, side * cornerHalfWidth).from
    const pieces: EdgePiece[] = []
    let beforeCorner = leg.from
    if (divergence) {
      beforeCorner = besideLeg(divergence, corner.start, side * halfWidth).from
      pieces.push({ lineTo: intersectionOfLines(leg.from, leg.to, beforeCorner, cornerStart) ?? leg.to })
    }
    const cp = intersectionOfLines(beforeCorner, cornerStart, cornerEnd, cap) ?? corner.start
    return { from: leg.from, pieces: [...pieces, { lineTo: cornerStart }, { quadTo: cornerEnd, cp }, { lineTo: cap }] }
  })
}

export function taperedCurveOutline(line: TaperedLine, controlPoint: Point): Path {
  const { start, end, lineWidth } = line
  const halfWidth = 1.8 * lineWidth
  const halfWidthAtControlPoint = 0.8 * lineWidth
  const divergence = divergenceApartFrom(line, controlPoint)
  return outlineBetween(side => {
    const cap = endCap(end, lineWidth, side)
    const leg = besideLeg(start, divergence ?? controlPoint, side * halfWidth)
    const beforeControl = besideLeg(divergence ?? start, controlPoint, side * halfWidthAtControlPoint).to
    const afterControl = besideLeg(controlPoint, end, side * halfWidthAtControlPoint).from
    const pieces: EdgePiece[] = []
    let curveStart = leg.from
    if (divergence) {
      curveStart = besideLeg(divergence, controlPoint, side * halfWidth).from
      pieces.push({ lineTo: intersectionOfLines(leg.from, leg.to, curveStart, beforeControl) ?? leg.to })
    }
    const cp = intersectionOfLines(curveStart, beforeControl, afterControl, cap) ?? beforeControl
    return { from: leg.from, pieces: [...pieces, { quadTo: cap, cp }] }
  })
}

/** For S-shaped lines. Their width is taken across the frame, not across the line. */
export function taperedBightOutline(line: TaperedLine, cp1: Point, cp2: Point): Path {
  const { start, end, lineWidth } = line
  const halfWidth = 1.5 * lineWidth
  const divergence = line.divergence && !isNear(line.divergence, start) ? line.divergence : null
  const halfWidthAtCp2 = divergence ? lineWidth / 2 : halfWidth
  const across = end.x - start.x
  return outlineBetween(side => {
    // On the outer side of the bend, the control points move on towards the child, which makes the band narrower.
    const beside = (point: Point, distance: number): Point => ({
      x: point.x - side * distance,
      y: point.y + clamp(side * across, 0, distance),
    })
    const cap = endCap(end, lineWidth, side)
    const curve = { cubicTo: cap, cp1: beside(cp1, halfWidth), cp2: beside(cp2, halfWidthAtCp2) }
    if (!divergence) return { from: translate(start, -side * halfWidth), pieces: [curve] }
    const leg = besideLeg(start, divergence, side * halfWidth)
    const curveStart = translate(divergence, -side * halfWidth)
    const joint = intersectionOfLines(leg.from, leg.to, curveStart, curve.cp1) ?? leg.to
    return { from: leg.from, pieces: [{ lineTo: joint }, curve] }
  })
}

/** The end of the edge on a side: across the direction in which the child lies, not across the last leg. */
function endCap(end: Point, lineWidth: number, side: Side): Point {
  return { x: end.x - (side * lineWidth) / 2, y: end.y }
}

/** The leg moved sideways. A positive distance moves a leg that runs downwards to the left. */
function besideLeg(from: Point, to: Point, distance: number): { readonly from: Point; readonly to: Point } {
  const { x, y } = normalOf(vectorFor(to, from), distance)
  return { from: { x: from.x + x, y: from.y + y }, to: { x: to.x + x, y: to.y + y } }
}

function normalOf(leg: Vector, length: number): Vector {
  // Of two points that only differ by rounding, the direction means nothing.
  if (lengthOfVector(leg) < 1e-6) return zeroVector
  return vectorWithLength({ x: -leg.y, y: leg.x }, length)
}

/** The divergence point, unless the line bends there anyway or has only just begun. */
function divergenceApartFrom({ start, divergence }: TaperedLine, bend: Point): Point | null {
  return divergence && !isNear(divergence, bend) && !isNear(divergence, start) ? divergence : null
}

function isNear(a: Point, b: Point): boolean {
  return isPointNear(a, b, 0.1)
}

/** Down the edge on one side and up that on the other. */
function outlineBetween(edgeOn: (side: Side) => Edge): Path {
  const down = edgeOn(1)
  const up = edgeOn(-1)
  const upwards: PathCommand[] = []
  let end: Point = up.from
  for (const piece of up.pieces) {
    upwards.unshift(reversedPiece(piece, end))
    end = endOfPiece(piece)
  }
  return [{ moveTo: down.from }, ...down.pieces, { lineTo: end }, ...upwards, 'close']
}

function endOfPiece(piece: EdgePiece): Point {
  if ('lineTo' in piece) return piece.lineTo
  return 'quadTo' in piece ? piece.quadTo : piece.cubicTo
}

/** The piece on its way back to where it began. */
function reversedPiece(piece: EdgePiece, start: Point): EdgePiece {
  if ('lineTo' in piece) return { lineTo: start }
  return 'quadTo' in piece ? { quadTo: start, cp: piece.cp } : { cubicTo: start, cp1: piece.cp2, cp2: piece.cp1 }
}
