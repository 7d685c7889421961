import type { Node } from 'prosemirror-model'
import type { Transaction } from 'prosemirror-state'
import { ReplaceStep } from 'prosemirror-transform'

/** Turns the document into another by replacing only the range that differs: undo steps outside it stay valid. */
export function replaceDocument(transaction: Transaction, doc: Node): Transaction {
  const start = transaction.doc.content.findDiffStart(doc.content)
  const ends = transaction.doc.content.findDiffEnd(doc.content)
  if (start === null || !ends) return transaction
  // Where text repeats, the common beginning and the common end overlap.
  const overlap = Math.max(0, start - Math.min(ends.a, ends.b))
  return transaction.step(new ReplaceStep(start, ends.a + overlap, doc.slice(start, ends.b + overlap)))
}
