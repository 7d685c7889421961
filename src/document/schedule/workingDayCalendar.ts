import { dayOf, movedByDays } from './localClock'
import type { WorkingDaySettings } from './workingDaySettings'
import { everyDayWorks, type WorkingDays, workingDaysOf } from './workingDays'

export type CalendarDirection = 'forward' | 'backward'

/**
 * Walks from working day to working day; times keep their time of day. The searches answer null when there is no such
 * day within a hundred years, or when it lies beyond what a date can hold.
 */
export interface WorkingDayCalendar {
  readonly settings: WorkingDaySettings | null
  /** The same calendar by day numbers. */
  readonly days: WorkingDays
  isWorkingDay(time: number): boolean
  /** The time itself when its day is a working day. */
  findNextWorkingDay(time: number): number | null
  /** The time itself when its day is a working day. */
  findPreviousWorkingDay(time: number): number | null
  /** The day of the given time doesn't count. */
  addWorkingDays(time: number, days: number, direction?: CalendarDirection): number | null
}

/** Without settings every day is a working day. */
export function makeWorkingDayCalendar(settings: WorkingDaySettings | null): WorkingDayCalendar {
  const workingDays = settings ? workingDaysOf(settings) : everyDayWorks

  const find = (time: number, from: number, nth: number, direction: CalendarDirection) => {
    const found = workingDays.find(from, nth, direction)
    return found === null ? null : movedByDays(time, found - dayOf(time))
  }

  return {
    settings,
    days: workingDays,
    isWorkingDay: time => workingDays.isWorkingDay(dayOf(time)),
    findNextWorkingDay: time => find(time, dayOf(time), 1, 'forward'),
    findPreviousWorkingDay: time => find(time, dayOf(time), 1, 'backward'),
    addWorkingDays: (time, days, direction = 'forward') => {
      if (days < 0) throw new Error('Days must be non-negative. Use direction parameter to specify backward movement.')
      if (days === 0) return time
      return find(time, dayOf(time) + (direction === 'forward' ? 1 : -1), days, direction)
    },
  }
}
