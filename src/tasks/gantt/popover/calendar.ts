/*
 * Shows a month in which a day, and optionally a time, can be picked. A timestamp goes in through
 * selectionOf, which turns it into wall clock texts; a click on a day takes the way back and ends
 * in onChange. As the calendar creates its day elements, markDay asks the caller's callbacks how
 * each should look and whether it can be picked. The returned function destroys the calendar.
 */
import { Calendar, type Range, time, type WeekDayID } from 'vanilla-calendar-pro'
import { dayOfDateText, MS_PER_DAY, startOfDay, timeAtWall, wallTimeOf } from '../../../document/schedule/localClock'
import type { Stop } from '../state/observable'
import { usableLocale } from '../time/locales'
import { getOrderedWeekdays, toDayOfWeek } from '../time/weekdays'

/** Times are timestamps; a day is given by its first instant. */
export interface CalendarOptions {
  readonly value: number | undefined
  readonly dark: boolean
  readonly locale: string
  /** Monday 1 to Sunday 7. */
  readonly weekStart: number
  /** The time of day is set first; the click on a day picks both. */
  readonly enableTimePicker: boolean
  readonly isWorkingDay: (day: number) => boolean
  readonly disabledDates: (day: number) => boolean
  readonly onChange: (picked: number) => void
}

/** Tasks start no earlier, and the calendar writes no later year. */
const [dateMin, dateMax] = ['1970-01-01', '9999-12-31'] as const

export function showCalendar(parent: HTMLElement, options: CalendarOptions): Stop {
  const calendar = new Calendar(parent.appendChild(document.createElement('div')), {
    extensions: [time],
    locale: usableLocale(options.locale),
    selectedTheme: options.dark ? 'dark' : 'light',
    firstWeekday: toDayOfWeek(getOrderedWeekdays(options.weekStart)[0]!) as WeekDayID,
    selectedWeekends: [],
    selectionTimeMode: options.enableTimePicker && 24,
    enableDateToggle: false,
    dateMin,
    dateMax,
    ...selectionOf(options.value),
    onCreateDateEls: (_calendar, element) => markDay(element, options),
    onClickDate({ context: { selectedDates, selectedHours, selectedMinutes } }) {
      const [dateText] = selectedDates
      if (!dateText) return
      const minutes = options.enableTimePicker ? 60 * Number(selectedHours) + Number(selectedMinutes) : 0
      // The day and the minutes add up to a wall time, which becomes a timestamp only here. For
      // 1970-01-02 at 09:30 that is 86,400,000 plus 570 minutes, so 120,600,000.
      const picked = timeAtWall(dayOfDateText(dateText) * MS_PER_DAY + minutes * 60_000)
      // A wall time for which there is no timestamp is dropped, and the calendar stays as it is.
      if (picked !== null) options.onChange(picked)
    },
  })
  calendar.init()
  return () => calendar.destroy()
}

/** The calendar's dates are texts, of the clock on the wall. */
function selectionOf(value: number | undefined) {
  const shown = new Date(wallTimeOf(value ?? Number.NaN))
  const year = shown.getUTCFullYear()
  // The test is negated so that NaN, the year of an invalid date, fails it too. The calendar then
  // opens without a selection, and toISOString, which throws on an invalid date, isn't reached.
  if (!(year >= Number.parseInt(dateMin, 10) && year <= Number.parseInt(dateMax, 10))) return {}
  // A wall time is read as if it were UTC: 2024-03-05T09:30:00.000Z gives the date 2024-03-05 and
  // the time 09:30.
  const text = shown.toISOString()
  return {
    selectedDates: [text.slice(0, 10)],
    selectedTime: text.slice(11, 16),
    selectedYear: year,
    selectedMonth: shown.getUTCMonth() as Range<12>,
  }
}

function markDay(element: HTMLElement, { isWorkingDay, disabledDates }: CalendarOptions): void {
  const day = startOfDay(dayOfDateText(element.dataset.vcDate ?? ''))
  if (day === null) return
  element.classList.toggle('non-working-day', !isWorkingDay(day))
  if (!disabledDates(day)) return
  // The attribute marks the day as disabled for the calendar and its styles, while the disabled
  // button takes no clicks.
  element.dataset.vcDateDisabled = ''
  element.querySelector('button')?.setAttribute('disabled', '')
}
