import { clamp } from '../../basics/numbers'
import { wordsOf } from '../text/words'
import { colorOfDigits, type Rgba, rgba, white } from './rgba'

// Color texts here are "#" and 3, 4, 6 or 8 hexadecimal digits, alpha last. What is printed has eight, in lower case,
// and cuts fractions instead of rounding them: the colors of stored themes depend on that.

const WHITE = '#ffffff'
const BLACK = '#000000'

/** The text colors of last resort. */
export const ReadableTextColors = { WHITE, BLACK: '#101010' } as const

/** A text is readable when its contrast ratio with the background is above this. */
export const MIN_READABLE_CONTRAST = 3

/** The least contrast ratio between a branch color and the background of the map. */
export const MIN_MULTI_LINE_CONTRAST = 1.3

const MIN_ACCESSIBLE_CONTRAST = 4.5

/** Hue in degrees, saturation and lightness from 0 to 100; never rounded. */
export interface Hsl {
  readonly h: number
  readonly s: number
  readonly l: number
}

/** Hue in degrees, saturation and brightness from 0 to 100. */
export interface Hsb {
  readonly h: number
  readonly s: number
  readonly b: number
}

const SHORT_COLOR = /^#?[0-9a-f]{3,4}$/i
const LONG_COLOR = /^#?(?:[0-9a-f]{6}|[0-9a-f]{8})$/i

export function parseHexColor(text: string): Rgba | null {
  const digits = text.startsWith('#') ? text.slice(1) : text
  if (SHORT_COLOR.test(text)) return colorOfDigits(digits.replace(/./g, '$&$&'))
  return LONG_COLOR.test(text) ? colorOfDigits(digits) : null
}

/** The color of a text; opaque white for a text that is none, "none" and "inherited" included. */
export function hexStringToRgbObject(text: string): Rgba {
  return parseHexColor(text) ?? white()
}

export function rgbaToHex8({ r, g, b, a }: Rgba): string {
  return `#${pairOf(r)}${pairOf(g)}${pairOf(b)}${pairOf(a * 255)}`
}

export function toOpaqueHex(color: Rgba): string {
  return rgbaToHex8({ ...color, a: 1 })
}

function pairOf(value: number): string {
  return `0${Math.trunc(value).toString(16)}`.slice(-2)
}

/** A color, or the text of one. Null, the empty text and "none" stand for no color. */
export type ColorInput = Rgba | string | null | undefined

/** The colors painted over each other, the first one on top; a single one stays as it is. Null when there is none. */
export function blendColors(...colors: readonly ColorInput[]): Rgba | null {
  let result: Rgba | null = null
  for (let i = colors.length - 1; i >= 0; i--) {
    const color = colors[i]
    if (color === null || color === undefined || color === '' || color === 'none') continue
    const top: Rgba = typeof color === 'string' ? hexStringToRgbObject(color) : color
    result = result === null ? top : paintOver(top, result)
  }
  return result
}

function paintOver(top: Rgba, below: Rgba): Rgba {
  const { a } = top
  return rgba(
    Math.round(a * top.r + (1 - a) * below.r),
    Math.round(a * top.g + (1 - a) * below.g),
    Math.round(a * top.b + (1 - a) * below.b),
  )
}

/** From 1 for equal colors to 21 for black on white. Translucent and missing colors are seen on white. */
export function contrastRatioBetween(a: ColorInput, b: ColorInput): number {
  const first = luminanceOf(a)
  const second = luminanceOf(b)
  return (Math.max(first, second) + 0.05) / (Math.min(first, second) + 0.05)
}

const PAPER: Rgba = white()

function luminanceOf(color: ColorInput): number {
  return relativeLuminance(blendColors(color, PAPER) ?? PAPER)
}

/** From 0 for black to 1 for white. Alpha doesn't count. */
export function relativeLuminance({ r, g, b }: Rgba): number {
  return 0.2126 * linearOf(r) + 0.7152 * linearOf(g) + 0.0722 * linearOf(b)
}

function linearOf(channel: number): number {
  const value = channel / 255
  return value <= 0.03928 ? value / 12.92 : ((value + 0.055) / 1.055) ** 2.4
}

export function rgbToHsl(color: Rgba): Hsl {
  const r = color.r / 255
  const g = color.g / 255
  const b = color.b / 255
  const max = Math.max(r, g, b)
  const min = Math.min(r, g, b)
  const difference = max - min
  const lightness = (max + min) / 2
  if (difference === 0) return { h: 0, s: 0, l: lightness * 100 }
  const sextant = r === max ? (g - b) / difference : g === max ? 2 + (b - r) / difference : 4 + (r - g) / difference
  const hue = Math.min(sextant * 60, 360)
  const saturation = lightness <= 0.5 ? difference / (max + min) : difference / (2 - max - min)
  return { h: hue < 0 ? hue + 360 : hue, s: saturation * 100, l: lightness * 100 }
}

export function hexToHsl(text: string): Hsl {
  return rgbToHsl(hexStringToRgbObject(text))
}

