import { pointOnCubicAt } from '../../../basics/geometry/curves'
import type { Path } from '../../../basics/geometry/path'
import { walkPath } from '../../../basics/geometry/pathWalk'
import type { Point } from '../../../basics/geometry/point'
import type { Size } from '../../../basics/geometry/size'

const POINTS_PER_SEGMENT = 64

/**
 * The points of an outline that can come in the way of something in its inside: no other point is closer to the middle
 * of that in both directions.
 */
export function innermostPointsOf(outline: Path, center: Point): readonly Point[] {
  const pointsOfCubic = (start: Point, end: Point, cp1: Point, cp2: Point) =>
    Array.from({ length: POINTS_PER_SEGMENT }, (_, index) =>
      pointOnCubicAt(start, end, cp1, cp2, index / POINTS_PER_SEGMENT),
    )
  const points = walkPath(outline, {
    line: (start, end) => pointsOfCubic(start, end, start, end),
    cubic: pointsOfCubic,
  }).flat()
  let leastDistance = Number.POSITIVE_INFINITY
  return points
    .sort((a, b) => Math.abs(a.x - center.x) - Math.abs(b.x - center.x))
    .filter(({ y }) => {
      const distance = Math.abs(y - center.y)
      const isCloser = distance < leastDistance
      leastDistance = Math.min(leastDistance, distance)
      return isCloser
    })
}

/** A figure that is `growth` larger than a box of the given proportions, in which the content has its place. */
export interface FigureAroundBox {
  /** In a box that is one unit wide and high, as is `contentCenter`. */
  readonly innermostPoints: readonly Point[]
  readonly contentCenter: Point
  readonly aspectRatio: number
  readonly growth: Size
}

/** How wide the box must be at least, so that the outline runs around the content without crossing it. */
export function leastWidthAround(content: Size, figure: FigureAroundBox): number {
  const { innermostPoints, contentCenter, aspectRatio, growth } = figure
  let leastWidth = 0
  for (const { x, y } of innermostPoints) {
    // Each point must lie beside the content, or else above or below it.
    const besideContent = leastLength(content.width, x, contentCenter.x, growth.width)
    const aboveOrBelow = leastLength(content.height, y, contentCenter.y, growth.height) * aspectRatio
    leastWidth = Math.max(leastWidth, Math.min(besideContent, aboveOrBelow))
  }
  return leastWidth
}

/** Of the box, along one axis, for a point at the end of the content. */
function leastLength(contentLength: number, position: number, contentCenter: number, growth: number): number {
  const distance = Math.abs(position - contentCenter)
  const distanceByGrowth = (position - 0.5) * growth * Math.sign(position - contentCenter)
  return Math.max(0, contentLength / 2 - distanceByGrowth) / distance
}
