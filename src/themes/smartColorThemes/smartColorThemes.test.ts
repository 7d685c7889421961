/*
 * Pins down the color themes generated for built-in palettes and for one made by a user. The
 * expected ids are written in a short form and expanded before they are compared. The first test
 * looks only at which ids are offered; the next ones check the full list and the order for one
 * palette, then the colors of some first themes. The last follows a user's palette through the
 * normalizing of its colors and the random endings of its ids.
 */
import { expect, test } from 'vitest'
import { paletteColorsOf } from '../colorThemes/palettes'
import type { ColorThemeName } from '../themeNames'
import { generateSmartColorThemes, generateSmartColorThemesFromPalettes } from './smartColorThemes'

/**
 * A letter missing here would put 'undefined' into the expected id and so fail the test.
 */
const KINDS: Readonly<Record<string, string>> = { M: 'MULTI_LINE_COLORS', A: 'TYPE_A', B: 'TYPE_B', C: 'TYPE_C' }

/** Stored files hold these ids: M for colored branches, else how light the background is. */
const OFFERED: readonly (readonly [ColorThemeName, string])[] = [
  ['Dawn', '#ffffff-M #FF6B6B-A #FF9F69-A #97D3B6-A #6FD0F9-A #E18BEE-A'],
  ['Rainbow', '#000229-M #1F2766-M #52CC83-M #4D86DB-M #99142F-M #245570-M'],
  ['Energy', '#FFFFFF-M #0D0D0D-M #F2F2F2-A #F22816-C #F2B807-C #233ED9-A'],
  ['Dancing', '#FFFFFF-M #363026-M #4E60EF-A #EB4758-A #FFF8E0-A #AA0E1D-A'],
  ['Code', '#2C2D30-M #FFF0B8-A #CBFFB8-A #FFFFFF-A #DB8FFF-B #8ABEFF-B'],
  ['Kimono', '#FFFFFF-M #191959-M #FFABAA-A #FF7B31-B #8CB5FF-B #4A51D9-A'],
  ['Islands', '#ffe8d6-M #ddbea9-B #cb997e-B #b7b7a4-B #a5a58d-B #6b705c-B'],
  ['Roses', '#fff0f3-M #ffccd5-A #ffb3c1-A #ff758f-B #c9184a-A #a4133c-B'],
  ['Rainforest', '#ffffff-M #046562-M #c4fff9-A #9ceaef-B #68d8d6-B #06AFA9-A'],
  ['GreenTea', '#1F2B1D-M #D6D9C3-A #b6ad90-B #579360-B #656d4a-B #265834-B'],
  ['Space', '#0D2F42-M #d9dcd6-A #81c3d7-B #3a7ca5-B #2f6690-B #16425b-B'],
  ['Sophisticated', '#FDFBF7-M #1E1D1A-M #7D5A2C-B #DFCAA4-B #C49C64-B #D3381D-A'],
  ['Innocence', '#FDF8E7-M #FDC9D1-A #EA618A-B #A4D0F9-A #4F73BA-B #3C4244-B'],
  ['Macaron', '#ECF6F6-M #CAB08F-B #FEB58C-B #AFD4C4-B #F9E088-B #3C4244-B'],
  ['Woodland', '#F9FFEB-M #1F2513-M #E1C356-B #5B805C-B #86964F-B #B3C785-B'],
  ['Cream', '#FFFFFF-M #D8EAD2-A #D4D0DE-A #C9DBEC-A #DCC4C0-A #7D6E83-B'],
  ['Hawaii', '#FFFFFF-M #B7D6E8-A #4A94C3-B #254B85-B #4B9383-B #D29F55-B'],
  ['Pinecone', '#1D414B-M #64625C-B #978477-B #C8C6CB-B #AA9FA3-B #D1BFAF-B'],
  ['Dystopia', '#F4F5F6-M #2A2C2C-M #BD2828-A #DFE4E7-A #A5ACB1-B #606466-B'],
  ['Freshness', '#f0f0f0-M #F2BDC7-A #F2DC6B-B #5BA683-B #B796D9-B #3C74A6-B'],
  ['Forid', '#EDF3FF-M #0A052E-M #C1E554-B #FFAA39-C #D389D5-B #1692D2-C'],
  ['Quaint', '#F9F5DE-M #153E5D-M #DFDDCE-A #4B9D9D-B #7884A4-B #AA79AA-B'],
  ['Variety', '#F6F5F5-M #070D59-M #9BFFED-A #FFC947-C #E46D57-B #1F3C88-B'],
  ['Dazzling', '#FFFFFF-M #092933-M #EFD7E6-A #FF7DC1-B #A239EA-B #5C37E5-A'],
  ['Vintage', '#264653-M #E9C46A-B #F4A261-B #DC856F-B #A4705E-B #2A9D8F-B'],
  ['Dessert', '#F9F8ED-M #006d77-M #FFEDD2-A #FFBC9F-A #D8AC8F-B #83c5be-B'],
  ['Vanllia', '#FFFFFF-M #0D4040-M #E4F9F5-A #30E3CA-C #11999E-A #40514E-B'],
  ['Candy', '#ffffff-M #FF9C72-B #f5cd6c-B #F09E3A-B #9cc3e4-B #54A6D6-B'],
  ['CyberPunk', '#ffffff-M #72efdd-B #56cfe1-B #4ea8de-B #5e60ce-B #7400b8-A'],
  ['Sakura', '#FFE3E8-M #FFDCC8-A #FFB4B6-A #FFA9C6-A #D1C3BD-B #C1CFDE-A'],
  ['Fire', '#FFFFFF-M #FDD29A-B #F9A655-B #FC901A-B #E04B51-B #A4564C-B'],
  ['Christmas', '#101F23-M #D5F2E3-A #F0A346-B #E12A37-A #BC191E-A #2D6C65-B'],
  ['DeepSea', '#000D2D-M #B4F2FD-A #6EE2FD-B #3BB6E3-C #135CAE-B #01206A-B'],
  ['Violet', '#FFFBEF-M #FBD58A-B #DCBEF4-A #b67be6-B #9d4edd-B #72369d-B'],
]

