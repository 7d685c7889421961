import { computed, effect, type ReadonlySignal, type Signal } from '@preact/signals'
import { type Stop, stopAll } from '../../state/observable'
import type { GanttState } from '../../state/plan'
import { cellWidthOf } from '../../state/sizes'
import { getMinUnit } from '../../time/timeUnits'
import { axisAround, axisFilling, cellCountOf, cellsBefore, scaleRowOf, type TimeAxis, timeScalesOf } from './timeAxis'

/** The header has cells for this many pixels on either side of the view, and gets others only in steps of that size. */
const MARGIN = 400

/** Keeps the store's axis, its header rows and their sizes up to date. */
export function publishAxis({ inputs, config, store, plan }: GanttState, scrollLeft: Signal<number>): Stop {
  const timeScales = computed(() => timeScalesOf(inputs.locale, inputs.supportHour))
  const minUnit = computed(() => getMinUnit(timeScales.value))
  const cellWidth = computed(() => cellWidthOf(config, store, minUnit.value))
  const aroundTasks = computed(() => axisAround(plan.rows.tasks, minUnit.value, config.spacingScale, Date.now()))
  const axis = computed(() => {
    if (inputs.isExportMode || (inputs.showGrid && store.gridWidth === 0)) return aroundTasks.value
    const besideGrid = store.ganttWidth - (inputs.showGrid ? store.gridWidth : 0)
    return axisFilling(aroundTasks.value, besideGrid, cellWidth.value)
  })
  const viewStart = computed(() => Math.floor(scrollLeft.value / MARGIN) * MARGIN)

  return stopAll(
    keepTimeInView(axis, cellWidth, scrollLeft),
    effect(() => store.setTimeScalesHeight(timeScales.value.length * config.rowHeight)),
    effect(() => {
      const stretch = inputs.isExportMode
        ? { from: 0, to: Number.POSITIVE_INFINITY }
        : { from: viewStart.value - MARGIN, to: viewStart.value + store.ganttWidth + 2 * MARGIN }
      const scaleRows = timeScales.value.map(scale =>
        scaleRowOf(scale, axis.value, cellWidth.value, stretch, Date.now()),
      )
      store.setScalePayload({ ...axis.value, scaleRows })
      store.setChartFullWidth(cellCountOf(axis.value) * cellWidth.value)
    }),
  )
}

/**
 * The axis begins some way before the first task. When that moves, the view moves along: else the dropped bar would
 * jump back, and all others aside. Another plan's axis may not reach there.
 */
function keepTimeInView(
  axis: ReadonlySignal<TimeAxis>,
  cellWidth: ReadonlySignal<number>,
  scrollLeft: Signal<number>,
): Stop {
  let last = axis.peek()
  return effect(() => {
    const { minUnit, startScale } = last
    last = axis.value
    const left = scrollLeft.peek() + cellsBefore(last, startScale) * cellWidth.peek()
    const isOnAxis = left >= 0 && left < cellCountOf(last) * cellWidth.peek()
    if (last.minUnit === minUnit && isOnAxis) scrollLeft.value = left
  })
}
