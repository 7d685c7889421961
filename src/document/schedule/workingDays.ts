import { dayOfDateText } from './localClock'
import { type DayJudge, makeDayJudge } from './workingDayRules'
import type { WorkingDaySettings } from './workingDaySettings'

/** Which days are working days, by day number. */
export interface WorkingDays {
  isWorkingDay(day: number): boolean
  /** How many of the days from `start` up to, without, `end` are working days. */
  count(start: number, end: number): number
  /**
   * The nth working day, counted from 1, at or after the start day, or at or before it when going backward.
   * Null when there is none within a hundred years.
   */
  find(start: number, nth: number, direction: 'forward' | 'backward'): number | null
}

export const everyDayWorks: WorkingDays = {
  isWorkingDay: () => true,
  count: (start, end) => Math.max(0, end - start),
  find: (start, nth, direction) => (direction === 'forward' ? start + nth - 1 : start - nth + 1),
}

const workingDaysBySettings = new WeakMap<WorkingDaySettings, WorkingDays>()

/** All calendars over the same settings share their counted days. */
export function workingDaysOf(settings: WorkingDaySettings): WorkingDays {
  const known = workingDaysBySettings.get(settings)
  if (known) return known
  const days = countedDays(makeDayJudge(settings))
  workingDaysBySettings.set(settings, days)
  return days
}

/** Days are judged a page at a time, the first time that somebody asks about one of them. */
const PAGE = 773

/**
 * The calendar repeats every 400 years, weekdays included: that is 189 pages. Date texts have years of four digits, so
 * beyond them only recurring rules are left, and the pages of one such cycle stand for all others.
 */
const PAGES_PER_CYCLE = 189
const FIRST_PAGE = Math.floor(dayOfDateText('0000-01-01') / PAGE)
const LAST_PAGE = Math.ceil(dayOfDateText('9999-12-31') / PAGE)

function judgedPageOf(page: number): number {
  if (page > LAST_PAGE) return LAST_PAGE + 1 + ((page - LAST_PAGE - 1) % PAGES_PER_CYCLE)
  if (page < FIRST_PAGE) return FIRST_PAGE - 1 - ((FIRST_PAGE - 1 - page) % PAGES_PER_CYCLE)
  return page
}

/**
 * A hundred years in whole weeks. Stored durations may last 270,000 years: longer spans are taken to repeat their first
 * hundred years, which keeps the weekdays in step.
 */
const HORIZON = 5218 * 7

function countedDays(judge: DayJudge): WorkingDays {
  /** For each page the number of working days before each of its days, and at last in all of it. */
  const pages = new Map<number, Uint16Array>()

  const totalsOf = (anyPage: number): Uint16Array => {
    const page = judgedPageOf(anyPage)
    const known = pages.get(page)
    if (known) return known
    const totals = new Uint16Array(PAGE + 1)
    let total = 0
    for (const [index, works] of judge(page * PAGE, (page + 1) * PAGE - 1).entries()) {
      if (works) total++
      totals[index + 1] = total
    }
    pages.set(page, totals)
    return totals
  }

  const countWithinHorizon = (start: number, end: number): number => {
    let count = 0
    for (let day = start; day < end; ) {
      const page = Math.floor(day / PAGE)
      const pageEnd = Math.min((page + 1) * PAGE, end)
      const totals = totalsOf(page)
      count += at(totals, pageEnd - page * PAGE) - at(totals, day - page * PAGE)
      day = pageEnd
    }
    return count
  }

  const findForward = (start: number, nth: number): number | null => {
    let left = nth
    for (let day = start; day < start + HORIZON; ) {
      const page = Math.floor(day / PAGE)
      const totals = totalsOf(page)
      const wanted = at(totals, day - page * PAGE) + left
      if (wanted <= at(totals, PAGE)) {
        const found = page * PAGE + totals.indexOf(wanted) - 1
        return found < start + HORIZON ? found : null
      }
      left = wanted - at(totals, PAGE)
      day = (page + 1) * PAGE
    }
    return null
  }

  const findBackward = (start: number, nth: number): number | null => {
    let left = nth
    for (let day = start; day > start - HORIZON; ) {
      const page = Math.floor(day / PAGE)
      const totals = totalsOf(page)
      const upToDay = at(totals, day - page * PAGE + 1)
      if (left <= upToDay) {
        const found = page * PAGE + totals.indexOf(upToDay - left + 1) - 1
        return found > start - HORIZON ? found : null
      }
      left -= upToDay
      day = page * PAGE - 1
    }
    return null
  }

  return {
    isWorkingDay: day => {
      const page = Math.floor(day / PAGE)
      const totals = totalsOf(page)
      return at(totals, day - page * PAGE + 1) > at(totals, day - page * PAGE)
    },
    count: (start, end) => {
      if (end - start <= HORIZON) return countWithinHorizon(start, end)
      const repeats = Math.floor((end - start) / HORIZON)
      const rest = (end - start) % HORIZON
      return repeats * countWithinHorizon(start, start + HORIZON) + countWithinHorizon(start, start + rest)
    },
    find: (start, nth, direction) => {
      const forward = direction === 'forward'
      const search = forward ? findForward : findBackward
      const near = nth <= HORIZON ? search(start, nth) : null
      if (near !== null) return near
      const perHorizon = forward
        ? countWithinHorizon(start, start + HORIZON)
        : countWithinHorizon(start - HORIZON + 1, start + 1)
      if (perHorizon === 0) return null
      const repeats = Math.floor((nth - 1) / perHorizon)
      const day = search(start, nth - repeats * perHorizon)
      return day === null ? null : day + (forward ? repeats : -repeats) * HORIZON
    },
  }
}

const at = (totals: Uint16Array, index: number) => totals[index] ?? 0
