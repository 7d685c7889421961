import type { List, ListItem, Root, RootContent } from 'mdast'
import { type Entry, entriesOf, isDivider, isItem, isText } from './entries'

/** The tree with each list below the line that heads it: people don't indent it. */
export function withLevels(tree: Root): Root {
  const [first, ...others] = tree.children
  // A quote becomes the notes of what stands above it.
  const isQuoteFirst = first?.type === 'blockquote' && others.length > 0
  const entries = nested(entriesOf(isQuoteFirst ? [...first.children, ...others] : tree.children))
  const heading = entries.findIndex(({ node }) => node.type === 'heading')
  // Text above the first heading is the title of it all, unless it heads a list.
  const isTitled = heading > 0 && entries.slice(0, heading).every(({ kind, below }) => !isItem(kind) && !below[0])
  return { ...tree, children: blocksOf(entries, !isTitled) }
}

/** Those that stand below no other one. */
function nested(entries: readonly Entry[]): readonly Entry[] {
  const top: Entry[] = []
  /** Those below which the next one may stand, the outermost first. */
  const open: Entry[] = []
  let lastLine = 0
  for (const entry of entries) {
    const { start, end } = entry.node.position ?? {}
    if (isDivider(entry)) open.length = 0
    else closeFor(entry, (start?.line ?? 0) > lastLine + 1, open)
    lastLine = end?.line ?? 0
    ;(open.at(-1)?.below ?? top).push(entry)
    if (isText(entry.kind) || isItem(entry.kind)) open.push(entry)
  }
  return top
}

/** Of those in its column, the entry stands below the last one if that may head it, else beside the one of its kind. */
function closeFor({ kind, column, goesOn }: Entry, isApart: boolean, open: Entry[]): void {
  while ((open.at(-1)?.column ?? 0) > column) open.pop()
  const last = open.at(-1)
  if (last?.column !== column || (!goesOn && mayHead(last.kind, kind))) return
  const sameKind = isItem(kind) || kind === 'head' ? kind : 'text'
  const same = open.findIndex(other => other.column === column && other.kind === sameKind)
  if (same >= 0) open.length = same
  else if (!isItem(kind) || goesOn) open.length = open.findIndex(other => other.column === column)
  // A list heads one of the other kind unless that stands apart.
  else if (isApart) open.pop()
}

function mayHead(upper: Entry['kind'], lower: Entry['kind']): boolean {
  return upper === 'head' ? lower !== 'head' : upper === 'text' && isItem(lower)
}

/**
 * As Markdown has levels only in lists, what has something below it becomes an item. `areTopics` tells whether text with
 * nothing below it is one too, rather than more of the title above it.
 */
function blocksOf(entries: readonly Entry[], areTopics: boolean): RootContent[] {
  const blocks: RootContent[] = []
  for (const { node, kind, below } of entries) {
    const isTitle = !areTopics && (blocks.at(-1)?.type ?? 'paragraph') === 'paragraph'
    if (!isItem(kind) && !below[0] && (isTitle || !isText(kind))) {
      blocks.push(node)
      continue
    }
    const own = node.type === 'listItem' ? node.children : [node]
    const children = [
      ...own.slice(0, 1), // The title
      ...blocksOf(nested(entriesOf(own.slice(1))), false),
      ...blocksOf(below, true),
    ]
    const item = { ...node, type: 'listItem', children } as ListItem
    const list = blocks.at(-1)
    const ordered = kind === 'step'
    if (list?.type === 'list' && list.ordered === ordered) list.children.push(item)
    else blocks.push({ type: 'list', ordered, position: node.position, children: [item] } as List)
  }
  return blocks
}
