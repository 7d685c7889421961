import type { Node } from 'prosemirror-model'
import type { Command, EditorState, Transaction } from 'prosemirror-state'
import { documentOf, type Line, type List, linesOf, type PlacedLine } from '../document/lines'
import { selectedRangeOf, touchesLine } from '../document/offsets'
import { replaceDocument } from '../document/replaceDocument'
import { type ListStyle, nodeTypes } from '../document/schema'

/** Makes the selected lines items of a list. Without a first number, they join a list of that style beside them. */
export function setList(transaction: Transaction, style: ListStyle, start?: number): Transaction {
  splitAtLineBreaks(transaction)
  const lines = linesOf(transaction.doc)
  const range = selectedRangeOf(transaction)
  const selected = lines.filter(line => touchesLine(range, line))
  const first = lines.findIndex(line => touchesLine(range, line))
  const neighbours = start === undefined ? [lines[first - 1], lines[first + selected.length]] : []
  const joined = neighbours.map(line => line?.lists[0]).filter(list => list?.style === style)
  const list: List = joined[0] ?? { style, start: start ?? 1 }
  const innerList: List = { style, start: 1 }
  return changeLists(transaction, (line, isSelected) => {
    if (isSelected) return line.lists.length > 1 ? [...line.lists.slice(0, -1), innerList] : [list]
    return line.lists.map(each => (joined.includes(each) ? list : each))
  })
}

/** Makes the selected items of lists of that style plain lines. */
export function removeList(transaction: Transaction, style: ListStyle): Transaction {
  return changeLists(transaction, ({ lists }, isSelected) => (isSelected && lists.at(-1)?.style === style ? [] : lists))
}

export function selectedLinesOf(state: EditorState): readonly PlacedLine[] {
  const range = selectedRangeOf(state)
  return linesOf(state.doc).filter(line => touchesLine(range, line))
}

/** Takes the selected items out of their lists, into the list around it if there is one. */
export const leaveList: Command = (state, dispatch) => {
  if (selectedLinesOf(state).every(({ lists }) => lists.length === 0)) return false
  dispatch?.(changeLists(state.tr, ({ lists }, isSelected) => (isSelected ? lists.slice(0, -1) : lists)))
  return true
}

export const leaveListAtStart: Command = (state, dispatch) => {
  const { empty, $from } = state.selection
  return empty && $from.parentOffset === 0 && leaveList(state, dispatch)
}

export const leaveListFromEmptyItem: Command = (state, dispatch) =>
  state.selection.$from.parent.content.size === 0 && leaveListAtStart(state, dispatch)

const highestTypedStart = 999

/** Turns "- " or "12. " before the cursor, at the start of a line outside lists, into a list. Null for all else. */
export function startTypedList(state: EditorState): Transaction | null {
  const { $from, $to } = state.selection
  if ($from.depth !== 1 || $to.depth !== 1) return null
  const typed = getLastLineText($from.parent.textBetween(0, $from.parentOffset))
  const digits = /^(\d+)\. $/.exec(typed)?.[1]
  if (digits ? Number(digits) > highestTypedStart : typed !== '- ') return null
  const transaction = state.tr.delete($from.pos - typed.length, $from.pos)
  return digits ? setList(transaction, 'number', Number(digits)) : setList(transaction, 'bullet')
}

function getLastLineText(text: string): string {
  return text.slice(text.lastIndexOf('\n') + 1)
}

/** The text stays the same, and so do the offsets of the selection. */
function changeLists(
  transaction: Transaction,
  listsOf: (line: PlacedLine, isSelected: boolean) => readonly List[],
): Transaction {
  const range = selectedRangeOf(transaction)
  const lines = linesOf(transaction.doc).map(line => ({ ...line, lists: listsOf(line, touchesLine(range, line)) }))
  return replaceLines(transaction, lines)
}

/** To a writer, what stands between line breaks is a line: those that are selected become lines of their own. */
function splitAtLineBreaks(transaction: Transaction): void {
  const { doc } = transaction
  const range = selectedRangeOf(transaction)
  const lines = linesOf(doc).flatMap((line): Line[] => {
    if (line.lists.length > 0 || !touchesLine(range, line)) return [line]
    const breaks = lineBreaksIn(line.node)
    const from = breaks.filter(distance => line.offset + distance < range[0]).at(-1) ?? 0
    const to = breaks.find(distance => line.offset + distance >= range[1]) ?? Infinity
    const cuts = breaks.filter(distance => from <= distance && distance <= to)
    return [-1, ...cuts].map((cut, index) => ({ node: line.node.cut(cut + 1, cuts[index]), lists: [] }))
  })
  replaceLines(transaction, lines)
}

function lineBreaksIn(line: Node): number[] {
  const distances: number[] = []
  line.forEach((node, distance) => {
    if (node.type === nodeTypes.lineBreak) distances.push(distance)
  })
  return distances
}

function replaceLines(transaction: Transaction, lines: readonly Line[]): Transaction {
  const { storedMarks } = transaction
  return replaceDocument(transaction, documentOf(lines)).setStoredMarks(storedMarks)
}
