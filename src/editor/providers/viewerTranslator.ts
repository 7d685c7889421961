import { fernwingLang } from '../../themes/texts/languages'
import { makeViewerStringTranslator } from '../../themes/texts/translators'
import type { StringTranslator } from '../../toolkit/async/translator'

let translator: StringTranslator | null = null

/** Translates into the language of the page what maps show without having it from a document. */
export function getViewerTranslator(): StringTranslator {
  translator ??= makeViewerStringTranslator(fernwingLang)
  return translator
}
