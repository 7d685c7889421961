/*
 * Renders one TaskBar per drawn row and attaches the gesture listeners to the element around them.
 * The pending mode is shared: the drag listener writes it, and the bars learn from it whether an
 * edge is being resized.
 */
import { useComputed, useSignal } from '@preact/signals'
import { useLayoutEffect, useRef } from 'preact/hooks'
import { useGanttStore } from '../../state/lookups'
import { rowById } from '../../state/rows'
import { drawnRangeOf } from '../../state/sizes'
import type { Chart } from '../chartState'
import type { MoveMode } from './barEdits'
import { listenForDrags, listenForLinks } from './barGestures'
import { TaskBar } from './taskBar'

/** The layer that holds the bars of the drawn rows, and takes the gestures on them. */
export function Bars({ chart }: { readonly chart: Chart }) {
  const { inputs, plan } = chart
  const { readonly } = inputs
  const store = useGanttStore()
  const layer = useRef<HTMLDivElement>(null)
  const pendingMode = useSignal<MoveMode | null>(null)
  // Computed, so that a change between no mode and move-bar does not render the layer again.
  const isResizing = useComputed(() => pendingMode.value === 'resize-start' || pendingMode.value === 'resize-end').value
  useLayoutEffect(() => listenForLinks(layer.current!, chart), [chart])
  // Becoming readonly runs the returned stop, which also clears the previews and a begun link.
  useLayoutEffect(() => (readonly ? undefined : listenForDrags(layer.current!, chart, pendingMode)), [chart, readonly])

  const { start, end } = drawnRangeOf({ inputs, store, plan })
  const rows = plan.rows.tasks.slice(start, end)
  const linkSource = chart.linkFrom.value && rowById(plan.rows, chart.linkFrom.value.id)
  // The bar where a link began stays rendered when it is scrolled out of the range. The slice is a
  // copy, so the push leaves the plan's rows alone.
  if (linkSource && !rows.includes(linkSource)) rows.push(linkSource)

  return (
    <div ref={layer} class="gantt-bars">
      {rows.map(row => {
        // Skips tasks without dates, and those wholly beyond the axis, whose width is 0.
        const bar = chart.barOf(row.id)
        return bar?.width ? <TaskBar key={row.id} chart={chart} row={row} bar={bar} isResizing={isResizing} /> : null
      })}
    </div>
  )
}
