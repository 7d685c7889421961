/*
 * Renders the scrolling side of the chart and ties it to the DOM. Highlights, links and bars are
 * drawn from the plan and the store, while layout effects attach pointer and scroll handling and
 * set the scroll position once the elements exist. Those effects run in the order they stand in,
 * so the jump to the beginning comes after the restored position and wins when both are due.
 */
import { useLayoutEffect, useRef } from 'preact/hooks'
import { throttle } from '../../../toolkit/async/throttle'
import { listen, MOVE_THROTTLE_MS } from '../pointer/domEvents'
import { useGanttConfig, useGanttStore } from '../state/lookups'
import { type Stop, stopAll } from '../state/observable'
import { cellWidthOf, drawnRangeOf } from '../state/sizes'
import { px } from '../styles/classNames'
import { GridNonWorkingDays, GridToday } from './axis/dayLayers'
import { GridCell } from './axis/gridLines'
import { TimeScales } from './axis/timeScales'
import { barUnder } from './bars/barGestures'
import { Bars } from './bars/bars'
import { makeScrollable, scrollChartTo, scrollToBeginning } from './chartScrolling'
import type { Chart } from './chartState'
import { Links } from './links/links'

/** The header, which stays on top, and below it the layers of the body from back to front. */
export function GanttChart({ chart }: { readonly chart: Chart }) {
  const { inputs, plan, viewport } = chart
  const { isExportMode } = inputs
  const { config } = useGanttConfig()
  const store = useGanttStore()
  const container = useRef<HTMLDivElement>(null)

  useLayoutEffect(() => listenToPointer(container.current!, chart), [chart])
  useLayoutEffect(
    () => (isExportMode ? undefined : makeScrollable(container.current!, viewport.current!, chart)),
    [chart, isExportMode],
  )
  // The new position, after a zoom or with another axis, can be reached only now that the body has its new width.
  useLayoutEffect(
    () => scrollChartTo(chart, { left: chart.scrollLeft.peek() }),
    [cellWidthOf(config, store), store.startScale],
  )
  const isMeasured = !isExportMode && store.ganttWidth > 0
  // Waits for a width because the starting place can depend on how much is in view. Whether there
  // are tasks counts only as yes or no, so adding one to a plan that already has some leaves the
  // view where it is.
  useLayoutEffect(() => {
    if (isMeasured) scrollToBeginning(chart)
  }, [isMeasured, plan.rows.tasks.length > 0, plan.identity])

  return (
    <div ref={container} class="gantt-chart" style={{ maxHeight: px(store.ganttHeight) }}>
      <div ref={viewport} class="gantt-chart-viewport">
        <TimeScales inputs={inputs} />
        <div class="gantt-chart-body" style={{ width: px(store.chartFullWidth), height: px(store.chartFullHeight) }}>
          <GridNonWorkingDays inputs={inputs} />
          <GridCell gridRenderMode={inputs.gridRenderMode} height={store.chartFullHeight} />
          <RowHighlights chart={chart} />
          <GridToday />
          <Links chart={chart} />
          <Bars chart={chart} />
        </div>
      </div>
    </div>
  )
}

/** The hovered row and the selected ones. */
function RowHighlights({ chart: { inputs, plan } }: { readonly chart: Chart }) {
  const { rowHeight } = useGanttConfig().config
  const store = useGanttStore()
  const { start, end } = drawnRangeOf({ inputs, store, plan })
  const selected = new Set(store.selectedTaskIds)
  return (
    <div class="gantt-layer">
      {plan.rows.tasks.slice(start, end).map(({ id }, index) => {
        const state = selected.has(id) ? 'is-selected' : id === store.hoveredTaskId && 'is-hovered'
        // The index counts within the slice, so start is added back: with start 10, index 2
        // belongs to row 12. A row that is neither selected nor hovered yields false, which
        // renders nothing.
        return (
          state && <div key={id} class={`gantt-grid-row ${state}`} style={{ top: px((start + index) * rowHeight) }} />
        )
      })}
    </div>
  )
}

function listenToPointer(container: HTMLElement, chart: Chart): Stop {
  const { inputs, config, store, plan } = chart

  const handleHover = throttle(({ clientY }: MouseEvent) => {
    // From page to body coordinates: with the container at 100, the pointer at 250, 300 scrolled
    // and a header of 60, y is 250 - 100 + 300 - 60 = 390, which is row 8 if rows are 44 high.
    // Outside the rows the lookup finds nothing and the last hovered row stays.
    const y = clientY - container.getBoundingClientRect().top + store.scrollTop - store.timeScalesHeight
    const row = plan.rows.tasks[Math.floor(y / config.rowHeight)]
    if (row) store.setHoveredTaskId(row.id)
  }, MOVE_THROTTLE_MS)

  function handleContextMenu(event: MouseEvent): void {
    event.preventDefault()
    // The browser's own menu is already suppressed by now, so where these conditions fail no menu
    // opens at all.
    if (inputs.readonly || store.selectedTaskIds.length < 2 || !barUnder(event, container, chart)) return
    const items = [{ label: inputs.l10n('Link Tasks'), click: chart.linkTasks }]
    inputs.onTaskContextmenu({ items, x: event.clientX, y: event.clientY })
  }

  // The cancel is part of the stop, so that a delayed hover doesn't reach the store after the
  // listeners are gone.
  return stopAll(
    listen(container, 'mousemove', handleHover),
    listen(container, 'contextmenu', handleContextMenu),
    handleHover.cancel,
  )
}
