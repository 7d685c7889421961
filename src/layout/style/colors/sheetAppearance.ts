/*
 * Overrides the colors of a sheet and its elements according to the input's `sheetAppearance`,
 * which is either the name of a preset or an object with a color map. Fills and lines go by tables
 * with one variant per preset and a `default` one for color maps; where the current appearance has
 * no variant, or the variant yields null, the value from `next()` stands. Text colors are worked
 * out from the computed styles, mostly to stand out from the fill or line beneath them. The same
 * text color is then written onto the spans of the title, so that both stages agree.
 */
import { rgba, white } from '../../../toolkit/color/rgba'
import type { SheetAppearance } from '../../../toolkit/vocabulary/sheetSettings'
import { TopicClass, TopicQuickStyleClass } from '../../../toolkit/vocabulary/topicClass'
import { type ExtensionFunction, restrictToGroups } from '../../extensions/extensionChain'
import type { LayoutExtensions, TopicExtensions } from '../../extensions/layoutExtensions'
import type { BoundaryComputedStyle } from '../../figures/boundaryFigure'
import type { BoundaryContext, RelationshipContext } from '../../figures/elementContexts'
import type { RelationshipComputedStyle } from '../../figures/relationshipFigure'
import type { RunContext } from '../../figures/runContext'
import type { TitleTextSpan } from '../../figures/titleText'
import type { TopicContext } from '../../figures/topicContext'
import type { TopicComputedStyle } from '../../figures/topicFigure'
import type { StyleValue } from '../styleCascade'
import { colorOf } from '../styleValues'
import {
  adaptColorToSheetFill,
  adaptMultiLineColors,
  darkSheetFillOf,
  grayscaleForStyleClass,
  grayscaleOf,
  lightSheetFillOf,
  overSheetFill,
  readableOn,
} from './sheetAppearanceColors'
import type { SheetColorMap } from './sheetColorMap'

/**
 * Computed styles hold colors as texts, view attributes as `Rgba` objects, so black and near-black
 * exist in both forms. The two forms must change together: hexadecimal `0D` is 13.
 */
const WHITE = '#FFFFFFFF'
const BLACK = '#000000FF'
const NEAR_BLACK = '#0D0D0D'
const NEAR_BLACK_COLOR = rgba(13, 13, 13)
const BLACK_COLOR = rgba(0, 0, 0)

