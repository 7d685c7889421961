/*
 * Builds one set of text properties for each kind of element that has a title. Within a set, most
 * go through `ofRuns`, which reads the attributes at the caret first and falls back to the
 * title's, and writes through the title text writer. Alignment and transform are properties of the
 * whole element and are closed while text is edited. The readers `faceOf` and `decorationOf` are
 * shared by reading and writing, so that a change starts from what is shown.
 */
import type { TitleViewAttributes } from '../../../layout/figures/titleText'
import { hexColorOf } from '../../../layout/style/styleValues'
import { type Rgba, rgba } from '../../../toolkit/color/rgba'
import type { FontFace } from '../../../toolkit/text/fonts'
import { FontStyle, FontWeight, TextAlignment, TextDecoration, TextTransform } from '../../../toolkit/text/textEnums'
import type { TextAttributes } from '../../../toolkit/text/textSpan'
import type { EditContext } from '../../context/editContext'
import { fontFamilyPropertyComputerOf } from '../kit/adaptors'
import { boundaries, type ElementKind, elementProperty, relationships, topics, zones } from '../kit/elementKinds'
import { makeObjectBasedPropertyComputer, makeValueCollector } from '../kit/propertyComputer'
import { isSize, pointSizeText } from '../kit/storedValues'
import {
  makeTitleTextAttributeWriter,
  type TextStyleOf,
  type TitleAttributes,
  type TitleOwner,
} from '../kit/titleTextWriter'

const ALIGNMENTS: readonly string[] = Object.values(TextAlignment)
const TRANSFORMS: readonly string[] = Object.values(TextTransform)
const TRANSPARENT = rgba(0, 0, 0, 0)

// How titles look. While one is edited, these show and change the text at the caret.

/** A structure or a crossed-out to-do may impose a topic's decoration. */
export const topicTitle = titleTextComputersOf(
  'topic',
  topics,
  figure => !figure.styleCascade.textDecoration.preUserValue,
)
/**
 * These three pass no decoration test, so `allowsDecoration` is undefined for their line-through
 * and underline.
 */
export const boundaryTitle = titleTextComputersOf('boundary', boundaries)
export const relationshipTitle = titleTextComputersOf('relationship', relationships)
export const zoneTitle = titleTextComputersOf('zone', zones)

/**
 * Follows whatever `titleTextComputersOf` returns, so a property added there is part of the type
 * without further work.
 */
export type TitleTextComputers = typeof boundaryTitle

/**
 * The view attributes are all that is asked of a figure, which lets the one function serve four
 * kinds.
 */
interface TitledFigure {
  readonly viewAttributes: TitleViewAttributes
}
interface BlockAttributes {
  readonly textAlign?: string | null
  readonly textTransform?: string | null
}

