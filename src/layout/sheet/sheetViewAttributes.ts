/*
 * Translates the attributes and computed style of the sheet into what drawing and topic layout can
 * use directly: colors, numbers, flags and an order of layers. The rules form a lazy record, and a
 * rule may read another property through viewAttributes, as the watermark text does with the
 * global font. Extensions of the sheet can take part in the record. The helpers at the end parse
 * color lists and choose the colors for automatic coloring.
 */
import { compactMap } from '../../basics/existence'
import { colorListOfColorTheme } from '../../themes/colorThemeLookup'
import { rgbToHsl } from '../../toolkit/color/colorMath'
import { type Rgba, white } from '../../toolkit/color/rgba'
import { wordsOf } from '../../toolkit/text/words'
import { isAttachmentLink } from '../../toolkit/vocabulary/topicContent/links'
import { LOADING_INDICATOR_IMAGE } from '../engine/instruments'
import { makeLazyPropertyRecord, type PropertyRules } from '../extensions/lazyPropertyRecord'
import type { RunContext } from '../figures/runContext'
import type { ArrangeableEntry, SheetViewAttributes } from '../figures/sheetFigure'
import { STYLE_CASCADE_SOURCES } from '../style/styleCascade'
import { colorOf, numberOf } from '../style/styleValues'
import { watermarkTextOf } from './sheetDecorations'

export function computeSheetViewAttributes(context: RunContext): SheetViewAttributes {
  return makeLazyPropertyRecord(context, 'viewAttributes', rules, context.extensions.sheetExtensions?.viewAttributes)
}

const rules: PropertyRules<RunContext, 'viewAttributes', SheetViewAttributes> = {
  globalFontFamily: ({ sheetFigure }) => sheetFigure.modelAttributes.themeStyles.get('global')?.fontFamily ?? null,
  globalLineWidth: ({ sheetFigure }) =>
    numberOf(sheetFigure.modelAttributes.themeStyles.get('global')?.lineWidth ?? null),
  fallbackTheme: () => new Map(),
  mapBackgroundColor: ({ sheetFigure }) => colorOf(sheetFigure.computedStyle.fillColor),
  mapBlendedBackgroundColor: ({ sheetFigure }) => colorOf(sheetFigure.computedStyle.blendedFillColor),
  watermarkImageSource: ({ sheetFigure, instruments }) => {
    const { watermark } = sheetFigure.modelAttributes
    const source = watermark?.kind === 'image' ? (watermark.src ?? '').trim() : ''
    // A watermark of another kind, one without a source and one of mere blanks all end here.
    if (source === '') return null
    // Only links to attachments have to be loaded through the instruments; other sources are used
    // as they stand.
    if (!isAttachmentLink(source)) return source
    const loaded = instruments.sourceForImage(source)
    // While the image is loading there is no watermark, as the loading indicator would otherwise
    // be drawn in its place.
    return loaded === LOADING_INDICATOR_IMAGE ? null : loaded
  },
  watermarkTextMetrics: ({ sheetFigure, viewAttributes, instruments }) => {
    const watermark = watermarkTextOf(sheetFigure.modelAttributes.watermark, viewAttributes.globalFontFamily)
    if (!watermark) return null
    // The text is measured as a single unwrapped line at the origin, so the metrics say nothing
    // about where it will be drawn.
    return instruments.measureText({
      id: 'canvas-watermark',
      type: 'text',
      x: 0,
      y: 0,
      content: [{ text: watermark.text }],
      fontFamily: [watermark.fontFamily],
      fontSize: watermark.fontSize,
      fontWeight: watermark.fontWeight,
      lineWrap: 'nowrap',
    })
  },
  multiBranchColors: ({ sheetFigure }) => colorsOf(sheetFigure.computedStyle.multiLineColors),
  candidateBranchColors: ({ sheetFigure }) => colorsOf(sheetFigure.computedStyle.colorList),
  candidateColors: candidateColorsOf,
  isMainBranchLineTapered: ({ sheetFigure }) => sheetFigure.computedStyle.lineTapered === 'tapered',
  allowsTopicOverlapping: ({ sheetFigure }) => sheetFigure.modelAttributes.topicOverlapping === 'overlap',
  allowsMainTopicFreePositioning: ({ sheetFigure }) => sheetFigure.modelAttributes.topicPositioning === 'free',
  allowsFloatingTopicFreeDragging: ({ sheetFigure }) =>
    sheetFigure.modelAttributes.floatingTopicFlexibility === 'flexible',
  isCompactLayoutEnabled: ({ sheetFigure }) => sheetFigure.modelAttributes.compactLayoutLevel === 'Second',
  // An unset value counts as 'block' here, so tasks are displayed by default, whereas notes in the
  // next rule need an explicit 'block'.
  topicTasksDisplayInTopicEnabled: ({ sheetFigure }) =>
    (sheetFigure.modelAttributes.topicTasksDisplay ?? 'block') === 'block',
  topicNotesDisplayInTopicEnabled: ({ sheetFigure }) => sheetFigure.modelAttributes.topicNotesDisplay === 'block',
  topicTasksCreatorDisplayInTopicEnabled: ({ sheetFigure }) =>
    sheetFigure.modelAttributes.topicTasksCreatorVisibility === 'visible',
  cjkFontFamily: ({ sheetFigure }) => sheetFigure.computedStyle.cjkFontFamily,
  floatingTopicAutoColorEnabled: ({ sheetFigure }) =>
    sheetFigure.modelAttributes.floatingTopicAutoColor === 'follow-color-theme',
  relationshipAutoColorEnabled: ({ sheetFigure }) =>
    sheetFigure.modelAttributes.relationshipAutoColor === 'follow-target-topic',
  isLegendVisible: ({ sheetFigure }) => sheetFigure.modelAttributes.legendVisibility === 'visible',
  originalSheetAppearance: ({ sheetFigure }) => {
    const levels = sheetFigure.styleCascade.fillColor
    // The first source that holds a value decides, even if that value is no color; the result is
    // then white and later sources aren't tried.
    const ownLevel = STYLE_CASCADE_SOURCES.find(source => levels[source] !== null)
    const fillColor = (ownLevel && colorOf(levels[ownLevel])) ?? white()
    // Lightness above 40 is light: the grey #808080 has about 50 and is light, #333333 has 20 and
    // is dark.
    return rgbToHsl(fillColor).l > 40 ? 'light' : 'dark'
  },
  // Anything but 'auto', null included, means manual.
  labelSortOrder: ({ sheetFigure }) => (sheetFigure.modelAttributes.labelSortOrder === 'auto' ? 'auto' : 'manual'),
  arrangeableRenderOrder: ({ sheetFigure, input }) =>
    sheetFigure.modelAttributes.arrangeableLayerOrder.flatMap((id): readonly ArrangeableEntry[] => {
      const zone = input.sheet?.query({ id })?.asZone()
      // An id that doesn't lead to a zone is taken for a topic. A zone is followed directly by its
      // topics: the order t1, z1, with t2 and t3 in z1, becomes t1, z1, t2, t3.
      if (!zone) return [{ type: 'topic', id }]
      return [{ type: 'zone', id }, ...zone.associatedTopics.map(topicId => ({ type: 'topic' as const, id: topicId }))]
    }),
}

