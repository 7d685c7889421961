import type { TextStyleFields, TitleSpan } from '../../document/repository/elements'
import type { TopicView } from '../../document/views/topicView'
import { colorOf, fontWeightOf, isItalicFontStyle, numberOf, parseFontFamilyList } from '../../layout/style/styleValues'
import { parseARGBColor, toARGBString, toRGBAString } from '../../toolkit/color/argbText'
import { plainTextOf } from '../../toolkit/text/textSpan'
import { TEXT_STYLE_AND_COLOR_KEYS } from '../../toolkit/vocabulary/styleKeys'

/** How a text looks, as hosts write it. */
export interface HostTextStyle {
  /** One name. */
  readonly fontFamily?: string
  /** Such as "700". */
  readonly fontWeight?: string
  readonly fontStyle?: string
  readonly textTransform?: string
  readonly textDecoration?: string
  readonly textAlign?: string
  /** Such as "14". */
  readonly fontSize?: string
  /** "#AARRGGBB" */
  readonly textColor?: string
  readonly textLineWrap?: string
}

/** A run of a title, as it travels between the host and the page. */
export type HostRichText = HostTextStyle & { readonly text: string }

/** None where the title was changed after its runs. */
export function toCrumbRichTexts({ title, attributedTitle }: TopicView): readonly HostRichText[] {
  if (title !== plainTextOf(attributedTitle)) return []
  return attributedTitle.map(span => ({ text: span.text, ...toCrumbRichStyle(span) }))
}

function toCrumbRichStyle(span: TitleSpan & { readonly textLineWrap?: string }): HostTextStyle {
  const color = colorOf(span.textColor)
  const style = {
    fontFamily: parseFontFamilyList(span.fontFamily)[0],
    fontWeight: String(fontWeightOf(span.fontWeight) || ''),
    fontStyle: isItalicFontStyle(span.fontStyle) && 'italic',
    textTransform: span.textTransform,
    textDecoration: span.textDecoration,
    textAlign: span.textAlign,
    fontSize: String(numberOf(span.fontSize) || ''),
    textColor: color && toARGBString(color),
    textLineWrap: span.textLineWrap,
  }
  return Object.fromEntries(Object.entries(style).filter(([, value]) => value))
}

/** Fails for a color that can't be read, like the two below. */
export function toRichText(run: HostRichText): TitleSpan {
  return { ...toAttributeTitleTextStyle(run), text: run.text }
}

/** What a topic, boundary or relationship stores of it: nothing but text styles. */
export function toTopicTextStyle(style: HostTextStyle): TextStyleFields {
  const stored = { ...toAttributeTitleTextStyle(style), ...(style.fontSize && { fontSize: `${style.fontSize}pt` }) }
  const keys: readonly string[] = TEXT_STYLE_AND_COLOR_KEYS
  return Object.fromEntries(Object.entries(stored).filter(([key, value]) => keys.includes(key) && value !== undefined))
}

function toAttributeTitleTextStyle(style: HostTextStyle): TextStyleFields {
  return { ...style, ...(style.textColor && { textColor: toRGBAString(parseARGBColor(style.textColor)) }) }
}
