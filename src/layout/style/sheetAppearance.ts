/*
 * Builds layout extensions that replace colors according to `input.sheetAppearance`, which is
 * either the name of an appearance or a color map object. For each style key there is a table of
 * variants, and withSheetAppearanceVariants picks one per run; a variant that gives nothing lets
 * the element's own value through `next()`. Many variants read computed fills, the sheet's above
 * all, so texts and lines are fitted to the fill already chosen for the appearance. Text colors
 * are applied twice, to the computed style and to the spans of the title, since spans can carry
 * colors of their own.
 */
import { rgba, white } from '../../toolkit/color/rgba'
import type { SheetAppearance } from '../../toolkit/vocabulary/sheetSettings'
import { TopicClass, TopicQuickStyleClass } from '../../toolkit/vocabulary/topicClass'
import { type ExtensionFunction, restrictToGroups } from '../extensions/extensionChain'
import type { LayoutExtensions, TopicExtensions } from '../extensions/layoutExtensions'
import type { RunContext } from '../figures/runContext'
import type { TitleTextSpan } from '../figures/titleText'
import type { TopicContext } from '../figures/topicContext'
import type { TopicComputedStyle } from '../figures/topicFigure'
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
import type { StyleValue } from './styleCascade'
import { colorOf } from './styleValues'

/**
 * The hex texts serve as style values, while the Rgba constants below go to view attributes that
 * hold a color object.
 */
const WHITE = '#FFFFFFFF'
const BLACK = '#000000FF'
const NEAR_BLACK = '#0D0D0D'
/**
 * The same color as NEAR_BLACK, as hexadecimal 0D is 13; change the two together.
 */
const NEAR_BLACK_COLOR = rgba(13, 13, 13)
const BLACK_COLOR = rgba(0, 0, 0)

