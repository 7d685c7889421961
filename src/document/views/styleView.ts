import type { StyleFields } from '../repository/elements'
import { type ReadOnly, readOnlyView } from '../repository/readOnlyView'

const GLOBAL_STYLE_KEYS: readonly string[] = [
  'lineWidth',
  'fontFamily',
  'globalFontFamilyDisabled',
  'globalLineWidthDisabled',
]

/** One style class of a sheet's theme. What is read depends on who asks, not on the record: it has one flat set of keys. */
export class StyleView {
  constructor(private readonly style: StyleFields) {}

  asTopicStyle(): ReadOnly<StyleFields> {
    return this.asAnyStyle()
  }

  asSheetStyle(): ReadOnly<StyleFields> {
    return this.asAnyStyle()
  }

  asRelationshipStyle(): ReadOnly<StyleFields> {
    return this.asAnyStyle()
  }

  asBoundaryStyle(): ReadOnly<StyleFields> {
    return this.asAnyStyle()
  }

  asSummaryStyle(): ReadOnly<StyleFields> {
    return this.asAnyStyle()
  }

  asZoneStyle(): ReadOnly<StyleFields> {
    return this.asAnyStyle()
  }

  asAnyStyle(): ReadOnly<StyleFields> {
    return readOnlyView(this.style)
  }

  /** The keys that a style may set for the whole map at once. */
  asGlobalStyle(): ReadOnly<StyleFields> {
    const entries = Object.entries(this.style)
    const globalEntries = entries.filter(([key]) => GLOBAL_STYLE_KEYS.includes(key))
    return readOnlyView<StyleFields>(
      globalEntries.length === entries.length ? this.style : Object.fromEntries(globalEntries),
    )
  }
}
