import { clamp } from '../../../../basics/numbers'
import { MAX_TIME, MS_PER_DAY, timeAtWall, wallTimeOf } from '../../../../document/schedule/localClock'
import type { ReadonlyTaskGraph } from '../../../graph/readonlyTaskGraph'
import { toPercentProgress } from '../../../graph/records/task'
import { firstBelow } from '../../bisection'
import type { GanttTaskRow } from '../../state/rows'
import { type GanttTimeUnit, getUnitStart, timeAdder, timeDiffer } from '../../time/timeUnits'
import { cellCountOf, cellsBefore, type TimeAxis } from '../axis/timeAxis'
import type { BarBox } from '../links/linkGeometry'

/** A task with its place in the chart's body, in pixels. */
export interface Bar extends BarBox, Pick<GanttTaskRow, 'id' | 'duration' | 'progress'> {
  readonly start: number
  readonly finish: number
  readonly height: number
  /** How much of the task lies before the axis, and how much after it. */
  readonly cutBefore: number
  readonly cutAfter: number
}

/** Null for a task without dates. One that lies wholly beyond the axis has no width, and stands at that end. */
export function placeBar(
  row: GanttTaskRow,
  index: number,
  axis: TimeAxis,
  cellWidth: number,
  rowHeight: number,
): Bar | null {
  if (row.start === undefined || row.finish === undefined) return null
  const [start, finish] = [inCalendar(row.start), inCalendar(row.finish)]
  const wholeLeft = cellsBefore(axis, getUnitStart(axis.minUnit, start)) * cellWidth
  const wholeRight = wholeLeft + timeDiffer[axis.minUnit](finish, start) * cellWidth
  const axisWidth = cellCountOf(axis) * cellWidth
  const [left, right] = [clamp(wholeLeft, 0, axisWidth), clamp(wholeRight, 0, axisWidth)]
  return {
    id: row.id,
    start,
    finish,
    duration: row.duration,
    progress: row.progress,
    left,
    top: index * rowHeight,
    width: right - left,
    height: rowHeight - 1,
    cutBefore: left - wholeLeft,
    cutAfter: wholeRight - right,
  }
}

/** A share of the bar as it is drawn; or, where the progress is whole days, a cell line in pixels from its left. */
export type ProgressEdge = { readonly share: number } | { readonly cellLine: number }

type Calendar = Pick<ReadonlyTaskGraph, 'calculateWorkingDaysDuration'>

/** Where the fill ends. Progress is a share of the working time, so the edge skips the days off. */
export function progressEdgeOf(bar: Bar, calendar: Calendar, minUnit: GanttTimeUnit, cellWidth: number): ProgressEdge {
  const { duration, progress } = bar
  const span = spanOf(bar)
  if (progress === 0 || progress === 100 || span <= 0) return { share: progress / 100 }

  const worked = (duration * progress) / 100
  const isReached = (skipped: number) => progressAfter(bar, worked + skipped * MS_PER_DAY, calendar) >= progress
  const done = worked + firstBelow(Math.ceil(span / MS_PER_DAY), isReached) * MS_PER_DAY

  const days = duration / MS_PER_DAY
  const isProgressAtWholeDayEnd = toPercentProgress(Math.round((progress * days) / 100) / days) === progress
  const start = firstDayOf(bar)
  // Among hours a bar may begin in the middle of its first day.
  if (!isProgressAtWholeDayEnd || getUnitStart(minUnit, bar.start) !== start) {
    return { share: clamp(((done / span) * wholeWidthOf(bar) - bar.cutBefore) / bar.width, 0, 1) }
  }
  const cells = timeDiffer[minUnit](timeAdder.day(start, Math.round(done / MS_PER_DAY)), start)
  return { cellLine: clamp(cells * cellWidth - bar.cutBefore, 0, bar.width) }
}

/** The progress, in percent, whose edge lies that many pixels from the bar's left. */
export function progressAt(bar: Bar, offset: number, calendar: Calendar): number {
  return progressAfter(bar, (spanOf(bar) * (bar.cutBefore + offset)) / wholeWidthOf(bar), calendar)
}

/** When so much time has passed on the wall clock since the first day began. */
function progressAfter(bar: Bar, elapsed: number, calendar: Calendar): number {
  const start = firstDayOf(bar)
  const end = timeAtWall(wallTimeOf(start) + elapsed) ?? bar.finish
  const worked = calendar.calculateWorkingDaysDuration(start, end, { minDuration: 0, roundToWholeDays: false })
  return toPercentProgress(worked / bar.duration)
}

/** The duration counts the first day whole, also in a task that starts at noon, as those from other time zones may. */
const firstDayOf = ({ start }: Bar) => getUnitStart('day', start)

const spanOf = (bar: Bar) => wallTimeOf(bar.finish) - wallTimeOf(firstDayOf(bar))

const wholeWidthOf = ({ cutBefore, width, cutAfter }: Bar) => cutBefore + width + cutAfter

/** Far enough inside what a date can hold for every time zone. */
const inCalendar = (time: number) => clamp(time, 2 * MS_PER_DAY - MAX_TIME, MAX_TIME - 2 * MS_PER_DAY)
