export const DEFAULT_LOCALE = 'en-US'

/** The locale as the browser takes it. Systems write "zh_CN" or "de_DE.UTF-8"; what names no language is the default. */
export function usableLocale(locale: string): string {
  for (const tag of [locale, locale.replace(/[.@].*/, '').replaceAll('_', '-')]) {
    try {
      return Intl.getCanonicalLocales(tag)[0] ?? DEFAULT_LOCALE
    } catch {
      // Not well-formed.
    }
  }
  return DEFAULT_LOCALE
}
