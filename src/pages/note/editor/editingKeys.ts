import {
  baseKeymap,
  chainCommands,
  joinTextblockBackward,
  joinTextblockForward,
  splitBlockKeepMarks,
} from 'prosemirror-commands'
import { keymap } from 'prosemirror-keymap'
import { sinkListItem, splitListItemKeepMarks } from 'prosemirror-schema-list'
import { type Command, Plugin, Selection, TextSelection } from 'prosemirror-state'
import { isRightToLeft } from '../../../toolkit/text/direction'
import { nodeTypes } from '../document/schema'
import { leaveList, leaveListAtStart, leaveListFromEmptyItem, selectedLinesOf } from './lists'

/** The keys that split, join and indent lines, and those that move the cursor past pictures. */
export function makeEditingKeys(): Plugin[] {
  const keys = {
    Enter: chainCommands(leaveListFromEmptyItem, splitListItemKeepMarks(nodeTypes.item), splitBlockKeepMarks),
    'Shift-Enter': insertLineBreak,
    Backspace: chainCommands(leaveListAtStart, joinTextblockBackward),
    Delete: joinTextblockForward,
    // Neither may be left to the browser: it would take the focus out of the note, and the next words with it.
    Tab: chainCommands(sinkListItem(nodeTypes.item), insertTab),
    'Shift-Tab': chainCommands(leaveList, stay),
  }
  return [passPictures, keymap(keys), keymap(baseKeymap)]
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

/**
 * Moves the cursor past a picture. The library would select it, and the next letter would take its place. In a line from
 * right to left it would do so with the picture that the cursor leaves behind: there the browser moves it.
 */
const passPictures = new Plugin({
  props: {
    handleDOMEvents: {
      keydown({ state: { doc, selection, tr }, dispatch }, event) {
        const { $anchor, $head, empty } = selection
        const { shiftKey, metaKey, isComposing, key } = event
        if (!(empty || shiftKey) || metaKey || isComposing || !/^Arrow(Left|Right)$/.test(key)) return false
        // Shift+arrow selects in the order of the letters, and doesn't go by where they stand.
        const isFromTheRight = !shiftKey && isRightToLeft($head.parent.textContent)
        const isForward = (key === 'ArrowRight') !== isFromTheRight
        const sides = [$head.nodeBefore, $head.nodeAfter]
        const ahead = sides[isForward ? 1 : 0]
        if (!sides.some(node => node?.type === nodeTypes.picture)) return false
        if (ahead?.isText) return isFromTheRight
        const direction = isForward ? 1 : -1
        // From a picture browsers don't get to a line that is empty or begins with one.
        const head = ahead
          ? $head.pos + direction
          : Selection.findFrom(doc.resolve(isForward ? $head.after() : $head.before()), direction, true)?.head
        event.preventDefault()
        if (head !== undefined) {
          const anchor = shiftKey ? $anchor.pos : head
          dispatch(tr.setSelection(TextSelection.create(doc, anchor, head)).scrollIntoView())
        }
        return true
      },
    },
  },
})
