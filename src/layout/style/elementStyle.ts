import type { RunContext } from '../figures/runContext'
import {
  resolveStyleCascade,
  type StyleCascade,
  type StyleCascadeExtensionTable,
  type StyleKey,
  type StyleValue,
} from './styleCascade'
import {
  fontStyleOf,
  fontWeightOf,
  hexColorValueOf,
  nonZeroNumberTextOf,
  numberTextOf,
  textAlignOf,
  textDecorationOf,
  textTransformOf,
} from './styleValues'

// What elements have in common on the way from stored styles to computed ones.
// The table of an element's default values also says which style keys it has.

export type StyleDefaults<Key extends StyleKey> = Readonly<Record<Key, string>>

/** The element's own style values, absent ones replaced by null. */
export function storedStyleOf<Key extends StyleKey>(
  element: { readonly [Name in Key]?: string },
  defaults: StyleDefaults<Key>,
): Readonly<Record<Key, string | null>> {
  const style: Partial<Record<Key, string | null>> = {}
  for (const key in defaults) style[key] = element[key] ?? null
  // The loop has been through every key.
  return style as Record<Key, string | null>
}

/** The cascade of an element that has no default class but that of its kind. */
export function computeElementStyleCascade<Key extends StyleKey, Context extends Pick<RunContext, 'sheetFigure'>>(
  context: Context,
  modelAttributes: Readonly<Record<Key, StyleValue>> & {
    readonly classes: readonly string[]
    readonly primaryClass: string
  },
  defaults: StyleDefaults<Key>,
  extensions: StyleCascadeExtensionTable<Context, Key> | undefined,
): StyleCascade<Key> {
  return resolveStyleCascade(
    {
      themeStyles: context.sheetFigure.modelAttributes.themeStyles,
      userAttributes: modelAttributes,
      userClasses: modelAttributes.classes,
      defaultClasses: [modelAttributes.primaryClass],
      defaults,
    },
    context,
    extensions,
  )
}

/** Files may hold any number. Negative sizes can't be drawn, and enormous ones would keep the page busy for ever. */
export const LARGEST_DRAWN_SIZE = 10_000

const drawnSizeOf =
  (normalize: (value: StyleValue) => string | null) =>
  (value: StyleValue): string | null => {
    const text = normalize(value)
    return Number(text) >= 0 && Number(text) <= LARGEST_DRAWN_SIZE ? text : null
  }

/** Values of other keys are taken as they are. */
const NORMAL_FORMS: { readonly [Key in StyleKey]?: (value: StyleValue) => StyleValue } = {
  fillColor: hexColorValueOf,
  lineColor: hexColorValueOf,
  borderLineColor: hexColorValueOf,
  textColor: hexColorValueOf,
  textBackgroundColor: hexColorValueOf,
  fillOpacity: numberTextOf,
  lineWidth: drawnSizeOf(numberTextOf),
  borderLineWidth: drawnSizeOf(numberTextOf),
  fontSize: drawnSizeOf(nonZeroNumberTextOf),
  fontWeight: value => fontWeightOf(value)?.toString() ?? null,
  fontStyle: fontStyleOf,
  textTransform: textTransformOf,
  textDecoration: textDecorationOf,
  textAlign: textAlignOf,
}

/** For each key, the cascade's value in its normal form, or the default one's when the value has none. */
export function computedStyleRules<Context, Key extends StyleKey>(
  defaults: StyleDefaults<Key>,
  cascadeOf: (context: Context) => StyleCascade<Key>,
): { readonly [Name in Key]: (context: Context) => string } {
  const rules: { [Name in Key]?: (context: Context) => string } = {}
  for (const key in defaults) {
    const normalize = NORMAL_FORMS[key] ?? ((value: StyleValue) => value)
    rules[key] = context => {
      const { value, defaultValue } = cascadeOf(context)[key]
      return normalize(value) ?? normalize(defaultValue) ?? defaults[key]
    }
  }
  return rules as { [Name in Key]: (context: Context) => string }
}
