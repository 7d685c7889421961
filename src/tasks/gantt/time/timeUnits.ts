/*
 * Arithmetic by the units of the axis, on timestamps. Days and months are those of the clock on the wall, so that the
 * days on which the clocks change count like all others; hours are real hours. What no date can hold is NaN.
 */
import {
  dayOf,
  getEndOfUnitTime,
  getStartOfUnitTime,
  MS_PER_DAY,
  movedByDays,
  wallTimeOf,
} from '../../../document/schedule/localClock'

export type GanttTimeUnit = 'hour' | 'day' | 'month'

export const MS_PER_HOUR = MS_PER_DAY / 24

/** Days and months keep the time of day; a day that the month lacks becomes its last one. */
export const timeAdder: Readonly<Record<GanttTimeUnit, (time: number, count: number) => number>> = {
  hour: (time, count) => time + count * MS_PER_HOUR,
  day: (time, count) => movedByDays(time, count) ?? Number.NaN,
  month: addMonths,
}

/** From the second time to the first. Hours and days that have begun count; of months only the whole ones. */
export const timeDiffer: Readonly<Record<GanttTimeUnit, (later: number, earlier: number) => number>> = {
  hour: differenceInHours,
  day: differenceInDays,
  month: differenceInMonths,
}

export function differenceInHours(later: number, earlier: number): number {
  return Math.ceil((later - earlier) / MS_PER_HOUR)
}

export function differenceInDays(later: number, earlier: number): number {
  return Math.ceil((timeInCalendar(later) - timeInCalendar(earlier)) / MS_PER_DAY)
}

export function getUnitStart(unit: GanttTimeUnit, time: number): number {
  if (unit === 'hour') return time - (((wallTimeOf(time) % MS_PER_HOUR) + MS_PER_HOUR) % MS_PER_HOUR)
  return getStartOfUnitTime(unit === 'day' ? time : new Date(time).setDate(1)) ?? Number.NaN
}

/** A day ends with its last whole second, as a task does; the others with their last millisecond. */
export function getUnitEnd(unit: GanttTimeUnit, time: number): number {
  return unit === 'day' ? (getEndOfUnitTime(time) ?? Number.NaN) : startOfLaterUnit(unit, time, 1) - 1
}

/** When the unit begins that lies so many after the one that holds the time. */
export const startOfLaterUnit = (unit: GanttTimeUnit, time: number, count: number): number =>
  getUnitStart(unit, timeAdder[unit](getUnitStart(unit, time), count))

const finestFirst: readonly GanttTimeUnit[] = ['hour', 'day', 'month']

export const getMinUnit = (timeScales: readonly { readonly unit: GanttTimeUnit }[]): GanttTimeUnit =>
  finestFirst.find(unit => timeScales.some(scale => scale.unit === unit)) ?? 'day'

/** A wall time; but where the clocks skip midnight, the day's first instant counts as midnight all the same. */
function timeInCalendar(time: number): number {
  const day = dayOf(time)
  return dayOf(time - 1) < day ? day * MS_PER_DAY : wallTimeOf(time)
}

function addMonths(time: number, count: number): number {
  const date = new Date(time)
  const dayOfMonth = date.getDate()
  date.setMonth(date.getMonth() + count + 1, 0)
  return date.setDate(Math.min(dayOfMonth, date.getDate()))
}

function differenceInMonths(later: number, earlier: number): number {
  if (later < earlier) return -differenceInMonths(earlier, later)
  const monthOf = (date: Date) => 12 * date.getFullYear() + date.getMonth()
  const months = monthOf(new Date(later)) - monthOf(new Date(earlier))
  return addMonths(earlier, months) > later ? months - 1 : months
}
