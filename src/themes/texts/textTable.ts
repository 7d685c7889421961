import { Language } from './languages'

export type TranslatedText = readonly [
  english: string,
  german: string,
  french: string,
  japanese: string,
  simplifiedChinese: string,
  traditionalChinese: string,
]

/** Texts by their keys. */
export type TextTable = Readonly<Record<string, TranslatedText>>

const columns: ReadonlyMap<string, number> = new Map<string, number>([
  [Language.DE_DE, 1],
  [Language.FR_FR, 2],
  [Language.JA_JP, 3],
  [Language.ZH_CN, 4],
  [Language.ZH_TW, 5],
  [Language.ZH_HK, 5],
])

/** The texts of one language by their keys; the English ones for languages that the table doesn't have. */
export function textsIn(table: TextTable, language: string): Readonly<Record<string, string>> {
  const column = columns.get(language) ?? 0
  return Object.fromEntries(Object.entries(table).map(([key, texts]) => [key, texts[column] ?? texts[0]]))
}
