/*
 * Gives the default answers for the texts of a topic and what accompanies them, one function per
 * view attribute. The title comes first: its stored text and spans are read, then both pass
 * through the same transform. Font sizes and colors of buttons, sub-content and task icons are
 * derived from the title's values or from the same text color, so they follow it. Numbering and
 * width justification also look at the parent topic's attributes, and so depend on the whole chain
 * of ancestors.
 */
import type { Insets } from '../../../basics/geometry/insets'
import { NONE } from '../../../basics/lists'
import { sortTopicLabels } from '../../../document/vocabulary/labels'
import { TopicType } from '../../../document/vocabulary/topicType'
import { type Rgba, rgba, transparentColor, white } from '../../../toolkit/color/rgba'
import { TextAlignment, TextLineWrapRule, TextTransform } from '../../../toolkit/text/textEnums'
import { ActivationState } from '../../../toolkit/vocabulary/sheetSettings'
import type { InfoButtonAsset } from '../../engine/instruments'
import type { HandDrawnConfig } from '../../figures/topicViewAttributes'
import {
  colorOf,
  drawnTextDecorationOf,
  fontFamilyListOfCascade,
  fontWeightOf,
  isItalicFontStyle,
  parseFontFamilyList,
  requiredColorOf,
  requiredNumberOf,
  textAlignOf,
  textTransformOf,
} from '../../style/styleValues'
import { textSpansForTitle } from '../../style/text/textStyles'
import { applyTextTransform, transformTextSpans } from '../../style/text/textTransform'
import type { ViewContext, ViewRules } from './viewRules'

const LABEL_FONT_FAMILY: readonly string[] = ['Helvetica', 'Arial', 'sans-serif']
const UI_FONT_FAMILY: readonly string[] = ['Lumenhand UI']
const LABEL_PADDINGS: Insets = { left: 6, top: 2, right: 6, bottom: 2 }
/**
 * Lower limit for the sizes that are scaled down from the title's.
 */
const SMALLEST_FONT_SIZE = 11

// One object for all topics.
const LABEL_TEXT_COLOR = rgba(0, 0, 0, 0.5)
const LABEL_BACKGROUND_COLOR = rgba(255, 255, 255, 0.7)
const LABEL_BORDER_COLOR = rgba(0, 0, 0, 0.1)
const LINK_PREVIEW_BORDER_COLOR = transparentColor()
const LINK_PREVIEW_SHADOW_COLOR = rgba(0, 0, 0, 0.08)
const NOT_HAND_DRAWN: HandDrawnConfig = {}