/** The colors of a list of hexadecimal texts; none at all when one of them is no color. */
function colorsOf(list: string | readonly string[]): readonly Rgba[] {
  // 'none' is removed before counting, so it doesn't spoil the list: '#ff0000 none' gives one
  // color, while '#ff0000 foo' gives no colors, as one of two words fails.
  const words = (typeof list === 'string' ? wordsOf(list) : list).filter(word => word !== 'none')
  const colors = compactMap(words, colorOf)
  return colors.length === words.length ? colors : []
}

/** The colors among which automatic colors are chosen: the user's own, else the theme's. */
function candidateColorsOf({ sheetFigure }: RunContext): readonly Rgba[] {
  const { userValue, defaultClassValue } = sheetFigure.styleCascade.multiLineColors
  // A user value with the same words as the theme's default isn't taken for a choice of the user,
  // so the color theme still gets its turn.
  if (userValue && userValue !== 'none' && !holdSameWords(userValue, defaultClassValue ?? ''))
    return colorsOf(userValue)
  const { colorThemeId } = sheetFigure.modelAttributes
  const colorsOfTheme = colorThemeId === null ? null : colorListOfColorTheme(colorThemeId)
  // A list found for the color theme ends the search, even if it can't be parsed and yields no
  // colors.
  if (colorsOfTheme) return colorsOf(colorsOfTheme)
  const listedColors = colorsOf(sheetFigure.computedStyle.colorList)
  if (listedColors.length > 0) return listedColors
  return defaultClassValue && defaultClassValue !== 'none' ? colorsOf(defaultClassValue) : []
}

/**
 * Order and repetition don't matter: 'a b b' and 'b a' hold the same words.
 */
function holdSameWords(a: string, b: string): boolean {
  const wordsOfA = new Set(wordsOf(a))
  const wordsOfB = new Set(wordsOf(b))
  return wordsOfA.size === wordsOfB.size && [...wordsOfA].every(word => wordsOfB.has(word))
}
