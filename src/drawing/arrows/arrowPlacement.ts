import {
  type AffineTransform,
  concatTransforms,
  rotationOf,
  scalingOf,
  translationOf,
  verticalFlipTransform,
} from '../../basics/geometry/affineTransform'
import type { Path } from '../../basics/geometry/path'
import { walkPath } from '../../basics/geometry/pathWalk'
import { isPointNear, type Point } from '../../basics/geometry/point'

export type LineEnd = 'start' | 'end'

export interface ArrowPlacement {
  readonly origin: Point
  /** Where the arrow points to: out of the line. */
  readonly angle: number
}

/** Null for a line without extent, which has no direction. */
export function arrowPlacementAt(end: LineEnd, path: Path): ArrowPlacement | null {
  const segments = segmentsOf(path)
  const fromTheEnd = end === 'start' ? segments : segments.reverse().map(points => [...points].reverse())
  for (const [origin, ...others] of fromTheEnd) {
    // A control point may lie on the end itself, as where an arrow takes all the room up to it.
    const before = origin && others.find(point => !isPointNear(point, origin))
    if (before) return { origin, angle: Math.atan2(origin.y - before.y, origin.x - before.x) }
  }
  return null
}

/** Every segment by its start, its control points and its end. */
function segmentsOf(path: Path): (readonly Point[])[] {
  return walkPath<readonly Point[]>(path, {
    line: (start, end) => [start, end],
    quad: (start, end, cp) => [start, cp, end],
    cubic: (start, end, cp1, cp2) => [start, cp1, cp2, end],
  })
}

/** Takes an arrow from its own frame, in line widths and pointing along +x, to its place on the line. */
export function arrowTransform(end: LineEnd, { origin, angle }: ArrowPlacement, lineWidth: number): AffineTransform {
  const placed = concatTransforms(scalingOf(lineWidth), rotationOf(angle), translationOf(origin))
  // Turned around at the start, an arrow would have its lopsided parts on the other side of the line.
  return end === 'start' ? concatTransforms(verticalFlipTransform, placed) : placed
}
