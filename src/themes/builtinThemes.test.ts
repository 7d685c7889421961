/*
 * Checks the lists that builtinThemes hands to a theme chooser and the theme used for sheets that
 * have none. The expected order and sizes are written out, so moving a group or hiding one more
 * theme fails here.
 */
import { expect, test } from 'vitest'
import { getColorThemeOrderList, getSkeletonThemeGroups, getSmartColorThemeOrderList } from './builtinThemes'
import { CLASSIC_DEFAULT_COLOR_THEME_ID } from './defaultThemes'
import { fallbackTheme } from './fallbackTheme'

test('the lists from which a theme is chosen', () => {
  // This translator knows a single name, so the other eight groups must fall back to their own
  // names.
  const groups = getColorThemeOrderList(name => (name === 'Classic' ? 'Klassisch' : null))
  expect(groups.map(group => group.uiName)).toEqual([
    'Klassisch',
    'Classic Colorful',
    'Vivid Light',
    'Vivid Dark',
    'Vivid Colorful',
    'Light Grayish',
    'Light Colorful',
    'Gray',
    'Mono',
  ])
  expect(groups.map(group => group.idList.length)).toEqual(groups.map(() => 6))
  // The default leads because its entry has an index; the theme stored first in the group follows
  // it.
  expect(groups[0]?.idList.slice(0, 2)).toEqual([
    CLASSIC_DEFAULT_COLOR_THEME_ID,
    '0ded5a08-2094-483e-852e-7d0fab0c9cf6',
  ])

  const palettes = getSmartColorThemeOrderList()
  expect(palettes.slice(0, 3).map(palette => palette.themeName)).toEqual(['Dawn', 'Rainbow', 'Energy'])
  expect(palettes.map(palette => palette.idList.length)).toEqual(Array.from({ length: 34 }, () => 6))

  expect(
    getSkeletonThemeGroups()
      .map(group => group.id)
      .slice(0, 3),
  ).toEqual(['Mind Map', 'Logic Chart', 'Brace Map'])
})

test('sheets without a theme look classic, always by the same object', () => {
  expect(fallbackTheme()).toBe(fallbackTheme())
  expect(fallbackTheme().get('map')?.fillColor).toBe('#ffffff')
  for (const style of fallbackTheme().values()) expect(Object.values(style)).not.toContain(null)
})