/** Shows the sheet in the appearance that the input asks for, whatever colors its own styles give. */
export function makeSheetAppearanceExtensions(): LayoutExtensions {
  return {
    sheetExtensions: {
      computedStyle: {
        fillColor: withSheetAppearanceVariants(noExtension, {
          // Starts from the sheet's own fill, whereas the ultra and gray-scale variants never call
          // `next()` and so ignore it.
          light: (_context, next) => lightSheetFillOf(next()),
          dark: (_context, next) => darkSheetFillOf(next()),
          'ultra-light': () => WHITE,
          'ultra-dark': () => BLACK,
          'gray-scale': () => WHITE,
          // A map without a fill gives undefined here, and the sheet keeps its own.
          default: context => colorMapOf(context)?.map?.fillColor,
        }),
        multiLineColors: withSheetAppearanceVariants(noExtension, {
          // Takes the fill from the sheet's computed style, so the branch colors are matched to
          // that and not to the cascade value.
          light: ({ computedStyle }, next) => adaptMultiLineColors(next(), computedStyle.fillColor),
          dark: ({ computedStyle }, next) => adaptMultiLineColors(next(), computedStyle.fillColor),
          'ultra-light': () => 'none',
          'ultra-dark': () => 'none',
          // There is no 'gray-scale' entry, so the branch colors stay as they are; topic lines get
          // their near black from their own variant.
          default: context => colorMapOf(context)?.map?.multiLineColors,
        }),
      },
    },
    topicExtensions,
    relationshipExtensions: {
      computedStyle: {
        lineColor: adaptedLineColor(colorMap => colorMap.relationship?.lineColor),
        textColor: withSheetAppearanceVariants(
          ({ sheetFigure, computedStyle }) => ({
            readable: readableOn(sheetFigure.computedStyle.fillColor, computedStyle.textBackgroundColor),
          }),
          {
            // A relationship's title is judged against the sheet's fill, together with the title's
            // own background.
            light: ({ readable }) => readable,
            dark: ({ readable }) => readable,
            'ultra-light': () => BLACK,
            'ultra-dark': () => WHITE,
            'gray-scale': ({ readable }) => readable,
            default: context => colorMapOf(context)?.relationship?.textColor,
          },
        ),
      },
      viewAttributes: {
        attributedTitleText: withSheetAppearanceVariants(
          ({ sheetFigure, relationshipFigure: { computedStyle } }) => ({
            readable: readableOn(sheetFigure.computedStyle.fillColor, computedStyle.textBackgroundColor),
          }),
          {
            // Repeats the choice made for `textColor`, because a span's own color would otherwise
            // still show.
            light: ({ readable }, next) => withTitleColor(next(), readable),
            dark: ({ readable }, next) => withTitleColor(next(), readable),
            'ultra-light': (_context, next) => withTitleColor(next(), BLACK),
            'ultra-dark': (_context, next) => withTitleColor(next(), WHITE),
            'gray-scale': ({ readable }, next) => withTitleColor(next(), readable),
            default: (context, next) => withTitleColor(next(), colorMapOf(context)?.relationship?.textColor),
          },
        ),
      },
    },
    boundaryExtensions: {
      computedStyle: {
        lineColor: adaptedLineColor(colorMap => colorMap.boundary?.lineColor),
        fillColor: withSheetAppearanceVariants(noExtension, {
          light: adaptedToSheetFill,
          dark: adaptedToSheetFill,
          'ultra-light': () => BLACK,
          'ultra-dark': () => WHITE,
          'gray-scale': (_context, next) => grayscaleOf(next()),
          // Taken from the map as it is, without fitting it to the sheet's fill.
          default: context => colorMapOf(context)?.boundary?.fillColor,
        }),
        textColor: withSheetAppearanceVariants(
          ({ computedStyle }) => ({
            readable: readableOn(computedStyle.blendedLineColor, computedStyle.textBackgroundColor),
          }),
          {
            // The title is judged against the boundary's line color, not the sheet. That is why
            // the ultra variants are reversed: in 'ultra-light' the line is black and the text
            // white.
            light: ({ readable }) => readable,
            dark: ({ readable }) => readable,
            'ultra-light': () => WHITE,
            'ultra-dark': () => BLACK,
            'gray-scale': ({ readable }) => readable,
            default: context => colorMapOf(context)?.boundary?.textColor,
          },
        ),
      },
      viewAttributes: {
        attributedTitleText: withSheetAppearanceVariants(
          ({ boundaryFigure: { computedStyle } }) => ({
            readable: readableOn(computedStyle.blendedLineColor, computedStyle.textBackgroundColor),
          }),
          {
            // Must agree with the `textColor` variants above, or title spans and the computed
            // style would differ.
            light: ({ readable }, next) => withTitleColor(next(), readable),
            dark: ({ readable }, next) => withTitleColor(next(), readable),
            'ultra-light': (_context, next) => withTitleColor(next(), WHITE),
            'ultra-dark': (_context, next) => withTitleColor(next(), BLACK),
            'gray-scale': ({ readable }, next) => withTitleColor(next(), readable),
            default: (context, next) => withTitleColor(next(), colorMapOf(context)?.boundary?.textColor),
          },
        ),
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

const topicExtensions: TopicExtensions = {
  computedStyle: {
    lineColor: withSheetAppearanceVariants(noExtension, {
      light: adaptedTopicColor('lineColor'),
      dark: adaptedTopicColor('lineColor'),
      'ultra-light': () => BLACK,
      'ultra-dark': () => WHITE,
      'gray-scale': () => NEAR_BLACK,
      default: context => classColorsOf(context)?.lineColor,
    }),
    borderLineColor: withSheetAppearanceVariants(noExtension, {
      light: adaptedTopicColor('borderLineColor'),
      dark: adaptedTopicColor('borderLineColor'),
      'ultra-light': () => BLACK,
      'ultra-dark': () => WHITE,
      'gray-scale': grayTopicColor,
      // The border reads the map's `lineColor`, the same entry as the line, so both get one color.
      default: context => classColorsOf(context)?.lineColor,
    }),
    fillColor: withSheetAppearanceVariants(noExtension, {
      light: adaptedTopicColor('fillColor'),
      dark: adaptedTopicColor('fillColor'),
      'ultra-light': context => fillByClass(context, { strong: BLACK, medium: '#666666', weak: '#E6E6E6' }),
      'ultra-dark': context => fillByClass(context, { strong: WHITE, medium: '#B3B3B3', weak: '#262626' }),
      'gray-scale': grayTopicColor,
      default: context => classColorsOf(context)?.fillColor,
    }),
    // Uses the computed style handed in with the context, while the title below reads the one on
    // the topic figure. Both go through topicTextColorOf, so the same rules decide them.
    textColor: (context, next) => topicTextColorOf(context, context.computedStyle) ?? next(),
  },
  viewAttributes: {
    attributedTitleText: (context, next) =>
      withTitleColor(next(), topicTextColorOf(context, context.topicFigure.computedStyle)),
    labelBackgroundColor: onlyInGrayScale(white()),
    labelTextColor: onlyInGrayScale(BLACK_COLOR),
    labelBorderColor: onlyInGrayScale(NEAR_BLACK_COLOR),
    markerBorderLineColor: onlyInGrayScale(NEAR_BLACK_COLOR),
    imageViewBorderLineColor: withSheetAppearanceVariants(noExtension, {
      'ultra-light': () => BLACK_COLOR,
      'ultra-dark': () => white(),
      'gray-scale': () => NEAR_BLACK_COLOR,
    }),
  },
}

/** Per appearance what is used in place of the element's own value; nothing keeps that. `default` is for color maps. */
type AppearanceVariants<Context, Value> = {
  /**
   * An appearance may be left out, which has the same effect as a variant that returns null.
   */
  readonly [Name in SheetAppearance | 'default']?: (context: Context, next: () => Value) => Value | null | undefined
}

/** The extender adds to the context what the variants share. */
export function withSheetAppearanceVariants<Context extends Pick<RunContext, 'input'>, Value, Shared extends object>(
  extendContext: (context: Context, next: () => Value) => Shared,
  variants: AppearanceVariants<Context & Shared, Value>,
): ExtensionFunction<Context, Value> {
  // The group names come from the table's own keys, so a new variant needs no registration
  // elsewhere.
  return restrictToGroups<Context, Value, string | null>(variantNameOf, Object.keys(variants), (context, next) => {
    // With no appearance set the name is null and 'default' stands in. The default variants here
    // then find no color map and leave the value alone.
    const variant = variants[variantNameOf(context) ?? 'default']
    // The extender runs only if there is a variant, as the optional call skips its arguments
    // otherwise. `??` replaces just null and undefined, so an empty text from a variant would be
    // kept.
    return variant?.({ ...context, ...extendContext(context, next) }, next) ?? next()
  })
}

/** Null for a sheet as its theme has it. */
function variantNameOf({ input: { sheetAppearance } }: Pick<RunContext, 'input'>) {
  if (!sheetAppearance) return null
  // A color map has no name of its own, so any object counts as 'default'.
  return typeof sheetAppearance === 'string' ? sheetAppearance : 'default'
}

function noExtension(): object {
  return {}
}

function onlyInGrayScale<Context extends Pick<RunContext, 'input'>, Value>(
  value: Value,
): ExtensionFunction<Context, Value> {
  return withSheetAppearanceVariants<Context, Value, object>(noExtension, { 'gray-scale': () => value })
}

function colorMapOf({ input }: Pick<RunContext, 'input'>): SheetColorMap | null {
  const { sheetAppearance } = input
  // A null appearance also has the type 'object', but then null itself is returned, so callers
  // need to check for null only.
  return typeof sheetAppearance === 'object' ? sheetAppearance : null
}

function adaptedToSheetFill({ sheetFigure }: Pick<RunContext, 'sheetFigure'>, next: () => string): string {
  // Passes null where adaptedTopicColor passes the topic's cascade value.
  return adaptColorToSheetFill(null, next(), sheetFigure.computedStyle.fillColor)
}

/** For the lines of all elements but topics. */
function adaptedLineColor<Context extends Pick<RunContext, 'input' | 'sheetFigure'>>(
  colorIn: (colorMap: SheetColorMap) => StyleValue | undefined,
): ExtensionFunction<Context, string> {
  return withSheetAppearanceVariants<Context, string, object>(noExtension, {
    light: adaptedToSheetFill,
    dark: adaptedToSheetFill,
    'ultra-light': () => BLACK,
    'ultra-dark': () => WHITE,
    'gray-scale': () => NEAR_BLACK,
    default: context => {
      const colorMap = colorMapOf(context)
      // A missing map gives null and a missing entry undefined; either way the line keeps its own
      // color.
      return colorMap && colorIn(colorMap)
    },
  })
}

function adaptedTopicColor(
  key: 'lineColor' | 'borderLineColor' | 'fillColor',
): (context: TopicContext, next: () => string) => string {
  // The cascade value goes along with the color from `next()` because it can still be 'inherited',
  // which the computed color alone would not show.
  return ({ topicFigure, sheetFigure }, next) =>
    adaptColorToSheetFill(topicFigure.styleCascade[key].value, next(), sheetFigure.computedStyle.fillColor)
}

function grayTopicColor({ topicFigure, sheetFigure }: TopicContext, next: () => string): string {
  // The gray is derived from the color as overSheetFill returns it, and the topic's class is taken
  // into account only after that.
  const color = overSheetFill(next(), sheetFigure.computedStyle.fillColor)
  return grayscaleForStyleClass(color, topicFigure.modelAttributes.effectiveClass)
}

function fillByClass(
  { topicFigure }: TopicContext,
  fills: { readonly strong: string; readonly medium: string; readonly weak: string },
): string {
  const { effectiveClass, primaryClass } = topicFigure.modelAttributes
  // Comes first, so a callout marked VeryImportant still gets the medium fill: '#666666' in
  // 'ultra-light', not black.
  if (primaryClass === TopicClass.CalloutTopic) return fills.medium
  if (effectiveClass === TopicQuickStyleClass.VeryImportant) return fills.strong
  // Everything else is weak; in 'ultra-light' a topic of neither quick style gets '#E6E6E6'.
  return effectiveClass === TopicQuickStyleClass.Important ? fills.medium : fills.weak
}

/**
 * Both kinds are needed, since `effectiveClass` may hold a topic class or a quick style class.
 */
const COLORED_CLASSES: readonly (TopicClass | TopicQuickStyleClass)[] = [
  ...Object.values(TopicClass),
  ...Object.values(TopicQuickStyleClass),
]

function classColorsOf(context: TopicContext): SheetColorMap[TopicClass] | null {
  const { effectiveClass } = context.topicFigure.modelAttributes
  // The search also narrows the type to names that can index the map; a class found in neither
  // list gives null, and the topic keeps its colors.
  const coloredClass = COLORED_CLASSES.find(name => name === effectiveClass)
  return coloredClass ? colorMapOf(context)?.[coloredClass] : null
}

/** What the appearance makes of a topic's text; null keeps its own color. */
function topicTextColorOf(
  context: TopicContext,
  { fillPattern, blendedFillColor, textBackgroundColor }: TopicComputedStyle,
): string | null {
  const { sheetAppearance } = context.input
  if (!sheetAppearance) return null
  if (typeof sheetAppearance === 'object') {
    // The map's text color is used only on a topic with a fill; where the pattern is 'none' the
    // topic keeps its own.
    return fillPattern === 'none' ? null : (classColorsOf(context)?.textColor ?? null)
  }
  // Crossed-out text is a fixed gray in the two ultra appearances; in the other named ones it goes
  // on to the general rule below.
  if (context.topicFigure.modelAttributes.effectiveClass === TopicQuickStyleClass.CrossOut) {
    if (sheetAppearance === 'ultra-light') return '#CDCDCD'
    if (sheetAppearance === 'ultra-dark') return '#404040'
  }
  // Chosen by the topic's fill even in the ultra appearances, where fills range from strong to
  // weak and no single text color would suit them.
  return readableOn(blendedFillColor, textBackgroundColor)
}

function withTitleColor(spans: readonly TitleTextSpan[], color: string | null | undefined): readonly TitleTextSpan[] {
  const titleTextColor = colorOf(color)
  // Copies each span and overwrites any color it had. Without a color the same array is returned.
  return titleTextColor ? spans.map(span => ({ ...span, titleTextColor })) : spans
}
