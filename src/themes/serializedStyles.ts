import {
  CALLOUT_SHAPE_KEY,
  numericStyleKeys,
  shapeOfCalloutShape,
  styleFlagKeys,
  styleKeys,
} from '../document/content/styleKeys'
import { deepCopyJson } from '../document/repository/access'
import { type ColorThemeRecord, THEME_CLASS_KEYS, type ThemeClassKey, type ThemeClassStyle } from './themeRecords'

/** A class style as documents write it: "svg:fill" and the like to values. */
export interface SerializedClassStyle {
  readonly properties: Readonly<Record<string, unknown>>
}

export interface SerializedColorTheme extends Omit<ColorThemeRecord, 'theme' | 'deserialized'> {
  readonly theme: { readonly [Key in ThemeClassKey]?: SerializedClassStyle | ThemeClassStyle } & { readonly id: string }
}

/** A copy with all class styles in the flat form; those that have it already stay as they are. */
export function deserializeColorTheme(record: SerializedColorTheme): ColorThemeRecord {
  const copy = deepCopyJson(record)
  const styles: { [Key in ThemeClassKey]?: ThemeClassStyle } = {}
  for (const key of THEME_CLASS_KEYS) {
    const style = copy.theme[key]
    if (style) styles[key] = 'properties' in style ? (themeStyleFromProperties(style) ?? {}) : style
  }
  return { ...copy, theme: Object.assign(copy.theme, styles), deserialized: true }
}

/** The flat form of a class style; null for what has no properties. Fails where a value has the wrong type. */
export function themeStyleFromProperties(style: unknown): ThemeClassStyle | null {
  if (typeof style !== 'object' || style === null) return null
  const { properties } = recordOf(style)
  if (properties === undefined) return null
  const values = new Map(Object.entries(recordOf(properties)))
  const result: { -readonly [Key in keyof ThemeClassStyle]: ThemeClassStyle[Key] } = {}
  for (const [key, attribute] of styleKeys) {
    // Themes have no color behind their texts.
    if (attribute !== 'textBackgroundColor' && values.has(key)) result[attribute] = textOf(values.get(key), key)
  }
  if (values.has(CALLOUT_SHAPE_KEY)) {
    result.shapeClass = shapeOfCalloutShape(textOf(values.get(CALLOUT_SHAPE_KEY), CALLOUT_SHAPE_KEY))
  }
  for (const [key, attribute] of styleFlagKeys) {
    if (!values.has(key)) continue
    const value = values.get(key)
    if (typeof value !== 'boolean') throw new Error(`Not a boolean: ${JSON.stringify(value)}`)
    result[attribute] = value
  }
  return result
}

function recordOf(value: unknown): Readonly<Record<string, unknown>> {
  if (typeof value !== 'object' || value === null || Array.isArray(value)) {
    throw new Error(`Not a JSON object: ${JSON.stringify(value)}`)
  }
  return Object.fromEntries(Object.entries(value))
}

function textOf(value: unknown, key: string): string {
  if (typeof value === 'string') return value
  if (key === 'fo:font-weight' || (typeof value === 'number' && numericStyleKeys.has(key))) return String(value)
  throw new Error(`Not a JSON string: ${JSON.stringify(value)}`)
}
