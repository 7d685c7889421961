/*
 * Turns a palette into color themes and picks the few that are offered. Metadata is made first,
 * one record for each theme; each record then gets its color fields and a wiring that says which
 * field colors which part of the map. Themes with colored branches and plain ones are kept apart
 * until the choice is made, because the number of the former decides how many slots are left for
 * the latter. Rainbow and Dawn skip the choice and offer all their designed themes. Palettes of
 * users go the same way after their colors are normalized.
 */
import { randomId } from '../../basics/randomId'
import { contrastRatioBetween, hexStringToRgbObject, hexToHsl, toOpaqueHex } from '../../toolkit/color/colorMath'
import { wordsOf } from '../../toolkit/text/words'
import { type ColorWiring, makeColorTheme } from '../colorThemes/colorThemeWiring'
import { deserializeColorTheme, type SerializedColorTheme } from '../serializedStyles'
import { LineColorType } from '../themeNames'
import type { ColorThemeRecord } from '../themeRecords'
import { type DesignedTheme, dawnThemes, rainbowThemes } from './fixedPalettes'
import { themeColorsOf } from './themeColors'
import { type ColorThemeMetaData, multiLineThemesFor, type Palette, plainThemesFor } from './themeMetaData'

const OFFERED_THEMES = 6

export interface GeneratedColorThemes {
  readonly colorThemeList: readonly SerializedColorTheme[]
  /** The ids of at most six of the themes, in the order in which they are offered. */
  readonly idList: readonly string[]
}

/** The color themes of a palette of six colors: those with colored branches first. */
export function generateSmartColorThemes(
  palette: Palette,
  idFor: (id: string) => string = id => id,
): GeneratedColorThemes {
  if (palette.themeName === 'Rainbow') return designedThemes(rainbowThemes())
  if (palette.themeName === 'Dawn') return designedThemes(dawnThemes())
  const build = (metaData: ColorThemeMetaData): SerializedColorTheme =>
    generateSmartColorTheme({ metaData: { ...metaData, id: idFor(metaData.id) }, colors: {}, wiring: {} })
  // Colored branches need at least two colors, so a theme with one or none is dropped before the
  // choice.
  const multiLineThemes = multiLineThemesFor(palette)
    .map(build)
    .filter(theme => wordsOf(theme.colorFieldsMap.MULTI_LINE_COLORS).length > 1)
  const plainThemes = plainThemesFor(palette).map(build)
  return {
    colorThemeList: [...multiLineThemes, ...plainThemes],
    idList: offeredThemesOf(palette.colorList, multiLineThemes, plainThemes).map(theme => theme.id),
  }
}

function designedThemes(themes: readonly DesignedTheme[]): GeneratedColorThemes {
  return { colorThemeList: themes.map(generateSmartColorTheme), idList: themes.map(theme => theme.metaData.id) }
}

export interface GeneratedPalette extends Palette {
  readonly colorThemeList: readonly ColorThemeRecord[]
  readonly idList: readonly string[]
}

/** The themes of palettes that the user made. Their ids are new each time. */
export function generateSmartColorThemesFromPalettes(palettes: readonly Palette[]): readonly GeneratedPalette[] {
  return palettes.map(({ themeName, colorList }) => {
    // Colors after the sixth are ignored. '#f9423a' becomes '#F9423AFF' for the themes, while the
    // returned palette keeps the colors as the user gave them.
    const colors = colorList.slice(0, 6).map(color => toOpaqueHex(hexStringToRgbObject(color)).toUpperCase())
    // The ending is added while a theme is built, and idList is read from the built themes, so the
    // ids in both lists agree.
    const generated = generateSmartColorThemes({ themeName, colorList: colors }, id => `${id}-custom-${randomId()}`)
    return {
      themeName,
      colorList,
      colorThemeList: generated.colorThemeList.map(deserializeColorTheme),
      idList: generated.idList,
    }
  })
}

/**
 * The values are names of color fields, not colors, so one wiring serves the themes of many
 * palettes.
 */
const PLAIN_WIRING: ColorWiring = {
  map: { fill: 'PRIMARY_COLOR_0' },
  centralTopic: { fill: 'PRIMARY_COLOR_1', line: 'PRIMARY_COLOR_5' },
  mainTopic: { fill: 'PRIMARY_COLOR_2' },
  subTopic: { fill: 'PRIMARY_COLOR_3' },
  floatingTopic: { fill: 'SECONDARY_COLOR_1', border: 'SECONDARY_COLOR_1' },
  summaryTopic: { fill: 'PRIMARY_COLOR_2', border: 'PRIMARY_COLOR_2' },
  calloutTopic: { fill: 'PRIMARY_COLOR_2', border: 'PRIMARY_COLOR_2' },
  importantTopic: { fill: 'QUICK_COLOR_2', border: 'QUICK_COLOR_2' },
  minorTopic: { fill: 'QUICK_COLOR_1', border: 'QUICK_COLOR_1' },
  boundary: { fill: 'PRIMARY_COLOR_1', line: 'PRIMARY_COLOR_5' },
  zone: { fill: 'PRIMARY_COLOR_1', border: 'PRIMARY_COLOR_5' },
  summary: { line: 'PRIMARY_COLOR_5' },
  relationship: { line: 'PRIMARY_COLOR_5' },
}

