import { batch, effect } from '@preact/signals'
import type { Stop } from '../state/observable'
import type { GanttState } from '../state/plan'
import { fullHeightOf, spacingBetweenGridAndChart } from '../state/sizes'
import type { GanttStore } from '../state/store'

/** One empty row follows the last task; on the screen as many more as fill the view. */
export function publishChartHeight({ inputs, config, store, plan }: GanttState): Stop {
  return effect(() => {
    const { rowHeight } = config
    const rowsInView = inputs.isExportMode ? 0 : Math.ceil((store.ganttHeight - store.timeScalesHeight) / rowHeight)
    store.setChartFullHeight(Math.max(plan.rows.tasks.length + 1, rowsInView) * rowHeight)
  })
}

/** On the screen the chart is as large as its element. */
export function followElementSize(root: HTMLElement, store: GanttStore): Stop {
  const measure = () =>
    batch(() => {
      store.setGanttWidth(root.clientWidth)
      store.setGanttHeight(root.clientHeight)
    })
  let frame = 0
  const observer = new ResizeObserver(() => {
    cancelAnimationFrame(frame)
    frame = requestAnimationFrame(measure)
  })
  observer.observe(root)
  measure()
  return () => {
    observer.disconnect()
    cancelAnimationFrame(frame)
  }
}

/** For an export it is as large as all that it holds. */
export function followContentSize(root: HTMLElement, { inputs, store }: GanttState): Stop {
  const borders = [...root.querySelectorAll('.gant-panel')]
    .map(panel => getComputedStyle(panel))
    .flatMap(style => [style.borderLeftWidth, style.borderRightWidth])
    .reduce((sum, width) => sum + (Number.parseFloat(width) || 0), 0)
  return effect(() => {
    const grid = inputs.showGrid ? store.gridWidth + spacingBetweenGridAndChart : 0
    store.setGanttWidth(store.chartFullWidth + grid + borders)
    store.setGanttHeight(fullHeightOf(store))
  })
}
