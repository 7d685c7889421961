/*
 * Checks the built-in color themes on real catalogue data: one classic theme value by value, then
 * every listed theme for existence, and finally the contrast of texts on their fills. The pairs in
 * CLASSIC_THEMES feed both the existence test and the rows of the classic contrast test. Both
 * contrast tests measure through textContrast, which lays a fill over the map's color before it
 * picks a text color. Themes are made on first request, so these tests also run the code that
 * makes them.
 */
import { expect, test } from 'vitest'
import {
  blendColors,
  contrastRatioBetween,
  hexToHsl,
  hslToHex,
  pickReadableTextColor,
  rgbaToHex8,
} from '../../toolkit/color/colorMath'
import { colorListOfColorTheme } from '../colorThemeLookup'
import { TOPIC_THEME_CLASSES } from '../themeRecords'
import { CLASSIC_GROUP_NAMES, colorThemeGroupList } from './classicGroups'
import { builtinColorThemeById, smartColorThemeIdsOf } from './colorThemes'
import { SMART_COLOR_PALETTE_ORDER } from './palettes'

test('a stored theme', () => {
  // The base color is place 1 of the LightGrayish list, upper case in baseColor but as listed in
  // PRIMARY_COLOR_0. PRIMARY_COLOR_1 equals place 7 of that list, the opposite hue, and
  // QUICK_COLOR_2 place 7 of Dark.
  expect(builtinColorThemeById('a8a3a3f8-de6b-43c6-9f10-259e176c4721')).toMatchObject({
    id: 'a8a3a3f8-de6b-43c6-9f10-259e176c4721',
    tags: ['Light Grayish'],
    hidden: false,
    themeName: 'Light Grayish',
    baseColor: '#C1ABA5',
    isClassicColorTheme: true,
    deserialized: true,
    colorFieldsMap: {
      PRIMARY_COLOR_0: '#c1aba5',
      PRIMARY_COLOR_1: '#9eb4b9',
      PRIMARY_COLOR_2: '',
      PRIMARY_COLOR_3: '',
      PRIMARY_COLOR_4: '',
      PRIMARY_COLOR_5: '',
      PRIMARY_COLOR_6: '',
      SECONDARY_COLOR_1: '#e6dddaff',
      SECONDARY_COLOR_2: '#88675eff',
      SECONDARY_COLOR_3: '',
      LIGHT_COLOR: '#eee8e6ff',
      DARK_COLOR: '#2d221fff',
      QUICK_COLOR_1: '#000b0fff',
      QUICK_COLOR_2: '#005476',
      TRANSPARENT: 'none',
      INHERITED: 'inherited',
      MULTI_LINE_COLORS: '',
      COLOR_LIST: '#eee8e6ff #2d221fff',
    },
    theme: {
      map: { fillColor: '#eee8e6ff', multiLineColors: '', colorList: '#eee8e6ff #2d221fff' },
      centralTopic: { fillColor: '#c1aba5', lineColor: '#88675eff', borderLineColor: 'inherited' },
      subTopic: { fillColor: '#e6dddaff', lineColor: 'inherited' },
      floatingTopic: { fillColor: '#c1aba5', borderLineColor: '#88675eff' },
      zone: { fillColor: '#9eb4b9', borderLineColor: '#9eb4b9' },
    },
  })
})

/**
 * Made while the module loads, because test.each needs its rows before a test runs.
 */
const CLASSIC_THEMES = CLASSIC_GROUP_NAMES.flatMap(group => colorThemeGroupList(group).map(({ id }) => [group, id]))

test('every theme of the lists exists', () => {
  const ids = [...CLASSIC_THEMES.map(([, id]) => id), ...SMART_COLOR_PALETTE_ORDER.flatMap(smartColorThemeIdsOf)]
  // A set drops duplicates, so an id that stands in two lists fails here as a missing one does:
  // 116 + 204 = 320.
  expect(new Set(ids).size).toBe(116 + 34 * 6)
  for (const id of ids) {
    const record = builtinColorThemeById(id ?? '')
    expect([record?.id, record?.theme.id]).toEqual([id, id])
    for (const name of TOPIC_THEME_CLASSES) expect(Object.values(record?.theme[name] ?? {})).not.toContain('')
  }
})

/** The worst contrast of a text that is written on this fill in its automatic color. */
function textContrast(fill: string | null | undefined, map: string, textColors: readonly string[]): number {
  const backdrop = rgbaToHex8(blendColors(fill, map) ?? { r: 255, g: 255, b: 255, a: 1 })
  return contrastRatioBetween(backdrop, pickReadableTextColor(backdrop, textColors))
}

test.each(CLASSIC_THEMES)('texts of %s %s can be read', (group, id = '') => {
  const theme = builtinColorThemeById(id)?.theme
  const map = theme?.map?.fillColor ?? ''
  const textColors = colorListOfColorTheme(id) ?? []
  // The main topics of this group have the colors of a given list; two of them are a little too light for white.
  const least = (name: string): number => (group === 'Vivid Light' && /main|floating/.test(name) ? 3 : 4.5)
  // Splitting an empty text gives one empty entry; without the filter a theme with no branch
  // colors would seem to have one.
  const branchColors = theme?.map?.multiLineColors?.split(' ').filter(color => color !== '') ?? []
  for (const name of TOPIC_THEME_CLASSES) {
    const fill = theme?.[name]?.fillColor
    // An inherited fill has no color to measure here. It is accepted where the map brings six
    // branch colors, which are measured below.
    if (fill !== 'inherited') expect(textContrast(fill, map, textColors), name).toBeGreaterThanOrEqual(least(name))
    else if (name !== 'expiredTopic') expect(branchColors, name).toHaveLength(6)
  }
  for (const color of [map, theme?.boundary?.lineColor, theme?.zone?.borderLineColor]) {
    expect(textContrast(color, map, textColors), color ?? '').toBeGreaterThanOrEqual(4.5)
  }
  for (const color of branchColors) {
    expect(textContrast(color, map, ['#ffffff', '#000000']), color).toBeGreaterThanOrEqual(4.5)
    // Hue and saturation stay, only the lightness is set to 20.
    const darkShade = hslToHex({ ...hexToHsl(color), l: 20 })
    // The suffix 33 is an alpha of 51/255, or 20%, so branch colors must be written with six
    // digits.
    expect(textContrast(`${color}33`, map, ['#ffffff', darkShade]), color).toBeGreaterThanOrEqual(4.5)
  }
})

test.each(SMART_COLOR_PALETTE_ORDER)('subtopics of %s can be read', palette => {
  for (const id of smartColorThemeIdsOf(palette)) {
    const theme = builtinColorThemeById(id)?.theme
    const map = theme?.map?.fillColor ?? ''
    const fill = theme?.subTopic?.fillColor
    // Nothing can be measured without a color of the subtopic's own.
    if (fill === 'inherited') continue
    // On light backgrounds the shade is a given one.
    const least = id.endsWith('TYPE_A') ? 3 : 4.5
    expect(textContrast(fill, map, colorListOfColorTheme(id) ?? []), id).toBeGreaterThanOrEqual(least)
  }
})
