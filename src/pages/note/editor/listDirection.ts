import type { Node } from 'prosemirror-model'
import { Decoration, DecorationSet } from 'prosemirror-view'
import { nodeTypes } from '../document/schema'

/**
 * Puts the labels of a list on the side where its text begins. Lines find their direction by a rule of the style sheet.
 * Nothing of this is part of the note.
 */
export function listDirections({ doc }: { readonly doc: Node }): DecorationSet {
  const decorations: Decoration[] = []
  doc.forEach((node, position) => {
    if (node.type === nodeTypes.line) return
    decorations.push(Decoration.node(position, position + node.nodeSize, { dir: 'auto' }))
  })
  return DecorationSet.create(doc, decorations)
}
