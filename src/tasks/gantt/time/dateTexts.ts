/*
 * Writes dates and days of the month as text for a locale. Dates go through `Intl` formats that
 * the whole module shares, while ordinals follow rules written out here, chosen by the language
 * part of the tag.
 */
import { DEFAULT_LOCALE, usableLocale } from './locales'

const dateForms = {
  medium: { dateStyle: 'medium' },
  long: { year: 'numeric', month: 'short', day: 'numeric' },
  month: { year: 'numeric', month: 'short' },
  dayOfYear: { month: 'short', day: 'numeric' },
  weekday: { weekday: 'long' },
} as const satisfies Record<string, Intl.DateTimeFormatOptions>

export type DateForm = keyof typeof dateForms

// Making a format takes a hundred times as long as using it.
const formats = new Map<string, Intl.DateTimeFormat>()

/** In the page's time zone; empty for a time that no date can hold. */
export function formatDate(time: number, form: DateForm, locale: string): string {
  // `Intl.DateTimeFormat` throws a RangeError for such a time, so it has to be caught before
  // formatting.
  if (Number.isNaN(new Date(time).getTime())) return ''
  // The key holds the locale as given, so `usableLocale` is asked only when no format is stored
  // yet.
  const key = `${form} ${locale}`
  const format = formats.get(key) ?? new Intl.DateTimeFormat(usableLocale(locale), dateForms[form])
  formats.set(key, format)
  return format.format(time)
}

export function formatDayOfMonthOrdinal(day: number, locale = DEFAULT_LOCALE): string {
  if (day < 1 || day > 31) throw new Error('Day must be between 1 and 31')
  // The region is dropped: "pt-BR" is handled as "pt".
  switch (locale.split('-')[0]?.toLowerCase()) {
    case 'zh':
    case 'ja':
    case 'ko':
      return `${day}日`
    case 'de':
      return `${day}.`
    case 'fr':
      return day === 1 ? '1er' : `${day}`
    case 'es':
    case 'it':
    case 'pt':
      return day === 1 ? '1º' : `${day}`
    case 'ru':
      return `${day}-го`
    case 'kk':
      return kazakhOrdinal(day)
    case 'th':
    case 'id':
      return `${day}`
    default:
      return englishOrdinal(day)
  }
}

function englishOrdinal(day: number): string {
  // 11 to 13 take "th" despite their last digit; 22 finds "nd", and 24 finds nothing in the list
  // and falls back to "th".
  const suffix = day >= 11 && day <= 13 ? undefined : ['th', 'st', 'nd', 'rd'][day % 10]
  return `${day}${suffix ?? 'th'}`
}

const kazakh = {
  ones: ['бірінші', 'екінші', 'үшінші', 'төртінші', 'бесінші', 'алтыншы', 'жетінші', 'сегізінші', 'тоғызыншы'],
  wholeTens: ['оныншы', 'жиырманшы', 'отызыншы'],
  beforeOnes: ['', 'он ', 'жиырма ', 'отыз '],
}

function kazakhOrdinal(day: number): string {
  const [tens, ones] = [Math.floor(day / 10), day % 10]
  // 20 takes its own word, `wholeTens[1]`; 21 joins `beforeOnes[2]` and `ones[0]`. Below 10 the
  // prefix is empty.
  return ones === 0 ? `${kazakh.wholeTens[tens - 1]}` : `${kazakh.beforeOnes[tens]}${kazakh.ones[ones - 1]}`
}
