/*
 * Supplies the themes of the palettes Rainbow and Dawn, which are partly set by hand. Each
 * function reads its palette and returns, theme by theme, the metadata together with the color
 * fields and wiring that replace computed ones. The generator lays these over its own results and
 * offers the themes in the order of the returned lists, so moving an entry changes what is offered
 * first.
 */
import { hexStringToRgbObject, rgbaToHex8 } from '../../toolkit/color/colorMath'
import type { ColorFields, ColorWiring } from '../colorThemes/colorThemeWiring'
import { paletteColorsOf } from '../colorThemes/palettes'
import { LineColorType, PrimaryColorType } from '../themeNames'
import { themeColorsOf } from './themeColors'
import type { ColorThemeMetaData } from './themeMetaData'

// Two palettes whose themes are designed by hand. All stand on white.

/** A theme whose colors or wiring partly differ from what is computed for every palette. */
export interface DesignedTheme {
  readonly metaData: ColorThemeMetaData
  readonly colors: Partial<ColorFields>
  /**
   * An entry replaces the general one for its class whole, not key by key. It therefore has to
   * name each color that is still needed, as Dawn's central topic does with its line.
   */
  readonly wiring: Partial<ColorWiring>
}

const FLOATING_TOPIC_COLOR = '#EEEBEE'

/** For each color of the palette the colors of the branches, of important topics and of minor ones. */
const RAINBOW_DESIGNS = [
  ['#F9423A #F6A04D #F3D321 #00BC7B #486AFF #4D49BE', '#460400', '#703D00'],
  ['#fa8155 #ffad36 #b7c82b #0098b9 #7574bc #a165a8', '#661F27', '#27661F'],
  ['#E7C2C0 #F3D4B2 #D8DCAF #A8D4CC #B0C0D0 #C8BAC9', '#CC8352', '#8352CC'],
  ['#D3BD6C #ADB66B #76B18A #54A39B #5192A4 #7878A0', '#86DB4D', '#DB4D86'],
  ['#F2D96E #FFBE71 #FA8155 #A61D39 #C53F4D #FFA787', '#142F99', '#2F9914'],
  ['#0B5D99 #534E96 #7B4083 #A23E6A #C34150 #CA5835', '#557024', '#702455'],
] as const

export function rainbowThemes(): readonly DesignedTheme[] {
  const colorList = paletteColorsOf('Rainbow')
  // Rows and palette colors are matched by position: the first color, #000229, gets the first row
  // and with it #703D00 for minor topics. Reordering just one of the two lists would mix up the
  // designs.
  return RAINBOW_DESIGNS.map(([branchColors, important, minor], index) => {
    const central = colorList[index] ?? ''
    return {
      metaData: {
        id: `Rainbow-${central}-${LineColorType.MULTI_LINE_COLORS}`,
        themeName: 'Rainbow',
        colorList,
        baseColor: central,
        primaryColor0: '#ffffff',
        primaryColor1: central,
        primaryColorType: PrimaryColorType.LIGHT,
        lineColorType: LineColorType.MULTI_LINE_COLORS,
      },
      colors: {
        PRIMARY_COLOR_2: '',
        PRIMARY_COLOR_4: central,
        SECONDARY_COLOR_1: FLOATING_TOPIC_COLOR,
        QUICK_COLOR_1: minor,
        QUICK_COLOR_2: important,
        MULTI_LINE_COLORS: branchColors,
      },
      wiring: {
        summaryTopic: { fill: 'PRIMARY_COLOR_4', border: 'PRIMARY_COLOR_4' },
        calloutTopic: { fill: 'PRIMARY_COLOR_4', border: 'PRIMARY_COLOR_4' },
      },
    }
  })
}

/** Black central topics, with branches in all colors of the palette or in one of them. */
export function dawnThemes(): readonly DesignedTheme[] {
  const colorList = paletteColorsOf('Dawn')
  const onWhite = {
    themeName: 'Dawn',
    colorList,
    primaryColor0: '#ffffff',
    primaryColor1: '#000000',
    primaryColorType: PrimaryColorType.LIGHT,
  }
  const colorful: ColorThemeMetaData = {
    ...onWhite,
    id: `Dawn-#ffffff-${LineColorType.MULTI_LINE_COLORS}`,
    baseColor: '#ffffff',
    lineColorType: LineColorType.MULTI_LINE_COLORS,
  }
  // One theme for each color that remains. The comparison heeds case, so the color has to be
  // spelled as in the palette. It still serves as a branch color in the colorful theme.
  const plain = colorList
    // Too pale for the main topics of a whole map.
    .filter(color => color !== '#88E2D7')
    .map((color): ColorThemeMetaData => {
      const id = `Dawn-${color}-${PrimaryColorType.LIGHT}`
      return { ...onWhite, id, baseColor: color, primaryColor2: color, lineColorType: LineColorType.PLAIN }
    })
  // The pale tint is derived from the computed PRIMARY_COLOR_2, hence the call of themeColorsOf
  // here, ahead of the generator's own.
  return [colorful, ...plain].map(metaData => ({
    metaData,
    colors: {
      PRIMARY_COLOR_3: paleColorOf(themeColorsOf(metaData).PRIMARY_COLOR_2),
      PRIMARY_COLOR_4: '#00000066',
      PRIMARY_COLOR_5: '#ADADAD',
      PRIMARY_COLOR_6: '#9B9B9B',
      SECONDARY_COLOR_1: FLOATING_TOPIC_COLOR,
      QUICK_COLOR_1: '#82004A',
      QUICK_COLOR_2: '#7F00AC',
    },
    wiring: {
      centralTopic: { fill: 'PRIMARY_COLOR_1', line: 'PRIMARY_COLOR_5', border: 'PRIMARY_COLOR_1' },
      summaryTopic: { fill: 'PRIMARY_COLOR_1', border: 'PRIMARY_COLOR_1' },
      calloutTopic: { fill: 'PRIMARY_COLOR_1', border: 'PRIMARY_COLOR_1' },
      boundary: { fill: 'PRIMARY_COLOR_6', line: 'PRIMARY_COLOR_4' },
      zone: { fill: 'PRIMARY_COLOR_6', border: 'PRIMARY_COLOR_4' },
      summary: { line: 'PRIMARY_COLOR_1' },
      relationship: { line: 'PRIMARY_COLOR_4' },
    },
  }))
}

function paleColorOf(color: string): string {
  // An alpha of 0.2 is 51 of 255, or 33 in hex, so #E18BEE becomes #e18bee33. An alpha that the
  // color already had is replaced.
  return rgbaToHex8({ ...hexStringToRgbObject(color), a: 0.2 })
}
