import type { ListItem, Nodes, Root } from 'mdast'
import type { KorvaTopic } from '../../archive/nodes/topic'
import { allNodesWithin, writtenTextOf } from '../parsing/syntaxTree'
import { hasTopicTitle } from '../postProcess'
import { isCounting } from '../traversal'

/**
 * Ordinary text holds signs of Markdown by accident. Unless some are surely meant as such, it counts as Markdown only if
 * that leaves each line a topic of its own, at its level.
 */
export function isOrdinaryText(tree: Root, text: string, root: KorvaTopic): boolean {
  // With "+" among them, the signs say what speaks for a thing, and what against it.
  const hasSignedLines = /^\+[ \t]/m.test(text)
  const nodes = allNodesWithin(tree).filter(node => !(hasSignedLines && node.type === 'list') && isMarkdown(node, text))
  const isCertain = nodes.some(node => isCertainlyMarkdown(node, text))
  return nodes.length === 0 || (!isCertain && !keepsLines(text, root))
}

const PLAIN_TYPES = /^(root|paragraph|text|break|listItem|table(Row|Cell)|inlineMath|thematicBreak)$/

/** Not so dates, sums, underlined lines, and a "#" right below a line: that begins a comment. */
function isMarkdown(node: Nodes, source: string): boolean {
  const start = node.position?.start.offset ?? 0
  if (node.type === 'heading') return source[start] === '#' && /^\n*$/.test(source.slice(Math.max(start - 2, 0), start))
  if (node.type === 'list' && node.ordered) return node.children.length > 1 && isCounting(node, source)
  if (node.type === 'list') return node.children.some(item => hasWords(item, source))
  return !PLAIN_TYPES.test(node.type)
}

/**
 * Tasks, bold words, or a list of bullets at the margin, for example. All kinds of text have numbers, quotes, addresses
 * and comments after "#".
 */
function isCertainlyMarkdown(node: Nodes, source: string): boolean {
  const first = source[node.position?.start.offset ?? 0]
  if (node.type === 'link') return first === '['
  if (node.type === 'strong') return first === '*'
  if (node.type !== 'list') return node.type === 'image'
  if (node.children.some(({ checked }) => typeof checked === 'boolean')) return true
  if (node.ordered) return node.children.some(({ children }) => children.some(({ type }) => type === 'list'))
  const items = node.children.filter(item => hasWords(item, source))
  return items.length > 1 && node.position?.start.column === 1
}

const hasWords = (item: ListItem, source: string) => /^.[ \t]+[^\s-]/.test(writtenTextOf(item, source))

function keepsLines(text: string, root: KorvaTopic): boolean {
  const indents = text.split('\n').flatMap(line => (BLANK_OR_RULE.test(line) ? [] : line.search(/\S/)))
  const depths = depthsOf(root).slice(hasTopicTitle(root) ? 0 : 1)
  const steps = stepsIn(depths)
  const isKept = (step: number, line: number) => step === 0 || step === steps[line]
  return indents.length === depths.length && stepsIn(indents).every(isKept)
}

const BLANK_OR_RULE = /^\s*([-*_]{3,}\s*)?$/

/** Whether each but the first is deeper than the one before, as deep or less. */
const stepsIn = (levels: readonly number[]) =>
  levels.slice(1).map((level, index) => Math.sign(level - (levels[index] ?? level)))

const depthsOf = (topic: KorvaTopic, depth = 0): readonly number[] => [
  depth,
  ...topic.attachedTopics.flatMap(child => depthsOf(child, depth + 1)),
]
