/*
 * Tests the working-day calendar and the calculator on top of it from end to end: a plain settings
 * object is normalized, made into a calendar and, for durations, handed to a calculator. Inputs
 * are parsed in the time zone of the process while results are printed in Berlin time, so the text
 * comparisons hold only where the two zones agree. The cases lean on weekends, the two clock
 * changes of 2024 and extreme spans, since day counting and wall time part ways there.
 */
import { describe, expect, test } from 'vitest'
import { getEndOfUnitTime, getStartOfUnitTime, MAX_TIME, MS_PER_DAY } from './localClock'
import { makeWorkingDayCalendar } from './workingDayCalendar'
import { normalizeWorkingDaySettings, type WorkingDayRule } from './workingDaySettings'
import { makeWorkingTimeCalculator } from './workingTimeCalculator'

/** Local time, as "2024-03-01 10:30". */
const at = (text: string) => new Date(text.replace(' ', 'T')).getTime()
/**
 * The Swedish format has the same shape as the inputs and drops milliseconds, so any moment in a
 * day's last second reads 23:59:59.
 */
const textOf = (time: number | null) =>
  time === null ? null : new Date(time).toLocaleString('sv-SE', { timeZone: 'Europe/Berlin' })

/**
 * Valid by default, and `fields` is spread last so that a case can replace any part, even with
 * values that make the rule invalid.
 */
const rule = (fields: Partial<WorkingDayRule>): WorkingDayRule => ({
  id: 'r',
  name: 'r',
  type: 'NON_WORKING_DAY',
  frequency: 'NONE',
  selectedDates: ['2024-01-01'],
  ...fields,
})

const calendarWith = (content: object = {}) => {
  const weekdays = { id: 'c', name: 'c', defaultWorkingDays: [1, 2, 3, 4, 5], ...content }
  // The JSON round trip makes a new record on each call; settings are cached by record, so no case
  // sees those of another.
  return makeWorkingDayCalendar(
    normalizeWorkingDaySettings({ content: JSON.parse(JSON.stringify(weekdays)), resources: [] }),
  )
}

const everyDay = makeWorkingTimeCalculator(makeWorkingDayCalendar(null), false)
const weekdays = makeWorkingTimeCalculator(calendarWith(), true)

// The clocks change on Sunday 31 March and Sunday 27 October 2024.
test.each([
  ['plain days', everyDay, '2024-01-15 00:00', 2, '2024-01-16 23:59:59'],
  ['over the short day', everyDay, '2024-03-30 00:00', 3, '2024-04-01 23:59:59'],
  ['over the long day', everyDay, '2024-10-26 00:00', 3, '2024-10-28 23:59:59'],
  ['the short day itself', everyDay, '2024-03-31 00:00', 1, '2024-03-31 23:59:59'],
  ['over a weekend', weekdays, '2024-01-19 00:00', 3, '2024-01-23 23:59:59'],
  ['over a weekend with the short day', weekdays, '2024-03-29 00:00', 2, '2024-04-01 23:59:59'],
  ['over a weekend with the long day', weekdays, '2024-10-25 00:00', 2, '2024-10-28 23:59:59'],
])('start, duration and finish agree: %s', (_, calculator, start, days, finish) => {
  const duration = days * MS_PER_DAY
  expect(textOf(calculator.calculateFinish(at(start), duration))).toBe(finish)
  // The finish lies within its day. From 16 January 23:59:59, two days back plus one gives 15
  // January 23:59:59, which is floored to the start of the 15th.
  expect(calculator.calculateStart(at(finish), duration)).toBe(at(start))
  // The span is a second short of whole days and is rounded up. From Friday 19 to Tuesday 23
  // January, Friday and Monday count fully, and Tuesday's slice of 23:59:59 makes it three.
  expect(calculator.calculateDuration(at(start), at(finish))).toBe(duration)
})