/** All that is written on and around a topic: title, labels, buttons, notes and task card, numbering. */
export const textViewRules = {
  titleText: ({ topicFigure }) => topicFigure.modelAttributes.title,
  // Draws on three sources: the topic's whole font cascade, the CJK font of the sheet's style and
  // the one given with the layout input.
  titleTextFontFamily: ({ topicFigure, sheetFigure, input }) =>
    fontFamilyListOfCascade(
      topicFigure.styleCascade.fontFamily,
      sheetFigure.styleCascade.cjkFontFamily.value,
      input.cjkFontFamily,
    ),
  titleTextFontSize: ({ topicFigure }) => requiredNumberOf(topicFigure.computedStyle.fontSize),
  // A weight that gives no value is drawn as 400; the transform and the alignment below have a
  // default of their own in the same way.
  titleTextFontWeight: ({ topicFigure }) => fontWeightOf(topicFigure.computedStyle.fontWeight) ?? 400,
  titleTextFontItalic: ({ topicFigure }) => isItalicFontStyle(topicFigure.computedStyle.fontStyle),
  titleTextTransform: ({ topicFigure }) =>
    textTransformOf(topicFigure.computedStyle.textTransform) ?? TextTransform.Manual,
  titleTextDecoration: ({ topicFigure }) => drawnTextDecorationOf(topicFigure.computedStyle.textDecoration),
  titleTextAlign: ({ topicFigure }) => textAlignOf(topicFigure.computedStyle.textAlign) ?? TextAlignment.Left,
  titleTextColor: textColorOf,
  // Turns a null color into `undefined`, so a title without a background has one single form of
  // "no color".
  titleTextBackgroundColor: ({ topicFigure }) => colorOf(topicFigure.computedStyle.textBackgroundColor) ?? undefined,
  transformedTitleText: ({ viewAttributes }) =>
    applyTextTransform(viewAttributes.titleText, viewAttributes.titleTextTransform),
  // Combines the stored spans with the plain title as the record gives it, not with the model's
  // title directly.
  attributedTitleText: ({ topicFigure, viewAttributes }) =>
    textSpansForTitle(topicFigure.modelAttributes.attributedTitle, viewAttributes.titleText),
  // Uses the same transform as the plain text, so that both forms of the title show the same
  // letters.
  transformedAttributedTitleText: ({ viewAttributes }) =>
    transformTextSpans(viewAttributes.attributedTitleText, viewAttributes.titleTextTransform),
  titleTextLineWrap: () => TextLineWrapRule.Wrap,
  titleTextLineHeight: () => 'normal',

  // The order depends on the input's language and the sheet's sort setting as well as on the
  // labels. A topic without labels gets the shared empty list and skips the sort.
  sortedLabels: ({ topicFigure, sheetFigure, input }) => {
    const { labels } = topicFigure.modelAttributes
    if (labels.length === 0) return NONE
    return sortTopicLabels(labels, { locales: input.language, sortOrder: sheetFigure.viewAttributes.labelSortOrder })
  },
  renderableLabels: ({ viewAttributes }) => viewAttributes.sortedLabels,
  labelTextFontFamily: () => LABEL_FONT_FAMILY,
  labelTextFontSize: () => 13,
  labelTextLineHeight: () => 1.4,
  labelTextAlignment: () => TextAlignment.Center,
  labelTextColor: () => LABEL_TEXT_COLOR,
  labelBackgroundColor: () => LABEL_BACKGROUND_COLOR,
  labelBorderLineWidth: () => 1,
  labelBorderColor: () => LABEL_BORDER_COLOR,
  labelCornerRadius: () => 8,
  labelPaddings: () => LABEL_PADDINGS,
  labelTextMinWidth: () => 20,
  labelMaxRows: () => 3,
  horizontalSpacingBetweenLabelViews: () => 2,
  verticalSpacingBetweenLabelRows: () => 2,
  verticalSpacingBetweenNodeAndLabelGroup: () => 4,

  // With `||` an empty text becomes null too, not only a missing asset.
  infoButtonText: context => infoButtonAssetOf(context)?.text || null,
  infoButtonTextColor: ({ viewAttributes }) => viewAttributes.titleTextColor,
  // The asset gives its fonts as one text that must be parsed; the title's family is a list
  // already and is used as it is.
  infoButtonFontFamily: context => {
    const asset = infoButtonAssetOf(context)
    return asset ? parseFontFamilyList(asset.fontFamily) : context.viewAttributes.titleTextFontFamily
  },
  infoButtonFontSize: ({ viewAttributes }) => viewAttributes.titleTextFontSize,
  infoButtonFontWeight: ({ viewAttributes }) => viewAttributes.titleTextFontWeight,
  taskButtonFontFamily: () => UI_FONT_FAMILY,
  taskButtonFontWeight: () => 700,
  taskPriorityFontFamily: () => UI_FONT_FAMILY,
  taskPriorityFontWeight: () => 700,
  subContentTextFontFamily: () => UI_FONT_FAMILY,
  subContentTextFontWeight: () => 400,
  // Seven tenths of the title's size, but at least 11: a title of 20 gives 14, while a title of 14
  // would give 9.8 and is raised to 11.
  subContentTextFontSize: ({ viewAttributes }) => Math.max(viewAttributes.titleTextFontSize * 0.7, SMALLEST_FONT_SIZE),
  subContentTextColor: textColorOf,
  linkPreviewTextFontFamily: ({ viewAttributes }) => viewAttributes.subContentTextFontFamily,
  linkPreviewSurfaceColor: ({ viewAttributes }) => viewAttributes.subContentCellBackgroundColor,
  linkPreviewNameTextColor: ({ viewAttributes }) => viewAttributes.subContentTextColor,
  // Copies the color before setting its opacity, since the original object also serves as the
  // name's color. The 0.3 replaces the former opacity and isn't multiplied with it.
  linkPreviewMetadataTextColor: ({ viewAttributes }) => ({ ...viewAttributes.subContentTextColor, a: 0.3 }),
  linkPreviewBorderColor: () => LINK_PREVIEW_BORDER_COLOR,
  linkPreviewShadowColor: () => LINK_PREVIEW_SHADOW_COLOR,
  // The text color, made nearly transparent, serves as the cell's background. The weighted sum is
  // divided by 255 to lie between 0 and 1: black text gives 0 and a factor of 0.05, white text
  // gives 1 and a factor of 0.12. The factor is multiplied with the color's own opacity, so white
  // at 0.5 ends at 0.06.
  subContentCellBackgroundColor: ({ topicFigure }) => {
    const color = colorOf(topicFigure.computedStyle.textColor) ?? white()
    const luminance = (0.2126 * color.r + 0.7152 * color.g + 0.0722 * color.b) / 255
    // A light veil over a dark node needs more of its color to be seen.
    return { ...color, a: color.a * (luminance < 0.5 ? 0.05 : 0.12) }
  },
  taskIconFrontColor: textColorOf,
  taskIconBackColor: ({ topicFigure }) => requiredColorOf(topicFigure.computedStyle.blendedFillColor),
  // Square and at least 20 wide: a title of 14 gives 20 by 20, a title of 28 gives 28 by 28.
  taskIconImageSize: ({ viewAttributes }) => {
    const size = Math.max(viewAttributes.titleTextFontSize, 20)
    return { width: size, height: size }
  },
  // Room for six times the font size, so a sub-content size of 14 allows 84.
  taskMemberNameMaxWidth: ({ viewAttributes }) => viewAttributes.subContentTextFontSize * 6,
  // Scaled down a second time: a title of 20 gives 14 for the sub-content and 8.4 here, which is
  // raised to 11. A title of 30 gives 21 and then 12.6.
  taskMemberMoreIconContentFontSize: ({ viewAttributes }) =>
    Math.max(viewAttributes.subContentTextFontSize * 0.6, SMALLEST_FONT_SIZE),

  connectionLineHandDrawnRoughness: () => 1,
  nodeBorderLineHandDrawnBrokenLine: () => NONE,
  nodeBorderHandDrawnConfig: () => NOT_HAND_DRAWN,
  connectionLineHandDrawnConfig: () => NOT_HAND_DRAWN,
  // Root and attached topics take the answer of their parent, so the setting of the topmost one
  // holds for the whole chain; only a topic without a parent figure reads its own style. Topics of
  // other types answer false, and attached topics below them inherit that.
  requiresNodeWidthJustification: ({ topicFigure, parentTopicFigure }) => {
    const { topicType } = topicFigure.modelAttributes
    if (topicType !== TopicType.Root && topicType !== TopicType.Attached) return false
    const parent = parentTopicFigure()
    if (parent) return parent.viewAttributes.requiresNodeWidthJustification
    return topicFigure.computedStyle.alignmentByLevel === ActivationState.Enabled
  },
  // Null where the node has no fill, so that the callout's connection isn't filled with a color
  // that the node doesn't show.
  calloutConnectionShapeFillColor: ({ topicFigure, viewAttributes }) =>
    topicFigure.computedStyle.fillPattern === 'none' ? null : viewAttributes.nodeFillColor,
  supportsNumbering: ({ topicFigure }) => topicFigure.modelAttributes.topicType === TopicType.Attached,
  nodeNumberingText: computeNodeNumberingText,
  titleTextFolding: ({ input }) => input.titleTextFolding ?? null,
  requiresRelayoutForBranchExport: () => false,
  preferredBranchConnectionTarget: () => 'bounding-path',
  extrudesConnectionLineStart: () => false,
  emphasizesBorderForTaskedTopic: () => false,
} satisfies Partial<ViewRules>

