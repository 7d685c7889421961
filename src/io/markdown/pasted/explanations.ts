import { writtenNumberOf } from '../ordinaryText'
import { writtenTextOf } from '../parsing/syntaxTree'
import { type Entry, isDivider, isItem, isText } from './entries'

/**
 * What stands between an item and the next one of its list belongs to the item, and so does the like below the last one:
 *
 *     1. Build it
 *     Run:          explains "Build it"
 *     2. Start it
 *     Run:          explains "Start it"
 *     Good luck!    explains nothing
 */
export function indentExplanations(entries: readonly Entry[], source: string): void {
  /** Of the items so far, for each list that may go on: by what they begin with. */
  const explanations = new Map<string, Map<Entry['kind'], readonly Entry[]>>()
  for (const [index, item] of entries.entries()) {
    if (isDivider(item)) explanations.clear()
    if (!isItem(item.kind)) continue
    const between = runFrom(entries, index + 1, entry => !isBeside(entry, item) && mayExplain(entry, item))
    const [first] = between
    const next = entries[index + 1 + between.length]
    const isInRow = isBeside(entries[index - 1], item)
    const goesOn =
      next && isBeside(next, item) && follows(next, item, source) && !endsWithHead(between, isInRow, source)
    const list = `${item.kind} ${item.column}`
    const known = explanations.get(list)
    if (goesOn && first) explanations.set(list, new Map(known).set(first.kind, between))
    else explanations.delete(list)
    const explanation = goesOn ? between : explanationOfLast(between, first && known?.get(first.kind), next, source)
    for (const entry of explanation) entry.column += 0.5
  }
}

/** Below the last item of a list, only what is like the explanation of one before it belongs to the item. */
function explanationOfLast(
  below: readonly Entry[],
  known: readonly Entry[] | undefined,
  next: Entry | undefined,
  source: string,
): readonly Entry[] {
  const explanation = likeRunOf(below, known ?? [], source)
  const after = below[explanation.length] ?? next
  const endsWithHeadOfList = after && isItem(after.kind) && isShortLine(explanation.at(-1), source)
  return endsWithHeadOfList ? explanation.slice(0, -1) : explanation
}

function runFrom(entries: readonly Entry[], start: number, holds: (entry: Entry) => boolean): readonly Entry[] {
  const run: Entry[] = []
  for (let next = entries[start]; next && holds(next); next = entries[start + run.length]) run.push(next)
  return run
}

/** Between the points of a list, text heads those that follow. */
const mayExplain = (entry: Entry, { kind }: Entry) =>
  !isDivider(entry) && (kind === 'step' || !(isItem(entry.kind) || isText(entry.kind)))

const isBeside = (entry: Entry | undefined, item: Entry) => entry?.kind === item.kind && entry.column === item.column

/** Below another head, steps begin anew. */
const follows = (next: Entry, item: Entry, source: string) =>
  item.kind === 'point' || writtenNumberOf(next.node, source) === writtenNumberOf(item.node, source) + 1

/** Whether the next steps have a head of their own: "Tips:", "**Tips**" or, as the only line below several steps, "Tips". */
function endsWithHead(between: readonly Entry[], isInRow: boolean, source: string): boolean {
  const last = between.at(-1)
  return last !== undefined && (isHead(last, source) || (isInRow && between.length === 1 && isShortLine(last, source)))
}

/** Text that is no sentence: right above a list, it heads that. */
const isShortLine = (entry: Entry | undefined, source: string) =>
  entry !== undefined && isText(entry.kind) && !/[.!?…。！？)]$/.test(writtenTextOf(entry.node, source).trim())

const isHead = ({ node, kind }: Entry, source: string) =>
  kind === 'head' || (kind === 'text' && /[:：]\**$/.test(writtenTextOf(node, source).trim()))

/** What begins as the other explanation does, however many items the lists in them have. */
function likeRunOf(between: readonly Entry[], other: readonly Entry[], source: string): readonly Entry[] {
  const blocks = other.filter(({ kind }) => !isItem(kind))
  const hasItems = blocks.length < other.length
  let count = 0
  return runFrom(between, 0, entry => {
    if (isItem(entry.kind)) return hasItems || count > 0
    const block = blocks[count++]
    return entry.kind === block?.kind && isHead(entry, source) === isHead(block, source)
  })
}
