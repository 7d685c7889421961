import type { GanttInputs } from '../../state/inputs'
import { useGanttStore } from '../../state/lookups'
import type { GanttScaleCell, GanttStore } from '../../state/store'
import { px } from '../../styles/classNames'

/** The cells of the header's last row: those near the view. */
export const finestCellsOf = (store: GanttStore): readonly GanttScaleCell[] => store.scaleRows.at(-1)?.items ?? []

const columnOf = ({ left, width }: GanttScaleCell) => ({ left: px(left), width: px(width) })

export function GridNonWorkingDays({ inputs: { taskGraph } }: { readonly inputs: GanttInputs }) {
  const store = useGanttStore()
  if (store.minUnit === 'month') return null
  return (
    <div class="gantt-layer">
      {finestCellsOf(store)
        .filter(({ date }) => !taskGraph.isWorkingDay(date))
        .map(cell => (
          <div key={cell.date} class="gantt-non-working-day-cell" style={columnOf(cell)} />
        ))}
    </div>
  )
}

/** The line at the start of today: the right border of yesterday. */
export function GridToday() {
  const store = useGanttStore()
  const yesterday = store.minUnit === 'day' && finestCellsOf(store).find(cell => cell.precedesToday)
  return yesterday ? <div class="gantt-today" style={columnOf(yesterday)} /> : null
}
