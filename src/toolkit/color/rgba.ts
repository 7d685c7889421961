/** A color: channels 0 to 255, alpha 0 to 1. */
export interface Rgba {
  readonly r: number
  readonly g: number
  readonly b: number
  readonly a: number
}

export function rgba(r: number, g: number, b: number, a = 1): Rgba {
  return { r, g, b, a }
}

export function white(): Rgba {
  return rgba(255, 255, 255)
}

export function blackColor(): Rgba {
  return rgba(0, 0, 0)
}

export function transparentColor(): Rgba {
  return rgba(0, 0, 0, 0)
}

const SIX_DIGITS = /^#[0-9a-f]{6}$/i
const EIGHT_DIGITS = /^#[0-9a-f]{8}$/i

/** Reads "#rrggbb" and, where alpha is allowed, "#rrggbbaa", in either case; null for any other text. */
export function colorFromHexText(text: string, allowsAlpha = false): Rgba | null {
  return SIX_DIGITS.test(text) || (allowsAlpha && EIGHT_DIGITS.test(text)) ? colorOfDigits(text.slice(1)) : null
}

/** The color of six or eight hexadecimal digits, alpha last. */
export function colorOfDigits(digits: string): Rgba {
  const value = Number.parseInt(digits.slice(0, 6), 16)
  const alpha = digits.length === 8 ? Number.parseInt(digits.slice(6), 16) / 255 : 1
  return rgba(value >> 16, (value >> 8) & 255, value & 255, alpha)
}

/** "#RRGGBB", channels rounded and limited to 0 to 255; alpha is not written. */
export function hexTextOfColor({ r, g, b }: Rgba): string {
  return `#${pairOf(r)}${pairOf(g)}${pairOf(b)}`
}

function pairOf(channel: number): string {
  const value = Math.min(255, Math.max(0, Math.round(channel)))
  return value.toString(16).toUpperCase().padStart(2, '0')
}
