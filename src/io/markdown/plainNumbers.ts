import type { List, ListItem, Nodes, Root } from 'mdast'
import { allNodesWithin } from './syntaxTree'

// Dates, years, sums and sections look like Markdown: "24. 12. 2026", "1986. A good year", "2*3*4", "1. Costs".

/** Whether the signs belong to numbers, and don't show that the text was meant as Markdown. */
export function isPlainNumber(node: Nodes, source: string): boolean {
  // In a column of numbers, "-" stands for none.
  if (node.type === 'heading') return /\n[-=]$/.test(writtenTextOf(node, source))
  if (node.type === 'list' && !node.ordered) return node.children.every(({ children }) => children.length === 0)
  if (node.type === 'list') return !isCounting(node, source) || hasSections(node, source)
  if (node.type !== 'emphasis') return false
  const { start, end } = node.position ?? {}
  return /^\d\d$/.test(source.charAt((start?.offset ?? 0) - 1) + source.charAt(end?.offset ?? 0))
}

/** Without the indentation of further lines. */
export function writtenTextOf({ position }: Nodes, source: string): string {
  return source.slice(position?.start.offset, position?.end.offset).replace(/\n[ \t]+/g, '\n')
}

/** A line such as "1.2 Travel" would go on with the title of the line before. */
const hasSections = (list: List, source: string) => /^\s*\d+\.\d/m.test(writtenTextOf(list, source))

/** From 0 or 1 on. Some people write the same number before each item. */
export function isCounting({ children }: List, source: string): boolean {
  const numbers = children.map(item => writtenNumberOf(item, source))
  const [first = 0] = numbers
  return first <= 1 && (numbers.every(number => number === first) || numbers.every((n, index) => n === first + index))
}

export function writtenNumberOf({ position }: ListItem, source: string): number {
  const start = position?.start.offset ?? 0
  return Number.parseInt(source.slice(start, start + 9), 10)
}

/** In "- 3. May", the number is text, and not a list in a list. */
export function joinNumbersWithItems(tree: Root, source: string): void {
  // A date holds several numbers: the innermost comes first.
  for (const item of [...allNodesWithin(tree)].reverse()) {
    if (item.type !== 'listItem') continue
    const [list, ...below] = item.children
    if (list?.type !== 'list' || !list.ordered || list.position?.start.line !== item.position?.start.line) continue
    const [numbered, next] = list.children
    const [text, ...rest] = numbered?.children ?? []
    if (next || !numbered?.position || text?.type !== 'paragraph' || !text.position) continue
    const { start } = numbered.position
    text.children.unshift({ type: 'text', value: source.slice(start.offset, text.position.start.offset) })
    text.position = { ...text.position, start }
    item.children = [text, ...rest, ...below]
  }
}
