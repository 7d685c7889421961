import { Language } from '../texts/languages'

/** Languages to keys to texts. */
export type TemplateDictionary = Readonly<Record<Language, Readonly<Record<string, string>>>>

/**
 * What templates say, and by their ids the names of themselves and their groups. Few pages need the texts, so they load
 * on demand.
 */
export async function getTemplatesI18nDictionary(): Promise<TemplateDictionary> {
  return dictionaryOfTemplateTexts((await import('./templateTexts.json')).default)
}

/** Each column holds a line for each of the keys. */
export type TemplateTextColumns = Readonly<Record<string, string>> & { readonly keys: string }

export function dictionaryOfTemplateTexts(columns: TemplateTextColumns): TemplateDictionary {
  const keys = columns.keys.split('\n')
  const textsOf = (language: string) => {
    const texts = (columns[language] ?? columns[Language.EN_US] ?? columns.keys).split('\n')
    return Object.fromEntries(keys.map((key, index) => [key, texts[index] ?? key]))
  }
  const english = textsOf(Language.EN_US)
  const dictionary = Object.fromEntries(
    Object.values(Language).map(language => [language, language in columns ? textsOf(language) : english]),
  ) as Record<Language, Readonly<Record<string, string>>>
  return {
    ...dictionary,
    [Language.ZH_HK]: dictionary[Language.ZH_TW],
    [Language.AR_AR]: { ...english, ...Object.fromEntries(arabicDigits.map((digit, index) => [index + 1, digit])) },
  }
}

const arabicDigits = ['١', '٢', '٣', '٤', '٥', '٦']