/** Shows the sheet in the appearance that the input asks for, whatever colors its own styles give. */
export function makeSheetAppearanceExtensions(): LayoutExtensions {
  return {
    sheetExtensions: {
      computedStyle: {
        fillColor: withSheetAppearanceVariants({
          // Fills with a lightness above 40 are kept. Black, with lightness and saturation 0, is
          // mirrored to 100 and becomes white, while a dark blue of lightness 30 goes to 95.
          light: (_context, next) => lightSheetFillOf(next()),
          // The reverse of the light variant: lightness up to 40 is kept, white is mirrored to
          // black, and a fill of lightness 60 drops to 5.
          dark: (_context, next) => darkSheetFillOf(next()),
          'ultra-light': () => WHITE,
          'ultra-dark': () => BLACK,
          'gray-scale': () => WHITE,
          default: context => colorMapOf(context)?.map?.fillColor,
        }),
        multiLineColors: withSheetAppearanceVariants({
          // Judged against the computed fill, not the stored one, as the fill may itself have been
          // turned from dark to light. Each color of the list is tested alone, and those with
          // enough contrast stay.
          light: ({ computedStyle }, next) => adaptMultiLineColors(next(), computedStyle.fillColor),
          dark: ({ computedStyle }, next) => adaptMultiLineColors(next(), computedStyle.fillColor),
          'ultra-light': () => 'none',
          'ultra-dark': () => 'none',
          default: context => colorMapOf(context)?.map?.multiLineColors,
        }),
      },
    },
    topicExtensions,
    relationshipExtensions: {
      computedStyle: {
        lineColor: adaptedLineColor(colorMap => colorMap.relationship?.lineColor),
        // The computed style under construction is passed in here, whereas the title rule below
        // takes the finished one from the figure. Both go through one function and so can't
        // disagree.
        textColor: (context, next) => relationshipTextColorOf(context, context.computedStyle) ?? next(),
      },
      viewAttributes: {
        attributedTitleText: (context, next) =>
          withTitleColor(next(), relationshipTextColorOf(context, context.relationshipFigure.computedStyle)),
      },
    },
    boundaryExtensions: {
      computedStyle: {
        lineColor: adaptedLineColor(colorMap => colorMap.boundary?.lineColor),
        fillColor: withSheetAppearanceVariants({
          light: adaptedToSheetFill,
          dark: adaptedToSheetFill,
          'ultra-light': () => BLACK,
          'ultra-dark': () => WHITE,
          'gray-scale': (_context, next) => grayscaleOf(next()),
          // A map without a boundary fill gives undefined here, which leaves the boundary its own
          // fill.
          default: context => colorMapOf(context)?.boundary?.fillColor,
        }),
        textColor: (context, next) => boundaryTextColorOf(context, context.computedStyle) ?? next(),
      },
      viewAttributes: {
        attributedTitleText: (context, next) =>
          withTitleColor(next(), boundaryTextColorOf(context, context.boundaryFigure.computedStyle)),
      },
    },
    summaryExtensions: {
      computedStyle: { lineColor: adaptedLineColor(colorMap => colorMap.summary?.lineColor) },
    },
    legendExtensions: {
      viewAttributes: {
        itemTextColor: onlyInGrayScale(BLACK_COLOR),
        titleTextColor: onlyInGrayScale(BLACK_COLOR),
        backgroundColor: onlyInGrayScale(white()),
        borderLineColor: onlyInGrayScale(NEAR_BLACK_COLOR),
        separatorLineColor: onlyInGrayScale(NEAR_BLACK_COLOR),
        emptyContentDescriptionTextColor: onlyInGrayScale(BLACK_COLOR),
      },
    },
  }
}

/**
 * Built while the module loads, so the helpers it calls at once must stay hoisted `function`
 * declarations: as constants further down they would not be initialized yet. What only the
 * variants use, such as `COLORED_CLASSES`, is read later, when a color is asked for.
 */
const topicExtensions: TopicExtensions = {
  computedStyle: {
    lineColor: withSheetAppearanceVariants({
      light: adaptedTopicColor('lineColor'),
      dark: adaptedTopicColor('lineColor'),
      'ultra-light': () => BLACK,
      'ultra-dark': () => WHITE,
      'gray-scale': () => NEAR_BLACK,
      default: context => classColorsOf(context)?.lineColor,
    }),
    borderLineColor: withSheetAppearanceVariants({
      light: adaptedTopicColor('borderLineColor'),
      dark: adaptedTopicColor('borderLineColor'),
      'ultra-light': () => BLACK,
      'ultra-dark': () => WHITE,
      'gray-scale': grayTopicColor,
      // Color maps have no separate border color, so the border shares the line color of the
      // topic's class.
      default: context => classColorsOf(context)?.lineColor,
    }),
    fillColor: withSheetAppearanceVariants({
      light: adaptedTopicColor('fillColor'),
      dark: adaptedTopicColor('fillColor'),
      'ultra-light': context => fillByClass(context, { strong: BLACK, medium: '#666666', weak: '#E6E6E6' }),
      'ultra-dark': context => fillByClass(context, { strong: WHITE, medium: '#B3B3B3', weak: '#262626' }),
      'gray-scale': grayTopicColor,
      default: context => classColorsOf(context)?.fillColor,
    }),
    textColor: (context, next) => topicTextColorOf(context, context.computedStyle) ?? next(),
  },
  viewAttributes: {
    // Spans can carry a text color of their own, which a new computed color for the topic would
    // not replace.
    attributedTitleText: (context, next) =>
      withTitleColor(next(), topicTextColorOf(context, context.topicFigure.computedStyle)),
    labelBackgroundColor: onlyInGrayScale(white()),
    labelTextColor: onlyInGrayScale(BLACK_COLOR),
    labelBorderColor: onlyInGrayScale(NEAR_BLACK_COLOR),
    markerBorderLineColor: onlyInGrayScale(NEAR_BLACK_COLOR),
    imageViewBorderLineColor: withSheetAppearanceVariants({
      'ultra-light': () => BLACK_COLOR,
      'ultra-dark': () => white(),
      'gray-scale': () => NEAR_BLACK_COLOR,
    }),
  },
}

