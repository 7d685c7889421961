import type { Node } from 'prosemirror-model'
import { Decoration, DecorationSet } from 'prosemirror-view'
import { hasRightToLeftLetters, isRightToLeft } from '../../../toolkit/text/direction'
import { nodeTypes } from '../document/schema'

/**
 * Lets the arrow keys select towards their own side, and puts the labels of a list on the side where its text begins.
 * No list could find that by itself: browsers pass over lines that have a direction. Nothing of this is part of the note.
 */
export function directions({ doc }: { readonly doc: Node }): DecorationSet {
  const decorations: Decoration[] = []
  doc.descendants((node, position, parent) => {
    const text = node.textContent
    // The page itself is written from left to right.
    if (parent === doc && !hasRightToLeftLetters(text)) return false
    if (parent !== doc && node.type !== nodeTypes.line) return true
    decorations.push(Decoration.node(position, position + node.nodeSize, { dir: isRightToLeft(text) ? 'rtl' : 'ltr' }))
    return true
  })
  return DecorationSet.create(doc, decorations)
}
