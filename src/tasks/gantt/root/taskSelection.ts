import { useClickSelection } from '../pointer/clickSelection'
import { useDragSelection } from '../pointer/dragSelection'
import { type Stop, stopAll } from '../state/observable'
import type { GanttState } from '../state/plan'
import type { GanttRows } from '../state/rows'
import { toggled } from '../state/store'

const bars = { query: '.gantt-task', idAttribute: 'data-id' }
const names = { query: '.gantt-grid-task-name-cell', idAttribute: 'data-row-id' }

/** Selecting tasks by clicks on their bars and names, and by a rubber band over the names. */
export function listenForSelection(container: HTMLElement, { inputs, store, plan }: GanttState): Stop {
  const select = (taskIds: readonly string[], query: string) =>
    store.setSelect({ taskIds, selectBy: query === bars.query ? 'chart' : 'grid' })

  return stopAll(
    useClickSelection({
      container,
      selectors: [bars, names],
      onNormalSelect: (id, query) => select([id], query),
      onToggleSelect(id, query) {
        // The release of a rubber band over a single name is a click on it too, and would take it back.
        if (!store.isDraggingSelection) select(toggled(store.selectedTaskIds, id), query)
      },
      onRangeSelect: (anchorId, id, query) => select(idsBetween(plan.rows, anchorId, id), query),
      onDoubleSelect(id, query) {
        select([id], query)
        if (!inputs.readonly) inputs.onTaskEdit(id)
      },
      onClearSelect() {
        if (!store.isDraggingSelection) store.setSelect({ taskIds: [] })
      },
    }),
    useDragSelection({
      container,
      selector: names.query,
      idAttribute: names.idAttribute,
      getSelectedIdsBeforeDrag: () => store.selectedTaskIds,
      onSelect: ids => select(ids, names.query),
      onDragStateChange: store.setIsDraggingSelection,
    }),
  )
}

/** From top to bottom; the clicked task alone when the anchor has been folded away. */
function idsBetween({ tasks, indexById }: GanttRows, anchorId: string, clickedId: string): string[] {
  const [anchor, clicked] = [indexById.get(anchorId), indexById.get(clickedId)]
  if (anchor === undefined || clicked === undefined) return [clickedId]
  return tasks.slice(Math.min(anchor, clicked), Math.max(anchor, clicked) + 1).map(({ id }) => id)
}
