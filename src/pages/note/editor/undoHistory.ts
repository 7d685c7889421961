import { closeHistory, history } from 'prosemirror-history'
import { EditorState, type Plugin, type Transaction } from 'prosemirror-state'

/** Typing within this many milliseconds of the last change joins its undo step. */
const undoInterval = 1000

export const makeUndoHistory = (): Plugin => history({ newGroupDelay: undoInterval })

/** The change starts an undo step. */
export const asNewUndoStep = closeHistory

/** The change is undone together with the one before it. */
export function inLastUndoStep(state: EditorState, transaction: Transaction): Transaction {
  return transaction.setMeta('appendedTransaction', state.tr)
}

export const outsideUndoHistory = (transaction: Transaction) => transaction.setMeta('addToHistory', false)

/** Empties one of the two lists. The library has no call for that: this hands it a state as its own undo does. */
export function emptyUndoList(state: EditorState, plugin: Plugin, list: 'undo' | 'redo'): Transaction {
  const present = plugin.getState(state)
  const empty = plugin.getState(EditorState.create({ doc: state.doc, plugins: [plugin] }))
  const historyState = list === 'undo' ? { ...empty, undone: present.undone } : { ...present, undone: empty.undone }
  return state.tr.setMeta(plugin, { historyState })
}
