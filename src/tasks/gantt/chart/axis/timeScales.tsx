/*
 * Draws the chart's header from rows that the store has already laid out, so a cell's left and
 * width are used as they come. The row of the smallest unit also carries the day layers and grid
 * lines, put before its cells.
 */
import type { GanttInputs } from '../../state/inputs'
import { useGanttConfig, useGanttStore } from '../../state/lookups'
import { classNames, px } from '../../styles/classNames'
import { GridNonWorkingDays, GridToday } from './dayLayers'
import { GridCell } from './gridLines'

/** The header: months over days, and hours below them if the chart has them. */
export function TimeScales({ inputs }: { readonly inputs: GanttInputs }) {
  const { config } = useGanttConfig()
  const { scaleRows, minUnit, chartFullWidth, timeScalesHeight } = useGanttStore()
  // Within a row the cell's date can serve as its key, because scaleRowOf begins each cell where
  // the one before ended. The finest row gets no is-today class, whatever precedesToday says;
  // there GridToday is rendered instead.
  return (
    <div
      class="gantt-time-scales"
      data-min-unit={minUnit}
      style={{ width: px(chartFullWidth), height: px(timeScalesHeight) }}
    >
      {scaleRows.map(({ unit, items }) => (
        <div key={unit} class={classNames('gantt-time-scale-row', { 'is-finest': unit === minUnit })}>
          {unit === minUnit && (
            <>
              <GridNonWorkingDays inputs={inputs} />
              <GridCell gridRenderMode={inputs.gridRenderMode} height={config.rowHeight} />
              <GridToday />
            </>
          )}
          {items.map(({ value, left, width, date, precedesToday }) => (
            <div
              key={date}
              class={classNames('gantt-time-scale-cell', { 'is-today': unit !== minUnit && precedesToday })}
              style={{ left: px(left), width: px(width) }}
            >
              {unit === minUnit ? value : <span>{value}</span>}
            </div>
          ))}
        </div>
      ))}
    </div>
  )
}