test('a part of a day keeps its hours, a day off counts by the day on which a slice begins', () => {
  // With the default options each result would be rounded up to whole days and be at least one
  // day.
  const exact = { minDuration: 0, roundToWholeDays: false }
  const hours = (start: string, due: string, calculator = weekdays) =>
    (calculator.calculateDuration(at(start), at(due), exact) ?? 0) / 3_600_000
  expect(hours('2024-01-19 00:00', '2024-01-19 12:00')).toBe(12)
  // The 60 hours make slices from 18:00 on Friday, Saturday and Sunday. Only Friday's counts, so
  // Monday morning adds nothing: its hours belong to the slice begun on Sunday.
  expect(hours('2024-01-19 18:00', '2024-01-22 06:00')).toBe(24)
  // Only 23 hours really pass here, but the span is taken in wall time.
  expect(hours('2024-03-30 12:00', '2024-03-31 12:00', everyDay)).toBe(24)
  // A due date before the start gives a negative span, which the minimum of 0 lifts to 0.
  expect(hours('2024-01-20 00:00', '2024-01-19 00:00')).toBe(0)
})

test('searches keep the time of day, also across a clock change', () => {
  const calendar = calendarWith()
  expect(textOf(calendar.findNextWorkingDay(at('2024-03-30 10:00')))).toBe('2024-04-01 10:00:00')
  expect(textOf(calendar.findPreviousWorkingDay(at('2024-10-27 10:00')))).toBe('2024-10-25 10:00:00')
  expect(textOf(calendar.addWorkingDays(at('2024-01-19 10:00'), 1))).toBe('2024-01-22 10:00:00')
  // The start day itself is not counted: 19, 18, 17, 16 and 15 January are five days, and the
  // sixth is Friday the 12th.
  expect(textOf(calendar.addWorkingDays(at('2024-01-22 10:00'), 6, 'backward'))).toBe('2024-01-12 10:00:00')
  expect(calendar.addWorkingDays(at('2024-01-20 10:00'), 0)).toBe(at('2024-01-20 10:00'))
  expect(() => calendar.addWorkingDays(0, -1)).toThrow('Days must be non-negative.')
})

/**
 * Without weekends off, a day off can come only from the rule under test.
 */
const allWeek = [1, 2, 3, 4, 5, 6, 7]

// Each row holds a name, the settings that differ from a Monday to Friday week, the dates that
// must be working and those that must be free. In the last row, 1 January 2024 is a Monday that
// would be off if the rule with interval 0 were kept, or if "2023-13-01" rolled over into the next
// year.
test.each<[string, object, string[], string[]]>([
  ['weekends', {}, ['2024-01-19'], ['2024-01-20', '2024-01-21']],
  ['outside the range of the calendar', { effectiveRange: { start: '2024-01-21' } }, ['2024-01-20'], ['2024-01-21']],
  [
    'the last rule decides',
    {
      rules: [
        rule({ frequency: 'YEARLY', selectedDates: ['2020-12-25'] }),
        rule({ type: 'WORKING_DAY', selectedDates: ['2024-12-25'] }),
      ],
    },
    ['2024-12-25', '2023-12-26'],
    ['2023-12-25', '2019-12-25'],
  ],
  [
    'every second day, before as well',
    { defaultWorkingDays: allWeek, rules: [rule({ frequency: 'DAILY', interval: 2, selectedDates: ['2024-01-15'] })] },
    ['2024-01-16', '2024-01-14'],
    ['2024-01-17', '2024-01-13'],
  ],
  [
    'every second week',
    { defaultWorkingDays: allWeek, rules: [rule({ frequency: 'WEEKLY', interval: 2, selectedDates: ['2024-01-15'] })] },
    ['2024-01-08', '2024-01-22', '2024-01-30'],
    ['2024-01-01', '2024-01-29'],
  ],
  [
    'on the 31st, and on no day of shorter months',
    { defaultWorkingDays: allWeek, rules: [rule({ frequency: 'MONTHLY_BY_DATE', selectedDates: ['2024-01-31'] })] },
    ['2024-02-29', '2024-04-30', '2024-05-01'],
    ['2024-03-31', '2023-12-31'],
  ],
  [
    'second Tuesdays',
    { rules: [rule({ frequency: 'MONTHLY_BY_WEEKDAY', selectedDates: ['2024-01-09'] })] },
    ['2024-01-30', '2024-02-06', '2024-02-20'],
    ['2024-02-13', '2024-03-12'],
  ],
  [
    'a rule of a single day, the one on which the clocks change',
    {
      defaultWorkingDays: allWeek,
      rules: [rule({ frequency: 'DAILY', effectiveRange: { start: '2024-03-31', end: '2024-03-31' } })],
    },
    ['2024-03-30', '2024-04-01'],
    ['2024-03-31'],
  ],
  [
    'invalid rules and days that do not exist',
    {
      defaultWorkingDays: [0, 1, 'x', 8],
      rules: [
        5,
        rule({ interval: 0 }),
        rule({ selectedDates: ['1.1.2024'] }),
        rule({ selectedDates: ['2024-02-32', '2023-13-01'] }),
      ],
    },
    ['2024-01-01', '2024-03-04'],
    ['2024-01-07', '2024-01-02'],
  ],
])('working days: %s', (_, content, working, free) => {
  const calendar = calendarWith(content)
  // Asks near both ends of the day, as a clock change must not push 23:30 into a neighbouring day.
  // The date is in the result so that a failure names it.
  const isWorking = (date: string) => [
    date,
    calendar.isWorkingDay(at(`${date} 00:00`)),
    calendar.isWorkingDay(at(`${date} 23:30`)),
  ]
  expect(working.map(isWorking)).toEqual(working.map(date => [date, true, true]))
  expect(free.map(isWorking)).toEqual(free.map(date => [date, false, false]))
})