/** Main topics and subtopics have the color of their branch. */
const MULTI_LINE_WIRING: ColorWiring = { ...PLAIN_WIRING, mainTopic: {}, subTopic: {} }

/**
 * What a designed theme brings comes last in both spreads and therefore wins over the computed
 * fields and the general wiring. With empty objects, as for other palettes, the general result
 * stands.
 */
function generateSmartColorTheme({ metaData, colors, wiring }: DesignedTheme): SerializedColorTheme {
  const hasColoredBranches = metaData.lineColorType === LineColorType.MULTI_LINE_COLORS
  return makeColorTheme({
    id: metaData.id,
    tags: [metaData.themeName, metaData.primaryColorType],
    hidden: false,
    themeName: metaData.themeName,
    baseColor: metaData.baseColor,
    fields: { ...themeColorsOf(metaData), ...colors },
    wiring: { ...(hasColoredBranches ? MULTI_LINE_WIRING : PLAIN_WIRING), ...wiring },
  })
}

/**
 * At most two themes with colored branches, then plain ones: one for each further color of the palette, and if these
 * don't suffice the plain ones on the backgrounds of the first, on white and on black.
 */
function offeredThemesOf(
  colorList: readonly string[],
  multiLineThemes: readonly SerializedColorTheme[],
  plainThemes: readonly SerializedColorTheme[],
): readonly SerializedColorTheme[] {
  // Energy has such themes on #FFFFFF and #0D0D0D, both in its palette, so its third one, on
  // #000000, is passed over.
  const ofPalette = multiLineThemes.filter(theme => colorList.includes(theme.baseColor)).slice(0, 2)
  const offBase = (base: string): readonly SerializedColorTheme[] =>
    multiLineThemes.filter(theme => theme.baseColor === base).slice(0, 1)
  // The first list that isn't empty is used, white before black. If all are empty, the six slots
  // go to plain themes.
  const multiLine = [ofPalette, offBase('#FFFFFF'), offBase('#000000')].find(themes => themes.length > 0) ?? []
  const usedBases = multiLine.map(theme => theme.baseColor)
  const slots = OFFERED_THEMES - multiLine.length
  // Sorted before picking, so that find takes the best placed of several themes with the same base
  // color.
  const sorted = sortedPlainThemes(plainThemes)

  // A set, because a later pass may meet a theme again. It keeps the order of picking, on which
  // the cut at the end relies.
  const picked = new Set<SerializedColorTheme>()
  // This pass may pick more themes than there are slots. With one colored theme and six other
  // colors, six picks compete for five slots, and the last color of the palette loses.
  for (const color of colorList) {
    if (usedBases.includes(color)) continue
    const theme = sorted.find(({ baseColor }) => baseColor.toUpperCase() === color.toUpperCase())
    if (theme) picked.add(theme)
  }
  // The colors skipped above get their plain themes only while slots remain.
  for (const base of usedBases) {
    for (const theme of sorted) if (theme.baseColor === base && picked.size < slots) picked.add(theme)
  }
  for (const base of ['#FFFFFF', '#000000']) {
    if (picked.size >= slots || [...picked].some(theme => theme.baseColor === base)) continue
    const theme = plainThemes.find(({ baseColor }) => baseColor === base)
    if (theme) picked.add(theme)
  }
  // The cut comes before the sorting; the other way round, light backgrounds could push out colors
  // that stand earlier in the palette.
  return [...multiLine, ...sortedPlainThemes([...picked].slice(0, slots))]
}

/** Light backgrounds first; on equal ones the topics that stand out more. */
function sortedPlainThemes(themes: readonly SerializedColorTheme[]): readonly SerializedColorTheme[] {
  const keyed = themes.map(theme => {
    const { PRIMARY_COLOR_0: map = '', PRIMARY_COLOR_1: central, PRIMARY_COLOR_2: main } = theme.colorFieldsMap
    return { theme, keys: [hexToHsl(map).l, contrastRatioBetween(map, central), contrastRatioBetween(map, main)] }
  })
  keyed.sort((a, b) => {
    // A later key counts only if all the earlier ones are equal.
    const index = a.keys.findIndex((key, at) => key !== b.keys[at])
    // The larger key goes first: a lightness of 100 against 50 gives -50, which puts the first
    // theme ahead. Themes with equal keys keep their order, as sort is stable.
    return index < 0 ? 0 : (b.keys[index] ?? 0) - (a.keys[index] ?? 0)
  })
  return keyed.map(({ theme }) => theme)
}
