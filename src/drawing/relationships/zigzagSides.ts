import { intersectionsOfPathWithLine } from '../../basics/geometry/pathIntersections'
import { controlBoundsOfPath } from '../../basics/geometry/pathWalk'
import { nearestPointTo, zeroPoint } from '../../basics/geometry/point'
import {
  addVector,
  crossProduct,
  dotProduct,
  invertVector,
  lengthOfVector,
  scaleVector,
  type Vector,
  vectorFor,
  vectorWithLength,
} from '../../basics/geometry/vector'
import type { RelationshipEndFigure } from '../../layout/figures/relationshipFigure'
import { dominantAxisOffsetOnFigure } from '../../layout/relationship/endSides'
import { isPointWithinEnd, type RelationshipPoints, type RelationshipRouteInput } from './relationshipEnds'

// A side of an end is given by the direction that leads out of it, as a vector of length 1.

const SIDES: readonly Vector[] = [
  { x: 1, y: 0 },
  { x: -1, y: 0 },
  { x: 0, y: 1 },
  { x: 0, y: -1 },
]

/** How far the middle leg passes beside both ends when the line goes around them. */
const DISTANCE_AROUND_ENDS = 30

/** How far the middle leg at least stays away from the end: an arrow fits in between. */
export function leastLegFor(arrowSpacing: number): number {
  return Math.max(10, arrowSpacing + 4)
}

/**
 * The course of a zigzag without stored control points: its legs leave the ends at right angles. From points that merely
 * aim at the other end, they could run along the outlines, or through the ends.
 */
export function pointsOnSides(input: RelationshipRouteInput): RelationshipPoints {
  const { sourceEndFigure: source, targetEndFigure: target } = input
  // A line between a boundary and a topic in it stays within the boundary.
  if (isPointWithinEnd(source.anchorPoint, target) || isPointWithinEnd(target.anchorPoint, source)) return input
  const way = vectorFor(target.anchorPoint, source.anchorPoint)
  const [sourceSide, targetSide] = sidesOfEnds(input, way)
  const isFacing = dotProduct(sourceSide, targetSide) < 0
  // Three legs don't lead around a corner.
  if (crossProduct(sourceSide, targetSide) !== 0) return input

  const step = scaleVector(vectorFor(way, scaleVector(sourceSide, dotProduct(way, sourceSide))), 0.5)
  const across = { x: sourceSide.y, y: sourceSide.x }
  const breadth = Math.min(extentAlong(source, across), extentAlong(target, across))
  // Ends that are nearly in line get a straight line instead of a tiny step.
  const shift = isFacing && lengthOfVector(step) <= breadth / 4 ? step : zeroPoint
  const sourceRefPoint = input.sourceRefPoint ?? pointOnSide(source, sourceSide, shift)
  const targetRefPoint = input.targetRefPoint ?? pointOnSide(target, targetSide, invertVector(shift))

  const start = dotProduct(sourceRefPoint, sourceSide)
  const end = dotProduct(addVector(way, targetRefPoint), sourceSide)
  const middle = isFacing ? (start + end) / 2 : Math.max(start, end) + DISTANCE_AROUND_ENDS
  return {
    sourceRefPoint,
    targetRefPoint,
    controlPoint1: addVector(sourceRefPoint, scaleVector(sourceSide, middle - start)),
    controlPoint2: addVector(targetRefPoint, scaleVector(sourceSide, middle - end)),
  }
}

/** Ends that the user hasn't attached to a side face each other across the widest gap, or look the same way. */
function sidesOfEnds(input: RelationshipRouteInput, way: Vector): readonly [source: Vector, target: Vector] {
  const { sourceEndFigure: source, targetEndFigure: target, sourceArrowSpacing, targetArrowSpacing } = input
  const leastGap = leastLegFor(sourceArrowSpacing) + leastLegFor(targetArrowSpacing)
  const gapTowards = (side: Vector) =>
    dotProduct(way, side) - (extentAlong(source, side) + extentAlong(target, side)) / 2
  const sourceSide = attachedSideOf(source, input.sourceRefPoint)
  const targetSide = attachedSideOf(target, input.targetRefPoint)
  if (sourceSide) {
    return [sourceSide, targetSide ?? (gapTowards(sourceSide) >= leastGap ? invertVector(sourceSide) : sourceSide)]
  }
  if (targetSide) {
    const facingSide = invertVector(targetSide)
    return [gapTowards(facingSide) >= leastGap ? facingSide : targetSide, targetSide]
  }
  const widest = SIDES.reduce((best, side) => (gapTowards(side) > gapTowards(best) ? side : best))
  if (gapTowards(widest) >= leastGap) return [widest, invertVector(widest)]
  const beside = { x: Math.abs(widest.y), y: Math.abs(widest.x) }
  return [beside, beside]
}

function attachedSideOf(end: RelationshipEndFigure, refPoint: Vector | null): Vector | null {
  const offset = refPoint && dominantAxisOffsetOnFigure(end, addVector(end.anchorPoint, refPoint))
  return offset && vectorWithLength(offset, 1)
}

function extentAlong({ boundingPath }: RelationshipEndFigure, { x }: Vector): number {
  const bounds = controlBoundsOfPath(boundingPath)
  if (!bounds) return 0
  return x === 0 ? bounds.height : bounds.width
}

/** Where the line that leads to the side from near the anchor point leaves the end, from the anchor point. */
function pointOnSide(end: RelationshipEndFigure, side: Vector, start: Vector): Vector {
  const aim = addVector(start, scaleVector(side, extentAlong(end, side)))
  return nearestPointTo(aim, intersectionsOfPathWithLine(end.boundingPath, start, aim, 0.01)) ?? start
}
