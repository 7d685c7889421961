import { Language } from './languages'
import fillColors from './templateFillColors.json'

export interface TemplateItem {
  readonly id: string
  /** Empty: templates are called by the translations of their ids. */
  readonly name: string
  readonly groupId: string
  readonly hash: string
  /** Local ones come with the app. */
  readonly host: 'local' | 'server'
  readonly path: string
  readonly thumbnail: string
  readonly thumbnailFillColor: string
}

export interface TemplateGroup {
  readonly id: string
  readonly name: string
  readonly items: readonly TemplateItem[]
}

export const templateGroupsOf = (
  colorsOfGroups: Readonly<Record<string, Readonly<Record<string, string>>>>,
): readonly TemplateGroup[] =>
  Object.entries(colorsOfGroups).map(([groupId, colors]) => ({
    id: groupId,
    name: '',
    items: Object.entries(colors).map(([id, thumbnailFillColor]) => ({
      id,
      name: '',
      groupId,
      hash: `${groupId}-${id}`,
      host: 'local',
      path: `templates/files/${groupId}/${id}.korva`,
      thumbnail: `templates/previews/${groupId}/${Language.EN_US}/${id}.png`,
      thumbnailFillColor,
    })),
  }))

/** The templates that come with the app. */
export const builtinTemplateGroups: readonly TemplateGroup[] = templateGroupsOf(fillColors)

/** Languages to keys to texts. */
export type TemplateDictionary = Readonly<Record<Language, Readonly<Record<string, string>>>>

/** What templates say, and the names of themselves and their groups by their ids. Few pages need the texts: they load on demand. */
export async function getTemplatesI18nDictionary(): Promise<TemplateDictionary> {
  return dictionaryOfTemplateTexts((await import('./texts/templateTexts.json')).default)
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
