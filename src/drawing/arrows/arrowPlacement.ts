import {
  type AffineTransform,
  concatTransforms,
  rotationOf,
  scalingOf,
  translationOf,
  verticalFlipTransform,
} from '../../toolkit/geometry/affineTransform'
import type { Path } from '../../toolkit/geometry/path'
import { walkPath } from '../../toolkit/geometry/pathWalk'
import { isPointNear, type Point } from '../../toolkit/geometry/point'

export type LineEnd = 'start' | 'end'

export interface ArrowPlacement {
  readonly origin: Point
  /** Where the arrow points to: out of the line. */
  readonly angle: number
}

/** Null for a line without extent, which has no direction. */
export function arrowPlacementAt(end: LineEnd, path: Path): ArrowPlacement | null {
  return end === 'start' ? arrowPlacementAtPathStart(path) : arrowPlacementAtPathEnd(path)
}

export function arrowPlacementAtPathStart(path: Path): ArrowPlacement | null {
  return firstPlacement(segmentsOf(path))
}

export function arrowPlacementAtPathEnd(path: Path): ArrowPlacement | null {
  return firstPlacement(
    segmentsOf(path)
      .reverse()
      .map(points => [...points].reverse()),
  )
}

type SegmentPoints = readonly [Point, ...Point[]]

/** Every segment by its start, its control points and its end. */
function segmentsOf(path: Path): SegmentPoints[] {
  return walkPath<SegmentPoints>(path, {
    line: (start, end) => [start, end],
    quad: (start, end, cp) => [start, cp, end],
    cubic: (start, end, cp1, cp2) => [start, cp1, cp2, end],
  })
}

function firstPlacement(segments: readonly (readonly Point[])[]): ArrowPlacement | null {
  for (const [origin, ...others] of segments) {
    // A control point may lie on the end itself, as where an arrow takes all the room up to it.
    const before = origin && others.find(point => !isPointNear(point, origin))
    if (before) return { origin, angle: Math.atan2(origin.y - before.y, origin.x - before.x) }
  }
  return null
}

/** Takes an arrow from its own frame, in line widths and pointing along +x, to its place on the line. */
export function arrowTransform(end: LineEnd, { origin, angle }: ArrowPlacement, lineWidth: number): AffineTransform {
  const placed = concatTransforms(scalingOf(lineWidth), rotationOf(angle), translationOf(origin))
  // Turned around at the start, an arrow would have its lopsided parts on the other side of the line.
  return end === 'start' ? concatTransforms(verticalFlipTransform, placed) : placed
}
