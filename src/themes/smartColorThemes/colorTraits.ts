import { hexToHsl } from '../../toolkit/color/colorMath'
import { PrimaryColorType } from '../themeNames'

const COLORFUL_MIN_LIGHTNESS = 20
const COLORFUL_MAX_LIGHTNESS = 80
const DAZZLING_VIVIDNESS = 75

export function primaryColorTypeOf(color: string): PrimaryColorType {
  const { l } = hexToHsl(color)
  if (l < COLORFUL_MIN_LIGHTNESS) return PrimaryColorType.DARK
  return l > COLORFUL_MAX_LIGHTNESS ? PrimaryColorType.LIGHT : PrimaryColorType.COLORFUL
}

/** Neither nearly white nor nearly black. */
export function hasColorfulLightness(color: string): boolean {
  return primaryColorTypeOf(color) === PrimaryColorType.COLORFUL
}

/** Pure red, yellow, green and so on strike the eye most; halfway between them the score is 0. */
export function hueAlignmentScore(color: string): number {
  const { h } = hexToHsl(color)
  const distance = Math.abs(h - Math.round(h / 60) * 60)
  return toHundredths(1 - distance / 30)
}

/** From 0 for a gray to 100 for a pure color of middle lightness. */
export function vividnessScore(color: string): number {
  const { s, l } = hexToHsl(color)
  if (s === 0) return 0
  return toHundredths(s * 0.4 + (100 - Math.abs(l - 50) * 2) * 0.45 + 100 * hueAlignmentScore(color) * 0.15)
}

function toHundredths(value: number): number {
  return Math.round(value * 100) / 100
}

/** Too strong for the background of a map. */
export function isDazzlingColor(color: string): boolean {
  return vividnessScore(color) >= DAZZLING_VIVIDNESS
}

export type ColorCategory = 'Neutral' | 'Light' | 'Dark' | 'Dazzle' | 'Primary' | 'Moderate'

export function colorCategoryOf(color: string): ColorCategory {
  const { s, l } = hexToHsl(color)
  if (s === 0) return 'Neutral'
  if (l >= COLORFUL_MAX_LIGHTNESS) return 'Light'
  if (l <= COLORFUL_MIN_LIGHTNESS) return 'Dark'
  if (isDazzlingColor(color)) return 'Dazzle'
  return s > 30 ? 'Primary' : 'Moderate'
}
