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
  /** Changes when the page gives the chart another plan, and not when it gives it the same one as a new graph. */
  readonly identity: number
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
  const identity = signal(0)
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
    get identity() {
      return identity.value
    },
    edit(change) {
      change(inputs.taskGraph)
      readAnew()
    },
    follow() {
      let last = inputs.taskGraph
      return effect(() => {
        const graph = inputs.taskGraph
        if (!isSamePlan(last, graph)) identity.value = identity.peek() + 1
        last = graph
        graph.addOperationListener(hear)
        return () => graph.removeOperationListener(hear)
      })
    },
  }
}

/** Ids alone don't tell: those of many plans count from 1. */
const isSamePlan = (before: TaskGraph, after: TaskGraph): boolean =>
  before === after ||
  after.getAllTasks().some(({ id, name, start }) => {
    const known = before.getTask(id)
    return known !== undefined && (start === known.start || (name !== undefined && name === known.name))
  })
