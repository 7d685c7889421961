/*
 * Declares the plain data of a sheet's legend, with no code that runs. Marker items and settled
 * style values sit in the view attributes; the content, title, separator and background records
 * hold the views, and the figure ties them together. The marker id links an item to its icon, text
 * and row views. `SheetRecords.legendFigure` carries the result and is null while the legend is
 * hidden.
 */
import type { Insets } from '../../basics/geometry/insets'
import type { Point } from '../../basics/geometry/point'
import type { Size } from '../../basics/geometry/size'
import type { Rgba } from '../../toolkit/color/rgba'
import type { TextAlignment } from '../../toolkit/text/textEnums'
import type { ShapeView, TextView, ViewRecord } from '../../toolkit/view/viewRecord'
import type { PlacedGroupView } from './topicNode'

/** A marker that the sheet uses, under the name that the legend gives it. */
export interface LegendItem {
  readonly kind: 'marker'
  readonly id: string
  /**
   * Can't be null, unlike the name of a `UsedMarker`, so a marker without a name needs one before
   * it becomes an item.
   */
  readonly name: string
  readonly imageSource: string
}

export interface LegendViewAttributes {
  /**
   * The stored `legendPosition` may be null but this may not: a place has to be settled before the
   * record is made.
   */
  readonly position: Point
  readonly titleText: string
  readonly titleTextFontFamily: readonly string[]
  readonly titleTextFontSize: number
  readonly titleTextFontItalic: boolean
  readonly titleTextFontWeight: number
  readonly titleTextColor: Rgba
  readonly titleTextAlignment: TextAlignment
  readonly titlePaddings: Insets
  readonly items: readonly LegendItem[]
  /**
   * Both lists are readonly, so sorting needs a copy; sorting `items` in place wouldn't compile.
   */
  readonly sortedItems: readonly LegendItem[]
  readonly spacingBetweenItemIconAndText: number
  readonly itemIconSize: number
  readonly itemTextFontFamily: readonly string[]
  readonly itemTextFontSize: number
  readonly itemTextFontItalic: boolean
  readonly itemTextFontWeight: number
  readonly itemTextColor: Rgba
  readonly itemPaddings: Insets
  readonly spacingBetweenItems: number
  readonly contentPaddings: Insets
  /**
   * Test this for null before drawing a picture: the size below is present either way.
   */
  readonly emptyContentImageSource: string | null
  readonly emptyContentImageSize: Size
  readonly emptyContentDescriptionText: string
  readonly emptyContentDescriptionFontFamily: readonly string[]
  readonly emptyContentDescriptionFontSize: number
  readonly emptyContentDescriptionFontItalic: boolean
  readonly emptyContentDescriptionFontWeight: number
  readonly emptyContentDescriptionTextColor: Rgba
  readonly emptyContentDescriptionTextAlignment: TextAlignment
  readonly spacingBetweenEmptyContentImageAndDescriptionText: number
  readonly emptyContentPaddings: Insets
  readonly backgroundColor: Rgba
  readonly borderLineWidth: number
  readonly borderLineColor: Rgba
  readonly borderCornerWidth: number
  readonly separatorLineWidth: number
  readonly separatorLineColor: Rgba
  readonly separatorPaddings: Insets
  readonly paddings: Insets
}

/** The views of the items, each by marker id, in the group that holds them. */
export interface LegendContent {
  /**
   * Two items with one id would share an entry, and `get` answers undefined for an id without a
   * view.
   */
  readonly iconViews: ReadonlyMap<string, ViewRecord>
  readonly textViews: ReadonlyMap<string, TextView & Size>
  readonly itemViews: ReadonlyMap<string, PlacedGroupView>
  readonly contentView: PlacedGroupView
}

export interface LegendTitle {
  readonly titleTextView: TextView
  /**
   * Adds the size to the text view, which `titleTextView` doesn't promise to have.
   */
  readonly measuredTitleTextView: TextView & Size
  readonly titleView: PlacedGroupView
}

/** The box that explains the markers of a sheet; `legendView` is in sheet coordinates. */
export interface LegendFigure {
  readonly viewAttributes: LegendViewAttributes
  readonly content: LegendContent
  readonly title: LegendTitle
  readonly separatorView: PlacedGroupView
  readonly backgroundView: ShapeView
  readonly legendView: PlacedGroupView
}
