/*
 * Turns the metadata of one theme into the color slots of a map. The colors are settled in order
 * from the background: central topic, main topics, subtopics, and then floating topics, lines,
 * quick styles and branches. Later steps take the earlier colors as arguments, so that order has
 * to stay. Contrast with the background decides most choices, with a fallback where no palette
 * color qualifies. Nothing is shared or changed between calls, and palette lists are copied before
 * colors are taken out.
 */
import { unique } from '../../basics/lists'
import {
  blendColors,
  clampNumber,
  complementaryColor,
  contrastRatioBetween,
  hexStringToRgbObject,
  hexToHsl,
  hslToHex,
  MIN_MULTI_LINE_CONTRAST,
  mostContrastingColor,
  rgbToHsl,
  rotateHue,
} from '../../toolkit/color/colorMath'
import { white } from '../../toolkit/color/rgba'
import { type ColorFields, makeColorFields } from '../colorThemes/colorThemeWiring'
import { readableFillNear } from '../colorThemes/readableFill'
import { LineColorType, PrimaryColorType } from '../themeNames'
import { colorCategoryOf, hasColorfulLightness } from './colorTraits'
import type { ColorThemeMetaData } from './themeMetaData'

/**
 * Quick colors below this ratio to the background get their lightness flipped; one of exactly 1.5
 * stays.
 */
const MIN_QUICK_STYLE_CONTRAST = 1.5
const MIN_MAIN_TOPIC_CONTRAST_ON_LIGHT = 2
const MIN_MAIN_TOPIC_CONTRAST_ON_COLORFUL = 3

/** The slots of a generated theme. The background is 0, the central topic 1, main topics 2, subtopics 3, lines 5. */
export function themeColorsOf(metaData: ColorThemeMetaData): ColorFields {
  const { primaryColor0: background, colorList } = metaData
  // Colors given in the metadata win over computed ones. A plain theme of a dazzling color relies
  // on this: it sets primaryColor1 to that color, and only the background is chosen to suit it.
  const central = metaData.primaryColor1 ?? mostContrastingColor(background, colorList) ?? ''
  const main = metaData.primaryColor2 ?? mainTopicColorOf(metaData, central)
  const sub = subtopicColorOf(background, main, colorList)
  const quickColors = quickColorsOf(metaData, central, main)
  return makeColorFields({
    PRIMARY_COLOR_0: background,
    PRIMARY_COLOR_1: central,
    PRIMARY_COLOR_2: main,
    PRIMARY_COLOR_3: sub,
    PRIMARY_COLOR_5: lineColorOf(background, central),
    SECONDARY_COLOR_1: floatingTopicColorOf(background, colorList, [central, main, sub]),
    QUICK_COLOR_1: quickColors.minor,
    QUICK_COLOR_2: quickColors.important,
    MULTI_LINE_COLORS: branchColorsOf(metaData, central).join(' '),
    COLOR_LIST: colorList.join(' '),
  })
}

function mainTopicColorOf(
  { primaryColor0: background, primaryColorType, colorList }: ColorThemeMetaData,
  central: string,
): string {
  const bestOf = (colors: readonly string[]): string => mostContrastingColor(background, colors) ?? ''
  // The cases cover every PrimaryColorType, so there is no default. A new type needs a case of its
  // own here.
  switch (primaryColorType) {
    case PrimaryColorType.DARK:
      // A computed central color is already the best of the palette, so main topics get the
      // runner-up. A second copy of the central color would stay in the list.
      return bestOf(removeColors(colorList, [central]))
    case PrimaryColorType.LIGHT: {
      const others = removeColors(colorList, [background])
      const strong = others.filter(
        color =>
          contrastRatioBetween(background, color) >= MIN_MAIN_TOPIC_CONTRAST_ON_LIGHT &&
          colorCategoryOf(color) === 'Primary',
      )
      // With one strong color the whole palette competes, as that color may be the central one and
      // removing it would leave nothing. Of two different strong colors at least one remains. With
      // none, all but the background compete.
      const candidates = strong.length === 0 ? others : strong.length === 1 ? colorList : strong
      return bestOf(removeColors(candidates, [central]))
    }
    case PrimaryColorType.COLORFUL: {
      const strong = colorList.filter(
        color => contrastRatioBetween(background, color) >= MIN_MAIN_TOPIC_CONTRAST_ON_COLORFUL,
      )
      if (strong.length === 0) return bestOf(removeColors(colorList, [background, central]))
      // Takes the first strong color in palette order that lacks a colorful lightness, even if a
      // later one contrasts more. Contrast decides only when all strong ones are colorful.
      return strong.find(color => !hasColorfulLightness(color)) ?? bestOf(strong)
    }
  }
}

