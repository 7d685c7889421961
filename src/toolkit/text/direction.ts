import { TextAlignment } from './textEnums'

/** Hebrew, Arabic and the others that are written from right to left, with their signs. */
const RIGHT_TO_LEFT = '\\u0590-\\u08ff\\ufb1d-\\ufdff\\ufe70-\\ufefe\\u{10800}-\\u{10fff}\\u{1e800}-\\u{1efff}'
const startsRightToLeft = new RegExp(`^[${RIGHT_TO_LEFT}]`, 'u')
const stretches = new RegExp(`[${RIGHT_TO_LEFT}]+|[^${RIGHT_TO_LEFT}]+`, 'gu')

const letterFromTheRight = new RegExp(`(?=[${RIGHT_TO_LEFT}])\\p{L}`, 'u')

/** The first letter decides, as where a page leaves the direction to the browser. */
export function isRightToLeft(text: string): boolean {
  return hasRightToLeftLetters(/\p{L}/u.exec(text)?.[0] ?? '')
}

export function hasRightToLeftLetters(text: string): boolean {
  return letterFromTheRight.test(text)
}

/** The side at which the lines of a text begin. */
export function lineStartOf(text: string): TextAlignment {
  return isRightToLeft(text) ? TextAlignment.Right : TextAlignment.Left
}

export interface DirectedText {
  readonly text: string
  readonly isRightToLeft: boolean
}

/**
 * Cuts the text of a paragraph where its direction changes. What lies between letters of both directions, and at the
 * ends, goes with the paragraph. Numbers go with the letters before them.
 */
export function splitByDirection(text: string, isParagraphRightToLeft: boolean): readonly DirectedText[] {
  const parts: { text: string; readonly isRightToLeft: boolean }[] = []
  function add(part: string, isPartRightToLeft: boolean): void {
    const last = parts.at(-1)
    if (last?.isRightToLeft === isPartRightToLeft) last.text += part
    else if (part !== '') parts.push({ text: part, isRightToLeft: isPartRightToLeft })
  }
  const found = text.match(stretches) ?? []
  for (const [index, stretch] of found.entries()) {
    const [, before = '', words, after = ''] = /^(\P{L}*)(\p{L}(?:.*[\p{L}\p{N}])?)?(.*)$/su.exec(stretch) ?? []
    if (startsRightToLeft.test(stretch)) add(stretch, true)
    else if (words === undefined) add(stretch, isParagraphRightToLeft || (index > 0 && index < found.length - 1))
    else {
      add(before, isParagraphRightToLeft)
      add(words, false)
      add(after, isParagraphRightToLeft)
    }
  }
  return parts
}
