/** How a topic of the legacy format numbers its children. */
export const KorvaNumberFormat = {
  NONE: 'org.korva.numbering.none',
  ARABIC: 'org.korva.numbering.arabic',
  ROMAN: 'org.korva.numbering.roman',
  LOWERCASE: 'org.korva.numbering.lowercase',
  UPPERCASE: 'org.korva.numbering.uppercase',
} as const

/** What stands between the tiers of such a number. */
export const KorvaNumberSeparator = {
  COMMA: 'org.korva.numbering.separator.comma',
  DOT: 'org.korva.numbering.separator.dot',
  HYPHEN: 'org.korva.numbering.separator.hyphen',
  DASH: 'org.korva.numbering.separator.dash',
  OBLIQUE: 'org.korva.numbering.separator.oblique',
} as const
