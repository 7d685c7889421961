/* What the gestures on a bar mean. */
import type { DependencyType } from '../../../graph/dependencies/dependency'
import type { TaskGraph } from '../../../graph/taskGraph'
import { type GanttTimeUnit, getUnitEnd, timeAdder } from '../../time/timeUnits'
import type { Bar } from './barGeometry'

export type MoveMode = 'resize-start' | 'resize-end' | 'move-bar'

/** What is laid over a bar while it is dragged; the graph changes only at the release. */
export interface MovingDiffData extends Pick<Bar, 'id'>, Partial<Pick<Bar, 'left' | 'width' | 'progress'>> {
  /** Where the progress edge is held, as a share of the bar. */
  readonly progressShare?: number
}

/** The marker that was clicked first, of the two that make a link. */
export interface LinkSource {
  readonly id: string
  readonly fromStart: boolean
}

const EDGE_SHARE = 0.2
const WIDEST_EDGE = 40

/** What a press does that many pixels from the bar's left. */
export function getTaskMoveMode(offset: number, width: number): MoveMode {
  const edge = Math.min(EDGE_SHARE * width, WIDEST_EDGE)
  if (offset < edge) return 'resize-start'
  return offset > width - edge ? 'resize-end' : 'move-bar'
}

export const getLinkType = (fromStart: boolean, toStart: boolean): DependencyType =>
  `${fromStart ? 'S' : 'F'}${toStart ? 'S' : 'F'}`

export const canLink = (graph: TaskGraph, fromId: string, toId: string): boolean =>
  graph.getValidDependencyTypes(fromId, toId).canCreateDependency

/** Null where the bar would begin before the axis, or be narrower than a cell. */
export function previewOfDrag(bar: Bar, mode: MoveMode, distance: number, cellWidth: number): MovingDiffData | null {
  const left = mode === 'resize-end' ? bar.left : bar.left + distance
  const width = bar.width + { 'resize-start': -distance, 'resize-end': distance, 'move-bar': 0 }[mode]
  if (left < 0 || width < cellWidth) return null
  return mode === 'move-bar' ? { id: bar.id, left } : { id: bar.id, left, width }
}

/** Changes the task as a drag by so many cells asks. Where the calendar has no working day for it, nothing changes. */
export function applyDrag(
  graph: TaskGraph,
  { id, start, finish }: Pick<Bar, 'id' | 'start' | 'finish'>,
  mode: MoveMode,
  units: number,
  minUnit: GanttTimeUnit,
): void {
  const shifted = (time: number) => timeAdder[minUnit](time, units)
  const getMinFinishTime = (time: number) => getUnitEnd(minUnit, time)

  if (mode === 'resize-end') {
    const newFinish = finishDraggedTo(graph, shifted(finish), units < 0, getMinFinishTime(start))
    if (newFinish !== null) graph.updateTaskTimes(id, start, newFinish)
    return
  }
  const newStart = graph.findNextWorkingDay(shifted(start))
  if (newStart === null) return
  if (mode === 'move-bar') graph.moveTaskStartTime(id, newStart)
  else graph.updateTaskTimes(id, newStart, Math.max(finish, getMinFinishTime(newStart)))
}

/** On a day off, a shrinking bar goes back to the working day before, and a growing one runs through all the days off. */
function finishDraggedTo(graph: TaskGraph, time: number, isShrinking: boolean, earliest: number): number | null {
  if (graph.isWorkingDay(time)) return time
  const workingDay = isShrinking ? graph.findPreviousWorkingDay(time) : graph.findNextWorkingDay(time)
  if (workingDay === null) return null
  return isShrinking ? Math.max(workingDay, earliest) : timeAdder.day(workingDay, -1)
}
