import type { StyleFields } from '../../document/repository/elements'
import { type ExtensionFunction, runExtensionChain, tableForGroupsOf } from '../extensions/extensionChain'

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
  const { userAttributes, defaults } = sources
  const { levelsByKey, latestByKey } = classLevelsOf(sources)
  const cascade: Record<string, StyleLevels> = { ...levelsByKey }
  const wrappings = extensions && wrappingsOf(tableForGroupsOf(extensions, context))
  for (const key in defaults) {
    const userValue = userAttributes?.[key] ?? null
    const extension = wrappings?.get(key)
    if (userValue === null && !extension) continue
    const levels: Record<StyleCascadeLevel, StyleValue> = { ...levelsByKey[key], userValue }
    resolveLevels(levels, context, extension)
    const latest = latestByKey[key]
    if (latest && areSameLevels(latest, levels)) cascade[key] = latest
    else {
      cascade[key] = levels
      latestByKey[key] = levels
    }
  }
  // It has the members of `levelsByKey`.
  return cascade as StyleCascade<Key>
}

/** What elements of the same classes have in common: most of them have no style of their own, and share all levels. */
interface ClassLevels<Key extends string> {
  readonly levelsByKey: StyleCascade<Key>
  /** The levels of the latest element for which they differed. */
  readonly latestByKey: { [Name in Key]?: StyleLevels }
}

const classLevels = new WeakMap<ThemeStyles, WeakMap<object, Map<string, unknown>>>()

function classLevelsOf<Key extends StyleKey>(sources: StyleSources<Key>): ClassLevels<Key> {
  const { themeStyles, userClasses, defaultClasses, defaults } = sources
  let byDefaults = classLevels.get(themeStyles)
  if (!byDefaults) {
    byDefaults = new WeakMap()
    classLevels.set(themeStyles, byDefaults)
  }
  let byClasses = byDefaults.get(defaults)
  if (!byClasses) {
    byClasses = new Map()
    byDefaults.set(defaults, byClasses)
  }
  const names = JSON.stringify([userClasses, defaultClasses])
  // Kept under the very table of defaults, and so for its keys.
  const known = byClasses.get(names) as ClassLevels<Key> | undefined
  if (known) return known
  const made: ClassLevels<Key> = { levelsByKey: makeClassLevels(sources), latestByKey: {} }
  byClasses.set(names, made)
  return made
}

function makeClassLevels<Key extends StyleKey>(sources: StyleSources<Key>): StyleCascade<Key> {
  const { themeStyles, userClasses, defaultClasses, defaults } = sources
  const globalStyle = themeStyles.get('global')
  const userStyles = stylesOfClasses(themeStyles, userClasses)
  const defaultStyles = stylesOfClasses(themeStyles, defaultClasses)
  const cascade: { [Name in Key]?: StyleLevels } = {}
  for (const key in defaults) {
    const levels: Record<StyleCascadeLevel, StyleValue> = {
      preUserValue: null,
      userValue: null,
      globalValue: globalStyle?.[key] ?? null,
      userClassValue: firstValueOf(userStyles, key),
      preDefaultClassValue: null,
      defaultClassValue: firstValueOf(defaultStyles, key),
      preDefaultValue: null,
      defaultValue: defaults[key],
      value: null,
    }
    levels.value = firstSourceValue(levels)
    cascade[key] = levels
  }
  // The loop has been through every key.
  return cascade as StyleCascade<Key>
}

function areSameLevels(a: StyleLevels, b: StyleLevels): boolean {
  for (const source of STYLE_CASCADE_SOURCES) if (a[source] !== b[source]) return false
  return a.value === b.value
}

function resolveLevels<Context>(
  levels: Record<StyleCascadeLevel, StyleValue>,
  context: Context,
  wrapping: StyleWrapping<Context> | undefined,
): void {
  if (wrapping) {
    for (const { source, extend } of wrapping.sources) {
      levels[source] = extend(context, () => levels[source]) ?? null
    }
  }
  levels.value = runExtensionChain(context, () => firstSourceValue(levels), wrapping?.value) ?? null
}

/** The functions of one style key, without the levels that none wraps. */
interface StyleWrapping<Context> {
  readonly sources: readonly {
    readonly source: StyleCascadeSource
    readonly extend: ExtensionFunction<Context, StyleValue>
  }[]
  readonly value: ExtensionFunction<Context, StyleValue> | undefined
}

const wrappingsByTable = new WeakMap<object, ReadonlyMap<string, unknown>>()

function wrappingsOf<Context, Key extends string>(
  extensions: StyleCascadeExtensionTable<Context, Key>,
): ReadonlyMap<string, StyleWrapping<Context>> {
  // Kept under the very table, and so of its context.
  const known = wrappingsByTable.get(extensions) as ReadonlyMap<string, StyleWrapping<Context>> | undefined
  if (known) return known
  const wrappings = new Map<string, StyleWrapping<Context>>()
  for (const [key, extension] of Object.entries<StyleCascadeExtension<Context> | undefined>(extensions)) {
    if (!extension) continue
    const sources = STYLE_CASCADE_SOURCES.flatMap(source => {
      const extend = extension[source]
      return extend ? [{ source, extend }] : []
    })
    if (sources.length > 0 || extension.value) wrappings.set(key, { sources, value: extension.value })
  }
  wrappingsByTable.set(extensions, wrappings)
  return wrappings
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
