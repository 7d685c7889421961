/*
 * Derives which operations apply from the chart's present state and stores nothing; read inside an
 * effect, the observable fields it uses make that effect run again.
 */
import type { GanttContexts } from '../state/inputs'
import type { GanttState } from '../state/plan'

export function contextsOf({ inputs, store, plan }: GanttState): GanttContexts {
  const { selectedCell, isCellEditing } = store
  const canNavigateCellSelection = selectedCell !== null && !isCellEditing
  // From the graph: the cell's row may be folded away.
  const task = selectedCell && inputs.taskGraph.getTask(selectedCell.rowId)
  // Without a selected cell or a task for its row, `!!task` makes this false before the graph is
  // asked.
  const isEditable = !!task && !task.isSummaryTask() && !inputs.taskGraph.detectTaskHasConflictDependency(task.id)
  return {
    canSelectAll: !isCellEditing,
    canNavigateCellSelection,
    canEditCell: !inputs.readonly && canNavigateCellSelection && isEditable,
    canLinkTasks: !inputs.readonly && store.selectedTaskIds.length >= 2,
    canExportChart: plan.rows.tasks.length > 0,
  }
}
