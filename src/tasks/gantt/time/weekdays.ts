/** ISO weekdays: Monday is 1, Sunday 7. */
export const ISO_WEEK_DAYS_ORDER: readonly number[] = [7, 1, 2, 3, 4, 5, 6]

/** An ISO weekday as dates count it: Sunday is 0. */
export const toDayOfWeek = (isoDay: number): number => (isoDay === 7 ? 0 : isoDay)

/** The week from that day on; from Saturday for a day that is none. */
export function getOrderedWeekdays(weekStart: number): number[] {
  const index = ISO_WEEK_DAYS_ORDER.indexOf(weekStart)
  return [...ISO_WEEK_DAYS_ORDER.slice(index), ...ISO_WEEK_DAYS_ORDER.slice(0, index)]
}