test.each(OFFERED)('%s offers the themes that stored files know', (themeName, themes) => {
  const { colorThemeList, idList } = generateSmartColorThemes({ themeName, colorList: paletteColorsOf(themeName) })
  // For Energy '#F22816-C' becomes 'Energy-#F22816-TYPE_C'. Splitting at the dash works because
  // the colors hold none. Case counts: #ffffff and #FFFFFF give different ids.
  const expected = themes.split(' ').map(theme => {
    const [color = '', kind = ''] = theme.split('-')
    return `${themeName}-${color}-${KINDS[kind]}`
  })
  // Sorting both sides leaves the order out of this check. The offered ids are copied first, since
  // sort works in place.
  expect([...idList].sort()).toEqual(expected.sort())
  // An offered id has to belong to a theme of the full list, or nothing could be shown for it.
  expect(colorThemeList.map(theme => theme.id)).toEqual(expect.arrayContaining([...idList]))
})

test('all themes of a palette, and the order in which six are offered', () => {
  const { colorThemeList, idList } = generateSmartColorThemes({
    themeName: 'Energy',
    colorList: paletteColorsOf('Energy'),
  })
  const namesOf = (ids: readonly string[]): readonly string[] => ids.map(id => id.replace('Energy-', ''))
  // Three themes with colored branches, then seven plain ones: more than the six that may be
  // offered.
  expect(namesOf(colorThemeList.map(theme => theme.id))).toEqual([
    '#FFFFFF-MULTI_LINE_COLORS',
    '#0D0D0D-MULTI_LINE_COLORS',
    '#000000-MULTI_LINE_COLORS',
    '#FFFFFF-TYPE_A',
    '#F2F2F2-TYPE_A',
    '#F22816-TYPE_C',
    '#F2B807-TYPE_C',
    '#233ED9-TYPE_A',
    '#0D0D0D-TYPE_C',
    '#000000-TYPE_C',
  ])
  // Two themes with colored branches leave four slots, which the four other palette colors fill,
  // so the plain themes on #FFFFFF, #0D0D0D and #000000 stay out. The plain ones are also sorted
  // anew: #233ED9 is the last of the four in the full list but the first here.
  expect(namesOf(idList)).toEqual([
    '#FFFFFF-MULTI_LINE_COLORS',
    '#0D0D0D-MULTI_LINE_COLORS',
    '#233ED9-TYPE_A',
    '#F2F2F2-TYPE_A',
    '#F2B807-TYPE_C',
    '#F22816-TYPE_C',
  ])
})

