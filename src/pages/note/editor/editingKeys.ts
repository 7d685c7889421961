import {
  baseKeymap,
  chainCommands,
  joinTextblockBackward,
  joinTextblockForward,
  splitBlockKeepMarks,
} from 'prosemirror-commands'
import { keymap } from 'prosemirror-keymap'
import { splitListItemKeepMarks } from 'prosemirror-schema-list'
import type { Command, Plugin } from 'prosemirror-state'
import { nodeTypes } from '../document/schema'
import { leaveList, leaveListFromEmptyItem } from './lists'

/** The keys that split and join lines. */
export function makeEditingKeys(): Plugin[] {
  const keys = {
    Enter: chainCommands(leaveListFromEmptyItem, splitListItemKeepMarks(nodeTypes.item), splitBlockKeepMarks),
    'Shift-Enter': insertLineBreak,
    Backspace: chainCommands(leaveList, joinTextblockBackward),
    Delete: joinTextblockForward,
  }
  return [keymap(keys), keymap(baseKeymap)]
}

const insertLineBreak: Command = (state, dispatch) => {
  dispatch?.(state.tr.replaceSelectionWith(nodeTypes.lineBreak.create()).scrollIntoView())
  return true
}
