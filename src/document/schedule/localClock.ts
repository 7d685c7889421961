/*
 * Task dates are measured by the clock on the wall. On it every day has 24 hours, also the two days a year on which the
 * clocks change, so days can be counted and added as plain numbers. A wall time is what the local clock shows, as if it
 * were UTC; a day number counts the calendar days since 1 January 1970.
 */

export const MS_PER_SECOND = 1000
export const MS_PER_DAY = 24 * 60 * 60 * MS_PER_SECOND
export const MS_PER_WEEK = 7 * MS_PER_DAY

/** The furthest that a date can hold, in milliseconds on either side of 1970. */
export const MAX_TIME = 8_640_000_000_000_000

// A finish is the last second of its day, without milliseconds.
const END_OF_DAY = MS_PER_DAY - MS_PER_SECOND

export function wallTimeOf(time: number): number {
  return time - new Date(time).getTimezoneOffset() * 60_000
}

/** The timestamp at which the local clock shows a wall time; null beyond what a date can hold. */
export function timeAtWall(wallTime: number): number | null {
  const shown = new Date(wallTime)
  const year = shown.getUTCFullYear()
  const local = new Date(
    year,
    shown.getUTCMonth(),
    shown.getUTCDate(),
    shown.getUTCHours(),
    shown.getUTCMinutes(),
    shown.getUTCSeconds(),
    shown.getUTCMilliseconds(),
  )
  // The constructor takes years below 100 for those after 1900.
  if (year >= 0 && year < 100) local.setFullYear(year)
  const time = local.getTime()
  return Number.isNaN(time) ? null : time
}

export function dayOf(time: number): number {
  return Math.floor(wallTimeOf(time) / MS_PER_DAY)
}

export function startOfDay(day: number): number | null {
  return timeAtWall(day * MS_PER_DAY)
}

export function endOfDay(day: number): number | null {
  return timeAtWall(day * MS_PER_DAY + END_OF_DAY)
}

/**
 * The same time of day some calendar days later, or earlier for a negative count. Where the clocks skip midnight a day
 * begins at one o'clock: its first instant becomes that of the other day.
 */
export function movedByDays(time: number, days: number): number | null {
  if (days === 0) return time
  const wallTime = wallTimeOf(time)
  const isFirstInstant = wallTime % MS_PER_DAY !== 0 && time === startOfDay(dayOf(time))
  return isFirstInstant ? startOfDay(dayOf(time) + days) : timeAtWall(wallTime + days * MS_PER_DAY)
}

/** The day of a date text such as "2024-03-01". Days beyond the month's end run on into the next month. */
export function dayOfDateText(text: string): number {
  const [year, month, dayOfMonth] = text.split('-').map(Number)
  return new Date(0).setUTCFullYear(year ?? 0, (month ?? 1) - 1, dayOfMonth ?? 1) / MS_PER_DAY
}

const instantOf = (time: number | string) => (typeof time === 'string' ? startOfDay(dayOfDateText(time)) : time)

/** The first instant of the local day that holds the time; other units leave the time as it is. */
export function getStartOfUnitTime(time: number | string, unit = 'day'): number | null {
  const instant = instantOf(time)
  return unit === 'day' && instant !== null ? startOfDay(dayOf(instant)) : instant
}

/** 23:59:59 of the local day that holds the time; other units leave the time as it is. */
export function getEndOfUnitTime(time: number | string, unit = 'day'): number | null {
  const instant = instantOf(time)
  return unit === 'day' && instant !== null ? endOfDay(dayOf(instant)) : instant
}
