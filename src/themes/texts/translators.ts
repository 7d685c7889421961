import { identityStringTranslator, type StringTranslator } from '../../toolkit/async/translator'
import { Language } from './languages'
import { markerGroupNames, stickerGroupNames } from './resourceGroupNames'
import { type TextTable, textsIn } from './textTable'
import { viewerTexts } from './viewerTexts'

/**
 * Translates with a dictionary that has either the texts or the languages as its outer keys. A text that the dictionary
 * doesn't have in this very language stays as it is.
 */
export function makeStringTranslator(dictionary: unknown, language: string = Language.EN_US): StringTranslator {
  if (typeof dictionary !== 'object' || dictionary === null || Array.isArray(dictionary))
    return identityStringTranslator
  return (key, values = {}) => {
    const text = textAt(dictionary, key, language) ?? textAt(dictionary, language, key) ?? key
    return text.replace(placeholder, (written, name: string) => String(ownValue(values, name) ?? written))
  }
}

const placeholder = /\$\{([a-z_$][\w$]*)\}/gi

// Dictionaries come from the host too, and texts from people: "constructor" is a text like any other.
const ownValue = (record: object, key: string): unknown =>
  Object.hasOwn(record, key) ? (record as Readonly<Record<string, unknown>>)[key] : null

function textAt(dictionary: object, outerKey: string, innerKey: string): string | null {
  const inner = ownValue(dictionary, outerKey)
  const text = typeof inner === 'object' && inner !== null ? ownValue(inner, innerKey) : null
  return typeof text === 'string' ? text : null
}

/** Translates the keys of a table. */
export function translatorOf(table: TextTable, language: string): StringTranslator {
  return makeStringTranslator({ [language]: textsIn(table, language) }, language)
}

/** What maps show without having it from a document: titles of new topics and the like. */
export const makeViewerStringTranslator = (language: string) => translatorOf(viewerTexts, language)
export const makeMarkerGroupStringTranslator = (language: string) => translatorOf(markerGroupNames, language)
export const makeStickerGroupStringTranslator = (language: string) => translatorOf(stickerGroupNames, language)
