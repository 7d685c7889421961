import type { Rgba } from '../../toolkit/color/rgba'
import type { TextAlignment, TextDecoration, TextLineWrapRule, TextTransform } from '../../toolkit/text/textEnums'

/** How a title or a run of it is written, as the view attributes name it. */
export interface TitleTextAttributes {
  readonly titleTextFontFamily?: readonly string[]
  readonly titleTextFontSize?: number
  readonly titleTextFontWeight?: number
  readonly titleTextFontItalic?: boolean
  readonly titleTextColor?: Rgba
  readonly titleTextBackgroundColor?: Rgba
  readonly titleTextDecoration?: TextDecoration
}

/** A run of a title with what sets it apart from the rest. */
export interface TitleTextSpan extends TitleTextAttributes {
  readonly text: string
  readonly requiresCanvasMeasurement?: boolean
}

/** The title of a boundary, relationship or zone as it is drawn. */
export interface TitleViewAttributes extends TitleTextAttributes {
  readonly titleTextFontFamily: readonly string[]
  readonly titleTextFontSize: number
  readonly titleTextFontWeight: number
  readonly titleTextFontItalic: boolean
  readonly titleTextColor: Rgba
  readonly titleTextDecoration: TextDecoration
  readonly titleTextTransform: TextTransform
  readonly titleTextAlign: TextAlignment
  readonly titleTextLineWrap: TextLineWrapRule
  readonly titleTextLineHeight: 'normal' | number
  readonly transformedTitleText: string
  readonly attributedTitleText: readonly TitleTextSpan[]
  readonly transformedAttributedTitleText: readonly TitleTextSpan[]
}
