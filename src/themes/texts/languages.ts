export const Language = {
  AR_AR: 'ar',
  ZH_CN: 'zh-CN',
  EN_US: 'en-US',
  EN_GB: 'en-GB',
  ZH_HK: 'zh-HK',
  ZH_TW: 'zh-TW',
  JA_JP: 'ja-JP',
  DE_DE: 'de-DE',
  FR_FR: 'fr-FR',
  ES_ES: 'es',
  ID_ID: 'id',
  IT_IT: 'it-IT',
  KR_KR: 'ko',
  PT_PT: 'pt-PT',
  RU_RU: 'ru-RU',
  TH_TH: 'th',
  VN_VN: 'vi',
  KK_KZ: 'kk',
} as const
export type Language = (typeof Language)[keyof typeof Language]

/** How hosts write the language in a page's address. */
const languagesByCode: ReadonlyMap<string, Language> = new Map([
  ['en', Language.EN_US],
  ['en-GB', Language.EN_GB],
  ['zh-CN', Language.ZH_CN],
  ['zh-TW', Language.ZH_TW],
  ['de', Language.DE_DE],
  ['es', Language.ES_ES],
  ['fr', Language.FR_FR],
  ['id', Language.ID_ID],
  ['it', Language.IT_IT],
  ['ja', Language.JA_JP],
  ['kk', Language.KK_KZ],
  ['ko', Language.KR_KR],
  ['pt', Language.PT_PT],
  ['ru', Language.RU_RU],
  ['th', Language.TH_TH],
  ['ar', Language.AR_AR],
])

/** The language that the host names in the page's address; English without a page, and for any other name. */
export function parseLangFromLocation(): Language {
  return languagesByCode.get(languageCodeOfPage()) ?? Language.EN_US
}

/** People's own texts are drawn in its letter forms, also in a language that the page itself has no texts in. */
export function setLanguageOfDocument(): void {
  document.documentElement.lang = languageCodeOfPage()
}

function languageCodeOfPage(): string {
  const address = typeof location === 'undefined' ? '' : location.search
  return new URLSearchParams(address).get('lang') ?? 'en'
}

/** A page keeps one language for its whole life. */
export const fernwingLang: Language = parseLangFromLocation()
