/*
 * Fills in colors that the style cascade reports as inherited, and hands every other case to
 * `next()`. A topic's fill is derived from its line color. A text color is chosen by contrast with
 * what lies behind the title, after the text background has been composited over it.
 * Relationships, boundaries and zones share one path for this, while topics add a rule for
 * unfilled central topics and candidates that depend on the branch. Nothing is kept between calls:
 * all inputs come from the context.
 */
import { getNormalizedColorThemeById } from '../../../themes/colorThemeLookup'
import {
  blendColors,
  contrastRatioBetween,
  hexToHsl,
  hslToHex,
  pickReadableTextColor,
  rgbaToHex8,
} from '../../../toolkit/color/colorMath'
import { blackColor, white } from '../../../toolkit/color/rgba'
import { TopicClass } from '../../../toolkit/vocabulary/topicClass'
import type { LayoutExtensions } from '../../extensions/layoutExtensions'
import type { ContextWithRecord } from '../../figures/runContext'
import type { SheetViewAttributes } from '../../figures/sheetFigure'
import type { TopicContext } from '../../figures/topicContext'
import type { TopicComputedStyle, TopicFigure } from '../../figures/topicFigure'
import { isCentralTopicFigure, isMainTopicFigure } from '../../queries/topicClasses'
import { isStyleValueInherited } from '../inheritedStyles'
import { hexColorOf, hexColorValueOf } from '../styleValues'

/** White first: of two readable colors the first is taken. */
export const DEFAULT_TEXT_COLORS: readonly string[] = [hexColorOf(white()), hexColorOf(blackColor())]

/** The text colors for a subtopic are dark shades of its branch color. */
const BRANCH_TEXT_LIGHTNESS = 20
/**
 * Replaces whatever alpha the blend yields, so the fill is translucent even under an opaque line
 * color.
 */
const BRANCH_FILL_ALPHA = 0.2
/**
 * The limit is inclusive: a ratio of exactly 3 keeps the color, 2.9 gives it up.
 */
const LEAST_CONTRAST_OF_CENTRAL_TITLE = 3

/** Chooses the colors of fills and texts that are "inherited", so that the texts can be read. */
export function makeAutomaticColorExtensions(): LayoutExtensions {
  return {
    topicExtensions: {
      computedStyle: {
        // A null answer means that no branch rule applies, and the fill then comes from `next()`
        // as if it were not inherited.
        fillColor: (context, next) =>
          isStyleValueInherited(context.topicFigure.styleCascade, 'fillColor')
            ? (inheritedFillColorOf(context) ?? next())
            : next(),
        // The rule for central topics must come first, because `readableTextColorOf` answers with
        // a color for every topic. For an inherited text color `next()` is therefore not reached.
        textColor: (context, next) =>
          isStyleValueInherited(context.topicFigure.styleCascade, 'textColor')
            ? (colorOfUnfilledCentralTopic(context) ?? readableTextColorOf(context))
            : next(),
      },
    },
    relationshipExtensions: {
      computedStyle: {
        // The title is judged against the fill of the sheet; boundaries and zones below use their
        // own blended line color instead.
        textColor: ({ sheetFigure, relationshipFigure, computedStyle }, next) =>
          isStyleValueInherited(relationshipFigure.styleCascade, 'textColor')
            ? readableColorOn(sheetFigure.computedStyle.blendedFillColor, computedStyle, sheetFigure.viewAttributes)
            : next(),
      },
    },
    boundaryExtensions: {
      computedStyle: {
        textColor: ({ sheetFigure, boundaryFigure, computedStyle }, next) =>
          isStyleValueInherited(boundaryFigure.styleCascade, 'textColor')
            ? readableColorOn(computedStyle.blendedLineColor, computedStyle, sheetFigure.viewAttributes)
            : next(),
      },
    },
    zoneExtensions: {
      computedStyle: {
        textColor: ({ sheetFigure, zoneFigure, computedStyle }, next) =>
          isStyleValueInherited(zoneFigure.styleCascade, 'textColor')
            ? readableColorOn(computedStyle.blendedLineColor, computedStyle, sheetFigure.viewAttributes)
            : next(),
      },
    },
  }
}

type ComputedStyleContext = ContextWithRecord<TopicContext, 'computedStyle', TopicComputedStyle>

/** Null for topics that don't follow the color of their branch. */
function inheritedFillColorOf({ topicFigure, sheetFigure, computedStyle }: ComputedStyleContext): string | null {
  const { lineColor } = computedStyle
  // Comes before the look at `multiBranchColors`, so a main topic gets the plain line color with
  // or without them.
  if (isMainTopicFigure(topicFigure)) return lineColor
  if (topicFigure.modelAttributes.primaryClass !== TopicClass.Subtopic) return null
  if (sheetFigure.viewAttributes.multiBranchColors.length === 0) return lineColor
  // The line color is first mixed with the sheet's fill, and only the result is made translucent.
  // If there is no blend, the null is passed on and the caller falls back to `next()`.
  const blended = blendColors(lineColor, sheetFigure.computedStyle.blendedFillColor)
  return blended && rgbaToHex8({ ...blended, a: BRANCH_FILL_ALPHA })
}

