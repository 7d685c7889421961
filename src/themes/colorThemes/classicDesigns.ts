/*
 * Defines how the themes of each classic group derive their colors from one base color and their
 * position in the group. A design has two halves that must fit together: the wiring says which
 * slot paints which part of a map, and colorsOf computes the colors for those slots. Most colors
 * come either from a named list, read at the theme's position plus a fixed offset, or from the
 * base with another lightness. The position therefore decides the look of a theme, and changing it
 * recolors sheets that already use its id.
 */
import { blendColors, hexToHsl, hslToHex, pickReadableTextColor, toOpaqueHex } from '../../toolkit/color/colorMath'
import type { ColorFields, ColorWiring } from './colorThemeWiring'
import { type ColorListName, namedColorList } from './namedColorLists'
import { readableFillNear } from './readableFill'

/** How the classic themes of one group get their colors. All themes of a group share the wiring. */
export interface ClassicDesign {
  readonly wiring: ColorWiring
  /** The n-th theme is built on the n-th color of these, which becomes its first slot. */
  readonly lists: readonly ColorListName[]
  /**
   * The base is not returned again: no design here sets PRIMARY_COLOR_0, though several wire it.
   * Any other slot that a design's wiring names has to be among the colors returned, and the type
   * insists only on the light and the dark one.
   */
  colorsOf(base: string, index: number): Partial<ColorFields> & Pick<ColorFields, 'LIGHT_COLOR' | 'DARK_COLOR'>
}

type Slot = keyof ColorFields

/** Where classic groups differ. The rest of their wiring is the same. */
interface ClassicSlots {
  readonly map: Slot
  readonly central: Slot
  /** Lines, and the borders of important topics. */
  readonly line: Slot
  readonly main: Slot
  readonly sub: Slot
  /** Summaries, callouts, boundaries, zones and relationships. */
  readonly accent: Slot
  readonly floating?: Slot
  readonly floatingBorder?: Slot
}

/**
 * The defaults for floating topics refer to main and line, so these must stand before them in the
 * pattern. Only 'Rainbow' sets its own floating fill, since its main topics inherit theirs, and
 * only 'Light Colorful' sets its own floating border.
 */
function wiringOf(slots: ClassicSlots): ColorWiring {
  const { map, central, line, main, sub, accent, floating = main, floatingBorder = line } = slots
  return {
    map: { fill: map },
    centralTopic: { fill: central, line },
    mainTopic: { fill: main },
    subTopic: { fill: sub },
    floatingTopic: { fill: floating, border: floatingBorder },
    summaryTopic: { fill: accent, border: accent },
    calloutTopic: { fill: accent, border: accent },
    importantTopic: { fill: 'QUICK_COLOR_1', border: line },
    minorTopic: { fill: 'QUICK_COLOR_2', border: 'QUICK_COLOR_2' },
    boundary: { fill: accent, line: accent },
    zone: { fill: accent, border: accent },
    summary: { line: accent },
    relationship: { line: accent },
  }
}

/** The color of a list at an index that may run past its end: 6 further on lies the opposite hue. */
function toneOf(list: ColorListName, index: number): string {
  // The remainder wraps around: in a list of twelve, index 10 + 6 = 16 reads entry 4.
  const colors = namedColorList(list)
  return colors[index % colors.length] ?? ''
}

/**
 * Hue and saturation stay as they are; lightness is a percentage, so 92 is close to white and 15
 * close to black.
 */
function withLightness(color: string, l: number): string {
  return hslToHex({ ...hexToHsl(color), l })
}

/** Classic themes always have black among their text colors, and on light fills it wins. */
function readable(color: string): string {
  return readableFillNear(hexToHsl(color), ['#000000'])
}

