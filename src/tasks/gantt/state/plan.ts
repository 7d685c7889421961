import { computed, effect, signal } from '@preact/signals'
import type { TaskOperation } from '../../graph/operations/taskOperation'
import type { TaskGraph } from '../../graph/taskGraph'
import type { GanttConfig } from './config'
import type { GanttInputs } from './inputs'
import type { Stop } from './observable'
import { type GanttRows, noRows, readRows } from './rows'
import type { GanttStore } from './store'

/** The chart's observable reading of its graph, which itself changes in place and silently. */
export interface GanttPlan {
  readonly rows: GanttRows
  /** Shows the outcome at once: the graph's own announcement comes a frame later, and a released bar would jump back. */
  edit(change: (graph: TaskGraph) => void): void
  /** Follows the graph's operations, whichever graph it is, and passes them on to the page. */
  follow(): Stop
}

/** All that one chart knows; each of the four is observable. */
export interface GanttState {
  readonly inputs: GanttInputs
  readonly config: GanttConfig
  readonly store: GanttStore
  readonly plan: GanttPlan
}

export function createPlan(inputs: GanttInputs, store: GanttStore): GanttPlan {
  const revision = signal(0)
  const rows = computed(() => {
    void revision.value
    return inputs.available ? readRows(inputs.taskGraph, store.foldedTaskIds) : noRows
  })

  let isStale = false
  function readAnew(): void {
    isStale = false
    revision.value++
  }

  function hear(operation: TaskOperation): void {
    // One reading serves a whole batch.
    if (!isStale) queueMicrotask(readAnew)
    isStale = true
    inputs.onTaskChange(operation)
  }

  return {
    get rows() {
      return rows.value
    },
    edit(change) {
      change(inputs.taskGraph)
      readAnew()
    },
    follow: () =>
      effect(() => {
        const graph = inputs.taskGraph
        graph.addOperationListener(hear)
        return () => graph.removeOperationListener(hear)
      }),
  }
}
