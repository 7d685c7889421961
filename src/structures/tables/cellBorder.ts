import { inset, insetsOf } from '../../basics/geometry/insets'
import { type Path, pathForRect } from '../../basics/geometry/path'
import type { Point } from '../../basics/geometry/point'
import { cornersOf, type Rect } from '../../basics/geometry/rect'

/** Whether a cell lies on the upper and on the left side of its table. */
export interface CellSides {
  readonly isInFirstRow: boolean
  readonly isInFirstColumn: boolean
}

/**
 * The lines of a table that a cell draws, along their middle. So that every line is drawn once, each cell has those on
 * its right and below it, and the first cells also have the outer ones:
 *
 *     ┌──┬──┐
 *     │  │  │
 *     ├──┼──┤
 *     │  │  │
 *     └──┴──┘
 */
export function tableCellBorderPath(
  cell: Rect,
  lineWidth: number,
  { isInFirstRow, isInFirstColumn }: CellSides,
  { isClosed = false } = {},
): Path {
  const rect = inset(cell, insetsOf(-lineWidth / 2))
  if (isClosed || (isInFirstRow && isInFirstColumn)) return pathForRect(rect)
  const { topLeft, topRight, bottomRight, bottomLeft } = cornersOf(rect)
  if (isInFirstRow) return openPath(topLeft, topRight, bottomRight, bottomLeft)
  if (isInFirstColumn) return openPath(topRight, bottomRight, bottomLeft, topLeft)
  return openPath(topRight, bottomRight, bottomLeft)
}

function openPath(start: Point, ...points: readonly Point[]): Path {
  return [{ moveTo: start }, ...points.map(point => ({ lineTo: point }))]
}