/**
 * In all three palettes the first theme is one with colored branches. Fields that a row leaves out
 * aren't checked, as toMatchObject passes over them.
 */
const FIRST_THEMES: readonly (readonly [ColorThemeName, Readonly<Record<string, string>>])[] = [
  [
    'Energy',
    {
      PRIMARY_COLOR_0: '#FFFFFF',
      PRIMARY_COLOR_1: '#0D0D0D',
      PRIMARY_COLOR_2: '#233ED9',
      PRIMARY_COLOR_3: '#ffffffff',
      PRIMARY_COLOR_5: '#0D0D0D',
      SECONDARY_COLOR_1: '#F22816',
      QUICK_COLOR_1: '#3bf115ff',
      QUICK_COLOR_2: '#dff116ff',
      MULTI_LINE_COLORS: '#F22816 #F2B807 #233ED9',
    },
  ],
  [
    'Dawn',
    {
      PRIMARY_COLOR_2: '#E18BEE',
      PRIMARY_COLOR_3: '#e18bee33',
      PRIMARY_COLOR_4: '#00000066',
      MULTI_LINE_COLORS: '#FF6B6B #FF9F69 #97D3B6 #88E2D7 #6FD0F9 #E18BEE',
    },
  ],
  [
    'Rainbow',
    { PRIMARY_COLOR_2: '', PRIMARY_COLOR_4: '#000229', PRIMARY_COLOR_5: '#000229', QUICK_COLOR_1: '#703D00' },
  ],
]

test.each(FIRST_THEMES)('the colors of the first theme of %s', (themeName, colors) => {
  const [first] = generateSmartColorThemes({ themeName, colorList: paletteColorsOf(themeName) }).colorThemeList
  expect(first?.colorFieldsMap).toMatchObject(colors)
})

test("a user's palette", () => {
  // One color is in lower case, and the ids below show it normalized as #F9423AFF.
  const colorList = ['#f9423a', '#F6A04D', '#F3D321', '#00BC7B', '#486AFF', '#4D49BE']
  const [palette] = generateSmartColorThemesFromPalettes([{ themeName: 'template', colorList }])
  // The random ending differs in each run and is cut off. The one theme with colored branches
  // stands on white, which is no color of this palette, and leaves five slots for six colors;
  // #4D49BE, the last, gets none.
  expect(palette?.idList.map(id => id.replace(/-custom-.+/, ''))).toEqual([
    'template-#FFFFFF-MULTI_LINE_COLORS',
    'template-#F6A04DFF-TYPE_B',
    'template-#486AFFFF-TYPE_B',
    'template-#F9423AFF-TYPE_B',
    'template-#F3D321FF-TYPE_B',
    'template-#00BC7BFF-TYPE_B',
  ])
  // The color that wasn't offered still has its theme in the full list. As a plain theme it has no
  // branch colors.
  expect(palette?.colorThemeList.find(theme => theme.baseColor === '#4D49BEFF')?.theme).toMatchObject({
    map: { multiLineColors: '' },
    mainTopic: { textColor: 'inherited' },
  })
})
