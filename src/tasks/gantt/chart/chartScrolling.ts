import { effect } from '@preact/signals'
import { OverlayScrollbars } from 'overlayscrollbars'
import { hasCommandKey, listen } from '../pointer/domEvents'
import { type Stop, stopAll, watch } from '../state/observable'
import { reportScroll, syncScroll } from '../state/scrollSync'
import { cellWidthOf, scrollsVertically, scrollTopShowing, viewportHeightOf } from '../state/sizes'
import { cellCountOf } from './axis/timeAxis'
import type { Chart } from './chartState'

/** In milliseconds. Measuring lays the chart out several times, so the steps of a running zoom go without. */
const MEASURING_DELAY = 100

/** Scroll bars, the wheel's zoom, and the scroll to a task that is picked in the grid. */
export function makeScrollable(container: HTMLElement, viewport: HTMLElement, chart: Chart): Stop {
  const { config, store } = chart

  function handleWheel(event: WheelEvent): void {
    if (!hasCommandKey(event)) return
    event.preventDefault()
    const anchorX = event.clientX - container.getBoundingClientRect().left
    chart.performZoom(width => width - Math.sign(event.deltaY) * config.zoom.step, anchorX)
  }

  return stopAll(
    addScrollbars(container, viewport, chart),
    syncScroll(viewport, 'chart', store),
    listen(viewport, 'scroll', () => {
      chart.scrollLeft.value = viewport.scrollLeft
    }),
    listen(container, 'wheel', handleWheel, { passive: false }),
    watch(
      () => (store.selectedTaskIds.length === 1 ? store.selectedTaskIds[0] : undefined),
      taskId => taskId !== undefined && store.selectBy === 'grid' && scrollToTask(chart, taskId),
    ),
  )
}

/** The browser may stop short of the place: the chart then knows where it really stands. */
export function scrollChartTo(chart: Chart, place: Pick<ScrollToOptions, 'left' | 'top'>): void {
  const viewport = chart.viewport.current
  if (!viewport) return
  viewport.scrollTo(place)
  chart.scrollLeft.value = viewport.scrollLeft
  if (place.top !== undefined) reportScroll(viewport, 'chart', chart.store)
}

/** To the first row, and just before the end of the axis's empty margin; without tasks, to its middle. */
export function scrollToBeginning(chart: Chart): void {
  const { config, store, plan, viewport } = chart
  const cellWidth = cellWidthOf(config, store)
  const halfView = Math.floor((viewport.current?.clientWidth ?? 0) / 2 / cellWidth)
  const cell = plan.rows.tasks.length > 0 ? config.spacingScale - 1 : Math.floor(cellCountOf(store) / 2) - halfView
  scrollChartTo(chart, { left: cell * cellWidth, top: 0 })
}

function scrollToTask(chart: Chart, taskId: string): void {
  const { config, store } = chart
  const bar = chart.barOf(taskId)
  if (!bar?.width) return
  const height = viewportHeightOf(store)
  const isInView = bar.top > store.scrollTop && bar.top < store.scrollTop + height
  scrollChartTo(chart, {
    left: bar.left - cellWidthOf(config, store),
    top: isInView ? undefined : scrollTopShowing(bar.top, height, config.rowHeight, store.chartFullHeight),
  })
}

function addScrollbars(container: HTMLElement, viewport: HTMLElement, chart: Chart): Stop {
  const { inputs } = chart
  const writtenIn = focusedInFrame()
  // Given no viewport, the library would move the component's children into one of its own.
  const scrollbars = OverlayScrollbars(
    { target: container, elements: { viewport } },
    {
      // It is not told to measure: on such a call it would hide the whole chart and lay it out anew.
      update: {
        ignoreMutation: mutation => !resizesBody(mutation),
        debounce: { mutation: MEASURING_DELAY, env: MEASURING_DELAY, resize: null, event: null },
        elementEvents: null,
      },
      scrollbars: { theme: 'gantt-scrollbar', autoHideDelay: 0 },
    },
  )
  // On first use the library tries out the focus, and gives it back to the frame, but not to the text in it.
  writtenIn?.focus({ preventScroll: true })
  return stopAll(
    effect(() => void scrollbars.options({ scrollbars: { autoHide: inputs.scrollbarsAutoHide } })),
    watch(
      () => scrollsVertically(chart),
      scrolls => {
        scrollbars.options({ overflow: { y: scrolls ? 'scroll' : 'hidden' } })
        // Else the first row could stay out of reach after a fold.
        if (!scrolls) scrollChartTo(chart, { top: 0 })
      },
      { immediate: true },
    ),
    () => scrollbars.destroy(),
  )
}

/** Null in a frame of another origin, too. */
function focusedInFrame(): HTMLElement | null {
  const { activeElement } = document
  const page = activeElement instanceof HTMLIFrameElement ? activeElement.contentDocument : null
  return page?.querySelector<HTMLElement>(':focus') ?? null
}

/** Rows come and go all the time and change no size. */
const resizesBody = ({ target, attributeName }: MutationRecord): boolean =>
  attributeName === 'style' && target instanceof Element && target.matches('.gantt-chart-body')
