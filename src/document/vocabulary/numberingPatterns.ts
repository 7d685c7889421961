/** The numbering patterns that take effect, in the order in which they are offered. */
export const SUPPORTED_NUMBERING_PATTERNS = [
  'numeral-arabic',
  'numeral-roman',
  'alphabet-uppercase',
  'alphabet-lowercase',
] as const

export type NumberingPattern = (typeof SUPPORTED_NUMBERING_PATTERNS)[number]

export function isSupportedNumberingPattern(pattern: string | null | undefined): pattern is NumberingPattern {
  return SUPPORTED_NUMBERING_PATTERNS.some(supported => supported === pattern)
}
