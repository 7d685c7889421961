/*
 * Turns one theme into style extensions for the sheet, topics, relationships, boundaries and
 * summaries. Each kind of element gets a table with one entry per style key, and the entry looks
 * the key up by the classes of the element at hand. Where the theme has no value, the entry passes
 * the question on.
 */
import {
  BOUNDARY_STYLE_KEYS,
  RELATIONSHIP_STYLE_KEYS,
  SHEET_STYLE_KEYS,
  SUMMARY_STYLE_KEYS,
  TOPIC_STYLE_KEYS,
} from '../../toolkit/vocabulary/styleKeys'
import type { LayoutExtensions } from '../extensions/layoutExtensions'
import type { StyleCascadeExtension, StyleCascadeExtensionTable, StyleKey, ThemeStyles } from './styleCascade'

/** Puts a theme under the styles that the sheet itself has for its classes, and over the built-in ones. */
export function makeThemeStyleExtensions(theme: ThemeStyles): LayoutExtensions {
  return {
    sheetExtensions: {
      styleCascade: themedTable(theme, SHEET_STYLE_KEYS, context => context.sheetFigure.modelAttributes),
      viewAttributes: { fallbackTheme: () => theme },
    },
    topicExtensions: {
      styleCascade: themedTable(theme, TOPIC_STYLE_KEYS, context => context.topicFigure.modelAttributes),
    },
    relationshipExtensions: {
      styleCascade: themedTable(theme, RELATIONSHIP_STYLE_KEYS, context => context.relationshipFigure.modelAttributes),
    },
    boundaryExtensions: {
      styleCascade: themedTable(theme, BOUNDARY_STYLE_KEYS, context => context.boundaryFigure.modelAttributes),
    },
    summaryExtensions: {
      styleCascade: themedTable(theme, SUMMARY_STYLE_KEYS, context => context.summaryFigure.modelAttributes),
    },
  }
}

interface StyledElement {
  readonly classes: readonly string[]
  readonly primaryClass: string
}

function themedTable<Context, Key extends StyleKey>(
  theme: ThemeStyles,
  keys: readonly Key[],
  elementOf: (context: Context) => StyledElement,
): StyleCascadeExtensionTable<Context, Key> {
  const table: { [Name in Key]?: StyleCascadeExtension<Context> } = {}
  for (const key of keys) {
    // The lookup waits until a style is asked for, since the element is known only from the
    // context. Because of ??, next() runs for null but not for an empty string.
    table[key] = { preDefaultValue: (context, next) => themeValueFor(theme, elementOf(context), key) ?? next() }
  }
  return table
}

function themeValueFor(theme: ThemeStyles, { classes, primaryClass }: StyledElement, key: StyleKey): string | null {
  // The first class with a value wins, and primaryClass comes last. With classes a and b and a
  // value in b alone, b decides even if primaryClass has a value too.
  for (const name of classes) {
    const value = theme.get(name)?.[key]
    if (value !== undefined && value !== null) return value
  }
  return theme.get(primaryClass)?.[key] ?? null
}
