import { clamp } from '../../../src/basics/numbers'
import { dayOf } from '../../../src/document/schedule/localClock'
import { MAX_UNITS_FROM_NOW } from '../../../src/tasks/gantt/chart/axis/timeAxis'
import type { ReadonlyTaskGraph } from '../../../src/tasks/graph/readonlyTaskGraph'

/** The chart's own margin. It also leaves room to put the whole plan off without the view starting over. */
const SPARE_DAYS = 30

/** From today to the plan's first start; 0 for a plan that has begun, or has no dates. */
export function daysAheadOf(graph: ReadonlyTaskGraph): number {
  const first = graph.getAllTasks().reduce((time, { start }) => Math.min(time, start ?? time), Number.POSITIVE_INFINITY)
  return Number.isFinite(first) ? clamp(dayOf(first) - dayOf(Date.now()), 0, MAX_UNITS_FROM_NOW) : 0
}

/**
 * The `spacingScale` with which a plan opens at its first bar. A chart that gets its first rows scrolls to the end of
 * the axis's empty margin, and that lies before the first task only if the margin reaches back to today.
 */
export const marginFor = (daysAhead: number): number => daysAhead + SPARE_DAYS
