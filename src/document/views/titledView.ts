import type { BoundaryElement, RelationshipElement, TopicElement, ZoneElement } from '../repository/elements'
import { type CompleteTitleSpan, completeTitleSpans } from './attributedTitle'
import { ElementView } from './elementView'
import { requireOwnerSheet } from './queries/viewsById'
import type { SheetView } from './sheetView'

type TitledElement = TopicElement | RelationshipElement | BoundaryElement | ZoneElement

/** What topics, relationships, boundaries and zones have in common: a title, its text style, a ref and a sheet. */
export abstract class TitledView<Element extends TitledElement> extends ElementView<Element> {
  get ref(): string | null {
    return this.internalElement.ref ?? null
  }

  get classes(): readonly string[] {
    return this.internalElement.classes ?? []
  }

  get ownerSheet(): SheetView {
    return requireOwnerSheet(this.ownerDocument, this.id)
  }

  get title(): string | null {
    return this.internalElement.title ?? null
  }

  /** The styled pieces of the title, each with every text style key; empty for a title in one style. */
  get attributedTitle(): readonly CompleteTitleSpan[] {
    return completeTitleSpans(this.internalElement.attributedTitle)
  }

  get fontFamily(): string | null {
    return this.internalElement.fontFamily ?? null
  }

  get fontSize(): string | null {
    return this.internalElement.fontSize ?? null
  }

  get fontWeight(): string | null {
    return this.internalElement.fontWeight ?? null
  }

  get fontStyle(): string | null {
    return this.internalElement.fontStyle ?? null
  }

  get textTransform(): string | null {
    return this.internalElement.textTransform ?? null
  }

  get textDecoration(): string | null {
    return this.internalElement.textDecoration ?? null
  }

  get textAlign(): string | null {
    return this.internalElement.textAlign ?? null
  }

  get textColor(): string | null {
    return this.internalElement.textColor ?? null
  }

  get textBackgroundColor(): string | null {
    return this.internalElement.textBackgroundColor ?? null
  }
}
