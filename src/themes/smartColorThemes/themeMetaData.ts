import {
  contrastRatioBetween,
  hexToHsl,
  MIN_MULTI_LINE_CONTRAST,
  mostContrastingColor,
} from '../../toolkit/color/colorMath'
import { LineColorType, type PrimaryColorType } from '../themeNames'
import { isDazzlingColor, primaryColorTypeOf } from './colorTraits'

export interface Palette {
  /** A `ColorThemeName` or any other text. */
  readonly themeName: string
  readonly colorList: readonly string[]
}

/** What one theme is made from. Colors that are absent are computed. */
export interface ColorThemeMetaData extends Palette {
  readonly id: string
  /** The color that the theme is named after. */
  readonly baseColor: string
  /** The background of the map. */
  readonly primaryColor0: string
  readonly primaryColor1?: string
  readonly primaryColor2?: string
  readonly primaryColorType: PrimaryColorType
  readonly lineColorType: LineColorType
}

const FALLBACK_BASE_COLORS = ['#FFFFFF', '#000000'] as const
const LIGHT_MIN_LIGHTNESS = 90
const DARK_MAX_LIGHTNESS = 25

/** The palette, with white and black where it has none. */
function withFallbackColors(colorList: readonly string[]): readonly string[] {
  const [white, black] = FALLBACK_BASE_COLORS
  return [
    ...colorList,
    ...(colorList.includes(white) || colorList.includes('#ffffff') ? [] : [white]),
    ...(colorList.includes(black) ? [] : [black]),
  ]
}

/** The themes with colored branches: at most two on colors of the palette, and those on white and black. */
export function multiLineThemesFor(palette: Palette): readonly ColorThemeMetaData[] {
  const { colorList } = palette
  const bases = [colorList, withFallbackColors(colorList)].flatMap(candidates => [
    ...lightBaseOf(candidates, colorList),
    ...darkBaseOf(candidates, colorList),
  ])
  return [...new Set(bases)].map(base => ({
    ...palette,
    id: `${palette.themeName}-${base}-${LineColorType.MULTI_LINE_COLORS}`,
    baseColor: base,
    primaryColor0: base,
    primaryColorType: primaryColorTypeOf(base),
    lineColorType: LineColorType.MULTI_LINE_COLORS,
  }))
}

/** The light color that most of the palette stands out from; of equally good ones the first. */
function lightBaseOf(candidates: readonly string[], palette: readonly string[]): readonly string[] {
  let best: string | null = null
  let highest = 0
  for (const color of candidates) {
    if (hexToHsl(color).l <= LIGHT_MIN_LIGHTNESS || !isUsableAsBase(color, palette)) continue
    const score = countOfDistinctColors(color, palette)
    if (score > highest) [best, highest] = [color, score]
  }
  return best === null ? [] : [best]
}

/** The same for dark colors; of equally good ones the darkest, and the last of those. */
function darkBaseOf(candidates: readonly string[], palette: readonly string[]): readonly string[] {
  let best: string | null = null
  let highest = 0
  for (const color of candidates) {
    const { l } = hexToHsl(color)
    if (l >= DARK_MAX_LIGHTNESS || !isUsableAsBase(color, palette)) continue
    const score = countOfDistinctColors(color, palette)
    const lightnessOfBest = best === null ? 100 : hexToHsl(best).l
    if (score > highest || (score === highest && l <= lightnessOfBest)) [best, highest] = [color, score]
  }
  return best === null ? [] : [best]
}

/** At most one other color of the palette may vanish on a background. */
function isUsableAsBase(color: string, palette: readonly string[]): boolean {
  const vanishing = palette.filter(
    other => other !== color && contrastRatioBetween(color, other) < MIN_MULTI_LINE_CONTRAST,
  )
  return vanishing.length <= 1
}

function countOfDistinctColors(color: string, palette: readonly string[]): number {
  return palette.filter(other => contrastRatioBetween(color, other) >= MIN_MULTI_LINE_CONTRAST).length
}

/** A theme without branch colors for every color of the palette, for white and for black. */
export function plainThemesFor(palette: Palette): readonly ColorThemeMetaData[] {
  const themes = new Map<string, ColorThemeMetaData>()
  for (const base of withFallbackColors(palette.colorList)) {
    const theme = plainThemeFor(base, palette)
    if (theme && !themes.has(theme.id)) themes.set(theme.id, theme)
  }
  return [...themes.values()]
}

/** A dazzling color becomes that of the central topic, on the background where it shows best. */
function plainThemeFor(baseColor: string, palette: Palette): ColorThemeMetaData | null {
  const { themeName, colorList } = palette
  const isDazzling = isDazzlingColor(baseColor)
  const others = colorList.filter(color => color !== baseColor)
  const primaryColor0 = isDazzling ? mostContrastingColor(baseColor, others) : baseColor
  if (primaryColor0 === null) return null
  const primaryColorType = primaryColorTypeOf(primaryColor0)
  return {
    ...palette,
    id: `${themeName}-${baseColor}-${primaryColorType}`,
    baseColor,
    primaryColor0,
    ...(isDazzling ? { primaryColor1: baseColor } : {}),
    primaryColorType,
    lineColorType: LineColorType.PLAIN,
  }
}
