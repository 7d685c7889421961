/*
 * Supplies the values that the legend's layout reads: texts, fonts, colours, paddings and the
 * markers to list. Each rule is a function of the run context, and the rules are joined with the
 * overrides of the extensions in one property record. Most rules return constants; the position
 * comes from the sheet's model, the items from the markers its statistics count as used.
 */
import { insetsOf, zeroInsets } from '../../basics/geometry/insets'
import { zeroPoint } from '../../basics/geometry/point'
import { blackColor, rgba, white } from '../../toolkit/color/rgba'
import { TextAlignment } from '../../toolkit/text/textEnums'
import { BuiltinImageSource } from '../../toolkit/vocabulary/imageSources'
import { makeLazyPropertyRecord, type PropertyRules } from '../extensions/lazyPropertyRecord'
import type { LegendItem, LegendViewAttributes } from '../figures/legendFigure'
import type { RunContext } from '../figures/runContext'

/** How the legend looks. It has no style of its own in the document: only extensions change it. */
export function computeLegendViewAttributes(context: RunContext): LegendViewAttributes {
  // `rules` is a constant declared further down, so this must not be called before the module has
  // finished loading.
  return makeLazyPropertyRecord(context, 'viewAttributes', rules, context.extensions.legendExtensions?.viewAttributes)
}

const FONT_FAMILY: readonly string[] = ['Lumenhand', 'sans-serif']
const FONT_SIZE = 14
const LINE_COLOR = rgba(203, 203, 203)

const rules: PropertyRules<RunContext, 'viewAttributes', LegendViewAttributes> = {
  // A sheet whose model holds no position gets the zero point.
  position: ({ sheetFigure }) => sheetFigure.modelAttributes.legendPosition ?? zeroPoint,
  titleText: ({ instruments }) => instruments.$T('Legend'),
  titleTextFontFamily: () => FONT_FAMILY,
  titleTextFontSize: () => FONT_SIZE,
  titleTextFontItalic: () => false,
  titleTextFontWeight: () => 400,
  titleTextColor: blackColor,
  titleTextAlignment: () => TextAlignment.Center,
  titlePaddings: () => zeroInsets,
  items: legendItemsOf,
  // The markers come in their order already.
  sortedItems: legendItemsOf,
  spacingBetweenItemIconAndText: () => 10,
  itemIconSize: () => 18,
  itemTextFontFamily: () => FONT_FAMILY,
  itemTextFontSize: () => FONT_SIZE,
  itemTextFontItalic: () => false,
  itemTextFontWeight: () => 400,
  itemTextColor: blackColor,
  // The first inset is horizontal, the second vertical: with an icon of 18 a line is 5 + 18 + 5 =
  // 28 high and gets no extra width.
  itemPaddings: () => insetsOf(0, 5),
  spacingBetweenItems: () => 0,
  contentPaddings: () => zeroInsets,
  emptyContentImageSource: ({ instruments }) => instruments.sourceForImage(BuiltinImageSource.EmptyLegendPlaceholder),
  emptyContentImageSize: () => ({ width: 200, height: 50 }),
  emptyContentDescriptionText: ({ instruments }) => instruments.$T('Insert markers into the topic'),
  emptyContentDescriptionFontFamily: () => FONT_FAMILY,
  emptyContentDescriptionFontSize: () => FONT_SIZE,
  emptyContentDescriptionFontItalic: () => false,
  emptyContentDescriptionFontWeight: () => 400,
  emptyContentDescriptionTextColor: () => rgba(173, 185, 185),
  emptyContentDescriptionTextAlignment: () => TextAlignment.Center,
  spacingBetweenEmptyContentImageAndDescriptionText: () => 10,
  emptyContentPaddings: () => insetsOf(0, 5),
  // The later `a` wins over the one spread from white, which leaves the ground half visible
  // through the box.
  backgroundColor: () => ({ ...white(), a: 0.5 }),
  borderLineWidth: () => 1,
  borderLineColor: () => LINE_COLOR,
  borderCornerWidth: () => 7,
  separatorLineWidth: () => 1,
  separatorLineColor: () => LINE_COLOR,
  // With the line width of 1 the separator takes 10 + 1 + 10 = 21 of the legend's height.
  separatorPaddings: () => insetsOf(0, 10),
  paddings: () => insetsOf(10),
}

/**
 * A marker without a name gets an empty one, so the text view still has a string to measure. The
 * kind matters: the content's layout drops items of another kind.
 */
function legendItemsOf({ sheetFigure }: RunContext): readonly LegendItem[] {
  return sheetFigure.stats.allUsedMarkers.map(({ id, name, imageSource }) => ({
    id,
    name: name ?? '',
    imageSource,
    kind: 'marker',
  }))
}
