/*
 * Converts the look of text between stored texts, the typed attributes of titles, those of text
 * spans, and CSS properties. The typed conversions build an object with null or undefined for what
 * is missing and pass it through `withoutAbsent`, so that spreading a result never overwrites
 * something with an empty value. Those that select stored styles go through `pickStyle` instead.
 * For drawing, `textSpansForTitle` turns the stored spans of a title into typed ones.
 */
import { isStructurallyEqual } from '../../../basics/equality'
import { hexColorOfCss } from '../../../toolkit/color/cssColors'
import type { Rgba } from '../../../toolkit/color/rgba'
import { plainTextOf, type TextAttributes, type TextSpan } from '../../../toolkit/text/textSpan'
import type { TitleTextAttributes, TitleTextSpan } from '../../figures/titleText'
import type { StoredTitleSpan, StoredTitleStyleKey } from '../../figures/topicFigure'
import type { StyleCascade, StyleValue } from '../styleCascade'
import {
  colorOf,
  drawnTextDecorationOf,
  fontWeightOf,
  hexColorOf,
  isItalicFontStyle,
  numberOf,
  parseFontFamilyList,
} from '../styleValues'

// How a text looks is written in three ways: as the document's texts, as the typed values of a title's view
// attributes, and as the attributes of a text span. An attribute that is absent or empty in one is absent in the others.

/** As documents store it. */
export type TextStyle = { readonly [Key in StoredTitleStyleKey]?: StyleValue }

/**
 * `pickStyle` visits just these keys, so a style key that is missing here would be left out of
 * changes and user attributes without an error.
 */
const TEXT_STYLE_KEYS: readonly StoredTitleStyleKey[] = [
  'fontFamily',
  'fontSize',
  'fontWeight',
  'fontStyle',
  'textColor',
  'textBackgroundColor',
  'textDecoration',
]

/**
 * The checks for empty texts matter for italic and decoration, whose readers answer false and
 * "none" even for a missing value; without them an unset style would look like a chosen one.
 */
export function titleTextAttributesFromStyle(style: TextStyle): TitleTextAttributes {
  return withoutAbsent({
    titleTextFontFamily: familyListOf(style.fontFamily),
    titleTextFontSize: style.fontSize ? numberOf(style.fontSize) : null,
    titleTextFontWeight: weightOf(style.fontWeight),
    titleTextFontItalic: style.fontStyle ? isItalicFontStyle(style.fontStyle) : null,
    titleTextColor: colorOf(style.textColor),
    titleTextBackgroundColor: colorOf(style.textBackgroundColor),
    titleTextDecoration: style.textDecoration ? drawnTextDecorationOf(style.textDecoration) : null,
  })
}

/**
 * The text is set outside `withoutAbsent` because a span needs it even when it is empty.
 */
export function textAttributesFromTitleView(span: TitleTextSpan): TextSpan {
  return {
    text: span.text,
    ...withoutAbsent({
      requiresCanvasMeasurement: span.requiresCanvasMeasurement,
      fontFamily: span.titleTextFontFamily,
      fontSize: span.titleTextFontSize,
      fontWeight: span.titleTextFontWeight,
      fontItalic: span.titleTextFontItalic,
      textColor: span.titleTextColor,
      textBackgroundColor: span.titleTextBackgroundColor,
      textDecoration: span.titleTextDecoration,
    }),
  }
}

export function styleFromTextAttributes(attributes: TextAttributes): TextStyle {
  const { fontFamily, fontSize, fontWeight, fontItalic, textColor, textBackgroundColor, textDecoration } = attributes
  // An italic of false becomes "normal" and only undefined is left out, so that a span can turn
  // off the italics it would otherwise inherit.
  return withoutAbsent({
    fontFamily: fontFamily && fontFamily.length > 0 ? fontFamily.join(', ') : null,
    fontSize: fontSize ? `${fontSize}pt` : null,
    fontWeight: fontWeight ? `${fontWeight}` : null,
    fontStyle: fontItalic === undefined ? null : fontItalic ? 'italic' : 'normal',
    textColor: hexColorOf(textColor),
    textBackgroundColor: hexColorOf(textBackgroundColor),
    textDecoration: textDecoration ?? null,
  })
}

