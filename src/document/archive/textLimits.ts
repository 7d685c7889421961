import { isSlowByNamespaces } from './namespaces'

// Reading costs memory and time for each value, not for each letter: an archive of a few kilobytes can hold a text of
// brackets that stops the program for minutes. How well a text is packed tells nothing: maps that repeat their notes or
// styles pack as well.

/** Of JSON: a hundred for each of 50,000 topics. One with a style and a note of its own has fifty. */
const MOST_VALUES = 5_000_000
/** Of XML, whose reading takes longer: forty for each of 50,000 topics. */
const MOST_ELEMENTS = 2_000_000
/** Of JSON values, one in the other. Each topic takes three. */
const MOST_LEVELS = 200_000
/** Of JSON: a text may also be full of blanks. */
const MOST_LETTERS = 2 ** 28

const [QUOTE, COMMA, BACKSLASH] = [0x22, 0x2c, 0x5c]
const [OPENING_BRACKET, CLOSING_BRACKET, OPENING_BRACE, CLOSING_BRACE] = [0x5b, 0x5d, 0x7b, 0x7d]

/** Parses a JSON text that comes from a file. Fails at once for one that holds more than any map. */
export function parseStoredJson(text: string): unknown {
  requireReadableJson(text)
  return JSON.parse(text)
}

/**
 * Fails for a JSON text that is longer than any map's, has far more values than maps of its length, or nests them deeper.
 * It may yet be no JSON.
 */
export function requireReadableJson(text: string): void {
  if (text.length > MOST_LETTERS) throw tooLarge()
  let [values, levels, isInString] = [0, 0, false]
  for (let index = 0; index < text.length; index++) {
    const code = text.charCodeAt(index)
    if (code === BACKSLASH) index++
    else if (code === QUOTE) isInString = !isInString
    else if (isInString) continue
    else if (code === COMMA) values++
    else if (code === CLOSING_BRACKET || code === CLOSING_BRACE) levels--
    else if (code === OPENING_BRACKET || code === OPENING_BRACE) {
      values++
      levels++
      if (levels > MOST_LEVELS) throw tooLarge()
    }
  }
  // In maps a value has some twenty letters, with its name. A text of more such values is a map that somebody has made.
  if (values > MOST_VALUES && text.length < 10 * values) throw tooLarge()
}

/** Fails for an XML text that holds more elements than any map. */
export function requireReadableXml(text: string): void {
  let elements = 0
  for (let index = text.indexOf('<'); index >= 0; index = text.indexOf('<', index + 1)) {
    if (text[index + 1] !== '/') elements++
  }
  if (elements > MOST_ELEMENTS || isSlowByNamespaces(text)) throw tooLarge()
}

const tooLarge = () => new Error('The map is too large.')
