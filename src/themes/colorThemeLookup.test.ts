/*
 * Pins down how a color theme is found by id, completed and reduced to a list of colors. One
 * classic theme, one rainbow theme and a few palette themes stand for the three ways in which the
 * color list is put together.
 */
import { expect, test } from 'vitest'
import { repeatColorListToSix } from './branchColorSets'
import {
  colorListOfColorTheme,
  getNormalizedColorThemeById,
  isClassicColorThemeId,
  isSmartColorThemeId,
} from './colorThemeLookup'
import { CLASSIC_DEFAULT_COLOR_THEME_ID } from './defaultThemes'

const LIGHT_GRAYISH = 'a8a3a3f8-de6b-43c6-9f10-259e176c4721'
const CLASSIC_RAINBOW = 'e11694a8-b2e6-46a7-9cc8-52985e175aa5'

test('a theme is handed out complete, and as a copy', () => {
  const record = getNormalizedColorThemeById(LIGHT_GRAYISH)
  expect(record).toEqual(getNormalizedColorThemeById(LIGHT_GRAYISH))
  expect(record?.theme).not.toBe(getNormalizedColorThemeById(LIGHT_GRAYISH)?.theme)
  // The zone's alpha of 0.2 becomes 0.2 × 255 = 51, hex 33. Quick styles have 'inherited' replaced
  // by null, while the main topic, which is no quick style, keeps the word.
  expect(record?.theme).toMatchObject({
    zone: { fillColor: '#9eb4b933', borderLineColor: '#9eb4b9' },
    importantTopic: { textColor: null, lineColor: null, fillColor: '#000b0fff' },
    expiredTopic: { textColor: null, lineColor: null, fillColor: null, borderLineColor: null },
    mainTopic: { textColor: 'inherited' },
  })
})

// The columns are id, made from a palette, and built in. Ids match by exact case, and
// 'constructor' makes sure that a member every plain object inherits does not pass for a theme.
test.each([
  ['Dawn-#ffffff-MULTI_LINE_COLORS', true, true],
  [LIGHT_GRAYISH, false, true],
  [CLASSIC_RAINBOW, true, true],
  ['Dawn-#FFFFFF-MULTI_LINE_COLORS', false, false],
  ['Energy-#000000-TYPE_C', false, false],
  [LIGHT_GRAYISH.toUpperCase(), false, false],
  ['constructor', false, false],
  ['', false, false],
])('kind of the theme %j', (id, isSmart, isBuiltIn) => {
  expect(isSmartColorThemeId(id)).toBe(isSmart)
  expect(isClassicColorThemeId(id)).toBe(isBuiltIn)
  expect(getNormalizedColorThemeById(id) !== null).toBe(isBuiltIn)
  expect(colorListOfColorTheme(id) !== null).toBe(isBuiltIn)
})

test('the colors from which text colors are chosen', () => {
  expect(colorListOfColorTheme('Dawn-#ffffff-MULTI_LINE_COLORS')?.[0]).toBe('#FF6B6B')
  expect(colorListOfColorTheme('Rainbow-#52CC83-MULTI_LINE_COLORS')?.slice(0, 2)).toEqual(['#52CC83', '#E7C2C0'])
  // One color of the central topic and six of the branches.
  expect(colorListOfColorTheme(CLASSIC_RAINBOW)).toHaveLength(7)
  expect(colorListOfColorTheme(CLASSIC_DEFAULT_COLOR_THEME_ID)?.slice(5)).toEqual(['#8E24AA', '#ffffff', '#000000'])
})

// Four colors wrap around: positions 4 and 5 read entries 4 % 4 = 0 and 5 % 4 = 1.
test.each([
  ['a b c d', 'a b c d a b'],
  ['a', 'a a a a a a'],
  ['a b c d e f g h', 'a b c d e f'],
  ['', '     '],
])('six branch colors from %j', (colors, six) => {
  expect(repeatColorListToSix(colors)).toBe(six)
})
