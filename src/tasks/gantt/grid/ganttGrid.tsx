/*
 * Draws the table half of the chart: a header once the time scales have a height, then the rows in
 * the range that drawnRangeOf gives, then the handle that changes the width. Widths, scroll
 * position, hover and selection are read from the store, and hovering, resizing and deselecting
 * write back to it. Edits take another way: the cells get onCellEdit and hand them up to the
 * owner.
 */
import { useComputed } from '@preact/signals'
import { useLayoutEffect, useRef } from 'preact/hooks'
import { closestTo, hasSelectionKey, isSecondary, isSecondClick, listen } from '../pointer/domEvents'
import { useGanttConfig, useGanttStore } from '../state/lookups'
import { stopAll } from '../state/observable'
import type { GanttPlan } from '../state/plan'
import { drawnRangeOf, gridMaxWidthOf, viewportHeightOf } from '../state/sizes'
import type { GanttStore } from '../state/store'
import { classNames, px } from '../styles/classNames'
import { type CellProps, DurationCell, HeaderCell, StartDateCell, TaskNameCell } from './cells'
import { COLUMNS_WIDTH, columns } from './columns'
import { NoTask } from './noTask'
import { Resizer } from './resizer'

/**
 * Bounds only the dragging: the width drawn falls below it when the maximum is smaller.
 */
const MIN_WIDTH = 200

interface GridProps extends Omit<CellProps, 'task'> {
  readonly plan: GanttPlan
}

/** The table beside the chart. It doesn't scroll by itself: it shows the chart's rows at the chart's heights. */
export function GanttGrid(props: GridProps) {
  const { inputs } = props
  const store = useGanttStore()
  const grid = useRef<HTMLDivElement>(null)
  useLayoutEffect(() => {
    // Each mount starts again from the columns' own width, so a dragged width doesn't outlive
    // hiding the grid.
    store.setGridWidth(COLUMNS_WIDTH)
    return stopAll(
      listen(window, 'mouseup', event => deselectCellElsewhere(event, grid.current!, store)),
      listen(grid.current!, 'contextmenu', event => event.preventDefault()),
    )
  }, [store])

  const maxWidth = gridMaxWidthOf(store)
  // Until both widths are known no width is set, so that the grid isn't drawn at one computed from
  // zeros.
  const isMeasured = store.gridWidth > 0 && store.ganttWidth > 0
  // With 500 in the store and a maximum of 400, the screen shows 400 and an export 500. The store
  // keeps its 500, so the grid widens again when the maximum grows.
  const width = inputs.isExportMode ? store.gridWidth : Math.min(store.gridWidth, maxWidth)
  return (
    <div ref={grid} class="gantt-grid" style={isMeasured ? { width: px(width) } : {}}>
      {store.timeScalesHeight > 0 && (
        <div class="gantt-grid-header-row" style={{ height: px(store.timeScalesHeight) }}>
          {columns.map(column => (
            <HeaderCell key={column.id} column={column} title={inputs.l10n(column.text)} />
          ))}
        </div>
      )}
      <div class="gantt-grid-body" style={{ height: px(viewportHeightOf(store)) }}>
        <Rows {...props} />
      </div>
      <Resizer width={width} minWidth={MIN_WIDTH} maxWidth={maxWidth} onChange={store.setGridWidth} />
    </div>
  )
}

function Rows({ plan, inputs, onCellEdit }: GridProps) {
  const { rowHeight } = useGanttConfig().config
  const store = useGanttStore()
  const { tasks } = plan.rows
  if (tasks.length === 0) return <NoTask available={inputs.available} l10n={inputs.l10n} />
  const { start, end, from } = drawnRangeOf({ inputs, store, plan })
  // The block is as high as all the rows plus one, though it holds only the drawn slice. The shift
  // puts that slice in its place: with from at 80 and scrollTop at 95 it moves up by 15 pixels.
  return (
    <div style={{ height: px((tasks.length + 1) * rowHeight), transform: `translateY(${px(from - store.scrollTop)})` }}>
      {tasks.slice(start, end).map(task => (
        <Row key={task.id} task={task} inputs={inputs} onCellEdit={onCellEdit} />
      ))}
    </div>
  )
}

function Row(props: CellProps) {
  // A row is keyed by its id, which therefore never changes.
  const { id } = props.task
  const store = useGanttStore()
  // The result is a string, so a hover or selection change that doesn't concern this row gives an
  // equal value and doesn't draw it again.
  const states = useComputed(() =>
    classNames('gantt-grid-row', {
      'is-hovered': store.hoveredTaskId === id,
      'is-selected': store.selectedTaskIds.includes(id),
    }),
  )
  return (
    <div class="gantt-grid-row-container">
      <div class={states.value} data-id={id} onPointerEnter={() => store.setHoveredTaskId(id)}>
        <TaskNameCell task={props.task} />
        <StartDateCell {...props} />
        <DurationCell {...props} />
      </div>
    </div>
  )
}

function deselectCellElsewhere(event: MouseEvent, grid: HTMLElement, store: GanttStore): void {
  // An edit in progress needs its selected cell, so a release during one must not clear it.
  if (isSecondary(event) || isSecondClick(event) || hasSelectionKey(event) || store.isCellEditing) return
  const cell = closestTo(event, '[data-column-id="duration"], [data-column-id="start"]')
  // The cell of another chart in the page doesn't count.
  if (!cell || !grid.contains(cell)) store.setSelectedCell(null)
}
