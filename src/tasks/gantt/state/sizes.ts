/*
 * The sizes that follow from the configuration and the store, in pixels.
 *
 *   ┌ grid ──────┐  ┌ chart ─────────────────┐
 *   │            │  │ time scales            │
 *   ├────────────┤  ├────────────────────────┤ ┬
 *   │            │  │                        │ viewport height
 *   └────────────┘  └────────────────────────┘ ┴
 */
import type { GanttConfig } from './config'
import type { GanttState } from './plan'
import type { GanttStore, VirtualTaskRange } from './store'

export const spacingBetweenGridAndChart = 12

/** The top and the bottom border of a panel. */
const PANEL_BORDERS = 2

export const cellWidthOf = (config: GanttConfig, store: GanttStore, unit = store.minUnit): number =>
  store.zoomCellWidth || config.cellWidth[unit]

export const viewportHeightOf = (store: GanttStore): number =>
  Math.max(0, store.ganttHeight - store.timeScalesHeight - PANEL_BORDERS)

export const gridMaxWidthOf = (store: GanttStore): number => (store.ganttWidth - spacingBetweenGridAndChart) / 2

export const fullHeightOf = (store: GanttStore): number => store.chartFullHeight + store.timeScalesHeight

export const scrollsVertically = ({ config, store, plan }: GanttState): boolean =>
  viewportHeightOf(store) <= plan.rows.tasks.length * config.rowHeight

/** The rows in view, with one to spare above and below. */
export function virtualRangeOf(
  scrollTop: number,
  viewportHeight: number,
  rowHeight: number,
  rowCount: number,
): VirtualTaskRange {
  const inView = Math.ceil(viewportHeight / rowHeight) + 1
  const first = Math.floor(scrollTop / rowHeight)
  const start = Math.max(0, first - 1)
  return { start, end: Math.min(first + inView + 1, rowCount), from: start * rowHeight }
}

/** The rows that have elements, in the grid and in the chart. */
export const drawnRangeOf = ({ inputs, store, plan }: Omit<GanttState, 'config'>): VirtualTaskRange =>
  inputs.isExportMode ? { start: 0, end: plan.rows.tasks.length, from: 0 } : store.virtualTaskRange

/** The scroll position that puts the row with that top a little above the middle. */
export function scrollTopShowing(
  top: number,
  viewportHeight: number,
  rowHeight: number,
  contentHeight: number,
): number {
  const wanted = top - Math.floor(viewportHeight / rowHeight / 2 - 1) * rowHeight
  return Math.max(0, Math.min(wanted, contentHeight - viewportHeight))
}
