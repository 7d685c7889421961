/*
 * Moves the selected cell through the plan's rows, and ends an edit whose cell is no longer drawn.
 * Both find the row by looking up the selected cell's id in the plan, so a row that has left the
 * plan is noticed. A step up or down may also scroll, and then tells the store.
 */
import { effect } from '@preact/signals'
import type { Stop } from '../state/observable'
import type { GanttState } from '../state/plan'
import { reportScroll } from '../state/scrollSync'
import { drawnRangeOf, scrollTopShowing, viewportHeightOf } from '../state/sizes'

export type CellDirection = 'up' | 'down' | 'left' | 'right'

/** Moves the selected cell, which stays at the grid's edges, and scrolls to its new row. */
export function moveCellCursor(state: GanttState, direction: CellDirection, scroller: HTMLElement | null): void {
  const { store, plan } = state
  const cell = store.selectedCell
  if (!cell) return
  if (direction !== 'up' && direction !== 'down') {
    store.setSelectedCell({ ...cell, columnId: direction === 'right' ? 'duration' : 'start' })
    return
  }
  const index = plan.rows.indexById.get(cell.rowId)
  if (index === undefined) return
  const nextIndex = index + (direction === 'up' ? -1 : 1)
  // Undefined beyond either end: with three rows, down from index 2 asks for 3, so the row stays
  // and nothing scrolls.
  const next = plan.rows.tasks[nextIndex]
  store.setSelectedCell({ ...cell, rowId: next?.id ?? cell.rowId })
  if (next && scroller) ensureCellVisible(state, nextIndex, scroller)
}

function ensureCellVisible({ config: { rowHeight }, store, plan }: GanttState, index: number, scroller: HTMLElement) {
  const top = index * rowHeight
  const height = viewportHeightOf(store)
  if (top >= store.scrollTop && top < store.scrollTop + height) return
  scroller.scrollTop = scrollTopShowing(top, height, rowHeight, plan.rows.tasks.length * rowHeight)
  // The browser sends its scroll event later, so the new position is reported here directly.
  reportScroll(scroller, 'gantt', store)
}

/** Only its cell can end an edit: one whose cell isn't drawn would go on for ever. */
export function endEditingOfUndrawnCell(state: GanttState): Stop {
  const { inputs, store, plan } = state
  return effect(() => {
    // Until an edit begins the effect depends on this flag alone, so scrolling doesn't run it.
    if (!store.isCellEditing) return
    // Without a selected cell or a known row the index is -1, which lies before any drawn row and
    // so ends the edit.
    const index = (store.selectedCell && plan.rows.indexById.get(store.selectedCell.rowId)) ?? -1
    const { start, end } = drawnRangeOf(state)
    if (!inputs.showGrid || index < start || index >= end) store.setIsCellEditing(false)
  })
}