/** As much of the color as the two digits tell, painted on a background. */
function mixedInto(background: string, color: string, alphaDigits: string): string {
  // The digits are appended as an alpha channel, so the color must come in its six-digit form.
  // '20' is 32 of 255, about an eighth of the color, and '99' is 153 of 255, or 60 percent. If no
  // mix results, the plain background is used.
  const mixed = blendColors(`${color}${alphaDigits}`, background)
  return mixed ? toOpaqueHex(mixed) : background
}

/** The tone of the branches, theme by theme. */
const RAINBOW_TONES: readonly ColorListName[] = [
  'Bright',
  'Soft',
  'V',
  'LightPlus',
  'Dull',
  'Pale',
  'Light',
  'Happiness',
]

/**
 * Takes every second color of a list of twelve: 12 / 6 = 2 keeps the indexes 0, 2, 4, 6, 8 and 10.
 * The length has to be a multiple of six, as otherwise the remainders do not come out as zero at
 * six even steps.
 */
function sixHuesOf(list: ColorListName): readonly string[] {
  const colors = namedColorList(list)
  return colors.filter((_color, index) => index % (colors.length / 6) === 0)
}

/**
 * Checked with `satisfies` instead of being declared as a record, so the exact group names remain
 * known as keys.
 */
export const CLASSIC_DESIGNS = {
  /** Muted topics on a near-white of their own hue. */
  'Light Grayish': {
    wiring: wiringOf({
      map: 'LIGHT_COLOR',
      central: 'PRIMARY_COLOR_0',
      line: 'SECONDARY_COLOR_2',
      main: 'PRIMARY_COLOR_0',
      sub: 'SECONDARY_COLOR_1',
      accent: 'PRIMARY_COLOR_1',
    }),
    lists: ['LightGrayish'],
    // The important topic is black with an eighth of the minor topic's color, which ties the two
    // quick styles to one hue. The line color follows the base: a lightness of 70 gives lines at
    // 45.
    colorsOf: (base, index) => {
      const minor = toneOf('Dark', index + 6)
      return {
        PRIMARY_COLOR_1: toneOf('LightGrayish', index + 6),
        SECONDARY_COLOR_1: withLightness(base, 88),
        SECONDARY_COLOR_2: withLightness(base, hexToHsl(base).l - 25),
        LIGHT_COLOR: withLightness(base, 92),
        DARK_COLOR: withLightness(base, 15),
        QUICK_COLOR_1: mixedInto('#000000', minor, '20'),
        QUICK_COLOR_2: minor,
      }
    },
  },
  /** The same topics on a near-black. */
  'Light Dark': {
    wiring: wiringOf({
      map: 'DARK_COLOR',
      central: 'PRIMARY_COLOR_0',
      line: 'LIGHT_COLOR',
      main: 'PRIMARY_COLOR_0',
      sub: 'SECONDARY_COLOR_1',
      accent: 'PRIMARY_COLOR_1',
    }),
    lists: ['LightGrayish'],
    // Base, light and dark color are those of 'Light Grayish' at the same position. The night look
    // comes from wiring the map to the dark one and from subtopics at lightness 28 instead of 88.
    colorsOf: (base, index) => ({
      PRIMARY_COLOR_1: toneOf('LightGrayish', index + 6),
      SECONDARY_COLOR_1: withLightness(base, 28),
      SECONDARY_COLOR_2: withLightness(base, hexToHsl(base).l - 25),
      LIGHT_COLOR: withLightness(base, 92),
      DARK_COLOR: withLightness(base, 15),
      QUICK_COLOR_1: toneOf('PalePlus', index + 6),
      QUICK_COLOR_2: toneOf('Dark', index + 6),
    }),
  },
  /** Pale cards on a dull color. */
  'Light Colorful': {
    wiring: wiringOf({
      map: 'PRIMARY_COLOR_1',
      central: 'PRIMARY_COLOR_2',
      line: 'DARK_COLOR',
      main: 'PRIMARY_COLOR_2',
      sub: 'PRIMARY_COLOR_2',
      accent: 'PRIMARY_COLOR_3',
      floatingBorder: 'PRIMARY_COLOR_2',
    }),
    lists: ['LightGrayish'],
    // Central, main and subtopics share one pale fill. The base itself is not wired; it shows only
    // through the dark color, which draws the lines.
    colorsOf: (base, index) => ({
      PRIMARY_COLOR_1: toneOf('Dull', index),
      PRIMARY_COLOR_2: toneOf('PalePlus', index),
      PRIMARY_COLOR_3: toneOf('Pale', index + 6),
      LIGHT_COLOR: withLightness(base, 92),
      DARK_COLOR: withLightness(base, 15),
      QUICK_COLOR_1: toneOf('Dark', index + 6),
      QUICK_COLOR_2: toneOf('DarkGrayish', index),
    }),
  },
  /** Strong colors on white paper. */
  'Vivid Light': {
    wiring: wiringOf({
      map: 'LIGHT_COLOR',
      central: 'PRIMARY_COLOR_1',
      line: 'SECONDARY_COLOR_2',
      main: 'PRIMARY_COLOR_0',
      sub: 'SECONDARY_COLOR_1',
      accent: 'PRIMARY_COLOR_2',
    }),
    lists: ['V'],
    // Central topic and lines read the same entry of 'Deep' and so always match. The offsets 5 and
    // 7 place accents and quick styles on either side of the opposite hue.
    colorsOf: (base, index) => ({
      PRIMARY_COLOR_1: toneOf('Deep', index),
      PRIMARY_COLOR_2: toneOf('Dark', index + 5),
      SECONDARY_COLOR_1: toneOf('PalePlus', index),
      SECONDARY_COLOR_2: toneOf('Deep', index),
      LIGHT_COLOR: withLightness(base, 98),
      DARK_COLOR: withLightness(toneOf('Dark', index), 10),
      QUICK_COLOR_1: toneOf('Dark', index + 7),
      QUICK_COLOR_2: toneOf('LightPlus', index + 7),
    }),
  },
  /** Luminous colors in the night. */
  'Vivid Dark': {
    wiring: wiringOf({
      map: 'DARK_COLOR',
      central: 'PRIMARY_COLOR_1',
      line: 'SECONDARY_COLOR_2',
      main: 'PRIMARY_COLOR_0',
      sub: 'SECONDARY_COLOR_1',
      accent: 'PRIMARY_COLOR_2',
    }),
    lists: ['Light'],
    // The lines read the list from which the base is taken, at the same position, so they have the
    // color of the main topics.
    colorsOf: (_base, index) => ({
      PRIMARY_COLOR_1: toneOf('PalePlus', index),
      PRIMARY_COLOR_2: toneOf('LightPlus', index + 5),
      SECONDARY_COLOR_1: withLightness(toneOf('Deep', index), 22),
      SECONDARY_COLOR_2: toneOf('Light', index),
      LIGHT_COLOR: toneOf('PalePlus', index),
      DARK_COLOR: withLightness(toneOf('DarkGrayish', index), 11),
      QUICK_COLOR_1: toneOf('Bright', index + 7),
      QUICK_COLOR_2: toneOf('Dark', index + 7),
    }),
  },
  /** White cards on a strong color. */
  'Vivid Colorful': {
    wiring: wiringOf({
      map: 'PRIMARY_COLOR_0',
      central: 'PRIMARY_COLOR_1',
      line: 'SECONDARY_COLOR_2',
      main: 'PRIMARY_COLOR_2',
      sub: 'SECONDARY_COLOR_1',
      accent: 'PRIMARY_COLOR_3',
    }),
    lists: ['S'],
    // Here the base fills the map and the lines lie right on it, so their color is picked for
    // contrast with the base. The near-black offered for that is also the fill of the central
    // topic; both are computed separately and have to be changed together.
    colorsOf: (base, index) => ({
      PRIMARY_COLOR_1: withLightness(toneOf('Dark', index), 12),
      PRIMARY_COLOR_2: '#ffffff',
      PRIMARY_COLOR_3: toneOf('PalePlus', index + 6),
      SECONDARY_COLOR_1: toneOf('PalePlus', index),
      SECONDARY_COLOR_2: pickReadableTextColor(base, [withLightness(toneOf('Dark', index), 12)]),
      LIGHT_COLOR: withLightness(base, 96),
      DARK_COLOR: withLightness(toneOf('Dark', index), 12),
      QUICK_COLOR_1: toneOf('Bright', index + 6),
      QUICK_COLOR_2: toneOf('Dark', index + 6),
    }),
  },
  /** No colors at all, on three light grays and three dark ones. */
  Gray: {
    wiring: wiringOf({
      map: 'PRIMARY_COLOR_1',
      central: 'PRIMARY_COLOR_2',
      line: 'PRIMARY_COLOR_2',
      main: 'PRIMARY_COLOR_0',
      sub: 'SECONDARY_COLOR_1',
      accent: 'PRIMARY_COLOR_3',
    }),
    lists: ['GyLight', 'GyDark'],
    // The base is not used for these slots. Positions 0 to 2 are light and 3 to 5 dark, the same
    // split by which classicGroups tags the group, and both arrays hold one gray per position.
    // Position 3, for example, has a map of #393939, subtopics of #4c4c4c and a central topic of
    // #f5f5f5.
    colorsOf: (_base, index) => {
      const isLight = index < 3
      return {
        PRIMARY_COLOR_1: ['#ffffff', '#ededed', '#d3d3d3', '#393939', '#202020', '#080808'][index] ?? '',
        PRIMARY_COLOR_2: isLight ? '#1c1c1c' : '#f5f5f5',
        PRIMARY_COLOR_3: isLight ? '#595959' : '#bfbfbf',
        SECONDARY_COLOR_1: ['#f0f0f0', '#ffffff', '#ededed', '#4c4c4c', '#333333', '#1c1c1c'][index] ?? '',
        LIGHT_COLOR: '#ffffff',
        DARK_COLOR: '#000000',
        QUICK_COLOR_1: isLight ? '#000000' : '#ffffff',
        QUICK_COLOR_2: isLight ? '#6b6b6b' : '#d9d9d9',
      }
    },
  },
  /** One color for what matters, on white. */
  Classic: {
    wiring: wiringOf({
      map: 'LIGHT_COLOR',
      central: 'PRIMARY_COLOR_1',
      line: 'SECONDARY_COLOR_3',
      main: 'SECONDARY_COLOR_1',
      sub: 'SECONDARY_COLOR_2',
      accent: 'PRIMARY_COLOR_2',
    }),
    lists: ['MaterialVivid'],
    // Lines are 60 percent of the base on white, so a channel of 0 becomes 102. The dark color
    // reads a fixed entry, not one that moves with the index, and is thus the same throughout the
    // group.
    colorsOf: (base, index) => ({
      PRIMARY_COLOR_1: readable(base),
      PRIMARY_COLOR_2: readable(toneOf('MaterialVividPlus', index + 4)),
      SECONDARY_COLOR_1: toneOf('MaterialPale', index),
      SECONDARY_COLOR_2: withLightness(base, 97),
      SECONDARY_COLOR_3: mixedInto('#ffffff', base, '99'),
      LIGHT_COLOR: '#ffffff',
      DARK_COLOR: toneOf('MaterialGray', 9),
      QUICK_COLOR_1: readable(toneOf('MaterialDeepPlus', index + 5)),
      QUICK_COLOR_2: readable(toneOf('MaterialVivid', index + 5)),
    }),
  },
  /** Strong topics and white subtopics on tinted paper. */
  'Classic Colorful': {
    wiring: wiringOf({
      map: 'LIGHT_COLOR',
      central: 'PRIMARY_COLOR_1',
      line: 'PRIMARY_COLOR_1',
      main: 'PRIMARY_COLOR_2',
      sub: 'SECONDARY_COLOR_1',
      accent: 'PRIMARY_COLOR_3',
    }),
    lists: ['MaterialBright'],
    // The base is darkened first and then adjusted for readable text; the other way round, the
    // darkening could undo the adjustment. A base of lightness 55 enters the adjustment at 40 for
    // the central topic and at 49 for main topics.
    colorsOf: (base, index) => ({
      PRIMARY_COLOR_1: readable(withLightness(base, hexToHsl(base).l - 15)),
      PRIMARY_COLOR_2: readable(withLightness(base, hexToHsl(base).l - 6)),
      PRIMARY_COLOR_3: readable(toneOf('MaterialBright', index + 4)),
      SECONDARY_COLOR_1: '#ffffff',
      LIGHT_COLOR: withLightness(toneOf('MaterialPale', index + 6), 94),
      DARK_COLOR: withLightness(base, 15),
      QUICK_COLOR_1: readable(withLightness(toneOf('MaterialBright', index + 5), 30)),
      QUICK_COLOR_2: readable(toneOf('MaterialBright', index + 5)),
    }),
  },
  /** One hue from nearly white to nearly black. */
  Mono: {
    wiring: wiringOf({
      map: 'LIGHT_COLOR',
      central: 'PRIMARY_COLOR_1',
      line: 'PRIMARY_COLOR_0',
      main: 'PRIMARY_COLOR_2',
      sub: 'SECONDARY_COLOR_1',
      accent: 'PRIMARY_COLOR_3',
    }),
    lists: ['MaterialBrightPlus'],
    // The position is not needed, since every slot but the white one is the base at some
    // lightness.
    colorsOf: base => ({
      PRIMARY_COLOR_1: withLightness(base, 22),
      PRIMARY_COLOR_2: readable(base),
      PRIMARY_COLOR_3: readable(withLightness(base, 30)),
      SECONDARY_COLOR_1: withLightness(base, 91),
      LIGHT_COLOR: '#ffffff',
      DARK_COLOR: withLightness(base, 12),
      QUICK_COLOR_1: withLightness(base, 12),
      QUICK_COLOR_2: withLightness(base, 80),
    }),
  },
  /** Branches in six hues of one tone: on white paper, and at last on two dark ones. */
  Rainbow: {
    wiring: wiringOf({
      map: 'PRIMARY_COLOR_1',
      central: 'PRIMARY_COLOR_2',
      line: 'PRIMARY_COLOR_2',
      main: 'INHERITED',
      sub: 'INHERITED',
      floating: 'SECONDARY_COLOR_1',
      accent: 'PRIMARY_COLOR_3',
    }),
    lists: ['DarkGrayish'],
    // Positions 0 to 5 are on light paper, 6 and 7 on dark. For the central topic, 7 + 5 × index
    // visits entries 7, 0, 5, 10, 3 and 8 of twelve, so no two light themes share one. The branch
    // colors come from the tone at the same position in RAINBOW_TONES, joined by blanks as sheets
    // store them.
    colorsOf: (base, index) => {
      const isLight = index < 6
      const paper = isLight ? withLightness(base, 98) : withLightness(base, 13)
      return {
        PRIMARY_COLOR_1: paper,
        PRIMARY_COLOR_2: isLight ? toneOf('Dark', 7 + 5 * index) : '#ffffff',
        PRIMARY_COLOR_3: isLight ? toneOf('Grayish', index) : toneOf('PalePlus', index),
        SECONDARY_COLOR_1: isLight ? withLightness(base, 90) : withLightness(base, 30),
        LIGHT_COLOR: withLightness(base, 98),
        DARK_COLOR: withLightness(base, 13),
        QUICK_COLOR_1: isLight ? '#000000' : '#ffffff',
        QUICK_COLOR_2: isLight ? toneOf('Dark', index) : toneOf('PalePlus', index),
        MULTI_LINE_COLORS: sixHuesOf(RAINBOW_TONES[index] ?? 'V').join(' '),
      }
    },
  },
} satisfies Record<string, ClassicDesign>
