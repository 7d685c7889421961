import { deepCopyJson } from '../document/repository/access'
import { hexStringToRgbObject, rgbaToHex8 } from '../toolkit/color/colorMath'
import { wordsOf } from '../toolkit/text/words'
import { TopicQuickStyleClassNames } from '../toolkit/vocabulary/topicClass'
import { classicGroupPreviewColors } from './colorThemes/classicGroups'
import { builtinColorThemeById } from './colorThemes/colorThemes'
import { COLOR_THEME_NAMES, ColorThemeGroupName } from './themeNames'
import { type ColorThemeRecord, THEME_COLOR_KEYS, type ThemeClassKey, type ThemeClassStyle } from './themeRecords'

const ZONE_FILL_ALPHA = 0.2

/** A copy of the theme, complete as sheets take it over. Null for an id that no built-in theme has. */
export function getNormalizedColorThemeById(id: string): ColorThemeRecord | null {
  const record = builtinColorThemeById(id)
  return record && normalizeColorTheme(record)
}

/** Quick styles leave open what they would inherit, and zones let the map shine through. */
function normalizeColorTheme(record: ColorThemeRecord): ColorThemeRecord {
  const copy = deepCopyJson(record)
  const styles: { [Key in ThemeClassKey]?: ThemeClassStyle } = {}
  for (const name of TopicQuickStyleClassNames) {
    const style = copy.theme[name]
    const inherited = THEME_COLOR_KEYS.filter(key => style?.[key] === 'inherited')
    styles[name] = { ...style, ...Object.fromEntries(inherited.map(key => [key, null])) }
  }
  const { zone } = copy.theme
  if (zone?.fillColor) {
    const fillColor = rgbaToHex8({ ...hexStringToRgbObject(zone.fillColor), a: ZONE_FILL_ALPHA })
    styles.zone = { ...zone, fillColor }
  }
  return { ...copy, theme: { ...copy.theme, ...styles } }
}

/** Whether the theme was made from a palette. The classic group "Rainbow" has the name of one and counts as such. */
export function isSmartColorThemeId(id: string): boolean {
  const record = builtinColorThemeById(id)
  return record !== null && isPaletteName(record.themeName)
}

/** True for every built-in theme, those made from palettes included; false for an id that none has. */
export function isClassicColorThemeId(id: string): boolean {
  return builtinColorThemeById(id)?.isClassicColorTheme ?? false
}

/** The colors from which automatic text colors are chosen; null for an id that no built-in theme has. */
export function colorListOfColorTheme(id: string): readonly string[] | null {
  const record = builtinColorThemeById(id)
  if (record === null) return null
  const { themeName, theme } = record
  if (themeName === ColorThemeGroupName.RainBow) {
    return wordsOf(`${theme.centralTopic?.fillColor ?? ''} ${theme.map?.multiLineColors ?? ''}`)
  }
  if (isPaletteName(themeName)) return wordsOf(theme.map?.colorList ?? '')
  return [...classicGroupPreviewColors(themeName), '#ffffff', '#000000']
}

function isPaletteName(name: string): boolean {
  return COLOR_THEME_NAMES.some(paletteName => paletteName === name)
}
