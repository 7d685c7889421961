import { doesExist } from '../../basics/existence'
import { dayOf, endOfDay, MS_PER_DAY, startOfDay, wallTimeOf } from './localClock'
import type { WorkingDayCalendar } from './workingDayCalendar'

/** The shortest task, and the duration of a planned task that has none. */
export const MIN_DURATION = MS_PER_DAY

type Time = number | null | undefined

export interface DurationOptions {
  readonly minDuration?: number
  readonly roundToWholeDays?: boolean
}

/**
 * Turns durations into dates and back, in days of the local clock: a whole day is one day on every date, also on the
 * two that are an hour shorter or longer. Answers null for an absent date and for one that no date can hold.
 */
export interface WorkingTimeCalculator {
  readonly calendar: WorkingDayCalendar
  /** Whether non-working days don't count towards a duration. */
  readonly skipNonWorkingDays: boolean
  calculateFinish(start: Time, duration: number): number | null
  calculateStart(due: Time, duration: number): number | null
  calculateDuration(start: Time, due: Time, options?: DurationOptions): number | null
  /** A finish before days off moves to the end of the last of them. */
  extendFinishToEndOfAdjacentNonWorkingDays(finish: Time): number | null
  /** A finish that the user put on a day off stands as long as the computed one is the end of the last working day before. */
  preserveUserFinishIfAdjacentNonWorkingDay(userFinish: Time, computedFinish: Time): number | null
  /** A start that the user put on a day off stands as long as the computed one is the next working day. */
  preserveUserStartIfAdjacentNonWorkingDay(userStart: Time, computedStart: Time): number | null
}

export function makeWorkingTimeCalculator(
  calendar: WorkingDayCalendar,
  skipNonWorkingDays: boolean,
): WorkingTimeCalculator {
  const { days } = calendar

  const workingTimeBetween = (start: number, due: number): number => {
    const span = wallTimeOf(due) - wallTimeOf(start)
    if (!skipNonWorkingDays || span <= 0) return span
    // Cut into slices of a day from the start's time of day on; each counts by the day on which it begins.
    const firstDay = dayOf(start)
    const lastDay = firstDay + Math.floor(span / MS_PER_DAY)
    const lastSlice = span % MS_PER_DAY
    return days.count(firstDay, lastDay) * MS_PER_DAY + (lastSlice > 0 && days.isWorkingDay(lastDay) ? lastSlice : 0)
  }

  return {
    calendar,
    skipNonWorkingDays,

    calculateFinish: (start, duration) => {
      if (!doesExist(start)) return null
      if (skipNonWorkingDays) return mapDay(days.find(dayOf(start), wholeDaysOf(duration), 'forward'), endOfDay)
      const lastTime = wallTimeOf(start) + Math.max(duration, MIN_DURATION) - MS_PER_DAY
      return endOfDay(Math.floor(lastTime / MS_PER_DAY))
    },

    calculateStart: (due, duration) => {
      if (!doesExist(due)) return null
      if (skipNonWorkingDays) return mapDay(days.find(dayOf(due), wholeDaysOf(duration), 'backward'), startOfDay)
      const firstTime = wallTimeOf(due) - Math.max(duration, MIN_DURATION) + MS_PER_DAY
      return startOfDay(Math.floor(firstTime / MS_PER_DAY))
    },

    calculateDuration: (start, due, { minDuration = MIN_DURATION, roundToWholeDays = true } = {}) => {
      if (!doesExist(start) || !doesExist(due)) return null
      const time = workingTimeBetween(start, due)
      return Math.max(roundToWholeDays ? Math.ceil(time / MS_PER_DAY) * MS_PER_DAY : time, minDuration)
    },

    extendFinishToEndOfAdjacentNonWorkingDays: finish => {
      if (!doesExist(finish)) return null
      const nextDay = dayOf(finish) + 1
      if (!skipNonWorkingDays || days.isWorkingDay(nextDay)) return finish
      const workingDay = days.find(nextDay, 1, 'forward')
      return workingDay === null ? finish : endOfDay(workingDay - 1)
    },

    preserveUserFinishIfAdjacentNonWorkingDay: (userFinish, computedFinish) => {
      if (!doesExist(computedFinish)) return null
      if (!doesExist(userFinish) || calendar.isWorkingDay(userFinish)) return computedFinish
      const lastFinish = mapDay(days.find(dayOf(userFinish), 1, 'backward'), endOfDay)
      return computedFinish === lastFinish ? userFinish : computedFinish
    },

    preserveUserStartIfAdjacentNonWorkingDay: (userStart, computedStart) => {
      if (!doesExist(computedStart)) return null
      if (!doesExist(userStart) || calendar.isWorkingDay(userStart)) return computedStart
      const nextStart = mapDay(days.find(dayOf(userStart), 1, 'forward'), startOfDay)
      return computedStart === nextStart ? userStart : computedStart
    },
  }
}

const wholeDaysOf = (duration: number) => Math.max(1, Math.floor(duration / MS_PER_DAY))

const mapDay = (day: number | null, timeOf: (day: number) => number | null) => (day === null ? null : timeOf(day))
