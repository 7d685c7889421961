import type { Root } from 'mdast'
import { setextUnderline } from 'micromark-core-commonmark'
import { FORMULA_BLOCK, strict } from '../parsing/strictSigns'
import { parseMarkdown } from '../parsing/syntaxTree'
import { keepForeignSigns } from './foreignSigns'
import { withLevels } from './levels'
import { separateLines } from './separateLines'

export interface ReadText {
  /** What the positions in the trees refer to. */
  readonly text: string
  readonly tree: Root
  /** The same with all lists at the levels that people mean. */
  readonly levelledTree: Root
}

/** What people write in Markdown alone. */
const BLOCKS = [
  // Headings
  /^#{2,6}[ \t]/m,
  /(?:^|\n[ \t]*\n).+\n={3,}[ \t]*(?:\n|$)/,
  // Code. In chats, text stands right beside the signs, or they are never closed.
  /^[-+*>\d.) \t]*```(?![^`]*[^`\s]```)(?=\w|[\s\S]*```)/m,
  // The rule below the head of a table
  /^(?!-[ \t])(?=.*\|)(?=.*-)[ \t>|:-]+$/m,
  new RegExp(`^${FORMULA_BLOCK.source}`, 'mu'),
]
/** A heading above an item, a quote or a sentence. Notes have short lines below their title. */
const TITLE = /(?:^|\n[ \t]*\n)#[ \t].*\n[ \t]*\n(?:[>-]|\d+\.|(?![•–])(?:\S+ ){4})/
/** Programs and outlines have indented lines that are no items. There "#" begins a comment. */
const INDENTED_LINE = /^[^\s*+\d-].*\n[ \t]+\S/m

/** All other text is read as notes. */
export const hasMarkdownBlocks = (text: string): boolean =>
  BLOCKS.some(block => block.test(text)) || (TITLE.test(text) && !INDENTED_LINE.test(text))

/** In notes each line stands for itself. */
export function readNotes(written: string): ReadText {
  const text = withCommonSigns(written)
  const underline = strict(setextUnderline, /-{3}/y, text)
  // In plain notes a backslash belongs to a path or formula, as in "C:\_old\*.*", and ">" to an answered message.
  const plainSigns = ['characterEscape', 'hardBreakEscape', 'characterReference', 'blockQuote']
  const disabled = ['codeFenced', 'setextUnderline', ...(/\*\*[^\s*]/.test(text) ? [] : plainSigns)]
  if (INDENTED_LINE.test(text)) disabled.push('headingAtx')
  // By the code of "-".
  const tree = parseMarkdown(text, separateLines(text), { flow: { 45: underline }, disable: { null: disabled } })
  keepForeignSigns(tree, text)
  return { text, tree, levelledTree: withLevels(tree) }
}

/** Other programs begin items with other signs, and write "**" for the second level. */
function withCommonSigns(text: string): string {
  const withBullets = text
    .replace(/^([ \t]*)(?:[•◦▪‣–\uf0a7\uf0b7](?=[ \t])|o(?=\t))/gm, '$1-')
    .replace(/^([ \t]*)・/gm, '$1- ')
  return withBullets.replace(/^\*+(?=\*[ \t])/gm, stars => ' '.repeat(stars.length))
}