/** A copy without the first occurrence of each given color. */
function removeColors(colors: readonly string[], removed: readonly string[]): readonly string[] {
  const rest = [...colors]
  for (const color of removed) {
    const index = rest.indexOf(color)
    // The check matters because indexOf gives -1 for an absent color, and splice(-1, 1) would drop
    // the last one. Colors match as exact text, so the case of hex digits counts.
    if (index >= 0) rest.splice(index, 1)
  }
  return rest
}

/** Quieter than main topics: a shade of the background, or on a colorful one the color of main topics, mixed into it. */
function subtopicColorOf(background: string, main: string, colorList: readonly string[]): string {
  if (hasColorfulLightness(background)) {
    const mixed = blendColors({ ...hexStringToRgbObject(main), a: 0.75 }, background)
    return readableFillNear(rgbToHsl(mixed ?? white()), colorList)
  }
  const { h, s, l } = hexToHsl(background)
  // Light backgrounds darken by half their distance to white: lightness 90 becomes 85, 60 becomes
  // 40, and pure white stays white.
  if (l > 50) return hslToHex({ h, s, l: clampNumber(l - (100 - l) / 2) })
  // Lightness is at most 50 here, so adding 12 gives at most 62; 20 becomes 32.
  return readableFillNear({ h, s, l: l + 12 }, colorList)
}

function lineColorOf(background: string, central: string): string {
  // The ratio must exceed the minimum. A central color that just equals it gives way to white or
  // black, whichever stands out more.
  if (contrastRatioBetween(background, central) > MIN_MULTI_LINE_CONTRAST) return central
  return mostContrastingColor(background, ['#FFFFFF', '#000000']) ?? ''
}

function floatingTopicColorOf(background: string, colorList: readonly string[], used: readonly string[]): string {
  const color = mostContrastingColor(background, removeColors(colorList, used))
  // Relies on the caller's order of central, main, sub: the second used color is the fallback when
  // no unused color is left or the best one is too faint.
  const [, main = ''] = used
  return color !== null && contrastRatioBetween(color, background) > MIN_MULTI_LINE_CONTRAST ? color : main
}

function quickColorsOf(
  { primaryColor0: background, primaryColorType, colorList, lineColorType }: ColorThemeMetaData,
  central: string,
  main: string,
): { readonly minor: string; readonly important: string } {
  const readable = (color: string): string =>
    contrastRatioBetween(color, background) >= MIN_QUICK_STYLE_CONTRAST ? color : withLightnessFlipped(color)
  // A function, so that the search runs only for backgrounds that aren't colorful. Its filter
  // drops every copy of the central and main colors, unlike removeColors.
  const baseColor = (): string => {
    const unused = colorList.filter(color => color !== central && color !== main)
    const best = mostContrastingColor(background, unused)
    return best === null ? complementaryColor(central) : readable(best)
  }
  const important =
    primaryColorType === PrimaryColorType.COLORFUL ? readable(complementaryColor(background)) : baseColor()
  const minor = readable(rotateHue(important, 45))
  // Where branches have the colors of the palette, the quick styles keep out of their way.
  return lineColorType === LineColorType.MULTI_LINE_COLORS
    ? { minor: rotateHue(minor, 60), important: rotateHue(important, 60) }
    : { minor, important }
}

function withLightnessFlipped(color: string): string {
  const { h, s, l } = hexToHsl(color)
  // Hue and saturation stay. Lightness 90 becomes 10, while 50 stays 50.
  return hslToHex({ h, s, l: 100 - l })
}

function branchColorsOf(
  { primaryColor0: background, lineColorType, colorList }: ColorThemeMetaData,
  central: string,
): readonly string[] {
  if (lineColorType === LineColorType.PLAIN) return []
  // A palette may repeat a color, but the branches get each one once.
  return unique(
    colorList.filter(color => color !== central && contrastRatioBetween(color, background) > MIN_MULTI_LINE_CONTRAST),
  )
}