/** The channels keep their fractions. */
export function hslToRgba(color: Hsl): Rgba {
  const h = color.h / 360
  const s = color.s / 100
  const l = color.l / 100
  if (s === 0) return rgba(l * 255, l * 255, l * 255)
  const q = l < 0.5 ? l * (1 + s) : l + s - l * s
  const p = 2 * l - q
  const channelAt = (hue: number): number => {
    const t = hue < 0 ? hue + 1 : hue > 1 ? hue - 1 : hue
    if (6 * t < 1) return (p + (q - p) * 6 * t) * 255
    if (2 * t < 1) return q * 255
    if (3 * t < 2) return (p + (q - p) * (2 / 3 - t) * 6) * 255
    return p * 255
  }
  return rgba(channelAt(h + 1 / 3), channelAt(h), channelAt(h - 1 / 3))
}

export function hslToHex(color: Hsl): string {
  return rgbaToHex8(hslToRgba(color))
}

/** In whole numbers; a hue can come out as 360. */
export function rgbToHsb({ r, g, b }: Rgba): Hsb {
  const max = Math.max(r, g, b)
  const difference = max - Math.min(r, g, b)
  let hue = 0
  if (difference !== 0) {
    if (r === max) hue = (60 * (g - b)) / difference + (g < b ? 360 : 0)
    else if (g === max) hue = (60 * (b - r)) / difference + 120
    else hue = (60 * (r - g)) / difference + 240
  }
  return {
    h: Math.round(hue),
    s: Math.round((max === 0 ? 0 : difference / max) * 100),
    b: Math.round((max / 255) * 100),
  }
}

export function hsbToRgba(color: Hsb): Rgba {
  const sixths = (color.h % 360) / 60
  const sector = Math.trunc(sixths)
  const fraction = sixths - sector
  const s = color.s / 100
  const v = color.b / 100
  const p = v * (1 - s)
  const q = v * (1 - fraction * s)
  const t = v * (1 - (1 - fraction) * s)
  const sectors = [
    [v, t, p],
    [q, v, p],
    [p, v, t],
    [p, q, v],
    [t, p, v],
    [v, p, q],
  ] as const
  const [r, g, b] = sectors[sector] ?? sectors[0]
  return rgba(Math.round(r * 255), Math.round(g * 255), Math.round(b * 255))
}

export function hsbToHex(color: Hsb): string {
  return rgbaToHex8(hsbToRgba(color))
}

export function complementaryColor(text: string): string {
  return hueTurned(text, 180)
}

/** The color with its hue turned by some degrees; none or 0 mean 45. */
export function rotateHue(text: string, degrees?: number): string {
  return hueTurned(text, degrees || 45)
}

function hueTurned(text: string, degrees: number): string {
  const { h, s, l } = hexToHsl(text)
  const hue = h + degrees
  return hslToHex({ h: hue >= 360 ? hue - 360 : hue, s, l })
}

/** The first candidate of the highest contrast with the color; null when there are none. */
export function mostContrastingColor<T extends Rgba | string>(color: ColorInput, candidates: readonly T[]): T | null {
  let best: T | null = null
  let highest = 0
  for (const candidate of candidates) {
    const ratio = contrastRatioBetween(color, candidate)
    if (ratio > highest) {
      highest = ratio
      best = candidate
    }
  }
  return best
}

/** The light color where it is readable enough or the better one, else the dark one. */
export function pickAccessibleTextColor(fill: ColorInput, light = WHITE, dark = BLACK): string {
  const lightRatio = contrastRatioBetween(fill, light)
  const darkRatio = contrastRatioBetween(fill, dark)
  const isReadable = lightRatio >= MIN_ACCESSIBLE_CONTRAST || darkRatio >= MIN_ACCESSIBLE_CONTRAST
  // White or black always reaches the threshold, so this ends.
  if (!isReadable && (light !== WHITE || dark !== BLACK)) return pickAccessibleTextColor(fill)
  return lightRatio >= MIN_ACCESSIBLE_CONTRAST || lightRatio > darkRatio ? light : dark
}

/** What is read of a color theme: the candidate colors of its map, separated by blanks. */
export interface TextColorTheme {
  readonly theme: { readonly map?: { readonly colorList?: string | null } | null }
}

/** The automatic text color for a background: white where it is readable, else the candidate of highest contrast. */
export function pickReadableTextColor(background: ColorInput, candidates: readonly string[] | TextColorTheme): string {
  if (contrastRatioBetween(background, WHITE) > MIN_READABLE_CONTRAST) return WHITE
  const colors = 'theme' in candidates ? candidateColorsOf(candidates) : candidates
  const best = mostContrastingColor(background, colors)
  return best !== null && contrastRatioBetween(background, best) > MIN_READABLE_CONTRAST
    ? best
    : ReadableTextColors.BLACK
}

function candidateColorsOf({ theme }: TextColorTheme): readonly string[] {
  const colors = wordsOf(theme.map?.colorList)
  return colors.length > 0 ? colors : Object.values(ReadableTextColors)
}

export function clampNumber(value: number, upper = 100, lower = 3): number {
  return clamp(value, lower, upper)
}
