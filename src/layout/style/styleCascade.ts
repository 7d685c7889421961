import type { StyleFields } from '../../document/repository/elements'
import { type ExtensionFunction, runExtensionChain } from '../extensions/extensionChain'

/** Takes the parent's value, or the automatic one. */
export const STYLE_VALUE_INHERITED = 'inherited'

/** The families in which a title is written when neither the user nor the theme names one. */
export const DEFAULT_FONT_FAMILY_LIST =
  'Lumenhand, sans-serif, Microsoft YaHei, PingFang SC, Microsoft JhengHei, Apple Color Emoji, Segoe UI Emoji, Segoe UI Symbol, Noto Color Emoji'

/** A style value as the document writes it, such as "12pt", "#ffffff" or "none"; null where a level has none. */
export type StyleValue = string | null

/** Style class name to style. The class "global" holds what counts for the whole sheet. */
export type ThemeStyles = ReadonlyMap<string, StyleFields>

/** Every style field that holds a text. */
export type StyleKey = {
  [Key in keyof StyleFields]-?: NonNullable<StyleFields[Key]> extends string ? Key : never
}[keyof StyleFields]

/** Where a style value can come from. The first of these that is set wins. */
export const STYLE_CASCADE_SOURCES = [
  'preUserValue',
  'userValue',
  'globalValue',
  'userClassValue',
  'preDefaultClassValue',
  'defaultClassValue',
  'preDefaultValue',
  'defaultValue',
] as const

export type StyleCascadeSource = (typeof STYLE_CASCADE_SOURCES)[number]

export type StyleCascadeLevel = StyleCascadeSource | 'value'

/** One style key's value on every level, and in `value` the one that counts. */
export type StyleLevels = Readonly<Record<StyleCascadeLevel, StyleValue>>

/** The levels of every style key of one element. */
export type StyleCascade<Key extends string = string> = Readonly<Record<Key, StyleLevels>>

/** Functions that wrap single levels of one style key. */
export type StyleCascadeExtension<Context> = {
  readonly [Level in StyleCascadeLevel]?: ExtensionFunction<Context, StyleValue>
}

export type StyleCascadeExtensionTable<Context, Key extends string = string> = {
  readonly [Name in Key]?: StyleCascadeExtension<Context>
}

export interface StyleSources<Key extends StyleKey> {
  readonly themeStyles: ThemeStyles
  /** The element's own style values. */
  readonly userAttributes: { readonly [Name in Key]?: StyleValue } | null
  readonly userClasses: readonly string[]
  /** From the most to the least specific. */
  readonly defaultClasses: readonly string[]
  readonly defaults: Readonly<Record<Key, string>>
}

/** Computes every level of every key in `defaults`, in its order. An empty text counts as a value. */
export function resolveStyleCascade<Key extends StyleKey, Context>(
  sources: StyleSources<Key>,
  context: Context,
  extensions: StyleCascadeExtensionTable<Context, Key> | undefined,
): StyleCascade<Key> {
  const { themeStyles, userAttributes, userClasses, defaultClasses, defaults } = sources
  const globalStyle = themeStyles.get('global')
  const userStyles = stylesOfClasses(themeStyles, userClasses)
  const defaultStyles = stylesOfClasses(themeStyles, defaultClasses)

  // A copy of the table has room for all members from the start, which makes it faster to fill and to read.
  const cascade: Record<string, StyleLevels | string> = { ...defaults }
  for (const key in defaults) {
    const levels: Record<StyleCascadeLevel, StyleValue> = {
      preUserValue: null,
      userValue: userAttributes?.[key] ?? null,
      globalValue: globalStyle?.[key] ?? null,
      userClassValue: firstValueOf(userStyles, key),
      preDefaultClassValue: null,
      defaultClassValue: firstValueOf(defaultStyles, key),
      preDefaultValue: null,
      defaultValue: defaults[key],
      value: null,
    }
    resolveLevels(levels, context, extensions?.[key])
    cascade[key] = levels
  }
  // Every member has been replaced by its levels.
  return cascade as StyleCascade<Key>
}

function resolveLevels<Context>(
  levels: Record<StyleCascadeLevel, StyleValue>,
  context: Context,
  extension: StyleCascadeExtension<Context> | undefined,
): void {
  if (!extension) {
    levels.value = firstSourceValue(levels)
    return
  }
  for (const source of STYLE_CASCADE_SOURCES) {
    const extend = extension[source]
    if (!extend) continue
    const own = levels[source]
    levels[source] = extend(context, () => own) ?? null
  }
  levels.value = runExtensionChain(context, () => firstSourceValue(levels), extension.value) ?? null
}

function firstSourceValue(levels: Readonly<Record<StyleCascadeSource, StyleValue>>): StyleValue {
  return (
    levels.preUserValue ??
    levels.userValue ??
    levels.globalValue ??
    levels.userClassValue ??
    levels.preDefaultClassValue ??
    levels.defaultClassValue ??
    levels.preDefaultValue ??
    levels.defaultValue
  )
}

function stylesOfClasses(themeStyles: ThemeStyles, classes: readonly string[]): readonly StyleFields[] {
  const styles: StyleFields[] = []
  for (const name of classes) {
    const style = themeStyles.get(name)
    if (style) styles.push(style)
  }
  return styles
}

function firstValueOf(styles: readonly StyleFields[], key: StyleKey): StyleValue {
  for (const style of styles) {
    const value = style[key]
    if (value !== undefined && value !== null) return value
  }
  return null
}
