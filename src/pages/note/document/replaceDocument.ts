import { Fragment, type Node } from 'prosemirror-model'
import type { Transaction } from 'prosemirror-state'
import { ReplaceStep, StepMap } from 'prosemirror-transform'
import { documentTextOf, selectedRangeOf, selectionOf } from './offsets'
import { noteSchema } from './schema'

/**
 * Turns the document into another by replacing only the range that differs: undo steps outside it stay valid. The
 * selection keeps its place in the text, also when a list comes or goes around it.
 */
export function replaceDocument(transaction: Transaction, doc: Node): Transaction {
  const change = changeBetween(transaction.doc.content, doc.content)
  if (!change) return transaction
  const [start, before, after] = change
  const [from, to] = selectedRangeOf(transaction)
  const places = new StepMap(changeBetween(textOf(transaction.doc), textOf(doc)) ?? [])
  transaction.step(new ReplaceStep(start, start + before, doc.slice(start, start + after)))
  return transaction.setSelection(selectionOf(transaction.doc, [places.map(from), places.map(to)]))
}

const textOf = (doc: Node) => Fragment.from(noteSchema.text(documentTextOf(doc)))

/** Where they begin to differ, and how much of each does; null for the same content. */
function changeBetween(before: Fragment, after: Fragment): readonly [number, number, number] | null {
  const start = before.findDiffStart(after)
  const ends = before.findDiffEnd(after)
  if (start === null || !ends) return null
  // Where text repeats, the common beginning and the common end overlap.
  const overlap = Math.max(0, start - Math.min(ends.a, ends.b))
  return [start, ends.a + overlap - start, ends.b + overlap - start]
}
