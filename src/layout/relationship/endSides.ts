import { controlBoundsOfPath } from '../../basics/geometry/pathWalk'
import type { Point } from '../../basics/geometry/point'
import type { Vector } from '../../basics/geometry/vector'
import type { RelationshipEndFigure } from '../figures/relationshipFigure'

export type EndSide = 'left' | 'right' | 'top' | 'bottom'

/**
 * The larger part of a vector along one axis. Of the exact diagonals, the two that rise to the right on the screen
 * count as horizontal and the two that fall to the right as vertical.
 */
export function snapVectorToAxis(vector: Vector): Vector
export function snapVectorToAxis(vector: Vector | null | undefined): Vector | null
export function snapVectorToAxis(vector: Vector | null | undefined): Vector | null {
  if (!vector) return null
  const { x, y } = vector
  const excess = Math.abs(x) - Math.abs(y)
  const isHorizontal = excess > 0 || (excess === 0 && x * y <= 0)
  return isHorizontal ? { x, y: 0 } : { x: 0, y }
}

/**
 * The way from the end's anchor point to a point, along one axis only: the one towards the side of the end that the
 * point faces, given the end's proportions. Null at the anchor point itself.
 */
export function dominantAxisOffsetOnFigure(
  { anchorPoint, boundingPath }: Pick<RelationshipEndFigure, 'anchorPoint' | 'boundingPath'>,
  point: Point,
): Point | null {
  const offset = { x: point.x - anchorPoint.x, y: point.y - anchorPoint.y }
  if (offset.x === 0 && offset.y === 0) return null
  const bounds = controlBoundsOfPath(boundingPath)
  const judged =
    bounds && bounds.width !== 0 && bounds.height !== 0
      ? { x: offset.x / bounds.width, y: offset.y / bounds.height }
      : offset
  return snapVectorToAxis(judged).x === 0 ? { x: 0, y: offset.y } : { x: offset.x, y: 0 }
}

export function sideOfPointOnFigure(
  endFigure: Pick<RelationshipEndFigure, 'anchorPoint' | 'boundingPath'>,
  point: Point,
): EndSide | null {
  const offset = dominantAxisOffsetOnFigure(endFigure, point)
  if (!offset) return null
  if (offset.x !== 0) return offset.x > 0 ? 'right' : 'left'
  return offset.y > 0 ? 'bottom' : 'top'
}
