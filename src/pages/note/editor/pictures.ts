import type { Node, ResolvedPos } from 'prosemirror-model'
import { Plugin, Selection, TextSelection } from 'prosemirror-state'
import type { NodeView } from 'prosemirror-view'
import { drawablePicture } from '../../../toolkit/svg/drawablePictures'
import { isRightToLeft } from '../../../toolkit/text/direction'
import { nodeTypes } from '../document/schema'

/** Shows a picture of the note, but leaves its place empty if it would freeze the page. */
export function makePictureView({ attrs: { src, ...attributes } }: Node): NodeView {
  const dom = document.createElement('img')
  for (const [name, value] of Object.entries(attributes)) if (value !== null) dom.setAttribute(name, value)
  drawablePicture(src)(drawable => {
    if (drawable !== null) dom.src = src
  })
  return { dom }
}

/**
 * Moves the cursor past a picture. The library would select it, and the next letter would take its place. In a line from
 * right to left it would do so with the picture that the cursor leaves behind: there the browser moves it.
 */
export const passPictures = new Plugin({
  props: {
    handleDOMEvents: {
      keydown({ state: { doc, selection, tr }, dispatch }, event) {
        const { $anchor, $head, empty } = selection
        const { shiftKey, metaKey, isComposing, key } = event
        if (!/^Arrow(Left|Right)$/.test(key) || metaKey || isComposing || !(empty || shiftKey)) return false
        const { nodeBefore, nodeAfter } = $head
        if (nodeBefore?.type !== nodeTypes.picture && nodeAfter?.type !== nodeTypes.picture) return false
        const isFromTheRight = isRightToLeft($head.parent.textContent)
        const isForward = (key === 'ArrowRight') !== isFromTheRight
        const ahead = isForward ? nodeAfter : nodeBefore
        if (ahead?.isText) return isFromTheRight
        event.preventDefault()
        const head = ahead ? $head.pos + (isForward ? 1 : -1) : placeInNextLine($head, isForward)
        if (head === undefined) return true
        const anchor = shiftKey ? $anchor.pos : head
        dispatch(tr.setSelection(TextSelection.create(doc, anchor, head)).scrollIntoView())
        return true
      },
    },
  },
})

/** From a picture browsers don't get to a line that is empty or begins with one. */
function placeInNextLine($head: ResolvedPos, isForward: boolean): number | undefined {
  const edge = $head.doc.resolve(isForward ? $head.after() : $head.before())
  return Selection.findFrom(edge, isForward ? 1 : -1, true)?.head
}