type StyledContext = Pick<RunContext, 'input' | 'sheetFigure'>

/** Per appearance what is used in place of the element's own value; nothing keeps that. `default` is for color maps. */
type AppearanceVariants<Context, Value> = {
  readonly [Name in SheetAppearance | 'default']?: (context: Context, next: () => Value) => Value | null | undefined
}

/**
 * Turns a table of variants into one extension function. The table's keys are also the groups it
 * is restricted to, so adding a variant needs no second registration.
 */
function withSheetAppearanceVariants<Context extends StyledContext, Value>(
  variants: AppearanceVariants<Context, Value>,
): ExtensionFunction<Context, Value> {
  return restrictToGroups<Context, Value, string | null>(variantNameOf, Object.keys(variants), (context, next) => {
    // Null and undefined both fall through to `next()`. A sheet without an appearance would be
    // harmless here too: it would select `default`, whose variants find no color map and give
    // nothing.
    const variant = variants[variantNameOf(context) ?? 'default']
    return variant?.(context, next) ?? next()
  })
}

/** Null for a sheet as its theme has it. */
function variantNameOf({ input: { sheetAppearance } }: StyledContext) {
  if (!sheetAppearance) return null
  return typeof sheetAppearance === 'string' ? sheetAppearance : 'default'
}

/**
 * The one `value` is handed out on every call, so the elements share the object and must not
 * change it.
 */
function onlyInGrayScale<Context extends StyledContext, Value>(value: Value): ExtensionFunction<Context, Value> {
  return withSheetAppearanceVariants({ 'gray-scale': () => value })
}

function colorMapOf({ input }: StyledContext): SheetColorMap | null {
  const { sheetAppearance } = input
  // A null appearance also has the type `object` and is returned as it is, which gives the null
  // wanted here.
  return typeof sheetAppearance === 'object' ? sheetAppearance : null
}

/**
 * Passing null as the cascade value means that the color never counts as inherited, so contrast
 * with the sheet alone decides. A white line on a white sheet has contrast 1, below the limit of
 * 1.5, and turns black.
 */
function adaptedToSheetFill({ sheetFigure }: StyledContext, next: () => string): string {
  return adaptColorToSheetFill(null, next(), sheetFigure.computedStyle.fillColor)
}

/** For the lines of all elements but topics. */
function adaptedLineColor<Context extends StyledContext>(
  colorIn: (colorMap: SheetColorMap) => StyleValue | undefined,
): ExtensionFunction<Context, string> {
  return withSheetAppearanceVariants({
    light: adaptedToSheetFill,
    dark: adaptedToSheetFill,
    'ultra-light': () => BLACK,
    'ultra-dark': () => WHITE,
    'gray-scale': () => NEAR_BLACK,
    default: context => {
      const colorMap = colorMapOf(context)
      return colorMap && colorIn(colorMap)
    },
  })
}

/**
 * Unlike the other elements, topics hand over their cascade value. An inherited color is thereby
 * left alone; adapting it again could mirror it back to what it was.
 */
function adaptedTopicColor(
  key: 'lineColor' | 'borderLineColor' | 'fillColor',
): (context: TopicContext, next: () => string) => string {
  return ({ topicFigure, sheetFigure }, next) =>
    adaptColorToSheetFill(topicFigure.styleCascade[key].value, next(), sheetFigure.computedStyle.fillColor)
}

/**
 * Blending comes first, so a half-transparent color is grayed as it looks on the sheet. A
 * lightness of 60 then becomes 10 for a very important topic, 30 for an important one and 36 for
 * others.
 */
function grayTopicColor({ topicFigure, sheetFigure }: TopicContext, next: () => string): string {
  const color = overSheetFill(next(), sheetFigure.computedStyle.fillColor)
  return grayscaleForStyleClass(color, topicFigure.modelAttributes.effectiveClass)
}

