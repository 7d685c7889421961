import { colorThemeNames, skeletonGroupNames } from './themeNameTexts'
import { translatorOf } from './translators'

// Apart from the other translators: only pickers show these names, so a page loads them when one opens.

export const makeSkeletonThemeStringTranslator = (language: string) => translatorOf(skeletonGroupNames, language)
export const makeColorThemeStringTranslator = (language: string) => translatorOf(colorThemeNames, language)
