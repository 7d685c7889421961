import type { DependencyType } from '../../../graph/dependencies/dependency'

/** Coordinates joined by commas, as a polyline takes them. */
export interface LinkPoints {
  readonly lineCoords: string
  readonly arrowCoords: string
}

/** In pixels of the chart's body. */
export interface BarBox {
  readonly left: number
  readonly top: number
  readonly width: number
}

/** How far a link runs straight away from a bar before it turns. */
const STUB = 20

/** How far both ends reach into their bars. */
const OVERLAP = 2

const ARROW_LENGTH = 10
const ARROW_HALF_WIDTH = 5

/** Null when a bar is missing, or when the link would end where it begins. */
export function getDependencyPoints(
  { type }: { readonly type: DependencyType },
  fromTask: BarBox | null | undefined,
  toTask: BarBox | null | undefined,
  rowHeight: number,
): LinkPoints | null {
  if (!fromTask || !toTask) return null
  const fromStart = type === 'SS' || type === 'SF'
  const toStart = type === 'SS' || type === 'FS'
  const x1 = fromTask.left + (fromStart ? 0 : fromTask.width)
  const x2 = toTask.left + (toStart ? 0 : toTask.width)
  if (x1 === x2 && fromTask.top === toTask.top) return null
  const middle = Math.round((rowHeight - 2) / 2)
  const [y1, y2] = [fromTask.top + middle, toTask.top + middle]
  // A line that doubles back to the first row stays inside the drawing.
  const halfRow = Math.min(rowHeight / 2, y2 - 1)
  return {
    lineCoords: getLineCoords(x1 + inward(fromStart) * OVERLAP, y1, x2, y2, fromStart, toStart, halfRow),
    arrowCoords: getArrowCoords(x2 + inward(toStart) * OVERLAP, y2, toStart),
  }
}

/**
 * Six points, some of which may coincide.
 *
 *    turning first        doubling back        sideways first
 *    ███─┐                █████─┐              ███──────┐
 *        │                ┌─────┘                       │
 *        └──▶███          └▶███                  █████◀─┘
 */
export function getLineCoords(
  x1: number,
  y1: number,
  x2: number,
  y2: number,
  fromStart: boolean,
  toStart: boolean,
  halfRow: number,
): string {
  const exit = x1 - inward(fromStart) * STUB
  const entry = x2 - inward(toStart) * STUB
  const doublesBack = fromStart !== toStart && (toStart ? entry <= x1 + STUB - OVERLAP : entry > x1)
  const isSidewaysFirst = fromStart === toStart && (toStart ? exit > entry : exit < entry)
  // At least one pixel below the header, which would hide the way to the first row.
  const runY = doublesBack ? Math.max(1, y2 - halfRow) : y2
  const turn = isSidewaysFirst ? [entry, y1] : [exit, runY]
  return [x1, y1, exit, y1, ...turn, entry, runY, entry, y2, x2, y2].join(',')
}

/** A triangle with its tip at the point. */
export function getArrowCoords(x: number, y: number, toStart: boolean): string {
  const base = x - inward(toStart) * ARROW_LENGTH
  const half = inward(toStart) * ARROW_HALF_WIDTH
  return [base, y - half, base, y + half, x, y].join(',')
}

/** The direction from an edge into its bar. */
const inward = (isStartEdge: boolean) => (isStartEdge ? 1 : -1)
