import { getStartOfUnitTime } from '../../../document/schedule/localClock'
import type { WorkingDayRule } from '../../../document/schedule/workingDaySettings'
import { type DateForm, formatDate, formatDayOfMonthOrdinal } from './dateTexts'
import { defaultL10n, type L10n } from './l10n'
import { usableLocale } from './locales'

/**
 * A rule of the calendar as one line, for pages that list them. Empty for a repeating rule that lacks an end of its
 * range; undefined for a frequency that has no wording.
 */
export function formatWorkingDayRule(
  rule: Pick<WorkingDayRule, 'frequency' | 'selectedDates' | 'effectiveRange'>,
  locale: string,
  l10n: L10n = defaultL10n,
): string | undefined {
  const timeOf = (dateText: string) => getStartOfUnitTime(dateText) ?? Number.NaN
  const as = (form: DateForm) => (dateText: string) => formatDate(timeOf(dateText), form, locale)
  const asOrdinal = (dateText: string) =>
    formatDayOfMonthOrdinal(new Date(timeOf(dateText)).getDate(), usableLocale(locale))
  const selected = (write: (dateText: string) => string) => rule.selectedDates.map(write).join(', ')

  if (rule.frequency === 'NONE') return selected(as('long'))
  const { start, end } = rule.effectiveRange ?? {}
  if (!start || !end) return ''
  const range = [start, end].map(as('long'))
  switch (rule.frequency) {
    case 'DAILY':
      return l10n('Every day from $1 to $2.', ...range)
    case 'WEEKLY':
      return l10n('Every $1 from $2 to $3.', selected(as('weekday')), ...range)
    case 'MONTHLY_BY_DATE':
      return l10n('Every month on the $1, from $2 to $3.', selected(asOrdinal), ...range)
    case 'YEARLY':
      return l10n('Every year on $1, from $2 to $3.', selected(as('dayOfYear')), ...range)
    default:
      return undefined
  }
}
