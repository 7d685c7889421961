/*
 * Lays out the grid and the chart in one scroller and connects them to the store. Layout effects
 * listen for selection, tie the scroller to the store and follow sizes; the sizes in the store
 * come back as the styles below. An inner element of the full height gives the scroller its range,
 * while the panels in it are only as high as the chart. What an effect returns is its cleanup, so
 * a new chart or store replaces the old listeners.
 */
import type { RefObject } from 'preact'
import { useCallback, useLayoutEffect, useRef } from 'preact/hooks'
import type { Chart } from '../chart/chartState'
import { GanttChart } from '../chart/ganttChart'
import { type CellEdit, COLUMNS_WIDTH } from '../grid/columns'
import { GanttGrid } from '../grid/ganttGrid'
import { useGanttConfig, useGanttStore } from '../state/lookups'
import { syncScroll } from '../state/scrollSync'
import { fullHeightOf, scrollsVertically, spacingBetweenGridAndChart } from '../state/sizes'
import { classNames, px } from '../styles/classNames'
import { handleCellEdit } from './cellEdits'
import { followContentSize, followElementSize } from './sizing'
import { listenForSelection } from './taskSelection'

interface AppProps {
  readonly chart: Chart
  /** Gets the element that scrolls both panels. */
  readonly scroller: RefObject<HTMLDivElement | null>
}

/** The grid and the chart side by side. They stay pinned in a scroller of their own, so that the wheel works over both. */
export function App({ chart, scroller }: AppProps) {
  const { inputs, plan } = chart
  const { isExportMode } = inputs
  const { rowHeight } = useGanttConfig().config
  const store = useGanttStore()
  const root = useRef<HTMLDivElement>(null)
  // The root is read when an edit comes, not when this is drawn: on the first pass it is still
  // null.
  const onCellEdit = useCallback((edit: CellEdit) => handleCellEdit(chart, root.current!, edit), [chart])

  useLayoutEffect(() => listenForSelection(root.current!, chart), [chart])
  useLayoutEffect(() => syncScroll(scroller.current!, 'gantt', store), [store])
  // An export takes its size from the content, the screen from the element around it. Switching
  // modes stops one before the other starts.
  useLayoutEffect(
    () => (isExportMode ? followContentSize(root.current!, chart) : followElementSize(root.current!, store)),
    [chart, isExportMode],
  )

  const height = px(store.ganttHeight)
  // Hidden takes away the scroll bar, but code can still set scrollTop.
  const overflowY = !isExportMode && scrollsVertically(chart) ? 'auto' : 'hidden'
  // The row width handed to the style sheet never falls below COLUMNS_WIDTH, so a grid dragged
  // narrower doesn't squeeze its columns.
  return (
    <div
      ref={root}
      class={classNames('gantt-root', { 'is-export': isExportMode, 'is-readonly': inputs.readonly })}
      data-theme={inputs.dark ? 'dark' : 'light'}
      data-platform={inputs.platform}
      style={{
        '--gantt-grid-row-width': px(Math.max(store.gridWidth, COLUMNS_WIDTH)),
        '--gantt-grid-row-height': px(rowHeight),
      }}
    >
      <div ref={scroller} class="gantt-scroller" style={{ width: px(store.ganttWidth), height, overflowY }}>
        <div style={{ height: px(fullHeightOf(store)) }}>
          <div class="gantt-panels" style={{ height, gap: px(spacingBetweenGridAndChart) }}>
            {inputs.showGrid && (
              <div class="gant-panel is-grid">
                <GanttGrid inputs={inputs} plan={plan} onCellEdit={onCellEdit} />
              </div>
            )}
            <div class="gant-panel is-chart">
              <GanttChart chart={chart} />
            </div>
          </div>
        </div>
      </div>
    </div>
  )
}