export function textAttributesFromStyle(style: TextStyle): TextAttributes {
  // Here a size of 0 counts as absent, like a text without a number.
  return withoutAbsent({
    fontFamily: familyListOf(style.fontFamily),
    fontSize: numberOf(style.fontSize) || null,
    fontWeight: weightOf(style.fontWeight),
    fontItalic: style.fontStyle ? isItalicFontStyle(style.fontStyle) : null,
    textColor: colorOf(style.textColor),
    textBackgroundColor: colorOf(style.textBackgroundColor),
    textDecoration: style.textDecoration ? drawnTextDecorationOf(style.textDecoration) : null,
  })
}

/** From CSS properties by their names, as in the style of a pasted element. */
export function textAttributesFromCss(properties: ReadonlyMap<string, string>): TextAttributes {
  const fontStyle = properties.get('font-style')
  const decoration = properties.get('text-decoration')
  // `colorOf` reads hex digits only, so names and `rgb()` forms are first turned into hex.
  const colorNamed = (name: string): Rgba | null => colorOf(hexColorOfCss(properties.get(name)))
  // Units are ignored, so "12px" gives 12. The weight is read without the fallback of `weightOf`:
  // an unreadable one is left out here and doesn't become 400.
  return withoutAbsent({
    fontFamily: familyListOf(properties.get('font-family')),
    fontSize: numberOf(properties.get('font-size')),
    fontWeight: fontWeightOf(properties.get('font-weight')),
    fontItalic: fontStyle ? isItalicFontStyle(fontStyle) : null,
    textColor: colorNamed('color'),
    textBackgroundColor: colorNamed('background-color'),
    textDecoration: decoration ? drawnTextDecorationOf(decoration) : null,
  })
}

/** The attributes whose values differ from those of the reference. */
export function changedStyleAttributes(style: TextStyle | null | undefined, reference: TextStyle): TextStyle {
  if (!style) return {}
  // An attribute that the reference has and the style lacks isn't reported, so the result can't
  // tell that something was removed.
  return pickStyle(key => (isStructurallyEqual(style[key], reference[key]) ? null : style[key]))
}

/** What the user has set on the element itself. */
export function userTextAttributesOf(cascade: StyleCascade<StoredTitleStyleKey>): TextStyle {
  // Values from classes, the theme or the defaults are left out, even where they are the ones that
  // win.
  return pickStyle(key => cascade[key].userValue)
}

export function spansWithStyleAttributes(spans: readonly TextSpan[]): readonly StoredTitleSpan[] {
  // Only the text and the seven style keys are stored; `requiresCanvasMeasurement` is dropped.
  return spans.map(span => ({ text: span.text, ...styleFromTextAttributes(span) }))
}

/**
 * The spans of a title as they are drawn; never none. Where the plain title says something else than the spans, it was
 * changed after them, and it counts.
 */
export function textSpansForTitle(
  spans: readonly StoredTitleSpan[],
  title: string | null | undefined,
): readonly TitleTextSpan[] {
  // With the spans "ab" and "c" and the title "abd" the result is one span "abd" without any
  // style. An empty or null title doesn't overrule the spans.
  if (title && title !== plainTextOf(spans)) return [{ text: title }]
  // The single empty span lets callers rely on a first element.
  if (spans.length === 0) return [{ text: '' }]
  return spans.map(span => ({ text: span.text, ...titleTextAttributesFromStyle(span) }))
}

function familyListOf(value: StyleValue | undefined): readonly string[] | null {
  const names = parseFontFamilyList(value)
  // Null instead of an empty list, because `withoutAbsent` would keep the list.
  return names.length > 0 ? names : null
}

function weightOf(value: StyleValue | undefined): number | null {
  // A weight that is given but can't be read counts as normal, while an empty one is absent.
  return value ? (fontWeightOf(value) ?? 400) : null
}

function pickStyle(valueFor: (key: StoredTitleStyleKey) => StyleValue | undefined): TextStyle {
  const style: { [Key in StoredTitleStyleKey]?: string } = {}
  for (const key of TEXT_STYLE_KEYS) {
    const value = valueFor(key)
    // Empty texts are skipped along with null, as an empty style value means that nothing is set.
    if (value) style[key] = value
  }
  return style
}

type Present<Members> = { [Key in keyof Members]?: NonNullable<Members[Key]> }

function withoutAbsent<Members extends object>(members: Members): Present<Members> {
  const present: Present<Members> = {}
  for (const key in members) {
    const value = members[key]
    // Tests for null and undefined rather than for truth, so that false, 0 and empty texts
    // survive.
    if (value !== null && value !== undefined) present[key] = value
  }
  return present
}
