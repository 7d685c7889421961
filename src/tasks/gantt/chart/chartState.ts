import { batch, computed, effect, type Signal, signal } from '@preact/signals'
import { createRef, type RefObject } from 'preact'
import { clamp } from '../../../basics/numbers'
import { type Stop, stopAll, watch } from '../state/observable'
import type { GanttState } from '../state/plan'
import { cellWidthOf, viewportHeightOf, virtualRangeOf } from '../state/sizes'
import { publishAxis } from './axis/publishAxis'
import type { LinkSource, MovingDiffData } from './bars/barEdits'
import { type Bar, placeBar } from './bars/barGeometry'
import { calculateScrollAfterZoom, cellWidthToZoom, narrowerStop, widerStop, zoomToCellWidth } from './zoom'

/** The side with the bars: what it knows beyond the store, and what can be asked of it. */
export interface Chart extends GanttState {
  /** The element that scrolls, once it is there. */
  readonly viewport: RefObject<HTMLDivElement | null>
  /** Where the viewport stands; after a zoom, where it is to stand as soon as the body has its new width. */
  readonly scrollLeft: Signal<number>
  readonly linkFrom: Signal<LinkSource | null>
  readonly movingDiffData: Signal<MovingDiffData | null>
  /** With the preview of a running drag; null for a task that is hidden or has no dates. Observable. */
  barOf(taskId: string): Bar | null
  /** Keeps the time in place that lies `anchorX` pixels into the view; by default the one in the middle. */
  performZoom(next: (cellWidth: number) => number, anchorX?: number): void
  zoomIn(): void
  zoomOut(): void
  setZoom(level: number): void
  /** Makes each selected task wait for the one selected before it. */
  linkTasks(): void
  /** Keeps the store's axis and drawn rows up to date, and tells the page the zoom. */
  start(): Stop
}

export function createChart(state: GanttState): Chart {
  const { inputs, config, store, plan } = state
  const viewport = createRef<HTMLDivElement>()
  const scrollLeft = signal(0)
  const movingDiffData = signal<MovingDiffData | null>(null)
  const placedBars = computed(() => placeBarsOnDemand(state))

  function performZoom(next: (cellWidth: number) => number, anchorX?: number): void {
    if (!viewport.current) return
    const before = cellWidthOf(config, store)
    const after = clamp(next(before), config.zoom.min, config.zoom.max)
    if (after === before || Number.isNaN(after)) return
    const anchor = anchorX ?? viewport.current.clientWidth / 2
    batch(() => {
      store.setZoomCellWidth(after)
      scrollLeft.value = calculateScrollAfterZoom(scrollLeft.value, anchor, after / before)
    })
  }

  const zoomLevel = () => cellWidthToZoom(cellWidthOf(config, store), config.zoom.min, config.zoom.max)

  return {
    ...state,
    viewport,
    scrollLeft,
    linkFrom: signal(null),
    movingDiffData,
    barOf(taskId) {
      const bar = placedBars.value(taskId)
      return bar && movingDiffData.value?.id === taskId ? { ...bar, ...movingDiffData.value } : bar
    },
    performZoom,
    zoomIn: () => performZoom(width => widerStop(width, config.zoom)),
    zoomOut: () => performZoom(width => narrowerStop(width, config.zoom)),
    setZoom: level => performZoom(() => zoomToCellWidth(level, config.zoom.min, config.zoom.max)),
    linkTasks() {
      if (inputs.readonly || store.selectedTaskIds.length < 2) return
      plan.edit(graph => graph.linkTasks(store.selectedTaskIds))
      store.setSelect({ taskIds: [] })
    },
    start: () =>
      stopAll(
        publishAxis(state, scrollLeft),
        publishVirtualRange(state),
        watch(zoomLevel, level => inputs.onZoomChange(level), { immediate: true }),
      ),
  }
}

/** Only the bars that are asked for are placed; each stays the same record, so that it isn't drawn again. */
function placeBarsOnDemand({ config, store, plan }: GanttState): (taskId: string) => Bar | null {
  const { tasks, indexById } = plan.rows
  const { minUnit, startScale, endScale } = store
  const { rowHeight } = config
  const cellWidth = cellWidthOf(config, store)
  const placed = new Map<string, Bar | null>()
  return taskId => {
    const index = indexById.get(taskId)
    if (index !== undefined && !placed.has(taskId)) {
      placed.set(taskId, placeBar(tasks[index]!, index, { minUnit, startScale, endScale }, cellWidth, rowHeight))
    }
    return placed.get(taskId) ?? null
  }
}

function publishVirtualRange({ config, store, plan }: GanttState): Stop {
  const firstRow = computed(() => Math.floor(store.scrollTop / config.rowHeight))
  return effect(() => {
    const { rowHeight } = config
    const rowCount = plan.rows.tasks.length
    store.setVirtualTaskRange(virtualRangeOf(firstRow.value * rowHeight, viewportHeightOf(store), rowHeight, rowCount))
  })
}
