import type { Size } from '../../../basics/geometry/size'
import type { LayoutInstruments } from '../../../layout/engine/instruments'
import type { TopicViewAttributes } from '../../../layout/figures/topicViewAttributes'
import type { Rgba } from '../../../toolkit/color/rgba'
import { TextAlignment, TextDecoration, TextLineWrapRule } from '../../../toolkit/text/textEnums'
import type { TextView } from '../../../toolkit/view/viewRecord'

export type MeasuredTextView = TextView & Size & { readonly minimumWidth: number }

export interface TextLineOptions {
  /** Tells the topic's texts apart. */
  readonly viewIdKey: string
  readonly maxWidth?: number
  readonly minWidth?: number
  /** A longer text is cut and ends with an ellipsis. */
  readonly maxLines?: number
  /** Where absent, as the topic's attributes say for all text below its title. */
  readonly fontSize?: number
  readonly fontFamily?: readonly string[]
  readonly fontWeight?: number
  readonly textColor?: Rgba
  readonly textAlignment?: TextAlignment
  /** A multiple of the font size. */
  readonly lineHeight?: number
  /** In view units. */
  readonly letterSpacing?: number
  readonly viewAttributes: Pick<
    TopicViewAttributes,
    'subContentTextFontFamily' | 'subContentTextFontSize' | 'subContentTextFontWeight' | 'subContentTextColor'
  >
  readonly layoutInstruments: Pick<LayoutInstruments, 'measureText'>
}

/** A measured text in a small font; null for no text. */
export function makeSubContentTextView(
  topicId: string,
  text: string | null,
  { viewIdKey, maxWidth, minWidth = 0, maxLines, viewAttributes, layoutInstruments, ...style }: TextLineOptions,
): MeasuredTextView | null {
  if (!text) return null
  const fontSize = style.fontSize ?? viewAttributes.subContentTextFontSize
  const widest = maxWidth === undefined ? null : Math.max(maxWidth, fontSize)
  // A single line is cut within a word, which leaves no hole after the ellipsis.
  const isOneLine = maxLines === 1
  const view: TextView = {
    id: `topic-sub-content-text-content:${topicId}:${viewIdKey}:${text}`,
    type: 'text',
    content: [{ text }],
    fontFamily: style.fontFamily ?? viewAttributes.subContentTextFontFamily,
    fontSize,
    fontWeight: style.fontWeight ?? viewAttributes.subContentTextFontWeight,
    fontItalic: false,
    textColor: style.textColor ?? viewAttributes.subContentTextColor,
    textDecoration: TextDecoration.None,
    textAlignment: style.textAlignment ?? TextAlignment.Left,
    lineHeight: style.lineHeight,
    letterSpacing: style.letterSpacing,
    lineWrap: isOneLine ? TextLineWrapRule.NowrapEllipsis : TextLineWrapRule.Wrap,
    maxWidth: widest,
    clampedLines: isOneLine ? null : maxLines,
  }
  const measured = layoutInstruments.measureText(view)
  const width = isOneLine && widest !== null ? Math.min(measured.width, widest) : measured.width
  return { ...view, width, height: measured.height, minimumWidth: Math.max(width, minWidth) }
}
