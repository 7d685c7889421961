import type { Selector } from '../repository/elements'
import type { Document } from './document'

/**
 * The base of every view: a read-only window on one element record of one document.
 * A view copies nothing and reads the record on every call, so it may be made and dropped freely.
 */
export abstract class ElementView<Element extends { readonly id: string }> {
  constructor(
    readonly ownerDocument: Document,
    /** The selector with which the element was first reached, by id or by ref. */
    readonly selector: Selector,
    readonly internalElement: Element,
  ) {}

  get id(): string {
    return this.internalElement.id
  }
}
