import {
  blendColors,
  contrastRatioBetween,
  type Hsl,
  hexStringToRgbObject,
  hexToHsl,
  hslToHex,
  hslToRgba,
  pickReadableTextColor,
  rgbaToHex8,
} from '../../../toolkit/color/colorMath'
import { wordsOf } from '../../../toolkit/text/words'
import { TopicQuickStyleClass } from '../../../toolkit/vocabulary/topicClass'
import { STYLE_VALUE_INHERITED, type StyleValue } from '../styleCascade'
import { blendOverBackground, DEFAULT_TEXT_COLORS } from './automaticColors'

// Colors are hexadecimal texts; lightness and saturation run from 0 to 100.

/** Below it a color is lost on the sheet. */
const LEAST_CONTRAST = 1.5

/** Dark fills become light: near-black ones by mirroring their lightness, so that grays stay apart. */
export function lightSheetFillOf(fill: string): string {
  const { h, s, l } = hexToHsl(fill)
  if (l > 40) return fill
  return hslToHex({ h, s, l: l <= 10 && s < 50 ? 100 - l : 95 })
}

export function darkSheetFillOf(fill: string): string {
  const { h, s, l } = hexToHsl(fill)
  if (l <= 40) return fill
  return hslToHex({ h, s, l: l >= 90 && s < 50 ? 100 - l : 5 })
}

/** Mirrors the lightness of a color that can't be told from the sheet. An inherited color was adapted at its origin. */
export function adaptColorToSheetFill(cascadeValue: StyleValue, color: string, sheetFill: string): string {
  if (cascadeValue === STYLE_VALUE_INHERITED || contrastRatioBetween(color, sheetFill) >= LEAST_CONTRAST) return color
  return repaint(color, ({ h, s, l }) => ({ h, s, l: 100 - l }))
}

/** What is transparent stays so. */
function repaint(color: string, change: (color: Hsl) => Hsl): string {
  return rgbaToHex8({ ...hslToRgba(change(hexToHsl(color))), a: hexStringToRgbObject(color).a })
}

export function adaptMultiLineColors(colors: string, sheetFill: string): string {
  return wordsOf(colors)
    .map(color => (color === 'none' ? color : adaptColorToSheetFill(null, color, sheetFill)))
    .join(' ')
}

/** White or black on a background, over which the text's own background lies. */
export function readableOn(background: string, textBackground: string): string {
  return pickReadableTextColor(blendOverBackground(textBackground, background), DEFAULT_TEXT_COLORS)
}

export function overSheetFill(color: string, sheetFill: string): string {
  const blended = blendColors(color, sheetFill)
  return blended ? rgbaToHex8(blended) : sheetFill
}

/** Light grays are drawn a little darker, for they would hardly show on white paper. */
export function grayscaleOf(
  color: string,
  lightnessOf = (l: number): number => (l >= 56 && l <= 80 ? l - l / 2.5 : l),
): string {
  return repaint(color, ({ h, l }) => ({ h, s: 0, l: lightnessOf(l) }))
}

export function grayscaleForStyleClass(color: string, styleClass: string): string {
  if (styleClass === TopicQuickStyleClass.VeryImportant) return grayscaleOf(color, l => l - l / 1.2)
  if (styleClass === TopicQuickStyleClass.Important) return grayscaleOf(color, l => l - l / 2)
  return grayscaleOf(color)
}
