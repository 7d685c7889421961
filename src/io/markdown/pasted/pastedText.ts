import type { Root } from 'mdast'
import { parseMarkdown } from '../syntaxTree'
import { separateLines } from './separateLines'

/** Without headings, code or tables it is read as notes, where each line stands for itself. */
export function parsePastedText(text: string): Root {
  // Most notes have none of their signs, and long ones take seconds to read.
  const document = /[#`~$|<]|^[-=]{3}/m.test(text) ? parseMarkdown(text, separateLines(text, false)) : null
  if (document?.children.some(({ type }) => /^(heading|code|table|math|html)$/.test(type))) return document
  return parseMarkdown(text, { ...separateLines(text, true), ...(!/\*\*[^\s*]/.test(text) && PLAIN_SIGNS) })
}

/** In plain notes a backslash belongs to a path or formula, as in "C:\_old\*.*", and ">" to an answered message. */
const PLAIN_SIGNS = { disable: { null: ['characterEscape', 'hardBreakEscape', 'blockQuote'] } }

/** Other programs begin items with other signs, and write "**" for the second level. All else stays in its place. */
export function withCommonSigns(text: string): string {
  if (/```|~~~/.test(text)) return text
  const withBullets = text.replace(/^([ \t]*)[•◦▪‣–](?=[ \t])/gm, '$1-')
  return withBullets.replace(/^\*+(?=\*[ \t])/gm, stars => ' '.repeat(stars.length))
}