function fillByClass(
  { topicFigure }: TopicContext,
  fills: { readonly strong: string; readonly medium: string; readonly weak: string },
): string {
  const { effectiveClass, primaryClass } = topicFigure.modelAttributes
  // Must precede the tests of the effective class: a callout keeps the medium fill even when it is
  // marked very important.
  if (primaryClass === TopicClass.CalloutTopic) return fills.medium
  if (effectiveClass === TopicQuickStyleClass.VeryImportant) return fills.strong
  return effectiveClass === TopicQuickStyleClass.Important ? fills.medium : fills.weak
}

const COLORED_CLASSES: readonly (TopicClass | TopicQuickStyleClass)[] = [
  ...Object.values(TopicClass),
  ...Object.values(TopicQuickStyleClass),
]

/**
 * Only the effective class is looked up, with no fallback to the primary one. Searching the known
 * names first keeps a class outside both vocabularies from reaching entries of the map that aren't
 * topic colors, such as `map`.
 */
function classColorsOf(context: TopicContext): SheetColorMap[TopicClass] | null {
  const { effectiveClass } = context.topicFigure.modelAttributes
  const coloredClass = COLORED_CLASSES.find(name => name === effectiveClass)
  return coloredClass ? colorMapOf(context)?.[coloredClass] : null
}

// What the appearance makes of a text's color; null keeps its own.

function topicTextColorOf(
  context: TopicContext,
  { fillPattern, blendedFillColor, textBackgroundColor }: TopicComputedStyle,
): string | null {
  const { sheetAppearance } = context.input
  if (!sheetAppearance) return null
  if (typeof sheetAppearance === 'object') {
    // The map's text color is meant to go with a fill, so a topic without one keeps its own.
    return fillPattern === 'none' ? null : (classColorsOf(context)?.textColor ?? null)
  }
  // Crossed-out topics get a faint gray in the two ultra appearances only; in the others they go
  // on to the contrast rule below.
  if (context.topicFigure.modelAttributes.effectiveClass === TopicQuickStyleClass.CrossOut) {
    if (sheetAppearance === 'ultra-light') return '#CDCDCD'
    if (sheetAppearance === 'ultra-dark') return '#404040'
  }
  // The text's own background is laid over the fill before white or black is picked, so an opaque
  // one decides alone.
  return readableOn(blendedFillColor, textBackgroundColor)
}

function relationshipTextColorOf(
  { input: { sheetAppearance }, sheetFigure }: RelationshipContext,
  { textBackgroundColor }: Pick<RelationshipComputedStyle, 'textBackgroundColor'>,
): string | null {
  if (!sheetAppearance) return null
  if (typeof sheetAppearance === 'object') return sheetAppearance.relationship?.textColor ?? null
  if (sheetAppearance === 'ultra-light') return BLACK
  if (sheetAppearance === 'ultra-dark') return WHITE
  // A relationship has no fill, so its text is measured against the sheet's.
  return readableOn(sheetFigure.computedStyle.fillColor, textBackgroundColor)
}

/** The title stands on the boundary's line color, which is black or white itself in the ultra appearances. */
function boundaryTextColorOf(
  { input: { sheetAppearance } }: BoundaryContext,
  { blendedLineColor, textBackgroundColor }: BoundaryComputedStyle,
): string | null {
  if (!sheetAppearance) return null
  if (typeof sheetAppearance === 'object') return sheetAppearance.boundary?.textColor ?? null
  if (sheetAppearance === 'ultra-light') return WHITE
  if (sheetAppearance === 'ultra-dark') return BLACK
  return readableOn(blendedLineColor, textBackgroundColor)
}

/**
 * Replaces the color of every span, even one that had its own. Without a usable color the same
 * array is returned untouched.
 */
function withTitleColor(spans: readonly TitleTextSpan[], color: string | null | undefined): readonly TitleTextSpan[] {
  const titleTextColor = colorOf(color)
  return titleTextColor ? spans.map(span => ({ ...span, titleTextColor })) : spans
}
