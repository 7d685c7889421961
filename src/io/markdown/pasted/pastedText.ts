import type { Root } from 'mdast'
import { allNodesWithin, parseMarkdown, writtenTextOf } from '../parsing/syntaxTree'
import { withLevels } from './levels'
import { separateLines } from './separateLines'

export interface ReadText {
  /** What the positions in the trees refer to. */
  readonly text: string
  readonly tree: Root
  /** The same with all lists at the levels that people mean. */
  readonly levelledTree: Root
}

export function readPastedText(written: string): ReadText {
  const text = withCommonSigns(written)
  const tree = parsePastedText(text)
  return { text, tree, levelledTree: withLevels(tree, text) }
}

/** Without headings, code or tables it is read as notes, where each line stands for itself. */
function parsePastedText(text: string): Root {
  const plainSigns = !/\*\*[^\s*]/.test(text) && PLAIN_SIGNS
  const tree = documentIn(text) ?? parseMarkdown(text, { ...separateLines(text, true), ...plainSigns })
  keepForeignSigns(tree, text)
  return tree
}

function documentIn(text: string): Root | null {
  // Most notes have no sign of any of these, and it would take seconds to read a long one in vain.
  if (!/^[ \t]*(#|```|~~~|\$\$|<|[-=]{3}|[:|-][ \t:|-]*$)/m.test(text)) return null
  const tree = parseMarkdown(text, separateLines(text, false))
  return tree.children.some(({ type }) => /^(heading|code|table|math|html)$/.test(type)) ? tree : null
}

/** In plain notes a backslash belongs to a path or formula, as in "C:\_old\*.*", and ">" to an answered message. */
const PLAIN_SIGNS = { disable: { null: ['characterEscape', 'hardBreakEscape', 'characterReference', 'blockQuote'] } }

/** Code has "__name__" and "calls[0](event)", and mail programs write "Ann <ann@a.b>" and "here<https://a.b>". */
function keepForeignSigns(tree: Root, source: string): void {
  for (const node of allNodesWithin(tree)) {
    if (node.type !== 'strong' && node.type !== 'link') continue
    const value = writtenTextOf(node, source)
    const before = source.charAt((node.position?.start.offset ?? 0) - 1)
    const isCall = node.type === 'link' && value.startsWith('[') && /\w/.test(before) && !/[/:#]/.test(node.url)
    const isAddress = value.startsWith('<') && (/\S/.test(before) || value.includes('@'))
    if (isCall || /^__\w+__$/.test(value)) Object.assign(node, { type: 'text', value })
    else if (isAddress) node.children = [{ type: 'text', value }]
  }
}

/** Other programs begin items with other signs, and write "**" for the second level. Code keeps its own signs. */
function withCommonSigns(text: string): string {
  if (/```|~~~/.test(text)) return text
  const withBullets = text
    .replace(/^([ \t]*)(?:[•◦▪‣–\uf0a7\uf0b7](?=[ \t])|o(?=\t))/gm, '$1-')
    .replace(/^([ \t]*)・/gm, '$1- ')
  return withBullets.replace(/^\*+(?=\*[ \t])/gm, stars => ' '.repeat(stars.length))
}
