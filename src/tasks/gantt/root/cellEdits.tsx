import type { CellEdit } from '../grid/columns'
import { DATE_PICKER_HEIGHT, DatePicker } from '../popover/datePicker'
import { type PopoverOptions, usePopover } from '../popover/popover'
import { watch } from '../state/observable'
import type { GanttState } from '../state/plan'
import { gridMaxWidthOf } from '../state/sizes'
import type { GanttStore } from '../state/store'
import { px } from '../styles/classNames'

const GAP = 4

export function handleCellEdit(state: GanttState, root: HTMLElement, edit: CellEdit): void {
  if (edit.columnId === 'duration') state.plan.edit(graph => graph.updateTaskDuration(edit.rowId, edit.newValue))
  else void editStart(state, root, edit)
}

/** Lets the person pick a start beside its cell. Days that the task's dependencies forbid are disabled. */
async function editStart(
  { inputs, store, plan }: GanttState,
  root: HTMLElement,
  { rowId, currValue, anchor }: Extract<CellEdit, { columnId: 'start' }>,
): Promise<void> {
  const { taskGraph } = inputs
  const earliest = taskGraph.calculateTaskMinStartTime(rowId)
  const latest = taskGraph.calculateTaskMaxStartTime(rowId)
  const popover = usePopover(placeOfPicker(root, anchor, store))
  const stopWatching = watch(
    () => [inputs.taskGraph, inputs.dark, inputs.locale, inputs.weekStart, inputs.supportHour, store.isCellEditing],
    popover.close,
  )
  const picked = await popover.open<number>(anchor, select => (
    <DatePicker
      value={currValue}
      dark={inputs.dark}
      locale={inputs.locale}
      weekStart={inputs.weekStart}
      platform={inputs.platform}
      enableTimePicker={inputs.supportHour}
      isWorkingDay={day => taskGraph.isWorkingDay(day)}
      disabledDates={day => (!!earliest && day < earliest) || (!!latest && day > latest)}
      onChange={select}
    />
  ))
  stopWatching()
  store.setIsCellEditing(false)
  if (picked !== null) plan.edit(graph => graph.updateTaskStartTime(rowId, picked))
}

/** To the right of the cell, or of the grid where that cuts the cell off; upwards when there is no room below. */
function placeOfPicker(root: HTMLElement, anchor: HTMLElement, store: GanttStore): PopoverOptions {
  const [layer, cell] = [root.getBoundingClientRect(), anchor.getBoundingClientRect()]
  const gridWidth = Math.min(store.gridWidth, gridMaxWidthOf(store))
  const opensUpwards = cell.top - layer.top + DATE_PICKER_HEIGHT > layer.height
  // In a low chart there is no room above either, and the chart would cut off the arrows that turn the month.
  const lacksRoomAbove = opensUpwards && cell.bottom - layer.top < DATE_PICKER_HEIGHT
  return {
    placement: opensUpwards ? 'right-bottom' : 'right-top',
    offset: GAP,
    teleportTo: root,
    popoverStyle: {
      ...(cell.right - layer.left > gridWidth && { left: px(gridWidth + GAP) }),
      ...(lacksRoomAbove && { top: px(DATE_PICKER_HEIGHT) }),
    },
  }
}
