import type { Mark } from 'prosemirror-model'
import type { EditorState, Transaction } from 'prosemirror-state'
import { safeLinkTarget } from '../../../toolkit/svg/safeLink'
import { selectedRangeOf } from '../document/offsets'
import { stylesIn } from '../document/pieces'
import { isListStyle, markTypes, type TextStyle } from '../document/schema'
import { writeLink } from './links'
import { removeList, setList } from './lists'

/** The target for "href", the first number for "number". The other styles need none. */
export type StyleValue = string | boolean | { readonly start: string | number }

/** Those that any of the selection has; at a cursor, those that typed text would get. */
export function selectionStylesOf(state: EditorState): string[] {
  const { empty, $from } = state.selection
  const typingMarks: readonly Mark[] = empty ? (state.storedMarks ?? $from.marks()) : []
  return [...typingMarks.map(mark => mark.type.name), ...stylesIn(state.doc, selectedRangeOf(state))]
}

/** Styles the selection; at a cursor, the text that is typed next. */
export function setStyle(transaction: Transaction, style: TextStyle, value?: StyleValue): Transaction {
  if (isListStyle(style)) {
    const start = typeof value === 'object' ? Math.trunc(Number(value.start)) : Number.NaN
    return setList(transaction, style, Number.isFinite(start) ? start : undefined)
  }
  if (style === 'href') {
    const href = typeof value === 'string' && safeLinkTarget(value)
    return href ? writeLink(transaction, selectedRangeOf(transaction), { href, isAutolink: false }) : transaction
  }
  const { empty, from, to } = transaction.selection
  const mark = markTypes[style].create()
  return empty ? transaction.addStoredMark(mark) : transaction.addMark(from, to, mark)
}

export function removeStyle(transaction: Transaction, style: TextStyle): Transaction {
  if (isListStyle(style)) return removeList(transaction, style)
  const { empty, from, to } = transaction.selection
  if (empty) return transaction.removeStoredMark(markTypes[style])
  if (style === 'href') return writeLink(transaction, selectedRangeOf(transaction), null)
  return transaction.removeMark(from, to, markTypes[style])
}