function textColorOf({ topicFigure }: Pick<ViewContext, 'topicFigure'>): Rgba {
  return requiredColorOf(topicFigure.computedStyle.textColor)
}

/**
 * Without an info item type the instruments aren't asked at all, and the empty value is passed on.
 */
function infoButtonAssetOf({ topicFigure, instruments }: ViewContext): InfoButtonAsset | null {
  const { infoItemType } = topicFigure.extendedAttributes
  return infoItemType && instruments.assetForInfoButton(infoItemType)
}

/** The topic's number, after that of its parent when the numbering is tiered; empty for a topic without one. */
export function computeNodeNumberingText({
  topicFigure,
  parentTopicFigure,
  instruments,
}: Pick<ViewContext, 'topicFigure' | 'parentTopicFigure' | 'instruments'>): string {
  const { numberingPattern } = topicFigure.modelAttributes
  if (!numberingPattern) return ''
  const { numberingIndex, numberingTiered } = topicFigure.modelAttributes
  // Only null means that there is no index; an index of 0 still goes to the translator.
  if (numberingIndex === null) return ''
  const text = translatedNumber(instruments.numberingTextTranslator, numberingPattern, numberingIndex)
  // A topic whose own number is empty stays without one, even when tiered; otherwise it would show
  // its parent's number as its own.
  if (text === '' || numberingTiered !== true) return text
  // The parent's text already holds the numbers of its own ancestors where it is tiered. Nothing
  // is put between the two: `1.` and `2.` give `1.2.`, so a separator must be part of the
  // translated texts. Without a parent the topic's own number stands alone.
  return `${parentTopicFigure()?.viewAttributes.nodeNumberingText ?? ''}${text}`
}

// Some patterns can't write every number: there are no Roman numerals from 4000 on. One topic without a number is
// better than no map.
function translatedNumber(
  translate: (pattern: string, index: number) => string | null,
  pattern: string,
  index: number,
): string {
  try {
    // A null answer becomes the empty text as well, so the caller has only one case to test.
    return translate(pattern, index) ?? ''
  } catch {
    return ''
  }
}
