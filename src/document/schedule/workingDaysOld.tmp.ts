import { dayOfDateText, MS_PER_DAY } from './localClock'
import type { DateRange, WorkingDayRule, WorkingDaySettings } from './workingDaySettings'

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
  const days = countedDays(makePageTests(settings))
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

function countedDays(testsOf: (firstDay: number, lastDay: number) => DayTest): WorkingDays {
  /** For each page the number of working days before each of its days, and at last in all of it. */
  const pages = new Map<number, Uint16Array>()

  const totalsOf = (anyPage: number): Uint16Array => {
    const page = judgedPageOf(anyPage)
    const known = pages.get(page)
    if (known) return known
    const totals = new Uint16Array(PAGE + 1)
    const test = testsOf(page * PAGE, (page + 1) * PAGE - 1)
    let total = 0
    for (let index = 0; index < PAGE; index++) {
      if (test(page * PAGE + index)) total++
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

type DayTest = (day: number) => boolean

/** Answers the test for the days of one page, which looks only at the rules that can matter there. */
function makePageTests(settings: WorkingDaySettings): (firstDay: number, lastDay: number) => DayTest {
  const range = daysOfRange(settings.effectiveRange)
  const weekdays = new Set(settings.defaultWorkingDays)
  // The last rule that matches decides.
  const rules = settings.rules.map(makeRuleTest).reverse()
  return (firstDay, lastDay) => {
    const pageRules = rules.filter(rule => rule.start <= lastDay && rule.end >= firstDay)
    return day => {
      if (day < range.start || day > range.end) return true
      const date = calendarDateOf(day)
      const deciding = pageRules.find(rule => day >= rule.start && day <= rule.end && rule.matches(date))
      return deciding ? deciding.works : weekdays.has(date.weekday)
    }
  }
}

interface CalendarDate {
  readonly day: number
  /** ISO weekday: Monday 1 to Sunday 7. */
  readonly weekday: number
  readonly dayOfMonth: number
  /** Months since the year 0. */
  readonly month: number
  readonly year: number
}

function calendarDateOf(day: number): CalendarDate {
  const date = new Date(day * MS_PER_DAY)
  const year = date.getUTCFullYear()
  return {
    day,
    weekday: date.getUTCDay() || 7,
    dayOfMonth: date.getUTCDate(),
    month: year * 12 + date.getUTCMonth(),
    year,
  }
}

function daysOfRange(range: DateRange | null | undefined): { readonly start: number; readonly end: number } {
  return {
    start: range?.start ? dayOfDateText(range.start) : Number.NEGATIVE_INFINITY,
    end: range?.end ? dayOfDateText(range.end) : Number.POSITIVE_INFINITY,
  }
}

/**
 * How a rule repeats: it holds for days that share a selected date's `kind` and lie a multiple of the interval away, in
 * either direction, counted in `position`s.
 */
const repetitions: Readonly<
  Record<
    Exclude<WorkingDayRule['frequency'], 'NONE'>,
    { readonly kind: (date: CalendarDate) => number; readonly position: (date: CalendarDate) => number }
  >
> = {
  DAILY: { kind: () => 0, position: date => date.day },
  // Monday 5 January 1970 is day 4.
  WEEKLY: { kind: date => date.weekday, position: date => Math.floor((date.day - 4) / 7) },
  MONTHLY_BY_DATE: { kind: date => date.dayOfMonth, position: date => date.month },
  MONTHLY_BY_WEEKDAY: {
    kind: date => date.weekday * 10 + Math.ceil(date.dayOfMonth / 7),
    position: date => date.month,
  },
  YEARLY: { kind: date => (date.month - date.year * 12) * 100 + date.dayOfMonth, position: date => date.year },
}

interface RuleTest {
  readonly works: boolean
  /** The first and the last day on which the rule can match. */
  readonly start: number
  readonly end: number
  readonly matches: (date: CalendarDate) => boolean
}

function makeRuleTest(rule: WorkingDayRule): RuleTest {
  const { frequency, selectedDates, interval } = rule
  const works = rule.type === 'WORKING_DAY'
  const { start, end } = daysOfRange(rule.effectiveRange)
  const days = selectedDates.filter(isRealDate).map(dayOfDateText)
  if (frequency === 'NONE') {
    const selected = new Set(days)
    const first = days.reduce((least, day) => Math.min(least, day), Number.POSITIVE_INFINITY)
    const last = days.reduce((largest, day) => Math.max(largest, day), Number.NEGATIVE_INFINITY)
    return { works, start: Math.max(start, first), end: Math.min(end, last), matches: date => selected.has(date.day) }
  }
  const { kind, position } = repetitions[frequency]
  const step = wholeStep(interval ?? 1)
  const phasesByKind = new Map<number, Set<number>>()
  for (const day of days) {
    const date = calendarDateOf(day)
    const phases = phasesByKind.get(kind(date)) ?? new Set()
    phases.add(phaseOf(position(date), step))
    phasesByKind.set(kind(date), phases)
  }
  const matches = (date: CalendarDate) => phasesByKind.get(kind(date))?.has(phaseOf(position(date), step)) ?? false
  return { works, start, end, matches }
}

const phaseOf = (position: number, step: number) => ((position % step) + step) % step

/** Distances are whole numbers, and the whole multiples of 1.5 are those of 3: every binary fraction doubles to whole. */
function wholeStep(interval: number): number {
  let step = interval
  while (!Number.isInteger(step) && step < Number.MAX_SAFE_INTEGER) step *= 2
  return Math.min(step, Number.MAX_SAFE_INTEGER)
}

/** "2024-02-31" names no day. */
const isRealDate = (text: string) =>
  new Date(dayOfDateText(text) * MS_PER_DAY).getUTCDate() === Number(text.slice(8, 10))
