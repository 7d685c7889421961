import { isStructurallyEqual } from '../../../basics/equality'
import { pickReadableTextColor } from '../../../toolkit/color/colorMath'
import type { Rgba } from '../../../toolkit/color/rgba'
import type { LayoutExtensions } from '../../extensions/layoutExtensions'
import type { TitleTextSpan } from '../../figures/titleText'
import type { TopicFigure } from '../../figures/topicFigure'
import { isStyleValueInherited } from '../inheritedStyles'
import type { StyleCascade } from '../styleCascade'
import { colorOf, hexColorOf } from '../styleValues'
import {
  blendOverBackground,
  candidateTextColorsForTopic,
  candidateTextColorsOfSheet,
  type SheetTextColors,
  textBackdropOf,
} from './automaticColors'

/** What the words of a title must stand out from. */
export interface TitleContrast {
  /** The background of the whole title. */
  readonly textBackgroundColor: string
  readonly backdropColor: string
  readonly candidates: readonly string[]
}

/** Asked only for titles that have words with a background of their own: few do. */
export type ContrastSource = () => TitleContrast

/** Gives the colored words of a title a text color that can be read, while the title's own color is automatic. */
export function makeReadableTitleColorExtensions(): LayoutExtensions {
  return {
    topicExtensions: {
      viewAttributes: {
        attributedTitleText: ({ topicFigure, sheetFigure }, next) =>
          withReadableColors(next(), contrastSourceForTopicText(topicFigure, sheetFigure.viewAttributes)),
      },
    },
    boundaryExtensions: {
      viewAttributes: {
        attributedTitleText: ({ boundaryFigure, sheetFigure }, next) =>
          withReadableColors(next(), contrastSourceForBoundaryText(boundaryFigure, sheetFigure.viewAttributes)),
      },
    },
    zoneExtensions: {
      viewAttributes: {
        attributedTitleText: ({ zoneFigure, sheetFigure }, next) =>
          withReadableColors(next(), contrastSourceForBoundaryText(zoneFigure, sheetFigure.viewAttributes)),
      },
    },
    relationshipExtensions: {
      viewAttributes: {
        attributedTitleText: ({ relationshipFigure, sheetFigure }, next) => {
          const { viewAttributes, computedStyle } = sheetFigure
          return withReadableColors(
            next(),
            contrastSourceForRelationshipText(relationshipFigure, viewAttributes, computedStyle.blendedFillColor),
          )
        },
      },
    },
  }
}

interface TitledFigure<Color extends string> {
  readonly styleCascade: StyleCascade<'textColor'>
  readonly computedStyle: Readonly<Record<Color | 'textBackgroundColor', string>>
}

/** These answer null for an element that has a text color of its own. */
export function contrastSourceForTopicText(
  topicFigure: Pick<TopicFigure, 'modelAttributes' | 'extendedAttributes' | 'styleCascade' | 'computedStyle'>,
  sheetColors: SheetTextColors,
): ContrastSource | null {
  const { styleCascade, computedStyle } = topicFigure
  if (!isStyleValueInherited(styleCascade, 'textColor')) return null
  return () => ({
    textBackgroundColor: computedStyle.textBackgroundColor,
    backdropColor: textBackdropOf(topicFigure, computedStyle),
    candidates: candidateTextColorsForTopic(topicFigure, computedStyle, sheetColors),
  })
}

/** For zones as well: the titles of both stand on the color of their line. */
export function contrastSourceForBoundaryText(
  figure: TitledFigure<'blendedLineColor'>,
  sheetColors: SheetTextColors,
): ContrastSource | null {
  return contrastSourceOn(figure.computedStyle.blendedLineColor, figure, sheetColors)
}

export function contrastSourceForRelationshipText(
  figure: TitledFigure<never>,
  sheetColors: SheetTextColors,
  backdropColor: string,
): ContrastSource | null {
  return contrastSourceOn(backdropColor, figure, sheetColors)
}

function contrastSourceOn(
  backdropColor: string,
  { styleCascade, computedStyle: { textBackgroundColor } }: TitledFigure<never>,
  sheetColors: SheetTextColors,
): ContrastSource | null {
  if (!isStyleValueInherited(styleCascade, 'textColor')) return null
  return () => ({ textBackgroundColor, backdropColor, candidates: candidateTextColorsOfSheet(sheetColors) })
}

export interface ReadableTextColor {
  readonly textBackgroundColor: Rgba
  readonly textColor: Rgba
}

/** The distinct backgrounds within a title that need a text color, each with the one that can be read on it. */
export function readableColorsForTextBackgrounds(
  spans: readonly TitleTextSpan[],
  source: ContrastSource | null,
): readonly ReadableTextColor[] {
  const contrast = contrastFor(spans, source)
  const colors: ReadableTextColor[] = []
  if (!contrast) return colors
  for (const span of spans) {
    const textBackgroundColor = span.titleTextBackgroundColor
    const textColor = readableColorFor(span, contrast)
    if (!textBackgroundColor || !textColor) continue
    const isKnown = colors.some(known => isStructurallyEqual(known.textBackgroundColor, textBackgroundColor))
    if (!isKnown) colors.push({ textBackgroundColor, textColor })
  }
  return colors
}

function withReadableColors(spans: readonly TitleTextSpan[], source: ContrastSource | null): readonly TitleTextSpan[] {
  const contrast = contrastFor(spans, source)
  if (!contrast) return spans
  return spans.map(span => {
    const titleTextColor = readableColorFor(span, contrast)
    return titleTextColor ? { ...span, titleTextColor } : span
  })
}

function contrastFor(spans: readonly TitleTextSpan[], source: ContrastSource | null): TitleContrast | null {
  return source && spans.some(span => span.titleTextBackgroundColor && !span.titleTextColor) ? source() : null
}

/** Null for a span that has a text color, or no background that sets it apart from the title around it. */
function readableColorFor(
  { titleTextColor, titleTextBackgroundColor }: TitleTextSpan,
  { textBackgroundColor, backdropColor, candidates }: TitleContrast,
): Rgba | null {
  if (!titleTextBackgroundColor || titleTextColor) return null
  const isSetApart = titleTextBackgroundColor.a > 0 || (colorOf(textBackgroundColor)?.a ?? 0) > 0
  if (!isSetApart) return null
  const background = blendOverBackground(hexColorOf(titleTextBackgroundColor), backdropColor)
  return colorOf(pickReadableTextColor(background, candidates))
}
