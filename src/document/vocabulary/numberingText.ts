import type { TopicView } from '../views/topicView'

/** The label of one level, such as "IV.", for a zero-based index; null for a pattern that it doesn't know. */
export type NumberingTextTranslator = (pattern: string, index: number) => string | null

const numeralsByPattern: ReadonlyMap<string, (number: number) => string> = new Map([
  ['numeral-arabic', String],
  ['numeral-roman', toRomanNumeral],
  ['alphabet-uppercase', toAlphabeticLabel],
  ['alphabet-lowercase', (number: number) => toAlphabeticLabel(number).toLowerCase()],
])

/** Its translator fails for numbers that have no Roman numeral. */
export function makeDefaultNumberingTextTranslator(): NumberingTextTranslator {
  return (pattern, index) => {
    const numeralOf = numeralsByPattern.get(pattern)
    return numeralOf ? `${numeralOf(index + 1)}.` : null
  }
}

/**
 * What a topic shows before its title: with tiered numbering the labels of the topics above come first.
 * Null for a topic without numbering. Fails where the translator does.
 */
export function computeNumberingTextForTopic(topic: TopicView, translator: NumberingTextTranslator): string | null {
  let text = labelOf(topic, translator)
  let above = text && topic.numberingTiered ? topic.parentTopic : null
  while (above) {
    const label = labelOf(above, translator)
    if (!label) break
    text = label + text
    above = above.numberingTiered ? above.parentTopic : null
  }
  return text
}

/** The same with the default translator; null also for a number that has no Roman numeral. */
export function getNumberingTextOfTopic(topic: TopicView): string | null {
  try {
    return computeNumberingTextForTopic(topic, makeDefaultNumberingTextTranslator())
  } catch {
    return null
  }
}

function labelOf({ numberingPattern, numberingIndex }: TopicView, translator: NumberingTextTranslator): string | null {
  return numberingPattern && numberingIndex !== null ? translator(numberingPattern, numberingIndex) : null
}

const romanDigits = [
  ['M', 1000],
  ['CM', 900],
  ['D', 500],
  ['CD', 400],
  ['C', 100],
  ['XC', 90],
  ['L', 50],
  ['XL', 40],
  ['X', 10],
  ['IX', 9],
  ['V', 5],
  ['IV', 4],
  ['I', 1],
] as const

export function toRomanNumeral(number: number): string {
  if (!Number.isInteger(number) || number < 1) throw new Error('requires an unsigned integer')
  if (number >= 4000) throw new Error('requires a max value of 3999 or less')
  let numeral = ''
  let rest = number
  for (const [digit, value] of romanDigits) {
    numeral += digit.repeat(Math.floor(rest / value))
    rest %= value
  }
  return numeral
}

/** A to Z, then AA to ZZ and so on; empty for numbers below 1. */
export function toAlphabeticLabel(number: number): string {
  let label = ''
  for (let rest = number; rest > 0; rest = Math.floor((rest - 1) / 26)) {
    label = String.fromCharCode(65 + ((rest - 1) % 26)) + label
  }
  return label
}
