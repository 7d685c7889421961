import type { Node } from 'prosemirror-model'
import { Plugin } from 'prosemirror-state'
import { Decoration, DecorationSet } from 'prosemirror-view'

const PIECE_LENGTH = 120

/**
 * Gives each piece of an endless row of tabs an element of its own: browsers lay out the rest of a row in one element anew
 * for each line, which takes them minutes.
 */
export const splitRowsOfTabs: Plugin<DecorationSet> = new Plugin<DecorationSet>({
  state: {
    init: (_, { doc }) => piecesIn(doc),
    apply: (transaction, pieces) => (transaction.docChanged ? piecesIn(transaction.doc) : pieces),
  },
  props: { decorations: state => splitRowsOfTabs.getState(state) },
})

function piecesIn(document: Node): DecorationSet {
  const pieces: Decoration[] = []
  document.descendants(({ text = '' }, position) => {
    for (const { 0: row, index } of text.matchAll(/\t{300,}/g)) {
      const end = position + index + row.length
      for (let start = position + index; start < end; start += PIECE_LENGTH) {
        pieces.push(Decoration.inline(start, Math.min(start + PIECE_LENGTH, end), { nodeName: 'span' }))
      }
    }
  })
  return DecorationSet.create(document, pieces)
}