function titleTextComputersOf<Figure extends TitledFigure>(
  owner: TitleOwner,
  kind: ElementKind<Figure, TitleAttributes & BlockAttributes>,
  allowsDecoration?: (figure: Figure) => boolean,
) {
  /** `read` is given the attributes that the text has of its own, and those of the title around it. */
  const ofRuns = <Value>(
    read: (own: TextAttributes, title: TitleViewAttributes) => Value,
    styleOf: TextStyleOf<Figure, Value>,
    allowed?: (figure: Figure) => boolean,
  ) =>
    makeObjectBasedPropertyComputer(
      kind.selected,
      makeValueCollector((figure, _, { typingAttributes }) => read(typingAttributes ?? {}, figure.viewAttributes)),
      makeTitleTextAttributeWriter(owner, kind, styleOf, allowed),
    )

  // Both lines share one attribute, so each switch reads the whole decoration and writes the whole
  // of it back.
  const decoration = (part: DecorationPart) =>
    ofRuns(
      (own, title) => decorationOf(own, title).includes(part),
      (isOn, { viewAttributes }, own) => ({
        textDecoration: toggledTextDecoration(part, decorationOf(own, viewAttributes), isOn),
      }),
      allowsDecoration,
    )

  // The family is written each time, but weight and slant only where they differ from the current
  // face. Going from a regular face to the bold one of another family writes family and weight and
  // leaves `fontStyle` out.
  const fontAttributes = ofRuns(faceOf, ({ family, weight, italic }, { viewAttributes }, own) => {
    const current = faceOf(own, viewAttributes)
    return {
      fontFamily: family,
      ...(weight !== current.weight && { fontWeight: String(weight) }),
      ...(italic !== current.italic && { fontStyle: fontStyleOf(italic) }),
    }
  })

  // With no edit session the kind is undefined, which also differs from 'text-edit', so the
  // property is allowed.
  const outsideOfTyping = (_: Figure, { editSession }: EditContext) => editSession?.kind !== 'text-edit'

  // Bold is a threshold when read: semi-bold text already shows as bold. Writing knows two
  // weights, so switching it off gives regular, whatever weight was there. A size that fails
  // `isSize` gives null in place of attributes.
  return {
    textColor: ofRuns(
      (own, title): Rgba => own.textColor ?? title.titleTextColor,
      color => ({ textColor: hexColorOf(color) }),
    ),
    textBackgroundColor: ofRuns(
      (own, title): Rgba => own.textBackgroundColor ?? title.titleTextBackgroundColor ?? TRANSPARENT,
      color => ({ textBackgroundColor: hexColorOf(color) }),
    ),
    fontAttributes,
    fontFamily: fontFamilyPropertyComputerOf(fontAttributes),
    fontSize: ofRuns(
      (own, title) => own.fontSize ?? title.titleTextFontSize,
      size => (isSize(size) ? { fontSize: pointSizeText(size) } : null),
    ),
    fontBold: ofRuns(
      (own, title) => faceOf(own, title).weight >= FontWeight.SemiBold,
      isBold => ({ fontWeight: String(isBold ? FontWeight.Bold : FontWeight.Regular) }),
    ),
    fontItalic: ofRuns(
      (own, title) => faceOf(own, title).italic,
      isItalic => ({ fontStyle: fontStyleOf(isItalic) }),
    ),
    textAlign: elementProperty(kind, {
      value: ({ viewAttributes }): string => viewAttributes.titleTextAlign,
      write: textAlign => ({ textAlign }),
      allowed: outsideOfTyping,
      choices: () => ALIGNMENTS,
    }),
    textTransform: elementProperty(kind, {
      value: ({ viewAttributes }): string => viewAttributes.titleTextTransform,
      write: textTransform => ({ textTransform }),
      allowed: outsideOfTyping,
      choices: () => TRANSFORMS,
    }),
    lineThrough: decoration(TextDecoration.LineThrough),
    underline: decoration(TextDecoration.Underline),
  }
}

/**
 * Decides family, weight and slant separately, so text with just its own weight keeps the title's
 * family. Of a list of families the first one is taken.
 */
function faceOf(own: TextAttributes, title: TitleViewAttributes): FontFace {
  return {
    family: own.fontFamily?.[0] ?? title.titleTextFontFamily[0] ?? '',
    weight: own.fontWeight ?? title.titleTextFontWeight,
    italic: own.fontItalic ?? title.titleTextFontItalic,
  }
}

const fontStyleOf = (isItalic: boolean) => (isItalic ? FontStyle.Italic : FontStyle.Normal)

type DecorationPart = typeof TextDecoration.LineThrough | typeof TextDecoration.Underline

/**
 * `??` passes over a missing decoration only. Text that explicitly has none keeps that, even in an
 * underlined title.
 */
const decorationOf = (own: TextAttributes, title: TitleViewAttributes) =>
  own.textDecoration ?? title.titleTextDecoration

/** Switches one of the two lines, and leaves the other. */
function toggledTextDecoration(part: DecorationPart, current: TextDecoration, isOn: boolean): TextDecoration {
  const other = part === TextDecoration.Underline ? TextDecoration.LineThrough : TextDecoration.Underline
  // Switching underline off on text with both lines finds line-through as the other one and
  // returns it alone. Switching it on for struck-out text returns the combined value. This relies
  // on the combined value including each single one.
  if (current.includes(other)) return isOn ? TextDecoration.LineThroughAndUnderline : other
  // Reached when the other line is absent, so the result is this line alone or nothing.
  return isOn ? part : TextDecoration.None
}
