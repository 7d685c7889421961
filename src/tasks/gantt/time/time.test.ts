/*
 * Checks the calendar arithmetic, the rule lines, the locale fallback, the ordinals and the week
 * order, mostly against literal results. Times are written as text and turned into timestamps
 * inside the tests, so a stubbed time zone must be in place before the text is read.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { formatDayOfMonthOrdinal } from './dateTexts'
import { defaultL10n } from './l10n'
import { formatWorkingDayRule } from './ruleTexts'
import { getUnitEnd, getUnitStart, timeAdder, timeDiffer } from './timeUnits'
import { getOrderedWeekdays } from './weekdays'

/**
 * Text without a zone is read on the local clock at the moment of the call; a trailing Z makes it
 * a fixed instant.
 */
const at = (text: string) => new Date(text).getTime()

afterEach(() => vi.unstubAllEnvs())

// In Berlin 27 October lasts 25 hours: one day, but 25 hours. From 15 January 12:00, two months
// lead to 15 March 12:00, past 11:00, so only one is whole; swapped ends give the same count
// negated.
test.each([
  ['day', 'Europe/Berlin', '2024-10-27T00:00', '2024-10-28T00:00', 1],
  ['day', 'Europe/Berlin', '2024-03-31T00:00', '2024-04-01T00:00', 1],
  ['day', 'Europe/Berlin', '2024-10-27T00:00', '2024-10-27T23:59:59', 1],
  ['day', 'America/Santiago', '2024-09-07T00:00', '2024-09-08T01:00', 1],
  ['hour', 'Europe/Berlin', '2024-10-27T00:00', '2024-10-28T00:00', 25],
  ['month', 'Europe/Berlin', '2024-01-15T12:00', '2024-03-15T11:00', 1],
  ['month', 'Europe/Berlin', '2024-03-15T11:00', '2024-01-15T12:00', -1],
] as const)('%ss in %s from %s to %s: %i', (unit, zone, from, to, count) => {
  // The rows hold text because the table is built before this line runs; timestamps made there
  // would belong to another zone.
  vi.stubEnv('TZ', zone)
  expect(timeDiffer[unit](at(to), at(from))).toBe(count)
})

test('units begin, end and add on the local clock', () => {
  // February 2024 has 29 days, so day 31 is cut to 29.
  expect(timeAdder.month(at('2024-01-31T09:30'), 1)).toBe(at('2024-02-29T09:30'))
  expect(timeAdder.day(at('2024-10-26T09:30'), 2)).toBe(at('2024-10-28T09:30'))
  expect(getUnitEnd('day', at('2024-10-27T09:30'))).toBe(at('2024-10-27T23:59:59'))
  expect(getUnitEnd('month', at('2024-02-03T09:30'))).toBe(at('2024-02-29T23:59:59.999'))
  // The second of the two hours that the clock shows as two.
  expect(getUnitStart('hour', at('2024-10-27T01:30Z'))).toBe(at('2024-10-27T01:00Z'))
})

test('the first instant of a day without midnight becomes that of another day', () => {
  vi.stubEnv('TZ', 'America/Santiago')
  // Clocks in Santiago jump from midnight to 01:00 on 8 September. A day added to that 01:00 must
  // still give midnight of the 9th, not 01:00.
  const [eve, shortDay, next] = [at('2024-09-07T00:00'), at('2024-09-08T01:00'), at('2024-09-09T00:00')]
  expect([timeAdder.day(eve, 1), timeAdder.day(shortDay, 1), timeAdder.day(shortDay, -1)]).toEqual([
    shortDay,
    next,
    eve,
  ])
})

const effectiveRange = { start: '2024-03-01', end: '2024-12-31' }
// A rule without repetition never reads its range, so null will do there.
test.each([
  ['NONE', null, 'Mar 4, 2024, Mar 20, 2024'],
  ['DAILY', effectiveRange, 'Every day from Mar 1, 2024 to Dec 31, 2024.'],
  ['DAILY', { start: '2024-03-01' }, ''],
  ['WEEKLY', effectiveRange, 'Every Monday, Wednesday from Mar 1, 2024 to Dec 31, 2024.'],
  ['MONTHLY_BY_DATE', effectiveRange, 'Every month on the 4th, 20th, from Mar 1, 2024 to Dec 31, 2024.'],
  ['YEARLY', effectiveRange, 'Every year on Mar 4, Mar 20, from Mar 1, 2024 to Dec 31, 2024.'],
  ['MONTHLY_BY_WEEKDAY', effectiveRange, undefined],
] as const)('the line of a %s rule', (frequency, range, line) => {
  // These dates are a Monday and a Wednesday, so one pair serves the weekday, ordinal and
  // day-of-year wordings.
  const rule = { frequency, effectiveRange: range, selectedDates: ['2024-03-04', '2024-03-20'] }
  expect(formatWorkingDayRule(rule, 'en-US')).toBe(line)
})

test.each([
  ['pt_BR', 'pt-BR'],
  ['zh_Hans_CN', 'zh-Hans-CN'],
  ['de_DE.UTF-8', 'de-DE'],
  ['', 'en-US'],
  ['C', 'en-US'],
])('the locale "%s" is read as %s', (locale, twin) => {
  const rule = { frequency: 'MONTHLY_BY_DATE', effectiveRange, selectedDates: ['2024-03-01'] } as const
  // Comparing two formatted lines keeps the expectation free of any locale's own wording.
  expect(formatWorkingDayRule(rule, locale)).toBe(formatWorkingDayRule(rule, twin))
})

test.each([
  ['en-US', '1st 12th 20th 23rd 31st'],
  ['pt_BR', '1st 12th 20th 23rd 31st'],
  ['zh-Hans-CN', '1日 12日 20日 23日 31日'],
  ['FR', '1er 12 20 23 31'],
  ['kk', 'бірінші он екінші жиырманшы жиырма үшінші отыз бірінші'],
])('ordinals in %s', (locale, texts) => {
  // 12 and 23 guard the English endings: 12 takes "th" although it ends in 2.
  expect([1, 12, 20, 23, 31].map(day => formatDayOfMonthOrdinal(day, locale)).join(' ')).toBe(texts)
  expect(() => formatDayOfMonthOrdinal(32, locale)).toThrow('Day must be between 1 and 31')
})

test('arguments are filled in as they are, and a week may start on any day', () => {
  // In a plain replacement string "$&" would insert the matched "$1".
  expect(defaultL10n('$1 and $2', '$&', 'b')).toBe('$& and b')
  // 9 is not found, so the index is -1 and the slices start at the last entry, 6.
  expect([1, 7, 9].map(start => getOrderedWeekdays(start).join(''))).toEqual(['1234567', '7123456', '6712345'])
})
