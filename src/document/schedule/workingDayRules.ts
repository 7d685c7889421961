import { dayOfDateText, MS_PER_DAY } from './localClock'
import type { DateRange, WorkingDayRule, WorkingDaySettings } from './workingDaySettings'

/** Tells for each of a run of days, the last one included, whether it is a working day. */
export type DayJudge = (firstDay: number, lastDay: number) => readonly boolean[]

/**
 * How many days of its rules a calendar may look at to judge a run of days, the last rules first. Calendars that people
 * made come nowhere near it; one from a hostile file would keep the page busy for minutes.
 */
const MOST_RULED_DAYS = 50_000

export function makeDayJudge(settings: WorkingDaySettings): DayJudge {
  const range = parseDateRange(settings.effectiveRange)
  const weekdays = new Set(settings.defaultWorkingDays)
  const lastRuleFirst = settings.rules.map(makeRuledDays).reverse()

  return (firstDay, lastDay) => {
    const verdicts: (boolean | undefined)[] = Array.from({ length: lastDay - firstDay + 1 })
    const firstMonth = monthOf(firstDay)
    const lastMonth = monthOf(lastDay)
    const monthStarts = Array.from({ length: lastMonth - firstMonth + 2 }, (_, index) =>
      startOfMonth(firstMonth + index),
    )
    let left = MOST_RULED_DAYS
    for (const { works, start, end, repetitions } of lastRuleFirst) {
      const from = Math.max(start, firstDay)
      const to = Math.min(end, lastDay)
      if (from > to) continue
      for (const { position, step, dayIn } of repetitions) {
        if (--left < 0) break
        const first = dayIn ? firstMonth : from
        const last = dayIn ? lastMonth : to
        for (let at = first + remainderOf(position - first, step); at <= last && --left >= 0; at += step) {
          const day = dayIn ? dayIn(monthStarts[at - first] ?? 0, monthStarts[at - first + 1] ?? 0) : at
          if (day >= from && day <= to) verdicts[day - firstDay] ??= works
        }
      }
    }
    return verdicts.map((verdict, index) => {
      const day = firstDay + index
      return day < range.start || day > range.end || (verdict ?? weekdays.has(weekdayOf(day)))
    })
  }
}

interface RuledDays {
  readonly works: boolean
  /** The first and the last day on which the rule can hold. */
  readonly start: number
  readonly end: number
  readonly repetitions: readonly Repetition[]
}

/** A selected date with those that follow from it, evenly spaced, in either direction of time. */
interface Repetition {
  /** A day number; for what repeats by months, the months since the year 0. */
  readonly position: number
  readonly step: number
  /** Finds the day in a month, given the first days of this month and the next; null for what repeats by days. */
  readonly dayIn: ((start: number, end: number) => number) | null
}

function makeRuledDays({ type, frequency, selectedDates, interval, effectiveRange }: WorkingDayRule): RuledDays {
  const step = wholeStep(interval || 1)
  const days = selectedDates.filter(isRealDate).map(dayOfDateText)
  // Many dates may stand for the same repetition, as all Mondays of a year do.
  const repetitions = new Map(days.map(day => repetitionOf(day, frequency, step)))
  return { works: type === 'WORKING_DAY', ...parseDateRange(effectiveRange), repetitions: [...repetitions.values()] }
}

/** With a key that all dates of the same repetition share. */
function repetitionOf(
  day: number,
  frequency: WorkingDayRule['frequency'],
  interval: number,
): readonly [key: string, Repetition] {
  const month = monthOf(day)
  const offset = day - startOfMonth(month)
  const every = (step: number, position: number, dayIn: Repetition['dayIn'] = null, kind = 0) =>
    [`${kind}/${remainderOf(position, step)}`, { position, step, dayIn }] as const
  const sameDate = (start: number, end: number) => (start + offset < end ? start + offset : Number.NaN)
  switch (frequency) {
    case 'NONE':
      return every(LONGEST_STEP, day)
    case 'DAILY':
      return every(interval, day)
    case 'WEEKLY':
      return every(7 * interval, day)
    case 'MONTHLY_BY_DATE':
      return every(interval, month, sameDate, offset)
    case 'YEARLY':
      return every(12 * interval, month, sameDate, offset)
    case 'MONTHLY_BY_WEEKDAY': {
      const week = Math.floor(offset / 7)
      const sameWeekday = (start: number, end: number) => {
        const found = start + 7 * week + remainderOf(day - start, 7)
        return found < end ? found : Number.NaN
      }
      return every(interval, month, sameWeekday, 7 * week + remainderOf(day, 7))
    }
  }
}

/** Distances are whole numbers, and the whole multiples of 1.5 are those of 3: every binary fraction doubles to whole. */
function wholeStep(interval: number): number {
  let step = interval
  while (!Number.isInteger(step)) step *= 2
  return Math.min(step, LONGEST_STEP)
}

/** Longer than the calendar, and short enough for exact arithmetic with its multiples. */
const LONGEST_STEP = 1e12

function parseDateRange(range: DateRange | null | undefined): { readonly start: number; readonly end: number } {
  return {
    start: range?.start ? dayOfDateText(range.start) : Number.NEGATIVE_INFINITY,
    end: range?.end ? dayOfDateText(range.end) : Number.POSITIVE_INFINITY,
  }
}

/** "2024-02-31" names no day. */
const isRealDate = (text: string) => new Date(dayOfDateText(text) * MS_PER_DAY).toISOString().startsWith(text)

/** ISO weekday: Monday, such as day 4, is 1 and Sunday 7. */
const weekdayOf = (day: number) => remainderOf(day - 4, 7) + 1

/** Months since the year 0. */
function monthOf(day: number): number {
  const date = new Date(day * MS_PER_DAY)
  return date.getUTCFullYear() * 12 + date.getUTCMonth()
}

const startOfMonth = (month: number) => new Date(0).setUTCFullYear(0, month, 1) / MS_PER_DAY

/** Never negative. */
const remainderOf = (value: number, divisor: number) => ((value % divisor) + divisor) % divisor
