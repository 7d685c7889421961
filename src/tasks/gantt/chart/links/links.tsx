/*
 * Draws each visible dependency as a line and an arrow tip in one SVG layer. Row indices decide
 * which dependencies matter, the chart supplies the bars at both ends, and the geometry turns
 * these into points. Because the bars include the preview of a running drag, links follow a bar
 * while it moves.
 */
import { useGanttConfig, useGanttStore } from '../../state/lookups'
import { drawnRangeOf } from '../../state/sizes'
import { classNames } from '../../styles/classNames'
import type { Chart } from '../chartState'
import { getDependencyPoints } from './linkGeometry'

/** The dependencies that begin in, end in or cross the drawn rows. Those of the one selected task lie on top. */
export function Links({ chart }: { readonly chart: Chart }) {
  const { inputs, plan } = chart
  const { rowHeight } = useGanttConfig().config
  const store = useGanttStore()
  const { dependencies, indexById } = plan.rows
  const { start, end } = drawnRangeOf({ inputs, store, plan })
  const activeId = store.selectedTaskIds.length === 1 ? store.selectedTaskIds[0] : null

  const links = dependencies.flatMap(dependency => {
    const { fromTaskId, toTaskId } = dependency
    const from = indexById.get(fromTaskId)
    const to = indexById.get(toTaskId)
    // With rows 10 to 19 drawn, a link from row 2 to row 50 passes, since it crosses them; one
    // between rows 3 and 5 doesn't, nor does one between 20 and 25, as end is exclusive.
    if (from === undefined || to === undefined || Math.max(from, to) < start || Math.min(from, to) >= end) return []
    const points = getDependencyPoints(dependency, chart.barOf(fromTaskId), chart.barOf(toTaskId), rowHeight)
    if (!points) return []
    const isConflict = inputs.taskGraph.isConflictDependency(fromTaskId, toTaskId)
    const isActive = activeId === fromTaskId || activeId === toTaskId
    return { key: `${from} ${to}`, points, isConflict, isActive }
  })
  // SVG paints later elements over earlier ones, so active links go last, and within each group
  // conflicts lie above the rest.
  links.sort((a, b) => Number(a.isActive) - Number(b.isActive) || Number(a.isConflict) - Number(b.isConflict))

  return (
    <svg class="gantt-layer" width={store.chartFullWidth} height={store.chartFullHeight} aria-hidden="true">
      {links.flatMap(({ key, points, isConflict, isActive }) => {
        const states = { 'is-disabled': isConflict, 'is-active': isActive }
        return [
          <polyline key={key} class={classNames('gantt-task-link-line', states)} points={points.lineCoords} />,
          <polyline
            key={`${key} tip`}
            class={classNames('gantt-task-link-arrow', states)}
            points={points.arrowCoords}
          />,
        ]
      })}
    </svg>
  )
}
