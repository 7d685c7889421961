import {
  baseKeymap,
  chainCommands,
  joinTextblockBackward,
  joinTextblockForward,
  splitBlockKeepMarks,
} from 'prosemirror-commands'
import { keymap } from 'prosemirror-keymap'
import { sinkListItem, splitListItemKeepMarks } from 'prosemirror-schema-list'
import type { Command, Plugin } from 'prosemirror-state'
import { nodeTypes } from '../document/schema'
import { leaveList, leaveListAtStart, leaveListFromEmptyItem, selectedLinesOf } from './lists'
import { passPictures } from './pictures'

/** The keys that split, join and indent lines, and those that move the cursor past pictures. */
export function makeEditingKeys(): Plugin[] {
  const keys = {
    Enter: chainCommands(
      leaveListFromEmptyItem,
      splitListItemKeepMarks(nodeTypes.item),
      splitBlockKeepMarks,
      replaceByNewLine,
    ),
    'Shift-Enter': insertLineBreak,
    Backspace: chainCommands(leaveListAtStart, joinTextblockBackward),
    Delete: joinTextblockForward,
    // Neither may be left to the browser: it would take the focus out of the note, and the next words with it.
    Tab: chainCommands(sinkListItem(nodeTypes.item), insertTab),
    'Shift-Tab': chainCommands(leaveList, stay),
  }
  return [passPictures, keymap(keys), keymap(baseKeymap)]
}

/** The library's own commands leave the whole note as it is, and a selection that goes beyond its first item. */
const replaceByNewLine: Command = (state, dispatch) => {
  const transaction = state.tr.deleteSelection()
  const { $from } = transaction.selection
  const isInList = $from.depth > 1
  transaction.split($from.pos, isInList ? 2 : 1).ensureMarks($from.marks())
  dispatch?.(transaction.scrollIntoView())
  return true
}

const insertLineBreak: Command = (state, dispatch) => {
  dispatch?.(state.tr.replaceSelectionWith(nodeTypes.lineBreak.create()).scrollIntoView())
  return true
}

/** The first item of a list has none that it could go under, and a tab would take the place of several lines. */
const insertTab: Command = (state, dispatch) => {
  const { doc, selection } = state
  const isInList = selectedLinesOf(state).some(({ lists }) => lists.length > 0)
  const selectsLineEnd = doc.textBetween(selection.from, selection.to, '\n', '\n').includes('\n')
  if (!isInList && !selectsLineEnd) dispatch?.(state.tr.insertText('\t').scrollIntoView())
  return true
}

const stay: Command = () => true
