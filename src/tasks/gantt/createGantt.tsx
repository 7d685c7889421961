import { computed } from '@preact/signals'
import { createRef, render } from 'preact'
import { createChart } from './chart/chartState'
import { type ExportOptions, type ExportResult, exportChart } from './export/exportChart'
import { type PrintJob, type PrintOptions, preparePrint } from './export/preparePrint'
import { waitForFonts } from './export/waiting'
import { App } from './root/app'
import { type CellDirection, endEditingOfUndrawnCell, moveCellCursor } from './root/cellCursor'
import { contextsOf } from './root/contexts'
import { publishChartHeight } from './root/sizing'
import { createGanttConfig, type GanttConfig } from './state/config'
import { type GanttInputs, withDefaults } from './state/inputs'
import { GANTT_CONFIG_KEY, GANTT_STORE_KEY } from './state/lookups'
import { assignPresent, observable, stopAll, watch } from './state/observable'
import { createPlan } from './state/plan'
import { createGanttStore } from './state/store'

/** A mounted chart. An operation that its `GanttContexts` don't allow does nothing. */
export interface Gantt {
  selectTask(taskIds: readonly string[]): void
  /** Also the tasks that are folded away. */
  selectAll(): void
  zoomIn(): void
  zoomOut(): void
  /** From 1 to 100. */
  setZoom(level: number): void
  updateConfig(partial: Partial<GanttConfig>): void
  /** A picture of the whole plan. Without tasks it rejects with a plain text. */
  exportChart(options?: ExportOptions): Promise<ExportResult>
  /** The whole plan, cut into pages. Without tasks it rejects with a plain text. */
  preparePrint(options?: PrintOptions): Promise<PrintJob>
  navigateCellSelection(direction: CellDirection): void
  /** Opens the editor of the selected cell. */
  editCell(): void
  /** Makes each selected task wait for the one selected before it, and clears the selection. */
  linkTasks(): void
  /** The inputs that aren't named stay as they are. */
  update(someInputs: Partial<GanttInputs>): void
  unmount(): void
}

/** Shows a chart in the element, which it fills, at once. */
export function createGantt(element: Element, given: Partial<GanttInputs> = {}): Gantt {
  const inputs = observable(withDefaults(given))
  const liveConfig = createGanttConfig(inputs.initialConfig)
  const store = createGanttStore()
  const plan = createPlan(inputs, store)
  const chart = createChart({ inputs, config: liveConfig.config, store, plan })
  const contexts = computed(() => contextsOf(chart))
  const scroller = createRef<HTMLDivElement>()

  const stop = stopAll(
    watch(
      () => contexts.value,
      latest => inputs.onContextsChange(latest),
      { immediate: true },
    ),
    watch(
      () => store.selectedTaskIds,
      taskIds => inputs.onSelectedTaskChange(taskIds),
    ),
    chart.start(),
    publishChartHeight(chart),
    endEditingOfUndrawnCell(chart),
    plan.follow(),
  )
  render(
    <GANTT_CONFIG_KEY.Provider value={liveConfig}>
      <GANTT_STORE_KEY.Provider value={store}>
        <App chart={chart} scroller={scroller} />
      </GANTT_STORE_KEY.Provider>
    </GANTT_CONFIG_KEY.Provider>,
    element,
  )

  function inputsOfCopy(): Partial<GanttInputs> {
    const { taskGraph, locale, l10n, dark, showGrid } = inputs
    return { taskGraph, locale, l10n, dark, showGrid }
  }

  return {
    selectTask: taskIds => store.setSelect({ taskIds }),
    selectAll() {
      if (!contexts.value.canSelectAll) return
      store.setSelect({ taskIds: inputs.taskGraph.getAllTasks().map(({ id }) => id), selectBy: 'chart' })
    },
    zoomIn: chart.zoomIn,
    zoomOut: chart.zoomOut,
    setZoom: chart.setZoom,
    updateConfig: liveConfig.updateConfig,
    exportChart: options =>
      contexts.value.canExportChart
        ? exportChart(mountGantt, { ...inputsOfCopy(), ...options })
        : Promise.reject('No tasks to export'),
    preparePrint: options =>
      contexts.value.canExportChart
        ? preparePrint(mountGantt, { ...inputsOfCopy(), ...options })
        : Promise.reject('No tasks to print'),
    navigateCellSelection(direction) {
      if (contexts.value.canNavigateCellSelection) moveCellCursor(chart, direction, scroller.current)
    },
    editCell() {
      if (contexts.value.canEditCell) store.setIsCellEditing(true)
    },
    linkTasks: chart.linkTasks,
    update: someInputs => assignPresent(inputs, someInputs),
    unmount() {
      stop()
      // Closes the date picker, which is a tree of its own.
      store.setIsCellEditing(false)
      render(null, element)
    },
  }
}

/** Shows a chart once the page's fonts are there, and answers the function that takes it away. */
export async function mountGantt(element: Element, inputs: Partial<GanttInputs> = {}): Promise<() => void> {
  await waitForFonts()
  return createGantt(element, inputs).unmount
}
