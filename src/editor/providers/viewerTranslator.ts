import { fernwingLang } from '../../themes/texts/languages'
import { makeViewerStringTranslator } from '../../themes/texts/translators'
import type { StringTranslator } from '../../toolkit/async/translator'

/** Translates into the language of the page what maps show without having it from a document. */
export function getViewerTranslator(): StringTranslator {
  return makeViewerStringTranslator(fernwingLang)
}