test.each<[string, unknown]>([
  ['no name', { id: 'c', name: '', defaultWorkingDays: [1] }],
  ['no possible weekday', { id: 'c', name: 'c', defaultWorkingDays: [0, 8] }],
  ['a list', []],
])('is no calendar: %s', (_, content) => {
  expect(normalizeWorkingDaySettings({ content: JSON.parse(JSON.stringify(content)), resources: [] })).toBeNull()
})

test('a finish or start that the user put on a day off stands', () => {
  const end = (date: string) => getEndOfUnitTime(date)
  const saturday = at('2024-01-20 18:00')
  expect(weekdays.preserveUserFinishIfAdjacentNonWorkingDay(saturday, end('2024-01-19'))).toBe(saturday)
  // Thursday's end is not that of the last working day before Saturday, so the computed finish
  // wins.
  expect(weekdays.preserveUserFinishIfAdjacentNonWorkingDay(saturday, end('2024-01-18'))).toBe(end('2024-01-18'))
  expect(weekdays.preserveUserStartIfAdjacentNonWorkingDay(saturday, getStartOfUnitTime('2024-01-22'))).toBe(saturday)
  // The search from Saturday finds Monday the 22nd, and the day before it is the last day off.
  expect(weekdays.extendFinishToEndOfAdjacentNonWorkingDays(end('2024-01-19'))).toBe(end('2024-01-21'))
  expect(weekdays.extendFinishToEndOfAdjacentNonWorkingDays(end('2024-01-18'))).toBe(end('2024-01-18'))
})

describe('numbers that no plan has', () => {
  // With no interval the step is one day, so this rule matches every day, before its selected date
  // too.
  const never = calendarWith({ rules: [rule({ frequency: 'DAILY' })] })
  const start = at('2024-01-15 00:00')

  test('a calendar without working days answers nothing', () => {
    const calculator = makeWorkingTimeCalculator(never, true)
    expect(never.findNextWorkingDay(start)).toBeNull()
    expect(never.findPreviousWorkingDay(start)).toBeNull()
    expect(never.addWorkingDays(start, 3)).toBeNull()
    expect(calculator.calculateFinish(start, MAX_TIME)).toBeNull()
    // With no working day to stop at, the finish stays where it is.
    expect(calculator.extendFinishToEndOfAdjacentNonWorkingDays(start)).toBe(start)
  })

  test('spans of hundred thousand years are counted at once, and add up', () => {
    // Far more than the hundred years that are searched directly. Those hold 26,090 working days,
    // so 1,149 repeats are skipped and only the remaining 22,590 days are searched for.
    const days = 30_000_000
    const finish = weekdays.calculateFinish(start, days * MS_PER_DAY)
    expect(weekdays.calculateDuration(start, finish)).toBe(days * MS_PER_DAY)
    expect(weekdays.calculateStart(finish, days * MS_PER_DAY)).toBe(start)
  })

  test('dates beyond what a date can hold are absent', () => {
    // One calculator searches for working days and the other only does arithmetic on wall time;
    // both must give null when the resulting day has no valid time.
    for (const calculator of [weekdays, everyDay]) {
      expect(calculator.calculateFinish(MAX_TIME - 1, 5 * MS_PER_DAY)).toBeNull()
      expect(calculator.calculateStart(start, MAX_TIME * 2)).toBeNull()
    }
  })
})
