import { isRawObject } from '../../basics/rawJson'
import { asSheetElement, lookupElement } from '../repository/access'
import type { ExtensionRecord, JsonValue, Repository } from '../repository/elements'
import { ExtensionProviders } from '../vocabulary/extensionIds'

/** Both ends count as inside; a missing end leaves that side open. */
export interface DateRange {
  readonly start?: string
  readonly end?: string
}

export type WorkingDayRuleFrequency = (typeof frequencies)[number]

/** Makes the days around its selected dates working or non-working days; of several rules the last one decides. */
export interface WorkingDayRule {
  readonly id: string
  readonly name: string
  readonly type: 'WORKING_DAY' | 'NON_WORKING_DAY'
  readonly frequency: WorkingDayRuleFrequency
  readonly selectedDates: readonly string[]
  readonly interval?: number
  readonly effectiveRange?: DateRange | null
}

export interface WorkingDaySettings {
  readonly id: string
  readonly name: string
  /** ISO weekdays: Monday 1 to Sunday 7. */
  readonly defaultWorkingDays: readonly number[]
  readonly rules: readonly WorkingDayRule[]
  /** Outside it every day is a working day. */
  readonly effectiveRange?: DateRange
}

const frequencies = ['NONE', 'DAILY', 'WEEKLY', 'MONTHLY_BY_DATE', 'MONTHLY_BY_WEEKDAY', 'YEARLY'] as const

// Stored records never change, so each is read once, and all who read it share one calendar.
const settingsByExtension = new WeakMap<ExtensionRecord, WorkingDaySettings | null>()

/** The calendar that an extension record holds, without its invalid rules; null when it holds none. */
export function normalizeWorkingDaySettings(extension: ExtensionRecord | null | undefined): WorkingDaySettings | null {
  if (!extension) return null
  const known = settingsByExtension.get(extension)
  if (known !== undefined) return known
  const settings = readSettings(extension.content)
  settingsByExtension.set(extension, settings)
  return settings
}

export function workingDaySettingsOf(repo: Repository, sheetId: string): WorkingDaySettings | null {
  const extensions = asSheetElement(lookupElement(repo, sheetId))?.extensions
  return normalizeWorkingDaySettings(extensions?.[ExtensionProviders.WorkingDaySettings])
}

function readSettings(content: JsonValue | undefined): WorkingDaySettings | null {
  if (!isRawObject(content)) return null
  const { id, name, defaultWorkingDays, rules, effectiveRange } = content
  if (!isName(id) || !isName(name) || !Array.isArray(defaultWorkingDays)) return null
  const weekdays = defaultWorkingDays.filter(day => typeof day === 'number' && day >= 1 && day <= 7)
  if (weekdays.length === 0) return null
  return {
    id,
    name,
    defaultWorkingDays: weekdays,
    rules: Array.isArray(rules) ? rules.filter(isRule) : [],
    ...(isDateRange(effectiveRange) && (effectiveRange.start ?? effectiveRange.end) !== undefined
      ? { effectiveRange: pickRange(effectiveRange) }
      : {}),
  }
}

const pickRange = ({ start, end }: DateRange): DateRange => ({
  ...(start === undefined ? {} : { start }),
  ...(end === undefined ? {} : { end }),
})

function isRule(rule: unknown): rule is WorkingDayRule {
  return (
    isRawObject(rule) &&
    isName(rule.id) &&
    isName(rule.name) &&
    (rule.type === 'WORKING_DAY' || rule.type === 'NON_WORKING_DAY') &&
    frequencies.some(frequency => frequency === rule.frequency) &&
    Array.isArray(rule.selectedDates) &&
    rule.selectedDates.length > 0 &&
    rule.selectedDates.every(isDateText) &&
    (rule.interval === undefined || (typeof rule.interval === 'number' && rule.interval >= 1)) &&
    (rule.effectiveRange === undefined || rule.effectiveRange === null || isDateRange(rule.effectiveRange))
  )
}

const isName = (value: unknown): value is string => typeof value === 'string' && value !== ''

const isDateText = (value: unknown) => typeof value === 'string' && /^\d{4}-\d{2}-\d{2}$/.test(value)

const isDateRange = (value: unknown): value is DateRange =>
  isRawObject(value) && [value.start, value.end].every(date => date === undefined || isDateText(date))