/** A central topic without fill has its title in the color that its fill would have, when that can be read. */
function colorOfUnfilledCentralTopic({ topicFigure, sheetFigure, computedStyle }: ComputedStyleContext): string | null {
  if (!isCentralTopicFigure(topicFigure) || computedStyle.fillPattern !== 'none') return null
  const { colorThemeId } = sheetFigure.modelAttributes
  // The class default of the cascade wins over the theme. A default of 'none' counts as no color,
  // so the theme is asked then too.
  const color =
    visibleColorOf(topicFigure.styleCascade.fillColor.defaultClassValue) ??
    visibleColorOf(colorThemeId && getNormalizedColorThemeById(colorThemeId)?.theme.centralTopic?.fillColor)
  if (color === null) return null
  // The topic has no fill of its own here, so the sheet's fill is what the title stands on.
  const backdrop = blendOverBackground(computedStyle.textBackgroundColor, sheetFigure.computedStyle.blendedFillColor)
  return contrastRatioBetween(color, backdrop) >= LEAST_CONTRAST_OF_CENTRAL_TITLE ? color : null
}

/**
 * Turns 'none' into null, so that `??` moves on to the next source instead of taking it for a
 * color.
 */
function visibleColorOf(value: string | null | undefined): string | null {
  return value === 'none' ? null : hexColorValueOf(value)
}

function readableTextColorOf({ topicFigure, sheetFigure, computedStyle }: ComputedStyleContext): string {
  return pickReadableTextColor(
    blendOverBackground(computedStyle.textBackgroundColor, textBackdropOf(topicFigure, computedStyle)),
    candidateTextColorsForTopic(topicFigure, computedStyle, sheetFigure.viewAttributes),
  )
}

/** For titles that are no topics'. */
function readableColorOn(
  backdrop: string,
  { textBackgroundColor }: { readonly textBackgroundColor: string },
  sheetColors: SheetTextColors,
): string {
  return pickReadableTextColor(
    blendOverBackground(textBackgroundColor, backdrop),
    candidateTextColorsOfSheet(sheetColors),
  )
}

/** What lies behind a topic's title: its fill, unless the title stands outside of the shape. */
export function textBackdropOf(
  { extendedAttributes }: Pick<TopicFigure, 'extendedAttributes'>,
  { backdropColor, blendedFillColor }: Pick<TopicComputedStyle, 'backdropColor' | 'blendedFillColor'>,
): string {
  return extendedAttributes.isNodeContentOutsideNodeShape ? backdropColor : blendedFillColor
}

/** The text background composited over the backdrop; the backdrop itself without one. */
export function blendOverBackground(textBackground: string | null | undefined, backdrop: string): string {
  if (!textBackground || textBackground === '#00000000') return backdrop
  const blended = blendColors(textBackground, backdrop)
  // Falls back to the backdrop when the two can't be blended, so callers get a color in every
  // case.
  return blended ? rgbaToHex8(blended) : backdrop
}

/** What the sheet adds to the choice of text colors. */
export type SheetTextColors = Pick<SheetViewAttributes, 'candidateColors' | 'multiBranchColors'>

export function candidateTextColorsOfSheet({ candidateColors }: SheetTextColors): readonly string[] {
  // An empty list means white and black; otherwise the sheet's order is kept, which matters
  // because the first readable color is taken.
  return candidateColors.length === 0 ? DEFAULT_TEXT_COLORS : candidateColors.map(color => hexColorOf(color))
}

export function candidateTextColorsForTopic(
  topicFigure: Pick<TopicFigure, 'modelAttributes'>,
  { lineColor }: Pick<TopicComputedStyle, 'lineColor'>,
  sheetColors: SheetTextColors,
): readonly string[] {
  if (sheetColors.multiBranchColors.length === 0) return candidateTextColorsOfSheet(sheetColors)
  // An inherited fill of a main topic is the line color itself, so the choice is between white and
  // black, not shades of that color.
  if (isMainTopicFigure(topicFigure)) return DEFAULT_TEXT_COLORS
  if (topicFigure.modelAttributes.primaryClass !== TopicClass.Subtopic) return candidateTextColorsOfSheet(sheetColors)
  // Only the lightness is replaced: a line color of hue 210, saturation 80 and lightness 60 gives
  // 210, 80 and 20. White stands first and wins where both can be read.
  return [hexColorOf(white()), hslToHex({ ...hexToHsl(lineColor), l: BRANCH_TEXT_LIGHTNESS })]
}
