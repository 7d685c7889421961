import type { List, ListItem, Root, RootContent } from 'mdast'
import { writtenNumberOf } from '../ordinaryText'
import { writtenTextOf } from '../syntaxTree'

/** A block, or an item of a list at the margin of the text or of the item around it, with what stands below it. */
interface Entry {
  readonly node: RootContent
  readonly kind: 'text' | 'step' | 'point' | 'code' | 'other'
  /** What stands below it has a higher one, wherever it was typed. */
  column: number
  readonly below: Entry[]
}

/** The tree with each list below the line that heads it, and what explains a step below the step. People indent neither. */
export function withLevels(tree: Root, source: string): Root {
  const entries = nested(entriesOf(tree.children), source)
  const heading = entries.findIndex(({ node }) => node.type === 'heading')
  // Text above the first heading is the title of it all, unless it heads a list.
  const isTitled = heading > 0 && entries.slice(0, heading).every(({ kind, below }) => !isItem(kind) && !below[0])
  return { ...tree, children: blocksOf(entries, source, !isTitled) }
}

const entriesOf = (blocks: readonly RootContent[]) =>
  blocks.flatMap(block => {
    const nodes = block.type === 'list' ? block.children : [block]
    return nodes.map(
      (node): Entry => ({ node, kind: kindOf(block), column: node.position?.start.column ?? 1, below: [] }),
    )
  })

function kindOf(block: RootContent): Entry['kind'] {
  if (block.type === 'list') return block.ordered ? 'step' : 'point'
  if (block.type === 'paragraph') return block.children.every(({ type }) => type === 'image') ? 'other' : 'text'
  return /^(code|table|math)$/.test(block.type) ? 'code' : 'other'
}

const isItem = (kind: Entry['kind']) => kind === 'step' || kind === 'point'

const isDivider = ({ node }: Entry) => node.type === 'heading' || node.type === 'thematicBreak'

function nested(entries: readonly Entry[], source: string): readonly Entry[] {
  indentExplanations(entries, source)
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
    if (entry.kind === 'text' || isItem(entry.kind)) open.push(entry)
  }
  return top
}

/** In the same column, text heads lists and code, and a list heads one of the other kind unless that stands apart. */
function closeFor({ kind, column }: Entry, isApart: boolean, open: Entry[]): void {
  while ((open.at(-1)?.column ?? 0) > column) open.pop()
  const last = open.at(-1)
  if (last?.column !== column || (last.kind === 'text' && (isItem(kind) || kind === 'code'))) return
  const alike = open.findIndex(other => other.column === column && (other.kind === kind || !isItem(kind)))
  if (alike >= 0) open.length = alike
  else if (isApart) open.pop()
}

/** What stands between an item and the next one of its list belongs to the item, and so does the like below the last one. */
function indentExplanations(entries: readonly Entry[], source: string): void {
  /** Of the last item of each list that may go on. */
  const explanations = new Map<string, readonly Entry[]>()
  for (const [index, item] of entries.entries()) {
    if (isDivider(item)) explanations.clear()
    if (!isItem(item.kind)) continue
    const isRowAround = isBeside(entries[index - 1], item) && isBeside(entries[index + 2], item)
    const between = runFrom(
      entries,
      index + 1,
      entry => !isBeside(entry, item) && mayExplain(entry, item, isRowAround, source),
    )
    const next = entries[index + 1 + between.length]
    const goesOn = next && isBeside(next, item) && follows(next, item, source)
    const list = `${item.kind} ${item.column}`
    const likely = explanations.get(list) ?? []
    const explanation = goesOn ? between : runFrom(between, 0, ({ kind }, at) => kind === likely[at]?.kind)
    explanations.set(list, goesOn ? between : [])
    for (const entry of explanation) entry.column += 0.5
  }
}

function runFrom(
  entries: readonly Entry[],
  start: number,
  holds: (entry: Entry, index: number) => boolean,
): readonly Entry[] {
  const run: Entry[] = []
  for (let next = entries[start]; next && holds(next, run.length); next = entries[start + run.length]) run.push(next)
  return run
}

/** Between the points of a list, text heads those that follow. */
function mayExplain(entry: Entry, { kind }: Entry, isRowAround: boolean, source: string): boolean {
  if (isDivider(entry)) return false
  return kind === 'step' ? !isHead(entry, isRowAround, source) : !isItem(entry.kind) && entry.kind !== 'text'
}

const isBeside = (entry: Entry | undefined, item: Entry) => entry?.kind === item.kind && entry.column === item.column

/** Below another head, steps begin anew. */
const follows = (next: Entry, item: Entry, source: string) =>
  item.kind === 'point' || writtenNumberOf(next.node, source) === writtenNumberOf(item.node, source) + 1

/** Rather than an explanation: "Tips:", "**Tips**" or, as the only line between rows of steps, "Tips". */
function isHead({ node, kind }: Entry, isRowAround: boolean, source: string): boolean {
  const text = writtenTextOf(node, source).trim()
  return kind === 'text' && (/[:：]\**$|^\*\*[^*]*\*\*$/.test(text) || (isRowAround && !/[.!?…。！？)]$/.test(text)))
}

function blocksOf(entries: readonly Entry[], source: string, areTopics: boolean): RootContent[] {
  const blocks: RootContent[] = []
  for (const { node, kind, below } of entries) {
    const isTitle = !areTopics && (blocks.at(-1)?.type ?? 'paragraph') === 'paragraph'
    if (!isItem(kind) && !below[0] && (isTitle || kind !== 'text')) {
      blocks.push(node)
      continue
    }
    const own = node.type === 'listItem' ? blocksOf(nested(entriesOf(node.children), source), source, false) : [node]
    const item = { ...node, type: 'listItem', children: [...own, ...blocksOf(below, source, true)] } as ListItem
    const list = blocks.at(-1)
    const ordered = kind === 'step'
    if (list?.type === 'list' && list.ordered === ordered) list.children.push(item)
    else blocks.push({ type: 'list', ordered, position: node.position, children: [item] } as List)
  }
  return blocks
}
