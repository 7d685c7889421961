import { deserializeColorTheme, type SerializedColorTheme } from '../serializedStyles'
import { generateSmartColorThemes } from '../smartColorThemes/smartColorThemes'
import type { ColorThemeName } from '../themeNames'
import type { ColorThemeRecord } from '../themeRecords'
import { CLASSIC_DESIGNS } from './classicDesigns'
import {
  CLASSIC_GROUP_NAMES,
  type ClassicGroupName,
  type ColorThemeGroupEntry,
  colorThemeGroupList,
} from './classicGroups'
import { makeColorFields, makeColorTheme } from './colorThemeWiring'
import { namedColorList } from './namedColorLists'
import { paletteColorsOf, SMART_COLOR_PALETTE_ORDER } from './palettes'

// Nothing is made before it is asked for: a classic theme alone, a palette's smart themes together.

const themesById = new Map<string, ColorThemeRecord>()
const idsOfPalettes = new Map<ColorThemeName, readonly string[]>()
/** Smart themes that were made for the list of their ids, but not asked for yet. */
const unreadThemes = new Map<string, SerializedColorTheme>()
const classicPlaces = new Map<string, ClassicPlace>()

interface ClassicPlace {
  readonly group: ClassicGroupName
  readonly index: number
  readonly entry: ColorThemeGroupEntry
}

/** Hidden themes are found too. The record belongs to the catalogue: hand out copies. */
export function builtinColorThemeById(id: string): ColorThemeRecord | null {
  const known = themesById.get(id)
  if (known) return known
  const made = smartThemeOf(id) ?? classicThemeOf(id)
  if (made === null) return null
  const theme = deserializeColorTheme(made)
  themesById.set(id, theme)
  return theme
}

function smartThemeOf(id: string): SerializedColorTheme | null {
  const palette = SMART_COLOR_PALETTE_ORDER.find(name => id.startsWith(`${name}-`))
  if (palette === undefined || !smartColorThemeIdsOf(palette).includes(id)) return null
  return unreadThemes.get(id) ?? null
}

/** The six smart themes of a palette, in the order in which they are offered. */
export function smartColorThemeIdsOf(palette: ColorThemeName): readonly string[] {
  const known = idsOfPalettes.get(palette)
  if (known) return known
  const { colorThemeList, idList } = generateSmartColorThemes({
    themeName: palette,
    colorList: paletteColorsOf(palette),
  })
  for (const theme of colorThemeList) {
    if (idList.includes(theme.id)) unreadThemes.set(theme.id, theme)
  }
  idsOfPalettes.set(palette, idList)
  return idList
}

function classicThemeOf(id: string): SerializedColorTheme | null {
  const place = classicPlaceOf(id)
  if (!place) return null
  const { group, index, entry } = place
  const { lists, wiring, colorsOf } = CLASSIC_DESIGNS[group]
  const base = lists.flatMap(namedColorList)[index] ?? ''
  const colors = colorsOf(base, index)
  return makeColorTheme({
    id,
    tags: entry.tags,
    hidden: entry.hidden ?? false,
    themeName: group,
    baseColor: base.toUpperCase(),
    fields: makeColorFields({
      ...colors,
      PRIMARY_COLOR_0: base,
      COLOR_LIST: `${colors.LIGHT_COLOR} ${colors.DARK_COLOR}`,
    }),
    wiring,
  })
}

function classicPlaceOf(id: string): ClassicPlace | undefined {
  if (classicPlaces.size === 0) {
    for (const group of CLASSIC_GROUP_NAMES) {
      for (const [index, entry] of colorThemeGroupList(group).entries()) {
        classicPlaces.set(entry.id, { group, index, entry })
      }
    }
  }
  return classicPlaces.get(id)
}
