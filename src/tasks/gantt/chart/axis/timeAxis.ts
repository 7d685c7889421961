import { clamp } from '../../../../basics/numbers'
import { dayOf } from '../../../../document/schedule/localClock'
import type { GanttTaskRow } from '../../state/rows'
import type { GanttScaleCell, GanttScaleRow } from '../../state/store'
import { formatDate } from '../../time/dateTexts'
import { type GanttTimeUnit, getUnitStart, startOfLaterUnit, timeAdder, timeDiffer } from '../../time/timeUnits'

/** How far the axis reaches from now on either side, in cells. Dates come from files, and elements have a largest width. */
export const MAX_UNITS_FROM_NOW = 40_000

/** Both ends lie where a cell begins. */
export interface TimeAxis {
  /** What one cell stands for. */
  readonly minUnit: GanttTimeUnit
  readonly startScale: number
  readonly endScale: number
}

/** A row of the header. */
export interface GanttTimeScale {
  readonly unit: GanttTimeUnit
  readonly label: (time: number) => string
}

/** Coarsest first. */
export function timeScalesOf(locale: string, supportHour: boolean): GanttTimeScale[] {
  const month: GanttTimeScale = { unit: 'month', label: time => formatDate(time, 'month', locale) }
  const day: GanttTimeScale = { unit: 'day', label: time => String(new Date(time).getDate()) }
  const hour: GanttTimeScale = { unit: 'hour', label: time => String(new Date(time).getHours()) }
  return supportHour ? [month, day, hour] : [month, day]
}

/** Holds all tasks and the present, with `spacing` empty cells beyond the tasks. */
export function axisAround(
  tasks: readonly Pick<GanttTaskRow, 'start' | 'finish'>[],
  minUnit: GanttTimeUnit,
  spacing: number,
  now: number,
): TimeAxis {
  const add = timeAdder[minUnit]
  const [first, last] = [add(now, -MAX_UNITS_FROM_NOW), add(now, MAX_UNITS_FROM_NOW)]
  const inReach = (time: number) => clamp(time, first, last)
  let earliest = Number.POSITIVE_INFINITY
  let latest = Number.NEGATIVE_INFINITY
  for (const { start, finish } of tasks) {
    earliest = Math.min(earliest, start ?? earliest)
    latest = Math.max(latest, finish ?? latest)
  }
  const beforeTasks = add(inReach(earliest), -spacing)
  const afterTasks = add(inReach(latest), spacing)
  const start = inReach(beforeTasks > now ? add(now, -spacing) : beforeTasks)
  const end = inReach(afterTasks < now ? add(now, spacing) : afterTasks)
  return {
    minUnit,
    startScale: getUnitStart(minUnit, start),
    endScale: getUnitStart(minUnit, end) < end ? startOfLaterUnit(minUnit, end, 1) : end,
  }
}

/** How many cells lie before the time. */
export const cellsBefore = ({ minUnit, startScale }: TimeAxis, time: number): number =>
  timeDiffer[minUnit](time, startScale)

export const cellCountOf = (axis: TimeAxis): number => cellsBefore(axis, axis.endScale)

/** Lengthened at its end, if need be, so that it is at least that wide. */
export function axisFilling(axis: TimeAxis, width: number, cellWidth: number): TimeAxis {
  const missing = Math.ceil(width / cellWidth) - cellCountOf(axis)
  return missing > 0 ? { ...axis, endScale: startOfLaterUnit(axis.minUnit, axis.endScale, missing) } : axis
}

/** A stretch of the axis, in pixels from its start. */
export interface Stretch {
  readonly from: number
  readonly to: number
}

/** The cells of a header row that reach into the stretch. The first and the last of the row end with the axis. */
export function scaleRowOf(
  { unit, label }: GanttTimeScale,
  axis: TimeAxis,
  cellWidth: number,
  { from, to }: Stretch,
  now: number,
): GanttScaleRow {
  const { minUnit, startScale, endScale } = axis
  const firstShown = startOfLaterUnit(minUnit, startScale, Math.max(0, Math.floor(from / cellWidth)))
  const items: GanttScaleCell[] = []
  let date = Math.max(getUnitStart(unit, firstShown), startScale)
  let left = cellsBefore(axis, date) * cellWidth
  while (date < endScale && left < to) {
    const next = Math.min(startOfNextCell(unit, date), endScale)
    const right = cellsBefore(axis, next) * cellWidth
    const precedesToday = next < endScale && dayOf(next) === dayOf(now)
    items.push({ value: label(date), left, width: right - left, date, precedesToday })
    date = next
    left = right
  }
  return { unit, items }
}

/** Always later, also where the clocks change by half an hour and the hours begin anew. */
function startOfNextCell(unit: GanttTimeUnit, time: number): number {
  return unit === 'hour' ? timeAdder.hour(time, 1) : startOfLaterUnit(unit, time, 1)
}
