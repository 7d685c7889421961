/*
 * Turns a stored title and its computed style strings into view attributes, and those into a text
 * view that is still to be measured. The rules of titleViewRules build on each other: the
 * transformed texts read the transform and the spans back from viewAttributes instead of working
 * them out again. titleTextViewOf takes the finished attributes and no longer looks at the figure.
 * DEFAULT_TITLE_STYLE holds strings, as computedStyle does, so both go through the same
 * conversions.
 */
import { TextAlignment, TextLineWrapRule, TextTransform } from '../../../toolkit/text/textEnums'
import { plainTextOf } from '../../../toolkit/text/textSpan'
import type { TextView } from '../../../toolkit/view/viewRecord'
import type { PropertyRules } from '../../extensions/lazyPropertyRecord'
import type { TitleStyleKey } from '../../figures/boundaryFigure'
import type { RunContext } from '../../figures/runContext'
import type { TitleViewAttributes } from '../../figures/titleText'
import type { StoredTitleSpan } from '../../figures/topicFigure'
import { DEFAULT_FONT_FAMILY_LIST, type StyleCascade } from '../styleCascade'
import {
  colorOf,
  drawnTextDecorationOf,
  fontFamilyListOfCascade,
  fontWeightOf,
  isItalicFontStyle,
  requiredColorOf,
  requiredNumberOf,
  textAlignOf,
  textTransformOf,
} from '../styleValues'
import { textAttributesFromTitleView, textSpansForTitle } from './textStyles'
import { applyTextTransform, transformTextSpans } from './textTransform'

// Boundaries, relationships and zones write their titles in the same way.

export const DEFAULT_TITLE_STYLE: Readonly<Record<TitleStyleKey, string>> = {
  fontFamily: DEFAULT_FONT_FAMILY_LIST,
  fontSize: '12',
  fontWeight: '400',
  fontStyle: 'normal',
  textTransform: 'manual',
  textDecoration: 'none',
  textAlign: 'left',
  textColor: '#000000',
  textBackgroundColor: 'none',
}

interface StoredTitle {
  readonly title?: string | null
  readonly attributedTitle?: readonly StoredTitleSpan[]
}

/** The styled pieces of a title; one piece for a title in one style. */
export function attributedTitleOf({ title, attributedTitle = [] }: StoredTitle): readonly StoredTitleSpan[] {
  // The result has at least one span: a missing or null title without pieces becomes a single span
  // with empty text.
  return attributedTitle.length > 0 ? attributedTitle : [{ text: title ?? '' }]
}

/**
 * The least that a figure must offer for the rules below. The cascade serves the font family
 * alone; the other styles come from computedStyle.
 */
export interface TitledFigure {
  readonly modelAttributes: { readonly title: string | null; readonly attributedTitle: readonly StoredTitleSpan[] }
  readonly styleCascade: StyleCascade<'fontFamily'>
  readonly computedStyle: Readonly<Record<TitleStyleKey, string>>
}

/**
 * The figure is looked up inside each rule, when its value is asked for, and not when the rules
 * are built. This lets one set of rules serve any figure that figureOf can find in its context.
 */
export function titleViewRules<Context extends Pick<RunContext, 'sheetFigure' | 'input'>>(
  figureOf: (context: Context) => TitledFigure,
): PropertyRules<Context, 'viewAttributes', TitleViewAttributes> {
  const titleOf = (context: Context): string => figureOf(context).modelAttributes.title ?? ''
  const styleOf = (context: Context) => figureOf(context).computedStyle
  return {
    // The CJK family is taken from the sheet and the input, not from the titled figure itself.
    titleTextFontFamily: context =>
      fontFamilyListOfCascade(
        figureOf(context).styleCascade.fontFamily,
        context.sheetFigure.styleCascade.cjkFontFamily.value,
        context.input.cjkFontFamily,
      ),
    titleTextFontSize: context => requiredNumberOf(styleOf(context).fontSize),
    // The fallbacks for weight, transform and alignment agree with DEFAULT_TITLE_STYLE; change
    // them together.
    titleTextFontWeight: context => fontWeightOf(styleOf(context).fontWeight) ?? 400,
    titleTextFontItalic: context => isItalicFontStyle(styleOf(context).fontStyle),
    titleTextTransform: context => textTransformOf(styleOf(context).textTransform) ?? TextTransform.Manual,
    titleTextDecoration: context => drawnTextDecorationOf(styleOf(context).textDecoration),
    titleTextAlign: context => textAlignOf(styleOf(context).textAlign) ?? TextAlignment.Left,
    titleTextColor: context => requiredColorOf(styleOf(context).textColor),
    // A null colour becomes undefined, so "no background" has one form in the attributes.
    titleTextBackgroundColor: context => colorOf(styleOf(context).textBackgroundColor) ?? undefined,
    transformedTitleText: context => applyTextTransform(titleOf(context), context.viewAttributes.titleTextTransform),
    attributedTitleText: context =>
      textSpansForTitle(figureOf(context).modelAttributes.attributedTitle, titleOf(context)),
    // Works on attributedTitleText and not on the stored pieces, so the spans are those that
    // textSpansForTitle has settled on for the title.
    transformedAttributedTitleText: ({ viewAttributes }) =>
      transformTextSpans(viewAttributes.attributedTitleText, viewAttributes.titleTextTransform),
    titleTextLineWrap: () => TextLineWrapRule.Wrap,
    titleTextLineHeight: () => 'normal',
  }
}

/** The title before it is measured. The styles of its words count only while they belong to the shown text. */
export function titleTextViewOf(
  id: string,
  attributes: TitleViewAttributes,
  maxWidth: number,
  shownText: string = attributes.transformedTitleText,
): TextView {
  const { transformedAttributedTitleText: spans } = attributes
  // If a caller shows "Road m" for a title whose spans join to "Road map", the texts differ and
  // the whole text becomes one span without styles of its own. Spans of the full title would bring
  // back the words that were cut off.
  const content = plainTextOf(spans) === shownText ? spans : [{ text: shownText }]
  return {
    id,
    type: 'text',
    content: content.map(textAttributesFromTitleView),
    fontFamily: attributes.titleTextFontFamily,
    fontSize: attributes.titleTextFontSize,
    fontWeight: attributes.titleTextFontWeight,
    textColor: attributes.titleTextColor,
    textBackgroundColor: attributes.titleTextBackgroundColor,
    fontItalic: attributes.titleTextFontItalic,
    textDecoration: attributes.titleTextDecoration,
    textAlignment: attributes.titleTextAlign,
    lineWrap: attributes.titleTextLineWrap,
    maxWidth,
  }
}
