import { isStructurallyEqual } from '../../document/equality'
import { pickReadableTextColor } from '../../toolkit/color/colorMath'
import type { Rgba } from '../../toolkit/color/rgba'
import type { LayoutExtensions } from '../extensions/layoutExtensions'
import type { RunContext } from '../figures/runContext'
import type { TitleTextSpan } from '../figures/titleText'
import type { TopicFigure } from '../figures/topicFigure'
import {
  blendOverBackground,
  candidateTextColorsForTopic,
  candidateTextColorsOfSheet,
  textBackdropOf,
} from './automaticColors'
import { isStyleValueInherited } from './inheritedStyles'
import { colorOf, hexColorOf } from './styleValues'

/** What a word of a title with a background of its own must stand out from. */
export interface ContrastSource {
  /** The background of the whole title. */
  readonly textBackgroundColor: string
  readonly backdropColor: string
  readonly candidates: readonly string[]
}

/** Gives the colored words of a title a text color that can be read, while the title's own color is automatic. */
export function makeReadableTitleColorExtensions(): LayoutExtensions {
  return {
    topicExtensions: {
      viewAttributes: {
        attributedTitleText: (context, next) => withReadableColors(next(), contrastSourceOfTopic(context)),
      },
    },
    boundaryExtensions: {
      viewAttributes: {
        attributedTitleText: ({ boundaryFigure, sheetFigure }, next) =>
          withReadableColors(next(), contrastSourceOfFrame(boundaryFigure, { sheetFigure })),
      },
    },
    zoneExtensions: {
      viewAttributes: {
        attributedTitleText: ({ zoneFigure, sheetFigure }, next) =>
          withReadableColors(next(), contrastSourceOfFrame(zoneFigure, { sheetFigure })),
      },
    },
    relationshipExtensions: {
      viewAttributes: {
        attributedTitleText: ({ relationshipFigure, sheetFigure }, next) =>
          withReadableColors(next(), contrastSourceOfRelationship(relationshipFigure, { sheetFigure })),
      },
    },
  }
}

type TitledFigure<Computed extends string> = {
  readonly styleCascade: { readonly textColor: { readonly value: string | null } }
  readonly computedStyle: Readonly<Record<Computed | 'textBackgroundColor', string>>
}

/** These answer null while the element has a text color of its own. */
export function contrastSourceOfTopic({
  topicFigure,
  sheetFigure,
}: Pick<RunContext, 'sheetFigure'> & {
  readonly topicFigure: Pick<TopicFigure, 'modelAttributes' | 'extendedAttributes' | 'styleCascade' | 'computedStyle'>
}): ContrastSource | null {
  const { styleCascade, computedStyle } = topicFigure
  if (!isStyleValueInherited(styleCascade, 'textColor')) return null
  return {
    textBackgroundColor: computedStyle.textBackgroundColor,
    backdropColor: textBackdropOf(topicFigure, computedStyle),
    candidates: candidateTextColorsForTopic({ topicFigure, sheetFigure }, computedStyle),
  }
}

/** Of a boundary or a zone, whose title stands on the color of its line. */
export function contrastSourceOfFrame(
  { styleCascade, computedStyle }: TitledFigure<'blendedLineColor'>,
  context: Pick<RunContext, 'sheetFigure'>,
): ContrastSource | null {
  if (styleCascade.textColor.value !== 'inherited') return null
  return {
    textBackgroundColor: computedStyle.textBackgroundColor,
    backdropColor: computedStyle.blendedLineColor,
    candidates: candidateTextColorsOfSheet(context),
  }
}

export function contrastSourceOfRelationship(
  { styleCascade, computedStyle }: TitledFigure<never>,
  context: Pick<RunContext, 'sheetFigure'>,
): ContrastSource | null {
  if (styleCascade.textColor.value !== 'inherited') return null
  return {
    textBackgroundColor: computedStyle.textBackgroundColor,
    backdropColor: context.sheetFigure.computedStyle.blendedFillColor,
    candidates: candidateTextColorsOfSheet(context),
  }
}

export interface ReadableTextColor {
  readonly backgroundColor: Rgba
  readonly textColor: Rgba
}

/** The distinct backgrounds within a title that need a text color, each with the one that can be read on it. */
export function readableColorsForTextBackgrounds(
  spans: readonly TitleTextSpan[],
  source: ContrastSource | null,
): readonly ReadableTextColor[] {
  const colors: ReadableTextColor[] = []
  if (!source) return colors
  for (const span of spans) {
    const backgroundColor = backgroundToReadOn(span, source)
    if (!backgroundColor || colors.some(color => isStructurallyEqual(color.backgroundColor, backgroundColor))) continue
    const textColor = readableColorOn(backgroundColor, source)
    if (textColor) colors.push({ backgroundColor, textColor })
  }
  return colors
}

function withReadableColors(spans: readonly TitleTextSpan[], source: ContrastSource | null): readonly TitleTextSpan[] {
  if (!source || !spans.some(span => backgroundToReadOn(span, source))) return spans
  return spans.map(span => {
    const background = backgroundToReadOn(span, source)
    const titleTextColor = background && readableColorOn(background, source)
    return titleTextColor ? { ...span, titleTextColor } : span
  })
}

/** Null for a span that has a text color, or no background that sets it apart from the title around it. */
function backgroundToReadOn(
  { titleTextColor, titleTextBackgroundColor }: TitleTextSpan,
  { textBackgroundColor }: ContrastSource,
): Rgba | null {
  if (!titleTextBackgroundColor || titleTextColor) return null
  const isSetApart = titleTextBackgroundColor.a > 0 || (colorOf(textBackgroundColor)?.a ?? 0) > 0
  return isSetApart ? titleTextBackgroundColor : null
}

function readableColorOn(background: Rgba, { backdropColor, candidates }: ContrastSource): Rgba | null {
  return colorOf(pickReadableTextColor(blendOverBackground(hexColorOf(background), backdropColor), candidates))
}
