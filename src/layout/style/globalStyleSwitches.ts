/*
 * Decides which elements ignore the line width and font family that are set for the whole sheet.
 * The extensions step in where a style cascade asks for its global value: null withholds it,
 * `next()` lets it through. Topics lose either value by a flag in the theme style of one of their
 * classes, and the other elements lose the font family in the same way. Relationships, boundaries
 * and summaries are never given the global line width.
 */
import type { LayoutExtensions } from '../extensions/layoutExtensions'
import type { ThemeStyles } from './styleCascade'

/** Flags in the style of a class: elements of the class don't follow the value that is set for the whole sheet. */
export const GlobalStyleSwitch = {
  LineWidth: 'globalLineWidthDisabled',
  FontFamily: 'globalFontFamilyDisabled',
} as const
/**
 * The union of the flag names themselves, so that a flag can index a theme style directly.
 */
export type GlobalStyleSwitch = (typeof GlobalStyleSwitch)[keyof typeof GlobalStyleSwitch]

/** Null for a style key that can't be set for the whole sheet. */
export function globalStyleSwitchFor(styleKey: string): GlobalStyleSwitch | null {
  // A new switch needs a case here as well as `globalValue` rules below. `fontSize`, for one,
  // gives null.
  if (styleKey === 'lineWidth') return GlobalStyleSwitch.LineWidth
  return styleKey === 'fontFamily' ? GlobalStyleSwitch.FontFamily : null
}

/** Keeps the sheet's line width and font family away from the elements that don't follow them. */
export function makeGlobalStyleSwitchExtensions(): LayoutExtensions {
  return {
    topicExtensions: {
      styleCascade: {
        lineWidth: {
          // Null removes only the global value; the topic's other style sources are not touched
          // here.
          globalValue: ({ sheetFigure, topicFigure }, next) =>
            isSwitchedOff(GlobalStyleSwitch.LineWidth, sheetFigure.modelAttributes, topicFigure.modelAttributes)
              ? null
              : next(),
        },
        fontFamily: {
          globalValue: ({ sheetFigure, topicFigure }, next) =>
            isSwitchedOff(GlobalStyleSwitch.FontFamily, sheetFigure.modelAttributes, topicFigure.modelAttributes)
              ? null
              : next(),
        },
      },
    },
    relationshipExtensions: {
      styleCascade: {
        lineWidth: { globalValue: () => null },
        fontFamily: {
          globalValue: ({ sheetFigure, relationshipFigure }, next) =>
            isSwitchedOff(GlobalStyleSwitch.FontFamily, sheetFigure.modelAttributes, relationshipFigure.modelAttributes)
              ? null
              : next(),
        },
      },
    },
    boundaryExtensions: {
      styleCascade: {
        lineWidth: { globalValue: () => null },
        fontFamily: {
          globalValue: ({ sheetFigure, boundaryFigure }, next) =>
            isSwitchedOff(GlobalStyleSwitch.FontFamily, sheetFigure.modelAttributes, boundaryFigure.modelAttributes)
              ? null
              : next(),
        },
      },
    },
    zoneExtensions: {
      styleCascade: {
        fontFamily: {
          globalValue: ({ sheetFigure, zoneFigure }, next) =>
            isSwitchedOff(GlobalStyleSwitch.FontFamily, sheetFigure.modelAttributes, zoneFigure.modelAttributes)
              ? null
              : next(),
        },
      },
    },
    summaryExtensions: { styleCascade: { lineWidth: { globalValue: () => null } } },
  }
}

/**
 * The part of an element's model that the flags are looked up by. The level class is optional, as
 * not every kind of element has one.
 */
interface ElementClasses {
  readonly classes: readonly string[]
  readonly levelClass?: string | null
  readonly primaryClass: string
}

function isSwitchedOff(
  flag: GlobalStyleSwitch,
  { themeStyles }: { readonly themeStyles: ThemeStyles },
  { classes, levelClass, primaryClass }: ElementClasses,
): boolean {
  // A class that the theme has no style for counts as not flagged.
  const hasFlag = (name: string): boolean => !!themeStyles.get(name)?.[flag]
  // One flagged class is enough, and no other class can undo it. An important topic whose primary
  // class is flagged stays switched off whatever its other classes say.
  return hasFlag(primaryClass) || (!!levelClass && hasFlag(levelClass)) || classes.some(hasFlag)
}
