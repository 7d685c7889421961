import type { Node } from 'prosemirror-model'
import type { Transaction } from 'prosemirror-state'
import { AutolinkFlag } from '../../../toolkit/notes/noteStyles'
import { safeLinkTarget } from '../../../toolkit/svg/safeLink'
import { type OffsetRange, selectionOf } from '../document/offsets'
import { linkTargetOf, piecesIn } from '../document/pieces'
import { markTypes } from '../document/schema'

const startsWithScheme = /^(mailto:|tel:|[a-z][a-z\d+.-]*:\/\/)/i

/** Where a link leads that a person entered; null for what must not become a link. */
export function targetOfEnteredLink(href: string): string | null {
  return safeLinkTarget(href) && (href.includes('://') || startsWithScheme.test(href) ? href : `http://${href}`)
}

/** The same for an address that was found in typed text. */
export function targetOfTypedAddress(address: string): string | null {
  const isWhole = /^https?:/.test(address) || startsWithScheme.test(address)
  return safeLinkTarget(address) && (isWhole ? address : `http://${address}`)
}

/** Makes the range a link, or no link for a null target. What was chosen for the next typed text stays chosen. */
export function writeLink(
  transaction: Transaction,
  range: OffsetRange,
  link: { readonly href: string; readonly isAutolink: boolean } | null,
): Transaction {
  const { storedMarks } = transaction
  const { from, to } = selectionOf(transaction.doc, range)
  if (link) transaction.addMark(from, to, markTypes.href.create({ href: link.href }))
  else transaction.removeMark(from, to, markTypes.href)
  if (link?.isAutolink) transaction.addMark(from, to, markTypes[AutolinkFlag].create())
  else transaction.removeMark(from, to, markTypes[AutolinkFlag])
  return transaction.setStoredMarks(storedMarks)
}

/** The target that all of the range leads to. */
export function singleLinkIn(doc: Node, range: OffsetRange): string | null {
  const [first = null, ...others] = piecesIn(doc, range).map(linkTargetOf)
  return others.every(target => target === first) ? first : null
}

/** The piece of a link that holds the range. A cursor at its edge is not in it. */
export function linkAround(doc: Node, [start, end]: OffsetRange): OffsetRange | null {
  const links = piecesIn(doc).filter(linkTargetOf)
  const link = links.filter(piece => piece.start <= start).at(-1)
  if (!link || link !== links.find(piece => piece.end >= end)) return null
  return start === end && (start === link.start || start === link.end) ? null : [link.start, link.end]
}
